#include "shell/game/Services.h"

#include "engine/core/Loop.h"
#include "engine/core/System.h"
#include "framework/core/InjectorFactory.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"

#include <fmt/core.h>

#include <random>
#include <utility>

using namespace LumoFramework;

namespace {

/// A machine without accounts, store or advertising: nothing to start, and nobody signed in.
class StandInServices : public Engine::Object,
                        public IAnalyticsService,
                        public ISocialService,
                        public IAttributionService,
                        public ISupportService,
                        public IStoreService,
                        public IAdService,
                        public ISignInService,
                        public IDeviceUtils {
public:
    StandInServices() { Engine::Loop::Add(Engine::Phase::Loading, {this, &StandInServices::AnswerSignIns}); }

    void InitAnalytics() override {}
    void InitSocial() override {}
    void InitAttribution() override {}
    void InitSupport() override {}
    void InitializePurchasing() override {}
    void InitAds() override {}

    void SignIn(Engine::Callback<void(std::optional<std::string>)> answer) override {
        m_SignIns.push_back(std::move(answer));
    }

    std::string GetDeviceID() override {
        if (UPlayerPrefs::GetString(PrefsConst::User_Device_ID).empty()) {
            std::random_device chance; // not the game's generator, which two players may seed alike
            UPlayerPrefs::SetString(PrefsConst::User_Device_ID, fmt::format("{0:08x}{1:08x}{2:08x}{3:08x}", chance(),
                                                                            chance(), chance(), chance()));
            UPlayerPrefs::Save(); // the account hangs on it
        }
        return UPlayerPrefs::GetString(PrefsConst::User_Device_ID);
    }

    std::string GetTimeZone() override { return Engine::System::TimeZone(); }

private:
    void AnswerSignIns() {
        for (const auto& answer : std::exchange(m_SignIns, {}))
            answer(std::nullopt);
    }

    std::vector<Engine::Callback<void(std::optional<std::string>)>> m_SignIns;
};

} // namespace

void RegisterStandInServices() {
    // The injector answers the first singleton that implements an interface, so the real ones win.
    InjectorFactory::ToSingleton<StandInServices>();
}
