#pragma once

#include "framework/commands/CommandMapping.h"
#include "framework/commands/ITriggerable.h"
#include "framework/commands/Mapper.h"

namespace LumoFramework {

/// Runs the commands that are bound to a key, and keeps each until it is released. Nothing is caught.
class CommandMapper : public Mapper, public ITriggerable {
public:
    static void Describe(Engine::TypeBuilder<CommandMapper>& type);

    CommandMapping& Map(const Engine::Value& key) override { return GetRawMapping().Map(key); }
    CommandMapping* GetMapping(const Engine::Value& key) const override {
        return static_cast<CommandMapping*>(Mapper::GetMapping(key));
    }
    template <class T>
    CommandMapping& Map() {
        return Map(Engine::TypeOf<T>());
    }
    template <class T>
    CommandMapping* GetMapping() const {
        return GetMapping(Engine::TypeOf<T>());
    }
    CommandMapping& GetRawMapping() override { return NewMapping<CommandMapping>(); }
    /// Throws `BadCast` for a binding that is no `CommandMapping`.
    void ResolveMapping(Mapping& mapping, const Engine::Value& key) override;

    /// Starts a run of the key's binding, if it has one. Several runs of a sequence may be under way at once.
    void ReactTo(const Engine::Value& key, const Payload& data = {});
    using ITriggerable::Trigger;
    bool Trigger(const Engine::Value& key, const Engine::Value& data) override;
    /// Unless it is retained: forgets it, runs the next command of its sequence, and only then gives it back.
    void ReleaseCommand(Command& command);

    /// The commands that are not yet released.
    std::size_t ParallelCount() const { return m_ParallelCommands.size(); }
    std::size_t SequenceCount() const { return m_SequenceCommands.size(); }

protected:
    /// Throws for a class that is no command, or can't be created.
    virtual std::shared_ptr<Command> CreateCommand(const Engine::Value& cmd, const CommandMapping& mapping,
                                                   const Payload& data, const Engine::Value& luaValue);

private:
    struct Running {
        std::shared_ptr<Command> Step;
        std::shared_ptr<CommandMapping> Binding;
    };

    void Next(const std::shared_ptr<CommandMapping>& mapping, const Payload& data, std::size_t depth);
    void Finish(const CommandMapping& mapping);

    std::vector<Running> m_ParallelCommands;
    /// The command that each run waits on.
    std::vector<Running> m_SequenceCommands;
};

/// The mapper whose keys are event names; its commands derive from `EventCommand`.
class EventCommandMapper : public CommandMapper {
protected:
    std::shared_ptr<Command> CreateCommand(const Engine::Value& cmd, const CommandMapping& mapping, const Payload& data,
                                           const Engine::Value& luaValue) override;
};

} // namespace LumoFramework
