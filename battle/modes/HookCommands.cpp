/*
 * Enters and leaves the idle mode and keeps its heroes in step with the scripts' team list. Entry
 * marks HookManager as hooking, finds a map name and finishes in OnMap once the map has been
 * spawned; failures on the way meet in GiveUp. The hero command compares the list with the heroes
 * standing and those still on their way, spawns the missing ones and releases after the last
 * arrival. Leaving is split in two: HookFinishCommand empties the field and leaves a clear
 * pending, and HookClearInGameDataCommand unloads the manager.
 */
#include "battle/modes/HookCommands.h"

#include "battle/entities/EntityManager.h"
#include "battle/flow/ScriptIds.h"
#include "battle/flow/Teardown.h"
#include "battle/modes/HookEntities.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameNode.h"
#include "battle/world/MapManager.h"
#include "battle/world/Quiltmap.h"
#include "engine/core/Assert.h"
#include "engine/scene/SceneObject.h"
#include "engine/trees/TreeOwner.h"
#include "framework/commands/CommandChannel.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/sound/SoundSignals.h"
#include "framework/util/AppConst.h"
#include "framework/util/GameConst.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/CameraFollow.h"
#include "shell/script/LuaManager.h"
#include "shell/script/Util.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/StageLookups.h"

#include <algorithm>

using namespace Engine;
using namespace LumoFramework;

namespace {

const LuaManager& Scripts() {
    return InjectorFactory::Get<LuaManager>();
}

bool Holds(const std::vector<int>& ids, int id) {
    return std::ranges::find(ids, id) != ids.end();
}

/// In the order of the hero root's children.
std::vector<HookHeroEntity*> StandingHeroes() {
    std::vector<HookHeroEntity*> heroes;
    if (const Transform* root = GameNode::HeroRoot())
        for (const Transform* child : root->Children())
            if (auto* hero = child->GetComponent<HookHeroEntity>(); hero && hero->IsInPlay())
                heroes.push_back(hero);
    return heroes;
}

} // namespace

void HookCreateMapCommand::Execute() {
    GameLogic::SetResolutionSize();
    // Set before the map is there, so that an entry cut short still counts as a stay that has to
    // be unloaded.
    m_Manager.hooking = true;
    Battle().ScanAStarFinished = false;
    Battle().SceneLevelData = nullptr; // or the last battle's level would scale the enemies
    GameNode::EnsureAstar();

    std::string name;
    LoggerHelper::Guard([&] { name = FindMapName(); });
    if (name.empty())
        return GiveUp();
    Spawn("prefab_" + name, nullptr, Vec3(0), {this, &HookCreateMapCommand::OnMap});
}

std::string HookCreateMapCommand::FindMapName() {
    // The chapter number serves as a stage id: its row gives the world, and the scripts' entry for
    // that world gives the map.
    const int chapter = m_Manager.CurrentChapter();
    const StageData* stage = Tables::Get<StageWorldData>().GetStageData(chapter);
    if (!stage) {
        Tables::LogMissingRow(main::Stage::TableName, chapter);
        return {};
    }
    const auto world = ValueAs<ScriptTablePtr>(Scripts().CallFunction("HookDataList.GetByWorldId", stage->WorldId));
    std::string name = world ? world->Get<std::string>("HangUpMap") : "";
    if (name.empty())
        LoggerHelper::ErrorFormat("The scripts name no HangUpMap for world {0}", stage->WorldId);
    return name;
}

void HookCreateMapCommand::GiveUp() {
    m_Manager.Unload();
    Abandon();
}

