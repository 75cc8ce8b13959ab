#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/scene/Transform.h"

namespace Engine {

/// Poses one object's children after one clip at a time. What a clip doesn't name is left to the game; what the clip
/// before it moved goes back to where it was found.
class ClipPlayer {
public:
    /// Changes to a clip, or to none, fading from the present pose over `fade` seconds. A target that isn't there is
    /// reported once and passed over.
    void Start(const std::shared_ptr<AnimationClip>& clip, Transform& root, float fade = 0);
    /// Shows the clip as it is after playing for `seconds`, and moves the fade on by `deltaTime`.
    void Pose(double seconds, float deltaTime = 0);
    /// Puts everything back at once.
    void Restore();

private:
    /// One property of one child. A rotation is a quaternion here.
    struct Channel {
        Vec4 Read() const;
        void Write(Vec4 value) const;

        /// The transform, or the component with the colour.
        Handle<Component> Target;
        AnimationClip::Property Changes;
        const FieldInfo* ColorField = nullptr;
        /// Of the present clip; null when that doesn't name it.
        const AnimationClip::Track* Follows = nullptr;
        /// Whether it is away from `Rest`.
        bool Driven = false;
        Vec4 Rest;
        Vec4 FadeStart;
    };
    /// A clip's tracks, found by name once.
    struct Binding {
        std::shared_ptr<AnimationClip> Clip;
        std::vector<std::pair<const AnimationClip::Track*, std::size_t>> Channels;
    };

    static std::optional<Channel> FindChannel(const AnimationClip::Track& track, Transform& root);
    const Binding& Bind(const std::shared_ptr<AnimationClip>& clip, Transform& root);

    std::vector<Channel> m_Channels;
    std::vector<Binding> m_Bindings;
    const AnimationClip* m_Clip = nullptr;
    float m_Fade = 0;
    float m_Faded = 0;
};

} // namespace Engine
