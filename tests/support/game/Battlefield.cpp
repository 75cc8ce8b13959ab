/*
 * Runs the real game without its update, services and login, on a small field written as text. The
 * tables that a test touches are read into maps, changed there, and written back just before
 * packing, so rows and assets must be added before the start. The start then drives an offline
 * context by frames of zero length until its load sequence ends, and opens all bundles. The full
 * start also builds the map and puts the battle into its fighting state, after which actors can be
 * added.
 */
#include "tests/support/game/Battlefield.h"

#include "app/GameRooms.h"
#include "app/GameSetup.h"
#include "battle/entities/EnemyEntity.h"
#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/entities/SubHeroEntity.h"
#include "battle/state/BattleManager.h"
#include "battle/world/BattleCreateMapCommand.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "battle/world/PathFindingManager.h"
#include "battle/world/QMChapterData.h"
#include "battle/world/Quiltmap.h"
#include "engine/assets/SceneLoader.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "engine/scene/Template.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/ui/UIManager.h"
#include "protocol/Stage.pb.h"
#include "shell/startup/GameContext.h"
#include "shell/startup/GameLoadConfigCommand.h"
#include "shell/startup/StartupCommands.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"

#include <fmt/format.h>

#include <set>
#include <sstream>

using namespace Engine;
using namespace LumoFramework;

namespace {

struct LoadSignal : Signal<> {};
struct BuildFieldSignal : Signal<> {};

/// Skips the update, the services' start and the login.
class OfflineContext : public GameContext {
public:
    using GameContext::GameContext;

    bool IsLoaded = false;

private:
    struct LoadedCommand : SignalCommand {
        void Execute() override {
            current->IsLoaded = true;
            Release();
        }
    };
    // The way from LoadedCommand back to the context. It must be set before LoadSignal is posted,
    // and it allows one context at a time.
    static inline OfflineContext* current = nullptr;

    // Nothing is downloaded, so the manifest signal is dispatched by hand, once its listener is in
    // place.
    void HotUpdate() override {
        ListenToManifest();
        m_ManifestSignal->Dispatch();
    }
    void PostCommand() override {
        current = this;
        SignalMapper()
            .Map<LoadSignal>()
            .To<GameLoadConfigCommand>()
            .To<GameLoadLanguageCommand>()
            .To<GameLoadBundleCommand>()
            .To<LoadedCommand>()
            .InSequence();
        // Only mapped here. Start posts it, so StartWithoutField leaves the field unbuilt.
        SignalMapper().Map<BuildFieldSignal>().To<BattleCreateMapCommand>().InSequence();
        Post<LoadSignal>();
    }
};

// Hands the engine's frames and fixed steps to the context. Context must be set before the first
// frame, as it is used unchecked.
struct Entry : Component {
    void OnFrame(float deltaTime) override { Context->Update(deltaTime); }
    void OnFixedStep(float deltaTime) override { Context->FixedUpdate(deltaTime); }

    std::shared_ptr<OfflineContext> Context;
};

// Empty pieces between separators stay, but one after a closing separator is dropped: "a||b|"
// gives "a", "" and "b".
std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    std::istringstream stream{std::string(text)};
    for (std::string piece; std::getline(stream, piece, separator);)
        pieces.push_back(piece);
    return pieces;
}

// The condition is checked before the first frame, so one that already holds costs none. The limit
// of 60 seconds is real time, since game time stands still here.
void Await(const std::function<bool()>& condition, std::string_view what) {
    // Bundles open on another thread, so the frames that this takes are made to count no time.
    for (const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60); !condition(); Loop::Frames(1, 0))
        if (std::chrono::steady_clock::now() > end)
            throw std::runtime_error(fmt::format("The battlefield waited in vain for {0}", what));
}

// Throws when the row or the template is missing, so a wrong id shows at the spawn. The pool may
// hand back an object that already has its entity component, hence TakeOrAdd.
template <class Kind>
Kind& SpawnActor(int actorId, Vec3 position, Transform* root) {
    const ActorBusinessData* row = Tables::Row<ActorBusinessDataList>(actorId);
    const auto source = row ? InjectorFactory::Get<ResourcesManager>().LoadAssetSync<Template>(ModelOf(*row)) : nullptr;
    if (!source)
        throw std::runtime_error(fmt::format("The actor {0} has no row or no template", actorId));
    Transform* spawned = InjectorFactory::Get<ObjectPoolManager>().Spawn(ModelOf(*row), &source->Root().GetTransform(),
                                                                         position, {}, root);
    return Entity::TakeOrAdd<Kind>(*spawned);
}

