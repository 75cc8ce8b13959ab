#pragma once

#include "engine/assets/BundleFile.h"
#include "engine/core/Asset.h"

#include <future>
#include <unordered_map>

namespace Engine {

/// One open file of named, typed assets. An asset is decoded when it is first asked for, and is the same object from
/// then on. Its references to other assets are looked up in its own bundle, then in the other open ones, then among the
/// built-in resources: open a bundle's dependencies (AssetBundleManifest.h) before taking from it. Main thread only.
///
/// An asset that can't be decoded is logged as an error, and counts as missing.
class AssetBundle final : public Object {
public:
    static void Describe(TypeBuilder<AssetBundle>& type);

    /// The bundle stays open until `Unload`; a file that is open already gives the same bundle. A missing or damaged
    /// file gives an error line and null.
    static std::shared_ptr<AssetBundle> Open(const std::filesystem::path& file);

    /// The name of its file.
    std::string Name() const { return m_File.filename(); }
    /// In the bundle's order.
    std::vector<std::string> ViewNames() const;
    /// Whether it stores an asset of that name, even one that can't be decoded.
    bool Contains(std::string_view name) const { return m_ByName.contains(name); }

    /// The first asset of that name: of a picture its texture, not its sprite. Null when there is none.
    std::shared_ptr<Asset> Load(std::string_view name);
    /// The first of that name whose class is `type` or derives from it.
    std::shared_ptr<Asset> Load(std::string_view name, const Type& type);
    template <std::derived_from<Asset> T>
    std::shared_ptr<T> Load(std::string_view name) {
        return std::static_pointer_cast<T>(Load(name, TypeOf<T>()));
    }
    /// In the bundle's order.
    std::vector<std::shared_ptr<Asset>> LoadAll(const Type& type);
    std::shared_ptr<Asset> LoadByViewName(std::string_view viewName);

    /// Lets go of one decoded asset; asking for it again decodes a new one.
    void UnloadAsset(const Asset& asset);
    /// Closes the bundle, which is empty from then on. What was taken from it lives as long as somebody holds it.
    void Unload();
    /// Until `Unload`.
    bool IsOpen() const;

    std::string ToString() const override { return Name(); }

private:
    friend class AssetBundleRequest;
    friend class BuiltIn;

    struct Slot {
        BundleEntry Stored;
        std::shared_ptr<Asset> Decoded;
        bool Decoding = false;
    };

    /// The entries of a file, or why there are none.
    struct Contents {
        std::vector<BundleEntry> Entries;
        std::string Error;
    };

    AssetBundle(std::filesystem::path file, std::vector<BundleEntry> entries);

    /// For any thread.
    static Contents Read(const std::filesystem::path& file);
    /// The open bundle of that file, or a new one of what `read` answers.
    static std::shared_ptr<AssetBundle> Adopt(const std::filesystem::path& file, const std::function<Contents()>& read);
    /// Not among the open ones; empty when the program has no such file.
    static AssetBundle& BuiltInBundle();

    std::span<Slot* const> Named(std::string_view name) const;
    Slot* FindSlot(std::string_view viewName) const;
    std::shared_ptr<Asset> Take(Slot& slot);
    std::shared_ptr<Asset> Decode(Slot& slot);
    std::shared_ptr<Asset> Resolve(std::string_view viewName);

    std::filesystem::path m_File;
    std::vector<Slot> m_Slots;
    /// The keys look into the slots' view names.
    std::unordered_map<std::string_view, std::vector<Slot*>> m_ByName;
};

/// Opens a bundle while the frames go on: another thread reads and checks the file. Destroying the request waits for
/// that thread.
class AssetBundleRequest {
public:
    explicit AssetBundleRequest(const std::filesystem::path& file);

    /// For tests of a slow disk: each request from now on takes as many more polls as `lag` answers.
    static void SetLag(std::function<unsigned()> lag);

    /// To be called once a frame; true when it has ended, which is never at the first call. The number of calls depends
    /// only on the file's size, so that runs can be repeated; the last one waits for a disk that lags behind.
    bool Poll();
    /// Once it has ended: what `AssetBundle::Open` would have answered.
    const std::shared_ptr<AssetBundle>& Bundle() const { return m_Bundle; }

private:
    std::filesystem::path m_File;
    std::future<AssetBundle::Contents> m_Contents;
    std::uintmax_t m_PollsLeft = 1;
    std::shared_ptr<AssetBundle> m_Bundle;
};

} // namespace Engine
