/*
 * Puts together the game's command groups and starts the model and view centres. The rooms after
 * the shell are reached only through IGameRooms, so the shell also works without them, with the
 * base's groups and the sound's.
 */
#include "shell/game/ControllerCenter.h"

#include "engine/core/Describe.h"
#include "framework/commands/CommandChannel.h"
#include "framework/sound/SoundCommandGroup.h"
#include "shell/game/IGameRooms.h"
#include "shell/game/ModelCenter.h"
#include "shell/game/ViewCenter.h"

using namespace LumoFramework;

void ControllerCenter::Describe(Engine::TypeBuilder<ControllerCenter>& type) {
    type.Base<BaseControllerCenter>();
}

// A pointer cast gives null for a centre of another class where a reference cast would throw; Init
// relies on that.
ControllerCenter::ControllerCenter(BaseCommandChannel& channel, BaseModelCenter& modelCenter,
                                   BaseViewCenter& viewCenter)
    : BaseControllerCenter(channel, modelCenter, viewCenter), m_ModelCenter(dynamic_cast<ModelCenter*>(&modelCenter)),
      m_ViewCenter(dynamic_cast<ViewCenter*>(&viewCenter)) {}

void ControllerCenter::RegCommandGroup(BaseCommandChannel& channel, BaseModelCenter& modelCenter,
                                       BaseViewCenter& viewCenter) {
    BaseControllerCenter::RegCommandGroup(channel, modelCenter, viewCenter);
    auto* rooms = InjectorFactory::Find<IGameRooms>();
    if (rooms)
        rooms->RegisterMainGroups(*this, modelCenter, viewCenter);
    // The sound's group goes between the rooms' two calls, which is why they are separate, and it
    // is added even without rooms.
    channel.RegCommandGroup(SoundCommandGroup(channel, *this, modelCenter, viewCenter));
    if (rooms)
        rooms->RegisterModeGroups(*this, modelCenter, viewCenter);
}

void ControllerCenter::Init() {
    BaseControllerCenter::Init();
    // The base has finished its own Init by now; the model centre comes before the view centre.
    if (m_ModelCenter)
        m_ModelCenter->Init();
    if (m_ViewCenter)
        m_ViewCenter->Init();
}
