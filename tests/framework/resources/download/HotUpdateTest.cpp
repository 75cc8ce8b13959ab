/*
 * Plays whole game starts against a local server and checks how an update of the asset bundles
 * ends, what is left on disk and which texts load afterwards. The fixture launches version 1,
 * serves version 2 and turns the closing signals into labelled texts in Ends. Update() is the path
 * through nearly all of it: it unloads, initializes, checks for an update, waits for the manifest
 * reload and returns the joined ends. Downloads land in the Cache folder below the persistent
 * folder and move up when they are installed, so tests prepare or damage files in either place
 * between two starts. The last test leaves the fixture and kills a child process in the middle of
 * installing.
 */
#include "devserver/DevServer.h"
#include "engine/assets/AssetBundleManifest.h"
#include "engine/core/Files.h"
#include "engine/core/System.h"
#include "framework/commands/CommandChannel.h"
#include "framework/network/NetworkConst.h"
#include "framework/resources/ResourceSignals.h"
#include "framework/resources/ResourcesConfig.h"
#include "framework/resources/download/DownloadBundleListener.h"
#include "framework/resources/download/DownloadManager.h"
#include "framework/resources/download/InstalledBundles.h"
#include "framework/resources/download/MD5Tool.h"
#include "framework/resources/download/UpdateSignals.h"
#include "framework/util/AppConst.h"
#include "tests/framework/network/RunUntil.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestContent.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <csignal>
#include <fstream>
#include <random>
#include <set>
#include <sys/wait.h>

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;
using testing::IsEmpty;
namespace fs = std::filesystem;

namespace {

constexpr char NothingToUpdate[] = "check: 【ResUpdate】：The resource server has no resources to update.";

/// Version 1 is built in. Version 2 changes the bundles "a" and "b", adds "c" and leaves "same".
struct HotUpdateTest : testing::Test {
    HotUpdateTest() {
        Content.Add("bundles/a/A.txt", "a1").Add("bundles/b/B.txt", "b1").Add("bundles/same/Same.txt", "same");
        // Launch has to come between the two sets of contents: what is added before it is built in
        // as version 1, and what is added after it is only served.
        Resources = &Content.Launch();
        Content.Add("bundles/a/A.txt", "a2").Add("bundles/b/B.txt", "b2").Add("bundles/c/C.txt", "c2").Serve(2);

        Server.Start();
        NetworkConst::ReleaseServers = {Server.ResourceUrl(), Server.Url()};
        AppConst::Version = "1.0";
        // The quote in the device id shows that the id is escaped in the JSON of the version
        // checks.
        AppConst::DeviceID = "de\"vice";
        Loop::Add(Phase::Frame,
                  [downloads = InjectorFactory::ToSingleton<DownloadManager>()] { downloads->Execute(0); });

        InjectorFactory::Get<ResourceManifestSignal>().AddListener([this] { ++Reloads; });
        Note<ResIsLatestVersionSignal>("latest");
        Note<ResBundleDownloadSuccessSignal>("installed");
        Note<ResCheckUpdateErrorSignal>("check: ");
        Note<ResMainfestDownloadErrorSignal>("manifest: ");
        Note<ResBundleDonwloadErrorSignal>("download: ");
    }

    template <class S>
    void Note(std::string label) {
        // The fold appends whatever texts the signal carries to the label; a signal without
        // arguments leaves the bare label, such as "latest".
        InjectorFactory::Get<S>().AddListener(
            [this, label](const auto&... text) { Ends.push_back((label + ... + text)); });
    }

    /// What the game does at a start, and how that ended. There must be exactly one end and one reload.
    std::string Update() {
        Ends.clear();
        Reloads = 0;
        Resources->UnloadAllAssetBundle();
        Resources->Initialize([this] { Resources->CheckUpdate(NetworkConst::ResourceURL() + "1.0/"); });
        EXPECT_TRUE(RunUntil([this] { return Reloads > 0; }));
        int frames = 0;
        // Forty more frames give a second end or reload the time to show up. Two ends would come
        // back joined by " and " and fail the caller's comparison.
        EXPECT_TRUE(RunUntil([&] { return ++frames > 40; }));
        EXPECT_EQ(Reloads, 1);
        return fmt::format("{0}", fmt::join(Ends, " and "));
    }

