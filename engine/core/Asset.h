#pragma once

#include "engine/core/Type.h"

namespace Engine {

/// Content that is damaged or names something unknown.
struct ContentError : std::runtime_error {
    using runtime_error::runtime_error;
};

/// The stored form of one asset.
struct AssetSource {
    /// The asset's name inside its bundle.
    std::string_view Name;
    /// Valid only during the decoding.
    std::string_view Bytes;
    /// Finds another asset by its view name ("png_Coin"); null when there is none. May be empty.
    std::function<std::shared_ptr<Asset>(std::string_view viewName)> FindAsset;
};

/// Something loaded from a bundle. Assets are shared: whoever uses one holds a `shared_ptr`, so it outlives its bundle.
///
/// `TypeOf<T>().Decode(source)` makes one. A class with a format of its own declares
/// `static std::shared_ptr<T> Decode(const AssetSource&)` and throws on bad input; any other is stored as a JSON object
/// of its described fields (a member "class" is passed over).
class Asset : public Object {
public:
    static void Describe(TypeBuilder<Asset>& type);

    const std::string& Name() const { return m_Name; }
    void SetName(std::string name) { m_Name = std::move(name); }

private:
    std::string m_Name;
};

/// Raw bytes: a table, a script, a map.
class TextAsset : public Asset {
public:
    static void Describe(TypeBuilder<TextAsset>& type);
    static std::shared_ptr<TextAsset> Decode(const AssetSource& source);

    explicit TextAsset(std::string bytes) : m_Bytes(std::move(bytes)) {}
    const std::string& Bytes() const { return m_Bytes; }

private:
    std::string m_Bytes;
};

/// A copy of `value` in which every map of the one entry {`key`: text} is replaced by `resolve(text)`.
Value ResolveLinks(const Value& value, std::string_view key, const std::function<Value(const std::string&)>& resolve);

/// Replaces every {"asset": view name} by that asset. Throws `ContentError` for one that isn't found.
Value ResolveAssets(const Value& value, const AssetSource& source);

} // namespace Engine
