#pragma once

#include "engine/platform/StoreListener.h"
#include "framework/core/IModule.h"

/// The module that buys at the platform's store. It grants nothing: a paid purchase stays open at the store, is
/// reported to the server, and is confirmed when the server has accepted it. Main thread only.
class PurchaseManager : public LumoFramework::IModule, public Engine::IStoreListener {
public:
    static void Describe(Engine::TypeBuilder<PurchaseManager>& type);

    /// Tells the store what the table `Iap` sells. Once the store has answered, further calls do nothing.
    void InitializePurchasing();

    static void BuyProductID(const std::string& productId);
    /// Closes the oldest pending purchase of that product, if there is one.
    static void ConfirmPendingPurchase(const std::string& productId);
    /// Paid and not confirmed, oldest first.
    static std::vector<Engine::StoreProductPtr>& PendingProduct();

    /// The store's price text; the table's price in dollars when the store can't tell.
    static std::string GetLocalizedPrice(const std::string& productId);
    /// 0 for a product without a row.
    static float GetUSDPrice(const std::string& productId);
    /// Null when the store doesn't have it, or hasn't started.
    static Engine::StoreProductPtr GetProduct(const std::string& productId);

    void OnInitializeFailed(Engine::InitializationFailureReason reason) override;
    Engine::PurchaseProcessingResult ProcessPurchase(const Engine::PurchaseEvent& purchase) override;
    void OnPurchaseFailed(const Engine::StoreProduct& product, Engine::PurchaseFailureReason reason) override;
    void OnInitialized(Engine::Store& controller, Engine::StoreExtensions& extensions) override;

private:
    static bool IsInitialized() { return m_StoreController && m_StoreExtensionProvider; }

    static inline Engine::Store* m_StoreController = nullptr;
    static inline Engine::StoreExtensions* m_StoreExtensionProvider = nullptr;
};
