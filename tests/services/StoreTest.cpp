/*
 * Follows a purchase from the buy request through the store and the server's verdict to the
 * credited Ingot, the analytics and the confirmation. Purchases stay pending, and open in the
 * store, until an accepted verdict for their product confirms them, which is what lets an
 * interrupted one finish later. Tests enter this path at different points: by buying, by a store
 * file written before the start, by ProcessPurchase or by handing over a verdict. The store's
 * state and file must be prepared before StartWithStore.
 */
#include "engine/platform/Store.h"
#include "engine/core/Files.h"
#include "engine/core/System.h"
#include "engine/platform/AttributionSdk.h"
#include "engine/platform/SocialService.h"
#include "framework/ui/LanguageManager.h"
#include "protocol/ErrorConstants.h"
#include "services/store/IapPayCommand.h"
#include "services/store/PayVerdict.h"
#include "services/store/PurchaseManager.h"
#include "shell/session/PlayerData.h"
#include "shell/session/SessionSupport.h"
#include "tests/services/ServicesFixture.h"

using namespace Engine;
using namespace LumoFramework;
using namespace testing;

namespace {

const std::string Pouch = "tarn.gems.pouch";
const std::string Chest = "tarn.gems.chest";

TEST(Receipts, GiveTheirTokenOrAMarkAndNeverReachTheLog) {
    // The token lies three layers deep: the receipt's Payload is a text of JSON, whose json is
    // again a text of JSON with the purchaseToken. A readable receipt with a wrong key, an object
    // where a text belongs, a broken inner layer or a null token gives "p". A receipt that can't
    // be parsed itself gives an empty text.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"Payload": "{\"json\": \"{\\\"purchaseToken\\\": \\\"secret\\\"}\"}"})", "secret"},
        {R"({"payload": "{\"json\": \"{\\\"purchaseToken\\\": \\\"secret\\\"}\"}"})", "p"},
        {R"({"Payload": {"json": "{\"purchaseToken\": \"secret\"}"}})", "p"},
        {R"({"Payload": "{\"json\": \"{\\\"purchaseToken\\\": \\\"secret\"}"})", "p"},
        {R"({"Payload": "{\"json\": \"{\\\"purchaseToken\\\": null}\"}"})", "p"},
        {R"(["secret"])", "p"},
        {R"({"Payload": "secret)", ""},
        {"", ""}};
    for (const auto& [receipt, token] : cases) {
        const LogCapture log;
        EXPECT_EQ(IapPayCommand::GetGooglePlayToken(receipt), token) << receipt;
        // The log mentions the token exactly when the mark "p" was given, so neither a found token
        // nor an unreadable receipt is logged this way.
        EXPECT_EQ(log.Has("token"), token == std::string("p")) << receipt;
        EXPECT_FALSE(log.Has("secret")) << receipt;
    }
}

struct Purchases : GameWithServices {
    void StartWithStore() {
        StartAtHome();
        Loop::Frames(2);
    }

    // The comma ends the name, so that waiting for iapProcess isn't met by iapProcessFail. The
    // count must match exactly, not just be reached.
    void AwaitEvent(const std::string& name, std::size_t count = 1) {
        Await([&] { return Analytics(name + ",").size() == count; }, name);
    }

    // Hands an accepted verdict straight to the code that takes it, without a request to the
    // server. The order's number is "order" whatever is pending, so only the product can match.
    static void Accept(const std::string& productId, int sandboxState) {
        Protocol::PayResult verdict;
        verdict.set_productid(productId);
        verdict.set_orderid("order");
        verdict.set_sandboxstate(sandboxState);
        TakePayVerdict(verdict);
    }

    Store& store = Store::Get();
};

TEST_F(Purchases, APurchaseIsReportedConfirmedAndCredited) {
    StartWithStore();
    EXPECT_EQ(PurchaseManager::GetLocalizedPrice(Chest), "$4.99");
    RunScript("PurchaseManager.BuyProductID('tarn.gems.chest')");
    AwaitEvent("iapSuccess");

    // Read after the purchase, because the store gives the number only then. That is why
    // iapRequest below still has an empty orderNum.
    const std::string order = PurchaseManager::GetProduct(Chest)->TransactionId;
    EXPECT_THAT(Analytics("iap"), ElementsAre(R"(iapRequest, {"iapID":"tarn.gems.chest","orderNum":"")",
                                              R"(iapClick, {"iapID":"tarn.gems.chest")",
                                              R"(iapProcess, {"iapID":"tarn.gems.chest","orderNum":")" + order + '"',
                                              R"(iapSuccess, {"iapID":"tarn.gems.chest","price":"4.99","orderNum":")" +
                                                  order + R"(","orSandBox":"0")"));
    // The rejected purchase further down leaves the player at 120, so the chest adds 500 and the
    // pouch, which ends at 200, adds 80.
    EXPECT_EQ(Session::Player().Ingot, 620);
    EXPECT_TRUE(UIProbe::Shows("620"));
    EXPECT_EQ(store.OpenPurchaseCount(), 0u);
    EXPECT_THAT(PurchaseManager::PendingProduct(), IsEmpty());

    Protocol::PayRequest report;
    // Skips the 8 bytes that precede the message, since protobuf must start at its first byte.
    ASSERT_TRUE(report.ParseFromString(m_Server->Requests("1240").at(0).Bytes.substr(8)));
    EXPECT_THAT(PurchaseManager::GetProduct(Chest)->Receipt, HasSubstr(report.content()));
    // The content is part of the receipt and goes to the server, but mustn't be written to the
    // log.
    EXPECT_FALSE(m_Log.Has(report.content()));
}

