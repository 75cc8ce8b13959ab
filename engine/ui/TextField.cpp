/*
 * Edits a string at its end while the field is selected, and mirrors it in a label and a
 * placeholder. Selection switches editing on if the field is interactable; each update then
 * applies the typed bytes and decides whether to give up the selection. Changes reach listeners
 * through SetText, after the label has been redrawn.
 */
#include "engine/ui/TextField.h"

#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Text.h"
#include "engine/window/Input.h"

namespace Engine {

void TextField::Describe(TypeBuilder<TextField>& type) {
    type.Base<Control>()
        .Field("Text", &TextField::m_Text, // a template's own value is no change
               [](TextField& field, std::string text) {
                   field.IsAwake() ? field.SetText(std::move(text)) : field.SetTextSilently(std::move(text));
               })
        .Field("Label", &TextField::m_Label)
        .Field("Placeholder", &TextField::m_Placeholder)
        .Property("IsEditing", &TextField::IsEditing)
        .Method("SetTextSilently", &TextField::SetTextSilently);
    DescribeEvent(type, "OnValueChanged", &TextField::OnValueChanged);
}

void TextField::SetText(std::string text) {
    if (text == m_Text)
        return;
    SetTextSilently(std::move(text));
    OnValueChanged(m_Text);
}

void TextField::SetTextSilently(std::string text) {
    m_Text = std::move(text);
    Show();
}

void TextField::SetLabel(Text* label) {
    m_Label = label;
    Show();
}

void TextField::OnSelect() {
    SetEditing(IsInteractable());
}

void TextField::OnDeselect() {
    SetEditing(false);
}

void TextField::OnUpdateSelected() {
    if (m_IsEditing && IsInteractable()) {
        // Edits go to a copy, so all the bytes of one frame make one change and at most one event
        // from here. A backspace acts in its place: "ab", backspace, "c" adds "ac".
        std::string text = m_Text;
        for (const char byte : Input::TypedText()) {
            if (byte == '\b')
                Utf8::EraseLast(text);
            else if (static_cast<unsigned char>(byte) >= ' ')
                text += byte;
        }
        SetText(std::move(text));
    }
    // Tested after the typing, so text typed in the same frame as the enter key is kept, and a
    // listener that ended the editing is noticed.
    if (!m_IsEditing || !IsInteractable() || Input::WasPressed(Key::Enter) || Input::WasBackPressed())
        EventSystem::SetSelected(nullptr);
}

void TextField::OnEnable() {
    Control::OnEnable();
    Show();
}

void TextField::OnDisable() {
    Control::OnDisable();
    // The label isn't redrawn here; OnEnable does that and so removes the cursor.
    m_IsEditing = false;
}

void TextField::SetEditing(bool isEditing) {
    m_IsEditing = isEditing;
    Show();
}

void TextField::Show() {
    // The cursor is added to the label only and never becomes part of m_Text.
    if (m_Label)
        m_Label->SetText(m_IsEditing ? m_Text + "|" : m_Text);
    if (m_Placeholder)
        m_Placeholder->SetActive(m_Text.empty() && !m_IsEditing);
}

} // namespace Engine
