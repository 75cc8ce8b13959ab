#pragma once

#include "framework/commands/CommandChannel.h"

namespace LumoFramework {

class BaseControllerCenter;
class BaseModelCenter;
class BaseViewCenter;

/// A set of bindings, which a subclass makes in its constructor. The controller centre creates each group and hands it
/// to the channel's `RegCommandGroup`.
class BaseCommandGroup : public Engine::Object {
public:
    BaseCommandGroup(BaseCommandChannel& channel, BaseControllerCenter& controlCenter, BaseModelCenter& modelCenter,
                     BaseViewCenter& viewCenter)
        : m_Channel(channel), m_ControlCenter(controlCenter), m_ModelCenter(modelCenter), m_ViewCenter(viewCenter) {}

    BaseCommandChannel& Channel() const { return m_Channel; }
    BaseControllerCenter& ControlCenter() const { return m_ControlCenter; }
    BaseModelCenter& GetModelCenter() const { return m_ModelCenter; }
    BaseViewCenter& GetViewCenter() const { return m_ViewCenter; }
    SignalCommandMapper& SignalMapper() const { return m_Channel.SignalMapper(); }
    EventCommandMapper& EventMapper() const { return m_Channel.EventMapper(); }
    const BaseCommandChannel::CommandTable& GetCommands() const { return m_Commands; }

protected:
    BaseCommandChannel::CommandTable m_Commands;
    BaseCommandChannel& m_Channel;
    BaseControllerCenter& m_ControlCenter;
    BaseModelCenter& m_ModelCenter;
    BaseViewCenter& m_ViewCenter;
};

} // namespace LumoFramework
