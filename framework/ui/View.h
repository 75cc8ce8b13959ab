#pragma once

#include "engine/scene/SceneObject.h"
#include "framework/core/IView.h"

namespace LumoFramework {

class BaseControllerCenter;
class BaseModelCenter;
class BaseViewCenter;
class ObjectPoolManager;

/// What scene components derive from to reach the framework. The view centre lists it from its creation
/// hook to its destruction hook; overrides of these call the base first.
class View : public Engine::Component, public IView {
public:
    static void Describe(Engine::TypeBuilder<View>& type);

    // Null before the creation hook.
    BaseControllerCenter* ControllerCenter() const { return m_ControllerCenter; }
    BaseModelCenter* ModelCenter() const { return m_ModelCenter; }
    BaseViewCenter* ViewCenter() const { return m_ViewCenter; }
    ObjectPoolManager* PoolMgr();

    /// For subclasses and scripts to fill their data; the framework never calls it.
    virtual void OnInitData() {}

protected:
    void OnAwake() override;
    void OnDestroy() override;

    BaseControllerCenter* m_ControllerCenter = nullptr;
    BaseModelCenter* m_ModelCenter = nullptr;
    BaseViewCenter* m_ViewCenter = nullptr;

private:
    ObjectPoolManager* m_PoolMgr = nullptr;
};

} // namespace LumoFramework
