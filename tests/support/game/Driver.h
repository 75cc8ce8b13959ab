#pragma once

#include "engine/core/Math.h"

/// Plays a battle by the pointer alone: it drives round obstacles to the enemies, then to an NPC, then to the door, and
/// takes a card of every choice. A dialog that it doesn't know is closed.
class Driver {
public:
    /// How it behaves while there are enemies. All but the first leave the tanks' skills to the button "Auto", and take
    /// the first, second and third card of the level-ups in turn.
    enum class Style {
        /// Drives up to the nearest, whatever flies at it.
        Straight,
        /// Doesn't touch the stick.
        Standing,
        // The hands keep their distance, get out of the way of what they see coming, and fetch runes and skill boxes: a
        // weak one late, and often not at all; a good one like a player who knows the game; a perfect one like no
        // player.
        WeakHand,
        GoodHand,
        PerfectHand,
    };

    explicit Driver(Style style = Style::Straight) : m_Style(style) {}

    /// Acts, and runs a few frames.
    void Step();
    void LetGo();

private:
    /// False when no dialog waits.
    bool AnswerDialog();
    bool IsHand() const { return m_Style >= Style::WeakHand; }
    /// The heading that it keeps among enemies, instead of `wish`.
    Engine::Vec3 Dodge(Engine::Vec3 wish);
    /// Where it would like to be; `from` to stay.
    Engine::Vec3 Goal(Engine::Vec3 from) const;
    void Steer(Engine::Vec3 direction);

    Style m_Style;
    bool m_Holds = false;
    Engine::Vec3 m_LastPosition{0};
    Engine::Vec3 m_Heading{0};
    /// In game time.
    float m_HeadingEnds = 0;
    int m_Steps = 0;
    int m_LevelOfLastNpc = -1;
    int m_Picks = 0;
};
