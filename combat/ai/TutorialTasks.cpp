// The two actions of the tutorial's battle.

#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameNode.h"
#include "combat/ai/TaskBase.h"
#include "combat/ai/TaskTypes.h"
#include "engine/core/Numbers.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/util/Split.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/CameraFollow.h"
#include "presentation/field/VariableJoystick.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

struct Teammate {
    const ActorBusinessData* Actor;
    int Level;
    int Star;
};

/// From the `Global` text "actor|level|star|0"; none when that has another form, or there is no such actor.
std::optional<Teammate> ReadTeammate() {
    constexpr int TeammateRow = 13;
    const std::vector<std::string_view> pieces = Split(Tables::GlobalString(TeammateRow), '|');
    std::array<int, 4> numbers{};
    if (pieces.size() != numbers.size())
        return std::nullopt;
    for (std::size_t i = 0; i < numbers.size(); ++i) {
        const std::optional<int> number = ParsePaddedNumber<int>(pieces[i]);
        if (!number)
            return std::nullopt;
        numbers[i] = *number;
    }
    const ActorBusinessData* actor = Tables::Get<ActorBusinessDataList>().Get(numbers[0]);
    return actor ? std::optional(Teammate{actor, numbers[1], numbers[2]}) : std::nullopt;
}

void CopyRotation(const Transform* from, Transform* to) {
    if (from && to)
        to->SetLocalRotation(from->LocalRotation());
}

/// False when a table row is missing.
bool Join(Transform& instance, const Teammate& teammate, const Entity* model) {
    auto& hero = Entity::TakeOrAdd<HeroEntity>(instance);
    hero.InitAttributeData(teammate.Actor->ID, teammate.Level, teammate.Star);
    if (!hero.Init(EntityManager::GenerateSerialId(), teammate.Actor->ID, EntityType::Hero))
        return false;
    if (model) { // only now, because `Init` turns a hero to its starting angle
        CopyRotation(model->RotateTransform(), hero.RotateTransform());
        CopyRotation(model->BodyTransform(), hero.BodyTransform());
    }
    hero.InitTalentData(/*normalSkillLevel=*/1, /*initiativeSkillLevel=*/1, /*passiveSkill1Level=*/0,
                        /*passiveSkill2Level=*/0);
    hero.AttachHealthBar();
    BattleVisit::ShowUI(ViewConst::prefab_UIGameSkill);
    if (const VariableJoystick* joystick = GameNode::JoyStick())
        joystick->GetObject().SetActive(true);
    return true;
}

} // namespace

/// Brings a second tank to where the owner stands, facing as it does, and shows the skill bar and the joystick. Runs
/// for ever when that tank can't be made.
class Action_GuideCreateTeamHero final : public ActionBase {
    std::string info() const override { return "新手引导创建队友"; } // tutorial: create the teammate

    void OnExecute() override {
        if (!m_Entity)
            return Fail();
        const std::optional<Teammate> teammate = ReadTeammate();
        if (!teammate)
            return;
        // The tank comes also when this task is gone by then.
        const auto onArrival = [task = Handle(this), owner = m_Entity, teammate](Transform& instance) {
            if (Join(instance, *teammate, owner.Get()) && task)
                task->Succeed();
        };
        SpawnFromPool({.Name = ModelOf(*teammate->Actor), .Parent = GameNode::HeroRoot(), .Position = Position()},
                      BattleVisit::Current(), onArrival);
    }
};

/// Brings the camera back from its close-up.
class Action_GuideCameraZoomOut final : public ActionBase {
    std::string info() const override { return "新手引导摄像机归位"; } // tutorial: return the camera

    void OnExecute() override {
        CameraFollow* rig = GameNode::GetCameraFollow();
        if (!rig)
            return Fail();
        rig->GuideCameraZoomOut();
        Succeed();
    }
};

void RegisterTutorialTasks() {
    Register<Action_GuideCreateTeamHero, Action_GuideCameraZoomOut>();
}
