#pragma once

#include "engine/core/Value.h"

namespace Engine {

namespace Lua {
class Machine;
}

/// An error in a script, with its traceback, or a script that can't be read.
struct ScriptError : std::runtime_error {
    using runtime_error::runtime_error;
};

/// Something of the script state that C++ holds, always by `shared_ptr`: dropping the last one releases it. It may
/// outlive the state; from then on it does nothing and answers none. Main thread only.
class ScriptReference : public Foreign {
public:
    ScriptReference(std::shared_ptr<Lua::Machine> machine, int slot, const void* identity)
        : m_Machine(std::move(machine)), m_Slot(slot), m_Identity(identity) {}
    ScriptReference(const ScriptReference&) = delete;
    ~ScriptReference() override;

    /// False once the state is closed.
    bool IsValid() const;

    const void* Identity() const override { return m_Identity; }
    bool IsFunction() const override { return false; }
    /// Throws `ScriptError`.
    Value Invoke(std::span<const Value> arguments) const override;
    /// Throws `BadCast` for a coroutine or a file, which is no empty table.
    ValueList Items() const override;
    ValueMap Entries() const override;

    Lua::Machine& Owner() const { return *m_Machine; }
    /// The place in the state's registry.
    int Slot() const { return m_Slot; }

private:
    std::shared_ptr<Lua::Machine> m_Machine;
    int m_Slot;
    const void* m_Identity;
};

} // namespace Engine
