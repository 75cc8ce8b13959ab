/*
 * Plays battle stages from the server's record to the home screen, with hand-made assets and no
 * real connection. The constructor adds the panels, the door and the map; `Launch` starts the
 * game, swaps in a client that keeps messages, and gives the scripts a team. `SendRecord` then
 * hands over `m_Record`, and the other methods drive the battle or read its state. Stage rows and
 * placements must be set before `Launch`, and `Sent` needs the client that `Launch` makes.
 */
#include "tests/support/game/StagePlay.h"

#include "battle/entities/Entity.h"
#include "battle/world/GameNode.h"
#include "engine/core/Describe.h"
#include "engine/scene/Scene.h"
#include "engine/script/ScriptState.h"
#include "framework/network/NetworkManager.h"
#include "framework/timers/TimersManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ViewConst.h"
#include "presentation/dialogs/EndDialogs.h"
#include "shell/game/IGameBattle.h"
#include "shell/script/LuaManager.h"
#include "shell/session/GameClient.h"

using namespace Engine;
using namespace LumoFramework;

// Takes the place of the panels that belong to scripts: it has no content and merely notes that it
// was opened, and with what data.
struct BarePanel : UIBase {
    static void Describe(TypeBuilder<BarePanel>& type) { type.Base<UIBase>().Field("IsTip", &BarePanel::IsTip); }

    void OnOpen() override {
        // Cuts the nine characters of "prefab_UI" and appends the data, so "prefab_UIHome" opened
        // with 3 and 5 is noted as "Home 3 5".
        std::string line = UIName().substr(std::string_view("prefab_UI").size());
        for (const Value& item : m_Data)
            line += ' ' + item.ToString();
        Opened->push_back(line);
        if (IsTip)
            TimersManager::Delay(*this, 1, [this] { Close(/*recoveryLast=*/true); });
    }

    // Static because the panels are created from prefabs, where no pointer can be handed in. It
    // must be set before the first panel opens.
    static inline std::vector<std::string>* Opened = nullptr;
    // Filled from the prefab's "IsTip" member, through the field named in `Describe`.
    bool IsTip = false;
};

// Keeps messages in the order of sending instead of passing them on; `Sent` and `TheReport` read
// them.
class StagePlay::RecordingClient : public GameClient {
public:
    void SendMessage(Message message, int) override { Messages.push_back(std::move(message)); }

    std::vector<Message> Messages;
};

StagePlay::StagePlay() {
    Register<BarePanel>();
    BarePanel::Opened = &Shown;
    // The fields are pasted into the component as JSON, and doubled braces come out as single
    // ones. "Home" with the layer "Main" becomes UIHome.prefab, whose `BarePanel` holds {"Layer":
    // "Main"}.
    const auto addPanels = [this](std::string_view fields, std::initializer_list<const char*> names) {
        for (const char* name : names)
            AddAsset(fmt::format("UI{0}.prefab", name),
                     fmt::format(R"({{"components": {{"RectTransform": {{}}, "BarePanel": {{{0}}}}}}})", fields));
    };
    addPanels(
        R"("Layer": "Tips", "MutiShow": true, "IsTip": true)",
        {"GameTipsDialog", "GameTipsTextDialog", "CommonTipsSmall", "BossCloseUpDialog", "BossCloseUpSmallDialog"});
    addPanels(R"("Layer": "Dialog")",
              {"InGameTrialSkillSelect", "InGameRandomSkillDialog", "InGameUpShootGuide", "InGameGuide",
               "ReBornPlayerDialog", "DungeonTianFu", "ChapterMap", "WorldPass", "TankEquipment", "FirstPayPackage"});
    addPanels(R"("Layer": "Main")", {"Home"});
    // This one carries the real component, since `AskToLeave` casts the panel to
    // `EnsureReturnHome` and clicks its button.
    AddAsset("EnsureRetureHome.prefab",
             R"({"components": {"RectTransform": {}, "EnsureReturnHome": {"Layer": "Dialog"}}})");

    // `IsDoorOpen` looks for "Wall1" and its child "Wall1_door", so these names must stay as they
    // are.
    AddAsset("TestGate.prefab", R"({"children": [{"name": "DoorAni"}, {"name": "LevelNum"}, {"name": "DoorIcon_Start"},
        {"name": "DoorIcon_Boss"}, {"name": "Wall1", "children": [{"name": "Wall1_door"}]}]})");
    std::string map =
        "origin 5 5\n[legend]\n. Pa_Inside\nP Pa_Inside Start\nD Pa_Inside Gate\n[build]\nfloor Pa_Inside\n"
        "object Start name=Player_BornPostion\nobject Gate template=prefab_TestGate\n[map]\n";
    // Writes 17 rows of 13 cells from the top down: the gate is in the middle of row 16, the
    // player's start in the middle of row 0.
    for (int row = 16; row >= 0; --row)
        map += row == 16 ? "......D......\n" : row == 0 ? "......P......\n" : ".............\n";
    AddAsset("TestField.tilemap", map);
    SetStage("StageCountdown=10 SkillPoolStore=77 ReviveNum=0");

    m_Record.set_stageid(StageId);
    for (const int gate : {0, 1, 2})
        m_Record.add_gatelist()->set_gateid(gate);
}

