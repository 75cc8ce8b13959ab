#pragma once

#include "tests/support/game/Battlefield.h"

class BulletManager;
class WalkingEntity;

/// The heaviest fight that the game is made for, on a field the size of the benchmark `BulletStorm`'s: 2,000 pattern
/// bullets, 100 skill bullets, 300 walls, 300 pickups, 60 enemies whose trees walk and cast, and five heroes with 40
/// learned skills each. Hits bring their buffs, effects, sounds, texts and bars; nobody dies. One for each process.
class DesignLoad : public Battlefield {
public:
    static constexpr int PatternBullets = 2000, Shells = 100, VolleySize = 500;

    DesignLoad();

    static BulletManager& Bullets();
    /// The rest of a frame whose fixed step has run.
    static void Frame();

    /// Has the actors fire, in turn, what is missing; the pattern bullets come with the next step and frame.
    void TopUp(int patternBullets = PatternBullets, int skillBullets = Shells);
    /// Runs a greater load and then that one, so that pools and lists have grown beyond the peaks that chance brings.
    void WarmUp(int patternBullets = PatternBullets);
    /// Up to the frame in which a volley of `VolleySize` leaves.
    void StartVolley();
    /// The enemies' trees, and the heroes' own fire.
    void SetActing(bool areActing);

    /// Those that have taken health.
    int Hits = 0;

private:
    void AddField();
    void AddWeapons();
    void AddActors();
    void AddLearnedSkills();

    /// The heroes first.
    std::vector<WalkingEntity*> m_Actors;
    std::size_t m_Turn = 0;
};
