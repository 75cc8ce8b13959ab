/*
 * Declares the one call that registers the roguelike types.
 */
#pragma once

void RegisterRoguelikeTypes();
