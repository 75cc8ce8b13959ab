#pragma once

#include "framework/signals/Signal.h"

/// Prepares the pick pool of the current stage.
struct InitSkillSignal : LumoFramework::Signal<> {};
/// The id of the passive skill that the player has picked.
struct LearnSkillSignal : LumoFramework::Signal<int> {};
/// Forgets the picks of the run.
struct RecycleSkillAllSignal : LumoFramework::Signal<> {};
