/*
 * Plays a shop that takes no money. Initialize has to come first: it sets the listener and, in a
 * later frame, builds the products from the listings and reads back the open purchases. A purchase
 * goes from TakePayment into m_Open and its file, then through Deliver to the listener, and Close
 * removes it once it is processed. Whatever is still open at the next start is delivered again.
 */
#include "engine/platform/Store.h"

#include "engine/assets/BuiltIn.h"
#include "engine/core/Describe.h"
#include "engine/core/Files.h"
#include "engine/core/Guid.h"
#include "engine/core/Immortal.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/System.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <ranges>

namespace Engine {

namespace {

std::string JsonOf(ValueMap members) {
    return ToJson(Value(std::move(members)));
}

/// The purchase's own JSON text, inside the signed payload's, inside the receipt's.
std::string ReceiptOf(const std::string& productId, const std::string& transactionId, const std::string& token) {
    // Each level is written as text into the next, so its quotes are escaped once more each time.
    // A reader parses the receipt, then "Payload", then "json".
    const std::string purchase = JsonOf({{"orderId", transactionId},
                                         {"packageName", System::AppIdentifier},
                                         {"productId", productId},
                                         {"purchaseToken", token}});
    const std::string payload = JsonOf({{"json", purchase}, {"signature", "unsigned"}});
    return JsonOf({{"Store", "stand-in"}, {"TransactionID", transactionId}, {"Payload", payload}});
}

} // namespace

void StoreListing::Describe(TypeBuilder<StoreListing>& type) {
    // Amount is parsed here only to try it, and the result is dropped; MakeProduct parses it again
    // for the price.
    type.Field("Id", &StoreListing::Id)
        .Field("Title", &StoreListing::Title)
        .Field("Amount", &StoreListing::Amount, [](StoreListing& listing) { Price::Parse(listing.Amount); })
        .Field("Currency", &StoreListing::Currency)
        .Field("Symbol", &StoreListing::Symbol)
        .Field("IsAvailable", &StoreListing::IsAvailable);
}

void StoreShelf::Describe(TypeBuilder<StoreShelf>& type) {
    type.Base<Asset>().Field("Listings", &StoreShelf::Listings);
}

Store& Store::Get() {
    return Immortal<Store>();
}

void Store::Initialize(IStoreListener& listener, StoreConfiguration configuration) {
    Record(fmt::format("Initialize({0})",
                       fmt::join(configuration.Products | std::views::transform(&ProductDefinition::Id), ", ")));
    // Only the address is kept, so the listener has to outlive its use by the store.
    m_Listener = &listener;
    AnswerLater([this, configuration = std::move(configuration)] { Start(configuration); });
}

void Store::Start(StoreConfiguration configuration) {
    if (IsFailing("Initialize"))
        return m_Listener->OnInitializeFailed(InitializationFailureReason::PurchasingUnavailable);
    // Appended behind listings that are already there, which MakeProduct therefore finds first
    // when ids are equal.
    if (const auto shelf = BuiltIn::Load<StoreShelf>("StoreShelf"))
        m_Listings.insert(m_Listings.end(), shelf->Listings.begin(), shelf->Listings.end());
    if (configuration.UsesOwnCatalogue)
        for (const StoreListing& listing : m_Listings)
            configuration.Products.push_back({listing.Id, listing.Id});

    m_Products.clear();
    // The first definition of an id wins. As the catalogue's were added last, a product that the
    // game has configured keeps its own StoreSpecificId.
    for (const ProductDefinition& definition : configuration.Products)
        if (!ProductWithId(definition.Id))
            m_Products.push_back(MakeProduct(definition));
    // Also true when there are no products at all.
    if (std::ranges::none_of(m_Products, &StoreProduct::AvailableToPurchase))
        return m_Listener->OnInitializeFailed(InitializationFailureReason::NoProductsAvailable);

    // Read before OnInitialized, so that a listener which confirms a purchase in there finds it in
    // the list.
    ReadOpenPurchases();
    m_Listener->OnInitialized(*this, m_Extensions);
    // Goes over a copy, because Deliver may close a purchase and so erase it from m_Open.
    for (const OpenPurchase& purchase : std::vector(m_Open))
        Deliver(purchase);
}

StoreProductPtr Store::MakeProduct(const ProductDefinition& definition) const {
    const auto found = std::ranges::find(m_Listings, definition.StoreSpecificId, &StoreListing::Id);
    // An id without a listing still gets a product, with the id as its title and a listing's
    // defaults for the rest.
    const StoreListing listing = found != m_Listings.end() ? *found : StoreListing{.Title = definition.Id};
    const auto product = std::make_shared<StoreProduct>();
    product->Definition = definition;
    product->AvailableToPurchase = listing.IsAvailable;
    // The symbol directly precedes the amount: "$" and "0.99" give "$0.99".
    product->Metadata = {.LocalizedPriceString = listing.Symbol + listing.Amount,
                         .LocalizedTitle = listing.Title,
                         .IsoCurrencyCode = listing.Currency,
                         .LocalizedPrice = Price::Parse(listing.Amount)};
    return product;
}

StoreProductPtr Store::ProductWithId(std::string_view id) const {
    for (const StoreProductPtr& product : m_Products)
        if (product->Definition->Id == id)
            return product;
    return nullptr;
}

void Store::InitiatePurchase(const StoreProductPtr& product) {
    Record(fmt::format("InitiatePurchase({0})", product->Definition.value().Id));
    // Payment is taken when the answer runs. On success TakePayment has left the new purchase at
    // the back of m_Open, from where it is delivered.
    AnswerLater([this, product] {
        if (const std::optional<PurchaseFailureReason> reason = TakePayment(*product))
            m_Listener->OnPurchaseFailed(*product, *reason);
        else
            Deliver(m_Open.back());
    });
}

std::optional<PurchaseFailureReason> Store::TakePayment(const StoreProduct& product) {
    if (IsFailing("InitiatePurchase"))
        return PurchaseFailureReason::UserCancelled;
    if (!product.AvailableToPurchase)
        return PurchaseFailureReason::ProductUnavailable;
    // One open purchase per product: it has to be closed before the same product can be bought
    // again.
    if (std::ranges::count(m_Open, product.Definition->Id, &OpenPurchase::ProductId) > 0)
        return PurchaseFailureReason::DuplicateTransaction;
    m_Open.push_back({product.Definition->Id, NewGuid(), NewGuid()});
    // Saved before it is delivered, so a purchase survives if the process ends before it is
    // confirmed. If saving fails it is taken out again and reported as failed.
    if (Log::Guard([this] { WriteOpenPurchases(); }))
        return std::nullopt;
    m_Open.pop_back();
    return PurchaseFailureReason::Unknown;
}

// By value, because the listener or Close may erase the entry in m_Open while it is still needed
// here.
void Store::Deliver(OpenPurchase purchase) {
    const StoreProductPtr product = ProductWithId(purchase.ProductId);
    if (!product)
        return; // it stays open for a version of the game that sells it
    // Written into the shared product, where ConfirmPendingPurchase later reads the id. It holds
    // the latest delivery only.
    product->TransactionId = purchase.TransactionId;
    product->Receipt = ReceiptOf(purchase.ProductId, purchase.TransactionId, purchase.Token);
    // With another result the purchase stays open until ConfirmPendingPurchase is called.
    if (m_Listener->ProcessPurchase({product}) == PurchaseProcessingResult::Complete)
        Close(purchase.TransactionId);
}

void Store::ConfirmPendingPurchase(const StoreProduct& product) {
    Record(fmt::format("ConfirmPendingPurchase({0})", product.TransactionId));
    Close(product.TransactionId);
}

void Store::Close(const std::string& transactionId) {
    // The file is rewritten only if something was removed, so confirming twice, or after Complete,
    // does nothing more.
    if (std::erase_if(m_Open, [&](const OpenPurchase& open) { return open.TransactionId == transactionId; }) > 0)
        Log::Guard([this] { WriteOpenPurchases(); });
}

void Store::ReadOpenPurchases() {
    // Emptied first, so that a second start doesn't double the entries. A missing file means that
    // none are open.
    m_Open.clear();
    const std::filesystem::path file = System::PersistentFolder() / FileName;
    if (!std::filesystem::exists(file))
        return;
    try {
        // A row is product id, transaction id and token. A shorter one makes `at` throw, which
        // ends the reading and is logged; the rows before it are kept.
        for (const auto& texts : ValueAs<std::vector<std::vector<std::string>>>(ParseJson(ReadFile(file))))
            m_Open.push_back({texts.at(0), texts.at(1), texts.at(2)});
    } catch (const std::exception&) { // its text could quote a token
        Log::Error("The store can't read its open purchases in " + file.string());
    }
}

void Store::WriteOpenPurchases() const {
    std::vector<std::vector<std::string>> rows;
    // The order of the three texts has to match what ReadOpenPurchases expects.
    for (const OpenPurchase& purchase : m_Open)
        rows.push_back({purchase.ProductId, purchase.TransactionId, purchase.Token});
    WritePrivateFile(System::PersistentFolder() / FileName, ToJson(ToValue(rows)));
}

} // namespace Engine
