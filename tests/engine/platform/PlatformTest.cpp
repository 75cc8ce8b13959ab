/*
 * Checks ids, private files, the Android bridge and the ad, sign-in and store services behind the
 * platform layer. The services answer in a later frame or from a thread of their own, so the tests
 * move time with Loop::Frames() and let that thread come to rest before they read results. What
 * arrives is collected in order and compared as a whole, so an answer that is early, missing or
 * doubled fails.
 */
#include "engine/core/Files.h"
#include "engine/core/Guid.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/System.h"
#include "engine/platform/AdSdk.h"
#include "engine/platform/SignIn.h"
#include "engine/platform/Store.h"
#include "engine/prefs/Preferences.h"
#include "engine/ui/UIProbe.h"
#include "tests/support/LogCapture.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace testing;
namespace fs = std::filesystem;

namespace {

// The comparison is exact: one more bit, such as reading by the group, makes the file not private.
bool IsPrivate(const fs::path& file) {
    return fs::status(file).permissions() == (fs::perms::owner_read | fs::perms::owner_write);
}

TEST(Guid, IsNoChildOfTheGamesSeed) {
    Random::MakeRepeatable(1);
    const std::string first = NewGuid();
    // Seeding again with the same number would repeat anything drawn from the game's generator, so
    // a different id shows that it comes from elsewhere.
    Random::MakeRepeatable(1);
    EXPECT_NE(NewGuid(), first);
    EXPECT_THAT(first, MatchesRegex("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}"));
}

TEST(PrivateFiles, StayPrivateOverAPublicLeftoverAndIncludeThePreferences) {
    const fs::path file = System::PersistentFolder() / "secret";
    // The leftover is written by the ordinary WriteFile(), and its permissions must not pass to
    // the secret. The loop checks everything in the folder, so the leftover may not stay behind as
    // a public file either.
    WriteFile(file.string() + ".new", "left by a crash");
    WritePrivateFile(file, "x");
    Preferences::SetString("key", "value");
    Preferences::Save();
    int count = 0;
    for (const fs::directory_entry& entry : fs::directory_iterator(System::PersistentFolder())) {
        EXPECT_TRUE(IsPrivate(entry)) << entry;
        ++count;
    }
    // Guards against a loop that passes because it found nothing: the secret and the preferences
    // must both be there.
    EXPECT_GE(count, 2);
}

TEST(AndroidBridge, WhatIsUnknownOrToldToFailIsAnErrorToTheCaller) {
    EXPECT_THROW(Android::GetClass("com.vantor.www.Nothing"), Android::Error);
    const auto sdk = Android::GetClass("com.vantor.www.VANTOR");
    EXPECT_THROW(sdk->Call("nothing"), Android::Error);
    EXPECT_THROW(sdk->Call("isLoaded", 1262), Android::Error);
    AdSdk::Get().SetFailing("hideBanner");
    EXPECT_THROW(sdk->Call("hideBanner", "7"), Android::Error);
    // A call that fails is still recorded if its method exists, while "nothing" leaves no entry.
    // Numbers are listed bare and strings in quotes.
    EXPECT_THAT(AdSdk::Get().Calls(), ElementsAre("isLoaded(1262)", R"(hideBanner("7"))"));
}

TEST(AdStandIn, RewardsFromItsOwnThreadOnceTheCardIsGoneAndLoadsAgain) {
    std::vector<std::string> heard; // read only while that thread rests
    Android::MethodTable listener;
    // The test thread's id is taken when the callback is made. A call arriving on that thread is
    // written down as such and breaks the expected list.
    for (const std::string name : {"onAdLoaded", "onAdDisplayed", "onUserEarnedReward", "onAdClosed"})
        listener[name] = Android::Procedure([&heard, name, main = std::this_thread::get_id()](const auto&) {
            heard.push_back(std::this_thread::get_id() == main ? "on the main thread" : name);
        });
    const auto sdk = Android::GetClass("com.vantor.www.VANTOR");
    sdk->Call("setVantorAdListener", std::make_shared<Android::Instance>("listener", listener));
    AdSdk::Get().AlwaysShowCards();
    sdk->Call("init");
    AdSdk::Get().AwaitOwnThread();

    sdk->Call("displayAd", "1262");
    // One second passes in four frames and the card is still up, with no reward yet. The next
    // second takes it down; the reward comes before the closing, and another ad loads unasked.
    Loop::Frames(4, 0.25f);
    AdSdk::Get().AwaitOwnThread();
    EXPECT_THAT(heard, ElementsAre("onAdLoaded", "onAdDisplayed"));
    EXPECT_THAT(UIProbe::Texts(), ElementsAre(HasSubstr("stands in")));
    Loop::Frames(4, 0.25f);
    AdSdk::Get().AwaitOwnThread();
    EXPECT_THAT(heard, ElementsAre("onAdLoaded", "onAdDisplayed", "onUserEarnedReward", "onAdClosed", "onAdLoaded"));
    EXPECT_THAT(UIProbe::Texts(), IsEmpty());
}

TEST(SignInStandIn, AlwaysAnswersInALaterFrameAndAfterItsDelay) {
    SignIn& service = SignIn::Get();
    std::string trace;
    const auto ask = [&](int frames) {
        service.Authenticate([&](SignInStatus status) { trace += NameOf(status); });
        // Clearing the trace after the request wipes an answer given at once, so such an answer
        // would be missing from the result. Each dot is written before its frame, so the dots
        // before a status tell the frame it came in.
        for (trace.clear(); frames > 0; --frames) {
            trace += '.';
            Loop::Frames(1, 0.25f);
        }
        return trace + '/' + service.LocalUser().Name;
    };
    EXPECT_EQ(ask(1), ".Canceled/");
    service.SetDeviceUser({"7", "Ada"});
    service.SetFailing("Authenticate");
    EXPECT_EQ(ask(1), ".InternalError/");
    service.SetFailing("Authenticate", false);
    service.SetDelay(0.6f);
    // With a delay of 0.6, frames of 0.25 reach it in the third, at 0.75; the fourth shows that no
    // second answer follows.
    EXPECT_EQ(ask(4), "...Success./Ada");
}

TEST(Prices, AreExact) {
    // Parts of a cent are cut off, not rounded: 1.999 gives 199.
    EXPECT_EQ(Price::Parse("1.999").WholeCents(), 199);
    EXPECT_EQ(Price::Parse("0.29").WholeCents(), 29); // in binary, 100 times this is less than 29
    EXPECT_EQ(Price::Parse("120").WholeCents(), 12000);
    for (const char* text : {"", "-1", "1,5", "1.2.3", "0.1234567"})
        EXPECT_THROW(Price::Parse(text), std::invalid_argument) << text;
}

struct StoreStandIn : Test, IStoreListener {
    void OnInitializeFailed(InitializationFailureReason reason) override { Heard.emplace_back(NameOf(reason)); }
    void OnInitialized(Store&, StoreExtensions&) override { Heard.push_back("started"); }
    void OnPurchaseFailed(const StoreProduct&, PurchaseFailureReason reason) override {
        Heard.emplace_back(NameOf(reason));
    }
    // Pending keeps the purchase open, so the store has to deliver it again at each start until it
    // is confirmed.
    PurchaseProcessingResult ProcessPurchase(const PurchaseEvent& purchase) override {
        Heard.push_back(purchase.PurchasedProduct->TransactionId);
        return PurchaseProcessingResult::Pending;
    }

