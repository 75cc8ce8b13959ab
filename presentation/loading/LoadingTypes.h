/*
 * Declares the single entry point for registering the loading screen's types.
 */
#pragma once

void RegisterLoadingTypes();
