/*
 * Declares the one call that makes the attribute types known to the engine.
 */
#pragma once

void RegisterAttributeTypes();
