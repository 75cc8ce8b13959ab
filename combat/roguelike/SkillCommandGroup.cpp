/*
 * Connects three signals to commands that call `SkillManager`: one prepares a run, one learns the
 * picked skill, one forgets the picks. The commands keep no state; when they run, they gather what
 * the call needs from the battle, the scripts' models or the signal's arguments.
 */
#include "combat/roguelike/SkillCommandGroup.h"

#include "battle/state/BattleManager.h"
#include "combat/roguelike/SkillManager.h"
#include "combat/roguelike/SkillSignals.h"
#include "framework/commands/Command.h"
#include "shell/script/LuaManager.h"
#include "shell/script/Util.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// 0 when the scripts have no such model.
int ModelNumber(std::string_view modelName, const char* field) {
    const ScriptTablePtr model = InjectorFactory::Get<LuaManager>().GetLuaModelTable(modelName);
    return model ? Util::Int(model->Get(field)) : 0;
}

class InitSkillCommand final : public SignalCommand {
public:
    // With no current stage the store id passed on is 0, so the learned list is still emptied and
    // the level and chapter still set.
    void Execute() override {
        const auto& battle = Battle();
        const StageData* stage = battle.GetCurrentConfigData();
        InjectorFactory::Get<SkillManager>().InitSkillPool(
            stage ? stage->SkillPoolStore : 0, ModelNumber("PlayerModel", "mainStageId"),
            ModelNumber("TankModel", "CurTankId"), battle.SkillPoolLevel());
    }
};

class LearnSkillCommand final : public SignalCommand {
public:
    void Execute() override {
        const auto [skillId] = Arguments<LearnSkillSignal>();
        InjectorFactory::Get<SkillManager>().LearnSkill(skillId);
        // Comes last, because a pooled command is given back once its work is done.
        Release();
    }
};

class RecycleSkillCommand final : public SignalCommand {
public:
    void Execute() override {
        InjectorFactory::Get<SkillManager>().RecycleSkills();
        Release();
    }
};

} // namespace

SkillCommandGroup::SkillCommandGroup(BaseCommandChannel& channel, BaseControllerCenter& controlCenter,
                                     BaseModelCenter& modelCenter, BaseViewCenter& viewCenter)
    : BaseCommandGroup(channel, controlCenter, modelCenter, viewCenter) {
    SignalMapper().Map<InitSkillSignal>().To<InitSkillCommand>();
    // `Pooled` here and `Release` in the command belong together; `InitSkillCommand` has neither.
    // Change both sides at once.
    SignalMapper().Map<LearnSkillSignal>().To<LearnSkillCommand>().Pooled();
    SignalMapper().Map<RecycleSkillAllSignal>().To<RecycleSkillCommand>().Pooled();
}