void HookCreateMapCommand::OnMap(Transform* map) {
    if (!map)
        return GiveUp();
    m_Manager.hookMap = map;
    // It builds nothing here, and only answers questions about cells.
    auto& builder = map->GetObject().GetOrAddComponent<Quiltmap>();
    GameNode::SetQmCreator(&builder);
    builder.SetQmcAsset(
        InjectorFactory::Get<ResourcesManager>().LoadAssetSync<TileMapAsset>(ViewConst::asset_hookEmpty));
    map->SetLocalScale({1, 1, GameLogic::Hight_Fix});
    GameNode::FindMarkers();
    // This asks GameNode for the door, so it has to follow FindMarkers on the new map.
    HideDoorSigns();

    auto& mapManager = InjectorFactory::Get<MapManager>();
    mapManager.SetGameDoor(/*close=*/true);
    mapManager.MapRect = HookManager::Field;
    if (CameraFollow* camera = GameNode::GetCameraFollow())
        camera->FixedPosition();
    UIManager::CloseUI(ViewConst::prefab_UIHome, /*recoveryLast=*/true);
    // The home screen could be used up to now.
    UIManager::GiveUpOpening();
    UIManager::ClearPopUI();
    Release();
}

void HookCreateMapCommand::HideDoorSigns() {
    const SceneObject* door = GameNode::GetTeleport();
    if (!door)
        return;
    // The signs are looked for below the door's parent. A missing one is logged and doesn't stop
    // the entry.
    const Transform* frame = door->GetTransform().Parent();
    for (const char* name : {"LevelNum", "DoorIcon_Start"}) {
        if (const Transform* label = frame ? frame->FindDescendant(name) : nullptr)
            label->GetObject().SetActive(false);
        else
            LoggerHelper::ErrorFormat("The idle map's door has no \"{0}\"", name);
    }
}

void HookCreateHeroCommand::Execute() {
    if (!m_Manager.hooking)
        return Release();
    const ScriptTablePtr model = Scripts().GetLuaModelTable("HookModel");
    std::vector<int> ids = ReadScriptIds(model ? model->Get<ScriptTablePtr>("tankList") : nullptr);
    // This needs the full list. Run after the ids already present are struck out below, it would
    // take those heroes for unlisted and send them away.
    RemoveUnlisted(ids);
    LoggerHelper::Log("BattleCreateHeroCommand start");
    AppConst::IsHooking = true;

    // Heroes still being spawned by an earlier run count as present too, or they would come twice.
    // A list of 1011, 0, 1007 with 1011 standing leaves 0 and 1007: two places are found, and the
    // second is used.
    std::vector<int> present = m_Manager.heroesUnderWay;
    for (const HookHeroEntity* hero : StandingHeroes())
        present.push_back(hero->ActorData->ID);
    std::erase_if(ids, [&present](int id) { return Holds(present, id); });

    // A 0 is an empty seat, which keeps its share of the band.
    const std::vector<Vec3> points = FindPlaces(static_cast<int>(ids.size()));
    m_UnderWay = 0;
    for (std::size_t i = 0; i < ids.size(); ++i)
        if (ids[i] != 0)
            CreateHero(ids[i], points[i]);

    // Also without a tank: it leads back, and to the choice of a team.
    BattleVisit::ShowUI(ViewConst::prefab_UIHookGameTop, {}, {}, {}, UIOpenType::Replace);
    // Without a spawn there is no callback to release the command.
    if (m_UnderWay == 0)
        Release();
}

void HookCreateHeroCommand::RemoveUnlisted(const std::vector<int>& team) {
    // A spawn can't be called back from here. Striking its id makes the arrival callback hand the
    // instance to the pool.
    std::erase_if(m_Manager.heroesUnderWay, [&team](int id) { return !Holds(team, id); });
    for (HookHeroEntity* hero : StandingHeroes())
        if (!Holds(team, hero->ActorData->ID))
            hero->Despawn();
}

/// A place steps forward for each hero that stands too near.
std::vector<Vec3> HookCreateHeroCommand::FindPlaces(int number) const {
    // With a gap of 2, a point one unit from a hero and at z 5 moves to z 7.
    const float gap = glm::length(GameConst::SubHeroOffset_2_2);
    std::vector<Vec3> points = m_Manager.GetHeroPositions(number);
    for (const HookHeroEntity* hero : StandingHeroes())
        for (Vec3& point : points)
            if (glm::distance(hero->GetTransform().Position(), point) <= gap)
                point.z += gap;
    return points;
}

