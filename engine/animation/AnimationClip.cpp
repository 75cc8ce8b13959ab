/*
 * Turns the JSON of a clip into tracks of timed keys and computes values from them. `Decode`
 * parses the bytes, and the constructor makes a separate track of each property that has keys,
 * checking them on the way. After that the clip doesn't change. `Wrap` turns the time played into
 * a place in the clip, and `Track::At` gives a track's value at such a place.
 */
#include "engine/animation/AnimationClip.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/render/Records.h"

#include <fmt/core.h>

#include <algorithm>

namespace Engine {

namespace {

using Property = AnimationClip::Property;
using KeySources = std::vector<std::vector<Value>>;

struct ClipSource {
    static void Describe(TypeBuilder<ClipSource>& type) {
        type.Field("class", &ClipSource::Class)
            .Field("length", &ClipSource::Length)
            .Field("loop", &ClipSource::Loop)
            .Field("tracks", &ClipSource::Tracks);
    }

    std::string Class;
    // Optional, because a given 0 differs from no length at all.
    std::optional<float> Length;
    bool Loop = false;
    std::vector<Value> Tracks;
};

struct TrackSource {
    static void Describe(TypeBuilder<TrackSource>& type) {
        type.Field("target", &TrackSource::Target)
            .Field("ease", &TrackSource::Curve)
            .Field("position", &TrackSource::Positions);
        type.Field("rotation", &TrackSource::Rotations)
            .Field("scale", &TrackSource::Scales)
            .Field("color", &TrackSource::Colors);
    }

    std::string Target;
    AnimationClip::Easing Curve = AnimationClip::Easing::Linear;
    KeySources Positions, Rotations, Scales, Colors;
};

// All properties share one type of key: vectors leave the fourth number at 0, colours keep their
// alpha there.
Vec4 ReadContent(const Value& value, Property property) {
    if (property != Property::Color)
        return {ValueAs<Vec3>(value), 0};
    const auto color = ValueAs<Color>(value);
    return {color.r, color.g, color.b, color.a};
}

AnimationClip::Track ReadTrack(const TrackSource& source, Property property, const KeySources& keys) {
    AnimationClip::Track track{source.Target, property, source.Curve};
    for (const std::vector<Value>& key : keys) {
        if (key.size() != 2)
            throw ContentError(fmt::format("a key of \"{0}\" isn't [seconds, value]", source.Target));
        const auto time = ValueAs<float>(key[0]);
        // The first key is compared with 0, so no time is negative. Equal times are allowed and
        // make a jump, as `At` takes the later of the two keys.
        if (time < (track.Keys.empty() ? 0 : track.Keys.back().Time))
            throw ContentError(fmt::format("the keys of \"{0}\" go back in time at {1}", source.Target, time));
        track.Keys.push_back({time, ReadContent(key[1], property)});
    }
    return track;
}

} // namespace

Vec4 AnimationClip::Track::At(float seconds) const {
    TARN_ASSERT(!Keys.empty(), Target);
    // The first key later than `seconds`, so the one before it is at or before that moment.
    const auto next = std::ranges::upper_bound(Keys, seconds, {}, &Key::Time);
    if (next == Keys.begin())
        return next->Content;
    const Key& last = next[-1];
    if (next == Keys.end() || Curve == Easing::Step)
        return last.Content;
    // Never divides by 0, because `next` is strictly later than `last`. With keys at 0 and 0.3,
    // 0.15 gives a share of 0.5. Smooth bends the share but keeps both ends: 0.25 becomes 0.0625 *
    // 2.5, about 0.156.
    const float share = (seconds - last.Time) / (next->Time - last.Time);
    return glm::mix(last.Content, next->Content, Curve == Easing::Smooth ? share * share * (3 - 2 * share) : share);
}

void AnimationClip::Describe(TypeBuilder<AnimationClip>& type) {
    type.Base<Asset>().Property("Length", &AnimationClip::Length).Property("Loops", &AnimationClip::Loops);
}

std::shared_ptr<AnimationClip> AnimationClip::Decode(const AssetSource& source) {
    return std::make_shared<AnimationClip>(ParseJson(source.Bytes));
}

AnimationClip::AnimationClip(const Value& json) {
    const auto clip = ReadRecord<ClipSource>(json);
    for (const Value& item : clip.Tracks) {
        const auto source = ReadRecord<TrackSource>(item);
        // A property without keys gets no track, which keeps the rule that a track has at least
        // one. The clip's length grows to the latest last key.
        const auto add = [&](Property property, const KeySources& keys) {
            if (!keys.empty())
                m_Length =
                    std::max(m_Length, m_Tracks.emplace_back(ReadTrack(source, property, keys)).Keys.back().Time);
        };
        add(Property::Position, source.Positions);
        add(Property::Rotation, source.Rotations);
        add(Property::Scale, source.Scales);
        add(Property::Color, source.Colors);
    }
    // A given length wins over the keys. If it is shorter, `Wrap` never reaches the later keys; if
    // it is longer, the last values hold until the end.
    m_Length = clip.Length.value_or(m_Length);
    m_Loops = clip.Loop;
    if (m_Length < 0)
        throw ContentError("\"length\" is negative");
}

float AnimationClip::Wrap(double seconds) const {
    // With a length of 0.6, 1.5 seconds are two full rounds and 0.3. Rounding down also brings
    // negative times into the clip: -0.1 becomes 0.5. A length of 0 can't be divided by and goes
    // to the clamp, which gives 0.
    if (m_Loops && m_Length > 0)
        return static_cast<float>(seconds - std::floor(seconds / m_Length) * m_Length);
    return std::clamp(static_cast<float>(seconds), 0.0f, m_Length);
}

} // namespace Engine
