#pragma once

#include "framework/commands/Command.h"
#include "framework/core/InjectorFactory.h"
#include "shell/game/ControllerCenter.h"
#include "shell/game/ModelCenter.h"
#include "shell/game/ViewCenter.h"

/// Commands of the game derive from this. Making one before the three centres stand is an error.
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
