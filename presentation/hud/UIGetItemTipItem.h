#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"

namespace Engine {
class CanvasGroup;
class Text;
} // namespace Engine

/// One line of the item tips, which rises and fades in game time.
class UIGetItemTipItem : public Engine::Component {
public:
    using FadedCallback = Engine::Callback<void(UIGetItemTipItem* line)>;

    static void Describe(Engine::TypeBuilder<UIGetItemTipItem>& type);

    /// `data` reads "id&count". Throws for any other text, and for an unknown item.
    void InitData(std::string_view data, FadedCallback callback);
    /// By one line.
    void MoveUp();
    /// Stands for a while, fades, and calls back.
    void DoFade();
    /// Hides it, ready for its next use.
    void Clear();

    /// "RRGGBB".
    static std::string ColorToHex(Engine::Color color);

private:
    void Rewind();

    Engine::Handle<Engine::Text> tipText;
    Engine::Handle<Engine::CanvasGroup> canvasGroup;
    FadedCallback m_Callback;
    Engine::Tween m_Move;
    Engine::Tween m_Fade;
};
