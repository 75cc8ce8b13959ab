#pragma once

#include "engine/core/Utf8.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>
#include <google/protobuf/unknown_field_set.h>

#include <climits>

/// Reads messages whose texts may be damaged. All inline, so that the game's messages need not link the engine.
namespace Engine::Protobuf {

/// Puts U+FFFD for what isn't UTF-8 in the texts of an encoded message, also in the messages within. False when its
/// structure is broken, or nested more than `depth` deep.
inline bool RepairTexts(const google::protobuf::Descriptor& type, std::string& bytes, int depth = 100) {
    google::protobuf::UnknownFieldSet fields;
    if (depth == 0 || !fields.ParseFromString(bytes))
        return false;
    for (int i = 0; i < fields.field_count(); ++i) {
        google::protobuf::UnknownField& field = *fields.mutable_field(i);
        const google::protobuf::FieldDescriptor* known = type.FindFieldByNumber(field.number());
        if (!known || field.type() != google::protobuf::UnknownField::TYPE_LENGTH_DELIMITED)
            continue;
        std::string& content = *field.mutable_length_delimited();
        if (known->type() == google::protobuf::FieldDescriptor::TYPE_STRING)
            content = Utf8::Repaired(content);
        else if (known->message_type() && !RepairTexts(*known->message_type(), content, depth - 1))
            return false;
    }
    return fields.SerializeToString(&bytes);
}

/// Replaces the content of `message` by the encoded one. Servers cut names in the middle of a character, which the
/// library takes for a broken message; here it costs that character. False for a broken structure.
inline bool Parse(google::protobuf::Message& message, std::string_view bytes) {
    if (bytes.size() > INT_MAX)
        return false;
    if (message.ParsePartialFromArray(bytes.data(), static_cast<int>(bytes.size())))
        return true;
    std::string repaired(bytes);
    return RepairTexts(*message.GetDescriptor(), repaired) && message.ParsePartialFromString(repaired);
}

} // namespace Engine::Protobuf
