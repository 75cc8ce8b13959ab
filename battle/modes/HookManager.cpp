/*
 * Paces the waves of the idle mode and works out where its enemies and heroes stand.
 * CheckNextWaveMessage and OneDead put waits into messageQueue; Execute counts them down and, when
 * one falls due, posts HookCreateEnemySignal through CreateNewEnemy. The number of living enemies,
 * and for the regular follow-up wave also a living boss, decides whether another wait is queued.
 * EnterNewHook has to come first, because Execute empties the queue for as long as hooking is
 * false. Unload ends the stay.
 */
#include "battle/modes/HookManager.h"

#include "battle/entities/Entity.h"
#include "battle/flow/Teardown.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameDropItemManager.h"
#include "battle/world/GameLogic.h"
#include "combat/attributes/AttributeConst.h"
#include "engine/core/Describe.h"
#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "engine/scene/Scene.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/ui/UIManager.h"
#include "framework/util/AppConst.h"
#include "framework/util/Split.h"
#include "framework/util/ViewConst.h"
#include "shell/script/Util.h"
#include "shell/session/PlayerData.h"
#include "shell/session/SessionSupport.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

// Rows of the `Global` table.
constexpr int StopNumberRow = 109;
constexpr int BeginNumberRow = 110;
constexpr int RefreshCDRow = 111;
constexpr int RefreshNumberRow = 112;

Vec3 CellPoint(int column, int row) {
    return {column + 0.5f, 0, GameLogic::Hight_Fix * row + GameLogic::Hight_Fix / 2};
}

/// One of the columns, or rows, that a rectangle covers.
int DrawCell(float start, float size) {
    // The upper end of the draw is exclusive, hence the + 1. Both ends are cut to whole cells:
    // start 5 with size 6.5 draws 5 to 10, and start 11.5 draws 11 to 17, so two halves of a
    // 13-wide field meet without gap or overlap.
    return Random::Range(static_cast<int>(start), static_cast<int>(start + size - 1) + 1);
}

GameDropItemManager& Drops() {
    return InjectorFactory::Get<GameDropItemManager>();
}

} // namespace

void HookManager::Describe(TypeBuilder<HookManager>& type) {
    type.Base<IModule>().Field("hooking", &HookManager::hooking);
}

void HookManager::Execute(float deltaTime) {
    if (!hooking)
        return messageQueue.clear();
    CollectDropsWhenDue(deltaTime);
    // Those behind the first that is due lose this frame.
    for (auto message = messageQueue.begin(); message != messageQueue.end(); ++message) {
        if (message->time > 0)
            message->time -= deltaTime;
        if (message->time <= 0) {
            // Erasing invalidates the iterator, so the loop has to end here; this also limits the
            // mode to one queued wave a frame.
            messageQueue.erase(message);
            return CreateNewEnemy();
        }
    }
}

// The wait is tested before it is lowered, so the drops are collected in the frame after the one
// in which recycleTime runs out.
void HookManager::CollectDropsWhenDue(float deltaTime) {
    if (needRecycle && recycleTime <= 0) {
        needRecycle = false;
        Drops().LevelEnemyClear({});
    }
    if (recycleTime > 0)
        recycleTime -= deltaTime;
}

int HookManager::CurrentChapter() {
    const int chapter = Session::Player().GetUnlockChapter();
    Battle().SetCurrentChapter(chapter);
    return chapter;
}

const std::vector<const MonsterBusinessData*>& HookManager::GetDatas() {
    if (!m_nodes)
        m_nodes = Tables::Get<MonsterBusinessDataList>().GetByChapter(CurrentChapter());
    return *m_nodes;
}

int HookManager::StopNumber() const {
    return Tables::GlobalInt(StopNumberRow);
}

int HookManager::BeginNumber() const {
    return Tables::GlobalInt(BeginNumberRow);
}

int HookManager::RefreshCD() const {
    return Tables::GlobalInt(RefreshCDRow);
}

int HookManager::RefreshNumber() const {
    // The cell lists sizes parted by '|' and one entry is drawn, so a size listed twice has two
    // chances. An entry that isn't a number counts as 2.
    const auto sizes = Split(Tables::GlobalString(RefreshNumberRow), '|');
    return ParsePaddedNumber<int>(sizes[Random::Range(0, static_cast<int>(sizes.size()))]).value_or(2);
}

Transform* HookManager::EffectRoot() {
    // Only a hit is kept: while the scene has no such object, each call searches again.
    if (!m_EffectRoot)
        if (const SceneObject* root = Scene::FindWithTag("DropRoot"))
            m_EffectRoot = &root->GetTransform();
    return m_EffectRoot.Get();
}

void HookManager::CheckNextWaveMessage() {
    if (!hasBoss && count < StopNumber())
        messageQueue.push_back({.time = static_cast<float>(RefreshCD())});
}