void Begin(Entity& entity, int actorId, EntityType type) {
    if (!entity.Init(InjectorFactory::Get<EntityManager>().GenerateSerialId(), actorId, type))
        throw std::runtime_error(fmt::format("The actor {0} lacks a row", actorId));
}

// A rim of 15 cells across surrounds 17 rows of 13. Rows are written from 16 down to 0, so row 2
// is the third line above the lower rim. Its P stands at index 7, the middle column, and places
// the object Player_BornPostion.
std::string FieldMap() {
    std::string map = "origin 4 4\n[legend]\n# Rim\n. Pa_Inside\nP Pa_Inside Start\n"
                      "[build]\nfloor Pa_Inside\nedge Rim\nobject Start name=Player_BornPostion\n[map]\n";
    const std::string rim(15, '#');
    map += rim + '\n';
    for (int row = 16; row >= 0; --row)
        map += row == 2 ? "#......P......#\n" : "#.............#\n";
    return map + rim + '\n';
}

} // namespace

Battlefield::Battlefield() {
    // The sample must be in first: AddAsset looks there for a file to replace, and AddRow reads
    // the sample's tables from it.
    m_Content.AddSample();
    AddAsset("TestField.tilemap", FieldMap());
    AddAsset("TestChapter.asset", R"({"class": "QMChapterData", "listLevel": [{"Id": 0}, {"Id": 1}]})");
    AddAsset("TestStand.asset", R"({"class": "BehaviourTree", "root": {"node": "Sequence", "children": [
        {"task": "Condition_CheckDead"}, {"task": "Action_Despawn"}]}})");
    AddAsset("TestAnchors.prefab", R"({
        "components": {"CapsuleCollider": {"Center": [0, 1, 0], "Radius": 0.5, "Height": 2},
                       "Animator": {"Controller": {"asset": "asset_ActorAnimator"}}},
        "children": [{"name": "Top", "position": [0, 1.5, 0]}, {"name": "Center", "position": [0, 0.5, 0]},
                     {"name": "Bottom"},
                     {"name": "R", "children": [{"name": "MainBone", "components": {"MeshRenderer": {}}}]}]})");
    AddAsset("TestTank.prefab", R"({"template": "prefab_TestAnchors", "children": [{"name": "Body"},
        {"name": "Rotate", "children": [{"name": "FirePoint", "position": [0, 0.5, 0.5]}]}]})");
    AddAsset("Monster_900002.prefab",
             R"({"template": "prefab_TestAnchors", "children": [{"name": "FirePoint", "position": [0, 0.5, 0.5]}]})");

    AddRow("Stage", "ID=900000 Type=1 WorldId=1 NextStageID=-1 BattleResource=TestChapter MaxLevel=1");
    // Gives rows 900000 and 900001, whose levels match those of TestChapter and the gates that
    // Start records.
    for (const int level : {0, 1})
        AddRow("StageLevel", fmt::format("ID=90000{0} Chapter=900000 Level={0} LevelType=1 MapResource=TestField "
                                         "AtkRatio=1 HpRatio=1",
                                         level));
    AddHeroRows(HeroId);
    AddEnemyRows(EnemyId);
    AddHeroRows(AllyId);
    AddRow("ActorCall", "ID=900003 OrBeAttacked=1");
}

Battlefield::~Battlefield() {
    // Find can answer null, so a field whose game never started has nothing to release.
    if (auto* modules = InjectorFactory::Find<BaseControllerCenter>())
        modules->Release();
}

