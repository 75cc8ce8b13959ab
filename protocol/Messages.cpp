#include "protocol/Messages.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/message.h>
#include <google/protobuf/util/json_util.h>

#include <climits>
#include <memory>

namespace Protocol {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;

/// Ends because no schema type contains itself.
bool CanHoldFloats(const Descriptor& type) {
    for (int i = 0; i < type.field_count(); ++i) {
        const FieldDescriptor& field = *type.field(i);
        if (field.type() == FieldDescriptor::TYPE_FLOAT ||
            (field.message_type() && CanHoldFloats(*field.message_type())))
            return true;
    }
    return false;
}

enum class Lists { Enter, Skip };

void ClearNegativeZeros(AnyMessage& message, Lists lists) {
    const Descriptor& type = *message.GetDescriptor();
    const google::protobuf::Reflection& reflection = *message.GetReflection();
    for (int i = 0; i < type.field_count(); ++i) {
        const FieldDescriptor* field = type.field(i);
        if (field->type() == FieldDescriptor::TYPE_FLOAT && !field->is_repeated()) {
            if (reflection.GetFloat(message, field) == 0)
                reflection.ClearField(&message, field);
        } else if (field->message_type() && field->is_repeated()) {
            for (int entry = 0; lists == Lists::Enter && entry < reflection.FieldSize(message, field); ++entry)
                ClearNegativeZeros(*reflection.MutableRepeatedMessage(&message, field, entry), lists);
        } else if (field->message_type() && reflection.HasField(message, field)) {
            ClearNegativeZeros(*reflection.MutableMessage(&message, field), lists);
        }
    }
}

std::unique_ptr<AnyMessage> Copy(const AnyMessage& message) {
    std::unique_ptr<AnyMessage> copy(message.New());
    copy->CopyFrom(message);
    return copy;
}

/// Calls `use` with the message as it is sent. Only the few types with floats in them pay for a copy.
template <class Use>
auto AsSent(const AnyMessage& message, Use use) {
    if (!CanHoldFloats(*message.GetDescriptor()))
        return use(message);
    const auto copy = Copy(message);
    ClearNegativeZeros(*copy, Lists::Enter);
    return use(*copy);
}

} // namespace

std::string Encode(const AnyMessage& message) {
    return AsSent(message, [](const AnyMessage& sent) { return sent.SerializeAsString(); });
}

std::size_t CalculateSize(const AnyMessage& message) {
    return AsSent(message, [](const AnyMessage& sent) { return sent.ByteSizeLong(); });
}

bool Decode(AnyMessage& message, std::string_view bytes) {
    return bytes.size() <= INT_MAX && message.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()));
}

bool MergeFrom(AnyMessage& message, std::string_view bytes) {
    if (bytes.size() > INT_MAX)
        return false;
    google::protobuf::io::CodedInputStream input(reinterpret_cast<const std::uint8_t*>(bytes.data()),
                                                 static_cast<int>(bytes.size()));
    return message.MergeFromCodedStream(&input) && input.ConsumedEntireMessage();
}

void MergeFrom(AnyMessage& message, const AnyMessage& source) {
    const auto copy = Copy(source);
    ClearNegativeZeros(*copy, Lists::Skip); // list entries are appended as they are
    message.MergeFrom(*copy);
}

bool Equals(const AnyMessage& first, const AnyMessage& second) {
    // Without maps the library's own encoding is canonical, and it keeps every bit of a float.
    return first.GetDescriptor() == second.GetDescriptor() && first.SerializeAsString() == second.SerializeAsString();
}

std::int32_t GetHashCode(const AnyMessage& message) {
    const std::string bytes = message.SerializeAsString();
    return 1 ^ (bytes.empty() ? 0 : static_cast<std::int32_t>(std::hash<std::string>()(bytes)));
}

std::string ToString(const AnyMessage& message) {
    return AsSent(message, [](const AnyMessage& sent) {
        std::string text;
        const auto status = google::protobuf::util::MessageToJsonString(sent, &text);
        return status.ok() ? text : status.ToString();
    });
}

} // namespace Protocol
