/*
 * Waits for the main hero to come near, then opens the NPC's window once and takes the NPC off the
 * field. InitNpcData arms it, OnFixedUpdate measures the distance, and Tirgger shows the window
 * and goes straight on to OnDead, which finishes the level and opens the door. The callback handed
 * to the window takes the NPC's id off the battle's waiting list.
 */
#include "battle/entities/NPCEntity.h"

#include "battle/state/BattleManager.h"
#include "battle/state/StageGateStoreLuaData.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameNode.h"
#include "battle/world/MapManager.h"
#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/sound/SoundSignals.h"
#include "framework/util/TransformExtensions.h"
#include "framework/util/ViewConst.h"
#include "protocol/Stage.pb.h"
#include "tables/lookups/ActorLookups.h"

#include <algorithm>

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr float TriggerDistance = 2.5f;

/// Null when the gate doesn't list that NPC.
std::shared_ptr<StageGateStoreLuaData> StoreOf(const NpcData& npc, const Protocol::StageGateRecord* gate) {
    if (!gate)
        return nullptr;
    for (const auto& entry : gate->npclist()) {
        if (entry.npcid() != npc.NpcId)
            continue;
        // Only the first store counts. An NPC listed without one still gets a default-built
        // object, which carries the two ids set below.
        auto store = entry.storelist().empty() ? std::make_shared<StageGateStoreLuaData>()
                                               : std::make_shared<StageGateStoreLuaData>(entry.storelist(0));
        store->npcId = entry.npcid();
        store->interactId = npc.InteractParam.empty() ? 0 : npc.InteractParam.front();
        return store;
    }
    return nullptr;
}

/// The player has had what that NPC offers, or has refused it.
void StopWaiting(int npcId) {
    std::vector<int> waiting = Battle().WaitingNpcs();
    if (const auto found = std::ranges::find(waiting, npcId); found != waiting.end())
        waiting.erase(found);
    Battle().SetWaitingNpcs(waiting);
}

} // namespace

void NPCEntity::OnEnable() {
    Post<PlaySFXSignal>(ViewConst::ogg_sfx_NPCAppear);
}

void NPCEntity::InitNpcData(const NpcData* data) {
    excleData = data;
    // The object goes back to a pool in OnDead, so a reused one has to be armed again here.
    isTirgger = false;
}

void NPCEntity::OnFixedUpdate() {
    // Measures only in frames 0, 10, 20 and so on, which keeps the check cheap.
    if (isTirgger || Time::FrameCount() % 10 != 0)
        return;
    const Transform* hero = GameNode::MainHero();
    if (hero && TransformExtensions::GetXZDistance(GetTransform(), *hero) <= TriggerDistance)
        Tirgger();
}

void NPCEntity::Tirgger() {
    isTirgger = true;
    if (!excleData)
        return;
    const auto store = StoreOf(*excleData, Battle().m_StageGateRecord.get());
    Post<PlaySFXSignal>(ViewConst::ogg_sfx_InsideMessagebox);
    // The lambda holds the id by value, because this NPC is despawned just below and may carry
    // other data when the callback runs.
    BattleVisit::ShowUI(excleData->PrefabName, {ToValue(store)}, [npcId = excleData->NpcId] { StopWaiting(npcId); });
    OnDead();
}

void NPCEntity::OnDead() {
    Battle().SetLevelFinish(true);
    InjectorFactory::Get<MapManager>().SetGameDoor(/*close=*/false);
    Post<DespawnToPoolSignal>(&GetTransform());
}

void NPCEntity::Describe(TypeBuilder<NPCEntity>& type) {
    type.Base<Entity>();
}
