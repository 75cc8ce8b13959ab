// What an entity shows: the flash and squash of a hit, tints, shield materials and the health bar.
#include "battle/entities/Entity.h"
#include "battle/world/GameNode.h"
#include "combat/attributes/AttributeConst.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "framework/pools/ObjectPoolManager.h"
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

} // namespace

void Entity::FindMeshes() {
    std::vector<MeshRenderer*> meshes;
    GetObject().GetComponentsInChildren(meshes);
    m_MainMeshs.assign(meshes.begin(), meshes.end());
    if (!meshes.empty() && !meshes.front()->Materials().empty())
        m_MainMaterial = meshes.front()->Materials().front();
    m_ShieldInsideMaterial = LoadIfKnown<Material>(ViewConst::mat_Enemy_ShieldMat_Inside);
    m_ShieldOutsideMaterial = LoadIfKnown<Material>(ViewConst::mat_Enemy_ShieldMat_Outside);
}

void Entity::BeHit(float hittedAngle, bool playHitAni) {
    if (!m_IsInPlay)
        return;
    SetBeHitMeshPower();
    TimersManager::Delay(*this, FlashSeconds, {this, &Entity::ResetMeshPower}, TIME::UNSCALED_DELTA_TIME);
    OnBeHit(hittedAngle, playHitAni);
}

void Entity::StartHittedScale(float hitAngle) {
    if (!m_MainBone)
        return;
    const float angle = glm::radians(hitAngle);
    const Vec3 squash{1 - std::abs(0.3f * std::sin(angle)), 1.2f, 1 - std::abs(0.3f * std::cos(angle))};
    const auto recover = [bone = m_MainBone, scale = m_MainBoneScale] { Tween::Scale(*bone, scale, RecoverSeconds); };
    Tween::Scale(*m_MainBone, m_MainBoneScale * squash, SquashSeconds).OnComplete(recover);
}

void Entity::SetMeshPower(float power) {
    for (const auto& mesh : m_MainMeshs)
        if (mesh)
            mesh->Overrides().SetFloat(ShaderNames::Get().Power, power);
}

void Entity::SetMeshColor(Color color) {
    for (const auto& mesh : m_MainMeshs)
        if (mesh)
            mesh->Overrides().SetColor(ShaderNames::Get().ToonColor, color);
}

void Entity::SetShieldMeshMaterials() {
    if (!m_ShieldInsideMaterial || !m_ShieldOutsideMaterial)
        return;
    const std::array materials{m_ShieldInsideMaterial, m_ShieldOutsideMaterial};
    for (const auto& mesh : m_MainMeshs)
        if (mesh)
            mesh->SetMaterials(materials);
}

void Entity::ResetMeshMaterials() {
    for (const auto& mesh : m_MainMeshs)
        if (mesh)
            mesh->SetMaterial(m_MainMaterial);
}

void Entity::AttachHeroHealthBar() {
    AttachHealthBar(ViewConst::prefab_HPbar, TypeOf<HealthView>());
}

void Entity::AttachAllyHealthBar() {
    AttachHealthBar(ViewConst::prefab_HPbar, TypeOf<EnemyHealthView>());
}

void Entity::AttachEnemyHealthBar() {
    switch (ActorData ? ActorData->ActorType : 0) {
    case AttributeConst::NormalNpc: return AttachHealthBar(ViewConst::prefab_HPbar_Enemy, TypeOf<EnemyHealthView>());
    case AttributeConst::EliteNpc:
        return AttachHealthBar(ViewConst::prefab_HPbar_EnemyElite, TypeOf<EnemyHealthView>());
    case AttributeConst::MinionNpc:
        return AttachHealthBar(ViewConst::prefab_HPbar_EnemyMinion, TypeOf<EnemyHealthView>());
    default: return;
    }
}

void Entity::AttachHealthBar(std::string_view templateName, const Type& viewType) {
    DespawnHealthBar();
    const auto barTemplate = m_IsInPlay ? LoadIfKnown<Template>(templateName) : nullptr;
    Transform* bar = barTemplate ? PoolMgr()->Spawn(templateName, &barTemplate->Root().GetTransform(), {}, {},
                                                    GameNode::UI3DRoot(), /*refCountIncrease=*/true)
                                 : nullptr;
    if (!bar)
        return;
    bar->SetAsFirstSibling();
    Component* present = bar->GetObject().GetComponent(viewType);
    auto& view = static_cast<HealthViewBase&>(present ? *present : bar->GetObject().AddComponent(viewType));
    healthView = &view;
    view.ownerTransform = &GetTransform();
    view.Init(this);
}

void Entity::DespawnHealthBar() {
    if (HealthViewBase* view = std::exchange(healthView, {}).Get())
        view->Despawn();
}
