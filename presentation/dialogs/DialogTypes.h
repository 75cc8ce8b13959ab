/*
 * Declares the call that registers the dialog classes with the engine.
 */
#pragma once

void RegisterDialogTypes();
