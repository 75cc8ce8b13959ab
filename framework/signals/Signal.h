#pragma once

#include "framework/signals/BaseSignal.h"

namespace LumoFramework {

namespace Detail {

/// How a listener receives an argument.
template <class T>
using Heard = std::conditional_t<std::is_scalar_v<T>, T, const T&>;
/// Whether a copy costs nothing.
template <class T>
concept Light = std::is_trivially_destructible_v<T>;
/// How a poster gives it: a text as a view, so that a literal costs no allocation.
template <class T>
using Posted =
    std::conditional_t<std::same_as<T, std::string>, std::string_view, std::conditional_t<Light<T>, T, const T&>>;

/// The class that a pointer or handle refers to; any other type itself.
template <class T>
struct Referred : std::remove_cv<std::remove_pointer_t<T>> {};
template <class T>
struct Referred<Engine::Handle<T>> : std::remove_cv<T> {};
template <class T>
struct Referred<Engine::LifeHandle<T>> : std::remove_cv<T> {};
template <class T>
struct Referred<std::shared_ptr<T>> : std::remove_cv<T> {};

} // namespace Detail

/// A typed event. Each is a class of its own, whose one object the injector keeps:
///
///     struct HeroMoveSignal : Signal<Engine::Vec3, Engine::Quat> {};
///
///     InjectorFactory::ToSingleton<HeroMoveSignal>()->AddListener({this, &Rig::OnHeroMove});
///     CommandChannel::GetInstance().PostCommand<HeroMoveSignal>(position, rotation);
///
/// Arguments are values, because a later command of a sequence may read them frames afterwards: name a scene object by
/// `Handle`, a shared one by `shared_ptr`; a plain pointer does where nobody reads it after the dispatch. Nothing is
/// caught: an exception ends the dispatch and reaches the poster.
template <class... Args>
class Signal : public BaseSignal {
public:
    using Tuple = std::tuple<Args...>;
    using Handler = Engine::Callback<void(Detail::Heard<Args>...)>;

    static void Describe(Engine::TypeBuilder<Signal>& type) { type.template Base<BaseSignal>(); }

    /// A callback that is added twice is called twice.
    void AddListener(Handler callback) { Listener.Add(std::move(callback)); }
    /// For the next dispatch only; can't be removed.
    void AddOnce(Handler callback) { OnceListener.Add(std::move(callback)); }
    /// Removes the last-added equal callback. A running dispatch still calls it.
    void RemoveListener(const Handler& callback) { Listener.Remove(callback); }

    /// Order of hearing: lasting listeners, one-shot listeners, untyped listeners (mapped commands among them).
    /// All get copies, so a listener may change or destroy what the poster took its arguments from.
    void Dispatch(Detail::Posted<Args>... args) {
        if constexpr ((Detail::Light<Args> && ...)) {
            CallListeners(args...);
            if (!BaseListener.IsEmpty() || !OnceBaseListener.IsEmpty())
                BaseSignal::Dispatch(Payload::Of<Tuple>(args...));
        } else {
            const Payload payload = Payload::Of<Tuple>(args...);
            std::apply([this](const Args&... owned) { CallListeners(owned...); }, payload.As<Tuple>());
            BaseSignal::Dispatch(payload);
        }
    }

    std::vector<const Engine::Type*> GetTypes() const override {
        return {&Engine::TypeOf<typename Detail::Referred<Args>::type>()...};
    }

    Engine::Event<Detail::Heard<Args>...> Listener;
    Engine::Event<Detail::Heard<Args>...> OnceListener;

private:
    void CallListeners(Detail::Heard<Args>... args) {
        Listener(args...);
        Detail::CallOnce(OnceListener, args...);
    }
};

// Scripts reach the typed side of these two.
template <>
void Signal<>::Describe(Engine::TypeBuilder<Signal<>>& type);
template <>
void Signal<std::string>::Describe(Engine::TypeBuilder<Signal<std::string>>& type);

} // namespace LumoFramework
