#pragma once

#include "engine/scene/SceneObject.h"
#include "framework/core/IView.h"

namespace LumoFramework {

class BaseControllerCenter;
class BaseModelCenter;
class BaseViewCenter;
class ObjectPoolManager;

/// A lighter view for UI pieces that are no panels: it finds the centres when first asked, at any time. It is
/// registered with the view centre from its creation hook to its destruction hook.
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
