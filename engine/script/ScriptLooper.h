#pragma once

#include "engine/scene/Component.h"
#include "engine/script/ScriptFunction.h"

namespace Engine {

class ScriptState;

/// Gives the scripts their frame, late and fixed ticks (`Ticks` in ScriptState.h).
class ScriptLooper final : public Component {
public:
    /// `state` must have been started. It may be closed before this component goes.
    void SetState(const ScriptState& state);

private:
    void OnFixedStep(float deltaTime) override;
    void OnFrame(float deltaTime) override;
    void OnLateFrame(float deltaTime) override;

    ScriptFunctionPtr m_Fixed;
    ScriptFunctionPtr m_Frame;
    ScriptFunctionPtr m_Late;
};

} // namespace Engine
