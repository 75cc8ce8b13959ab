#pragma once

/// Makes the battle's signals and event names known to scripts.
void RegisterBattleSignalTypes();

/// Makes the singleton of every battle signal, so that scripts find it by name.
void CreateBattleSignals();
