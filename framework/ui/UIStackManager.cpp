/*
 * Keeps the open panels of each layer in order and runs the hook of the panel that gets covered,
 * replaced or uncovered. Opening and closing both fetch the layer's stack through `StackOf`, which
 * first drops dead handles. The panel being opened or closed gets no hook here, only its neighbour
 * does.
 */
#include "framework/ui/UIStackManager.h"

#include "engine/core/Assert.h"
#include "framework/ui/UIManager.h"
#include "framework/util/LoggerHelper.h"

#include <algorithm>

namespace LumoFramework {

namespace {

void Transition(UIBase& ui, void (UIBase::*operation)(), UIStatus status) {
    // The status is set inside the guard, so a throwing hook skips it, yet the caller still goes
    // on to change the stack.
    LoggerHelper::Guard([&] {
        (ui.*operation)();
        ui.SetStatus(status);
    });
}

void RemoveFirst(UIStackManager::Stack& stack, UIBase& ui) {
    if (const auto found = std::ranges::find(stack, &ui, &Engine::Handle<UIBase>::Get); found != stack.end())
        stack.erase(found);
}

} // namespace

void UIStackManager::OpenUI(UIBase& ui, UIOpenType type) {
    Stack* stack = StackOf(ui.Layer());
    if (!stack)
        return;
    TARN_ASSERT(std::ranges::find(*stack, &ui, &Engine::Handle<UIBase>::Get) == stack->end(), &ui);
    UIBase* top = GetLastUI(ui.Layer());
    // With [A, B] open, C gives [A, C] for Replace, [A, B, C] with B hidden for Stack, and [A, B,
    // C] with B untouched for OverLay.
    switch (type) {
    case UIOpenType::Replace:
        if (top) {
            Transition(*top, &UIBase::OnClose, UIStatus::Closed);
            UIManager::RemoveUI(top->UIName(), top);
            RemoveFirst(*stack, *top);
            std::erase(*stack, nullptr); // it may have destroyed itself
        }
        break;
    case UIOpenType::Stack:
        if (top)
            Transition(*top, &UIBase::OnHide, UIStatus::Hide);
        break;
    case UIOpenType::OverLay: break;
    default: return;
    }
    stack->push_back(&ui);
}

void UIStackManager::CloseUI(UIBase& ui, bool recoveryLast) {
    Stack* stack = StackOf(ui.Layer());
    if (!stack)
        return;
    // This must precede the lookup, or the closing panel could be found as its own successor.
    RemoveFirst(*stack, ui);
    UIBase* top = recoveryLast ? GetLastUI(ui.Layer()) : nullptr;
    if (top && top->Status() != UIStatus::Opened && !top->GetObject().ActiveSelf())
        Transition(*top, &UIBase::OnOpenAgain, UIStatus::Opened);
}

UIBase* UIStackManager::GetLastUI(UILayer uiLayer) {
    const Stack* stack = StackOf(uiLayer);
    return stack && !stack->empty() ? stack->back().Get() : nullptr;
}

UIStackManager::Stack* UIStackManager::StackOf(UILayer layer) {
    const auto index = static_cast<std::size_t>(layer);
    // A negative layer wraps to a huge index, so one comparison rejects both ends.
    if (index >= m_Stacks.size())
        return nullptr;
    std::erase(m_Stacks[index], nullptr);
    return &m_Stacks[index];
}

} // namespace LumoFramework