    void Open(Store& store) {
        store.Initialize(*this, {.UsesOwnCatalogue = false, .Products = {{"gems", "gems"}}});
        Loop::Frames();
    }

    LogCapture Log;
    std::vector<std::string> Heard;
    const fs::path File = System::PersistentFolder() / Store::FileName;
};

TEST_F(StoreStandIn, KeepsAPurchaseOpenAcrossRestartsUntilItIsConfirmed) {
    // Three stores sharing one file play the part of three runs of the game.
    Store first, second, third;
    Open(first);
    first.InitiatePurchase(first.ProductWithId("gems"));
    first.InitiatePurchase(first.ProductWithId("gems"));
    EXPECT_THAT(Heard, ElementsAre("started"));
    Loop::Frames();
    const std::string order = first.ProductWithId("gems")->TransactionId;
    EXPECT_TRUE(IsPrivate(File));

    Open(second);
    EXPECT_EQ(second.ProductWithId("gems")->Receipt, first.ProductWithId("gems")->Receipt);
    second.ConfirmPendingPurchase(*second.ProductWithId("gems"));
    Open(third);
    // The first run hears its order and the refusal of the second request, made while the first
    // was open. The second run hears the same order again, and the third only starts, because the
    // order was confirmed.
    EXPECT_THAT(Heard, ElementsAre("started", order, "DuplicateTransaction", "started", order, "started"));
}

TEST_F(StoreStandIn, ADamagedFileIsReportedWithoutItsContent) {
    // The text breaks off inside a string. The store must start all the same, and its log message
    // must not quote what it read.
    WriteFile(File, R"([["gems", "order", "secret-token)");
    Open(Store::Get());
    EXPECT_THAT(Heard, ElementsAre("started"));
    EXPECT_TRUE(Log.Has("can't read its open purchases"));
    EXPECT_FALSE(Log.Has("secret-token"));
}

} // namespace
