/*
 * Declares the one call that registers the HUD's types.
 */
#pragma once

void RegisterHudTypes();