    std::string Texts() const {
        return Resources->LoadAssetSync<TextAsset>("bytes_A")->Bytes() +
               Resources->LoadAssetSync<TextAsset>("bytes_B")->Bytes();
    }
    static std::size_t RetainedCommands() { return CommandChannel::GetInstance().SignalMapper().ParallelCount(); }
    static fs::path Own(std::string_view name) { return ResourcesConfig::GetPersistentDataPath(name); }
    fs::path Served(std::string_view name) const { return Content.ServedFolder() / "2" / name; }
    static std::set<std::string> NamesIn(std::string_view folder = {}) {
        std::set<std::string> names;
        for (const fs::path& file : FilesIn(Own(folder)))
            names.insert(file.filename());
        return names;
    }
    /// The `path` of the last version check.
    std::string ReportedVersion() const {
        std::string version;
        // The body ends in the version, a quote and a brace, so for "path":"1"} the third
        // character from the end is 1. This reads versions of one digit only. Messages with id 102
        // are skipped, as they report a finished update.
        for (const DevServer::Request& request : Server.Requests("versionCheck"))
            if (request.Bytes.starts_with(R"({"messageId":101)"))
                version = request.Bytes.substr(request.Bytes.size() - 3, 1);
        return version;
    }
    std::string CheckAt(std::size_t index) {
        // The report with id 102 may reach the server after Update() has returned, so its arrival
        // has to be awaited before it is read.
        EXPECT_TRUE(RunUntil([&] { return Server.Requests("versionCheck").size() > index; }));
        return Server.Requests("versionCheck").at(index).Bytes;
    }
    void Answer(const std::string& target, std::string bytes) {
        Server.Misbehave(target, {.What = Fault::Replace, .Bytes = std::move(bytes)});
    }

    LogCapture Log;
    TestContent Content;
    // Content must be declared before Server, which reads its served folder during construction.
    DevServer Server{{.ResourceFolder = Content.ServedFolder(), .KeepRequests = true}};
    ResourcesManager* Resources = nullptr;
    std::vector<std::string> Ends;
    int Reloads = 0;
};

TEST_F(HotUpdateTest, DownloadsWhatChangedInstallsItAndReports) {
    std::pair<float, float> progress;
    InjectorFactory::Get<ResBundleDonwloadProgressSignal>().AddListener(
        [&](float done, float all) { progress = {done, all}; });
    EXPECT_EQ(Texts(), "a1b1");

    EXPECT_EQ(Update(), "installed");
    EXPECT_EQ(Texts(), "a2b2");
    EXPECT_NE(Resources->GetBundleName("bytes_C"), nullptr);
    // The bundle "same" is absent because it did not change, while lua_common.motor3d changed
    // along with the contents.
    EXPECT_THAT(NamesIn(), ElementsAre("AssetbundleInfo", "a.motor3d", "b.motor3d", "c.motor3d", "lua_common.motor3d"));
    EXPECT_THAT(NamesIn("Cache"), IsEmpty());
    EXPECT_EQ(ReadFile(Own("AssetbundleInfo")), ReadFile(Served("AssetbundleInfo")));
    // The last progress report must say that all is done, and the first half of the condition
    // rules out that no report came at all.
    EXPECT_TRUE(progress.first > 0 && progress.first == progress.second);
    EXPECT_EQ(Server.Requests("a.motor3d").at(0).Bytes, "/tarn/Android/Release/v1.0/2/a.motor3d");
    EXPECT_EQ(CheckAt(0), R"({"messageId":101,"platformType":1,"version":"1.0","devId":"de\"vice","path":"1"})");
    EXPECT_EQ(CheckAt(1),
              R"({"messageId":102,"platformType":1,"version":"1.0","path":"2","oldPath":"1","devId":"de\"vice"})");
    EXPECT_THAT(Log.Lines(LogLevel::Info),
                ElementsAre(testing::EndsWith("【ResUpdate】：Del from to persitent success"),
                            testing::EndsWith("【ResUpdate】：CheckUpdate success")));

    EXPECT_EQ(Update(), NothingToUpdate);
    EXPECT_EQ(ReportedVersion(), "2");
    EXPECT_EQ(Texts(), "a2b2");
    // The line states how many resources differ from the built-in version: the bundles a, b, c and
    // lua_common make 4.
    EXPECT_TRUE(Log.Has("【ResUpdate】：和最初版本的差异化资源数量： 4"));
    EXPECT_THAT(Log.Errors(), IsEmpty());
    EXPECT_EQ(RetainedCommands(), 0u);
}

