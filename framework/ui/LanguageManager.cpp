/*
 * Keeps the texts, font and materials of the current language in one shared state, while the
 * choice of language itself lives in the player prefs. Loaders fill the texts through `InitData`,
 * and `Get` reads them by id. `SetLanguageType` stores the new choice, posts the command that
 * loads the texts, and in its callback refreshes the visible texts, loads the new font and
 * releases the old one. `SetFirstLanguageType` does the smaller job of the first set-up. Font
 * loads finish in a callback, so a request number decides which of several overlapping ones takes
 * effect.
 */
#include "framework/ui/LanguageManager.h"

#include "engine/assets/AssetBundle.h"
#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/core/System.h"
#include "engine/render/Font.h"
#include "engine/scene/Scene.h"
#include "framework/commands/CommandChannel.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/signals/ContextSignals.h"
#include "framework/ui/UIChangeFont.h"
#include "framework/ui/UILanguageText.h"
#include "framework/util/TextMap.h"

#include <boost/algorithm/string/replace.hpp>

#include <algorithm>

using namespace Engine;
using namespace LumoFramework;

namespace {

/// By the beginning of a locale's name; the first match counts.
constexpr std::pair<std::string_view, std::string_view> Locales[] = {{"zh_TW", "ChineseTraditional"},
                                                                     {"zh_HK", "ChineseTraditional"},
                                                                     {"zh_MO", "ChineseTraditional"},
                                                                     {"zh", "ChineseSimplified"},
                                                                     {"ar", "Arabic"},
                                                                     {"cs", "Czech"},
                                                                     {"da", "Danish"},
                                                                     {"de", "German"},
                                                                     {"el", "Greek"},
                                                                     {"en", "English"},
                                                                     {"es", "Spanish"},
                                                                     {"fi", "Finnish"},
                                                                     {"fr", "French"},
                                                                     {"he", "Hebrew"},
                                                                     {"hi", "Hindi"},
                                                                     {"hu", "Hungarian"},
                                                                     {"id", "Indonesian"},
                                                                     {"it", "Italian"},
                                                                     {"ja", "Japanese"},
                                                                     {"ko", "Korean"},
                                                                     {"nb", "Norwegian"},
                                                                     {"nl", "Dutch"},
                                                                     {"pl", "Polish"},
                                                                     {"pt", "Portuguese"},
                                                                     {"ro", "Romanian"},
                                                                     {"ru", "Russian"},
                                                                     {"sv", "Swedish"},
                                                                     {"th", "Thai"},
                                                                     {"tr", "Turkish"},
                                                                     {"uk", "Ukrainian"},
                                                                     {"vi", "Vietnamese"}};

struct State {
    /// With their line breaks in place.
    std::unordered_map<int, std::string> Texts;
    // In the order they were added, without duplicates. While this is empty no language is chosen
    // for good.
    std::vector<std::string> Supported;
    // The id of the text that holds a language's display name.
    TextMap<int> NameIds;
    TextMap<float> LineSpacings;
    std::shared_ptr<Font> LoadedFont;
    // The keys carry the suffix that `LoadFont` appends to the asset's name.
    TextMap<std::shared_ptr<Material>> Materials;
    /// While `SetLanguageType` has the texts loaded. It then loads the font itself, and a second load by the first
    /// set-up would take a reference that nobody gives back.
    bool IsChanging = false;
    /// Counts the fonts that were asked for; the last one is shown.
    int FontRequests = 0;
};

State& Self() {
    return Immortal<State>();
}

// Serves both as the key to the bundle's name and as the font's name inside the bundle: "French"
// gives "asset_Font_French_SDF".
std::string FontName(std::string_view language) {
    return fmt::format("asset_Font_{0}_SDF", language);
}

bool IsSupported(std::string_view language) {
    return std::ranges::find(Self().Supported, language) != Self().Supported.end();
}

// A root that is switched off is skipped with all that is under it, so its texts aren't reached by
// a refresh.
template <class T>
std::vector<T*> ActiveInScene() {
    std::vector<T*> found;
    for (const Transform* root : Scene::Roots())
        if (root->GetObject().ActiveSelf())
            root->GetObject().GetComponentsInChildren(found);
    return found;
}

void RefreshTexts() {
    for (UILanguageText* text : ActiveInScene<UILanguageText>())
        text->Refresh();
}

} // namespace

