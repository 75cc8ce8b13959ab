/*
 * Declares the call that registers the presentation types with the engine.
 */
#pragma once

void RegisterPresentationTypes();