TEST_F(HotUpdateTest, AVersionWithoutChangedBundlesReplacesOnlyTheManifest) {
    Update();
    // The version comes as a number here and not as a string, and it must still be recognized as
    // the installed one.
    Answer("versionCheck", R"({"data": 2, "other": []})");
    EXPECT_EQ(Update(), "latest");
    Server.Behave();
    Content.Serve(3);
    EXPECT_EQ(Update(), "installed");
    // Index 4 is the fifth check: the first update sent a check and a report, the one that ended
    // in "latest" sent a check, and this one sent a check and a report again.
    EXPECT_THAT(CheckAt(4), testing::HasSubstr(R"("path":"3","oldPath":"2")"));
    EXPECT_THAT(ReadFile(Own("AssetbundleInfo")), testing::StartsWith("ManifestVersion:3\n"));
    EXPECT_EQ(Server.Requests("a.motor3d").size(), 1u);
}

TEST_F(HotUpdateTest, TheReloadEmptiesTheBundleMapButNotTheAtlasMap) {
    Content.Add("bundles/a/Extra.txt", "Old|spriteatlas_Old").Pack();
    Resources->InitializeBundleMap("bytes_Extra", "a.motor3d");
    Resources->InitializeAtlasMap("bytes_Extra", "a.motor3d");
    Update();
    // The two maps were filled from the same asset, so the difference comes from the reload alone.
    EXPECT_EQ(Resources->GetBundleName("Old"), nullptr);
    EXPECT_NE(Resources->GetAtlasName("Old"), nullptr);
}

