/*
 * Tests how texts, fonts, materials and asset bundles follow the chosen language. The fixture
 * builds an English and a Chinese bundle, loads the English one and answers the request for new
 * texts by refilling the table. Tests then make a text on an English material, switch the
 * language, let some frames pass for the bundle to arrive, and check what each text shows and
 * which bundles are still loaded. LanguageManager is static, so the order of storing, loading and
 * switching languages matters within a test.
 */
#include "engine/assets/AssetBundle.h"
#include "engine/render/WorldText.h"
#include "engine/scene/Template.h"
#include "engine/ui/Text.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/signals/ContextSignals.h"
#include "framework/ui/LanguageManager.h"
#include "tests/framework/ui/PanelFixture.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

class Languages : public PanelFixture {
protected:
    // The content has to be complete before Launch, and the English bundle has to be loaded before
    // a test runs, because MakeText looks it up and uses the result without a check.
    Languages() {
        for (const auto& [bundle, language] : {std::pair("english", "English"), {"chinese", "ChineseSimplified"}}) {
            m_Content.Add(fmt::format("bundles/{0}/Font_{1}_SDF.asset", bundle, language), R"({"class": "Font"})");
            m_Content.Add(fmt::format("bundles/{0}/{1}_Outline.mat", bundle, language), R"({"Shader": "Text"})");
        }
        // These two must survive a change to Chinese unchanged: English_Material has a Chinese
        // counterpart that is not taken, English_Alone has none at all.
        m_Content.Add("bundles/english/English_Material.mat", "{}").Add("bundles/english/English_Alone.mat", "{}");
        m_Content.Add("bundles/chinese/ChineseSimplified_Material.mat", "{}");
        m_Resources = &m_Content.Launch();
        m_Resources->LoadAssetBundleAsync("english.motor3d", true, {});
        Settle();

        LanguageManager::SetDefault();
        // Stands in for the game's loader. It answers within the call, so the texts are already
        // new when the dispatch returns.
        InjectorFactory::ToSingleton<GameLoadLanguageSignal>()->AddListener([this](const Action& done) {
            ++m_Loads;
            LoadTexts();
            done();
        });
    }

    // The table is emptied first because InitData keeps the text a key already has; without that a
    // reload would leave the old language in place.
    static void LoadTexts() {
        LanguageManager::ClearData();
        LanguageManager::InitData(1, LanguageManager::LanguageType() == "English" ? "Play" : "开始");
        LanguageManager::SetFirstLanguageType();
    }

    // The text id 1 has an entry in the table and 2 has none. changeFont is pasted between the
    // braces of UIChangeFont, so it holds bare JSON fields. The material goes on the template
    // before Instantiate, so the copy starts out with it.
    Text& MakeText(std::string_view material, int id = 1, std::string_view changeFont = "") {
        const std::string json =
            fmt::format(R"({{ "components": {{ "RectTransform": {{}}, "Text": {{ "Text": "as made", "LineSpacing": 3 }},
            "UILanguageText": {{ "m_LanguageId": {0} }}, "UIChangeFont": {{ {1} }} }} }})",
                        id, changeFont);
        const auto source = Template::FromText("Text", json);
        source->Root().GetComponent<Text>()->SetMaterial(
            m_Resources->FindLoaded("english.motor3d")->Bundle->Load<Material>(material));
        return *source->Instantiate().GetComponent<Text>();
    }

    ResourcesManager* m_Resources;
    int m_Loads = 0;
};

TEST(LanguageTexts, TheFirstOfAKeyStaysAndBreaksItsLines) {
    // The literal holds a backslash and an n, which Get returns as a real line break.
    LanguageManager::InitData(1, "one\\ntwo\\n");
    LanguageManager::InitData(1, "other");
    EXPECT_EQ(LanguageManager::Get(1, "French"), "one\ntwo\n");
    EXPECT_EQ(LanguageManager::Get(2), "");
    EXPECT_EQ(LanguageManager::GetLanguageType("French"), "French");
    LanguageManager::SetLanguageTypeId("English", 1);
    EXPECT_EQ(LanguageManager::GetLanguageType("French"), "one\ntwo\n");
}

