/*
 * Plays tweens and sequences from one Player, whose Step runs in the loop's tween phase. It adds
 * the frame's time to each running state that isn't a part and brings it there with PlayTo; a
 * sequence passes its own time on to its parts, less their start. The methods of `Tween` only
 * write settings into the state, which take effect when a later step plays it. States are reused:
 * one that has ended is emptied after the step's loop and begins a new life. Callbacks may make,
 * kill or extend tweens in the middle of a step, so much of the order here serves to survive that.
 */
#include "engine/tween/Tween.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"

#include <algorithm>
#include <cmath>
#include <deque>

namespace Engine {

/// What is set anew for each use of a `TweenState`.
struct TweenSettings {
    /// One-number tweens use x. Both are empty in a sequence.
    Callback<Vec3()> Get;
    Callback<void(Vec3)> Set;
    /// Of `Tween::Float`, in place of the two above.
    Callback<void(float)> SetFloat;
    Action OnStart, OnUpdate, OnComplete;
    Vec3 From, To;
    /// Of one loop.
    float Duration = 0;
    float Delay = 0;
    /// Where `Join` puts its part.
    float LastAppended = 0;
    // Includes the delay. It grows only in a state that plays by itself; a part gets its time from
    // its sequence.
    double Elapsed = 0;
    int Loops = 1;
    // The loops a sequence has finished. A single tween works out its loop from the time instead.
    int Loop = 0;
    Ease Curve = Ease::OutQuad;
    bool IsSequence = false;
    bool IsRelative = false;
    bool IsUnscaled = false;
    bool TakesShortWay = false;
    /// A sequence plays it.
    bool IsPart = false;
    bool HasStarted = false;
    // Stays set until the state is recycled. A part that has merely played to its end doesn't set
    // it, as it may be played again.
    bool HasEnded = false;
};

struct TweenState : Object, TweenSettings {
    /// A tween or a callback in a sequence.
    struct Part {
        // In seconds from the start of the sequence's loop.
        float At;
        TweenState* Inner;
        Action Call;
        bool IsDone = false;
    };

    /// In order of their start.
    std::vector<Part> Parts;
};

namespace {

/// Sums of frame times miss round durations by this much.
constexpr double Slack = 1e-5;

/// Ends it with all its parts.
void End(TweenState& state) {
    state.HasEnded = true;
    for (const TweenState::Part& part : state.Parts)
        if (part.Inner)
            End(*part.Inner);
}

/// False once it was killed or its target is gone, which each of its callbacks may bring about.
bool GoesOn(TweenState& state) {
    // A single tween has only one of the two setters, so one that is alive is enough. The result
    // is kept in `HasEnded`, so a tween that lost its target doesn't come back.
    state.HasEnded |= !(state.IsSequence || state.Set.IsAlive() || state.SetFloat.IsAlive());
    return !state.HasEnded;
}

/// Whether its target is gone; for a sequence, whether it had tweens and all have lost theirs.
bool IsOrphaned(TweenState& state) {
    // A sequence made only of callbacks has no target to lose and is never orphaned this way, so
    // it can loop on.
    if (!GoesOn(state))
        return true;
    bool hadTweens = false;
    for (const TweenState::Part& part : state.Parts) {
        if (part.Inner && !IsOrphaned(*part.Inner))
            return false;
        hadTweens |= part.Inner != nullptr;
    }
    return hadTweens;
}

void Write(const TweenState& state, Vec3 value) {
    state.Set(value);
    state.SetFloat(value.x);
}

// Owns all states. The deque grows only at its end, which leaves the addresses of its elements
// valid, so the lists, the parts and the handles can point into it. A state in use is reached
// through `m_Running` or, once it has become a part, through its sequence; the others wait in
// `m_Free`.
class Player {
public:
    Player() { Loop::Add(Phase::Tweens, {this, &Player::Step}); }

    TweenState& Take() {
        if (m_Free.empty())
            m_Free.push_back(&m_All.emplace_back());
        TweenState& state = *m_Running.emplace_back(m_Free.back());
        m_Free.pop_back();
        return state;
    }

