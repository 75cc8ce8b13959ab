#pragma once

#include "engine/core/Math.h"

#include <vector>

struct ActorBusinessData;
struct NpcData;

/// The NPCs that a gate brings out together. The door waits for the player to visit one, so it is opened when none
/// appears.
class GateNpcs {
public:
    /// False, and logged, when that NPC or its actor has no row.
    bool Add(int npcId, Engine::Vec3 point);
    void Spawn() const;

private:
    struct Entry {
        const NpcData* Npc;
        const ActorBusinessData* Actor;
        Engine::Vec3 Point;
    };

    std::vector<Entry> m_Entries;
};
