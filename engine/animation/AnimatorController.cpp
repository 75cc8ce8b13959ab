/*
 * Builds a state machine from JSON and checks it while reading, so that an animator can run it
 * with plain bit operations. The order is fixed: states look up clips by name, and transitions
 * look up states. Names become numbers here: a state is its place in the list, a set of states or
 * parameters is one number with a bit for each. Parameters have no list in the JSON; they are
 * collected from the transitions that name them.
 */
#include "engine/animation/AnimatorController.h"

#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/render/Records.h"

#include <fmt/core.h>

#include <algorithm>

namespace Engine {

namespace {

struct ControllerSource {
    static void Describe(TypeBuilder<ControllerSource>& type) {
        type.Field("class", &ControllerSource::Class).Field("clips", &ControllerSource::Clips);
        type.Field("states", &ControllerSource::States).Field("transitions", &ControllerSource::Transitions);
    }

    std::string Class;
    ValueMap Clips, States;
    std::vector<Value> Transitions;
};

struct TransitionSource {
    static void Describe(TypeBuilder<TransitionSource>& type) {
        using S = TransitionSource;
        type.Field("from", &S::From).Field("to", &S::To).Field("trigger", &S::Trigger).Field("if", &S::If);
        type.Field("unless", &S::Unless).Field("atEnd", &S::AtEnd).Field("fade", &S::Fade);
    }

    // A plain value, since it may be one name, a list of names or nothing.
    Value From;
    std::string To, Trigger, If, Unless;
    bool AtEnd = false;
    float Fade = 0;
};

} // namespace

void AnimatorController::Describe(TypeBuilder<AnimatorController>& type) {
    type.Base<Asset>().Method("ClipLength", &AnimatorController::ClipLength);
}

std::shared_ptr<AnimatorController> AnimatorController::Decode(const AssetSource& source) {
    // Assets are resolved before the constructor runs, because `ReadClips` tells a finished clip
    // from the JSON of one by whether the value is an object.
    return std::make_shared<AnimatorController>(ResolveAssets(ParseJson(source.Bytes), source));
}

AnimatorController::AnimatorController(const Value& json) {
    const auto source = ReadRecord<ControllerSource>(json);
    ReadClips(source.Clips);
    ReadStates(source.States);
    for (const Value& transition : source.Transitions)
        m_Transitions.push_back(ReadTransition(transition));
}

float AnimatorController::ClipLength(std::string_view name) const {
    const auto clip = std::ranges::find(m_Clips, name, &NamedClip::Name);
    return clip != m_Clips.end() ? clip->Clip->Length() : 0;
}

std::optional<std::size_t> AnimatorController::FindState(std::string_view name) const {
    const auto state = std::ranges::find(m_States, name, &NamedClip::Name);
    return state != m_States.end() ? std::optional<std::size_t>(state - m_States.begin()) : std::nullopt;
}

// The third parameter has the bit 1 << 2, so 4. The 0 for an unknown name adds nothing to a mask
// and matches nothing in one.
AnimatorController::Bits AnimatorController::FindParameter(std::string_view name) const {
    const auto parameter = std::ranges::find(m_Parameters, name);
    return parameter != m_Parameters.end() ? Bits{1} << (parameter - m_Parameters.begin()) : 0;
}

void AnimatorController::ReadClips(const ValueMap& clips) {
    for (const auto& [name, clip] : clips) {
        NamedClip& named = m_Clips.emplace_back(NamedClip{ValueAs<std::string>(name)});
        if (clip.AsObject()) {
            named.Clip = ValueAs<std::shared_ptr<AnimationClip>>(clip);
        } else {
            named.Clip = std::make_shared<AnimationClip>(clip);
            // A clip written in place is named by its key. One that came as an object keeps the
            // name it has.
            named.Clip->SetName(named.Name);
        }
    }
}

void AnimatorController::ReadStates(const ValueMap& states) {
    // A state's index is used as a shift in a number of 64 bits, so 64 states are the limit. An
    // animator enters state 0 without asking, so there must be one.
    if (states.empty() || states.size() > MostNames)
        throw ContentError(fmt::format("it needs from 1 to {0} states", MostNames));
    for (const auto& [name, clipName] : states) {
        const auto clip = std::ranges::find(m_Clips, ValueAs<std::string>(clipName), &NamedClip::Name);
        // Null is allowed and makes a state without a clip; any other name must be known.
        if (clip == m_Clips.end() && !clipName.IsNone())
            throw ContentError(fmt::format("there is no clip \"{0}\"", ValueAs<std::string>(clipName)));
        m_States.push_back({ValueAs<std::string>(name), clip != m_Clips.end() ? clip->Clip : nullptr});
    }
}

AnimatorController::Transition AnimatorController::ReadTransition(const Value& json) {
    const auto source = ReadRecord<TransitionSource>(json);
    const std::size_t to = StateNamed(source.To);
    // Parts that are left out have empty names and give 0. The trigger is also among the bits that
    // must be on: a trigger with bit 1 and a flag with bit 2 make `on` 3.
    const Bits trigger = AddParameter(source.Trigger), on = trigger | AddParameter(source.If),
               off = AddParameter(source.Unless);
    // Such a transition would hold in every frame.
    if (on == 0 && off == 0 && !source.AtEnd)
        throw ContentError(fmt::format("a transition to \"{0}\" has no condition", source.To));

    Bits from = 0;
    // Without "from", a trigger may lead into the state that is playing, since it is used up by
    // that. A flag stays on and would enter the state again each frame, so `to` is left out: for
    // state 2 that is every bit but 4. States that are listed count as they stand, `to` included.
    if (source.From.IsNone())
        from = trigger ? ~Bits{0} : ~(Bits{1} << to);
    else
        for (const Value& name : source.From.AsList() ? *source.From.AsList() : ValueList{source.From})
            from |= Bits{1} << StateNamed(ValueAs<std::string>(name));
    return {from, to, on, off, trigger, source.AtEnd, source.Fade};
}

// Throws instead of returning nothing, so callers can use the result as an index or a shift at
// once.
std::size_t AnimatorController::StateNamed(std::string_view name) const {
    const std::optional<std::size_t> state = FindState(name);
    if (!state)
        throw ContentError(fmt::format("there is no state \"{0}\"", name));
    return *state;
}

// A name used by several transitions keeps its one bit, and a flag and a trigger of the same name
// are the same parameter.
AnimatorController::Bits AnimatorController::AddParameter(const std::string& name) {
    if (!name.empty() && FindParameter(name) == 0) {
        // Checked before adding, so the highest shift is 63.
        if (m_Parameters.size() == MostNames)
            throw ContentError(fmt::format("it has more than {0} flags and triggers", MostNames));
        m_Parameters.push_back(name);
    }
    return FindParameter(name);
}

} // namespace Engine
