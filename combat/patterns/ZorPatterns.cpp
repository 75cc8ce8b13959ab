/*
 * Turns a pattern and a row id into a controller that an entity can fire. A constexpr array pairs
 * each pattern with its template, its class of shot and a lookup into its own table, so one path
 * serves them all. That path reads the row, spawns the template at the fire point, hands the row
 * to the shot and registers the controller with the owner.
 */
#include "combat/patterns/ZorPatterns.h"

#include "battle/entities/Entity.h"
#include "combat/bullets/BulletManager.h"
#include "combat/bullets/BulletTemplates.h"
#include "combat/patterns/ZorShotCtrl.h"
#include "combat/patterns/ZorShots.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "tables/Tables.h"

using namespace Engine;
using namespace LumoFramework;

namespace ZorPatterns {

namespace {

struct Kind {
    std::string_view TemplateName;
    const Type& (*ShotType)();
    const SkillBulletBaseBusinessData* (*FindRow)(int id);
};

template <class Shot, class Lookup>
constexpr Kind KindOf(std::string_view templateName) {
    // The lambda captures nothing, so it converts to a plain function pointer and the array can be
    // constexpr. The table itself is fetched at each call.
    return {templateName, TypeOf<Shot>,
            [](int id) -> const SkillBulletBaseBusinessData* { return Tables::Get<Lookup>().Get(id); }};
}

/// In the order of `ZorPattern`.
constexpr Kind Kinds[] = {
    KindOf<ZorLinearShot, SkillBulletLinearBusinessDataList>("prefab_BH_Linear"),
    KindOf<ZorHoleCircleShot, SkillBulletHoleBusinessDataList>("prefab_BH_HoleCircle"),
    KindOf<ZorNwayShot, SkillBulletNwaysBusinessDataList>("prefab_BH_Nway"),
    KindOf<ZorRandomShot, SkillBulletRandomBusinessDataList>("prefab_BH_Random"),
    KindOf<ZorSinWaveBulletNwayShot, SkillBulletSinBusinessDataList>("prefab_BH_SinWave"),
    KindOf<ZorSpiralShot, SkillBulletSpiralBusinessDataList>("prefab_BH_Spiral"),
    KindOf<ZorParabolaNwaysShot, SkillBulletParabolaBusinessDataList>("prefab_BH_Parabola"),
    KindOf<ZorSpiralMultiNwayShot, SkillBulletSpiralNwayBusinessDataList>("prefab_BH_SpiralMultiNway"),
};

const Kind& Of(ZorPattern pattern) {
    // The enumerator's value is the index, with no range check, so a new pattern needs its entry
    // at the same position in `Kinds`.
    return Kinds[static_cast<std::size_t>(pattern)];
}

Vec3 DeviationOf(const SkillBulletBaseBusinessData& row) {
    const std::vector<int>& deviation = row.FirePointDeviation;
    // A list of any length but three, an empty one included, yields the default offset.
    return deviation.size() == 3 ? Vec3(deviation[0], deviation[1], deviation[2]) : Vec3();
}

} // namespace

std::string_view TemplateName(ZorPattern pattern) {
    return Of(pattern).TemplateName;
}

const SkillBulletBaseBusinessData* FindRow(ZorPattern pattern, int id) {
    return Of(pattern).FindRow(id);
}

void Prepare(ZorPattern pattern, int id, Entity& owner) {
    if (owner.ShotCtrlIsContainId(id))
        return;
    const Kind& kind = Of(pattern);
    const SkillBulletBaseBusinessData* row = kind.FindRow(id);
    if (!row)
        return;
    const auto prefab = InjectorFactory::Get<BulletManager>().Templates().Load(kind.TemplateName);
    if (!prefab)
        return;
    Transform* instance = prefab->Spawn(DeviationOf(*row), owner.GetTransform().FindDescendant(row->FirePoint));
    if (!instance)
        return;

    auto* controller = instance->GetComponent<ZorShotCtrl>();
    const Transform* shotChild = instance->Find("Shot");
    // The cast holds because the component is looked up by the entry's own type, and each of those
    // derives from `ZorBaseShot`.
    auto* shot = static_cast<ZorBaseShot*>(shotChild ? shotChild->GetObject().GetComponent(kind.ShotType()) : nullptr);
    if (!controller || !shot) {
        LoggerHelper::ErrorFormat("{0} needs a ZorShotCtrl, and a {1} on its child \"Shot\"", kind.TemplateName,
                                  kind.ShotType().Name());
        // The instance has been spawned by now, so a way out that doesn't register it has to give
        // it back.
        return Post<DespawnToPoolSignal>(instance);
    }
    shot->InitConfig(*row, &owner);
    if (!owner.AddShotCtrl(id, controller))
        Post<DespawnToPoolSignal>(instance);
}

} // namespace ZorPatterns
