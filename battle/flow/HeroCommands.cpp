/*
 * Brings the team and the level's allies onto the map, and completes a revive. Spawns answer
 * through callbacks, so the creating commands count what they asked for and release when the last
 * answer is in, or straight away if they asked for nothing. The state in BattleManager steers
 * them: IsReborn decides where the heroes stand and which setup they get, and orRC whether the
 * fallen are left out. The revive step works on the heroes of the entity group, so they must have
 * been created before it runs.
 */
#include "battle/flow/HeroCommands.h"

#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/entities/SubHeroEntity.h"
#include "battle/flow/CurrentLevel.h"
#include "battle/flow/ScriptIds.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/ReviveHistory.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/GameNode.h"
#include "battle/world/QMChapterData.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/effects/TimedEffect.h"
#include "combat/roguelike/SkillManager.h"
#include "combat/skills/AbilitySystem.h"
#include "engine/core/Assert.h"
#include "framework/commands/CommandChannel.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/util/GameConst.h"
#include "framework/util/ViewConst.h"
#include "shell/script/Util.h"
#include "shell/session/PlayerData.h"
#include "shell/session/SessionSupport.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// What every hero of an up-shoot stage carries.
constexpr int UpShootBuff = 3001;
/// The `Global` row of the pause after a revive, in milliseconds.
constexpr int RevivePauseRow = 203;

// Without a start marker the offset is dropped as well, and everyone stands at the origin.
Vec3 AtStart(Vec3 offset) {
    return GameNode::PlayerBronPos ? GameNode::PlayerBronPos->Position() + offset : Vec3(0);
}

/// A copy, because skills and buffs may change the group.
std::vector<LifeHandle<Entity>> Heroes() {
    const auto& group = InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Hero);
    return {group.begin(), group.end()};
}

// With three levels in the asset, 0 to 2 are looked up and 3 falls back to the first; an empty
// asset gives null. The first level is a pointer into the chapter, so the caller must hold the
// chapter while using it.
QMCLevelData* LevelOrFirst(QMChapterData& chapter, int level) {
    if (level < std::ssize(chapter.listLevel))
        return chapter.GetLevelData(level, 0);
    return chapter.listLevel.empty() ? nullptr : &chapter.listLevel.front();
}

} // namespace

void BattleCreateHeroCommand::Execute() {
    LoggerHelper::Log("BattleCreateHeroCommand start");
    // The counts start afresh on each run, because an m_Index of 0 is what picks the main hero.
    m_Index = m_UnderWay = 0;
    Battle().IsTeamRestored = Battle().orRC == 1 && !Battle().IsReborn;
    if (Battle().CurrentChapter() == StageIds::TestDrive) {
        CreateTestHero();
    } else {
        const PlayerData::Tanks& team = Session::Player().TankDatas;
        // HeroCount and the size of the team both limit the loop; the open-box copy sets HeroCount
        // to 1, so only the first slot is looked at. The offset comes from the slot and the full
        // team size, so a tank that stays away leaves its place empty and the others don't move
        // up.
        for (int i = 0; i < Battle().HeroCount && i < std::ssize(team); ++i)
            if (const auto& [tankId, tank] = team[i]; tank && TakesPart(tankId))
                CreateHero(*tank, HeroEntity::FollowOffset(static_cast<int>(team.size()), i));
    }
    // If no tank takes part or none has an actor row, no callback will come to finish the step.
    if (m_UnderWay == 0)
        OnFinished();
}

/// In a resumed run the fallen stay away, until a revive.
bool BattleCreateHeroCommand::TakesPart(int tankId) const {
    // The saved health is kept per tank id, and a value of 0 means fallen. After a revive it isn't
    // asked, so the whole team comes back.
    return Battle().orRC != 1 || Battle().IsReborn ||
           UPlayerPrefs::GetLong(fmt::format(PrefsConst::Hero_LastCurHP, tankId)) > 0;
}

Vec3 BattleCreateHeroCommand::PlaceOf(Vec3 offset) const {
    if (!Battle().IsReborn)
        return AtStart(offset);
    const Vec3 wanted = Battle().HeroRebornPos + offset;
    // The offset may put a hero where nobody can walk, so the nearest walkable point is taken. A
    // zero vector counts as no point found, and then the wanted place is used after all.
    const Vec3 walkable = CommonUtility::GetNearestPostion(wanted);
    return walkable == Vec3(0) ? wanted : walkable;
}

