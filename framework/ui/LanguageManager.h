#pragma once

#include "engine/core/Callback.h"
#include "framework/core/IModule.h"

namespace Engine {
class Font;
class Material;
} // namespace Engine

/// The texts of the chosen language by id, and that language's font. Languages go by names like "English" and
/// "ChineseSimplified". A module whose state is static; the game fills it through `AddLanguage` and `InitData`.
class LanguageManager : public LumoFramework::IModule {
public:
    static void Describe(Engine::TypeBuilder<LanguageManager>& type);

    static constexpr char DEFAULT_LANGUAGE[] = "English";

    /// Begins with no texts and no materials.
    void Init() override;

    static void ClearData();
    /// The first text of a key stays. A backslash followed by "n" stands for a line break.
    static void InitData(int key, std::string_view value);
    /// Empty for an id without text. The second argument has no effect.
    static std::string Get(int languageId, std::string_view lanuageType = {});

    /// The supported languages.
    static const std::vector<std::string>& LanguageTypeList();
    static void AddLanguage(std::string_view languageType);
    /// The chosen language. While none is chosen it is the device's, and the first read with a supported list chooses:
    /// the device's when that is supported, else English.
    static std::string LanguageType();
    /// Only stores the choice; `SetLanguageType` also applies it.
    static void StoreLanguageType(std::string_view languageType);
    static void SetDefault() { StoreLanguageType(DEFAULT_LANGUAGE); }
    /// The name of the device's language; "Unknown" when it has none that is known.
    static std::string_view SystemLanguage();

    /// Applies the chosen language to the scene, once the texts are filled at start-up.
    static void SetFirstLanguageType();
    /// Chooses another language, has its texts loaded through `GameLoadLanguageSignal`, and applies it to the scene.
    static void SetLanguageType(std::string_view languageType);

    /// What a language is called: the text of its id, else that of English's id, else the name itself.
    static std::string GetLanguageType(std::string_view type);
    static void SetLanguageTypeId(std::string_view type, int textId);
    /// 0 unless set.
    static float GetCurLangDefaultLineSpacing();
    static void SetLangDefaultLineSpacing(std::string_view type, float lineSpacing);

    /// The font of the language that was loaded last; null before.
    static std::shared_ptr<Engine::Font>& FontAsset();
    /// A material of that font's bundle, by its name followed by " (Instance)"; null when there is none.
    static std::shared_ptr<Engine::Material> GetMaterial(std::string_view matName);

private:
    /// Loads the chosen language's font, then has the scene's texts trade `shown`'s for it.
    static void LoadFont(std::string shown);
};