TEST(LanguageTexts, TheDevicesLanguageIsChosenOnceTheSupportedOnesAreKnown) {
    // All four variables are set, since a value left in one by the machine could take precedence
    // over the others.
    const auto setLocale = [](const char* locale) {
        for (const char* variable : {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"})
            setenv(variable, locale, 1);
    };
    // With no supported language known yet, the device's language is reported but not saved.
    setLocale("fr_FR.UTF-8");
    EXPECT_EQ(LanguageManager::LanguageType(), "French");
    EXPECT_FALSE(UPlayerPrefs::HasKey("User_Languaged"));

    for (const char* language : {"English", "ChineseSimplified", "English"})
        LanguageManager::AddLanguage(language);
    EXPECT_THAT(LanguageManager::LanguageTypeList(), testing::ElementsAre("English", "ChineseSimplified"));
    // French and traditional Chinese are not on the list, so they end at English just like the
    // unknown xx; the charset suffix of zh_CN.UTF-8 does not disturb the match.
    for (const auto& [locale, chosen] : {std::pair("fr_FR", "English"),
                                         {"zh_CN.UTF-8", "ChineseSimplified"},
                                         {"zh_TW", "English"},
                                         {"xx", "English"}}) {
        // Removes the choice saved by the previous pass, which could otherwise satisfy the check
        // below.
        UPlayerPrefs::DeleteAll();
        setLocale(locale);
        // Called for its side effect: asking for a text is enough to choose the language and save
        // it.
        LanguageManager::Get(1);
        EXPECT_EQ(UPlayerPrefs::GetString("User_Languaged"), chosen) << locale;
    }
}

TEST_F(Languages, AChangeTradesTextsFontsMaterialsAndBundles) {
    LoadTexts();
    Text &outlined = MakeText("English_Outline"), &plain = MakeText("English_Material", 2);
    Text &alone = MakeText("English_Alone"), &hidden = MakeText("English_Outline");
    hidden.GetObject().SetActive(false);
    // English is already in use, so nothing is reloaded and the count stays at 0. The direct
    // LoadTexts above does not pass through the signal and is not counted.
    LanguageManager::SetLanguageType("English");
    EXPECT_EQ(m_Loads, 0);
    EXPECT_EQ(outlined.GetText(), "Play");

    LanguageManager::SetLanguageType("ChineseSimplified");
    Settle();
    EXPECT_EQ(outlined.GetText(), "开始");
    EXPECT_EQ(outlined.GetMaterial()->Name(), "ChineseSimplified_Outline");
    EXPECT_EQ(outlined.LineSpacing(), 3);
    EXPECT_EQ(plain.GetText(), "as made");
    EXPECT_EQ(plain.GetFont()->Name(), "Font_ChineseSimplified_SDF");
    EXPECT_EQ(plain.GetMaterial()->Name(), "English_Material");
    EXPECT_EQ(alone.GetMaterial()->Name(), "English_Alone");
    // The old bundle goes although two texts still show materials from it.
    EXPECT_EQ(m_Resources->FindLoaded("english.motor3d"), nullptr);
    EXPECT_TRUE(m_Resources->IsResident("chinese.motor3d"));

    // An inactive text misses the change and catches up when it is activated, down to sharing the
    // same material object.
    EXPECT_EQ(hidden.GetText(), "Play");
    hidden.GetObject().SetActive(true);
    EXPECT_EQ(hidden.GetText(), "开始");
    EXPECT_EQ(hidden.GetMaterial(), outlined.GetMaterial());

    plain.GetObject().SetActive(false);
    LanguageManager::SetLanguageType("English");
    Settle();
    EXPECT_EQ(outlined.GetMaterial()->Name(), "English_Outline");
    plain.GetObject().SetActive(true);
    EXPECT_EQ(plain.GetFont(), outlined.GetFont()) << "it was hidden while the language changed back";
    EXPECT_EQ(m_Resources->FindLoaded("chinese.motor3d"), nullptr);
    EXPECT_THAT(m_Log.Errors(), testing::IsEmpty());
}

TEST_F(Languages, AFontThatIsNoLongerWantedWhenItArrivesIsUnloaded) {
    LoadTexts();
    const Text& text = MakeText("English_Outline");
    // No frame passes between the switches, so the Chinese font arrives when English is wanted
    // again.
    for (const char* language : {"ChineseSimplified", "English", "ChineseSimplified", "English"})
        LanguageManager::SetLanguageType(language);
    Settle();
    EXPECT_EQ(m_Resources->FindLoaded("chinese.motor3d"), nullptr);
    EXPECT_EQ(text.GetFont()->Name(), "Font_English_SDF");
    EXPECT_EQ(text.GetMaterial()->Name(), "English_Outline");

    // The discarded load must not stop a later switch from fetching the same bundle.
    LanguageManager::SetLanguageType("ChineseSimplified");
    Settle();
    EXPECT_EQ(text.GetMaterial()->Name(), "ChineseSimplified_Outline");
    EXPECT_EQ(m_Resources->FindLoaded("english.motor3d"), nullptr);
}

TEST_F(Languages, TheFirstSetUpUnloadsNothingAndAppliesLineSpacings) {
    // The list mixes both accepted forms of an entry, array and object. Chinese appears twice,
    // with 10 and then 20, and the later entry wins.
    Text& text = MakeText("English_Outline", 1, R"("keepLineSpacing": false, "overridedLangList": [
        ["English", 5], ["ChineseSimplified", 10], {"Language": "ChineseSimplified", "lineSpacing": 20} ])");
    Text& other = MakeText("English_Outline", 1, R"("keepLineSpacing": false)");
    SceneObject& sign =
        Template::FromText("Sign", R"({"components": {"WorldText": {}, "UILanguageText": {"m_LanguageId": 1}}})")
            ->Instantiate();
    EXPECT_EQ(text.LineSpacing(), 5);

    // Storing the language and loading the texts is the first set-up, not a switch, so unlike
    // SetLanguageType it leaves the English bundle loaded.
    LanguageManager::StoreLanguageType("ChineseSimplified");
    LoadTexts();
    Settle();
    EXPECT_EQ(text.LineSpacing(), 20);
    // With neither a kept spacing nor an entry for the language, the 3 from the template becomes
    // 0.
    EXPECT_EQ(other.LineSpacing(), 0);
    EXPECT_EQ(text.GetMaterial()->Name(), "ChineseSimplified_Outline");
    EXPECT_EQ(sign.GetComponent<WorldText>()->Text(), "开始");
    EXPECT_TRUE(m_Resources->FindLoaded("english.motor3d") && m_Resources->FindLoaded("chinese.motor3d"));
}

} // namespace