void BattleCreateHeroCommand::CreateHero(const ScriptTable& tank, Vec3 offset) {
    const auto number = [&tank](const char* field) { return Util::Int(tank.Get(field)); };
    // A tank without an actor row is dropped before it is counted, so that the step doesn't wait
    // for it.
    const ActorBusinessData* actor = Tables::Row<ActorBusinessDataList>(number("tankId"));
    if (!actor)
        return;
    // Read out now and captured by value, because the callback may run when the reference to the
    // script table is no longer valid.
    const Talents talents{.AttackLevel = number("attackLevel"),
                          .ActiveSkillLevel = number("activeSkillLevel"),
                          .PassiveSkill1Level = number("passiveSkill1Level"),
                          .PassiveSkill2Level = number("passiveSkill2Level"),
                          .PassiveSkills = ReadScriptIds(tank, "passiveSkill"),
                          .EquipSkills = ReadScriptIds(tank, "equipSkills")};
    ++m_UnderWay;
    Spawn(ModelOf(*actor), GameNode::HeroRoot(), PlaceOf(offset), [this, actor, talents](Transform* instance) {
        // A failed spawn brings null. It must still be counted down, or the sequence would never
        // go on.
        if (instance)
            SetUpHero(*instance, actor->ID, talents);
        TARN_ASSERT(m_UnderWay > 0, m_UnderWay);
        if (--m_UnderWay == 0)
            OnFinished();
    });
}

void BattleCreateHeroCommand::SetUpHero(Transform& instance, int actorId, const Talents& talents) {
    auto& hero = Entity::TakeOrAdd<HeroEntity>(instance);
    hero.initAngle = Quat();
    // The order of arrival decides here, not the order of the team: if the second tank loads
    // first, it becomes the main hero.
    if (m_Index == 0)
        MakeMainHero(hero);
    // A hero that fails here leaves m_Index as it was. If that was the first arrival, the index is
    // still 0 and the next one is made the main hero in its place.
    if (!hero.Init(EntityManager::GenerateSerialId(), actorId, EntityType::Hero))
        return;
    hero.InitTalentData(talents.AttackLevel, talents.ActiveSkillLevel, talents.PassiveSkill1Level,
                        talents.PassiveSkill2Level, talents.PassiveSkills, talents.EquipSkills);
    hero.AttachHealthBar();
    ++m_Index;
    // The arrival effect belongs to the start of a battle and is left out after a revive.
    if (!Battle().IsReborn)
        SpawnTimedEffect({.Name = ViewConst::prefab_Effect_Common_zhaohuan, .Parent = &instance, .Seconds = 3});
}

/// A tank that the player doesn't own, at its first level and star, and with all its talents.
void BattleCreateHeroCommand::CreateTestHero() {
    const ActorBusinessData* actor = Tables::Row<ActorBusinessDataList>(Battle().TestTankID);
    if (!actor)
        return;
    // This only tells Execute that a spawn is under way. It isn't counted down, since the callback
    // finishes the step itself, with or without an instance.
    ++m_UnderWay;
    Spawn(ModelOf(*actor), GameNode::HeroRoot(), AtStart(Vec3(0)), [this, actor](Transform* instance) {
        if (!instance)
            return OnFinished();
        auto& hero = Entity::TakeOrAdd<HeroEntity>(*instance);
        hero.initAngle = Quat();
        hero.InitAttributeData(actor->ID, /*level=*/1, /*star=*/1);
        if (hero.Init(EntityManager::GenerateSerialId(), actor->ID, EntityType::Hero)) {
            // The length of each list serves as the level: a tank with five CommonAtk entries gets
            // attack level 5.
            hero.InitTalentData(std::ssize(actor->CommonAtk), std::ssize(actor->TankSkill),
                                std::ssize(actor->PassiveSkill1), std::ssize(actor->PassiveSkill2));
            hero.AttachHealthBar();
            MakeMainHero(hero);
        }
        OnFinished();
    });
}

