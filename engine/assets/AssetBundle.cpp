/*
 * Keeps bundles open in one shared list and decodes their assets on demand. Opening, at once or
 * through a request, ends in `Adopt`, which alone adds to that list. The loading methods pick a
 * slot and pass it to `Take`, which logs a failure and answers null; `Decode` beneath it throws
 * instead, so that a failure reaches the decoder that asked for the asset. References met while
 * decoding go through `Resolve` and back into `Decode`, possibly that of another bundle.
 */
#include "engine/assets/AssetBundle.h"

#include "engine/assets/BuiltIn.h"
#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/core/Log.h"
#include "engine/core/System.h"

#include <fmt/core.h>

#include <algorithm>

namespace Engine {

namespace fs = std::filesystem;

namespace {

/// What a slow disk delivers in one frame.
constexpr std::uintmax_t BytesPerPoll = 2 << 20;

struct Bundles {
    /// In order of opening.
    std::vector<std::shared_ptr<AssetBundle>> Open;
    std::shared_ptr<AssetBundle> BuiltIn;
    std::function<unsigned()> Lag;
};

bool IsOfType(const BundleEntry& entry, const Type& type) {
    // These two match even an entry of unknown class, so loading it logs why it fails instead of
    // finding nothing.
    if (type == TypeOf<Asset>() || type == TypeOf<Object>())
        return true;
    const Type* own = Type::FindByName(entry.Class);
    return own && own->DerivesFrom(type);
}

} // namespace

void AssetBundle::Describe(TypeBuilder<AssetBundle>& type) {
    type.Property("Name", &AssetBundle::Name)
        .Method("Load", [](AssetBundle& bundle, std::string_view name,
                           const Type* wanted) { return wanted ? bundle.Load(name, *wanted) : bundle.Load(name); })
        .Method("LoadAll", &AssetBundle::LoadAll);
}

AssetBundle::AssetBundle(fs::path file, std::vector<BundleEntry> entries) : m_File(std::move(file)) {
    // `m_ByName` points at the slots and its keys view their strings, so the slots must never
    // move; without the reservation, growth would move them.
    m_Slots.reserve(entries.size());
    for (BundleEntry& entry : entries) {
        Slot& slot = m_Slots.emplace_back(Slot{std::move(entry)});
        m_ByName[AssetNameOf(slot.Stored.ViewName)].push_back(&slot);
    }
}

std::shared_ptr<AssetBundle> AssetBundle::Open(const fs::path& file) {
    return Adopt(file, [&] { return Read(file); });
}

AssetBundle::Contents AssetBundle::Read(const fs::path& file) {
    try {
        return {.Entries = ReadBundleFile(file)};
    } catch (const ContentError& error) {
        // Passed on as text, because this may run on the request's thread; `Adopt` logs it.
        return {.Error = error.what()};
    }
}

std::shared_ptr<AssetBundle> AssetBundle::Adopt(const fs::path& file, const std::function<Contents()>& read) {
    const fs::path normal = file.lexically_normal();
    auto& open = Immortal<Bundles>().Open;
    for (const auto& bundle : open)
        if (bundle->m_File == normal)
            return bundle;
    Contents contents = read();
    if (!contents.Error.empty()) {
        Log::Error(contents.Error);
        return nullptr;
    }
    return open.emplace_back(std::shared_ptr<AssetBundle>(new AssetBundle(normal, std::move(contents.Entries))));
}

AssetBundle& AssetBundle::BuiltInBundle() {
    const fs::path file = System::DataFolder() / BuiltIn::FileName;
    std::shared_ptr<AssetBundle>& bundle = Immortal<Bundles>().BuiltIn;
    // An empty bundle is tried again on every call, so a file that was missing or damaged is
    // picked up once it can be read.
    if (!bundle || bundle->m_File != file || bundle->m_Slots.empty()) {
        std::vector<BundleEntry> entries;
        if (std::error_code error; fs::exists(file, error))
            Log::Guard([&] { entries = ReadBundleFile(file); });
        bundle.reset(new AssetBundle(file, std::move(entries)));
    }
    return *bundle;
}

std::vector<std::string> AssetBundle::ViewNames() const {
    std::vector<std::string> names;
    for (const Slot& slot : m_Slots)
        names.push_back(slot.Stored.ViewName);
    return names;
}

std::shared_ptr<Asset> AssetBundle::Load(std::string_view name) {
    return Load(name, TypeOf<Asset>());
}

std::shared_ptr<Asset> AssetBundle::Load(std::string_view name, const Type& type) {
    // An asset that is decoded already is asked for its own type; otherwise the stored class
    // decides. The first match is final, even if decoding it fails.
    for (Slot* slot : Named(name))
        if (slot->Decoded ? slot->Decoded->GetType().Is(type, *slot->Decoded) : IsOfType(slot->Stored, type))
            return Take(*slot);
    return nullptr;
}

std::vector<std::shared_ptr<Asset>> AssetBundle::LoadAll(const Type& type) {
    std::vector<std::shared_ptr<Asset>> assets;
    for (Slot& slot : m_Slots)
        if (std::shared_ptr<Asset> asset = IsOfType(slot.Stored, type) ? Take(slot) : nullptr)
            assets.push_back(std::move(asset));
    return assets;
}

std::shared_ptr<Asset> AssetBundle::LoadByViewName(std::string_view viewName) {
    Slot* slot = FindSlot(viewName);
    return slot ? Take(*slot) : nullptr;
}

void AssetBundle::UnloadAsset(const Asset& asset) {
    // Compares addresses, so that an asset of the same name from elsewhere drops nothing.
    for (Slot* slot : Named(asset.Name()))
        if (slot->Decoded.get() == &asset)
            return slot->Decoded.reset();
}

bool AssetBundle::IsOpen() const {
    return std::ranges::any_of(Immortal<Bundles>().Open, [this](const auto& open) { return open.get() == this; });
}

void AssetBundle::Unload() {
    // The list may hold the last reference, so this one keeps the bundle alive until the end of
    // the function.
    const std::shared_ptr<Object> keep = shared_from_this();
    // Before the slots, since the keys view their strings.
    m_ByName.clear();
    m_Slots.clear();
    std::erase(Immortal<Bundles>().Open, keep);
}

std::span<AssetBundle::Slot* const> AssetBundle::Named(std::string_view name) const {
    const auto found = m_ByName.find(name);
    return found == m_ByName.end() ? std::span<Slot* const>() : found->second;
}

AssetBundle::Slot* AssetBundle::FindSlot(std::string_view viewName) const {
    for (Slot* slot : Named(AssetNameOf(viewName)))
        if (slot->Stored.ViewName == viewName)
            return slot;
    return nullptr;
}

std::shared_ptr<Asset> AssetBundle::Take(Slot& slot) {
    try {
        return Decode(slot);
    } catch (const ContentError& error) {
        Log::Error(fmt::format("{0}: {1}", m_File.string(), error.what()));
        return nullptr;
    }
}

std::shared_ptr<Asset> AssetBundle::Decode(Slot& slot) {
    if (slot.Decoded)
        return slot.Decoded;
    const BundleEntry& stored = slot.Stored;
    const Type* type = Type::FindByName(stored.Class);
    if (!type)
        throw ContentError(fmt::format("\"{0}\" is of the unknown class {1}", stored.ViewName, stored.Class));
    // A set flag means that this asset is still being decoded further up the stack: A refers to B,
    // and B to A. This throw leaves the flag to that outer call, which clears it.
    if (std::exchange(slot.Decoding, true))
        throw ContentError(fmt::format("\"{0}\" refers to itself", stored.ViewName));
    try {
        slot.Decoded = type->Decode(
            {AssetNameOf(stored.ViewName), stored.Bytes, [this](std::string_view other) { return Resolve(other); }});
    } catch (...) {
        // Cleared, or the next try would be taken for a circle of references.
        slot.Decoding = false;
        throw;
    }
    slot.Decoding = false;
    return slot.Decoded;
}

std::shared_ptr<Asset> AssetBundle::Resolve(std::string_view viewName) {
    if (Slot* slot = FindSlot(viewName))
        return Decode(*slot);
    for (const auto& bundle : Immortal<Bundles>().Open)
        if (Slot* slot = bundle->FindSlot(viewName))
            return bundle->Decode(*slot);
    AssetBundle& builtIn = BuiltInBundle();
    Slot* slot = builtIn.FindSlot(viewName);
    return slot ? builtIn.Decode(*slot) : nullptr;
}

AssetBundleRequest::AssetBundleRequest(const fs::path& file)
    : m_File(file), m_Contents(std::async(std::launch::async, &AssetBundle::Read, file)) {
    std::error_code error;
    // Added to the initial 1: a file of 5 MiB gives 5 / 2 = 2 more, so without lag three polls
    // answer false and the fourth adopts it. A size that can't be read adds nothing.
    if (const std::uintmax_t size = fs::file_size(file, error); !error)
        m_PollsLeft += size / BytesPerPoll;
    if (const auto& lag = Immortal<Bundles>().Lag)
        m_PollsLeft += lag();
}

void AssetBundleRequest::SetLag(std::function<unsigned()> lag) {
    Immortal<Bundles>().Lag = std::move(lag);
}

bool AssetBundleRequest::Poll() {
    if (m_PollsLeft > 0) {
        --m_PollsLeft;
        return false;
    }
    // Moving the future out leaves `m_Contents` invalid, so later calls only answer true. If the
    // file was opened meanwhile, `Adopt` doesn't call `get`, and the local future's destructor
    // waits for the thread.
    if (std::future contents = std::move(m_Contents); contents.valid())
        m_Bundle = AssetBundle::Adopt(m_File, [&] { return contents.get(); });
    return true;
}

} // namespace Engine
