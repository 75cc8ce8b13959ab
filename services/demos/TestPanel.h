#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"

/// The plain scrolling panel that the two SDK test screens are made of. Places are in the canvas's units, from the
/// upper left corner rightward and downward. A control's object is named after its label.
class TestPanel {
public:
    /// Makes its canvas below `owner`, with which it ends.
    void Build(Engine::Transform& owner, float fontSize);

    Engine::RectTransform& AddButton(const std::string& label, Engine::Action onClick);
    /// A box at the left end of its rectangle, and the label beside it.
    Engine::Toggle& AddToggle(const std::string& label);
    Engine::TextField& AddTextField(const std::string& name);

    /// The part of the screen that a test screen uses: the right half of a wide one, else the upper half.
    struct Area {
        float Left, BaseWidth, BaseHeight;
    };
    Area UsedArea() const;
    void PlaceView(Engine::Rect view, Engine::Vec2 contentSize);
    static void Place(Engine::RectTransform& element, Engine::Rect place);

private:
    Engine::Text& AddLabel(Engine::RectTransform& parent, const std::string& text) const;

    Engine::Handle<Engine::RectTransform> m_Canvas;
    Engine::Handle<Engine::RectTransform> m_View;
    Engine::Handle<Engine::RectTransform> m_Content;
    float m_FontSize = 0;
};
