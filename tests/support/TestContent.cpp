/*
 * Collects source files and packs them into a temporary folder, which the constructor makes the
 * engine's data folder. Files must be added before Pack, Serve or Launch, as each of these packs
 * what has been collected at that moment. Launch goes on to step the resource manager by hand
 * until it is loaded.
 */
#include "tests/support/TestContent.h"

#include "engine/core/Loop.h"
#include "engine/core/System.h"
#include "engine/core/Time.h"
#include "framework/commands/CommandChannel.h"
#include "framework/util/GameConst.h"
#include "framework/util/ViewConst.h"
#include "packer/PackedContent.h"

using namespace LumoFramework;

TestContent::TestContent() {
    Engine::System::SetDataFolder(m_Data.Path());
}

TestContent& TestContent::Add(const std::filesystem::path& place, std::string bytes) {
    m_Sources.Add(place, std::move(bytes));
    return *this;
}

std::filesystem::path TestContent::SourceFolder() {
    return TARN_SOURCE_FOLDER;
}

TestContent& TestContent::AddSample() {
    m_Sources.AddContent(SourceFolder() / "content");
    m_Sources.AddSchemas(SourceFolder() / "protocol");
    return *this;
}

std::filesystem::path TestContent::PlaceOf(const std::filesystem::path& fileName,
                                           std::filesystem::path otherwise) const {
    for (const auto& [place, file] : m_Sources.Files())
        if (*place.begin() == "bundles" && place.filename() == fileName)
            return place;
    return otherwise;
}

std::set<std::string> TestContent::BundleNames() const {
    std::set<std::string> names;
    // The file bundles/ui/UITest.prefab gives "ui.motor3d", and the set folds the files of one
    // folder into one name.
    for (const auto& [place, file] : m_Sources.Files())
        if (*place.begin() == "bundles")
            names.insert(std::next(place.begin())->string() + ".motor3d");
    return names;
}

void TestContent::Pack() {
    Packer::PackedContent(m_Sources).WriteBuiltIn(m_Data.Path());
}

void TestContent::Serve(int version) {
    // A copy, so that the version entry stays out of the built-in content.
    Packer::Sources sources = m_Sources;
    sources.Add("resource-version", std::to_string(version));
    Packer::PackedContent(sources).WriteServed(ServedFolder());
}

ResourcesManager& TestContent::Launch() {
    Pack();
    ResourcesManager& resources =
        *InjectorFactory::ToSingleton<ResourcesManager>(CommandChannel::GetInstance().SignalMapper());
    bool launched = false;
    // The Lua bundle is asked for in the callback of Initialize, and holds both maps read below.
    resources.Initialize(
        [&] { resources.LoadAssetBundleAsync(GameConst::LuaBundleName, false, [&] { launched = true; }); });
    while (!launched)
        resources.Execute(0);
    resources.InitializeBundleMap(ViewConst::bytes_BundleMap, GameConst::LuaBundleName);
    resources.InitializeAtlasMap(ViewConst::bytes_AtlasMap, GameConst::LuaBundleName);

    // The loop keeps this handler, so a second Launch would step the manager twice a frame.
    Engine::Loop::Add(Engine::Phase::Loading, [&resources] { resources.Execute(Engine::Time::DeltaTime()); });
    return resources;
}
