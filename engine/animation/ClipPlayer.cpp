/*
 * Plays clips by writing their values into shared channels, one for each pair of target and
 * property. `Start` binds a clip's tracks to channels, then notes in each where its fade begins
 * and, if it was at rest, the value to give back later. `Pose` blends each driven channel toward
 * its track, or toward that rest value when the present clip has none for it, and then lets it go.
 */
#include "engine/animation/ClipPlayer.h"

#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"

#include <fmt/core.h>

#include <algorithm>

namespace Engine {

namespace {

using Property = AnimationClip::Property;

Vec4 PartsOf(Quat rotation) {
    return {rotation.x, rotation.y, rotation.z, rotation.w};
}

} // namespace

Vec4 ClipPlayer::Channel::Read() const {
    switch (Changes) {
    case Property::Position: return {Target->GetTransform().LocalPosition(), 0};
    case Property::Rotation: return PartsOf(Target->GetTransform().LocalRotation());
    case Property::Scale: return {Target->GetTransform().LocalScale(), 0};
    case Property::Color: break;
    }
    const Color color = *ColorField->Get(static_cast<Object*>(Target.Get())).If<Color>();
    return {color.r, color.g, color.b, color.a};
}

void ClipPlayer::Channel::Write(Vec4 value) const {
    Component* target = Target.Get();
    if (!target)
        return;
    switch (Changes) {
    case Property::Position: return target->GetTransform().SetLocalPosition(value);
    case Property::Rotation:
        // `Quat` takes w first, while `Vec4` keeps it last. Mixing two unit quaternions part by
        // part gives a shorter one, hence the normalizing.
        return target->GetTransform().SetLocalRotation(glm::normalize(Quat(value.w, value.x, value.y, value.z)));
    case Property::Scale: return target->GetTransform().SetLocalScale(value);
    case Property::Color:
        return ColorField->Set(static_cast<Object*>(target), Color{value.r, value.g, value.b, value.a});
    }
}

void ClipPlayer::Start(const std::shared_ptr<AnimationClip>& clip, Transform& root, float fade) {
    m_Clip = clip.get();
    m_Fade = fade;
    m_Faded = 0;
    for (Channel& channel : m_Channels)
        channel.Follows = nullptr;
    if (clip)
        for (const auto& [track, index] : Bind(clip, root).Channels)
            m_Channels[index].Follows = track;

    for (Channel& channel : m_Channels) {
        if (!channel.Target || !(channel.Driven || channel.Follows))
            continue;
        channel.FadeStart = channel.Read();
        // Only a channel at rest notes a new `Rest`. One that is still driven holds an animated
        // value, which would otherwise become the place to return to.
        if (!channel.Driven)
            channel.Rest = channel.FadeStart;
        channel.Driven = true;
    }
}

void ClipPlayer::Pose(double seconds, float deltaTime) {
    m_Faded = std::min(m_Faded + deltaTime, m_Fade);
    // Without a fade both are 0, so the division by `m_Fade` below is never reached. With a fade
    // of 0.5 and steps of 0.2 the weights are 0.4 and 0.8, and the third call writes the goal
    // itself.
    const bool fading = m_Faded < m_Fade;
    const float time = m_Clip ? m_Clip->Wrap(seconds) : 0;
    for (Channel& channel : m_Channels) {
        if (!channel.Driven)
            continue;
        const bool turns = channel.Changes == Property::Rotation;
        Vec4 value = channel.Rest;
        if (channel.Follows)
            value = turns ? PartsOf(FromEuler(channel.Follows->At(time))) : channel.Follows->At(time);
        if (fading) {
            // A quaternion and its negative are the same turn; a negative dot product means that
            // the other sign lies nearer.
            const bool longWayRound = turns && glm::dot(value, channel.FadeStart) < 0;
            value = glm::mix(channel.FadeStart, longWayRound ? -value : value, m_Faded / m_Fade);
        }
        channel.Write(value);
        channel.Driven = channel.Follows || fading;
    }
}

void ClipPlayer::Restore() {
    m_Clip = nullptr;
    m_Fade = 0;
    for (Channel& channel : m_Channels)
        channel.Follows = nullptr;
    // With no fade and nothing followed, this writes `Rest` to each driven channel and releases
    // it.
    Pose(0);
}

std::optional<ClipPlayer::Channel> ClipPlayer::FindChannel(const AnimationClip::Track& track, Transform& root) {
    Transform* target = root.Find(track.Target);
    if (!target)
        target = root.FindDescendant(track.Target);
    if (!target)
        return {};
    if (track.Changes != Property::Color)
        return Channel{target, track.Changes};
    for (const std::unique_ptr<Component>& component : target->GetObject().Components()) {
        const FieldInfo* field = component->GetType().FindField("Color");
        if (field && field->Set && field->Get(static_cast<Object*>(component.get())).If<Color>())
            return Channel{component.get(), track.Changes, field};
    }
    return {};
}

const ClipPlayer::Binding& ClipPlayer::Bind(const std::shared_ptr<AnimationClip>& clip, Transform& root) {
    // The key is the clip alone, so one player must keep to one root. Targets that were missing
    // the first time aren't searched for again.
    if (const auto known = std::ranges::find(m_Bindings, clip, &Binding::Clip); known != m_Bindings.end())
        return *known;

    Binding& binding = m_Bindings.emplace_back(Binding{clip});
    for (const AnimationClip::Track& track : clip->Tracks()) {
        const std::optional<Channel> found = FindChannel(track, root);
        if (!found) {
            Log::Warning(fmt::format("The clip \"{0}\" finds no \"{1}\" to animate", clip->Name(), track.Target),
                         &root);
            continue;
        }
        const auto same = std::ranges::find_if(m_Channels, [&](const Channel& channel) {
            return channel.Target == found->Target && channel.Changes == found->Changes;
        });
        // Taken before `push_back`, which may invalidate `same`. Without a match it equals the
        // size: with three channels it is 3, the index the new one gets.
        binding.Channels.emplace_back(&track, same - m_Channels.begin());
        if (same == m_Channels.end())
            m_Channels.push_back(*found);
    }
    return binding;
}

} // namespace Engine