// Row ids are the stage's id plus the level: for a stage 100, level 2 would be row 102 with
// Chapter=100.
void StagePlay::SetLevel(int level, std::string_view cells) {
    AddRow("StageLevel", fmt::format("ID={0} Chapter={1} Level={2} LevelType=1 MapResource=TestField AtkRatio=1 "
                                     "HpRatio=1 {3}",
                                     StageId + level, StageId, level, cells));
}

void StagePlay::SetPlacements(std::string levels) {
    // Searches from the start after each replacement; this ends because the digits put in contain
    // no "@".
    for (std::size_t at; (at = levels.find('@')) != std::string::npos;)
        levels.replace(at, 1, std::to_string(EnemyId));
    AddAsset("TestChapter.asset", R"({"class": "QMChapterData", "listLevel": [)" + levels + "]}");
}

void StagePlay::Launch(const std::vector<int>& team) {
    StartWithoutField();
    m_Client = std::make_shared<RecordingClient>();
    InjectorFactory::Get<NetworkManager>().SetSwsClient(m_Client);
    // One Lua table serves all three models, so a change through one shows in the others. The
    // attack level is the place in the team: for tanks 7 and 9 it is 1 and 2.
    Script(fmt::format(R"(
        local team = {{}}
        for i, id in ipairs {{ {0} }} do
            team[i] = {{ tankId = id, attackLevel = i, activeSkillLevel = 1, passiveSkill1Level = 0,
                        passiveSkill2Level = 0, passiveSkill = {{}}, equipSkills = {{}},
                        attrInfo = {{ Hp = 1000, MoveSpeed = 40 }} }}
        end
        TeamModel.currentTankDatas, DungeonModel.tankDataList, TankModel.Tanks = team, team, team
        function TeamModel.GetCurrentTanks() return team end)",
                       fmt::join(team, ", ")));
}

void StagePlay::Script(std::string_view source) {
    InjectorFactory::Get<LuaManager>().State().DoString(source);
}

void StagePlay::SendRecord() {
    // A missing client means that the game isn't launched yet. A test that wants another team
    // calls `Launch` itself beforehand.
    if (!m_Client)
        Launch();
    InjectorFactory::Get<IGameBattle>().OnStageRecord(m_Record);
}

void StagePlay::Enter() {
    SendRecord();
    if (!RunUntil([] { return !IsCovered(); }))
        throw std::runtime_error("The cover stays on");
}

void StagePlay::PickSkill() {
    // If the choice never opens, the assertion returns from here, before the pause is lifted or
    // the timer started.
    ASSERT_TRUE(RunUntil([] { return IsOpen("InGameTrialSkillSelect"); }));
    GameLogic::SetPause(false);
    Post<TrialStartTimerSignal>();
    Close("InGameTrialSkillSelect");
}

