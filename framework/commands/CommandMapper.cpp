/*
 * Turns a fired key into running commands and takes them back when they are released. `ReactTo`
 * looks up the binding and `Next` creates, records and executes one command of its list. A
 * parallel run goes through the whole list at once, while a sequence moves on when
 * `ReleaseCommand` is called for its current step. Past the end of the list, `Finish` removes a
 * one-off binding. Released commands go back to their pool or are kept until the frame ends.
 */
#include "framework/commands/CommandMapper.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/core/Loop.h"
#include "framework/commands/EventCommand.h"
#include "framework/core/InjectorFactory.h"
#include "framework/core/RefPool.h"
#include "framework/util/ScopeExit.h"

#include <algorithm>

namespace LumoFramework {

using namespace Engine;

namespace {

/// Keeps released commands that nobody else holds until the frame ends, because the call that released one may be its
/// own, and still running.
class ReleasedCommands {
public:
    ReleasedCommands() { Loop::Add(Phase::Destruction, {this, &ReleasedCommands::Drop}); }

    void Keep(std::shared_ptr<Command> command) { m_Commands.push_back(std::move(command)); }

private:
    void Drop() {
        while (!m_Commands.empty()) {
            // Taken off the list before it is destroyed, because a post from its destructor may
            // call `Keep` and grow the vector. The loop then picks up the newcomer too.
            const std::shared_ptr<Command> last = std::move(m_Commands.back()); // its destructor may post
            m_Commands.pop_back();
        }
    }