void LanguageManager::Describe(TypeBuilder<LanguageManager>& type) {
    type.Base<IModule>()
        .Constant("DEFAULT_LANGUAGE", DEFAULT_LANGUAGE)
        .Static("ClearData", &ClearData)
        .Static("InitData", &InitData)
        .Static("Get", &Get)
        .Static("AddLanguage", &AddLanguage)
        .Static("SetDefault", &SetDefault)
        .Static("GetLanguageType", &GetLanguageType)
        .Static("GetMaterial", &GetMaterial)
        .Static("GetCurLangDefaultLineSpacing", &GetCurLangDefaultLineSpacing)
        .Static("SetFirstLanguageType", &SetFirstLanguageType)
        .Static("SetLanguageType", &SetLanguageType)
        .StaticProperty("LanguageTypeList", &LanguageTypeList)
        .StaticProperty("LanguageType", &LanguageType, &StoreLanguageType)
        .StaticProperty("m_FontAsset", &FontAsset, [](std::shared_ptr<Font> font) { FontAsset() = std::move(font); });
}

// The supported languages, name ids, line spacings and the loaded font are kept. Materials come
// back only with the next font load.
void LanguageManager::Init() {
    ClearData();
    Self().Materials.clear();
}

void LanguageManager::ClearData() {
    Self().Texts.clear();
}

void LanguageManager::InitData(int key, std::string_view value) {
    // The first text for an id wins; to replace it, call `ClearData` before. Line breaks arrive as
    // a backslash and an n, and are converted once here, so that `Get` needs no further work.
    if (const auto [entry, isNew] = Self().Texts.try_emplace(key, value); isNew)
        boost::replace_all(entry->second, "\\n", "\n");
}

// An unknown id gives an empty string. The second argument is ignored.
std::string LanguageManager::Get(int languageId, std::string_view) {
    LanguageType(); // the first read chooses the language
    const auto found = Self().Texts.find(languageId);
    return found != Self().Texts.end() ? found->second : std::string();
}

const std::vector<std::string>& LanguageManager::LanguageTypeList() {
    return Self().Supported;
}

void LanguageManager::AddLanguage(std::string_view languageType) {
    if (!IsSupported(languageType))
        Self().Supported.emplace_back(languageType);
}

// A stored choice comes first, then the system's language. Reading can therefore write the prefs.
std::string LanguageManager::LanguageType() {
    if (std::string chosen = UPlayerPrefs::GetString(PrefsConst::User_Language); !chosen.empty())
        return chosen;
    const std::string_view system = SystemLanguage();
    // Returned without being stored, since nothing can be checked against an empty list; the
    // choice is made at a later read. Until then the result can be "Unknown".
    if (Self().Supported.empty())
        return std::string(system);
    // With a Thai system and only English and French supported, `DEFAULT_LANGUAGE` is stored, and
    // later reads return it even if Thai is added afterwards.
    const std::string chosen(system != "Unknown" && IsSupported(system) ? system : DEFAULT_LANGUAGE);
    StoreLanguageType(chosen);
    return chosen;
}

void LanguageManager::StoreLanguageType(std::string_view languageType) {
    UPlayerPrefs::SetString(PrefsConst::User_Language, languageType);
}

std::string_view LanguageManager::SystemLanguage() {
    const std::string locale = System::Language();
    // The code has to end where the locale ends or at an underscore: "fil_PH" isn't taken for
    // "fi". As "zh" also matches "zh_TW", the longer codes must stay ahead of it in the table.
    for (const auto& [code, name] : Locales)
        if (locale.starts_with(code) && (locale.size() == code.size() || locale[code.size()] == '_'))
            return name;
    return "Unknown";
}

// Nothing to do for the default language, whose texts and font the templates already show.
void LanguageManager::SetFirstLanguageType() {
    if (LanguageType() == DEFAULT_LANGUAGE)
        return;
    RefreshTexts();
    if (!Self().IsChanging)
        LoadFont(DEFAULT_LANGUAGE); // templates are made in English
}

