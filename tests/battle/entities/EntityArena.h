#pragma once

#include "battle/entities/EnemyEntity.h"
#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/entities/SubHeroEntity.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/EntitySignals.h"
#include "battle/world/GameNode.h"
#include "combat/damage/EntityHealth.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/ui/UIManager.h"
#include "tables/lookups/StageLookups.h"
#include "tests/support/game/Arena.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;

/// Counts the postings of a signal, whose commands no longer run.
template <class S>
struct Heard : Object {
    Heard() {
        SignalOf<S>().BaseListener.Clear();
        SignalOf<S>().AddListener({this, [this](const auto&...) { ++Count; }});
    }
    /// The postings since the last call.
    int Take() { return std::exchange(Count, 0); }

    int Count = 0;
};

class EntityArena : public Arena {
protected:
    static EntityManager& Registry() { return InjectorFactory::Get<EntityManager>(); }
    static Vec3 At(float x, float z) { return Middle + Vec3(x, 0, z); }
    static bool IsShown(std::string_view panel) { return UIManager::IsOpening(panel) || UIManager::GetUI(panel); }

    /// Before `Start`: a stage of that type, with the id that `StageOf` tells.
    void AddStage(StageType type, std::string_view cells = {}) {
        AddRow("Stage", fmt::format("ID={0} Type={1} {2}", StageOf(type), static_cast<int>(type), cells));
    }
    static int StageOf(StageType type) { return 900100 + static_cast<int>(type); }

    /// Before `Start`: a panel that only stands there.
    void AddPanel(const std::string& name) {
        AddAsset(name + ".prefab", R"({"components": {"RectTransform": {}, "UIBase": {}}})");
    }

    /// Makes the running level's row one that the test may change.
    SceneLevelData& OwnLevelRow() {
        m_Level = *Battle().SceneLevelData;
        Battle().SceneLevelData = &m_Level;
        return m_Level;
    }

    static Transform& Spawn(const std::string& name, Vec3 position) {
        Transform* spawned = nullptr;
        Post<SpawnFromPoolSignal>(name, GameNode::EnemyRoot(), position, {},
                                  [&spawned](Transform* instance) { spawned = instance; });
        if (!RunUntil([&] { return spawned != nullptr; }))
            throw std::runtime_error(name + " didn't arrive");
        return *spawned;
    }

private:
    SceneLevelData m_Level;
};

MATCHER_P(IsNear, expected, "") {
    *result_listener << "which is (" << arg.x << ", " << arg.y << ", " << arg.z << ")";
    return glm::length(arg - expected) < 0.005f;
}