void HookCreateHeroCommand::CreateHero(int actorId, Vec3 point) {
    // The call leaves its result in LastGetTankData, which is read right after it, so no other
    // lookup may come between the two.
    Scripts().CallFunction("TankModel.GetTankDataById", actorId);
    const ScriptTablePtr model = Scripts().GetLuaModelTable("TankModel");
    const ScriptTablePtr tank = model ? model->Get<ScriptTablePtr>("LastGetTankData") : nullptr;
    if (!tank)
        return LoggerHelper::ErrorFormat("The scripts have no data of the idle tank {0}", actorId);
    const int attackLevel = Util::Int(tank->Get("attackLevel")), skillLevel = Util::Int(tank->Get("activeSkillLevel"));
    const ActorBusinessData* actor = Tables::Row<ActorBusinessDataList>(actorId);
    if (!actor)
        return;

    // Counted after the last early return, so a tank without data or row isn't waited for.
    ++m_UnderWay;
    m_Manager.heroesUnderWay.push_back(actorId);
    Spawn(ModelOf(*actor), GameNode::HeroRoot(), point, [this, actorId, attackLevel, skillLevel](Transform* instance) {
        std::vector<int>& underWay = m_Manager.heroesUnderWay;
        // If a tank was taken off and put back meanwhile, two spawns share one id entry. The first
        // to arrive claims it and the second goes back to the pool.
        if (const auto wanted = std::ranges::find(underWay, actorId); wanted != underWay.end()) {
            underWay.erase(wanted);
            if (instance)
                SetUpHero(*instance, actorId, attackLevel, skillLevel);
        } else if (instance) { // it was taken off the team meanwhile
            Post<DespawnToPoolSignal>(instance);
        }
        // Failed and unwanted arrivals count down as well, or the command would wait forever.
        TARN_ASSERT(m_UnderWay > 0, m_UnderWay);
        if (--m_UnderWay == 0)
            Release();
    });
}

void HookCreateHeroCommand::SetUpHero(Transform& instance, int actorId, int normalSkillLevel,
                                      int initiativeSkillLevel) {
    Post<GameCreatePlayerSignal>(&instance);
    auto& hero = Entity::TakeOrAdd<HookHeroEntity>(instance);
    hero.RemoveEnterNextLevel = true;
    if (!hero.Init(EntityManager::GenerateSerialId(), actorId, EntityType::Hero))
        return;
    // Skill levels are set before the tree starts to act, and without a loaded tree nothing is
    // started.
    hero.InitTalentData(normalSkillLevel, initiativeSkillLevel);
    if (hero.GiveTree(ViewConst::asset_HangUp_BT) == WalkingEntity::TreeLoad::Loaded)
        hero.GetTreeOwner()->Start();
}

void HookFinishCommand::Execute() {
    auto& manager = InjectorFactory::Get<HookManager>();
    // From here on, enemies whose warning is still showing aren't created. The pending clear lets
    // an instance already on its way be set up and then withdrawn, since the manager hasn't been
    // unloaded yet.
    manager.hooking = false;
    manager.isClearPending = true;
    Post<StopBGMSignal>();
    manager.RemoveMap();
    Teardown::RemoveFighters();
    Teardown::EmptyRoots();
    Teardown::ResumeTime();
    UIManager::CloseUI(ViewConst::prefab_UIHookGameTop, /*recoveryLast=*/true);
    UIManager::ClearPopUI();
    UIManager::ShowUI(ViewConst::prefab_UIHome, UIOpenType::Replace);
    Teardown::ForgetMainHero();
    ReleaseAfter(0.5f, TIME::DELTA_TIME);
}

void HookClearInGameDataCommand::Execute() {
    InjectorFactory::Get<HookManager>().Unload();
    ReleaseAfter(1.2f);
}
