#pragma once

#include "services/TextPairs.h"
#include "services/analytics/QorvelListeners.h"

/// What the game asks of the attribution SDK.
class QorvelManager {
public:
    /// With the ids of `ServiceSettings`.
    static void Init();
    /// After each login, since the result is reported to the game server.
    static void SetOnAttributeListener();
    static void LogEvent(std::string_view name, const TextPairs& parameters);
};

/// Hands each attribution result to a new attribution record.
class AttributeListener : public QvOnattributeChangedListener {
public:
    void onAttributionChanged(const std::string& jsonAttr) override;
};
