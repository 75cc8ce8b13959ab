#pragma once

#include "framework/commands/EventDispatcher.h"
#include "framework/commands/SignalCommandMapper.h"

namespace LumoFramework {

class BaseCommandGroup;

namespace Detail {

template <class S, class Tuple>
struct Poster;
template <class S, class... Args>
struct Poster<S, std::tuple<Args...>> {
    void operator()(Posted<Args>... args) const {
        if (S* signal = InjectorFactory::Find<S>())
            signal->Dispatch(args...);
    }
};

} // namespace Detail

/// Where work is handed in. Nothing is queued: by the time a post returns, its listeners and parallel commands are
/// through, and a sequence has taken its first step. Main thread only.
class BaseCommandChannel : public Engine::Object {
    /// Spelled out, not deduced, so that a poster may write `{this, &Door::Open}` or `{}`.
    template <class T, std::size_t I>
    using Argument = Detail::Posted<std::tuple_element_t<I, typename T::Tuple>>;

public:
    using CommandTable = std::unordered_map<Engine::Value, Engine::Value>;

    static void Describe(Engine::TypeBuilder<BaseCommandChannel>& type);

    BaseCommandChannel();
    BaseCommandChannel(const BaseCommandChannel&) = delete;

    SignalCommandMapper& SignalMapper() { return m_SignalCommandMap; }
    EventCommandMapper& EventMapper() { return m_EventCommandMap; }
    EventDispatcher& GetEventDispatcher() { return m_EventDispatcher; }

    /// Dispatches the singleton of signal `T`. Nothing happens when there is none: nobody can be listening.
    template <class T>
    void PostCommand() {
        Post<T>();
    }
    template <class T>
    void PostCommand(Argument<T, 0> data1) {
        Post<T>(data1);
    }
    template <class T>
    void PostCommand(Argument<T, 0> data1, Argument<T, 1> data2) {
        Post<T>(data1, data2);
    }
    template <class T>
    void PostCommand(Argument<T, 0> data1, Argument<T, 1> data2, Argument<T, 2> data3) {
        Post<T>(data1, data2, data3);
    }
    template <class T>
    void PostCommand(Argument<T, 0> data1, Argument<T, 1> data2, Argument<T, 2> data3, Argument<T, 3> data4) {
        Post<T>(data1, data2, data3, data4);
    }
    template <class T>
    void PostCommand(Argument<T, 0> data1, Argument<T, 1> data2, Argument<T, 2> data3, Argument<T, 3> data4,
                     Argument<T, 4> data5) {
        Post<T>(data1, data2, data3, data4, data5);
    }
    /// Throws `BadCast` for a type that is no signal without arguments.
    void PostCommand(const Engine::Type& type);

    /// `eventType` is a text, or any other `Engine::Value`.
    template <class Name>
    void PostEventCommand(const Name& eventType, const Engine::Value& data = {}) {
        m_EventDispatcher.Dispatch(eventType, data);
    }

    /// Merges the group's command table into `Commands()`. Its bindings were made by its constructor, and outlive it.
    void RegCommandGroup(const BaseCommandGroup& commandGroup);
    static const CommandTable& Commands();

private:
    template <class T>
    static constexpr Detail::Poster<T, typename T::Tuple> Post{};

    SignalCommandMapper m_SignalCommandMap;
    EventCommandMapper m_EventCommandMap;
    EventDispatcher m_EventDispatcher;
};

class CommandChannel : public BaseCommandChannel {
public:
    static void Describe(Engine::TypeBuilder<CommandChannel>& type);

    /// The one channel of the process. It is no singleton of the injector.
    static CommandChannel& GetInstance();
};

/// Posts signal `S` on the channel: `Post<HeroDeadSignal>(id)`. It is an object, so that its parameters are the
/// signal's own and a poster may write `{this, &Door::Open}` or `{}`.
template <class S>
inline constexpr Detail::Poster<S, typename S::Tuple> Post;

/// The one object of signal `S`, to add a listener to or remove one from.
template <class S>
S& SignalOf() {
    static S& signal = *InjectorFactory::ToSingleton<S>();
    return signal;
}

/// The channel's named events.
inline EventDispatcher& Events() {
    return CommandChannel::GetInstance().GetEventDispatcher();
}

} // namespace LumoFramework