void BattleCreateHeroCommand::MakeMainHero(HeroEntity& hero) {
    // The signal carries the transform, because GameNode still names the previous main hero, or
    // none, when it is posted.
    Post<GameCreatePlayerSignal>(&hero.GetTransform());
    GameNode::SetMainHero(&hero.GetTransform());
    GameNode::SetHeroEntityScript(&hero);
}

void BattleCreateHeroCommand::OnFinished() {
    // A revive brings new hero entities, so the learned skills are loaded again once they stand.
    // At the start of a battle BattleInitSkillCommand does this.
    if (Battle().IsReborn)
        InjectorFactory::Get<SkillManager>().InitLocalLearnedSkill();
    UPlayerPrefs::SetBool(PrefsConst::Hero_Dead, false);
    Release();
}

void BattleCreateSubHeroCommand::Execute() {
    LoggerHelper::Log("cmd:BattleCreateSubHeroCommand");
    m_TotalCount = m_CreateCount = 0;
    const auto chapter = CurrentLevel::LoadChapter();
    const SceneLevelData* row = Battle().SceneLevelData;
    const QMCLevelData* level = chapter && row ? LevelOrFirst(*chapter, row->Level) : nullptr;
    // A level that already counts as finished gets no allies, and neither does one without
    // placements or a scene row.
    if (level && !Battle().LevelFinish())
        for (const QMC::EntityData& placement : level->EntityList)
            if (placement.entityType == QMC::EntityType::Teammate)
                CreateAlly(placement.id, CurrentLevel::PointOf(placement));
    // With no ally asked for, no callback will come to finish the step.
    if (m_TotalCount == 0)
        FinishCommand();
}

void BattleCreateSubHeroCommand::CreateAlly(int actorId, Vec3 position) {
    const ActorBusinessData* actor = Tables::Row<ActorBusinessDataList>(actorId);
    if (!actor)
        return;
    ++m_TotalCount;
    Spawn(ModelOf(*actor), GameNode::HeroRoot(), position, [this, actorId](Transform* instance) {
        if (instance) {
            auto& ally = Entity::TakeOrAdd<SubHeroEntity>(*instance);
            ally.RemoveEnterNextLevel = true;
            if (ally.Init(EntityManager::GenerateSerialId(), actorId, EntityType::SubHero))
                ally.AttachHealthBar();
        }
        // Failed spawns count too. With three allies asked for, the third answer finishes the
        // step, whatever the other two brought.
        if (++m_CreateCount >= m_TotalCount)
            FinishCommand();
    });
}

void BattleCreateSubHeroCommand::FinishCommand() {
    // The buff is given at this late point because the heroes must already be in play to receive
    // it. Each hero is its own caster, and a stage without allies passes through here as well.
    if (Battle().CurrentStageType() == StageType::DungeonJeDiShoots)
        for (const LifeHandle<Entity>& hero : Heroes())
            if (hero && hero->IsInPlay())
                hero->GetBuffSystem()->AttachBuff(UpShootBuff, hero.Get());
    Release();
}

void BattleCheckHerosRebornCommand::Execute() {
    if (ReviveHistory::CheckReborn()) {
        const int skillId = Tables::GlobalInt(ReviveHistory::rebornSkill);
        for (const LifeHandle<Entity>& entity : Heroes()) {
            auto* hero = dynamic_cast<HeroEntity*>(entity.Get());
            if (!hero || !hero->IsInPlay())
                continue;
            AbilitySystem& abilities = *hero->GetAbilitySystem();
            // The skill is only lent: added, cast once and taken away again. If the add brought
            // nothing, the cast is skipped.
            abilities.AddAbility(skillId);
            if (abilities.GetAbility(skillId))
                abilities.ExecuteAbility(skillId, hero);
            abilities.RemoveAbility(skillId);
            hero->OnReborn();
        }
        // Without this the next run of the step would cast the revive skill again.
        ReviveHistory::ResetReborn();
    }
    // The pause is held even when no revive was chosen. Wait counts real time, so the pause
    // doesn't stop it; a row of 1500 gives 1.5 seconds. It is given back before the release, so
    // that the next step doesn't start under it.
    TakePause();
    Wait(Tables::GlobalInt(RevivePauseRow) * GameConst::MilliValue, [this] {
        GiveBackPause();
        Release();
    });
}
