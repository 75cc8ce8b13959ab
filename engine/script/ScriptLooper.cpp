/*
 * Looks up the three Run functions of Ticks once and calls them from the component's callbacks, so
 * a replaced Ticks needs another SetState.
 */
#include "engine/script/ScriptLooper.h"

#include "engine/script/ScriptState.h"

namespace Engine {

namespace {

void Tick(const ScriptFunctionPtr& run, float deltaTime) {
    // Null before SetState, or when it found no such function.
    if (run)
        run->Call(deltaTime);
}

} // namespace

void ScriptLooper::SetState(const ScriptState& state) {
    m_Fixed = state.GetFunction("Ticks.Fixed.Run");
    m_Frame = state.GetFunction("Ticks.Frame.Run");
    m_Late = state.GetFunction("Ticks.Late.Run");
}

void ScriptLooper::OnFixedStep(float deltaTime) {
    Tick(m_Fixed, deltaTime);
}

void ScriptLooper::OnFrame(float deltaTime) {
    Tick(m_Frame, deltaTime);
}

void ScriptLooper::OnLateFrame(float deltaTime) {
    Tick(m_Late, deltaTime);
}

} // namespace Engine
