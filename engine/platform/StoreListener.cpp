#include "engine/platform/StoreListener.h"

#include "engine/core/Describe.h"
#include "engine/core/Numbers.h"

namespace Engine {

Price Price::Parse(std::string_view text) {
    constexpr std::size_t Decimals = 6;
    const std::size_t point = std::min(text.find('.'), text.size());
    std::string fraction(text.substr(std::min(point + 1, text.size())));
    const bool isExact = fraction.size() <= Decimals;
    fraction.resize(Decimals, '0');
    const auto units = ParseNumber<std::uint32_t>(text.substr(0, point));
    const auto micros = ParseNumber<std::uint32_t>(fraction);
    if (!isExact || !units || !micros)
        throw std::invalid_argument("\"" + std::string(text) + "\" is no price");
    return {*units * MicrosPerUnit + *micros};
}

void StoreProduct::Describe(TypeBuilder<StoreProduct>& type) {
    using Self = const StoreProduct&;
    type.Property("Id", [](Self product) { return product.Definition.value_or(ProductDefinition()).Id; })
        .Property("AvailableToPurchase", [](Self product) { return product.AvailableToPurchase; })
        .Property("TransactionId", [](Self product) { return product.TransactionId; })
        .Property("LocalizedPriceString", [](Self product) { return product.Metadata.LocalizedPriceString; })
        .Property("LocalizedTitle", [](Self product) { return product.Metadata.LocalizedTitle; })
        .Property("IsoCurrencyCode", [](Self product) { return product.Metadata.IsoCurrencyCode; })
        .Property("LocalizedPrice", [](Self product) { return product.Metadata.LocalizedPrice.ToDouble(); });
}

std::string_view NameOf(InitializationFailureReason reason) {
    constexpr std::array Names{"PurchasingUnavailable", "NoProductsAvailable", "AppNotKnown"};
    return Names.at(static_cast<std::size_t>(reason));
}

std::string_view NameOf(PurchaseFailureReason reason) {
    constexpr std::array Names{
        "PurchasingUnavailable", "ExistingPurchasePending", "ProductUnavailable",   "SignatureInvalid",
        "UserCancelled",         "PaymentDeclined",         "DuplicateTransaction", "Unknown"};
    return Names.at(static_cast<std::size_t>(reason));
}

} // namespace Engine
