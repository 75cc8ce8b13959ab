/*
 * Runs the round of the open-box copy. Execute counts down one timer per box size; a timer that
 * runs out sets stage and posts the signal whose command takes boxes through TakeBoxes and points
 * through GetOnePosition. The round begins with EnterNewRound and ends through Win or
 * BattleTimeOut, after which Execute stands still. ClearData returns the module to unknown, from
 * which the next placing command starts a new round.
 */
#include "battle/modes/OpenBoxCopyManager.h"

#include "battle/entities/EntityManager.h"
#include "battle/flow/CurrentLevel.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameNode.h"
#include "battle/world/QMChapterData.h"
#include "battle/world/Quiltmap.h"
#include "engine/core/Describe.h"
#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "framework/commands/CommandChannel.h"
#include "framework/util/ProgressLog.h"
#include "framework/util/Split.h"
#include "tables/Tables.h"
#include "tables/lookups/MetaLookups.h"

using namespace Engine;
using namespace LumoFramework;

void OpenBoxCopyManager::Describe(TypeBuilder<OpenBoxCopyManager>& type) {
    type.Base<IModule>();
}

void OpenBoxCopyManager::Execute(float deltaTime) {
    if (stage == RoundStage::unknown || stage == RoundStage::finish || Battle().IsBattleOver())
        return;
    const auto& entities = InjectorFactory::Get<EntityManager>();
    // The timers stand still until the first trap group exists.
    if (!entities.HasEntityGroup(EntityType::Trap))
        return;

    // With the field empty and no box on its way, the nearest batch is pulled forward, so the
    // player needn't wait. This comes before the count-downs so that they can fire it in the same
    // frame.
    if (stage > RoundStage::init && entities.GetEntityGroup(EntityType::Trap).empty() && boxesUnderWay == 0)
        GetOneSmallCd();
    CountDown(bigBoxCounter, deltaTime, RoundStage::byTimeBigBox, BixBoxInterval());
    CountDown(middleBoxCounter, deltaTime, RoundStage::byTimeMiddleBox, MiddleBoxInterval());
    CountDown(smallBoxCounter, deltaTime, RoundStage::byTimeSmallBox, SmallBoxInterval());
    // Other traps are on the list too, so it may be longer.
    if (Battle().KilledTrapList.size() >= GetDatas().size())
        Win();
}

// A counter at 0 is switched off, which is also how an interval of 0 disables a size. Otherwise it
// restarts from the full interval: 0.01 less a frame of 0.02 fires the batch, and the overshoot
// isn't carried over.
void OpenBoxCopyManager::CountDown(float& counter, float deltaTime, RoundStage batch, int interval) {
    if (counter <= 0)
        return;
    counter -= deltaTime;
    if (counter > 0)
        return;
    stage = batch;
    Post<OpenBoxCopyCreateEnemySignal>();
    counter = interval;
}

void OpenBoxCopyManager::GetOneSmallCd() {
    float* nearest = nullptr;
    for (float* counter : {&bigBoxCounter, &middleBoxCounter, &smallBoxCounter})
        if (*counter > 0 && (!nearest || *counter < *nearest))
            nearest = counter;
    // Not 0, because CountDown skips a counter that stands at 0 and that size would never come
    // again. With 12, 7 and 3 seconds left for big, middle and small, the small one drops to
    // 0.0001.
    if (nearest)
        *nearest = nearest == &smallBoxCounter ? 0.0001f : 0.001f;
}

const EventData* OpenBoxCopyManager::Config() {
    if (!configData)
        configData = Tables::Get<EventDataList>().Get(ConfigID);
    return configData;
}

int OpenBoxCopyManager::Number(std::size_t index) {
    // Config() has to be called first, as it fills configData.
    return Config() && index < configData->Param1.size() ? configData->Param1[index] : 0;
}

bool OpenBoxCopyManager::CheckConfig() {
    if (!Config()) {
        Tables::LogMissingRow(EventData::Record::TableName, ConfigID);
        return false;
    }
    // Eight numbers, because the getters read indices 0 to 7.
    const bool isWhole = configData->Param1.size() >= 8 && !configData->Param2.empty() && OneRoundPoints() >= 1;
    if (!isWhole)
        LoggerHelper::ErrorFormat("Event row {0} needs eight numbers, the first at least 1, and a base cell", ConfigID);
    return isWhole;
}