    /// Gives a sequence the list of an ended one. Any state may become a sequence, so lists that stayed with their
    /// states would be made again and again.
    void LendParts(TweenState& sequence) {
        if (sequence.Parts.capacity() > 0 || m_SpareParts.empty())
            return;
        sequence.Parts = std::move(m_SpareParts.back());
        m_SpareParts.pop_back();
    }

private:
    void Step() {
        // By index, since a callback that makes a tween lets `m_Running` grow and may move its
        // storage.
        for (std::size_t i = 0, count = m_Running.size(); i < count; ++i) { // those made meanwhile start next frame
            TweenState& state = *m_Running[i];
            if (state.IsPart)
                continue;
            state.Elapsed += state.IsUnscaled ? Time::UnscaledDeltaTime() : Time::DeltaTime();
            // A callback may have killed the tween although PlayTo returns false, so the result is
            // added to the mark and doesn't replace it. If the guard reports a failure, the tween
            // ends and isn't tried again in the next frame.
            if (!Log::Guard([&] { state.HasEnded |= PlayTo(state, state.Elapsed); }))
                state.HasEnded = true;
        }
        // Parts must leave the list before anything is recycled. Recycling a sequence also clears
        // `IsPart` in its parts and frees them; one still listed here would then be running and
        // free at once.
        std::erase_if(m_Running, [](const TweenState* state) { return state->IsPart; });
        std::erase_if(m_Running, [this](TweenState* state) { return state->HasEnded && (Recycle(*state), true); });
    }

    void Recycle(TweenState& state) {
        for (const TweenState::Part& part : state.Parts)
            if (part.Inner)
                Recycle(*part.Inner);
        // Clearing keeps the capacity, which is what LendParts hands to the next sequence.
        if (state.Parts.capacity() > 0)
            m_SpareParts.emplace_back(std::exchange(state.Parts, {})).clear();
        // Also lets go of the callbacks. `HasEnded` is false again after this, so only the new
        // life tells a `Tween` of the former use from one of the next.
        static_cast<TweenSettings&>(state) = {};
        state.BeginNewLife();
        m_Free.push_back(&state);
    }

    /// Brings the tween to `time` since its creation; true when there is nothing more to play.
    static bool PlayTo(TweenState& state, double time) {
        if (!GoesOn(state))
            return true;
        // From here on the time counts from the end of the delay and is a little ahead. With a
        // duration of 0.3, frames that add up to 0.299995 already count as the end.
        time += Slack - state.Delay;
        if (time < 0)
            return false;
        if (!state.HasStarted)
            Start(state);

        // With a duration of 0.5 and 3 loops, a time of 1.2 gives loop 2 and 0.2 within it; at 1.5
        // it is over, still in loop 2 and at its full 0.5. The slack is taken off again for the
        // place in the loop, and just before a border that would fall below 0. Without a duration
        // it is over at once, even with `Forever`.
        bool isOver = state.Duration <= 0 || (state.Loops != Tween::Forever && time >= state.Duration * state.Loops);
        const int loop = isOver ? std::max(state.Loops - 1, 0) : static_cast<int>(time / state.Duration);
        const double inLoop = isOver ? state.Duration : std::max(time - Slack - double{state.Duration} * loop, 0.0);
        if (state.IsSequence) {
            const float duration = state.Duration;
            // A long frame may pass several loops. Each is played to its end and rewound, so none
            // of its callbacks is left out.
            for (; state.Loop < loop && !state.HasEnded; ++state.Loop) {
                PlayParts(state, state.Duration);
                Rewind(state);
                state.HasEnded |= IsOrphaned(state);
            }
            PlayParts(state, inLoop);
            isOver &= state.Duration == duration; // else one of its callbacks has added to it
        } else if (GoesOn(state)) {
            const float progress = isOver ? 1 : Eased(state.Curve, static_cast<float>(inLoop / state.Duration));
            // The last value is `To` itself, free of rounding.
            Write(state, isOver ? state.To : state.From + (state.To - state.From) * progress);
        }
        if (GoesOn(state))
            state.OnUpdate();
        if (isOver && GoesOn(state)) {
            // Marked before the callback, so that the tween already counts as inactive inside it.
            state.HasEnded = !state.IsPart; // a part plays again in the sequence's next loop
            state.OnComplete();
        }
        return isOver;
    }

