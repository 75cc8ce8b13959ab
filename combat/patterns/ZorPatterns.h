#pragma once

#include <string_view>

class Entity;
class ZorShotCtrl;
struct SkillBulletBaseBusinessData;

/// The bullet patterns. Each has its table, its template and its class of shot.
enum class ZorPattern { Linear, HoleCircle, Nway, Random, SinWave, Spiral, Parabola, SpiralMultiNway };

/// How a time line gets a pattern ready; it then fires and stops it through `Entity::ShotCtrlFire` and `ShotCtrlStop`.
namespace ZorPatterns {

/// "prefab_BH_Linear" and so on.
std::string_view TemplateName(ZorPattern pattern);
/// The row of that pattern's table, or null; not logged.
const SkillBulletBaseBusinessData* FindRow(ZorPattern pattern, int id);
/// Mounts a controller for row `id` on the owner's fire point, and registers it there under `id`. Does nothing when the
/// owner has one already, or without the row or the template.
void Prepare(ZorPattern pattern, int id, Entity& owner);

} // namespace ZorPatterns
