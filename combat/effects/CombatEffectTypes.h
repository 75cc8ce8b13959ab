/*
 * Declares the one call that registers the types of combat effects.
 */
#pragma once

void RegisterCombatEffectTypes();