    std::vector<std::shared_ptr<Command>> m_Commands;
};

/// Returns a pooled command to its pool. `hold` is the mapper's, if that still had one.
void GiveBack(Command& command, std::shared_ptr<Command> hold) {
    RefCollection& pool = RefPool::GetReferenceCollection(command.GetType());
    const bool isPooled = pool.IsContains(&command);
    // A pool that is full is no safe keeper for an object still in use, so the command is held
    // here as well. With a limit of 5 and 5 despawned, the sixth lives at least until the frame
    // ends.
    if (hold && (!isPooled || pool.DespawnedCount() >= pool.LimitAmount()))
        Immortal<ReleasedCommands>().Keep(std::move(hold));
    if (isPooled)
        pool.Despawn(&command);
}

} // namespace

void CommandMapper::Describe(TypeBuilder<CommandMapper>& type) {
    type.Base<Mapper>()
        .Method("ReactTo", &CommandMapper::ReactTo)
        .Method("Trigger",
                [](CommandMapper& self, const Value& key, const Value& data) { return self.Trigger(key, data); })
        .Method("ReleaseCommand", &CommandMapper::ReleaseCommand);
}

void CommandMapper::ResolveMapping(Mapping& mapping, const Value& key) {
    // Checked before the binding is stored, because `GetMapping` and `ReactTo` cast to
    // `CommandMapping` statically.
    if (!dynamic_cast<CommandMapping*>(&mapping))
        throw BadCast("A command mapper takes only command mappings");
    Mapper::ResolveMapping(mapping, key);
}

void CommandMapper::ReactTo(const Value& key, const Payload& data) {
    // Shared ownership keeps the binding alive for this call, even when one of its commands unmaps
    // the key.
    const auto mapping = std::static_pointer_cast<CommandMapping>(HoldMapping(key));
    if (!mapping)
        return;
    if (mapping->IsSequence)
        return Next(mapping, data, 0);
    // Runs one step past the list on purpose, since that step is the one that reaches `Finish`.
    // With two commands, depths 0 and 1 execute them and depth 2 finishes. The size is read again
    // each time, so a command appended meanwhile runs too.
    for (std::size_t depth = 0; depth <= mapping->value().size(); ++depth)
        Next(mapping, data, depth);
}

bool CommandMapper::Trigger(const Value& key, const Value& data) {
    ReactTo(key, data);
    return true;
}

void CommandMapper::Next(const std::shared_ptr<CommandMapping>& mapping, const Payload& data, std::size_t depth) {
    // An empty list comes here at depth 0, so a one-off binding without commands is removed by its
    // first firing.
    if (depth >= mapping->value().size())
        return Finish(*mapping);

    TARN_ASSERT(mapping->luaValue().size() == mapping->value().size());
    const std::shared_ptr<Command> command =
        CreateCommand(mapping->value()[depth], *mapping, data, mapping->luaValue()[depth]);
    command->SetSequenceId(static_cast<int>(depth));
    // Read once, because `Execute` may change the flag, and the release below must match the list
    // chosen here. The command is recorded before it executes, so that it can release itself from
    // inside `Execute` and be found.
    const bool isSequence = mapping->IsSequence;
    (isSequence ? m_SequenceCommands : m_ParallelCommands).push_back({command, mapping});

    const std::uint32_t life = command->Life();
    const auto releaseParallel = [&] {
        // With that life over it has released itself, and its pool may have given it to a firing that it caused.
        if (!isSequence && command->Life() == life)
            ReleaseCommand(*command);
    };
    try {
        command->Execute();
    } catch (...) {
        // Only a parallel command is released after an exception. A sequence step stays recorded,
        // and its run stands still until somebody releases it.
        releaseParallel();
        throw;
    }
    releaseParallel();
}

void CommandMapper::Finish(const CommandMapping& mapping) {
    if (!mapping.IsOneOff)
        return;
    for (const Value& key : mapping.key())
        if (GetMapping(key) == &mapping) // not one that has replaced it meanwhile
            UnMap(key);
}

std::shared_ptr<Command> CommandMapper::CreateCommand(const Value& cmd, const CommandMapping& mapping,
                                                      const Payload& data, const Value& luaValue) {
    const Type* type = ValueAs<const Type*>(cmd);
    std::shared_ptr<Object> object;
    // A value that is no type leaves `object` null, so the check below throws before it would
    // dereference `type`.
    if (type)
        object = mapping.IsPooled ? RefPool::Acquire(*type) : InjectorFactory::GetInstance(*type);
    if (!object || !type->Is(TypeOf<Command>(), *object))
        throw BadCast(fmt::format("{0} can't be created as a command", cmd.ToString()));

    auto command = std::static_pointer_cast<Command>(std::move(object));
    command->m_CommandMapper = this;
    command->SetData(data);
    command->SetLuaPath(luaValue);
    return command;
}

// Looks for the command among the parallel ones, then among the sequence steps, and takes its
// entry out. A command found in neither list starts nothing, but is still returned to its pool if
// it has one.
void CommandMapper::ReleaseCommand(Command& command) {
    if (command.bRetain())
        return;

    const auto take = [&command](std::vector<Running>& list) {
        Running taken;
        const auto at = std::ranges::find(list, &command, [](const Running& entry) { return entry.Step.get(); });
        if (at != list.end()) {
            taken = std::move(*at);
            list.erase(at);
        }
        return taken;
    };
    Running released = take(m_ParallelCommands);
    const bool wasParallel = released.Step != nullptr;
    if (!wasParallel)
        released = take(m_SequenceCommands);

    // Runs on leaving the function, also when `Next` throws. The released command therefore isn't
    // back in its pool while its successor is created, and its data and sequence id can still be
    // read below.
    const ScopeExit giveBack([&] { GiveBack(command, std::move(released.Step)); });
    // The id is the step's depth: releasing step 0 starts depth 1, and releasing the last of two
    // steps calls depth 2, which finishes the run.
    if (released.Step && !wasParallel)
        Next(released.Binding, Payload(command.Data()), static_cast<std::size_t>(command.sequenceId()) + 1);
}

std::shared_ptr<Command> EventCommandMapper::CreateCommand(const Value& cmd, const CommandMapping& mapping,
                                                           const Payload& data, const Value& luaValue) {
    std::shared_ptr<Command> command = CommandMapper::CreateCommand(cmd, mapping, data, luaValue);
    auto* eventCommand = dynamic_cast<EventCommand*>(command.get());
    if (!eventCommand)
        throw BadCast(fmt::format("{0} is mapped to an event, but is no EventCommand", cmd.ToString()));
    // Data that is no event gives a null event here, not an error.
    eventCommand->SetEvt(dynamic_cast<IEvent*>(data.AsValue().AsObject()));
    return command;
}

} // namespace LumoFramework
