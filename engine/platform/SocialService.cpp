/*
 * Records app events and purchases, and answers Init in a later frame. SetGameShown passes on to
 * the callback that Init has stored.
 */
#include "engine/platform/SocialService.h"

#include "engine/core/Immortal.h"
#include "engine/core/Json.h"

#include <fmt/core.h>

namespace Engine {

SocialService& SocialService::Get() {
    return Immortal<SocialService>();
}

void SocialService::Init(std::function<void()> onComplete, std::function<void(bool)> onHide) {
    Record("Init()");
    m_OnHide = std::move(onHide);
    AnswerLater([this, onComplete = std::move(onComplete)] {
        // Set before the callback runs, so that it can already ask IsInitialized. The failure is
        // looked up now, not when Init was called.
        m_IsInitialized = !IsFailing("Init");
        onComplete();
    });
}

void SocialService::ActivateApp() {
    Record("ActivateApp()");
}

void SocialService::LogAppEvent(std::string_view name, std::optional<float> valueToSum, const ValueMap* parameters) {
    // A missing sum is written as "null", which tells it from a sum of 0.
    Record(fmt::format("LogAppEvent({0}, {1}, {2})", name, valueToSum ? fmt::format("{0}", *valueToSum) : "null",
                       ToJson(parameters ? Value(*parameters) : Value())));
}

void SocialService::LogPurchase(float price, std::string_view currencyCode, const ValueMap& parameters) {
    Record(fmt::format("LogPurchase({0}, {1}, {2})", price, currencyCode, ToJson(Value(parameters))));
}

void SocialService::SetGameShown(bool isGameShown) {
    // Empty until Init has been called with a callback; calling an empty std::function would
    // throw.
    if (m_OnHide)
        m_OnHide(isGameShown);
}

} // namespace Engine
