/*
 * Connects a view to the framework: the creation hook looks up the three centres and then posts
 * the signal that adds the view, and the destruction hook posts the one that removes it.
 */
#include "framework/ui/View.h"

#include "engine/core/Describe.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/mvc/BaseControllerCenter.h"
#include "framework/mvc/BaseModelCenter.h"
#include "framework/mvc/BaseViewCenter.h"
#include "framework/pools/ObjectPoolManager.h"

namespace LumoFramework {

void View::Describe(Engine::TypeBuilder<View>& type) {
    type.Base<Component>()
        .Property("ControllerCenter", &View::ControllerCenter)
        .Property("ModelCenter", &View::ModelCenter)
        .Property("ViewCenter", &View::ViewCenter)
        .Property("PoolMgr", &View::PoolMgr)
        .Method("OnInitData", &View::OnInitData);
}

ObjectPoolManager* View::PoolMgr() {
    // A lookup that finds nothing is repeated at the next call. Without a controller centre there
    // is nothing to ask, and the result is null.
    if (!m_PoolMgr && m_ControllerCenter)
        m_PoolMgr = m_ControllerCenter->FindModule<ObjectPoolManager>();
    return m_PoolMgr;
}

void View::OnAwake() {
    m_ControllerCenter = InjectorFactory::Find<BaseControllerCenter>();
    m_ModelCenter = InjectorFactory::Find<BaseModelCenter>();
    m_ViewCenter = InjectorFactory::Find<BaseViewCenter>();
    // Posted last, so that the centres are set before a receiver gets the view.
    CommandChannel::GetInstance().PostCommand<AddViewSignal>(this);
}

void View::OnDestroy() {
    CommandChannel::GetInstance().PostCommand<RemoveViewSignal>(this);
}

} // namespace LumoFramework