// Reads a table from its source text on first use and answers the same object afterwards, so
// earlier changes stay.
Battlefield::Table& Battlefield::TableOf(const std::string& name) {
    const auto [entry, isNew] = m_Tables.try_emplace(name);
    Table& table = entry->second;
    if (!isNew)
        return table;
    std::vector<std::string> columns;
    for (const std::string& line : Split(m_Content.Text("tables/" + name + ".tsv"), '\n')) {
        if (line.empty() || line.starts_with('#'))
            continue;
        const std::vector<std::string> cells = Split(line, '\t');
        // The first line that is neither empty nor a comment names the columns. A later row with
        // more cells than that makes at(i) throw.
        if (columns.empty()) {
            columns = cells;
            continue;
        }
        Row& row = table.Rows.emplace_back();
        for (std::size_t i = 0; i < cells.size(); ++i)
            row[columns.at(i)] = cells[i];
    }
    table.KeyColumn = columns.at(0);
    return table;
}

void Battlefield::AddRow(const std::string& tableName, std::string_view cells) {
    Row given;
    // Each cell is cut at its first "=", and a name given twice keeps its last value, so callers
    // can put defaults first and a test's cells behind them. Values can't hold blanks.
    for (const std::string& cell : Split(cells, ' '))
        if (const std::size_t equals = cell.find('='); !cell.empty())
            given[cell.substr(0, equals)] = cell.substr(equals + 1);
    Table& table = TableOf(tableName);
    auto& rows = table.Rows;
    const auto key = given.find(table.KeyColumn);
    // Cells without the key column match no row and are appended as a new one.
    const auto same =
        std::ranges::find_if(rows, [&](Row& row) { return key != given.end() && row[table.KeyColumn] == key->second; });
    Row& row = same == rows.end() ? rows.emplace_back() : *same;
    for (const auto& [column, value] : given)
        row[column] = value;
}

void Battlefield::AddHeroRows(int actorId, std::string_view cells) {
    // The doubled braces come out as the literal text Actor_{0}_Ani. The caller's cells stand
    // last, so "ModelPath=prefab_Tank_1001" in them beats the default model.
    AddRow("Actor", fmt::format("ID={0} ModelPath=prefab_TestTank AnimatorPath=Actor_{{0}}_Ani ActorType=1 PosType=2 "
                                "AtkType=2 Repel=1 BaseAttri=1&1000|2&100|4&1000|5&40 {1}",
                                actorId, cells));
}

void Battlefield::AddEnemyRows(int actorId, std::string_view cells, std::string_view tree) {
    AddHeroRows(actorId, fmt::format("ModelPath=prefab_Monster_900002 ActorType=2 {0}", cells));
    AddRow("Monster", fmt::format("ID={0} Chapter={1} ActorId={0} Lv=1 Beahvior={2}", actorId, StageId, tree));
}

void Battlefield::AddAsset(const std::string& fileName, std::string text) {
    // Assets are asked for without their folder, as prefab_TestTank for TestTank.prefab, so one
    // file name should have one place.
    m_Content.Add(m_Content.PlaceOf(fileName, "bundles/test/" + fileName), std::move(text));
}

void Battlefield::StartWithoutField() {
    for (auto& [name, table] : m_Tables) {
        // The union of the columns of all rows, so a column that only an added row names gets into
        // the header too. The set sorts them by name, so the order of the source file isn't kept.
        std::set<std::string> columns{table.KeyColumn};
        for (const Row& row : table.Rows)
            for (const auto& [column, value] : row)
                columns.insert(column);
        std::string text = fmt::format("{0}\n", fmt::join(columns, "\t"));
        for (Row& row : table.Rows) {
            std::vector<std::string_view> cells;
            // A cell that the row lacks is created empty here. The views taken before stay valid,
            // as a map's entries don't move when others are inserted.
            for (const std::string& column : columns)
                cells.push_back(row[column]);
            text += fmt::format("{0}\n", fmt::join(cells, "\t"));
        }
        m_Content.Add("tables/" + name + ".tsv", std::move(text));
    }
    m_Content.Pack();

    setenv("LC_ALL", "en_US.UTF-8", 1);
    RegisterGameTypes();
    InstallGameRooms();
    UPlayerPrefs::SetBool(PrefsConst::Newbie_Battle, true);
    if (!SceneLoader::Load("Game"))
        throw std::runtime_error("The scene \"Game\" can't be opened");
    SceneObject& root = SceneObject::Create("GameStart");
    // Scenes that load later must not destroy the component that drives the context.
    root.KeepAcrossScenes();
    auto& context = root.AddComponent<Entry>().Context = std::make_shared<OfflineContext>(&root);
    context->Start();
    Await([&] { return context->IsLoaded; }, "the tables and bundles");
    UIManager::Init();
    UIManager::InitCameraStack();
    Loop::Frames(1, 0);
    GameLogic::SetResolutionSize();

    // With every bundle open, a spawn takes the same number of frames in each run.
    auto& resources = InjectorFactory::Get<ResourcesManager>();
    // Shared with the callbacks, so that one that comes after Await has thrown still has a counter
    // to change. It goes up before each load, as a callback might come at once.
    const auto loading = std::make_shared<int>(0);
    for (const std::string& bundle : m_Content.BundleNames()) {
        ++*loading;
        resources.LoadAssetBundleAsync(bundle, /*bResident=*/true, [loading] { --*loading; });
    }
    Await([&] { return *loading == 0; }, "the bundles");
}

