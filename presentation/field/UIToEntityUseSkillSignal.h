#pragma once

#include "framework/signals/Signal.h"

/// A skill button asks the hero of that entity id to cast its initiative skill; with the flag, even without a target.
struct UIToEntityUseSkillSignal : LumoFramework::Signal<int, bool> {};
