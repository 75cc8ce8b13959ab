#pragma once

#include "engine/ui/Control.h"

namespace Engine {

class Text;

/// One line that the player types into, at its end, from a click on it until a click elsewhere or the enter or back
/// key. The template names the text that shows it ("Label", best without marks) and, if it likes, an object that stands
/// in while it is empty ("Placeholder").
class TextField : public Control, public DeselectHandler, public UpdateSelectedHandler {
public:
    static void Describe(TypeBuilder<TextField>& type);

    /// After each change, by the player or by code. A listener may correct the text.
    ControlEvent<std::string> OnValueChanged;

    /// UTF-8.
    const std::string& GetText() const { return m_Text; }
    void SetText(std::string text);
    void SetTextSilently(std::string text);
    void SetLabel(Text* label);
    bool IsEditing() const { return m_IsEditing; }

    void OnSelect() override;
    void OnDeselect() override;
    void OnUpdateSelected() override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void SetEditing(bool isEditing);
    void Show();

    Handle<Text> m_Label;
    Handle<SceneObject> m_Placeholder;
    std::string m_Text;
    bool m_IsEditing = false;
};

} // namespace Engine
