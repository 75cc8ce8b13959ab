#pragma once

#include "engine/core/Asset.h"
#include "engine/platform/StandIn.h"
#include "engine/platform/StoreListener.h"

namespace Engine {

/// A product as the stand-in store offers it.
struct StoreListing {
    static void Describe(TypeBuilder<StoreListing>& type);

    std::string Id;
    std::string Title;
    /// Digits with a point, because a binary fraction wouldn't be exact.
    std::string Amount = "0.99";
    std::string Currency = "USD";
    std::string Symbol = "$";
    bool IsAvailable = true;
};

/// The built-in resource "StoreShelf": what a publisher would enter at a real store.
class StoreShelf : public Asset {
public:
    static void Describe(TypeBuilder<StoreShelf>& type);

    std::vector<StoreListing> Listings;
};

/// How a simulated store deals with its user.
enum class SimulatedStoreMode { Default, StandardUser, DeveloperUser };

struct StoreConfiguration {
    SimulatedStoreMode SimulatedMode = SimulatedStoreMode::Default;
    /// Whether the shelf's products are sold besides those below.
    bool UsesOwnCatalogue = true;
    std::vector<ProductDefinition> Products;
};

/// Stands in for the platform's store, where nothing costs anything. It answers in later frames, and keeps paid
/// purchases open in "store.json" of the persistent folder until they are confirmed. A product that isn't on its shelf
/// is sold as a default `StoreListing`. "Initialize" and "InitiatePurchase" can fail. Main thread only.
class Store : public StandIn {
public:
    static constexpr char FileName[] = "store.json";

    static Store& Get();

    /// After `OnInitialized` the listener, which must live on, gets the purchases that are still open.
    void Initialize(IStoreListener& listener, StoreConfiguration configuration);
    /// Null for an id that wasn't in the configuration.
    StoreProductPtr ProductWithId(std::string_view id) const;
    /// Refused while an earlier purchase of the product is open.
    void InitiatePurchase(const StoreProductPtr& product);
    void ConfirmPendingPurchase(const StoreProduct& product);

    /// Takes the place of the shelf's listing at the next start.
    void List(StoreListing listing) { m_Listings.insert(m_Listings.begin(), std::move(listing)); }
    std::size_t OpenPurchaseCount() const { return m_Open.size(); }

private:
    struct OpenPurchase {
        std::string ProductId;
        std::string TransactionId;
        std::string Token;
    };

    void Start(StoreConfiguration configuration);
    StoreProductPtr MakeProduct(const ProductDefinition& definition) const;
    std::optional<PurchaseFailureReason> TakePayment(const StoreProduct& product);
    void Deliver(OpenPurchase purchase);
    void Close(const std::string& transactionId);
    void ReadOpenPurchases();
    void WriteOpenPurchases() const;

    IStoreListener* m_Listener = nullptr;
    StoreExtensions m_Extensions;
    /// The first of an id counts.
    std::vector<StoreListing> m_Listings;
    std::vector<StoreProductPtr> m_Products;
    std::vector<OpenPurchase> m_Open;
};

} // namespace Engine
