/*
 * Starts the platform's sign-in and hands its answer to the session helpers, which decide whether
 * it counts. The Google Play command waits for the answer itself; the Game Center one leaves a
 * lambda that captures nothing.
 */
#include "services/account/BinderSignInCommands.h"

#include "engine/platform/SignIn.h"
#include "framework/commands/CommandChannel.h"
#include "shell/session/BinderCommandEvent.h"
#include "shell/session/SessionSupport.h"

using namespace Engine;
using namespace LumoFramework;

void BinderGooglePlayCommand::Execute() {
    // Keeps the command alive for the callback, which uses `this`; OnAnswer releases it on either
    // outcome.
    Retain();
    SignIn::Get().Activate();
    SignIn::Get().Authenticate({this, &BinderGooglePlayCommand::OnAnswer});
}

void BinderGooglePlayCommand::OnAnswer(SignInStatus status) {
    if (!Session::TakeGooglePlaySignIn(status))
        Events().Dispatch(BinderCommandEvent::LoginFalier);
    Release();
}

void BinderGameCenterCommand::Execute() {
    // The command is gone when the answer comes.
    SignIn::Get().AuthenticateLocalUser([](bool success) {
        if (!Session::TakeGameCenterSignIn(success))
            Events().Dispatch(BinderCommandEvent::LoginFalier);
    });
}
