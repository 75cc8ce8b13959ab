#include "framework/FrameworkTypes.h"

#include "engine/core/Describe.h"
#include "framework/commands/BaseCommandGroup.h"
#include "framework/mvc/BaseControllerCenter.h"
#include "framework/mvc/BaseModelCenter.h"
#include "framework/mvc/BaseViewCenter.h"
#include "framework/network/NetworkTypes.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/resources/ResourceTypes.h"
#include "framework/signals/ContextSignals.h"
#include "framework/sound/SoundManager.h"
#include "framework/sound/SoundSignals.h"
#include "framework/timers/TimersManager.h"
#include "framework/ui/PanelTypes.h"

namespace LumoFramework {

using Engine::Register;

void RegisterFrameworkTypes() {
    Register<InjectorFactory, IModule, BaseControllerCenter, BaseModelCenter, BaseViewCenter, BaseDataManager,
             BaseBusinessObject>();
    Register<BaseSignal, Signal<>, Signal<std::string>, PlaySFXSignal>();
    Register<Mapping, Mapper, CommandMapping, CommandMapper, SignalCommandMapper, EventCommandMapper, EventMapping,
             EventDispatcher, TmEvent, BaseCommandChannel, CommandChannel>();
    Register<TimersManager, Timer, ObjectPool, PrefabPool, ObjectPoolManager, SoundManager, UPlayerPrefs>();
    Engine::DescribeEnum<TIME>({{"DELTA_TIME", TIME::DELTA_TIME}, {"UNSCALED_DELTA_TIME", TIME::UNSCALED_DELTA_TIME}});

    RegisterResourceTypes();
    RegisterNetworkTypes();
    RegisterPanelTypes();
}

} // namespace LumoFramework
