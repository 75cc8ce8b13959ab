#pragma once

#include "engine/core/Asset.h"

namespace Engine {

/// Moves, turns, scales and colours named children along key frames. Stored as JSON:
///
///     { "length": 0.6, "loop": true,             // seconds; without a length it ends with its last key
///       "tracks": [ { "target": "Body/Turret", "position": [[0, [0, 0, 0]], [0.3, [0, 0.2, 0]]], "ease": "Smooth" },
///                   { "target": "Body", "color": [[0, "#FF0000"], [0.6, "#FFFFFF"]] } ] }
///
/// A target is a path from the animated object, or the name of any descendant; "" is the object itself. A track has
/// keys [seconds, value] for any of "position", "rotation" (Euler degrees) and "scale", all local, and "color", which
/// is the field "Color" of the target's first component that has one.
class AnimationClip : public Asset {
public:
    enum class Property { Position, Rotation, Scale, Color };
    /// How a value gets from one key to the next.
    enum class Easing { Linear, Smooth, Step };

    struct Key {
        float Time;
        Vec4 Content;
    };
    struct Track {
        /// Before the first key and after the last, their values hold.
        Vec4 At(float seconds) const;

        std::string Target;
        Property Changes;
        Easing Curve;
        /// At least one, in the order of their times.
        std::vector<Key> Keys;
    };

    static void Describe(TypeBuilder<AnimationClip>& type);
    static std::shared_ptr<AnimationClip> Decode(const AssetSource& source);

    /// Throws `ContentError` or `BadCast`, naming what is wrong.
    explicit AnimationClip(const Value& json);

    /// In seconds.
    float Length() const { return m_Length; }
    bool Loops() const { return m_Loops; }
    std::span<const Track> Tracks() const { return m_Tracks; }
    /// The place in the clip after it has played for that long.
    float Wrap(double seconds) const;

private:
    std::vector<Track> m_Tracks;
    float m_Length = 0;
    bool m_Loops = false;
};

} // namespace Engine
