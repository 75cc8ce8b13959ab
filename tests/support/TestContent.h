#pragma once

#include "framework/resources/ResourcesManager.h"
#include "packer/Sources.h"
#include "tests/support/TempFolder.h"

#include <set>

/// A few source files, packed by the real packer into a temporary folder that is the data folder from now on.
///
///     TestContent content;
///     content.Add("bundles/ui/UITest.prefab", R"({"children": [{"name": "Title"}]})");
///     auto& resources = content.Launch();
class TestContent {
public:
    TestContent();

    /// The root of the checkout that the tests were built from.
    static std::filesystem::path SourceFolder();

    /// `place` as in content/README.md.
    TestContent& Add(const std::filesystem::path& place, std::string bytes);
    /// Everything of the sample game, with the message schemas.
    TestContent& AddSample();

    /// Where the bundles have a file of that name; `otherwise` when they have none.
    std::filesystem::path PlaceOf(const std::filesystem::path& fileName, std::filesystem::path otherwise) const;
    /// The bytes of the file at that place; throws when there is none.
    const std::string& Text(const std::filesystem::path& place) const { return m_Sources.Files().at(place).Bytes; }
    /// Of the folders below "bundles".
    std::set<std::string> BundleNames() const;

    /// Packs the files as the built-in content.
    void Pack();
    /// Packs them as a version for the stand-in server, whose `ResourceFolder` is `ServedFolder()`.
    void Serve(int version);
    std::filesystem::path ServedFolder() const { return m_Data / "served"; }

    /// Packs, and answers the resource module's singleton with manifest and maps loaded; no frame passes meanwhile.
    /// From then on it is stepped in the loading phase of every frame. Once per test.
    LumoFramework::ResourcesManager& Launch();

private:
    TempFolder m_Data;
    Packer::Sources m_Sources;
};
