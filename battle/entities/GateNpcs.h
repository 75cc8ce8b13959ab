#pragma once

#include "engine/core/Math.h"

#include <vector>

struct ActorBusinessData;
struct NpcData;

/// The NPCs that a gate brings out together. The door waits for the player to visit one, so it is opened when none
/// appears.
class GateNpcs {
public:
    // An NPC without a row, or without its actor's, is logged and takes no place.

    /// One behind the other, with room to pass each by.
    void LineUp(const std::vector<int>& npcIds);
    /// All at one point, close to the door.
    void Gather(const std::vector<int>& npcIds);
    /// From now on, whoever of them the player hasn't met is there again in a resumed run.
    void Spawn() const;

private:
    bool Add(int npcId, Engine::Vec3 point);

    struct Entry {
        const NpcData* Npc;
        const ActorBusinessData* Actor;
        Engine::Vec3 Point;
    };

    std::vector<Entry> m_Entries;
};
