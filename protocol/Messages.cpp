/*
 * Runs the common message operations through descriptors and reflection, so that one function
 * serves all schema types. Encoding, sizing and text output pass through AsSent, which hands on a
 * copy without negative zeros where the type can hold floats, and the message itself otherwise.
 * Merging from a message cleans a copy of the source in a similar way. GetHashCode goes through
 * the set fields and calls itself for sub-messages, while Equals leaves the walk to protobuf and
 * supplies its own comparison of floats.
 */
#include "protocol/Messages.h"

#include "engine/core/Protobuf.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/message.h>
#include <google/protobuf/util/json_util.h>
#include <google/protobuf/util/message_differencer.h>

#include <bit>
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

// Decides whether the cleaning reaches messages inside lists; the choice is passed down, so it
// holds at every depth.
enum class Lists { Enter, Skip };

void ClearNegativeZeros(AnyMessage& message, Lists lists) {
    const Descriptor& type = *message.GetDescriptor();
    const google::protobuf::Reflection& reflection = *message.GetReflection();
    for (int i = 0; i < type.field_count(); ++i) {
        const FieldDescriptor* field = type.field(i);
        if (field->type() == FieldDescriptor::TYPE_FLOAT && !field->is_repeated()) {
            // Both zeros compare equal to 0, so negative zero is caught here; clearing a plain
            // zero changes nothing for a field without presence.
            if (reflection.GetFloat(message, field) == 0)
                reflection.ClearField(&message, field);
        } else if (field->message_type() && field->is_repeated()) {
            for (int entry = 0; lists == Lists::Enter && entry < reflection.FieldSize(message, field); ++entry)
                ClearNegativeZeros(*reflection.MutableRepeatedMessage(&message, field, entry), lists);
        } else if (field->message_type() && reflection.HasField(message, field)) {
            // Reached only for a sub-message that is set: MutableMessage would create an unset
            // one, which would then be sent as an empty message.
            ClearNegativeZeros(*reflection.MutableMessage(&message, field), lists);
        }
    }
}

std::unique_ptr<AnyMessage> Copy(const AnyMessage& message) {
    // New gives an empty message of the same concrete type, which the caller then owns.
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
    // The copy dies on return, so the result of `use` must not point into it.
    return use(*copy);
}

/// No schema has a list of floats.
std::int32_t FloatBits(const AnyMessage& message, const FieldDescriptor* field) {
    return std::bit_cast<std::int32_t>(message.GetReflection()->GetFloat(message, field));
}

// By bits a NaN equals itself and the two zeros differ; the usual float comparison has both the
// other way round.
struct FloatsByBits : google::protobuf::util::SimpleFieldComparator {
    ComparisonResult Compare(const AnyMessage& first, const AnyMessage& second, const FieldDescriptor* field,
                             int firstIndex, int secondIndex,
                             const google::protobuf::util::FieldContext* context) override {
        if (field->type() != FieldDescriptor::TYPE_FLOAT)
            return SimpleCompare(first, second, field, firstIndex, secondIndex, context);
        return FloatBits(first, field) == FloatBits(second, field) ? SAME : DIFFERENT;
    }
};

// Keeps the low 32 bits of a hash that the standard library chooses, so the value isn't fit for
// storing or sending.
std::int32_t HashOfText(const std::string& text) {
    return static_cast<std::int32_t>(std::hash<std::string>()(text));
}

std::int32_t HashOfList(const AnyMessage& message, const FieldDescriptor* field) {
    const google::protobuf::Reflection& reflection = *message.GetReflection();
    // Unsigned, so that overflow wraps. Order counts: the list 1, 2 gives 1 * 31 + 2 = 33, the
    // list 2, 1 gives 63.
    std::uint32_t hash = 0;
    for (int i = 0; i < reflection.FieldSize(message, field); ++i) {
        hash *= 31;
        switch (field->type()) {
        case FieldDescriptor::TYPE_INT32: hash += reflection.GetRepeatedInt32(message, field, i); break;
        case FieldDescriptor::TYPE_STRING: hash += HashOfText(reflection.GetRepeatedString(message, field, i)); break;
        // Takes any other type for a message, so a schema with a list of another scalar needs its
        // own case.
        default: hash += GetHashCode(reflection.GetRepeatedMessage(message, field, i));
        }
    }
    return static_cast<std::int32_t>(hash);
}

