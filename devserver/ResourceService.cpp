/*
 * Answers version checks by comparing the client's version with the highest numbered folder, and
 * reads the requested files out of those folders. Nothing is cached: the disk is looked at anew
 * for each request, so a version folder added while the server runs is found by the next check.
 */
#include "devserver/ResourceService.h"

#include "engine/core/Numbers.h"

#include <nlohmann/json.hpp>

#include <fstream>
#include <sstream>

namespace {

constexpr int VersionCheck = 101;
constexpr int InstallReport = 102;

std::string Reply(int code, const std::string& data = {}) {
    return nlohmann::json{{"code", code}, {"data", data}}.dump();
}

} // namespace

std::string ResourceService::AnswerVersionCheck(std::string_view json) const {
    try {
        const auto request = nlohmann::json::parse(json);
        // A missing key or a value of the wrong type throws here and below, and the catch answers
        // it with code 2, just like text that isn't JSON.
        const int messageId = request.at("messageId");
        const auto installed = Engine::ParseNumber<int>(request.at("path").get<std::string>());
        if ((messageId != VersionCheck && messageId != InstallReport) || !installed ||
            request.at("platformType") != 1 || !request.at("version").is_string() || !request.at("devId").is_string())
            return Reply(2);
        const int newest = NewestVersion();
        // With 12 installed and 15 the newest, the answer is code 0 with "15"; with 15 installed
        // it is code 1. An install report gets 1 whatever the versions are.
        return messageId == VersionCheck && newest >= 0 && newest > *installed ? Reply(0, std::to_string(newest))
                                                                               : Reply(1);
    } catch (const nlohmann::json::exception&) {
        return Reply(2);
    }
}

std::optional<std::string> ResourceService::ReadFile(const std::string& urlPath) const {
    const std::filesystem::path path(urlPath);
    const std::vector<std::filesystem::path> steps(path.begin(), path.end());
    if (m_Folder.empty() || steps.size() < 5)
        return std::nullopt;
    // Steps are counted from the end, so whatever comes before `Android` is ignored. `last[-4]` is
    // why five steps are the least.
    const auto last = steps.end() - 1;
    // Only a number and one more step become part of the file's path, so it can't lead out of the folder.
    if (last[-4] != "Android" || !last[-2].string().starts_with('v') ||
        !Engine::ParseNumber<unsigned>(last[-1].string()))
        return std::nullopt;

    const std::filesystem::path file = m_Folder / last[-1] / last[0];
    std::error_code error;
    std::ifstream in(file, std::ios::binary);
    // On Linux a directory can be opened like a file, so the kind is checked too.
    if (!in || !std::filesystem::is_regular_file(file, error))
        return std::nullopt;
    std::ostringstream content;
    content << in.rdbuf();
    return std::move(content).str();
}

int ResourceService::NewestVersion() const {
    int newest = -1;
    std::error_code error;
    // A folder that can't be opened gives an empty loop and so -1. A name that isn't a number
    // counts as -1 and changes nothing.
    for (const auto& entry : std::filesystem::directory_iterator(m_Folder, error))
        if (std::filesystem::exists(entry.path() / "AssetbundleInfo", error))
            newest = std::max(newest, Engine::ParseNumber<int>(entry.path().filename().string()).value_or(-1));
    return newest;
}