void HookManager::CreateNewEnemy() {
    Post<HookCreateEnemySignal>();
}

void HookManager::OneBorn(Entity* entity) {
    if (entity->ActorData->ActorType == AttributeConst::EliteNpc) {
        hasElite = true;
    } else if (IsBoss(entity->ActorData)) {
        hasBoss = true;
        Post<CreateBossHPSignal>();
    }
}

void HookManager::OneDead(Entity* entity) {
    if (IsBoss(entity->ActorData))
        hasBoss = false;
    else if (entity->ActorData->ActorType == AttributeConst::EliteNpc)
        hasElite = false;
    // A time of 0 falls due at the next Execute. Nothing is added while another wait is queued, so
    // several deaths in one frame ask for a single wave.
    if (--count <= BeginNumber() && messageQueue.empty())
        messageQueue.push_back({.time = 0});
}

std::vector<Vec3> HookManager::GetRandomEnemyPositions(int number) const {
    const float width = Field.width / 2, height = (Field.height - EnemyPositionHeight) / 2;
    const float left = Field.x, bottom = Field.y + EnemyPositionHeight;
    const Vec2 corners[] = {
        {left, bottom}, {left, bottom + height}, {left + width, bottom + height}, {left + width, bottom}};

    // Fewer than four enemies take one quarter each, from the first on: 3 gives shares of 1, 1, 1,
    // 0.
    const int each = std::max(1, number / 4);
    int shares[4] = {};
    for (int quarter = 0; quarter < 4 && number - quarter * each >= 1; ++quarter)
        shares[quarter] = each;
    // At most three are left over, and they go to opposite quarters first: 7 gives 1 each and 3
    // extra, so the shares are 2, 2, 2, 1.
    constexpr int Diagonally[] = {0, 2, 1, 3};
    for (int extra = 0; extra < number - 4 * each; ++extra)
        ++shares[Diagonally[extra]];

    std::vector<Vec3> points;
    for (int quarter = 0; quarter < 4; ++quarter) {
        for (int i = 0; i < shares[quarter]; ++i) {
            const int column = DrawCell(corners[quarter].x, width);
            points.push_back(CellPoint(column, DrawCell(corners[quarter].y, height)));
        }
    }
    return points;
}

std::vector<Vec3> HookManager::GetHeroPositions(int number) const {
    if (number < 1)
        return {};
    const int columns = static_cast<int>(Field.width);
    // Five heroes on 13 columns get 2 columns each with 3 left over, which makes the widths 2, 3,
    // 3, 3, 2 and the point columns 5, 8, 11, 14, 16.
    std::vector<int> widths(number, columns / number);
    // What is left over widens the middle slot, then its neighbours outwards, the right one first.
    for (int extra = 0; extra < columns % number; ++extra)
        ++widths[(number - 1) / 2 + (extra % 2 == 1 ? (extra + 1) / 2 : -extra / 2)];

    std::vector<Vec3> points;
    int left = static_cast<int>(Field.x);
    for (const int width : widths) {
        points.push_back(CellPoint(left + (width - 1) / 2, static_cast<int>(Field.y) + (HeroPositionHeight - 1) / 2));
        left += width;
    }
    return points;
}

void HookManager::EnterNewHook() {
    hooking = true;
    const SceneObject* topBar = Scene::Find("UIHookGameTop");
    Transform* box = topBar ? topBar->GetTransform().Find("Content/BottomBox/BoxRoot") : nullptr;
    if (!box)
        LoggerHelper::Error("The idle top bar has no \"Content/BottomBox/BoxRoot\" for the drops to fly to");
    Drops().SetRecycleTarget(box);
}

// Dropping m_nodes makes the next GetDatas read the list again, for the chapter that is the
// furthest by then.
void HookManager::ClearData() {
    hooking = false;
    Drops().StageFinish();
    currentNode = lastNode = lastBossNode = std::nullopt;
    m_nodes.reset();
    count = 0;
    hasBoss = hasElite = false;
    messageQueue.clear();
    heroesUnderWay.clear();
}

// The handle is emptied before the signal goes out, so a second call does nothing.
void HookManager::RemoveMap() {
    if (const Handle<Transform> map = std::exchange(hookMap, {}))
        Post<DespawnToPoolSignal>(map);
}

void HookManager::Unload() {
    isClearPending = false;
    AppConst::IsHooking = false;
    // The map goes back to its pool while the pools are still there; UnloadPools comes later.
    RemoveMap();
    UIManager::CloseUI(ViewConst::prefab_UIHookGameTop, /*recoveryLast=*/true);
    Teardown::UnloadPathObject();
    Teardown::UnloadPools();
    ClearData();
    Util::ClearMemory();
}
