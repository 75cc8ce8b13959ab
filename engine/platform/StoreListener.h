#pragma once

#include "engine/core/Object.h"

#include <optional>

namespace Engine {

class Store;

/// An exact amount of money.
struct Price {
    static constexpr std::int64_t MicrosPerUnit = 1'000'000;

    /// Of digits with at most one point: "4.99". Throws `std::invalid_argument`.
    static Price Parse(std::string_view text);

    double ToDouble() const { return static_cast<double>(Micros) / MicrosPerUnit; }
    /// What is less than a hundredth is cut off.
    std::int64_t WholeCents() const { return Micros / (MicrosPerUnit / 100); }

    std::int64_t Micros = 0;
};

enum class ProductType { Consumable, NonConsumable, Subscription };

struct ProductDefinition {
    /// The game's name for the product, and the store's.
    std::string Id;
    std::string StoreSpecificId;
    ProductType Kind = ProductType::Consumable;
};

/// How the store presents a product in the player's country.
struct ProductMetadata {
    std::string LocalizedPriceString;
    std::string LocalizedTitle;
    std::string IsoCurrencyCode;
    Price LocalizedPrice;
};

/// A product with its latest purchase. The store keeps one for each id.
class StoreProduct : public Object {
public:
    /// Scripts see all of it but the receipt.
    static void Describe(TypeBuilder<StoreProduct>& type);

    std::optional<ProductDefinition> Definition;
    ProductMetadata Metadata;
    bool AvailableToPurchase = false;
    /// Empty until the product is bought, as is the receipt.
    std::string TransactionId;
    /// Proof of payment: keep it out of logs.
    std::string Receipt;
};
using StoreProductPtr = std::shared_ptr<StoreProduct>;

struct PurchaseEvent {
    StoreProductPtr PurchasedProduct;
};

enum class PurchaseProcessingResult { Complete, Pending };
enum class InitializationFailureReason { PurchasingUnavailable, NoProductsAvailable, AppNotKnown };
enum class PurchaseFailureReason {
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction,
    Unknown
};
std::string_view NameOf(InitializationFailureReason reason);
std::string_view NameOf(PurchaseFailureReason reason);

/// What a store offers beyond buying; ours has nothing.
struct StoreExtensions {};

/// Hears the store's answers, on the main thread.
class IStoreListener {
public:
    virtual void OnInitializeFailed(InitializationFailureReason reason) = 0;
    /// The player has paid. A purchase that is left pending comes again at every start, until it is confirmed.
    virtual PurchaseProcessingResult ProcessPurchase(const PurchaseEvent& purchase) = 0;
    virtual void OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) = 0;
    virtual void OnInitialized(Store& controller, StoreExtensions& extensions) = 0;

protected:
    ~IStoreListener() = default;
};

} // namespace Engine
