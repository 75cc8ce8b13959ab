#pragma once

#include "engine/core/Callback.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Ease.h"

namespace Engine {

struct TweenSettings;
struct TweenState;

/// A checked reference to a running animation of one value, or to a sequence of them:
///
///     Tween::Scale(icon, Vec3(1.2f), 0.3f).SetEase(Ease::OutBounce).OnComplete({this, &Reward::Shown});
///
/// A tween plays by itself from its creation, in scaled time and with `Ease::OutQuad` unless told otherwise. It reads
/// its start value when its delay is over, and ends silently when its target is gone. Operations on one that has ended,
/// or on an empty one, do nothing. Times are in seconds.
class Tween {
public:
    enum class Axis { X, Y, Z };
    enum class Turn {
        Shortest, ///< each angle goes the short way round
        Full      ///< to the angles as they are written, beyond a full circle where needed
    };
    static constexpr int Forever = -1;

    static void Describe(TypeBuilder<Tween>& type);

    Tween() = default;

    /// Hands each value to `set`, whose owner is the target.
    static Tween Float(float from, float to, float seconds, Callback<void(float)> set);
    static Tween Move(Transform& target, Vec3 to, float seconds);
    static Tween LocalMove(Transform& target, Vec3 to, float seconds);
    /// Leaves the other two axes to others.
    static Tween Move(Transform& target, Axis axis, float to, float seconds);
    static Tween LocalMove(Transform& target, Axis axis, float to, float seconds);
    static Tween Rotate(Transform& target, Vec3 toDegrees, float seconds, Turn turn = Turn::Shortest);
    static Tween LocalRotate(Transform& target, Vec3 toDegrees, float seconds, Turn turn = Turn::Shortest);
    static Tween Scale(Transform& target, Vec3 to, float seconds);

    struct Shake {
        /// How far the first swing goes; each later one is shorter.
        float Strength = 1;
        /// Swings in a second.
        int Vibrato = 10;
        /// How far a swing may stray from going straight back, in degrees.
        float Randomness = 90;
    };
    /// A sequence that throws the target about its present local position, and ends there. It only decorates, so it
    /// draws nothing from the game's chance.
    static Tween ShakePosition(Transform& target, float seconds, Shake shake);

    /// Any float of an object, through its getter and setter.
    template <class T, class Get, class Set>
    static Tween Property(T& target, Get get, Set set, float to, float seconds) {
        return Make({&target, [&target, get] { return Vec3(std::invoke(get, target), 0, 0); }},
                    {&target, [&target, set](Vec3 value) { std::invoke(set, target, value.x); }}, {to, 0, 0}, seconds);
    }
    /// The alpha of a canvas group, or of the colour of anything that has one.
    template <class T>
    static Tween Fade(T& target, float toAlpha, float seconds) {
        if constexpr (requires { target.SetAlpha(toAlpha); }) {
            return Property(target, &T::Alpha, &T::SetAlpha, toAlpha, seconds);
        } else {
            const auto set = [](T& self, float alpha) {
                Color color = self.GetColor();
                color.a = alpha;
                self.SetColor(color);
            };
            return Property(target, [](T& self) { return self.GetColor().a; }, set, toAlpha, seconds);
        }
    }
    template <class Image>
    static Tween Fill(Image& target, float to, float seconds) {
        return Property(target, &Image::FillAmount, &Image::SetFillAmount, to, seconds);
    }
    template <class Camera>
    static Tween OrthographicSize(Camera& target, float to, float seconds) {
        return Property(target, &Camera::OrthographicSize, &Camera::SetOrthographicSize, to, seconds);
    }

    /// An empty sequence. The tweens given to it must be new and set up; from then on they follow its time.
    static Tween Sequence();
    /// At the present end of the sequence.
    Tween Append(Tween part) const;
    /// Beside what was appended last.
    Tween Join(Tween part) const;
    Tween Insert(float at, Tween part) const;
    Tween AppendInterval(float seconds) const;
    Tween AppendCallback(Action callback) const;
    Tween InsertCallback(float at, Action callback) const;

    Tween SetDelay(float seconds) const;
    /// Has no effect on a sequence: its parts keep their own.
    Tween SetEase(Ease ease) const;
    /// The end value counts from the start value.
    Tween SetRelative() const;
    /// How often it plays, each time from its start value, or `Forever` (in a sequence: once). A sequence whose
    /// tweens have all lost their targets plays no further loop.
    Tween SetLoops(int count) const;
    /// Independent of the time scale.
    Tween SetUnscaled() const;
    /// When the delay is over.
    Tween OnStart(Action callback) const;
    /// After each new value.
    Tween OnUpdate(Action callback) const;
    /// After the last value, unless it was killed.
    Tween OnComplete(Action callback) const;

    /// Ends it where it is.
    void Kill() const;
    /// Whether the tween hasn't ended.
    bool IsActive() const;
    /// Whether it is active and isn't waiting for its turn in a sequence.
    bool IsPlaying() const;

private:
    explicit Tween(TweenState& state);
    static Tween Make(Callback<Vec3()> get, Callback<void(Vec3)> set, Vec3 to, float seconds);
    /// Null once it has ended.
    TweenState* State() const;
    template <class T>
    Tween With(T TweenSettings::* member, T value) const;

    LifeHandle<TweenState> m_State;
};

void RegisterTweenTypes();

} // namespace Engine
