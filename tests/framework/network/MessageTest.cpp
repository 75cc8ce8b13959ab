/*
 * Checks the parts below the clients: byte order, reading a frame, decoding a body and building
 * server addresses. Most of it is about input that is too short, which has to end in a null
 * result, an exception or a logged error and not in a value that looks valid.
 */
#include "framework/network/EndianBitConverter.h"
#include "framework/network/IncommingMessage.h"
#include "framework/network/NetworkConst.h"
#include "framework/util/AppConst.h"
#include "protocol/Pay.pb.h"
#include "tests/support/LogCapture.h"

#include <gtest/gtest.h>

using namespace LumoFramework;

namespace {

TEST(EndianBitConverter, KeepsToItsOrderAndItsBuffer) {
    std::string bytes = "......";
    EndianBitConverter::Little.CopyBytes(std::int16_t{-2}, bytes, 0);
    EndianBitConverter::Big.CopyBytes(0x61626364, bytes, 2);
    // Four bytes from offset 3 would end at 7 in a buffer of 6. The call throws and writes
    // nothing, as the next check shows.
    EXPECT_THROW(EndianBitConverter::Big.CopyBytes(0, bytes, 3), std::invalid_argument);
    EXPECT_EQ(bytes, "\xFE\xFF" + std::string("abcd"));

    EndianBinaryReader reader(EndianBitConverter::Little, bytes);
    EXPECT_EQ(reader.ReadInt16(), -2);
    // The bytes 61 62 63 64 were written in big-endian order, so reading them as little-endian
    // turns the number round.
    EXPECT_EQ(reader.ReadInt32(), 0x64636261);
}

TEST(IncommingMessage, AFrameThatIsCutShortSaysWhatItLacks) {
    LogCapture log;
    EXPECT_FALSE(MessageHelper::FromBytes("1234567", 0, nullptr));
    EXPECT_FALSE(MessageHelper::FromBytes("123", 0, nullptr));
    const std::string line = "WS Failed parsing an incoming message End of stream reached with ";
    EXPECT_EQ(log.Errors(), (std::vector{line + "1 byte left to read.", line + "3 bytes left to read."}));
}

TEST(IncommingMessage, ReadsItsBodyAsNumberOrText) {
    const auto number = MessageHelper::FromBytes(MessageHelper::Create(1, 256).ToBytes(), 0, nullptr);
    // A number travels in big-endian order, so 256 is 00 00 01 00. The length 4 is needed because
    // the literal begins with a zero byte, which would otherwise end the string.
    EXPECT_EQ(number->AsBytes(), std::string("\0\0\1\0", 4));
    EXPECT_EQ(number->AsInt(), 256);

    const auto empty = MessageHelper::FromBytes(MessageHelper::Create(1).ToBytes(), 0, nullptr);
    EXPECT_EQ(empty->Status(), ResponseStatus::Success);
    EXPECT_EQ(empty->AsString("x"), "x");
    // Text has a fallback for an empty body, but a number has none, so this throws.
    EXPECT_THROW(empty->AsInt(), std::invalid_argument);
}

TEST(IncommingMessage, AVerdictThatIsCutShortDoesNotReadAsAccepted) {
    Protocol::PayResult refused;
    refused.set_productid("gems");
    // In protobuf a number that was not read is 0, so handing out a half-read message could hide
    // this error. The cut bytes must therefore give null.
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
    // Addresses are put together on each call, so the switch changes both the server and the
    // Release or Debug part at once.
    AppConst::DebugMode = true;
    EXPECT_EQ(NetworkConst::ResourceURL(), "http://test/tarn/Android/Debug/v");
    EXPECT_EQ(NetworkConst::ResourceServerURL(), "http://test/versionCheck");
}

} // namespace
