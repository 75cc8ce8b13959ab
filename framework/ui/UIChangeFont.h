#pragma once

#include "engine/scene/SceneObject.h"

namespace Engine {
class Font;
}

namespace LumoFramework {

struct LanguageLineSpacing {
    static void Describe(Engine::TypeBuilder<LanguageLineSpacing>& type);

    /// As `LanguageManager` names it.
    std::string Language;
    float lineSpacing = 0;
};

/// Gives the text of its object, in the UI or in the world, the font, material and line spacing of the chosen language.
class UIChangeFont : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<UIChangeFont>& type);

    /// Sets the font, and trades the text's material for the one whose name has the chosen language in place of `old`.
    /// A material with "Material" in its name stays. Nothing happens without a font.
    void RefreshLanguage(const std::string& old, std::shared_ptr<Engine::Font> fontAsset);

    /// Whose font was applied when the text was last enabled.
    std::string Cur_Lang = "English";
    bool keepLineSpacing = true;
    /// The last entry for the chosen language counts.
    std::vector<LanguageLineSpacing> overridedLangList;

protected:
    void OnAwake() override;
    void OnEnable() override;

private:
    /// Calls `work` with the text component, if there is one.
    template <class Work>
    void WithText(Work work);
    void ApplyLineSpacings();
};

} // namespace LumoFramework
