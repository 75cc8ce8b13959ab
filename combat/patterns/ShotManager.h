#pragma once

#include "combat/bullets/LiveList.h"
#include "framework/core/IModule.h"

class ZorShotCtrl;

/// The module that steps every enabled shot controller. It is registered after `BulletManager`, so bullets move first.
class ShotManager : public LumoFramework::IModule {
public:
    ShotManager();

    void FixedUpdate(float deltaTime) override { UpdateShots(deltaTime); }
    /// The newest first.
    void UpdateShots(float deltaTime);

    // Controllers call these themselves.
    void AddShot(ZorShotCtrl& shotCtrl);
    void RemoveShot(ZorShotCtrl& shotCtrl);

private:
    LiveList<ZorShotCtrl> m_shotList;
};
