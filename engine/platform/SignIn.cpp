/*
 * Answers sign-ins in a later frame from the device user that was set beforehand. Both forms of
 * request end in Finish, which decides when the answer runs, not when it was asked for.
 */
#include "engine/platform/SignIn.h"

#include "engine/core/Immortal.h"

namespace Engine {

std::string_view NameOf(SignInStatus status) {
    // In the order of the enumerators. A value beyond them makes `at` throw.
    constexpr std::array Names{"Success", "InternalError", "Canceled"};
    return Names.at(static_cast<std::size_t>(status));
}

SignIn& SignIn::Get() {
    return Immortal<SignIn>();
}

void SignIn::EnableDebugLog() {
    Record("EnableDebugLog()");
}

void SignIn::Activate() {
    Record("Activate()");
}

void SignIn::Authenticate(Callback<void(SignInStatus)> answer) {
    Record("Authenticate()");
    AnswerLater([this, answer = std::move(answer)] { answer(Finish()); });
}

void SignIn::AuthenticateLocalUser(Callback<void(bool)> answer) {
    Record("AuthenticateLocalUser()");
    AnswerLater([this, answer = std::move(answer)] { answer(Finish() == SignInStatus::Success); });
}

SignInStatus SignIn::Finish() {
    if (IsFailing("Authenticate"))
        return SignInStatus::InternalError;
    if (m_DeviceUser.Id.empty())
        return SignInStatus::Canceled;
    // Reached only on success: a failed or cancelled attempt leaves the user of an earlier sign-in
    // in place.
    m_LocalUser = m_DeviceUser;
    return SignInStatus::Success;
}

} // namespace Engine
