/*
 * Starts the store with the products of a table, begins purchases, and keeps the paid ones open
 * until the server has judged them. InitializePurchasing leads to OnInitialized, whose two
 * pointers let BuyProductID work. A payment then reaches ProcessPurchase, which lists the product
 * as pending and posts the event that has it reported. An accepted verdict ends in
 * ConfirmPendingPurchase, which closes the purchase and takes it off the list. The pointers and
 * the list are static, so the static calls and the store's callbacks share them.
 */
#include "services/store/PurchaseManager.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/platform/Store.h"
#include "framework/commands/CommandChannel.h"
#include "framework/ui/LanguageManager.h"
#include "services/analytics/GameAnalyze.h"
#include "services/store/IapCommandGroup.h"
#include "shell/session/GameClient.h"
#include "shell/session/SessionSupport.h"
#include "tables/Tables.h"
#include "tables/lookups/MetaLookups.h"

#include <algorithm>

using namespace Engine;
using namespace LumoFramework;

namespace {

// Ids of language texts.
constexpr int NotAvailableText = 620003;
constexpr int NotInitializedText = 620004;
/// Takes the reason as "{0}".
constexpr int PurchaseFailedText = 620005;

// Both refusals of BuyProductID end here, before the store has been asked for anything, so there
// is no purchase to undo.
void Refuse(const std::string& productId, std::string_view reason, int tipId, std::string_view logLine) {
    GameAnalyze::LogiapFail(productId, reason);
    Session::ShowTip(LanguageManager::Get(tipId));
    Log::Info(logLine);
}

/// A translation's stray brace must not cost the player the tip, so this is no format.
std::string Filled(std::string text, std::string_view argument) {
    constexpr std::string_view Place = "{0}";
    // The search goes on behind the inserted text, so an argument that holds "{0}" itself can't
    // keep the loop running. With "Failed: {0}" and "UserCancelled", the place is found at 8 and
    // the search resumes at 21, the end of the text.
    for (std::size_t at = 0; (at = text.find(Place, at)) != std::string::npos; at += argument.size())
        text.replace(at, Place.size(), argument);
    return text;
}

} // namespace

void PurchaseManager::Describe(TypeBuilder<PurchaseManager>& type) {
    type.Base<IModule>()
        .Method("InitializePurchasing", &PurchaseManager::InitializePurchasing)
        .Static("BuyProductID", &PurchaseManager::BuyProductID)
        .Static("ConfirmPendingPurchase", &PurchaseManager::ConfirmPendingPurchase)
        .Static("GetLocalizedPrice", &PurchaseManager::GetLocalizedPrice)
        .Static("GetUSDPrice", &PurchaseManager::GetUSDPrice)
        .Static("GetProduct", &PurchaseManager::GetProduct)
        .StaticProperty("PendingProduct", &PurchaseManager::PendingProduct)
        .Method("OnInitializeFailed", &PurchaseManager::OnInitializeFailed)
        .Method("ProcessPurchase", &PurchaseManager::ProcessPurchase)
        .Method("OnPurchaseFailed", &PurchaseManager::OnPurchaseFailed)
        .Method("OnInitialized", &PurchaseManager::OnInitialized);
}

void PurchaseManager::InitializePurchasing() {
    if (IsInitialized())
        return;
    StoreConfiguration configuration{.SimulatedMode = SimulatedStoreMode::StandardUser, .UsesOwnCatalogue = false};
    // Without the table the store is still started, with no products to sell.
    if (const auto* table = Tables::Find<IapBusinessDataList>())
        for (const std::string& id : table->IapList())
            configuration.Products.push_back({.Id = id, .StoreSpecificId = id, .Kind = ProductType::Consumable});
    Store::Get().Initialize(*this, std::move(configuration));
}

// Both pointers are set together, and IsInitialized asks for both. They are borrowed: nothing here
// deletes them.
void PurchaseManager::OnInitialized(Store& controller, StoreExtensions& extensions) {
    m_StoreController = &controller;
    m_StoreExtensionProvider = &extensions;
}

// The pointers stay null, so a later InitializePurchasing gets past its first check and can try
// again.
void PurchaseManager::OnInitializeFailed(InitializationFailureReason reason) {
    Log::Info(fmt::format("OnInitializeFailed InitializationFailureReason:{0}", NameOf(reason)));
}