void StagePlay::AskToLeave() {
    // Shown synchronously, because the next line already needs the panel.
    UIManager::ShowUISync(ViewConst::prefab_EnsureRetureHome, UIOpenType::Replace);
    dynamic_cast<EnsureReturnHome&>(*UIManager::GetUI(ViewConst::prefab_EnsureRetureHome)).ClickSure();
    Run(0.3f);
}

void StagePlay::GoHome() {
    Post<BattleFinishSignal>();
    Run(0.3f);
    EXPECT_FALSE(IsCovered());
    EXPECT_TRUE(IsOpen("Home"));
    EXPECT_FALSE(IsOpen("GameTop") || IsOpen("GameSkill"));
    EXPECT_EQ(GameLogic::bPause, 0);
    EXPECT_EQ(InjectorFactory::Get<EntityManager>().EntityCount(), 0);
    EXPECT_EQ(GameNode::EnemyRoot()->ChildCount() + GameNode::HeroRoot()->ChildCount(), 0);
    EXPECT_EQ(Battle().CurStageReocrd(), nullptr);
}

const EntityManager::Entities& StagePlay::Group(EntityType type) {
    return InjectorFactory::Get<EntityManager>().GetEntityGroup(type);
}

std::vector<int> StagePlay::EnemyIds() {
    std::vector<int> ids;
    for (const Entity* enemy : Group(EntityType::Enemy))
        ids.push_back(enemy->EntityId);
    return ids;
}

void StagePlay::Kill(EntityType type) {
    // Loops over a copy, since a dying entity may leave the group meanwhile.
    for (Entity* entity : EntityManager::Entities(Group(type)))
        entity->Die(nullptr);
}

void StagePlay::ClearField() {
    // Kills once: enemies that appear during the wait are left alive and would keep the group from
    // being empty.
    Kill(EntityType::Enemy);
    EXPECT_TRUE(RunUntil([] { return Group(EntityType::Enemy).empty(); }, 2));
}

void StagePlay::DriveThroughDoor() {
    // The level is read before the hero is moved, to have something to compare with: from level 1,
    // the wait ends at level 2 or higher with the cover off.
    const int level = Battle().CurrentLevel();
    GameNode::MainHero()->SetPosition(GameNode::GetTeleport()->GetTransform().Position());
    EXPECT_TRUE(RunUntil([level] { return Battle().CurrentLevel() > level && !IsCovered(); }));
}

bool StagePlay::IsDoorOpen() {
    // The door is open when its leaf is inactive.
    return !Scene::Find("Wall1")->GetTransform().Find("Wall1_door")->GetObject().ActiveSelf();
}

bool StagePlay::IsCovered() {
    return GameNode::GetUILoadingDialog()->GetObject().ActiveSelf();
}

bool StagePlay::IsOpen(std::string_view panel) {
    return UIManager::GetUI(fmt::format("prefab_UI{0}", panel)) != nullptr;
}

void StagePlay::Close(std::string_view panel) {
    UIManager::CloseUI(fmt::format("prefab_UI{0}", panel), /*recoveryLast=*/true);
}

std::vector<std::string> StagePlay::Sent(int opCode) const {
    std::vector<std::string> bodies;
    for (const Message& message : m_Client->Messages)
        if (message.OpCode == opCode)
            bodies.push_back(message.Data);
    return bodies;
}

Protocol::BattleReport StagePlay::TheReport() {
    if (!RunUntil([this] { return !Sent(1112).empty(); }, 20))
        throw std::runtime_error("No report was sent");
    // A second report would arrive during this extra time and be counted below. The messages are
    // cleared at the end, so that a later call waits for a new report instead of finding this one.
    Run(12);
    EXPECT_EQ(Sent(1112).size(), 1u);
    Protocol::BattleReport report;
    EXPECT_TRUE(report.ParseFromString(Sent(1112).front()));
    m_Client->Messages.clear();
    return report;
}
