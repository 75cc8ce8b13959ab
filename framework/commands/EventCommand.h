#pragma once

#include "engine/core/Asset.h"
#include "framework/commands/Command.h"
#include "framework/commands/TmEvent.h"

namespace LumoFramework {

/// A command that is mapped to a named event.
class EventCommand : public Command {
public:
    CommandMapper* CMapper() override;

    /// The event of the firing; it is emptied when its dispatch ends.
    IEvent* Evt() const { return m_Evt.Get(); }
    void SetEvt(IEvent* evt) { m_Evt = evt; }

private:
    Engine::Handle<IEvent> m_Evt;
};

/// Carries a script, and does nothing itself.
class LuaEventCommand : public EventCommand {
public:
    void Execute() override {}

    std::shared_ptr<Engine::TextAsset> LuaAsset;
};

} // namespace LumoFramework
