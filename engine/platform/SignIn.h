#pragma once

#include "engine/core/Callback.h"
#include "engine/platform/StandIn.h"

namespace Engine {

enum class SignInStatus { Success, InternalError, Canceled };
std::string_view NameOf(SignInStatus status);

struct PlatformUser {
    std::string Id;
    std::string Name;
    bool IsUnderage = false;
};

/// Stands in for the platforms' game services. A sign-in is always answered, in a later frame: as cancelled while the
/// device has no user, and with an error when "Authenticate" is told to fail. Main thread only.
class SignIn : public StandIn {
public:
    static SignIn& Get();

    void EnableDebugLog();
    /// Makes the Android platform's service the one that the game uses.
    void Activate();
    void Authenticate(Callback<void(SignInStatus)> answer);
    /// The other platform's form, which only tells whether it worked.
    void AuthenticateLocalUser(Callback<void(bool)> answer);

    /// Id and name are empty until a sign-in has succeeded.
    const PlatformUser& LocalUser() const { return m_LocalUser; }

    /// Who signs in from now on; with an empty id, nobody.
    void SetDeviceUser(PlatformUser user) { m_DeviceUser = std::move(user); }

private:
    SignInStatus Finish();

    PlatformUser m_DeviceUser;
    PlatformUser m_LocalUser;
};

} // namespace Engine
