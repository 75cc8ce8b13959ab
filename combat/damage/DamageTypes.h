/*
 * Declares the one call that describes the health and hit types to the engine.
 */
#pragma once

void RegisterDamageTypes();
