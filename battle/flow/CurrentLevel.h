#pragma once

#include "engine/core/Math.h"

#include <memory>

namespace Engine {
class Transform;
}
namespace QMC {
struct EntityData;
}
class QMChapterData;

/// What several commands need to know of the level that is being played.
namespace CurrentLevel {

/// The placements of its stage. Null, and logged, when the stage has no row or the asset doesn't load.
std::shared_ptr<QMChapterData> LoadChapter();
/// The middle of a placement's cell.
Engine::Vec3 PointOf(const QMC::EntityData& placement);
/// The parent of its obstacles, traps and water; null when the scene has none.
Engine::Transform* Layer();
/// The `Store` row of its stage's skill choice.
int SkillPoolStore();

/// Gives what was built on the map its depth.
void StretchMap();
/// For a level in which nothing is left to do: it counts as finished, and its door opens.
void OpenWayOut();

} // namespace CurrentLevel
