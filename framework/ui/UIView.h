#pragma once

#include "engine/scene/SceneObject.h"
#include "framework/core/IView.h"

namespace LumoFramework {

class BaseControllerCenter;
class BaseModelCenter;
class BaseViewCenter;
class ObjectPoolManager;

/// For bits of UI smaller than a panel. It looks the centres up on demand, whenever that is. Between its
/// creation and destruction hooks the view centre lists it.
class UIView : public Engine::Component, public IView {
public:
    BaseControllerCenter* ControllerCenter();
    BaseModelCenter* ModelCenter();
    BaseViewCenter* ViewCenter();
    ObjectPoolManager* PoolMgr();

protected:
    /// A second call does nothing.
    void OnAwake() override;
    void OnDestroy() override;

private:
    BaseControllerCenter* m_ControllerCenter = nullptr;
    BaseModelCenter* m_ModelCenter = nullptr;
    BaseViewCenter* m_ViewCenter = nullptr;
    bool _IsInit = false;
    ObjectPoolManager* m_PoolMgr = nullptr;
};

} // namespace LumoFramework
