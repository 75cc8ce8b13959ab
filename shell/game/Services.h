#pragma once

#include "engine/core/Callback.h"

#include <optional>

// The outside services that the start-up calls. Each is found through the injector.

class IAnalyticsService {
public:
    /// Starts analytics and crash reporting.
    virtual void InitAnalytics() = 0;

protected:
    ~IAnalyticsService() = default;
};

class ISocialService {
public:
    virtual void InitSocial() = 0;

protected:
    ~ISocialService() = default;
};

class IAttributionService {
public:
    virtual void InitAttribution() = 0;

protected:
    ~IAttributionService() = default;
};

class ISupportService {
public:
    virtual void InitSupport() = 0;

protected:
    ~ISupportService() = default;
};

class IStoreService {
public:
    virtual void InitializePurchasing() = 0;

protected:
    ~IStoreService() = default;
};

class IAdService {
public:
    virtual void InitAds() = 0;

protected:
    ~IAdService() = default;
};

class ISignInService {
public:
    /// Answers in a later frame, always: with the platform's user id, or with none when the sign-in failed.
    virtual void SignIn(Engine::Callback<void(std::optional<std::string> userId)> answer) = 0;

protected:
    ~ISignInService() = default;
};

class IDeviceUtils {
public:
    /// Never empty, and the same at every start.
    virtual std::string GetDeviceID() = 0;
    virtual std::string GetTimeZone() = 0;

protected:
    ~IDeviceUtils() = default;
};

/// Makes a singleton that stands in for every service above that no earlier singleton implements.
void RegisterStandInServices();
