#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace google::protobuf {
class Message;
}
namespace com::orvanta::online::message::proto {}
namespace com::orvanta::tarn::login::message::proto {}
namespace com::orvanta::core::message::proto {}

/// The generated messages of all three packages, and the operations on them. Include the schema's header for a type:
/// `Protocol::StageRecord` is in "protocol/Stage.pb.h". A message is cloned by copying it.
///
/// Use these functions in place of the generated members of similar names. The server counts a float's negative zero
/// as "not set", which the generated code does not, and these tell their failures.
namespace Protocol {

using namespace com::orvanta::online::message::proto;
using namespace com::orvanta::tarn::login::message::proto;
using namespace com::orvanta::core::message::proto;

using AnyMessage = google::protobuf::Message;

/// The wire form: known fields by number, then the unrecognised ones.
std::string Encode(const AnyMessage& message);
/// The exact length of what `Encode` gives.
std::size_t CalculateSize(const AnyMessage& message);

/// Replaces the content of `message` by the encoded one, with U+FFFD for what isn't UTF-8 in its texts. False for
/// malformed bytes, which leave it partly filled.
[[nodiscard]] bool Decode(AnyMessage& message, std::string_view bytes);
/// Reads `bytes` on top of what `message` holds: values overwrite, lists append, sub-messages merge. Here a text that
/// isn't UTF-8 is malformed.
[[nodiscard]] bool MergeFrom(AnyMessage& message, std::string_view bytes);
/// The same from a message of the same type, which may be `message` itself.
void MergeFrom(AnyMessage& message, const AnyMessage& source);

/// Same type, same fields and same unrecognised fields, in whatever order their numbers arrived. Floats compare by
/// their bits.
bool Equals(const AnyMessage& first, const AnyMessage& second);
/// 1, XORed with the hash of every field that is set. Equal messages have equal codes.
std::int32_t GetHashCode(const AnyMessage& message);
/// One line of JSON for the log.
std::string ToString(const AnyMessage& message);

} // namespace Protocol
