#include "services/store/IapPayCommand.h"

#include "engine/core/Json.h"
#include "engine/platform/StoreListener.h"
#include "framework/util/LoggerHelper.h"
#include "shell/session/GameClient.h"
#include "shell/session/GameMessages.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// None for anything but a text of JSON. The parser's error is dropped, because it quotes what it has read.
Value Decoded(const Value& text) {
    try {
        return text.If<std::string>() ? ParseJson(*text.If<std::string>()) : Value();
    } catch (const ContentError&) {
        return {};
    }
}

/// None when it is no object, or has no such member.
Value MemberOf(const Value& object, std::string_view name) {
    const Value* member = object.AsMap() ? FindEntry(*object.AsMap(), name) : nullptr;
    return member ? *member : Value();
}

} // namespace

void IapPayCommand::Execute() {
    const StoreProduct& product = *Evt()->DataAs<Handle<StoreProduct>>();
    Protocol::PayRequest request;
    request.set_orderid(product.TransactionId);
    request.set_productid(product.Definition.value().Id);
    request.set_content(GetGooglePlayToken(product.Receipt));
    GameClient::SendPayMessage->SendMessage(request);
}

std::string IapPayCommand::GetGooglePlayToken(const std::string& receipt) {
    const Value wrapper = Decoded(receipt);
    if (wrapper.IsNone())
        return {};
    const Value payload = Decoded(MemberOf(wrapper, "Payload"));
    const Value purchase = Decoded(MemberOf(payload, "json"));
    const Value token = MemberOf(purchase, "purchaseToken");
    if (const std::string* text = token.If<std::string>())
        return *text;
    LoggerHelper::Log("No purchase token could be taken from the receipt");
    return "p";
}