TEST_F(HotUpdateTest, ABadAnswerEndsItOnceAndChangesNothing) {
    const std::string parsing = "check: 【ResUpdate】：Resource server data parsing error.";
    const std::string head = "ManifestVersion:2\n\n";
    // Each row holds the request to spoil, the answer to give and the start of the expected end.
    // The code 4294967296 is 2 to the power of 32 and must not wrap around to 0, and the 100,000
    // brackets must not exhaust the stack. Version 9 is not served, which gives the 404. In the
    // manifests, a name that leads out of the folder and a negative size are refused, while a huge
    // size fails at the disk space.
    const std::string cases[][3] = {
        {"versionCheck", "", "check: 【ResUpdate】：Resource server result is null."},
        {"versionCheck", R"({"code": -1, "data": "2"})", NothingToUpdate},
        {"versionCheck", "<html>", parsing},
        {"versionCheck", "[]", parsing},
        {"versionCheck", R"({"code": 4294967296})", parsing},
        {"versionCheck", R"({"data": {}})", parsing},
        {"versionCheck", std::string(100'000, '['), parsing},
        {"versionCheck", R"({"data": "9"})", "manifest: HTTP status 404"},
        {"versionCheck", R"({"data": "2\r\nHost: x"})", "manifest: Invalid address"},
        {"AssetbundleInfo", "", "latest"},
        {"AssetbundleInfo", "<html>", "manifest: Line 1"},
        {"AssetbundleInfo", head + "x\n    Name: ../a.motor3d\n    Hash: 1\n    Size: 1\n",
         "manifest: The bundle manifest is refused"},
        {"AssetbundleInfo", head + "x\n    Name: a.motor3d\n    Hash: 1\n    Size: -1\n",
         "manifest: The bundle manifest is refused"},
        {"AssetbundleInfo", head + "x\n    Name: a.motor3d\n    Hash: 1\n    Size: 999999999999999999\n",
         "download: The disk has no room for it"},
        {"b.motor3d", "other bytes", "download: 【ResUpdate】: Valid file error"},
    };
    // The rows share one fixture. That works because a bad answer leaves the persistent folder
    // empty, so the next row starts again from the built-in version.
    for (const auto& [target, bytes, end] : cases) {
        SCOPED_TRACE(bytes.substr(0, 80));
        Server.Behave();
        Answer(target, bytes);
        EXPECT_THAT(Update(), testing::StartsWith(end));
        EXPECT_EQ(Ends.size(), 1u);
        EXPECT_EQ(RetainedCommands(), 0u);
        EXPECT_EQ(Texts(), "a1b1");
        EXPECT_TRUE(fs::is_empty(System::PersistentFolder()));
    }
}

TEST_F(HotUpdateTest, EndsOnceWithoutAServerOrABuiltInManifest) {
    Server.Stop();
    EXPECT_THAT(Update(), testing::StartsWith("check: "));
    WriteFile(ResourcesConfig::GetStreamingAssetsPath("AssetbundleInfo"), "junk");
    EXPECT_THAT(Update(), testing::StartsWith("check: Line 1"));
    fs::remove(ResourcesConfig::GetStreamingAssetsPath("AssetbundleInfo"));
    EXPECT_THAT(Update(), testing::StartsWith("check: "));
}

TEST_F(HotUpdateTest, EndsOnceWhenAListenerThrows) {
    // The flag is set before the throw, so a listener throws at its first call and lets later ones
    // pass.
    const auto throwOnce = []<class S>(S& signal) {
        signal.AddListener([thrown = false](const auto&...) mutable {
            if (!std::exchange(thrown, true))
                throw std::runtime_error("thrown");
        });
    };
    throwOnce(InjectorFactory::Get<ResStartDelBundleSignal>());
    throwOnce(InjectorFactory::Get<ResManifestLoadFromStreamSignal>());
    throwOnce(InjectorFactory::Get<ResCheckUpdateSignal>());
    throwOnce(InjectorFactory::Get<ResStartDownloadBundleSignal>());
    // Each start gets past the listeners that have already thrown and is stopped by the next one,
    // so four listeners take four starts. A throw at the start of the downloads is still reported
    // as a check error.
    for (int step = 0; step < 4; ++step)
        EXPECT_EQ(Update(), "check: thrown") << step;

    // These three listeners all throw within a single start, and the update must be installed
    // regardless.
    throwOnce(InjectorFactory::Get<ResManifestDownloadSuccessSignal>());
    throwOnce(InjectorFactory::Get<ResBundleDonwloadProgressSignal>());
    throwOnce(InjectorFactory::Get<ResBundleDownloadSuccessSignal>());
    EXPECT_EQ(Update(), "installed");
    EXPECT_EQ(Texts(), "a2b2");
}

TEST_F(HotUpdateTest, ARunThatFailedIsResumedFromTheWholeFilesOfTheDownloadFolder) {
    // Both bundles fail on all six tries, which makes the 12 requests below. The two whole files
    // stay in the download folder for the next start.
    Server.Misbehave("b.motor3d", {Fault::CutShort});
    Server.Misbehave("c.motor3d", {Fault::CutShort});
    EXPECT_THAT(Update(), testing::StartsWith("download: "));
    EXPECT_TRUE(RunUntil([] { return NamesIn("Cache") == std::set<std::string>{"a.motor3d", "lua_common.motor3d"}; }));
    EXPECT_EQ(Server.Requests("b.motor3d").size() + Server.Requests("c.motor3d").size(), 12u);
    EXPECT_EQ(Texts(), "a1b1");

    Server.Behave();
    WriteFile(Own("Cache/stranger"), "x");
    // The name is that of a bundle that version 2 leaves as built in, and its content is wrong;
    // the update must still succeed.
    WriteFile(Own("Cache/same.motor3d"), "of a version that was taken back");
    std::optional<float> first;
    InjectorFactory::Get<ResBundleDonwloadProgressSignal>().AddListener(
        [&](float done, float) { first = first.value_or(done); });
    EXPECT_EQ(Update(), "installed");
    EXPECT_EQ(Texts(), "a2b2");
    EXPECT_EQ(Server.Requests("a.motor3d").size(), 1u);
    // The first report already counts the files kept from the failed run, so it is at least the
    // size of a.motor3d. An empty optional compares as less than any number, so a missing report
    // fails here too.
    EXPECT_GE(first, fs::file_size(Served("a.motor3d")));
    EXPECT_TRUE(fs::exists(Own("stranger")));
}

TEST_F(HotUpdateTest, FilesThatTakeTooLongArriveLaterAndAreInstalledByTheNextStart) {
    // Without a shortest wait the start gives up while b.motor3d is still trickling in; its
    // request carries on in the frames that follow.
    DownloadBundleListener::ShortestWait = {};
    Server.Misbehave("b.motor3d", {.What = Fault::Slow, .Wait = std::chrono::milliseconds(50)});
    EXPECT_EQ(Update(), "download: The start has waited long enough");
    EXPECT_EQ(Texts(), "a1b1");

    const std::array names{"a.motor3d", "b.motor3d", "c.motor3d", "lua_common.motor3d"};
    // Comparing checksums waits for whole files, as a name may exist before its content is
    // complete. The single request for b.motor3d below shows that the late file was used and not
    // fetched again.
    EXPECT_TRUE(RunUntil([&] {
        return std::ranges::all_of(names, [&](const std::string& name) {
            return MD5Tool::GetFileMD5(Own("Cache/" + name)) == MD5Tool::GetFileMD5(Served(name));
        });
    }));
    EXPECT_EQ(Update(), "installed");
    EXPECT_EQ(Texts(), "a2b2");
    EXPECT_EQ(Server.Requests("b.motor3d").size(), 1u);
}

TEST_F(HotUpdateTest, AFullDownloadFolderIsInstalledWithoutADownload) {
    fs::copy(Served(""), Own("Cache"));
    // Everything is in place already, so even one progress report would mean that a download was
    // started.
    InjectorFactory::Get<ResBundleDonwloadProgressSignal>().AddListener([](float, float) { ADD_FAILURE(); });
    EXPECT_EQ(Update(), "installed");
    EXPECT_EQ(Texts(), "a2b2");
}

TEST_F(HotUpdateTest, AFileThatCannotBeMovedTakesEveryInstalledBundleAlong) {
    Update();
    // This file is no bundle and must outlive the removal of the installed ones.
    WriteFile(Own("Batting"), "run");
    // This makes d.motor3d a folder with something in it, so the new bundle can't be moved to that
    // name. The installed version is then given up as a whole, and the built-in texts a1 and b1
    // load again.
    WriteFile(Own("d.motor3d/in the way"), "");
    Content.Add("bundles/a/A.txt", "a3").Add("bundles/d/D.txt", "d3").Serve(3);
    EXPECT_EQ(Update(), "download: 【ResUpdate】: Move file error");
    EXPECT_THAT(NamesIn(), ElementsAre("Batting"));
    EXPECT_FALSE(fs::exists(Own("Cache")));
    EXPECT_EQ(Texts(), "a1b1");
}

TEST_F(HotUpdateTest, AManifestThatCannotBeSavedIsAnError) {
    Update();
    Content.Serve(3);
    // A folder occupies the name under which the new manifest is first written. Version 3 changes
    // no bundle, so the installed a2 and b2 remain in use.
    WriteFile(Own("AssetbundleInfo.new/in the way"), "");
    EXPECT_THAT(Update(), testing::StartsWith("download: Can't write"));
    EXPECT_EQ(Texts(), "a2b2");
}

TEST_F(HotUpdateTest, DamagedInstalledFilesGiveWayAndAreFetchedAgain) {
    Update();
    // Each round starts from a complete version 2 and damages one file. The reported version is 1
    // because the start falls back to the built-in state before it downloads again. "Android" is
    // not among the files an update installs, yet junk under that name has the same effect.
    for (const char* name : {"b.motor3d", "AssetbundleInfo", "Android"}) {
        SCOPED_TRACE(name);
        WriteFile(Own(name), "junk");
        EXPECT_EQ(Update(), "installed");
        EXPECT_EQ(ReportedVersion(), "1");
        EXPECT_EQ(Texts(), "a2b2");
    }
}

TEST_F(HotUpdateTest, AnInstalledBundleThatEqualsTheBuiltInOneGivesWay) {
    Update();
    // Version 2 has the same bundle as the built-in one, so the junk copy is dropped without a
    // download.
    WriteFile(Own("same.motor3d"), "junk");
    EXPECT_EQ(Update(), NothingToUpdate);
    EXPECT_EQ(Resources->LoadAssetSync<TextAsset>("bytes_Same")->Bytes(), "same");
    EXPECT_EQ(Texts(), "a2b2");

    // The next program brings what has been installed.
    fs::copy(Served(""), ResourcesConfig::k_BundleFilePath(),
             fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    // The program now contains the same a.motor3d as version 2, so the damaged copy isn't needed.
    // All four installed bundles go, and only the manifest stays, still reporting version 2.
    WriteFile(Own("a.motor3d"), "junk");
    EXPECT_EQ(Update(), NothingToUpdate);
    EXPECT_EQ(Texts(), "a2b2");
    EXPECT_EQ(ReportedVersion(), "2");
    EXPECT_THAT(NamesIn(), ElementsAre("AssetbundleInfo"));
}

TEST_F(HotUpdateTest, ADamagedBundleThatTheLaunchNeedsDoesNotStopIt) {
    Update();
    WriteFile(Own("lua_common.motor3d"), "junk");
    Resources->UnloadAllAssetBundle();
    Resources->Initialize({});
    // One damaged bundle discards the whole installed version, its manifest included, and the map
    // is then read from the built-in bundle.
    EXPECT_NO_THROW(Resources->InitializeBundleMap("bytes_BundleMap", "lua_common.motor3d"));
    EXPECT_THAT(NamesIn(), IsEmpty());
}

TEST_F(HotUpdateTest, ADamagedLaunchBundleGivesWayWithoutAManifestBesideIt) {
    // Each name lies alone in the folder, without a manifest that could tell that it is damaged.
    // The launch must find out by itself and remove it, which also leaves the folder empty for the
    // next name.
    for (const char* name : {"Android", "lua_common.motor3d"}) {
        WriteFile(Own(name), "junk");
        bool isLaunched = false;
        Resources->UnloadAllAssetBundle();
        Resources->Initialize([&] { isLaunched = true; });
        ASSERT_TRUE(RunUntil([&] { return isLaunched; }));
        EXPECT_NO_THROW(Resources->InitializeBundleMap("bytes_BundleMap", "lua_common.motor3d"));
        EXPECT_THAT(NamesIn(), IsEmpty()) << name;
    }
}

TEST_F(HotUpdateTest, AFailedDownloadLeavesOneErrorLine) {
    // Two bundles fail, so one line per file would give more than the single line expected below.
    Server.Misbehave("b.motor3d", {Fault::Refuse});
    Server.Misbehave("c.motor3d", {Fault::Refuse});
    Update();
    EXPECT_THAT(Log.Errors(), ElementsAre(testing::StartsWith("The update failed: ")));
}

TEST_F(HotUpdateTest, AnInstalledAssetThatThisProgramRefusesDoesNotStopTheLaunch) {
    const auto settings = [](const char* field) {
        // The doubled braces are literal ones for fmt, so the text becomes an object with one
        // empty field of the given name.
        return fmt::format(R"({{"class": "Engine.AssetBundleManifest", "{0}": {{}}}})", field);
    };
    Content.Add("bundles/settings/Settings.asset", settings("FormerField")).Serve(2);
    Update();
    // The built-in settings get a field that the class accepts, while the installed ones keep
    // FormerField. Loading must therefore drop the installed version and return the built-in
    // asset.
    Content.Add("bundles/settings/Settings.asset", settings("Dependencies")).Pack();
    Resources->UnloadAllAssetBundle();
    Resources->Initialize({});

    EXPECT_EQ(Resources->LoadAssetSync<TextAsset>("bytes_Absent", "a.motor3d"), nullptr);
    EXPECT_TRUE(InstalledBundles::HasManifest()) << "an asset that isn't there is no reason";
    EXPECT_NE(Resources->LoadAssetSync<AssetBundleManifest>("asset_Settings"), nullptr);
    EXPECT_THAT(NamesIn(), IsEmpty());
}

TEST_F(HotUpdateTest, ANewerProgramRemovesTheInstalledBundlesThatItBrings) {
    Update();
    ResourcesManifest builtIn;
    builtIn.Load(ResourcesConfig::GetStreamingAssetsPath("AssetbundleInfo"));
    // The built-in manifest keeps its contents and only claims version 5, which is newer than the
    // installed 2.
    builtIn.SetVersion(5);
    builtIn.Save(ResourcesConfig::GetStreamingAssetsPath("AssetbundleInfo"));
    EXPECT_EQ(Update(), NothingToUpdate);
    EXPECT_EQ(ReportedVersion(), "5");
    // The program has its own a, b and lua_common, so these go together with the manifest. It has
    // no c, and that file stays.
    EXPECT_THAT(NamesIn(), ElementsAre("c.motor3d"));
}

// Runs in the child process until it is killed. Each file contains just its version number, so the
// parent can tell which version a file belongs to.
[[noreturn]] void InstallVersionsForEver(int bundles) {
    fs::create_directories(System::PersistentFolder() / "Cache");
    for (int version = 1;; ++version) {
        std::vector<fs::path> files;
        // The temporary stream is closed at the end of the statement, so the files are complete on
        // disk before Install moves them.
        for (int i = 0; i < bundles; ++i)
            std::ofstream(files.emplace_back(System::PersistentFolder() / "Cache" / fmt::format("{0}.motor3d", i)))
                << version;
        InstalledBundles::Install(files, ResourcesManifest(version));
    }
}

TEST(InstalledBundles, AKillAtAnyMomentLeavesOneWholeVersionOrNone) {
    constexpr int Bundles = 20;
    // The default seed makes the delays the same in each run, though the moment a kill hits still
    // depends on the machine.
    std::mt19937 chance;
    for (int round = 0; round < 50; ++round) {
        const pid_t child = fork();
        ASSERT_GE(child, 0);
        // The call doesn't return, so the child can't go on into the checks meant for the parent.
        if (child == 0)
            InstallVersionsForEver(Bundles);
        std::this_thread::sleep_for(std::chrono::microseconds(chance() % 30'000));
        kill(child, SIGKILL);
        // The child has to be gone before recovery starts, or it might still change the files that
        // are being checked.
        waitpid(child, nullptr, 0);

        InstalledBundles::RecoverFromCrash();
        ResourcesManifest manifest;
        if (InstalledBundles::HasManifest())
            manifest.Load(InstalledBundles::ManifestPath());
        for (int i = 0; i < Bundles; ++i) {
            const fs::path file = System::PersistentFolder() / fmt::format("{0}.motor3d", i);
            // All 20 files must carry the version in the manifest. A missing file counts as "-1",
            // the version of a manifest that was not loaded, so either the whole set is there or
            // none of it. With manifest version 7, a file holding 6 or a missing one fails.
            ASSERT_EQ(fs::exists(file) ? ReadFile(file) : "-1", std::to_string(manifest.Version()))
                << "round " << round;
        }
    }
}

} // namespace
