// The actions that tell the rest of the game something.

#include "battle/entities/TrapEntity.h"
#include "battle/state/BattleCommandEvent.h"
#include "battle/state/BattleSignals.h"
#include "combat/ai/TaskBase.h"
#include "combat/ai/TaskTypes.h"
#include "framework/commands/CommandChannel.h"

using namespace Engine;
using namespace LumoFramework;

/// Raises a named event, which `Condition_CheckEvent` of any tree can wait for.
class Action_SendEvent final : public OwnerAction {
public:
    static void Describe(TypeBuilder<Action_SendEvent>& type) {
        type.Base<ActionBase>().Field("m_EventName", &Action_SendEvent::m_EventName);
    }
    std::string info() const override { return "发送事件" + TextOf(m_EventName); } // send the event

private:
    void Act(Entity&) override { Events().Dispatch(ReadText(m_EventName)); }

    TaskParameter<std::string> m_EventName;
};

/// Tells the open-box mode that the owner, a trap, has been opened.
class Action_SendBoxMessage final : public ActionBase {
    std::string info() const override { return "发消息"; } // send a message

    void OnExecute() override {
        const auto* box = dynamic_cast<const TrapEntity*>(m_Entity.Get());
        if (!box)
            return Fail();
        Post<OpenBoxCopyOpened>(box->TrapId);
        Succeed();
    }
};

/// What the hero may do, as the event "HeroActionChanged" tells scripts.
struct HeroFSMCondition {
    static constexpr char Normal[] = "Normal";
    static constexpr char PickUp[] = "PickUp";
    static constexpr char Throw[] = "Throw";
    static constexpr char Talk[] = "Talk";
    static constexpr char Push[] = "Push";
    static constexpr char Destroy[] = "Destroy";
    static constexpr char Jump[] = "Jump";
    static constexpr char Hook[] = "Hook";
};

/// Raises that event, and runs until it is interrupted.
template <const char* Text>
class HeroFlagAction : public ActionBase {
    void OnExecute() final { Events().Dispatch(BattleCommandEvent::HeroFSMChanged, Text); }
};

class Action_CanDestroy final : public HeroFlagAction<HeroFSMCondition::Destroy> {};
class Action_CanHook final : public HeroFlagAction<HeroFSMCondition::Hook> {};
class Action_CanIdel final : public HeroFlagAction<HeroFSMCondition::Normal> {};
class Action_CanJump final : public HeroFlagAction<HeroFSMCondition::Jump> {};
class Action_CanPickUp final : public HeroFlagAction<HeroFSMCondition::PickUp> {};
class Action_CanPush final : public HeroFlagAction<HeroFSMCondition::Push> {};
class Action_CanTalk final : public HeroFlagAction<HeroFSMCondition::Talk> {};
class Action_CanThrow final : public HeroFlagAction<HeroFSMCondition::Throw> {};

void RegisterEventTasks() {
    Register<Action_SendEvent, Action_SendBoxMessage, Action_CanDestroy, Action_CanHook, Action_CanIdel, Action_CanJump,
             Action_CanPickUp, Action_CanPush, Action_CanTalk, Action_CanThrow>();
}