void Battlefield::Start() {
    StartWithoutField();
    auto& battle = Battle();
    const auto record = std::make_shared<Protocol::StageRecord>();
    record->set_stageid(StageId);
    for (const int gate : {0, 1})
        record->add_gatelist()->set_gateid(gate);
    battle.SetCurStageReocrd(record);
    battle.SetBattleFinish(false);
    battle.BeginBattle();

    Post<BuildFieldSignal>();
    // Everything below works on the built map, so none of it may move above this wait.
    Await([] { return GameLogic::GameState == GameLogic::EGameState::Gaming; }, "the map");
    Quiltmap& map = *GameNode::QmCreator();
    map.chapterData = InjectorFactory::Get<ResourcesManager>().LoadAssetSync<QMChapterData>("asset_TestChapter");
    map.curLevel = 0;
    InjectorFactory::Get<PathFindingManager>().ScanGraphs();
    battle.ScanAStarFinished = true;
    battle.EndLevel();
    GameLogic::BattleState = EBattleState::Fighting;
}

HeroEntity& Battlefield::AddHero(Vec3 position, int actorId) {
    auto& hero = SpawnActor<HeroEntity>(actorId, position, GameNode::HeroRoot());
    hero.InitAttributeData(actorId, /*level=*/1, /*star=*/1);
    Begin(hero, actorId, EntityType::Hero);
    hero.InitTalentData(1, 1, 0, 0);
    hero.AttachHealthBar();
    // Only the first hero finds the place empty, so the order of the AddHero calls decides who is
    // the main one.
    if (!GameNode::MainHero()) {
        GameNode::SetMainHero(&hero.GetTransform());
        GameNode::SetHeroEntityScript(&hero);
    }
    return hero;
}

EnemyEntity& Battlefield::AddEnemy(Vec3 position, int actorId) {
    auto& enemy = SpawnActor<EnemyEntity>(actorId, position, GameNode::EnemyRoot());
    Begin(enemy, actorId, EntityType::Enemy);
    enemy.AttachHealthBar();
    return enemy;
}

SubHeroEntity& Battlefield::AddAlly(Vec3 position, int actorId) {
    auto& ally = SpawnActor<SubHeroEntity>(actorId, position, GameNode::HeroRoot());
    Begin(ally, actorId, EntityType::SubHero);
    return ally;
}

void Battlefield::AddWall(Vec3 center, Vec2 size) {
    SceneObject& wall = SceneObject::Create("Wall");
    wall.SetLayer(Layers::Wall);
    wall.SetTag("Terrain");
    wall.GetTransform().SetPosition(center);
    // The second size runs along z; the box is 4 high.
    wall.AddComponent<BoxCollider>().SetSize({size.x, 4, size.y});
}

void Battlefield::Steps(int count) {
    for (int i = 0; i < count; ++i)
        Loop::Advance(Time::FixedDeltaTime);
}

void Battlefield::Run(float seconds) {
    // Rounded, as the quotient of two floats can fall just short: 1.5 s at 0.02 s make 75 steps.
    Steps(RoundToInt(seconds / Time::FixedDeltaTime));
}

bool Battlefield::RunUntil(const std::function<bool()>& condition, float seconds) {
    // Ten seconds allow 500 steps, and none is made when the condition already holds. The check
    // after the loop covers the state that the final step leaves. It also asks again about a
    // condition that has just held, so the condition must not change anything.
    for (int left = RoundToInt(seconds / Time::FixedDeltaTime); left > 0 && !condition(); --left)
        Steps();
    return condition();
}
