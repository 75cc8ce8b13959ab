#pragma once

#include <functional>
#include <optional>
#include <string>

// What the game gives the attribution bridge to be called back, always on the main thread.

class QvOnattributeChangedListener {
public:
    virtual ~QvOnattributeChangedListener() = default;
    virtual void onAttributionChanged(const std::string& jsonAttr) = 0;
};

class QvHttpCallback {
public:
    virtual ~QvHttpCallback() = default;
    virtual void onReponse(int code, const std::string& request, const std::string& mResponse) = 0;
};

/// Gets nothing in place of an empty answer.
using DeviceInfoAction = std::function<void(const std::optional<std::string>& deviceInfo)>;
