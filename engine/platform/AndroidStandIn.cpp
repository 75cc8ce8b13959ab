/*
 * Wraps the methods of objects and classes so that a call is first recorded, then fails if its
 * name is set to fail, and only then reaches its handler. Classes are objects made in the same way
 * and kept in a list, which FindClass searches by name.
 */
#include "engine/platform/AndroidStandIn.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <ranges>

namespace Engine {

using namespace Android;

InstancePtr AndroidStandIn::FindClass(std::string_view name) const {
    const auto found = std::ranges::find(m_Classes, name, &Instance::ClassName);
    return found == m_Classes.end() ? nullptr : *found;
}

InstancePtr AndroidStandIn::MakeObject(std::string className, std::initializer_list<const char*> noted,
                                       MethodTable methods) {
    // An empty handler marks a method that is only recorded. emplace leaves existing entries
    // alone, so a name that is also in `methods` keeps its handler.
    for (const char* name : noted)
        methods.emplace(name, nullptr);
    for (auto& [name, method] : methods) {
        method = [this, name, work = std::move(method)](const Arguments& arguments) {
            Record(
                fmt::format("{0}({1})", name, fmt::join(arguments | std::views::transform(&Datum::ToLiteral), ", ")));
            if (IsFailing(name))
                throw Error(name + " has failed");
            return work ? work(arguments) : Datum();
        };
    }
    return std::make_shared<Instance>(std::move(className), std::move(methods));
}

void AndroidStandIn::AddClass(std::string className, std::initializer_list<const char*> noted, MethodTable methods) {
    m_Classes.push_back(MakeObject(std::move(className), noted, std::move(methods)));
}

} // namespace Engine
