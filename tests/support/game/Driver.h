#pragma once

#include "engine/core/Math.h"

/// Plays a battle by the pointer alone: it drives round obstacles to the enemies, then to an NPC, then to the door, and
/// takes a card of every choice.
class Driver {
public:
    /// How it behaves while there are enemies. The last two leave the tanks' skills to the button "Auto", and take the
    /// first, second and third card of the level-ups in turn.
    enum class Style {
        /// Drives up to the nearest, whatever flies at it.
        Straight,
        /// Keeps its distance, gets out of the way of what it sees coming, and fetches runes and skill boxes.
        Dodging,
        /// Doesn't touch the stick.
        Standing,
    };

    explicit Driver(Style style = Style::Straight) : m_Style(style) {}

    /// Acts, and runs a few frames.
    void Step();
    void LetGo();

private:
    /// False when no dialog waits.
    bool AnswerDialog();
    /// Where it would like to be; `from` to stay.
    Engine::Vec3 Goal(Engine::Vec3 from) const;
    void Steer(Engine::Vec3 direction);

    Style m_Style;
    bool m_Holds = false;
    Engine::Vec3 m_LastPosition{0};
    int m_Steps = 0;
    int m_LevelOfLastNpc = -1;
    int m_Picks = 0;
};
