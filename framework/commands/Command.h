#pragma once

#include "framework/core/IReference.h"
#include "framework/signals/Payload.h"

namespace LumoFramework {

class CommandMapper;

/// One step of work, which a mapper creates and executes when its signal or event fires.
///
/// In a sequence the next command starts when this one calls `Release`. In a parallel binding it is released as soon as
/// `Execute` returns, unless it has called `Retain`. A released command stays whole until the end of the frame, so it
/// may go on after its own `Release`; then it is gone, with the callbacks bound to it, or serves another firing. So one
/// that waits calls `Retain`, and one that starts something without waiting for it gives that an `Owning` callback:
///
///     TimersManager::SetTimer(0.5f, Owning(&ClearLevelCommand::OpenDoor)); // with `{this, ...}` it would stay shut
///     Release();
class Command : public Engine::Object, public IReference {
public:
    static void Describe(Engine::TypeBuilder<Command>& type);

    virtual void Execute() = 0;
    virtual void Retain() { m_Retained = true; }
    /// Harmless when it is released already.
    virtual void Release();
    /// A pooled command resets its own fields here.
    void Clear() override {}

    /// A signal's arguments, or the event.
    const Payload& Data() const { return m_Data; }
    void SetData(const Payload& data) { m_Data = data; }
    /// The script value that was mapped with this class.
    const Engine::Value& LuaPath() const { return m_LuaPath; }
    void SetLuaPath(const Engine::Value& value) { m_LuaPath = value; }
    bool bRetain() const { return m_Retained; }
    void SetBRetain(bool retain) { m_Retained = retain; }
    /// The command's place in its binding, from 0.
    int sequenceId() const { return m_SequenceId; }
    void SetSequenceId(int id) { m_SequenceId = id; }

    /// The mapper that `Release` tells.
    virtual CommandMapper* CMapper() = 0;

protected:
    /// A callback that keeps this command alive beyond its release, for as long as it is held. It equals only its own
    /// copies. Kept in a field of the command, it keeps that for ever.
    template <std::derived_from<Command> C, class... Args>
    Engine::Callback<void(Args...)> Owning(void (C::*method)(Args...)) {
        return Owning([self = static_cast<C*>(this), method](Args... args) { (self->*method)(args...); });
    }
    /// For a closure that uses `this`.
    template <class Closure>
    auto Owning(Closure closure) {
        return [self = shared_from_this(), closure = std::move(closure)]<class... Args>(
                   Args&&... args) -> std::invoke_result_t<const Closure&, Args...> {
            return closure(std::forward<Args>(args)...);
        };
    }

    /// The mapper that created it; null when none did.
    CommandMapper* m_CommandMapper = nullptr;

private:
    friend class CommandMapper;

    Payload m_Data;
    Engine::Value m_LuaPath;
    int m_SequenceId = 0;
    bool m_Retained = false;
};

/// A command that is mapped to a signal:
///
///     void Execute() override {
///         const auto& [name, volume] = Arguments<PlaySFXByVolumeSignal>();
///         ...
///     }
class SignalCommand : public Command {
public:
    CommandMapper* CMapper() override;

protected:
    /// The arguments of signal `S`, as a tuple.
    template <class S>
    const typename S::Tuple& Arguments() const {
        return Data().As<typename S::Tuple>();
    }
};

} // namespace LumoFramework