TEST_F(Purchases, WhatAKilledRunLeftOpenIsCreditedOnceHoweverOftenItComes) {
    // An open purchase is a list of product, order and token. The file must be there before the
    // start, when the store reads it.
    WriteFile(System::PersistentFolder() / Store::FileName, R"([["tarn.gems.pouch", "order", "token"]])");
    StartWithStore();
    AwaitEvent("iapSuccess");
    EXPECT_EQ(Session::Player().Ingot, 200);
    EXPECT_EQ(ReadFile(System::PersistentFolder() / Store::FileName), "[]");

    // The same transaction comes again: it is reported as a second success, but the Ingot stays at
    // 200.
    InjectorFactory::Get<PurchaseManager>().ProcessPurchase({PurchaseManager::GetProduct(Pouch)});
    AwaitEvent("iapSuccess", 2);
    EXPECT_EQ(Session::Player().Ingot, 200);
}

TEST_F(Purchases, ARejectedPurchaseStaysOpenUntilAnyAcceptedVerdictOfItsProduct) {
    WriteFile(System::PersistentFolder() / Store::FileName, R"([["tarn.gems.pouch", "first", ""]])");
    StartWithStore();
    AwaitEvent("iapProcessFail");
    AwaitText(LanguageManager::Get(Protocol::ErrorConstants::PARAM_ERROE));
    EXPECT_EQ(Session::Player().Ingot, 120);

    // A copy, because changing the shared product's TransactionId would also rename the purchase
    // that is already pending.
    const auto younger = std::make_shared<StoreProduct>(*PurchaseManager::GetProduct(Pouch));
    younger->TransactionId = "second";
    InjectorFactory::Get<PurchaseManager>().ProcessPurchase({younger});
    // A verdict for another product closes nothing, so one purchase stays open.
    Accept(Chest, 0);
    EXPECT_EQ(store.OpenPurchaseCount(), 1u);
    Accept(Pouch, 0);
    // One verdict settles one purchase of its product, the oldest: "first" is confirmed and
    // "second" stays pending.
    EXPECT_THAT(CallsOf(store, "Confirm"), ElementsAre("ConfirmPendingPurchase(first)"));
    EXPECT_THAT(PurchaseManager::PendingProduct(), ElementsAre(younger));
}

TEST_F(Purchases, TheSandboxStateChoosesTheReportsAndAnUnknownProductGetsNeither) {
    // The amount 1.999 becomes 199 in the report below, cut off and not rounded to 200. The 499
    // there comes from the game's own price of $4.99, not from this listing.
    store.List({.Id = Chest, .Title = "Kiste", .Amount = "1.999", .Currency = "EUR"});
    StartWithStore();
    for (const int sandboxState : {0, 1, 2})
        Accept(Chest, sandboxState);
    Accept("unknown", 1);
    const auto report = [](bool isTest) {
        // The doubled braces print as single ones, and fmt writes the bool as true or false.
        return fmt::format(
            R"(logEventPurchase("googleplay", "tarn.gems.chest", "Kiste", 499, 199, "EUR", false, {0}, false, "{{}}"))",
            isTest);
    };
    EXPECT_THAT(CallsOf(AttributionSdk::Get(), "logEventPurchase"),
                ElementsAre(report(true), report(false), report(false)));
    // Only state 1 is logged here, while the flag above is true for state 0 alone. The currency is
    // USD although the store lists EUR.
    EXPECT_THAT(CallsOf(SocialService::Get(), "LogPurchase"), ElementsAre(R"(LogPurchase(1.999, USD, {"SandBox":1}))"));
    // An unknown product is still a success for the analytics, at a price of 0.00.
    EXPECT_THAT(Analytics("iapSuccess").back(), HasSubstr(R"("iapID":"unknown","price":"0.00")"));
}

TEST_F(Purchases, EachWayOfFailingHasItsTipAndItsEvents) {
    store.SetFailing("Initialize");
    store.List({.Id = Chest, .IsAvailable = false});
    StartWithStore();
    EXPECT_TRUE(m_Log.Has("OnInitializeFailed InitializationFailureReason:PurchasingUnavailable"));
    // Without the store's list the price comes from the game's own data, and an unknown product
    // costs "$0".
    EXPECT_EQ(PurchaseManager::GetLocalizedPrice(Pouch), "$0.99");
    EXPECT_EQ(PurchaseManager::GetLocalizedPrice("unknown"), "$0");
    const auto buy = [this](const std::string& productId, const std::string& tip) {
        PurchaseManager::BuyProductID(productId);
        AwaitText(tip);
        // Waits until the tip is gone, so that the next purchase can't pass on a tip left from
        // this one.
        Await([&] { return !UIProbe::Shows(tip); }, "the tip's end");
    };
    buy(Pouch, LanguageManager::Get(620004));

    store.SetFailing("Initialize", false);
    // Initializing again after a failure is allowed, and makes the store usable for the two cases
    // below.
    InjectorFactory::Get<PurchaseManager>().InitializePurchasing();
    Loop::Frames();
    buy(Chest, LanguageManager::Get(620003));
    store.SetFailing("InitiatePurchase");
    buy(Pouch, "The purchase wasn't made (UserCancelled).");
    // The first two failures are found before the store is asked, so they come before iapClick and
    // have no iapRequest. The third is the store's own answer and follows both.
    EXPECT_THAT(Analytics("iap"),
                ElementsAre(EndsWith(R"("reason":"Not initialized")"), StartsWith("iapClick"),
                            EndsWith(R"("reason":"Not available")"), StartsWith("iapClick"), StartsWith("iapRequest"),
                            StartsWith("iapClick"), EndsWith(R"("reason":"UserCancelled")")));
    EXPECT_THAT(PurchaseManager::PendingProduct(), IsEmpty());
}

} // namespace
