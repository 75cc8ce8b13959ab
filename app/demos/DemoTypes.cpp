/*
 * Registers the classes of the demo scenes with the engine, components and tree tasks alike; a new
 * demo class has to be added to one of these lists.
 */
#include "app/demos/DemoTypes.h"

#include "app/demos/AnimationDemo.h"
#include "app/demos/BattlefieldDemo.h"
#include "app/demos/ContactsDemo.h"
#include "app/demos/EffectsDemo.h"
#include "app/demos/PathsDemo.h"
#include "app/demos/SampleDemo.h"
#include "app/demos/WidgetsDemo.h"

void RegisterDemoTypes() {
    Engine::Register<SampleDemo, WidgetsDemo>();
    Engine::Register<AnimationDemo, EffectsDemo>();
    Engine::Register<ContactsDemo, BouncingShot, ContactLamp, PathsDemo, ScanOnStart>();
    Engine::Register<DemoChoose, DemoDrive, DemoWait, DemoAim>();
}
