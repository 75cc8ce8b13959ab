/*
 * Registers the shot controller, the weapon bullet and eight kinds of shot with the engine in a
 * single call.
 */
#include "combat/patterns/PatternTypes.h"

#include "combat/patterns/EntityBullet.h"
#include "combat/patterns/ZorShotCtrl.h"
#include "combat/patterns/ZorShots.h"

void RegisterPatternTypes() {
    Engine::Register<ZorShotCtrl, EntityBullet, ZorLinearShot, ZorHoleCircleShot, ZorNwayShot, ZorRandomShot,
                     ZorSinWaveBulletNwayShot, ZorSpiralShot, ZorParabolaNwaysShot, ZorSpiralMultiNwayShot>();
}
