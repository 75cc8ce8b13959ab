// What an entity shows: the flash and squash of a hit, tints, shield materials, the wheel trail and the health bar.
#include "battle/entities/EntityLooks.h"

#include "battle/entities/Entity.h"
#include "battle/world/GameNode.h"
#include "combat/attributes/AttributeConst.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/resources/LoadIfKnown.h"
#include "framework/timers/TimersManager.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/HealthViewBase.h"
#include "tables/lookups/ActorLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr float FlashSeconds = 0.2f;
constexpr float SquashSeconds = 0.02f;
constexpr float RecoverSeconds = 0.08f;
constexpr float TailEffectScale = 8;

/// Empty for whom none is shown.
std::string_view HealthBarOf(const Entity& entity) {
    // Types other than Enemy, opposite heroes among them, share the plain bar, and the actor row
    // isn't read for them.
    if (entity.GetEntityType() != EntityType::Enemy)
        return ViewConst::prefab_HPbar;
    // Enemies of an actor type not listed here get the empty name, on which AttachHealthBar leaves
    // without touching anything.
    switch (entity.ActorData->ActorType) {
    case AttributeConst::NormalNpc: return ViewConst::prefab_HPbar_Enemy;
    case AttributeConst::EliteNpc: return ViewConst::prefab_HPbar_EnemyElite;
    case AttributeConst::MinionNpc: return ViewConst::prefab_HPbar_EnemyMinion;
    default: return {};
    }
}

} // namespace

void EntityLooks::Find(const Entity& owner) {
    std::vector<MeshRenderer*> meshes;
    owner.GetObject().GetComponentsInChildren(meshes);
    MainMeshs.assign(meshes.begin(), meshes.end());
    // The first material of the first mesh stands for the whole object: ResetMeshMaterials later
    // puts this one on all of the meshes.
    if (!meshes.empty() && !meshes.front()->Materials().empty())
        MainMaterial = meshes.front()->Materials().front();
    ShieldInsideMaterial = LoadIfKnown<Material>(ViewConst::mat_Enemy_ShieldMat_Inside);
    ShieldOutsideMaterial = LoadIfKnown<Material>(ViewConst::mat_Enemy_ShieldMat_Outside);
    TrackRoot = owner.GetTransform().FindDescendant("TrackRoot");
    MainBone = owner.GetTransform().FindDescendant("MainBone");
    // The scale at rest. Hits are computed from it and return to it, so it has to be taken while
    // no squash is running.
    if (MainBone)
        MainBoneScale = MainBone->LocalScale();
}

void EntityLooks::CreateTailEffect(Entity& owner) {
    if (owner.ActorData->WheelEffect.empty())
        return;
    // Parents are tried in order: the track root, then the body, then the entity's own transform.
    Transform* parent = TrackRoot ? TrackRoot.Get() : owner.BodyTransform();
    SpawnFromPool({.Name = owner.ActorData->WheelEffect, .Parent = parent ? parent : &owner.GetTransform()},
                  LifeHandle(&owner), [this](Transform& effect) {
                      // The trail is handed over in a callback, so an earlier one is given back
                      // only when its successor is there. Calling CreateTailEffect twice thus
                      // leaves one trail.
                      ReturnToPool(TailEffect);
                      TailEffect = &effect;
                      effect.SetLocalScale(Vec3(TailEffectScale));
                  });
}

void Entity::BeHit(float hittedAngle, bool playHitAni) {
    if (!m_IsInPlay)
        return;
    SetBeHitMeshPower();
    // Counted in unscaled time, so the flash also ends while game time is slowed or stopped.
    TimersManager::Delay(*this, FlashSeconds, {this, &Entity::ResetMeshPower}, TIME::UNSCALED_DELTA_TIME);
    OnBeHit(hittedAngle, playHitAni);
}

void Entity::StartHittedScale(float hitAngle) {
    if (!m_Looks->MainBone)
        return;
    // The bone grows to 1.2 in height and shrinks along the direction of the hit. At 0 degrees the
    // factors are 1, 1.2 and 0.7; at 90 they are 0.7, 1.2 and 1; at 45 both sides get about 0.79.
    // The absolute values make opposite directions look alike.
    const float angle = glm::radians(hitAngle);
    const Vec3 squash{1 - std::abs(0.3f * std::sin(angle)), 1.2f, 1 - std::abs(0.3f * std::cos(angle))};
    // Bone and scale are captured by value, as this runs after the method has returned. The goal
    // is the scale at rest, not the one found at the hit, so hits in quick succession don't add
    // up.
    const auto recover = [bone = m_Looks->MainBone, scale = m_Looks->MainBoneScale] {
        Tween::Scale(*bone, scale, RecoverSeconds);
    };
    Tween::Scale(*m_Looks->MainBone, m_Looks->MainBoneScale * squash, SquashSeconds).OnComplete(recover);
}

void Entity::SetMeshPower(float power) {
    for (const auto& mesh : m_Looks->MainMeshs)
        if (mesh)
            mesh->Overrides().SetFloat(ShaderNames::Get().Power, power);
}

void Entity::SetMeshColor(Color color) {
    for (const auto& mesh : m_Looks->MainMeshs)
        if (mesh)
            mesh->Overrides().SetColor(ShaderNames::Get().ToonColor, color);
}

void Entity::SetShieldMeshMaterials() {
    const std::array materials{m_Looks->ShieldInsideMaterial, m_Looks->ShieldOutsideMaterial};
    // The shield needs both layers. If either failed to load, the meshes keep what they wear.
    if (!materials[0] || !materials[1])
        return;
    for (const auto& mesh : m_Looks->MainMeshs)
        if (mesh)
            mesh->SetMaterials(materials);
}

void Entity::ResetMeshMaterials() {
    for (const auto& mesh : m_Looks->MainMeshs)
        if (mesh)
            mesh->SetMaterial(m_Looks->MainMaterial);
}

void Entity::SetTailEffectActive(bool active) {
    if (m_Looks->TailEffect)
        m_Looks->TailEffect->GetObject().SetActive(active);
}

void Entity::AttachHealthBar() {
    // An entity out of play is treated like one that shows no bar: whatever bar it has stays.
    const std::string_view name = m_IsInPlay ? HealthBarOf(*this) : "";
    if (name.empty())
        return;
    // The old bar goes before the new one is looked up, so there are never two, but a failed load
    // or spawn leaves the entity with none.
    DespawnHealthBar();
    const auto barTemplate = LoadIfKnown<Template>(name);
    Transform* bar = barTemplate ? PoolMgr()->Spawn(name, &barTemplate->Root().GetTransform(), {}, {},
                                                    GameNode::UI3DRoot(), /*refCountIncrease=*/true)
                                 : nullptr;
    if (!bar)
        return;
    bar->SetAsFirstSibling();
    const bool isHero = m_EntityType == EntityType::Hero || m_EntityType == EntityType::OppositeHero;
    const Type& viewType = isHero ? TypeOf<HealthView>() : TypeOf<EnemyHealthView>();
    // A bar from the pool may still carry the view of an earlier use, which is then taken over
    // instead of adding a second.
    Component* present = bar->GetObject().GetComponent(viewType);
    auto& view = static_cast<HealthViewBase&>(present ? *present : bar->GetObject().AddComponent(viewType));
    healthView = &view;
    view.ownerTransform = &GetTransform();
    view.Init(this);
}

void Entity::DespawnHealthBar() {
    // The handle is emptied before the view is despawned, so code reached from there finds no bar,
    // and a second call does nothing.
    if (HealthViewBase* view = std::exchange(healthView, {}).Get())
        view->Despawn();
}