const std::vector<OpenBoxCopyManager::Placement>& OpenBoxCopyManager::GetDatas() {
    if (m_nodes)
        return *m_nodes;
    // The list exists before the chapter is loaded, so a failed load leaves it empty and isn't
    // tried again until ClearData.
    m_nodes.emplace();
    Battle().SetCurrentLevel(1);
    const auto chapter = CurrentLevel::LoadChapter();
    if (const QMCLevelData* level = chapter ? chapter->GetLevelData(Battle().CurrentLevel(), 0) : nullptr)
        for (const QMC::NPCData& npc : level->NpcList)
            if (npc.id == BigBoxId || npc.id == MiddleBoxId || npc.id == SmallBoxId)
                m_nodes->push_back({npc.id, npc.serialId});
    return *m_nodes;
}

std::vector<OpenBoxCopyManager::Placement> OpenBoxCopyManager::TakeBoxes(int boxId, int number) {
    const std::vector<Placement>& all = GetDatas();
    // Each size walks the whole list with its own cursor, which stops just behind the last box
    // taken. In the order big, small, small, middle, small, asking for 2 small boxes leaves the
    // cursor at 3; asking again finds the last one and ends at 5.
    std::size_t& cursor = boxId == BigBoxId      ? currentBigNode
                          : boxId == MiddleBoxId ? currentMiddleNode
                                                 : currentSmallNode;
    std::vector<Placement> taken;
    for (; cursor < all.size() && std::ssize(taken) < number; ++cursor)
        if (all[cursor].id == boxId)
            taken.push_back(all[cursor]);
    return taken;
}

OpenBoxCopyManager::Cell OpenBoxCopyManager::GetOneBasePosition() {
    constexpr Cell Fallback{5, 5};
    if (!Config() || configData->Param2.empty())
        return Fallback;
    const std::vector<std::string>& bases = configData->Param2;
    // A base cell is written as "x,y"; a part that isn't a number becomes 0.
    const auto parts = Split(bases[Random::Range(0, static_cast<int>(bases.size()))], ',');
    if (parts.size() < 2)
        return Fallback;
    return {ParsePaddedNumber<int>(parts[0]).value_or(0), ParsePaddedNumber<int>(parts[1]).value_or(0)};
}

Vec3 OpenBoxCopyManager::GetOnePosition() {
    const Cell base = GetOneBasePosition();
    const Cell center{bottomLeft.x + base.x, bottomLeft.y + base.y};
    const Quiltmap& map = *Handle<Quiltmap>(GameNode::QmCreator());
    // The square spans one cell to each side of the centre: base 3,4 gives centre 8,9 and the
    // corners 7,10 and 9,8.
    const Vec3 topLeft = map.GetWorldPosition({center.x - 1, center.y + 1});
    const float right = map.GetWorldPosition({center.x + 1, center.y - 1}).x;

    // A square grid of points, read in rows from the top.
    const int side = static_cast<int>(std::sqrt(std::max(1, OneRoundPoints())));
    const float step = (right - topLeft.x) / side;
    // With 10 points the side is 3, so 9 points are drawn from; 5 means column 2 of row 1, two
    // steps right and one step down. The right and bottom edges are never reached.
    const int drawn = Random::Range(0, side * side);
    return {topLeft.x + step * (drawn % side), topLeft.y, topLeft.z - step * (drawn / side)};
}

void OpenBoxCopyManager::EnterNewRound() {
    bigBoxCounter = BixBoxInterval();
    middleBoxCounter = MiddleBoxInterval();
    smallBoxCounter = SmallBoxInterval();
    stage = RoundStage::init;
    ProgressLog::WriteAlways("time 1 EnterNewRound");
    Post<CopyShowTimeSignal>({this, &OpenBoxCopyManager::BattleTimeOut}, /*showStars=*/false);
    // ClearData takes this listener away again, so every round has to end in it.
    SignalOf<PlayerReturnHomeSignal>().AddListener({this, &OpenBoxCopyManager::PlayerReturnHome});
}

void OpenBoxCopyManager::Win() {
    // The battle can be ended by the last box or by the clock; if EndBattle refuses, neither the
    // stage nor the signal follows.
    if (!Battle().EndBattle())
        return;
    stage = RoundStage::finish;
    Post<OpenBoxCopyWinSignal>();
}

void OpenBoxCopyManager::BattleTimeOut() {
    if (!Battle().EndBattle())
        return;
    stage = RoundStage::finish;
    Post<OpenBoxCopyFaileSignal>();
}

void OpenBoxCopyManager::ClearData() {
    SignalOf<PlayerReturnHomeSignal>().RemoveListener({this, &OpenBoxCopyManager::PlayerReturnHome});
    // Back to unknown, so that the next batch command calls EnterNewRound. configData stays, since
    // the table row isn't part of the round.
    stage = RoundStage::unknown;
    bigBoxCounter = middleBoxCounter = smallBoxCounter = 0;
    currentBigNode = currentMiddleNode = currentSmallNode = 0;
    boxesUnderWay = 0;
    m_nodes.reset();
}
