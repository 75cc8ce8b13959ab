/*
 * Swaps the font, material and line spacing of a text when the language changes. RefreshLanguage
 * does the work; OnEnable calls it for a text that was applied in another language than the one
 * now chosen, which it tells by comparing Cur_Lang.
 */
#include "framework/ui/UIChangeFont.h"

#include "engine/core/Describe.h"
#include "engine/render/WorldText.h"
#include "engine/ui/Text.h"
#include "framework/ui/LanguageManager.h"

#include <boost/algorithm/string/replace.hpp>

namespace LumoFramework {

namespace {

/// Null when the material is to stay.
std::shared_ptr<Engine::Material> InChosenLanguage(const Engine::Material& material, const std::string& old) {
    constexpr std::string_view Suffix = " (Instance)";
    std::string name = material.Name();
    if (name.find("Material") != name.npos)
        return nullptr;
    // The materials are looked up by instance name, so the suffix is added when it is absent.
    if (!name.ends_with(Suffix))
        name += Suffix;
    // With "English" as the old language and "ChineseSimplified" chosen, "Title English" is looked
    // up as "Title ChineseSimplified (Instance)". A name without the old language is looked up
    // unchanged.
    boost::replace_all(name, old, LanguageManager::LanguageType());
    return LanguageManager::GetMaterial(name);
}

} // namespace

void LanguageLineSpacing::Describe(Engine::TypeBuilder<LanguageLineSpacing>& type) {
    type.Field("Language", &LanguageLineSpacing::Language).Field("lineSpacing", &LanguageLineSpacing::lineSpacing);
}

void UIChangeFont::Describe(Engine::TypeBuilder<UIChangeFont>& type) {
    type.Base<Component>()
        .Field("Cur_Lang", &UIChangeFont::Cur_Lang)
        .Field("keepLineSpacing", &UIChangeFont::keepLineSpacing)
        .Field("overridedLangList", &UIChangeFont::overridedLangList)
        .Method("RefreshLanguage", &UIChangeFont::RefreshLanguage);
}

// The work must compile for both kinds of text, hence the generic lambdas of the callers. A UI
// text goes before a world text if the object has both.
template <class Work>
void UIChangeFont::WithText(Work work) {
    if (auto* text = GetComponent<Engine::Text>())
        work(*text);
    else if (auto* worldText = GetComponent<Engine::WorldText>())
        work(*worldText);
}

void UIChangeFont::RefreshLanguage(const std::string& old, std::shared_ptr<Engine::Font> fontAsset) {
    if (!fontAsset)
        return;
    WithText([&](auto& text) {
        text.SetFont(fontAsset);
        // A text without a material of its own follows its font's.
        if (auto material = text.GetMaterial() ? InChosenLanguage(*text.GetMaterial(), old) : nullptr)
            text.SetMaterial(std::move(material));
        if (!keepLineSpacing) {
            // The default comes first, so that an entry for this language in the list can override
            // it.
            text.SetLineSpacing(LanguageManager::GetCurLangDefaultLineSpacing());
            ApplyLineSpacings();
        }
        Cur_Lang = LanguageManager::LanguageType();
    });
}

void UIChangeFont::OnAwake() {
    if (!keepLineSpacing)
        ApplyLineSpacings();
}

void UIChangeFont::OnEnable() {
    std::string chosen = LanguageManager::LanguageType();
    // Cur_Lang still names the language of the present material here, which is what
    // RefreshLanguage has to replace in the material's name.
    if (chosen != Cur_Lang)
        RefreshLanguage(Cur_Lang, LanguageManager::FontAsset());
    Cur_Lang = std::move(chosen);
}

void UIChangeFont::ApplyLineSpacings() {
    for (const LanguageLineSpacing& entry : overridedLangList)
        if (entry.Language == LanguageManager::LanguageType())
            WithText([&](auto& text) { text.SetLineSpacing(entry.lineSpacing); });
}

} // namespace LumoFramework
