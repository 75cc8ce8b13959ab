#include "app/GameSetup.h"

#include "app/Deployment.h"
#include "app/demos/SampleDemo.h"
#include "battle/entities/EntitiesTypes.h"
#include "battle/modes/ModeTypes.h"
#include "battle/state/StateTypes.h"
#include "battle/world/WorldTypes.h"
#include "combat/ai/TaskTypes.h"
#include "combat/attributes/AttributeTypes.h"
#include "combat/bullets/BulletTypes.h"
#include "combat/damage/DamageTypes.h"
#include "combat/effects/CombatEffectTypes.h"
#include "combat/patterns/PatternTypes.h"
#include "combat/roguelike/RoguelikeTypes.h"
#include "combat/skills/SkillTypes.h"
#include "engine/core/Describe.h"
#include "framework/core/InjectorFactory.h"
#include "framework/network/NetworkConst.h"
#include "presentation/dialogs/DialogTypes.h"
#include "presentation/field/FieldTypes.h"
#include "presentation/hud/HudTypes.h"
#include "presentation/loading/LoadingTypes.h"
#include "presentation/widgets/WidgetTypes.h"
#include "services/GameServices.h"
#include "services/ServiceTypes.h"
#include "shell/ShellTypes.h"
#include "shell/game/TankSettings.h"

void RegisterGameTypes() {
    RegisterShellTypes();
    RegisterServiceTypes();
    RegisterEntitiesTypes();
    RegisterModeTypes();
    RegisterFieldTypes();
    RegisterHudTypes();
    RegisterDialogTypes();
    RegisterAttributeTypes();
    RegisterDamageTypes();
    RegisterBulletTypes();
    RegisterPatternTypes();
    RegisterSkillTypes();
    RegisterCombatEffectTypes();
    RegisterTaskTypes();
    RegisterRoguelikeTypes();
    RegisterStateTypes();
    RegisterWorldTypes();
    RegisterWidgetTypes();
    RegisterLoadingTypes();
    Engine::Register<Deployment, SampleDemo>();
    LumoFramework::InjectorFactory::ToSingleton<GameServices>();
}

void UseServer(const std::string& url) {
    using LumoFramework::NetworkConst;
    NetworkConst::ReleaseServers =
        NetworkConst::DebugServers = {.ResourceBase = url + "/tarn", .VersionCheckBase = url};
    TankSettings::ChosenServerUrl = url + "/login";
}
