/*
 * Turns a table row into a running bullet. `Fire` and `FireLink` differ only in the kind they ask
 * for; both take an instance of the row's template from the pool and pass it to `Start`, which
 * finds or adds the component of that kind and initialises it. A step that fails gives null.
 */
#include "combat/bullets/SkillBullets.h"

#include "battle/entities/Entity.h"
#include "combat/bullets/BulletManager.h"
#include "combat/bullets/BulletTemplates.h"
#include "combat/bullets/SkillBulletType0View.h"
#include "combat/bullets/SkillBulletType10View.h"
#include "combat/bullets/SkillBulletType1View.h"
#include "combat/bullets/SkillBulletType2View.h"
#include "combat/bullets/SkillBulletType3View.h"
#include "combat/bullets/SkillBulletType4View.h"
#include "combat/bullets/SkillBulletType5View.h"
#include "combat/bullets/SkillBulletType6View.h"
#include "combat/bullets/SkillBulletType7View.h"
#include "combat/bullets/SkillBulletType8View.h"
#include "combat/bullets/SkillBulletType9View.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "tables/lookups/BulletLookups.h"

using namespace Engine;
using namespace LumoFramework;

// The position in the array is the kind, so the order must not change and a new kind goes at the
// end. Kind 6 gives the beam; -1 and 11 are out of range and give null.
const Type* SkillBulletBaseView::BulletTypeCS(int kind) {
    static const std::array kinds = {
        &TypeOf<SkillBulletType0View>(),  // carrier
        &TypeOf<SkillBulletType1View>(),  // hit area
        &TypeOf<SkillBulletType2View>(),  // projectile
        &TypeOf<SkillBulletType3View>(),  // falling strike
        &TypeOf<SkillBulletType4View>(),  // encircling
        &TypeOf<SkillBulletType5View>(),  // lightning
        &TypeOf<SkillBulletType6View>(),  // beam
        &TypeOf<SkillBulletType7View>(),  // returning
        &TypeOf<SkillBulletType8View>(),  // sight line
        &TypeOf<SkillBulletType9View>(),  // damage over time
        &TypeOf<SkillBulletType10View>(), // eraser
    };
    return kind >= 0 && kind < std::ssize(kinds) ? kinds[static_cast<std::size_t>(kind)] : nullptr;
}

namespace SkillBullets {

namespace {

SkillBulletBaseView* FireAs(int kind, int timeLineId, const SkillBulletCommonBusinessData& data, Entity* owner,
                            const AttributeBaseData& attributes, Entity* target) {
    constexpr Vec3 AboveTheField{0, 10, 0};
    const auto prefab = InjectorFactory::Get<BulletManager>().Templates().Load(data.BulletRes);
    Transform* instance = prefab ? prefab->Spawn(AboveTheField) : nullptr;
    if (!instance)
        return nullptr;
    return Start(*instance, kind, data, SkillBulletBaseView::OriginOf(timeLineId, owner, attributes, target));
}

} // namespace

SkillBulletBaseView* Fire(int timeLineId, const SkillBulletCommonBusinessData& data, Entity* owner,
                          const AttributeBaseData& attributes, Entity* target) {
    return FireAs(data.Type, timeLineId, data, owner, attributes, target);
}

SkillBulletBaseView* FireLink(int timeLineId, const SkillBulletCommonBusinessData& data, Entity* owner,
                              const AttributeBaseData& attributes, Entity* target) {
    // The beam looks up its own row by `data.ID`, so that ID needs a row in the beam's table
    // whatever `Type` says; without one its `OnInit` refuses.
    constexpr int Beam = 6;
    return FireAs(Beam, timeLineId, data, owner, attributes, target);
}

SkillBulletBaseView* Start(Transform& instance, int kind, const SkillBulletCommonBusinessData& data,
                           const BulletOrigin& origin) {
    const Type* type = SkillBulletBaseView::BulletTypeCS(kind);
    if (!type) {
        LoggerHelper::ErrorFormat("Skill bullet {0} has the unknown Type {1}", data.ID, kind);
        // The instance is already out of the pool, so a refusal has to hand it back.
        Post<DespawnToPoolSignal>(&instance);
        return nullptr;
    }
    SceneObject& object = instance.GetObject();
    // An instance used before can still carry the component, and a second one would make two
    // bullets of it. The cast holds only if every type in `BulletTypeCS` derives from
    // `SkillBulletBaseView`.
    Component* found = object.GetComponent(*type);
    auto& bullet = static_cast<SkillBulletBaseView&>(found ? *found : object.AddComponent(*type));
    // Taken before `Init`, in which the bullet can already hit and end. The handle is tested first
    // below, so `bullet` is not read once it is gone.
    const LifeHandle<SkillBulletBaseView> started = &bullet;
    bullet.Init(data, origin);
    return started && bullet.HasInit() ? &bullet : nullptr;
}

} // namespace SkillBullets
