/*
 * Describes the basic assets and replaces links inside loaded values. `ResolveAssets` supplies the
 * key "asset" and a lookup, and `ResolveLinks` walks lists and maps recursively, building new
 * ones, so the input stays unchanged.
 */
#include "engine/core/Asset.h"

#include "engine/core/Describe.h"

#include <fmt/core.h>

namespace Engine {

void Asset::Describe(TypeBuilder<Asset>& type) {
    type.Property("Name", &Asset::Name);
}

void TextAsset::Describe(TypeBuilder<TextAsset>& type) {
    type.Base<Asset>().Property("Bytes", &TextAsset::Bytes);
}

std::shared_ptr<TextAsset> TextAsset::Decode(const AssetSource& source) {
    return std::make_shared<TextAsset>(std::string(source.Bytes));
}

Value ResolveLinks(const Value& value, std::string_view key, const std::function<Value(const std::string&)>& resolve) {
    if (const ValueList* list = value.AsList()) {
        ValueList resolved;
        for (const Value& item : *list)
            resolved.push_back(ResolveLinks(item, key, resolve));
        return Value(std::move(resolved));
    }
    const ValueMap* map = value.AsMap();
    if (!map)
        return value;
    // {"asset": "png_Coin"} is a link, but a map with a second entry beside "asset" is plain data
    // and is walked entry by entry. What `resolve` returns isn't searched for further links.
    if (const Value* link = map->size() == 1 ? FindEntry(*map, key) : nullptr)
        return resolve(ValueAs<std::string>(*link));
    ValueMap resolved;
    for (const auto& [name, item] : *map)
        resolved.emplace_back(name, ResolveLinks(item, key, resolve));
    return Value(std::move(resolved));
}

Value ResolveAssets(const Value& value, const AssetSource& source) {
    return ResolveLinks(value, "asset", [&](const std::string& viewName) -> Value {
        // An empty `FindAsset` would throw `bad_function_call` when called, so it counts as
        // finding nothing.
        const std::shared_ptr<Asset> asset = source.FindAsset ? source.FindAsset(viewName) : nullptr;
        if (!asset)
            throw ContentError(fmt::format("there is no asset \"{0}\"", viewName));
        return asset;
    });
}

} // namespace Engine
