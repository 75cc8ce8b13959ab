#include "services/store/PayVerdict.h"

#include "engine/core/Math.h"
#include "services/analytics/GameAnalyze.h"
#include "services/analytics/QorvelSdk.h"
#include "services/store/PurchaseManager.h"
#include "shell/session/SessionSupport.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

// Values of `sandboxState`; a purchase with any other counts as neither.
constexpr int TestPurchase = 0;
constexpr int PurchaseForTheSocialService = 1;

void Reject(const Protocol::PayResult& verdict) {
    Session::ShowTip(Session::ErrorText(verdict.errorid()));
    GameAnalyze::LogiapProcessFail(verdict.productid(), verdict.orderid(), std::to_string(verdict.errorid()));
    LoggerHelper::Log("校验失败"); // "the check has failed"
}

void Accept(const Protocol::PayResult& verdict) {
    const std::string& productId = verdict.productid();
    const int sandboxState = verdict.sandboxstate();
    PurchaseManager::ConfirmPendingPurchase(productId);
    // Without the store's product there is no local price, and so no report that needs one.
    const StoreProductPtr product = PurchaseManager::GetProduct(productId);
    const float usdCents = PurchaseManager::GetUSDPrice(productId) * 100;

    if (product && sandboxState == PurchaseForTheSocialService) // the back end expects "USD" beside the local price
        GameAnalyze::LogFBPurchase(static_cast<float>(product->Metadata.LocalizedPrice.ToDouble()), "USD",
                                   {{"SandBox", sandboxState}});
    GameAnalyze::LogiapSuccess(productId, fmt::format("{0:.2f}", std::round(usdCents) / 100.0), verdict.orderid(),
                               std::to_string(sandboxState));
    if (product) {
        const ProductMetadata& local = product->Metadata;
        QorvelSdk::getInstance().logEventPurchase("googleplay", productId, local.LocalizedTitle, RoundToInt(usdCents),
                                                  static_cast<int>(local.LocalizedPrice.WholeCents()),
                                                  local.IsoCurrencyCode, /*isTest=*/sandboxState == TestPurchase,
                                                  /*isTrial=*/false, /*isScalp=*/false, TextPairs());
    }
    LoggerHelper::Log("校验成功"); // "the check has passed"
}

} // namespace

void TakePayVerdict(const Protocol::PayResult& verdict) {
    if (verdict.errorid() != 0)
        Reject(verdict);
    else
        Accept(verdict);
}
