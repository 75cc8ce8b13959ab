#pragma once

#include "battle/state/BattleManager.h"
#include "framework/core/InjectorFactory.h"

/// The battle module, for sources that ask it on every other line.
inline BattleManager& Battle() {
    return LumoFramework::InjectorFactory::Get<BattleManager>();
}
