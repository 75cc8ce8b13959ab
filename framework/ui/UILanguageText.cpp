/*
 * Looks up the text of one language id and writes it into the object's text components.
 */
#include "framework/ui/UILanguageText.h"

#include "engine/core/Describe.h"
#include "engine/render/WorldText.h"
#include "engine/ui/Text.h"
#include "framework/ui/LanguageManager.h"

namespace LumoFramework {

void UILanguageText::Describe(Engine::TypeBuilder<UILanguageText>& type) {
    type.Base<Component>()
        .Field("m_LanguageId", &UILanguageText::m_LanguageId)
        .Method("Refresh", &UILanguageText::Refresh);
}

void UILanguageText::Refresh() {
    const std::string text = LanguageManager::Get(m_LanguageId);
    if (text.empty())
        return;
    // Unlike UIChangeFont, this fills both a UI text and a world text when the object has both.
    if (auto* label = GetComponent<Engine::Text>())
        label->SetText(text);
    if (auto* label = GetComponent<Engine::WorldText>())
        label->SetText(text);
}

} // namespace LumoFramework
