/*
 * Packs two versions from one growing set of sources. The built-in version is made before the
 * update is added, so it holds none of it; the served version is made after. Writing starts once
 * both exist and their version numbers have been compared, and main turns an exception into a
 * message on stderr and exit code 1.
 */
#include "packer/PackedContent.h"

#include <fmt/core.h>

#include <vector>

namespace fs = std::filesystem;
using namespace Packer;

namespace {

constexpr std::string_view Usage = R"(Usage: tarn-pack CONTENT SCHEMAS DATA

Packs the folder CONTENT, with the message schemas below SCHEMAS, into the game's data folder DATA.
CONTENT/update, laid over it, gives the newer version that the stand-in server offers from DATA/served.
)";

/// Nothing is written unless both versions are sound.
void Pack(const fs::path& content, const fs::path& schemas, const fs::path& data) {
    Sources sources;
    sources.AddContent(content);
    sources.AddSchemas(schemas);
    const PackedContent builtIn(sources);

    const fs::path update = content / Sources::UpdateFolder;
    if (fs::exists(update))
        sources.AddContent(update);
    const PackedContent served(sources);
    // An equal number isn't enough: with 3 built in, the update needs at least 4. Without an
    // update folder both come from the same sources, so nothing is compared.
    if (fs::exists(update) && served.Version() <= builtIn.Version())
        throw std::runtime_error(fmt::format("{0}/resource-version: no game takes this update unless it is above {1}",
                                             update.string(), builtIn.Version()));

    builtIn.WriteBuiltIn(data);
    served.WriteServed(data / "served");
    // The entries are listed first, because it is unspecified whether a running directory_iterator
    // notices removals.
    for (const fs::path& version : std::vector<fs::path>(fs::directory_iterator(data / "served"), {}))
        if (version.filename() != std::to_string(served.Version()))
            fs::remove_all(version);
}

} // namespace

int main(int argc, char** argv) {
    if (argc != 4) {
        fmt::print(stderr, Usage);
        return 2;
    }
    try {
        Pack(argv[1], argv[2], argv[3]);
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{0}\n", error.what());
        return 1;
    }
}
