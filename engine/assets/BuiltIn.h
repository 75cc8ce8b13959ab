#pragma once

#include "engine/core/Asset.h"
#include "engine/core/Callback.h"

namespace Engine {

/// The resources that ship with the program outside the bundles, by their path without ending: "Tips/Loading". They
/// need no open bundle, no update changes them, and once loaded they stay. Main thread only.
class BuiltIn {
public:
    /// The one file in the data folder that holds them and the scenes.
    static constexpr std::string_view FileName = "builtin";

    static void Describe(TypeBuilder<BuiltIn>& type);

    /// Null when there is none of that type.
    static std::shared_ptr<Asset> Load(std::string_view path, const Type& type);
    template <std::derived_from<Asset> T>
    static std::shared_ptr<T> Load(std::string_view path) {
        return std::static_pointer_cast<T>(Load(path, TypeOf<T>()));
    }
    static std::shared_ptr<Asset> LoadByViewName(std::string_view viewName);

    /// Calls back in the next frame's loading phase, with null when there is none.
    static void LoadAsync(std::string path, const Type& type, Callback<void(std::shared_ptr<Asset>)> callback);
    template <std::derived_from<Asset> T>
    static void LoadAsync(std::string path, Callback<void(std::shared_ptr<T>)> callback) {
        LoadAsync(std::move(path), TypeOf<T>(),
                  [callback](std::shared_ptr<Asset> asset) { callback(std::static_pointer_cast<T>(asset)); });
    }
};

} // namespace Engine
