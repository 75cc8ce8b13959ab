#pragma once

#include "battle/entities/Entity.h"
#include "combat/damage/DamageResult.h"
#include "combat/skills/Ability.h"
#include "framework/signals/Signal.h"

// The battle's signals that carry an entity, which is good only during the dispatch. An attacker may be null. A new one
// also goes into the list in SignalTypes.cpp.

/// The dead, and its killer. Once for each death.
struct EntityDeadSignal : LumoFramework::Signal<Entity*, Entity*> {};
/// Victim and attacker, before the hit is computed.
struct EntityPerformDamageSignal : LumoFramework::Signal<Entity*, Entity*> {};
/// Victim, attacker and hit, before shields take their share.
struct EntityBeHitSignal : LumoFramework::Signal<Entity*, Entity*, DamageResult> {};
/// A hit, told after the health has changed.
struct EntityApplyDamageSignal : LumoFramework::Signal<Entity*, Entity*, DamageResult> {};
/// An ability has started.
struct EntityUseSkillSignal : LumoFramework::Signal<Entity*, Ability*> {};
/// An ability has ended.
struct EntityAttackFinishSignal : LumoFramework::Signal<Entity*, AbilityType> {};
/// A hero, and what it shoots at.
struct HeroAttackSignal : LumoFramework::Signal<Entity*, Entity*> {};
/// A hero has chosen this target.
struct GameEnemyBeAimedSignal : LumoFramework::Signal<Entity*> {};
/// Who has learned a skill.
struct PlayerLearnSkillEffectSignal : LumoFramework::Signal<Entity*> {};