void PurchaseManager::BuyProductID(const std::string& productId) {
    if (!IsInitialized()) {
        Refuse(productId, "Not initialized", NotInitializedText, "BuyProductID FAIL. Not initialized.");
    } else if (const auto product = m_StoreController->ProductWithId(productId);
               !product || !product->AvailableToPurchase) {
        Refuse(productId, "Not available", NotAvailableText,
               "BuyProductID: FAIL. Not purchasing product, either is not found or is not available for purchase");
    } else {
        Log::Info(fmt::format("Purchasing product asychronously: '{0}'", product->Definition->Id));
        // This only begins the purchase. Its outcome comes later, to ProcessPurchase or
        // OnPurchaseFailed.
        m_StoreController->InitiatePurchase(product);
        GameClient::SendHeartMsg(); // the store's screens may keep the game from its next one
        GameAnalyze::LogiapRequest(productId, product->TransactionId);
    }
    // Counts refused attempts too: three taps, one of them refused above, make three clicks but
    // two requests.
    GameAnalyze::LogiapClick(productId);
}

PurchaseProcessingResult PurchaseManager::ProcessPurchase(const PurchaseEvent& purchase) {
    const StoreProductPtr& product = purchase.PurchasedProduct;
    // Keeps products without a definition out of the pending list, where ConfirmPendingPurchase
    // reads the definition of the entries without checking it.
    if (!product || !product->Definition)
        return PurchaseProcessingResult::Complete;
    const std::string& id = product->Definition->Id;
    Log::Info(fmt::format("ProcessPurchase:{0},{1}", id, product->TransactionId));
    // Listed before the event is posted, so the purchase can be found however soon its verdict
    // comes.
    PendingProduct().push_back(product);

    Log::Info(fmt::format("OnPurchaseSuccess {0} 发起订单验证", id)); // "having the order checked"
    CommandChannel::GetInstance().PostEventCommand(IapCommandEvent::IapPayStart, product);
    GameAnalyze::LogiapProcess(id, product->TransactionId);
    // Pending keeps the purchase open at the store; Complete would close it before the server has
    // checked it.
    return PurchaseProcessingResult::Pending;
}

void PurchaseManager::OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) {
    // A product may come without a definition; the reports then carry empty ids. The pending list
    // needs no change, as only ProcessPurchase adds to it.
    const ProductDefinition definition = product.Definition.value_or(ProductDefinition());
    Session::ShowTip(Filled(LanguageManager::Get(PurchaseFailedText), NameOf(reason)));
    GameAnalyze::LogiapFail(definition.Id, NameOf(reason));
    Log::Info(fmt::format("OnPurchaseFailed: FAIL. Product: '{0}', PurchaseFailureReason: {1}",
                          definition.StoreSpecificId, NameOf(reason)));
}

void PurchaseManager::ConfirmPendingPurchase(const std::string& productId) {
    std::vector<StoreProductPtr>& pending = PendingProduct();
    // New purchases are added at the back, so the first match is the oldest. With A, B, A pending,
    // confirming A removes the first and leaves B, A.
    const auto oldest =
        std::ranges::find(pending, productId, [](const StoreProductPtr& product) { return product->Definition->Id; });
    if (oldest == pending.end())
        return;
    if (m_StoreController)
        m_StoreController->ConfirmPendingPurchase(**oldest);
    // Erased last, because this ends the iterator and the list's hold on the product that the
    // store was just given.
    pending.erase(oldest);
}

// Gives out the list itself and not a copy, so a caller's changes are seen by the methods here.
std::vector<StoreProductPtr>& PurchaseManager::PendingProduct() {
    return Immortal<std::vector<StoreProductPtr>>();
}

float PurchaseManager::GetUSDPrice(const std::string& productId) {
    const auto* table = Tables::Find<IapBusinessDataList>();
    // The price is in dollars; TakePayVerdict multiplies it by 100 where it needs cents.
    return table ? table->GetPrice(productId) : 0;
}

StoreProductPtr PurchaseManager::GetProduct(const std::string& productId) {
    if (m_StoreController && !productId.empty())
        return m_StoreController->ProductWithId(productId);
    Log::Error("attempted to get unknown product " + productId);
    return nullptr;
}

std::string PurchaseManager::GetLocalizedPrice(const std::string& productId) {
    // Before the start GetProduct is not asked, which spares the log its additional error.
    if (const StoreProductPtr product = IsInitialized() ? GetProduct(productId) : nullptr)
        return product->Metadata.LocalizedPriceString;
    Log::Error(fmt::format("prodct {0} not found!!!", productId));
    // A table price of 4.99 becomes "$4.99".
    return fmt::format("${0}", GetUSDPrice(productId));
}
