/*
 * Describes the trigger to the type registry and treats the click, the one event whose data is
 * kept. The handlers are registered as methods and the callbacks as properties, so a script can
 * both set a callback and call a handler itself. OnDrag and OnSubmit are left out of the
 * description, as they do nothing.
 */
#include "framework/ui/TouchEventTrigger.h"

#include "engine/core/Describe.h"

namespace LumoFramework {

void TouchEventTrigger::Describe(Engine::TypeBuilder<TouchEventTrigger>& type) {
    using Self = TouchEventTrigger;
    type.Base<Component>()
        .Static("Get", &Get)
        .Field("parameter", &Self::parameter)
        .Field("isClickTime", &Self::isClickTime)
        .Field("isClickLog", &Self::isClickLog)
        .Property("onEventData", &Self::onEventData, &Self::onEventData)
        .Method("OnPointerClick", &Self::OnPointerClick)
        .Method("OnPointerEnter", &Self::OnPointerEnter)
        .Method("OnPointerExit", &Self::OnPointerExit)
        .Method("OnPointerDown", &Self::OnPointerDown)
        .Method("OnPointerUp", &Self::OnPointerUp)
        .Method("OnBeginDrag", &Self::OnBeginDrag)
        .Method("OnEndDrag", &Self::OnEndDrag)
        .Method("OnDrop", &Self::OnDrop)
        .Method("OnScroll", &Self::OnScroll)
        .Method("OnUpdateSelected", &Self::OnUpdateSelected)
        .Method("OnSelect", &Self::OnSelect)
        .Method("OnDeselect", &Self::OnDeselect)
        .Method("OnMove", &Self::OnMove)
        .Method("OnCancel", &Self::OnCancel);

    // Pairs each registered name with a pointer to its member, which works because all the
    // callbacks have the same type. A callback that is added to the class becomes reachable by
    // name only with an entry here.
    const std::pair<const char*, VoidDelegate Self::*> callbacks[] = {{"onClick", &Self::onClick},
                                                                      {"onDown", &Self::onDown},
                                                                      {"onEnter", &Self::onEnter},
                                                                      {"onExit", &Self::onExit},
                                                                      {"onUp", &Self::onUp},
                                                                      {"onSelect", &Self::onSelect},
                                                                      {"onUpdateSelect", &Self::onUpdateSelect},
                                                                      {"onBeginDrag", &Self::onBeginDrag},
                                                                      {"onEndDrag", &Self::onEndDrag},
                                                                      {"onCancel", &Self::onCancel},
                                                                      {"onDeselect", &Self::onDeselect},
                                                                      {"onDrop", &Self::onDrop},
                                                                      {"onMove", &Self::onMove},
                                                                      {"onScroll", &Self::onScroll}};
    // The same member pointer is passed twice, once for reading the property and once for writing
    // it.
    for (const auto& [name, callback] : callbacks)
        type.Property(name, callback, callback);
}

void TouchEventTrigger::OnPointerClick(const Engine::PointerEvent& event) {
    // A click without a callback leaves the stored event as it was, so onEventData may be older
    // than the last click.
    if (!onClick)
        return;
    // Stored before the call, because the callback gets only the object and has to read the
    // position and the like from onEventData.
    onEventData = event;
    onClick(&GetObject());
}

} // namespace LumoFramework