/// Knows the field types that the schemas use. An int32 is its own hash.
std::int32_t HashOfField(const AnyMessage& message, const FieldDescriptor* field) {
    const google::protobuf::Reflection& reflection = *message.GetReflection();
    if (field->is_repeated())
        return HashOfList(message, field);
    switch (field->type()) {
    case FieldDescriptor::TYPE_INT32: return reflection.GetInt32(message, field);
    case FieldDescriptor::TYPE_INT64: {
        const std::int64_t value = reflection.GetInt64(message, field);
        // The shift binds before the XOR, folding the upper half into the lower: 4294967298 has
        // the halves 1 and 2 and gives 3.
        return static_cast<std::int32_t>(value ^ value >> 32);
    }
    case FieldDescriptor::TYPE_FLOAT: return reflection.GetFloat(message, field) == 0 ? 0 : FloatBits(message, field);
    case FieldDescriptor::TYPE_STRING: return HashOfText(reflection.GetString(message, field));
    default: return GetHashCode(reflection.GetMessage(message, field));
    }
}

} // namespace

std::string Encode(const AnyMessage& message) {
    return AsSent(message, [](const AnyMessage& sent) { return sent.SerializeAsString(); });
}

std::size_t CalculateSize(const AnyMessage& message) {
    return AsSent(message, [](const AnyMessage& sent) { return sent.ByteSizeLong(); });
}

bool Decode(AnyMessage& message, std::string_view bytes) {
    return Engine::Protobuf::Parse(message, bytes);
}

bool MergeFrom(AnyMessage& message, std::string_view bytes) {
    // The stream takes its length as an int; larger input is refused before the message is
    // touched.
    if (bytes.size() > INT_MAX)
        return false;
    google::protobuf::io::CodedInputStream input(reinterpret_cast<const std::uint8_t*>(bytes.data()),
                                                 static_cast<int>(bytes.size()));
    // Parsing can also stop without an error at a stray end-group tag, so the end of the input is
    // checked as well. Fields read before a failure stay merged.
    return message.MergeFromCodedStream(&input) && input.ConsumedEntireMessage();
}

void MergeFrom(AnyMessage& message, const AnyMessage& source) {
    // The copy leaves the source unchanged and permits merging a message into itself, which
    // protobuf forbids. Without the cleaning, a negative zero would overwrite a value in the
    // target.
    const auto copy = Copy(source);
    ClearNegativeZeros(*copy, Lists::Skip); // list entries are appended as they are
    message.MergeFrom(*copy);
}

bool Equals(const AnyMessage& first, const AnyMessage& second) {
    if (first.GetDescriptor() != second.GetDescriptor())
        return false;
    // The differencer keeps only a pointer to the comparator, which therefore has to outlive the
    // comparison.
    FloatsByBits comparator;
    google::protobuf::util::MessageDifferencer differencer;
    differencer.set_field_comparator(&comparator);
    return differencer.Compare(first, second);
}

std::int32_t GetHashCode(const AnyMessage& message) {
    const google::protobuf::Reflection& reflection = *message.GetReflection();
    std::vector<const FieldDescriptor*> fieldsSet;
    reflection.ListFields(message, &fieldsSet);

    std::int32_t hash = 1;
    // XOR makes the order of fields irrelevant, but equal hashes cancel: two int32 fields that
    // both hold 5 give 1 again. Equal codes thus don't prove equal messages.
    for (const FieldDescriptor* field : fieldsSet)
        hash ^= HashOfField(message, field);
    return hash ^ reflection.GetUnknownFields(message).field_count();
}

std::string ToString(const AnyMessage& message) {
    return AsSent(message, [](const AnyMessage& sent) {
        std::string text;
        const auto status = google::protobuf::util::MessageToJsonString(sent, &text);
        // A failed conversion yields the text of its status instead of JSON.
        return status.ok() ? text : status.ToString();
    });
}

} // namespace Protocol
