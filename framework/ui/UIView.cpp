/*
 * Looks up the view's centers and pool manager on first use, keeps them in its fields, and posts a
 * signal when the view awakes and when it is destroyed.
 */
#include "framework/ui/UIView.h"

#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/mvc/BaseControllerCenter.h"
#include "framework/mvc/BaseModelCenter.h"
#include "framework/mvc/BaseViewCenter.h"
#include "framework/pools/ObjectPoolManager.h"

namespace LumoFramework {

namespace {

template <class T>
T* Remembered(T*& center) {
    // A failed lookup leaves the field null, so the next call searches again.
    if (!center)
        center = InjectorFactory::Find<T>();
    return center;
}

} // namespace

BaseControllerCenter* UIView::ControllerCenter() {
    return Remembered(m_ControllerCenter);
}

BaseModelCenter* UIView::ModelCenter() {
    return Remembered(m_ModelCenter);
}

BaseViewCenter* UIView::ViewCenter() {
    return Remembered(m_ViewCenter);
}

ObjectPoolManager* UIView::PoolMgr() {
    // Calling `ControllerCenter()` also fills the field that the next line dereferences.
    if (!m_PoolMgr && ControllerCenter())
        m_PoolMgr = m_ControllerCenter->FindModule<ObjectPoolManager>();
    return m_PoolMgr;
}

void UIView::OnAwake() {
    if (_IsInit)
        return;
    // The flag is set after posting, so a repeated awake doesn't announce the view twice.
    CommandChannel::GetInstance().PostCommand<AddViewSignal>(this);
    _IsInit = true;
}

void UIView::OnDestroy() {
    CommandChannel::GetInstance().PostCommand<RemoveViewSignal>(this);
}

} // namespace LumoFramework
