#include "engine/assets/BundleFile.h"

#include "engine/core/Asset.h"

#include <fmt/core.h>
#include <zip.h>

#ifdef __SANITIZE_THREAD__
// libzip converts each entry's date, and the C library guards its time zone by a lock that the checker can't see.
extern "C" const char* __tsan_default_suppressions() {
    return "race:tzset_internal";
}
#endif

namespace Engine {

namespace {

/// The first member, and empty. It tells a bundle from other archives, and lets one without assets exist.
constexpr const char* Mark = "tarn bundle 1";
/// Smaller members gain little, and to deflate one takes a quarter of a megabyte of scratch memory, cleared first.
constexpr std::size_t MinDeflatedSize = 1 << 10;
/// Larger members are pictures, sounds and fonts, which gain little and would be slow to open.
constexpr std::size_t MaxDeflatedSize = 1 << 20;
/// Deflate can't shrink anything further than this, so a larger claim is damage.
constexpr std::uint64_t MaxDeflateRatio = 1040;
constexpr zip_uint16_t FirstDayOf1980 = 1 << 5 | 1;

template <class T, auto Free>
using Owned = std::unique_ptr<T, decltype([](T* pointer) { Free(pointer); })>;
using Archive = Owned<zip_t, zip_discard>;

void Require(bool condition, zip_t* archive) {
    if (!condition)
        throw ContentError(zip_strerror(archive));
}

Archive OpenArchive(const std::filesystem::path& file) {
    int code = 0;
    Archive archive(zip_open(file.c_str(), ZIP_RDONLY | ZIP_CHECKCONS, &code));
    if (archive)
        return archive;
    zip_error_t error;
    zip_error_init_with_code(&error, code);
    const std::string text = zip_error_strerror(&error);
    zip_error_fini(&error);
    throw ContentError(text);
}

BundleEntry ReadEntry(zip_t* archive, zip_uint64_t index, std::uint64_t fileSize) {
    zip_stat_t stat;
    Require(zip_stat_index(archive, index, ZIP_FL_ENC_RAW, &stat) == 0, archive);
    const std::string_view name = stat.name;
    const std::size_t slash = name.find('/');
    if (slash == name.npos || stat.comp_size > fileSize || stat.size / MaxDeflateRatio > stat.comp_size)
        throw ContentError(fmt::format("\"{0}\" is no asset", name));

    BundleEntry entry{std::string(name.substr(slash + 1)), std::string(name.substr(0, slash)),
                      std::string(stat.size, 0)};
    const Owned<zip_file_t, zip_fclose> member(zip_fopen_index(archive, index, 0));
    Require(member != nullptr, archive);
    // The checksum is compared only when a read meets the end.
    char beyond = 0;
    if (zip_fread(member.get(), entry.Bytes.data(), stat.size) != static_cast<zip_int64_t>(stat.size) ||
        zip_fread(member.get(), &beyond, 1) != 0)
        throw ContentError(fmt::format("\"{0}\" is damaged", name));
    return entry;
}

void AddMember(zip_t* archive, const std::string& name, std::string_view bytes) {
    zip_source_t* source = zip_source_buffer(archive, bytes.data(), bytes.size(), 0);
    const zip_int64_t added = source ? zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8) : -1;
    if (added < 0)
        zip_source_free(source);
    const auto index = static_cast<zip_uint64_t>(added);
    const bool isDeflated = bytes.size() >= MinDeflatedSize && bytes.size() <= MaxDeflatedSize;
    Require(added >= 0 &&
                zip_set_file_compression(archive, index, isDeflated ? ZIP_CM_DEFLATE : ZIP_CM_STORE, 0) == 0 &&
                zip_file_set_dostime(archive, index, 0, FirstDayOf1980, 0) == 0,
            archive);
}

} // namespace

std::string_view AssetNameOf(std::string_view viewName) {
    return viewName.substr(viewName.find('_') + 1);
}

std::vector<BundleEntry> ReadBundleFile(const std::filesystem::path& file) {
    try {
        const Archive archive = OpenArchive(file);
        const char* first = zip_get_name(archive.get(), 0, ZIP_FL_ENC_RAW);
        if (!first || first != std::string_view(Mark))
            throw ContentError("Not a bundle");
        const std::uint64_t fileSize = std::filesystem::file_size(file);
        const auto count = static_cast<zip_uint64_t>(zip_get_num_entries(archive.get(), 0));
        std::vector<BundleEntry> entries;
        for (zip_uint64_t index = 1; index < count; ++index)
            entries.push_back(ReadEntry(archive.get(), index, fileSize));
        return entries;
    } catch (const std::exception& error) {
        throw ContentError(fmt::format("Can't open the bundle {0}: {1}", file.string(), error.what()));
    }
}

std::string EncodeBundleFile(std::span<const BundleEntry* const> entries) {
    const Owned<zip_source_t, zip_source_free> buffer(zip_source_buffer_create(nullptr, 0, 0, nullptr));
    Archive archive(buffer ? zip_open_from_source(buffer.get(), ZIP_TRUNCATE, nullptr) : nullptr);
    if (!archive)
        throw std::bad_alloc();
    zip_source_keep(buffer.get()); // The archive has taken the first reference.

    AddMember(archive.get(), Mark, {});
    for (const BundleEntry* entry : entries)
        AddMember(archive.get(), entry->Class + '/' + entry->ViewName, entry->Bytes);
    Require(zip_close(archive.get()) == 0, archive.get());
    static_cast<void>(archive.release());

    zip_stat_t stat;
    if (zip_source_stat(buffer.get(), &stat) != 0 || zip_source_open(buffer.get()) != 0)
        throw ContentError(zip_error_strerror(zip_source_error(buffer.get())));
    std::string bytes(stat.size, 0);
    zip_source_read(buffer.get(), bytes.data(), bytes.size());
    zip_source_close(buffer.get());
    return bytes;
}

} // namespace Engine