    // Runs once in a use, since Rewind leaves `HasStarted` alone: later loops keep the same
    // `From`, and `To` isn't shifted twice. OnStart comes before the start value is read, so it
    // can still change that value. On the short way from 350 to 10 degrees the remainder of -340
    // is 20, and `To` becomes 370.
    static void Start(TweenState& state) {
        state.HasStarted = true;
        state.OnStart();
        if (state.Get)
            state.From = state.Get();
        if (state.IsRelative)
            state.To += state.From;
        else if (state.TakesShortWay)
            for (int axis = 0; axis < 3; ++axis)
                state.To[axis] = state.From[axis] + std::remainder(state.To[axis] - state.From[axis], 360.0f);
    }

    static void PlayParts(TweenState& sequence, double time) {
        // By index, and the mark first: a callback may add parts, also before its own.
        for (std::size_t i = 0; i < sequence.Parts.size() && !sequence.HasEnded; ++i) {
            // The parts are sorted by start, so no later one is due either.
            if (sequence.Parts[i].At > time + Slack)
                break;
            if (std::exchange(sequence.Parts[i].IsDone, true))
                continue;
            // A copy, because the callbacks may add parts and so move the list's storage.
            const TweenState::Part part = sequence.Parts[i];
            part.Call();
            // A part that isn't over loses its mark and is played again next time. It is looked up
            // by its tween, which occurs only once, because its index may have shifted.
            if (part.Inner && !PlayTo(*part.Inner, time - part.At))
                std::ranges::find(sequence.Parts, part.Inner, &TweenState::Part::Inner)->IsDone = false;
        }
    }

    /// Last part first, so that each value ends up where its first tween found it.
    static void Rewind(TweenState& sequence) {
        for (std::size_t i = sequence.Parts.size(); i-- > 0;) {
            sequence.Parts[i].IsDone = false;
            TweenState* inner = sequence.Parts[i].Inner;
            // One that hasn't started has no start value to write back yet.
            if (!inner || !inner->HasStarted || inner->HasEnded)
                continue;
            inner->Loop = 0;
            Write(*inner, inner->From);
            Rewind(*inner);
        }
    }

