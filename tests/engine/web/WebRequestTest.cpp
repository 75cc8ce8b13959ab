/*
 * Each test starts a development server of its own on a temporary folder and sends it real
 * requests. Finish sends a request and polls until it is no longer in progress, and the server can
 * be told to withhold, slow down or cut short its answer to a given file. The tests compare the
 * result, the bytes received and the error text.
 */
#include "engine/web/WebRequest.h"
#include "devserver/DevServer.h"
#include "engine/core/Files.h"
#include "tests/framework/network/RunUntil.h"
#include "tests/support/TempFolder.h"

#include <gmock/gmock.h>

using namespace Engine;
using Result = WebRequest::Result;

namespace {

struct WebRequestTest : testing::Test {
    WebRequestTest() {
        WriteFile(Folder / "1/big", Big);
        Server.Start();
    }

    // The part after v1 is the path inside the served folder, so Url("big") leads to the file that
    // the constructor wrote as 1/big.
    std::string Url(const std::string& file) const { return Server.ResourceUrl() + "/Android/Release/v1/1/" + file; }

    static Result Finish(WebRequest& request) {
        request.Send();
        EXPECT_TRUE(RunUntil([&] { return request.Poll() != Result::InProgress; }));
        return request.Poll();
    }

    // The zeros show that the body is not treated as a C string, and the "end" after them that its
    // last bytes arrived.
    const std::string Big = std::string(3'000'000, '\0') + "end";
    // Declared before Server, which is given its path, so the folder is also removed after the
    // server has gone.
    TempFolder Folder;
    DevServer Server{{.ResourceFolder = Folder.Path(), .KeepRequests = true}};
};

TEST_F(WebRequestTest, GetsAnAddressOrALocalPath) {
    // A space, %, #, ? and a character outside ASCII would have to be escaped or would end the
    // path in an address. In a local path they must be taken as they are.
    WriteFile(Folder / "50% #1 文?", Big);
    for (const std::string& url : {Url("big"), (Folder / "50% #1 文?").string()}) {
        WebRequest request = WebRequest::Get(url);
        EXPECT_EQ(Finish(request), Result::Success) << request.Error();
        EXPECT_TRUE(request.Bytes() == Big) << url;
        EXPECT_EQ(request.DownloadedBytes(), Big.size());
    }
}

TEST_F(WebRequestTest, PutsItsBodyUnchanged) {
    // The length is given because the literal would otherwise end at its zero byte.
    const std::string body("a\0b", 3);
    WebRequest request = WebRequest::Put(Server.Url() + "/versionCheck", body);
    EXPECT_EQ(Finish(request), Result::Success);
    EXPECT_EQ(Server.Requests("versionCheck").at(0).Bytes, body);
}

TEST_F(WebRequestTest, TellsTheKindsOfFailureApart) {
    Server.Misbehave("silent", {Fault::Withhold});
    Server.Misbehave("big", {Fault::CutShort});
    // A file missing on the server is an answer and counts as a protocol error. No answer, a
    // broken one and a missing local file are connection errors. The timeout keeps the silent case
    // from waiting on.
    const std::pair<std::string, Result> cases[] = {{Url("missing"), Result::ProtocolError},
                                                    {Url("silent"), Result::ConnectionError},
                                                    {Url("big"), Result::ConnectionError},
                                                    {Folder / "missing", Result::ConnectionError}};
    for (const auto& [url, expected] : cases) {
        WebRequest request = WebRequest::Get(url);
        request.SetTimeout(1);
        EXPECT_EQ(Finish(request), expected) << url;
        EXPECT_NE(request.Error(), "");
    }
}

TEST_F(WebRequestTest, WaitsForASlowAnswerAsLongAsSomethingNewComes) {
    Server.Misbehave("big", {.What = Fault::Slow, .Wait = std::chrono::milliseconds(150)});
    Server.Misbehave("silent", {Fault::Withhold});
    const struct {
        const char* File;
        std::uint64_t ExpectedSize;
        // The slow answer gets through when no size is expected, 0, or the true one. Expecting 10
        // bytes fails for a file that is far larger, and silence fails as well.
        Result End;
    } cases[] = {{"big", 0, Result::Success},
                 {"big", Big.size(), Result::Success},
                 {"big", 10, Result::ConnectionError},
                 {"silent", 10, Result::ConnectionError}};
    for (const auto& [file, expectedSize, end] : cases) {
        WebRequest request = WebRequest::Get(Url(file));
        request.SetPatience(1, expectedSize);
        EXPECT_EQ(Finish(request), end) << file << " of " << expectedSize;
    }
}

TEST_F(WebRequestTest, RefusesWhatIsNoAddress) {
    // The last address contains a line break, which would let its text add a header line of its
    // own to the request. It is refused before anything is sent.
    for (const char* url : {"", "relative/path", "ftp://127.0.0.1/file", "http://127.0.0.1/a\r\nHost: b"})
        EXPECT_THROW(WebRequest::Get(url), std::invalid_argument) << url;
    EXPECT_THROW(WebRequest::Put(Folder / "file", "body"), std::invalid_argument);
}

TEST_F(WebRequestTest, StreamsIntoAFileAndReportsAFullDisk) {
    WebRequest request = WebRequest::Get(Url("big"));
    request.DownloadTo(Folder / "new/folder/file");
    EXPECT_EQ(Finish(request), Result::Success);
    EXPECT_TRUE(ReadFile(Folder / "new/folder/file") == Big);
    // What is streamed to a file is not kept in memory as well. The folders on the way to the file
    // did not exist before.
    EXPECT_EQ(request.Bytes(), "");

    request = WebRequest::Get(Url("big"));
    // On Linux, writes to this device fail as if the disk were full.
    request.DownloadTo("/dev/full");
    EXPECT_EQ(Finish(request), Result::DataProcessingError);
    EXPECT_THAT(request.Error(), testing::HasSubstr("/dev/full"));
}

TEST_F(WebRequestTest, AbortingOneLeavesTheOthers) {
    Server.Misbehave("silent", {Fault::Withhold});
    WebRequest aborted = WebRequest::Get(Url("silent"));
    aborted.Send();
    // This request is a temporary and is gone at the end of the line while its download is under
    // way. Neither that nor the abort may disturb the requests that remain or follow.
    WebRequest::Get(Url("big")).Send();
    EXPECT_EQ(aborted.Poll(), Result::InProgress);
    aborted.Abort();
    EXPECT_EQ(aborted.Poll(), Result::ConnectionError);

    WebRequest other = WebRequest::Get(Url("big"));
    EXPECT_EQ(Finish(other), Result::Success);
}

} // namespace
