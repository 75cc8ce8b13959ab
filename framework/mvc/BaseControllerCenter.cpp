/*
 * Runs the modules by walking one list in order of registration: each lifecycle method passes
 * `Tick` a member function of `IModule` to call on them. `Append` fills the list and `FindModule`
 * searches it, both by exact class. A module that couldn't be created keeps its entry with a null
 * pointer, which `Tick` skips.
 */
#include "framework/mvc/BaseControllerCenter.h"

#include "engine/core/Describe.h"
#include "framework/mvc/BaseModelCenter.h"
#include "framework/mvc/BaseViewCenter.h"
#include "framework/mvc/CommonCommandGroup.h"

#include <algorithm>

namespace LumoFramework {

using namespace Engine;

void BaseControllerCenter::Describe(TypeBuilder<BaseControllerCenter>& type) {
    type.Method("RegCommandGroup", &BaseControllerCenter::RegCommandGroup)
        .Method("UnRegisteredAll", &BaseControllerCenter::UnRegisteredAll)
        .Method("FindModule", [](BaseControllerCenter& self, std::string_view name) { return self.FindModule(name); })
        .Method("Init", &BaseControllerCenter::Init)
        .Method("Pause", &BaseControllerCenter::Pause)
        .Method("Execute", &BaseControllerCenter::Execute)
        .Method("FixedUpdate", &BaseControllerCenter::FixedUpdate)
        .Method("Release", &BaseControllerCenter::Release)
        .Property("Channel", &BaseControllerCenter::Channel);
}

void BaseControllerCenter::RegCommandGroup(BaseCommandChannel& channel, BaseModelCenter& modelCenter,
                                           BaseViewCenter& viewCenter) {
    // The group's constructor makes its mappings, so the channel receives a group that is already
    // filled.
    m_Channel.RegCommandGroup(CommonCommandGroup(channel, *this, modelCenter, viewCenter));
}

// `Args` is deduced from the method and from the values, so the two must agree exactly: a `float`
// parameter can't be given a `double`. The size is read anew for each step: if the third of five
// modules clears the list, the loop ends there.
template <class... Args>
void BaseControllerCenter::Tick(void (IModule::*operation)(Args...), Args... args) {
    // By position, because a script that a module runs can reach `UnRegisteredAll`.
    for (std::size_t i = 0; i < m_Modules.size(); ++i)
        if (IModule* module = m_Modules[i].Module)
            (module->*operation)(args...);
}

void BaseControllerCenter::Init() {
    Tick(&IModule::Init);
}

void BaseControllerCenter::Pause(bool pause) {
    Tick(&IModule::Pause, pause);
}

void BaseControllerCenter::Execute(float deltaTime) {
    Tick(&IModule::Execute, deltaTime);
}

void BaseControllerCenter::FixedUpdate(float fixedDeltaTime) {
    Tick(&IModule::FixedUpdate, fixedDeltaTime);
}

// Modules are shut first to last, not in reverse, so one may find an earlier one already shut.
void BaseControllerCenter::Release() {
    Tick(&IModule::Shut);
}

IModule* BaseControllerCenter::FindModule(std::string_view strModuleName) const {
    const Type* type = Type::Find(strModuleName);
    return type ? FindModule(*type) : nullptr;
}

IModule* BaseControllerCenter::FindModule(const Type& type) const {
    const auto entry = std::ranges::find(m_Modules, &type, &Entry::Class);
    return entry == m_Modules.end() ? nullptr : entry->Module;
}

void BaseControllerCenter::Append(const Type& type, IModule* module) {
    // An entry with a null module counts as well, so a class whose creation failed isn't entered
    // twice.
    if (std::ranges::find(m_Modules, &type, &Entry::Class) != m_Modules.end())
        return LoggerHelper::ErrorFormat("Registered module {0} error. {0} already exists", type.FullName());
    m_Modules.push_back({&type, module});
    LoggerHelper::LogFormat("Registered module {0}", type.FullName());
}

} // namespace LumoFramework
