/*
 * Gives interface components access to their rectangle, a place in its list of listeners and a
 * shared layout queue. RequestLayout puts a component in the queue, and UpdateLayout, run by the
 * loop or called directly when sizes are needed at once, calls OnLayout in rounds until the queue
 * is empty or the rounds run out.
 */
#include "engine/ui/UIComponent.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"

#include <fmt/core.h>

namespace Engine {

namespace {

struct LayoutQueue {
    // The first use of the queue also registers the layout pass with the loop.
    LayoutQueue() { Loop::Add(Phase::Layout, &UIComponent::UpdateLayout); }

    std::vector<Handle<UIComponent>> Waiting;
    bool IsRunning = false;
};

} // namespace

void UIComponent::Describe(TypeBuilder<UIComponent>& type) {
    type.Base<Component>()
        .Property("RectTransform", &UIComponent::GetRectTransform)
        .Static("UpdateLayout", &UIComponent::UpdateLayout);
}

RectTransform& UIComponent::GetRectTransform() const {
    RectTransform* rect = RectTransform::Of(&GetTransform());
    if (!rect)
        throw std::runtime_error(fmt::format("{0} on {1} needs a RectTransform", GetType().Name(), GetObject().Path()));
    return *rect;
}

void UIComponent::UpdateLayout() {
    // A size travels up or down one level in each round. Groups that never agree go on in the next frame.
    constexpr int MaxRounds = 64;

    LayoutQueue& queue = Immortal<LayoutQueue>();
    // A call from within an OnLayout returns at once, with the pass still unfinished.
    if (std::exchange(queue.IsRunning, true))
        return;
    for (int round = 0; round < MaxRounds && !queue.Waiting.empty(); ++round) {
        const std::size_t count = queue.Waiting.size();
        // Backward, because children are enabled after their parents, who need their sizes.
        for (std::size_t i = count; i-- > 0;) {
            UIComponent* component = queue.Waiting[i].Get();
            if (!component)
                continue;
            // Cleared before OnLayout, so that a request made during it is queued again for the
            // next round.
            component->m_LayoutRequested = false;
            if (component->IsActiveAndEnabled())
                Log::Guard([&] { component->OnLayout(); }, component);
        }
        // Requests made during the round were appended behind the first count entries and stay.
        queue.Waiting.erase(queue.Waiting.begin(), queue.Waiting.begin() + static_cast<std::ptrdiff_t>(count));
    }
    queue.IsRunning = false;
}

void UIComponent::RequestLayout() {
    // The flag keeps a component from being queued twice.
    if (IsActiveAndEnabled() && !std::exchange(m_LayoutRequested, true))
        Immortal<LayoutQueue>().Waiting.push_back(this);
}

void UIComponent::OnEnable() {
    m_NextListener = std::exchange(GetRectTransform().m_FirstListener, this);
}

void UIComponent::OnDisable() {
    RectTransform* rect = RectTransform::Of(&GetTransform());
    // Walks the links rather than the components, so the first listener is unhooked in the same
    // way as a later one.
    for (UIComponent** link = rect ? &rect->m_FirstListener : nullptr; link && *link; link = &(*link)->m_NextListener) {
        if (*link == this) {
            *link = m_NextListener;
            return;
        }
    }
}

} // namespace Engine
