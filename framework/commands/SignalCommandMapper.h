#pragma once

#include "framework/commands/CommandMapper.h"
#include "framework/core/InjectorFactory.h"
#include "framework/signals/Signal.h"

namespace LumoFramework {

/// The mapper whose keys are signals. It hears each mapped signal as one of its untyped listeners.
class SignalCommandMapper : public CommandMapper {
public:
    using CommandMapper::GetMapping;
    using CommandMapper::Map;
    using CommandMapper::UnMap;

    /// Also makes the signal a singleton.
    template <class T>
    CommandMapping& Map() {
        static_assert(std::derived_from<T, BaseSignal>);
        return Map(InjectorFactory::ToSingleton<T>());
    }
    template <class T>
    CommandMapping* GetMapping() const {
        return GetMapping(InjectorFactory::Find<T>());
    }
    template <class T>
    void UnMap() {
        UnMap(Engine::Value(InjectorFactory::Find<T>()));
    }

    void UnMap(const Engine::Value& key) override;
    void ResolveMapping(Mapping& mapping, const Engine::Value& key) override;
    /// Stops hearing every signal; the table stays.
    void OnRemove() override;

private:
    void OnSignal(BaseSignal& signal, const Payload& args) { ReactTo(&signal, args); }
    void StopHearing(const Engine::Value& key);
};

} // namespace LumoFramework
