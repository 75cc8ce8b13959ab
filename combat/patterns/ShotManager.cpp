/*
 * Keeps the shot controllers in a `LiveList` with room reserved up front, and passes each one the
 * step's time as it walks the list.
 */
#include "combat/patterns/ShotManager.h"

#include "combat/patterns/ZorShotCtrl.h"

ShotManager::ShotManager() {
    m_shotList.Reserve(2048);
}

void ShotManager::UpdateShots(float deltaTime) {
    m_shotList.Walk([deltaTime](ZorShotCtrl& shotCtrl) { shotCtrl.UpdateShot(deltaTime); });
}

void ShotManager::AddShot(ZorShotCtrl& shotCtrl) {
    m_shotList.Add(shotCtrl);
}

void ShotManager::RemoveShot(ZorShotCtrl& shotCtrl) {
    m_shotList.Remove(shotCtrl);
}
