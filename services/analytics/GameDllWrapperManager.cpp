/*
 * Listens to the game's log signal between Init and Shut and sends one analytics event for each
 * listed id that has a table row, named by that row's Info and without parameters.
 */
#include "services/analytics/GameDllWrapperManager.h"

#include "framework/commands/CommandChannel.h"
#include "framework/signals/ContextSignals.h"
#include "services/analytics/GameAnalyze.h"
#include "tables/Tables.h"
#include "tables/lookups/MetaLookups.h"

using namespace LumoFramework;

void GameDllWrapperManager::Init() {
    SignalOf<GameLogEventSignal>().AddListener({this, &GameDllWrapperManager::SendAnylazeEvent});
}

void GameDllWrapperManager::Shut() {
    SignalOf<GameLogEventSignal>().RemoveListener({this, &GameDllWrapperManager::SendAnylazeEvent});
}

void GameDllWrapperManager::SendAnylazeEvent(const std::vector<int>& ids) {
    for (const int id : ids) {
        // Ids without a row are skipped; a repeated id sends its event again.
        if (const LogServerBusinessData* row = Tables::Get<LogServerBusinessDataList>().Get(id)) {
            TextPairs parameters;
            GameAnalyze::LogEvent(row->Info, &parameters);
        }
    }
}
