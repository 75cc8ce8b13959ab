#include "services/ServiceTypes.h"

#include "services/ServiceSettings.h"
#include "services/ads/QvVantorSettings.h"
#include "services/ads/VantorManager.h"
#include "services/analytics/GameAnalyze.h"
#include "services/store/PurchaseManager.h"
#include "services/support/HelpManager.h"

void RegisterServiceTypes() {
    Engine::Register<ServiceSettings, QvVantorSettings, GameAnalyze, VantorManager, HelpManager, PurchaseManager>();
}
