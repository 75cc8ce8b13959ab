#pragma once

#include "battle/entities/EntityType.h"

namespace Engine {
class Transform;
}

/// The steps that the ends of levels, battles and modes have in common. Each skips what isn't there.
namespace Teardown {

/// Has a whole group teleport away, from its last member to its first.
void AutoDespawnGroup(EntityType type);
/// Returns every child to its pool. Entities below it leave properly first, and no level ends by that.
void DespawnChildren(Engine::Transform* parent);
void RemoveLevelLayer();
void RemoveMap();
/// Bullets, entities and pickups.
void RemoveFighters();
/// The enemies' root, then the heroes'.
void EmptyRoots();
/// Ends a slow motion, and gives one pause count back.
void ResumeTime();
void ForgetMainHero();

void UnloadPathObject();
/// The pools' idle instances, then the bundles that nobody uses.
void UnloadPools();

} // namespace Teardown