void LanguageManager::SetLanguageType(std::string_view languageType) {
    const std::string previous = LanguageType();
    if (languageType == previous)
        return;
    // Must come before the command: `LoadFont` in the callback asks `LanguageType` which font to
    // load. The old name was read beforehand, as it can't be recovered afterwards.
    StoreLanguageType(languageType);

    // Lowers the flag however the function is left; if it stayed up after an exception,
    // `SetFirstLanguageType` would no longer load a font.
    struct Change {
        Change() { Self().IsChanging = true; }
        ~Change() { Self().IsChanging = false; }
    } change;
    CommandChannel::GetInstance().PostCommand<GameLoadLanguageSignal>([previous] {
        RefreshTexts();
        LoadFont(previous);
        // Gives back the resident reference of the old language's font, once the new load has been
        // started.
        InjectorFactory::Get<ResourcesManager>().UnloadViewConstBundle(FontName(previous), /*isUnloadResident=*/true,
                                                                       /*bDependencies=*/true);
    });
}

// `shown` is the language whose font the texts display so far; each `UIChangeFont` gets it
// together with the new font.
void LanguageManager::LoadFont(std::string shown) {
    auto& resources = InjectorFactory::Get<ResourcesManager>();
    const std::string language = LanguageType();
    const std::string* mapped = resources.GetBundleName(FontName(language));
    if (!mapped)
        return LoggerHelper::ErrorFormat("BundleNameMap not contains {0}", FontName(language));
    // Copied, because the callback may run after this function has returned.
    const std::string bundleName = *mapped;
    // Has to be read before the load starts, as afterwards it couldn't tell whether this request
    // brought the bundle in.
    const bool wasLoaded = resources.FindLoaded(bundleName);
    const int request = ++Self().FontRequests;
    // From here until the callback has run, `GetMaterial` finds nothing.
    Self().Materials.clear();
    resources.LoadAssetBundleAsync(bundleName, /*bResident=*/true, [=, &resources] {
        const ResourcesInfo* loaded = resources.FindLoaded(bundleName);
        if (!loaded)
            return;
        // If request 1 is still loading when request 2 is made, its callback sees 1 != 2 and
        // changes no text, whichever of them finishes first. It unloads its bundle only if that
        // wasn't there before, since otherwise somebody else may hold it.
        if (request != Self().FontRequests) { // a later change couldn't unload what was still loading
            if (!wasLoaded)
                resources.UnloadAssetBundle(bundleName, /*isUnloadResident=*/true, /*bDependencies=*/true);
            return;
        }
        // From the bundle itself: the resource module would count a reference for each taking.
        const std::shared_ptr<AssetBundle> bundle = loaded->Bundle;
        // Null if the bundle has no such asset or it isn't a font.
        FontAsset() = std::dynamic_pointer_cast<Font>(bundle->LoadByViewName(FontName(language)));
        // A material named "Outline" is found as "Outline (Instance)". The static cast relies on
        // `LoadAll` being asked for materials alone.
        for (const std::shared_ptr<Asset>& material : bundle->LoadAll(TypeOf<Material>()))
            Self().Materials[material->Name() + " (Instance)"] = std::static_pointer_cast<Material>(material);
        for (UIChangeFont* text : ActiveInScene<UIChangeFont>())
            text->RefreshLanguage(shown, FontAsset());
    });
}

// Tries the language's own name id, then that of `DEFAULT_LANGUAGE`, and finally returns `type` as
// it is. The name comes from the loaded texts, so it is empty if the id has no text there.
std::string LanguageManager::GetLanguageType(std::string_view type) {
    for (const std::string_view language : {type, std::string_view(DEFAULT_LANGUAGE)})
        if (const auto id = Self().NameIds.find(language); id != Self().NameIds.end())
            return Get(id->second);
    return std::string(type);
}

void LanguageManager::SetLanguageTypeId(std::string_view type, int textId) {
    ValueAt(Self().NameIds, type) = textId;
}

// A language without an entry gives 0, the same as one whose spacing was set to 0.
float LanguageManager::GetCurLangDefaultLineSpacing() {
    const auto found = Self().LineSpacings.find(LanguageType());
    return found != Self().LineSpacings.end() ? found->second : 0;
}

void LanguageManager::SetLangDefaultLineSpacing(std::string_view type, float lineSpacing) {
    ValueAt(Self().LineSpacings, type) = lineSpacing;
}

// Returns a reference, through which `LoadFont` and the described property's setter replace the
// font.
std::shared_ptr<Font>& LanguageManager::FontAsset() {
    return Self().LoadedFont;
}

// Null for an unknown name; `matName` has to include the " (Instance)" suffix.
std::shared_ptr<Material> LanguageManager::GetMaterial(std::string_view matName) {
    const auto found = Self().Materials.find(matName);
    return found != Self().Materials.end() ? found->second : nullptr;
}