    std::deque<TweenState> m_All;
    std::vector<TweenState*> m_Free;
    std::vector<std::vector<TweenState::Part>> m_SpareParts;
    /// In order of creation, so that the later of two tweens of one value wins.
    std::vector<TweenState*> m_Running;
};

// The sequence grows only if the part reaches past its end: with a duration of 1, a part of 0.5 at
// 0.8 makes it 1.3. Parts with the same start stay in the order they were added, as the new one
// goes behind its equals.
void AddPart(TweenState& sequence, TweenState::Part part, float length) {
    Immortal<Player>().LendParts(sequence);
    sequence.Duration = std::max(sequence.Duration, part.At + length);
    const auto place = std::ranges::upper_bound(sequence.Parts, part.At, {}, &TweenState::Part::At);
    sequence.Parts.insert(place, std::move(part));
}

// Each write reads the whole vector afresh and replaces one number, so tweens on X and Y of one
// target can run side by side. The axis serves as the index, which relies on the order X, Y, Z.
template <Vec3 (Transform::*Get)() const, void (Transform::*Set)(Vec3)>
Tween AlongAxis(Transform& target, Tween::Axis axis, float to, float seconds) {
    const auto index = static_cast<int>(axis);
    const auto get = [index](Transform& self) { return (self.*Get)()[index]; };
    const auto set = [index](Transform& self, float value) {
        Vec3 position = (self.*Get)();
        position[index] = value;
        (self.*Set)(position);
    };
    return Tween::Property(target, get, set, to, seconds);
}

} // namespace

Tween::Tween(TweenState& state) : m_State(&state) {}

// An ended state stays in place until the step has recycled it, so a valid handle alone doesn't
// mean that the tween still runs.
TweenState* Tween::State() const {
    TweenState* state = m_State.Get();
    return state && !state->HasEnded ? state : nullptr;
}

template <class T>
Tween Tween::With(T TweenSettings::* member, T value) const {
    if (TweenState* state = State())
        state->*member = std::move(value);
    return *this;
}

Tween Tween::Make(Callback<Vec3()> get, Callback<void(Vec3)> set, Vec3 to, float seconds) {
    TweenState& state = Immortal<Player>().Take();
    state.Get = std::move(get);
    state.Set = std::move(set);
    state.To = to;
    // Written so that a negative length and a NaN both become 0.
    state.Duration = seconds > 0 ? seconds : 0;
    return Tween(state);
}

// Without a getter, Start leaves `From` as it is set here.
Tween Tween::Float(float from, float to, float seconds, Callback<void(float)> set) {
    return Make({}, {}, {to, 0, 0}, seconds)
        .With(&TweenSettings::From, Vec3(from, 0, 0))
        .With(&TweenSettings::SetFloat, std::move(set));
}

Tween Tween::Move(Transform& target, Vec3 to, float seconds) {
    return Make({&target, &Transform::Position}, {&target, &Transform::SetPosition}, to, seconds);
}

Tween Tween::LocalMove(Transform& target, Vec3 to, float seconds) {
    return Make({&target, &Transform::LocalPosition}, {&target, &Transform::SetLocalPosition}, to, seconds);
}

Tween Tween::Move(Transform& target, Axis axis, float to, float seconds) {
    return AlongAxis<&Transform::Position, &Transform::SetPosition>(target, axis, to, seconds);
}

Tween Tween::LocalMove(Transform& target, Axis axis, float to, float seconds) {
    return AlongAxis<&Transform::LocalPosition, &Transform::SetLocalPosition>(target, axis, to, seconds);
}

// From 0 to 720 degrees, `Turn::Full` makes two turns, while `Turn::Shortest` finds a remainder of
// 0 and doesn't move.
Tween Tween::Rotate(Transform& target, Vec3 toDegrees, float seconds, Turn turn) {
    return Make({&target, &Transform::EulerAngles}, {&target, &Transform::SetEulerAngles}, toDegrees, seconds)
        .With(&TweenSettings::TakesShortWay, turn == Turn::Shortest);
}

Tween Tween::LocalRotate(Transform& target, Vec3 toDegrees, float seconds, Turn turn) {
    return Make({&target, &Transform::LocalEulerAngles}, {&target, &Transform::SetLocalEulerAngles}, toDegrees, seconds)
        .With(&TweenSettings::TakesShortWay, turn == Turn::Shortest);
}

Tween Tween::Scale(Transform& target, Vec3 to, float seconds) {
    return Make({&target, &Transform::LocalScale}, {&target, &Transform::SetLocalScale}, to, seconds);
}

Tween Tween::ShakePosition(Transform& target, float seconds, Shake shake) {
    const auto stray = [&shake] { return Random::Decoration::Range(-shake.Randomness, shake.Randomness); };
    // At least 2, as the reach is divided by one less. Ten swings a second over 0.5 seconds make
    // 5, with 1, 0.75, 0.5, 0.25 and 0 of the strength, so the last one leads back to `rest`.
    const int swings = std::max(2, static_cast<int>(static_cast<float>(shake.Vibrato) * seconds));
    const Vec3 rest = target.LocalPosition();
    const Tween sequence = Sequence();
    float angle = Random::Decoration::Range(0.0f, 360.0f);
    for (int swing = 0; swing < swings; ++swing) {
        const float reach = shake.Strength * static_cast<float>(swings - 1 - swing) / static_cast<float>(swings - 1);
        const Quat tilt = AngleAxis(stray(), AxisUp);
        const Vec3 direction = tilt * (AngleAxis(angle, AxisForward) * AxisRight);
        sequence.Append(LocalMove(target, rest + direction * reach, seconds / static_cast<float>(swings)));
        angle += 180 + stray();
    }
    return sequence;
}

// Its duration grows as parts are added. One that is still empty when it is first played is over
// at once.
Tween Tween::Sequence() {
    return Make({}, {}, {}, 0).With(&TweenSettings::IsSequence, true);
}

// If the sequence has ended, the part stays a tween of its own and plays by itself. A sequence
// that is a part takes no more parts, since its length has already been counted in the outer one;
// this also rules out circles.
Tween Tween::Insert(float at, Tween part) const {
    TweenState* sequence = State();
    TweenState* inner = part.State();
    if (!sequence || !inner)
        return *this;
    if (!sequence->IsSequence || sequence->IsPart || inner->IsPart || inner == sequence)
        throw std::invalid_argument("Only a sequence takes parts, and each tween can be a part once");
    inner->IsPart = true;
    // The sequence needs a finite length, and `Forever` is negative. A delay of 0.2 and 3 loops of
    // 0.5 take up 1.7 seconds. This is worked out once, so later changes to the part don't move
    // the sequence's end.
    inner->Loops = std::max(inner->Loops, 1);
    AddPart(*sequence, {at, inner, {}}, inner->Delay + inner->Duration * static_cast<float>(inner->Loops));
    return *this;
}

// The empty interval moves `LastAppended` to the present end, and Join puts the part there. After
// a part of 1 second with one of 2 joined to it, the next is appended at 2.
Tween Tween::Append(Tween part) const {
    return AppendInterval(0).Join(part);
}

Tween Tween::Join(Tween part) const {
    return State() ? Insert(State()->LastAppended, part) : *this;
}

Tween Tween::AppendInterval(float seconds) const {
    if (TweenState* sequence = State()) {
        // The start of the interval, so a Join right after it runs beside the pause and not behind
        // it.
        sequence->LastAppended = sequence->Duration;
        sequence->Duration += seconds;
    }
    return *this;
}

Tween Tween::AppendCallback(Action callback) const {
    return State() ? AppendInterval(0).InsertCallback(State()->Duration, std::move(callback)) : *this;
}

// Has no length, but a time past the end still makes the sequence longer.
Tween Tween::InsertCallback(float at, Action callback) const {
    if (TweenState* sequence = State())
        AddPart(*sequence, {at, nullptr, std::move(callback)}, 0);
    return *this;
}

Tween Tween::SetDelay(float seconds) const {
    return With(&TweenSettings::Delay, seconds > 0 ? seconds : 0.0f);
}

Tween Tween::SetEase(Ease ease) const {
    return With(&TweenSettings::Curve, ease);
}

Tween Tween::SetRelative() const {
    return With(&TweenSettings::IsRelative, true);
}

// Any negative count means `Forever`, and 0 plays once.
Tween Tween::SetLoops(int count) const {
    return With(&TweenSettings::Loops, count < 0 ? Forever : std::max(count, 1));
}

Tween Tween::SetUnscaled() const {
    return With(&TweenSettings::IsUnscaled, true);
}

Tween Tween::OnStart(Action callback) const {
    return With(&TweenSettings::OnStart, std::move(callback));
}

Tween Tween::OnUpdate(Action callback) const {
    return With(&TweenSettings::OnUpdate, std::move(callback));
}

Tween Tween::OnComplete(Action callback) const {
    return With(&TweenSettings::OnComplete, std::move(callback));
}

void Tween::Kill() const {
    if (TweenState* state = State())
        End(*state);
}

bool Tween::IsActive() const {
    return State() != nullptr;
}

// A tween of its own counts as playing even during its delay. A part counts from its start until
// the whole sequence has ended, also when it is over itself.
bool Tween::IsPlaying() const {
    return IsActive() && (!State()->IsPart || State()->HasStarted);
}

void Tween::Describe(TypeBuilder<Tween>& type) {
    using ToPoint = Tween (*)(Transform&, Vec3, float);
    // The casts choose between the overloads. A function pointer carries no default argument,
    // hence the lambda for LocalRotate, which turns `Full` here although the C++ default is
    // `Shortest`.
    type.Static("Float", &Tween::Float)
        .Static("Move", static_cast<ToPoint>(&Tween::Move))
        .Static("LocalMove", static_cast<ToPoint>(&Tween::LocalMove))
        .Static("LocalRotate",
                [](Transform& target, Vec3 to, float seconds) { return LocalRotate(target, to, seconds, Turn::Full); })
        .Static("Scale", &Tween::Scale)
        .Static("Sequence", &Tween::Sequence)
        .Method("Append", &Tween::Append)
        .Method("Join", &Tween::Join)
        .Method("Insert", &Tween::Insert)
        .Method("AppendInterval", &Tween::AppendInterval)
        .Method("AppendCallback", &Tween::AppendCallback)
        .Method("SetDelay", &Tween::SetDelay)
        .Method("SetEase", &Tween::SetEase)
        .Method("SetRelative", &Tween::SetRelative)
        .Method("SetLoops", &Tween::SetLoops)
        .Method("SetUnscaled", &Tween::SetUnscaled)
        .Method("OnComplete", &Tween::OnComplete)
        .Method("Kill", &Tween::Kill)
        .Property("IsActive", &Tween::IsActive);
}

void RegisterTweenTypes() {
    Register<Tween>();
    DescribeEnum<Ease>({{"Linear", Ease::Linear},
                        {"OutQuad", Ease::OutQuad},
                        {"OutSine", Ease::OutSine},
                        {"OutCubic", Ease::OutCubic},
                        {"OutCirc", Ease::OutCirc},
                        {"OutBounce", Ease::OutBounce}});
}

} // namespace Engine
