#pragma once

#include "engine/core/Math.h"

/// Plays a battle as a simple player does, by the pointer alone: it drives round obstacles to the enemies, then to an
/// NPC, then to the door, and takes the first card of every choice. It doesn't dodge.
class Driver {
public:
    /// Acts, and runs a few frames.
    void Step();
    void LetGo();

private:
    /// False when no dialog waits.
    bool AnswerDialog();
    Engine::Vec3 Goal(Engine::Vec3 from) const;
    void Steer(Engine::Vec3 direction);

    bool m_Holds = false;
    Engine::Vec3 m_LastPosition{0};
    int m_Steps = 0;
    int m_LevelOfLastNpc = -1;
};
