#pragma once

#include "framework/ui/UIBase.h"

#include <array>

namespace LumoFramework {

/// One stack of open panels for each layer; `UIManager` owns it. An exception of a panel is logged and leaves that
/// panel's status as it was. A layer that doesn't exist is ignored.
class UIStackManager {
public:
    /// The bottom first.
    using Stack = std::vector<Engine::Handle<UIBase>>;

    /// Applies `type` to the top panel of the new one's layer, and pushes the new one.
    void OpenUI(UIBase& ui, UIOpenType type);
    /// Takes it off its stack. With `recoveryLast`, a new top that isn't open and whose object is inactive opens again.
    void CloseUI(UIBase& ui, bool recoveryLast);
    /// Null for an empty stack.
    UIBase* GetLastUI(UILayer uiLayer);

    const Stack& ListMain() const { return m_Stacks[0]; }
    const Stack& ListDialog() const { return m_Stacks[1]; }
    const Stack& ListTips() const { return m_Stacks[2]; }
    const Stack& ListToast() const { return m_Stacks[3]; }
    const Stack& ListGuide() const { return m_Stacks[4]; }

private:
    /// Without the panels that were destroyed behind the manager's back; null for a layer that doesn't exist.
    Stack* StackOf(UILayer layer);

    std::array<Stack, UILayerCount> m_Stacks;
};

} // namespace LumoFramework
