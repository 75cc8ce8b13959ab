#pragma once

/// The camp of an entity.
enum class EntityType {
    Unknown = 0, ///< never initialised
    Hero = 1,
    SubHero = 2, ///< an ally that a tree drives
    Enemy = 3,
    NPC = 4,
    Trap = 5, ///< also the boxes of the open-box mode
    Rune = 6,
    OppositeHero = 7, ///< a rival's tank in the arena
    Box = 8,          ///< stands in no relation to anybody
};

enum class RelationType { Unknown = 0, Self = 1, Friendly = 2, Neutral = 3, Hostile = 4 };

enum class StunType {
    Frozen = 0, ///< the animator stands still
    Dizzy = 1,  ///< the animator plays "dizzy"
};
