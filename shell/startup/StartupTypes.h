/*
 * Declares the call that makes the start-up types known to the engine.
 */
#pragma once

void RegisterStartupTypes();
