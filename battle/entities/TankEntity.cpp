/*
 * Prepares a tank for each life and fills in its talents. `PrepareTank` replaces the skill system,
 * sets the energy and readies the path agent; `InitTalentData` must follow it, because the skills
 * go into the system created there. The tank's statistics are kept per side and actor id, outside
 * the tank itself. While it moves, the turret is turned with the hull only if nothing is being
 * attacked.
 */
#include "battle/entities/TankEntity.h"

#include "battle/flow/ScriptIds.h"
#include "battle/state/BattleManager.h"
#include "battle/world/LayerManager.h"
#include "combat/roguelike/RoguelikeSkillSystem.h"
#include "engine/core/Describe.h"
#include "engine/physics/RigidBody.h"
#include "framework/util/TagConst.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

// A row of the global table, read anew for each life.
constexpr int FullEnergyRow = 220;

} // namespace

void TankEntity::InitTalentData(int normalSkillLevel, int initiativeSkillLevel, int passiveSkill1Level,
                                int passiveSkill2Level, std::span<const int> passiveSkills,
                                std::span<const int> equipSkills) {
    NormalSkillLevel = normalSkillLevel;
    InitiativeSkillLevel = initiativeSkillLevel;
    PassiveSkill1Level = passiveSkill1Level;
    PassiveSkill2Level = passiveSkill2Level;

    // This copy shares ownership, so the system outlives the calls below even if the member is
    // reset meanwhile. Without a system the levels are still stored, but no skill is added.
    const auto skills = RoguelikeSystem;
    if (!skills)
        return;
    for (const int id : passiveSkills)
        skills->AddSkill(id);
    for (const int id : equipSkills)
        skills->AddSkill(id);
    // Levels count from 1 and the list from 0: with three entries, level 2 takes the second, while
    // 0 and 4 add nothing.
    const auto addChosen = [&skills](const std::vector<int>& byLevel, int level) {
        if (level >= 1 && level <= std::ssize(byLevel))
            skills->AddSkill(byLevel[level - 1]);
    };
    addChosen(ActorData->PassiveSkill1, PassiveSkill1Level);
    addChosen(ActorData->PassiveSkill2, PassiveSkill2Level);
}

// Reads the energy and the agent's speed from `AttributeData`, so the attributes must be in place
// before.
void TankEntity::PrepareTank() {
    m_CanBeAttack = true;
    LayerManager::ChangeObjectTag(GetObject(), TagConst::HeroTag);
    // A system left from an earlier life has to be released before its pointer is overwritten.
    ReleaseRoguelikeSystem();
    RoguelikeSystem = std::make_shared<RoguelikeSkillSystem>(*this);
    CurEnergy = static_cast<float>(AttributeData.BaseMp);
    m_FullEnergy = Tables::GlobalFloat(FullEnergyRow);

    GetObject().GetOrAddComponent<RigidBody>().MakeImmovable();
    PrepareAgent();
}

// Does nothing without a system, so it can be called at the start of a first life too.
void TankEntity::ReleaseRoguelikeSystem() {
    if (!RoguelikeSystem)
        return;
    RoguelikeSystem->Release();
    Retire(std::move(RoguelikeSystem));
}

// An existing record is kept, so a tank created again goes on with its earlier numbers. Tanks of
// one side with the same actor id share a record, and other entity types get none.
void TankEntity::OpenCombatData() {
    const auto open = [this](BattleManager::CombatDatas& side) {
        if (!side.contains(ActorData->ID))
            side[ActorData->ID] = std::make_shared<CombatData>();
    };
    if (GetEntityType() == EntityType::Hero)
        open(Battle().HeroCombatDatas);
    else if (GetEntityType() == EntityType::OppositeHero)
        open(Battle().OppositeHeroCombatDatas);
}

void TankEntity::TurnBodyAndTurret(Quat rotation) {
    for (Transform* part : {BodyTransform(), RotateTransform()})
        if (part)
            part->SetLocalRotation(rotation);
}

// With a target the turret is left alone, or each move would drag its aim back towards the hull.
void TankEntity::OnAstarMove() {
    if (!AttackingEnemy())
        WalkingEntity::OnAstarMove();
}

void TankEntity::Describe(TypeBuilder<TankEntity>& type) {
    type.Base<WalkingEntity>()
        .Property("RoguelikeSystem", &TankEntity::RoguelikeSystem, &TankEntity::RoguelikeSystem)
        .Method("InitTalentData", [](TankEntity& self, int normal, int initiative, int passive1, int passive2,
                                     const ScriptTablePtr& passiveSkills, const ScriptTablePtr& equipSkills) {
            // `InitTalentData` only reads the ids during the call and keeps no span, so
            // temporaries are enough.
            self.InitTalentData(normal, initiative, passive1, passive2, ReadScriptIds(passiveSkills),
                                ReadScriptIds(equipSkills));
        });
}
