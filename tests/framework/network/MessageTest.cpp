#include "framework/network/IncommingMessage.h"
#include "framework/network/NetworkConst.h"
#include "framework/util/AppConst.h"
#include "protocol/Pay.pb.h"
#include "tests/support/LogCapture.h"

#include <gtest/gtest.h>

using namespace LumoFramework;

namespace {

TEST(IncommingMessage, ReadsItsBodyAsNumberOrText) {
    const auto number = MessageHelper::FromBytes(MessageHelper::Create(1, 256).ToBytes(), 0, nullptr);
    EXPECT_EQ(number->AsBytes(), std::string("\0\0\1\0", 4));
    EXPECT_EQ(number->AsInt(), 256);

    const auto empty = MessageHelper::FromBytes(MessageHelper::Create(1).ToBytes(), 0, nullptr);
    EXPECT_EQ(empty->Status(), ResponseStatus::Success);
    EXPECT_EQ(empty->AsString("x"), "x");
    EXPECT_THROW(empty->AsInt(), std::invalid_argument);
}

TEST(IncommingMessage, AVerdictThatIsCutShortDoesNotReadAsAccepted) {
    Protocol::PayResult refused;
    refused.set_productid("gems");
    refused.set_errorid(600000);
    const std::string bytes = Protocol::Encode(refused);

    LogCapture log;
    EXPECT_EQ(MessageHelper::Deserialize2Message<Protocol::PayResult>(bytes)->errorid(), 600000);
    EXPECT_FALSE(MessageHelper::Deserialize2Message<Protocol::PayResult>(bytes.substr(0, bytes.size() - 1)));
    EXPECT_EQ(log.Errors().size(), 1u);
}

TEST(NetworkConst, AddressesFollowTheDebugSwitch) {
    NetworkConst::ReleaseServers = {"https://live/tarn", "https://check"};
    NetworkConst::DebugServers = {"http://test/tarn", "http://test"};
    EXPECT_EQ(NetworkConst::ResourceURL(), "https://live/tarn/Android/Release/v");
    EXPECT_EQ(NetworkConst::ResourceServerURL(), "https://check/versionCheck");
    AppConst::DebugMode = true;
    EXPECT_EQ(NetworkConst::ResourceURL(), "http://test/tarn/Android/Debug/v");
    EXPECT_EQ(NetworkConst::ResourceServerURL(), "http://test/versionCheck");
}

} // namespace
