/*
 * Keeps a flat list of views by class name, searched from the front. It holds handles to the
 * `Object` side of each view, reached by a cast from `IView`, so it doesn't own them, and a lookup
 * casts back.
 */
#include "framework/mvc/BaseViewCenter.h"

#include "engine/core/Describe.h"
#include "framework/commands/CommandChannel.h"

#include <algorithm>

namespace LumoFramework {

using namespace Engine;

void BaseViewCenter::Describe(TypeBuilder<BaseViewCenter>& type) {
    type.Method("Init", &BaseViewCenter::Init)
        .Method("AddView", &BaseViewCenter::AddView)
        .Method("RemoveView", &BaseViewCenter::RemoveView)
        .Method("GetView", [](BaseViewCenter& self, const Type& wanted) { return self.GetView(wanted); })
        .Property("Channel", &BaseViewCenter::Channel)
        .Property("RootDisplay", &BaseViewCenter::RootDisplay);
}

void BaseViewCenter::AddView(IView* view) {
    // Null, or a view that isn't an `Object`, gives null here and is ignored.
    auto* object = dynamic_cast<Object*>(view);
    if (!object)
        return;
    const std::string_view name = object->GetType().Name();
    // A replaced view keeps its place in the list, and that place decides which one `GetView`
    // finds first for a base type.
    const auto entry = std::ranges::find(m_Views, name, &Entry::ClassName);
    if (entry == m_Views.end())
        m_Views.push_back({name, object});
    else
        entry->View = object;
}

void BaseViewCenter::RemoveView(IView* view) {
    if (const auto* object = dynamic_cast<const Object*>(view))
        std::erase_if(m_Views,
                      [name = object->GetType().Name()](const Entry& entry) { return entry.ClassName == name; });
}

IView* BaseViewCenter::GetView(const Type& type) const {
    auto entry = std::ranges::find(m_Views, type.Name(), &Entry::ClassName);
    if (entry == m_Views.end())
        entry = std::ranges::find_if(m_Views, [&](const Entry& other) { return type.IsInstance(other.View.Get()); });
    // An entry found by name whose view is gone answers null; the others aren't tried.
    return entry == m_Views.end() ? nullptr : dynamic_cast<IView*>(entry->View.Get());
}

} // namespace LumoFramework
