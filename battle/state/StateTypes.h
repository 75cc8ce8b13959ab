#pragma once

/// Makes the battle's state, signals and event names known to scripts.
void RegisterStateTypes();
/// The part of that which concerns the signals.
void RegisterBattleSignalTypes();

/// Makes the singleton of every battle signal, so that scripts find it by name.
void CreateBattleSignals();
