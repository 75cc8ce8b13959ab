/*
 * Runs real downloads against a local DevServer and checks the ids, progress, retries, caching and
 * ends that a listener gets to see. The fixture serves one file from a temporary folder and adds
 * the manager's Execute to the frame loop, so the manager advances as a test runs frames. Results
 * flow into a shared Recorder, whose Ends list is not cleared within a test, so each WaitForEnds
 * names the total so far and not the number of new ends. The last two tests go below the manager,
 * to the streaming handler and to the time-out of a file task.
 */
#include "framework/resources/download/DownloadManager.h"
#include "devserver/DevServer.h"
#include "engine/core/Files.h"
#include "engine/core/System.h"
#include "framework/commands/CommandChannel.h"
#include "framework/resources/download/DownloadCommands.h"
#include "framework/resources/download/DownloadHandlerBytes.h"
#include "framework/resources/download/DownloadTasks.h"
#include "tests/framework/network/RunUntil.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempFolder.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;
namespace fs = std::filesystem;

namespace {

// An end becomes the id followed by the bytes, by "null" if there are none, or by "failed", so one
// ElementsAre checks kind, id and order together.
struct Recorder final : IDownloadListener {
    void OnError(std::int32_t id, const std::string&) override { End(fmt::format("{0} failed", id)); }
    void OnUpdate(std::int32_t id, std::uint64_t progress) override { Progress[id] = progress; }
    void OnSuccess(std::int32_t id, const std::string* bytes) override {
        End(fmt::format("{0} {1}", id, bytes ? *bytes : "null"));
    }
    void End(std::string text) {
        // The text is stored before the throw, so an end still counts for WaitForEnds when the
        // listener throws.
        Ends.push_back(std::move(text));
        if (Throws)
            throw std::runtime_error("listener");
    }

    std::vector<std::string> Ends;
    std::map<int, std::uint64_t> Progress;
    bool Throws = false;
};

struct DownloadManagerTest : testing::Test {
    DownloadManagerTest() {
        WriteFile(Folder / "1/file", "content");
        Server.Start();
        Loop::Add(Phase::Frame, [this] { Downloads.Execute(0); });
    }

    std::string Url(const std::string& file) const { return Server.ResourceUrl() + "/Android/Release/v1/1/" + file; }
    void WaitForEnds(std::size_t count) {
        EXPECT_TRUE(RunUntil([&] { return Heard->Ends.size() >= count; }));
    }

