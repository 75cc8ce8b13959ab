/*
 * Hands the engine the service classes in two batches, those of the services first, then those of
 * the demos folder. A class added to the services is registered by including its header here and
 * naming it in one of the lists.
 */
#include "services/ServiceTypes.h"

#include "services/ServiceSettings.h"
#include "services/ads/QvVantorSettings.h"
#include "services/ads/VantorManager.h"
#include "services/analytics/GameAnalyze.h"
#include "services/demos/DemoGui.h"
#include "services/demos/ExitGame.h"
#include "services/demos/SafeAreaPanel.h"
#include "services/demos/Sample.h"
#include "services/demos/StartSDK.h"
#include "services/demos/VANTORDemoGui.h"
#include "services/store/PurchaseManager.h"
#include "services/support/HelpManager.h"

void RegisterServiceTypes() {
    Engine::Register<ServiceSettings, QvVantorSettings, GameAnalyze, VantorManager, HelpManager, PurchaseManager>();
    Engine::Register<DemoGui, StartSDK, VANTORDemoGui, Sample, SafeAreaPanel, ExitGame>();
}
