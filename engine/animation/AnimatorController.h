#pragma once

#include "engine/animation/AnimationClip.h"

namespace Engine {

/// The state machine that the animators of one template share. Stored as JSON:
///
///     { "class": "AnimatorController",
///       "clips": { "Tank_Idle_Ani": { ...a clip... }, "Tank_Die_Ani": {"asset": "asset_Burst"} },
///       "states": { "idle": "Tank_Idle_Ani", "die": "Tank_Die_Ani", "wait": null },      // it begins in the first
///       "transitions": [ { "to": "die", "trigger": "die" },
///                        { "from": ["idle", "wait"], "to": "run", "if": "move", "fade": 0.1 } ] }
///
/// The first transition whose conditions all hold is taken: "trigger" is set, the flag "if" is on, the flag "unless" is
/// off, and with "atEnd": true the clip has played through. Without "from" it leaves any state; only a trigger leads
/// from there into the state that is playing. "fade" is in seconds. Flags and triggers exist by being named here.
class AnimatorController : public Asset {
public:
    /// Of states, and of flags and triggers together, so that a set of them is one number.
    static constexpr std::size_t MostNames = 64;
    using Bits = std::uint64_t;

    struct NamedClip {
        std::string Name;
        std::shared_ptr<AnimationClip> Clip;
    };
    struct Transition {
        Bits From;
        std::size_t To;
        /// The parameters that must be on, those that must be off, and the one that it uses up.
        Bits On, Off, Trigger;
        bool AtEnd;
        float Fade;
    };

    static void Describe(TypeBuilder<AnimatorController>& type);
    static std::shared_ptr<AnimatorController> Decode(const AssetSource& source);

    /// Throws `ContentError` or `BadCast`, naming what is wrong.
    explicit AnimatorController(const Value& json);

    std::span<const NamedClip> Clips() const { return m_Clips; }
    /// In seconds; 0 when there is no such clip.
    float ClipLength(std::string_view name) const;
    /// At least one. A state's clip may be null.
    std::span<const NamedClip> States() const { return m_States; }
    std::optional<std::size_t> FindState(std::string_view name) const;
    std::span<const Transition> Transitions() const { return m_Transitions; }
    /// The bit of a flag or trigger; 0 when there is none of that name.
    Bits FindParameter(std::string_view name) const;

private:
    void ReadClips(const ValueMap& clips);
    void ReadStates(const ValueMap& states);
    Transition ReadTransition(const Value& json);
    std::size_t StateNamed(std::string_view name) const;
    Bits AddParameter(const std::string& name);

    std::vector<NamedClip> m_Clips;
    std::vector<NamedClip> m_States;
    std::vector<Transition> m_Transitions;
    std::vector<std::string> m_Parameters;
};

} // namespace Engine