    LogCapture Log;
    // Folder must stay above Server, whose options read Folder.Path() while the members are built
    // in this order.
    TempFolder Folder;
    DevServer Server{{.ResourceFolder = Folder.Path(), .KeepRequests = true}};
    DownloadManager& Downloads = *InjectorFactory::ToSingleton<DownloadManager>();
    std::shared_ptr<Recorder> Heard = std::make_shared<Recorder>();
};

TEST_F(DownloadManagerTest, BytesAndFilesCountTheirIdsApart) {
    // A request without a listener still takes an id: this one is 1, so the later GetBytes gets 2,
    // while DownloadFile starts at 1 on its own count.
    EXPECT_EQ(Downloads.GetBytes(nullptr, Url("file"), false, true, 5), 1);
    EXPECT_EQ(Downloads.DownloadFile(Heard, Url("file"), Folder / "new/copy", 7), 1);
    WaitForEnds(1);
    EXPECT_EQ(Heard->Progress[1], 7u);
    EXPECT_EQ(ReadFile(Folder / "new/copy"), "content");
    Downloads.GetBytes(Heard, Url("file"), false, false, 5);
    WaitForEnds(2);
    EXPECT_THAT(Heard->Ends, ElementsAre("1 null", "2 content"));
}

TEST_F(DownloadManagerTest, OneStartsPerFrameFiveRunAndShutTellsNobody) {
    Server.Misbehave("file", {Fault::Withhold});
    for (int i = 0; i < 7; ++i)
        Downloads.DownloadFile(Heard, Url("file"), Folder / "copies" / std::to_string(i), 0);
    // Each frame adds one first progress report until five downloads hang at the withholding
    // server; the sixth and seventh stay queued, so the count remains 5.
    for (const std::size_t running : {1, 2, 3, 4, 5, 5, 5}) {
        Loop::Frames();
        EXPECT_EQ(Heard->Progress.size(), running);
    }
    Downloads.Shut();
    Server.Stop();
    Loop::Frames(10);
    EXPECT_THAT(Heard->Ends, ElementsAre());
    // The fixture's own pointer is the last one left, so Shut must also release the listeners of
    // the two downloads that had not started.
    EXPECT_EQ(Heard.use_count(), 1);
}

TEST_F(DownloadManagerTest, AFileIsTriedSixTimesAndBytesOnce) {
    Heard->Throws = true;
    Downloads.DownloadFile(Heard, Url("no-file"), Folder / "copy", 0);
    WaitForEnds(1);
    EXPECT_FALSE(fs::exists(Folder / "copy"));
    // Five answers are cut short, so the sixth and last try is the one that brings the whole file.
    Server.Misbehave("file", {Fault::CutShort, 5});
    Downloads.DownloadFile(Heard, Url("file"), Folder / "copy", 0);
    WaitForEnds(2);
    Downloads.GetBytes(Heard, Url("no-bytes"), false, false, 5);
    WaitForEnds(3);
    Downloads.GetBytes(Heard, "no address", false, false, 5);
    Loop::Frames(3);

    // Files and bytes count apart, so ids 1 and 2 appear twice. The address without a server still
    // ends through the listener, as bytes request 2.
    EXPECT_THAT(Heard->Ends, ElementsAre("1 failed", "2 null", "1 failed", "2 failed"));
    EXPECT_EQ(Server.Requests("no-file").size(), 6u);
    EXPECT_EQ(Server.Requests("no-bytes").size(), 1u);
    EXPECT_EQ(ReadFile(Folder / "copy"), "content");
    EXPECT_EQ(Log.Errors().size(), 4u);
}

TEST_F(DownloadManagerTest, ACachedAnswerComesFromItsFileInTheFrameOfItsStart) {
    Downloads.GetBytes(Heard, Url("file"), true, false, 5);
    WaitForEnds(1);
    EXPECT_EQ(ReadFile(System::PersistentFolder() / "file"), "content");
    // The server has nothing named "other", so the content can only come from the file that the
    // first request stored. One frame is enough, and the request count stays at 1.
    Downloads.GetBytes(Heard, Url("other"), "file", 5);
    Loop::Frames();
    EXPECT_THAT(Heard->Ends, ElementsAre("1 content", "2 content"));
    EXPECT_EQ(Heard->Progress[2], 1u);
    EXPECT_EQ(Server.Requests().size(), 1u);
}

TEST_F(DownloadManagerTest, TheCommandsStartTheirRequests) {
    CommandChannel& channel = CommandChannel::GetInstance();
    channel.SignalMapper().Map<DownloadFileSignal>().To<DownloadFileCommand>();
    channel.SignalMapper().Map<DownloadGetBytesSignal>().To<GetBytesCommand>();
    channel.SignalMapper().Map<DownloadPostBytesSignal>().To<PostBytesCommand>();
    channel.PostCommand<DownloadFileSignal>(Heard, Url("file"), (Folder / "copy").string());
    channel.PostCommand<DownloadGetBytesSignal>(Heard, Url("file"), false, 5);
    channel.PostCommand<DownloadPostBytesSignal>(Heard, Server.Url() + "/versionCheck", {{"a", "b"}});
    WaitForEnds(3);
    // Three requests run side by side and may end in any order, so the check ignores the order and
    // leaves the answer to the post open.
    EXPECT_THAT(Heard->Ends, testing::IsSupersetOf({"1 null", "1 content"}));
    EXPECT_EQ(Server.Requests("versionCheck").at(0).Bytes, R"({"a":"b"})");
}

TEST_F(DownloadManagerTest, TheStreamingHandlerRenamesItsFileAtTheEnd) {
    const auto handler = std::make_shared<DownloadHandlerBytes>(true, Folder / "new/kept.bin");
    EXPECT_TRUE(fs::exists(Folder / "new/kept.downloading"));
    // Bytes that come before the request is sent are turned down, and GetData below holds
    // "content" without "early".
    EXPECT_FALSE(handler->ReceiveData("early", 5));

    WebRequest request = WebRequest::Get(Url("file"));
    request.SetDownloadHandler(handler);
    request.Send();
    ASSERT_TRUE(RunUntil([&] { return request.Poll() == WebRequest::Result::Success; }));
    EXPECT_EQ(handler->GetData(), "content");
    EXPECT_EQ(handler->GetProgress(), 1);
    EXPECT_EQ(ReadFile(Folder / "new/kept.bin"), "content");
    EXPECT_FALSE(fs::exists(Folder / "new/kept.downloading"));
    EXPECT_ANY_THROW(handler->ReceiveData("more", 4));
}

TEST(DownloadFileTask, ItsTimeOutGrowsWithTheSize) {
    DownloadFileTask task;
    // 3 MiB gives 60 seconds and one byte less gives 59, so fractions are cut off. A size of 0
    // gets 30, more than the 15 of a tiny file, and INT64_MAX must reach the cap of 120 without
    // overflowing.
    for (const auto& [size, seconds] : std::map<std::int64_t, int>{
             {0, 30}, {100, 15}, {3 << 20, 60}, {(3 << 20) - 1, 59}, {50 << 20, 120}, {INT64_MAX, 120}}) {
        task.FileSize = size;
        EXPECT_EQ(task.TimeOut(), seconds) << size;
    }
}

} // namespace
