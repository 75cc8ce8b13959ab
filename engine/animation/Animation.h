#pragma once

#include "engine/animation/Animated.h"
#include "engine/animation/ClipPlayer.h"

namespace Engine {

/// Plays one clip on its object's children, and holds the last pose. Disabled, it stops and puts them back.
/// Fields: "Clip", "PlayOnEnable".
class Animation : public Component, private Animated {
public:
    static void Describe(TypeBuilder<Animation>& type);

    const std::shared_ptr<AnimationClip>& Clip() const { return m_Clip; }
    /// Stops what plays.
    void SetClip(std::shared_ptr<AnimationClip> clip);

    /// From the beginning, unless it is playing already. Does nothing while disabled.
    void Play();
    /// Takes a playing clip back to its beginning.
    void Rewind() { m_Time = 0; }
    /// Leaves the pose as it is.
    void Stop();
    bool IsPlaying() const { return m_Playing; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Animate(float deltaTime) override;

    std::shared_ptr<AnimationClip> m_Clip;
    ClipPlayer m_Player;
    double m_Time = 0;
    bool m_PlayOnEnable = true;
    bool m_Playing = false;
    /// The player starts in the next frame, when whoever made the object has finished it.
    bool m_Started = false;
};

} // namespace Engine
