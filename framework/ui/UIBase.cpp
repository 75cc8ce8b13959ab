/*
 * Describes the panel base class and holds its two closing helpers. Closing goes through
 * UIManager, so that its tables, its stack and the panel's bundle are kept in step.
 */
#include "framework/ui/UIBase.h"

#include "engine/core/Describe.h"
#include "framework/ui/UIManager.h"
#include "framework/util/LoggerHelper.h"

namespace LumoFramework {

void UIBase::Describe(Engine::TypeBuilder<UIBase>& type) {
    type.Base<View>()
        .Field("Layer", &UIBase::m_Layer)
        .Field("OpenSound", &UIBase::OpenSound)
        .Field("UIName", &UIBase::m_UIName)
        .Field("MutiShow", &UIBase::m_MutiShow)
        .Property("Status", &UIBase::Status, &UIBase::SetStatus)
        .Property("m_CloseCallback", &UIBase::m_CloseCallback, &UIBase::SetCloseCallback)
        .Method("SetData", &UIBase::SetData)
        .Method("Init", &UIBase::Init)
        .Method("OnCreate", &UIBase::OnCreate)
        .Method("OnOpen", &UIBase::OnOpen)
        .Method("OnHide", &UIBase::OnHide)
        .Method("OnOpenAgain", &UIBase::OnOpenAgain)
        .Method("OnClose", &UIBase::OnClose)
        .Method("NetResponseHandler", &UIBase::NetResponseHandler)
        .Method("Close", &UIBase::Close)
        .Method("SetCloseCallback", &UIBase::SetCloseCallback);
}

void UIBase::AddCloseCallback(Engine::Action callback) {
    // The old callback moves into the new one before the member is overwritten. Adding A, then B,
    // then C therefore runs them in that order, and the guard lets the later ones run even if an
    // earlier one throws.
    m_CloseCallback = [earlier = std::move(m_CloseCallback), callback = std::move(callback)] {
        LoggerHelper::Guard(earlier);
        callback();
    };
}

void UIBase::Close(bool recoveryLast) {
    UIManager::CloseUI(this, recoveryLast);
}

} // namespace LumoFramework
