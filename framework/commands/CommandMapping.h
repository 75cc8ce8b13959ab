#pragma once

#include "framework/commands/Command.h"
#include "framework/commands/Mapping.h"

namespace LumoFramework {

/// Binds a signal or event to command classes, written as one chain:
///
///     SignalMapper().Map<GameStartSignal>().To<LoadCommand>().To<LoginCommand>().InSequence().Once();
///
/// The flags are read when it fires, so they may stand anywhere.
class CommandMapping : public Mapping {
public:
    static void Describe(Engine::TypeBuilder<CommandMapping>& type);

    using Mapping::Mapping;

    CommandMapping& Map(const Engine::Value& key) override { return static_cast<CommandMapping&>(Mapping::Map(key)); }
    CommandMapping& To(const Engine::Value& o, const Engine::Value& lua = {}) override {
        return static_cast<CommandMapping&>(Mapping::To(o, lua));
    }
    template <class T>
    CommandMapping& Map() {
        return Map(Engine::TypeOf<T>());
    }
    template <std::derived_from<Command> T>
    CommandMapping& To() {
        static_assert(std::is_default_constructible_v<T>, "The mapper creates commands without arguments");
        return To(Engine::TypeOf<T>());
    }

    CommandMapping& Once() {
        IsOneOff = true;
        return *this;
    }
    CommandMapping& InSequence() {
        IsSequence = true;
        return *this;
    }
    CommandMapping& InParallel() {
        IsSequence = false;
        return *this;
    }
    CommandMapping& Pooled() {
        IsPooled = true;
        return *this;
    }

    /// The binding is removed when a run completes its list.
    bool IsOneOff = false;
    /// The next command waits for its predecessor's release.
    bool IsSequence = false;
    /// The commands come from `RefPool` and go back to it.
    bool IsPooled = false;
};

} // namespace LumoFramework
