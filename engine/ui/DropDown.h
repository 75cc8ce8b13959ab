#pragma once

#include "engine/ui/Control.h"

namespace Engine {

class Text;

/// A choice among a few texts ("Options"). The text that the template names ("Label") shows the chosen one; a click
/// opens the child "List" below it, over everything else, with the rows "Option 0", "Option 1" and so on.
class DropDown : public Control, public PointerClickHandler, public SubmitHandler {
public:
    static void Describe(TypeBuilder<DropDown>& type);

    /// After each change, by the player or by code.
    ControlEvent<int> OnValueChanged;

    const std::vector<std::string>& Options() const { return m_Options; }
    void SetOptions(std::vector<std::string> options);
    /// The chosen option, from 0; one beyond the ends chooses the nearest.
    int Index() const { return m_Index; }
    void SetIndex(int index);
    void SetIndexSilently(int index);

    bool IsOpen() const { return static_cast<bool>(m_List); }
    void Open();
    void Close();

    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void AddRow(RectTransform& list, int index);

    std::vector<std::string> m_Options;
    int m_Index = 0;
    Handle<Text> m_Label;
    Handle<SceneObject> m_List;
};

} // namespace Engine
