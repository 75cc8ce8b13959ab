#pragma once

#include "framework/commands/Command.h"
#include "framework/core/InjectorFactory.h"
#include "shell/game/ControllerCenter.h"
#include "shell/game/ModelCenter.h"
#include "shell/game/ViewCenter.h"

/// The base of the game's signal commands. It can be created only once the three centres exist.
class MvcCommand : public LumoFramework::SignalCommand {
public:
    ControllerCenter& GetControllerCenter() const { return m_ControllerCenter; }
    ModelCenter& GetModelCenter() const { return m_ModelCenter; }
    ViewCenter& GetViewCenter() const { return m_ViewCenter; }

protected:
    ControllerCenter& m_ControllerCenter = LumoFramework::InjectorFactory::Get<ControllerCenter>();
    ModelCenter& m_ModelCenter = LumoFramework::InjectorFactory::Get<ModelCenter>();
    ViewCenter& m_ViewCenter = LumoFramework::InjectorFactory::Get<ViewCenter>();
};
