/*
 * Declares the one call that registers the pattern components with the engine.
 */
#pragma once

void RegisterPatternTypes();
