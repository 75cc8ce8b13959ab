/*
 * Describes the constants of `BinderCommandEvent` to the engine's type system, so that scripts can
 * refer to them by name.
 */
#include "shell/session/SessionTypes.h"

#include "engine/core/Describe.h"
#include "shell/session/BinderCommandEvent.h"

void RegisterSessionTypes() {
    Engine::Describe<BinderCommandEvent>([](Engine::TypeBuilder<BinderCommandEvent>& type) {
        // The strings match the constants' spelling letter for letter; scripts depend on them, so
        // a changed string breaks any script that uses it.
        type.Constant("LoginFaceook", BinderCommandEvent::LoginFaceook)
            .Constant("LoginGameCenter", BinderCommandEvent::LoginGameCenter)
            .Constant("LoginGooglePlay", BinderCommandEvent::LoginGooglePlay)
            .Constant("LoginSuccess", BinderCommandEvent::LoginSuccess)
            .Constant("LoginFalier", BinderCommandEvent::LoginFalier)
            .Constant("MoneyChange", BinderCommandEvent::MoneyChange);
    });
}
