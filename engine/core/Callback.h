#pragma once

#include "engine/core/Object.h"

#include <array>
#include <cstring>
#include <functional>
#include <new>
#include <utility>

namespace Engine {

namespace Detail {

/// What two callbacks are compared by.
struct CallbackIdentity {
    /// The target's address, the script function's address or the closure's serial number.
    std::uintptr_t Target = 0;
    /// The bytes of the method or function pointer; for the other kinds a mark.
    std::array<std::uintptr_t, 2> Code{};

    friend bool operator==(const CallbackIdentity&, const CallbackIdentity&) = default;
};

CallbackIdentity NewClosureIdentity();

} // namespace Detail

template <class Signature>
class Callback;

/// A callable with an identity, by which timers and listener lists find, replace and remove it.
///
///     Callback<void()> a{this, &Door::Open};          // equals every other made of this target and method
///     Callback<void()> b{this, [this] { Open(); }};   // equals only its own copies
///     Callback<void()> c = [] { Log::Info("hi"); };   // the same, without an owner
///
/// It doesn't keep its target or owner alive. Once that `Object` is gone a call does nothing and answers `R{}`, as does
/// a call of an empty callback. Methods, functions and closures of up to five plain words (numbers, pointers, handles,
/// vectors) allocate nothing. One with an `Object` as its target or owner must be made and called on the main thread.
template <class R, class... Args>
class Callback<R(Args...)> {
    template <class F>
    static constexpr bool IsCallable =
        !std::same_as<std::decay_t<F>, Callback> && !std::is_member_pointer_v<std::decay_t<F>> &&
        std::is_invocable_r_v<R, std::decay_t<F>&, Args...>;

public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    Callback(const Callback&) = default;
    /// Leaves `other` empty.
    Callback(Callback&& other) noexcept { Swap(other); }
    /// The closure that it replaces goes last, so that its destructor finds this callback whole.
    Callback& operator=(Callback other) noexcept {
        Swap(other);
        return *this;
    }

    template <class T, class C, class M>
        requires std::is_invocable_r_v<R, M C::*, T*, Args...>
    Callback(T* target, M C::* method) {
        if constexpr (std::derived_from<T, Object>)
            SetOwner(target);
        auto* self = static_cast<std::conditional_t<std::is_const_v<T>, const C, C>*>(target);
        m_Identity.Target = reinterpret_cast<std::uintptr_t>(self);
        std::memcpy(m_Identity.Code.data(), &method, sizeof method);
        Store([self, method](Args... args) { return static_cast<R>((self->*method)(std::forward<Args>(args)...)); });
    }

    template <class F>
        requires IsCallable<F>
    Callback(F&& function) {
        using Plain = std::decay_t<F>;
        if constexpr (std::is_pointer_v<Plain>)
            m_Identity.Code[0] = reinterpret_cast<std::uintptr_t>(Plain{function});
        else
            m_Identity = Detail::NewClosureIdentity();
        Store(Plain(std::forward<F>(function)));
    }

    template <class F>
        requires IsCallable<F>
    Callback(const Object* owner, F&& function) : Callback(std::forward<F>(function)) {
        SetOwner(owner);
    }

    /// A callback that equals every other with the same `identity`, as those of one script function do.
    template <class F>
    static Callback Identified(const void* identity, F&& function) {
        Callback callback(std::forward<F>(function));
        callback.m_Identity = {reinterpret_cast<std::uintptr_t>(identity), {}};
        return callback;
    }

    R operator()(Args... args) const {
        if (!IsAlive())
            return R();
        return m_Invoke(*this, std::forward<Args>(args)...);
    }

    /// Whether one was given, also when its owner is gone by now.
    explicit operator bool() const { return m_Invoke != nullptr; }
    /// Whether a call would run.
    bool IsAlive() const { return m_Invoke && (!m_HasOwner || m_Owner); }
    /// The target or owner, when it is an `Object` that still lives.
    const Object* Owner() const { return m_Owner.Get(); }

    std::size_t Hash() const { return (m_Identity.Target * 0x9E3779B97F4A7C15ull >> 16) ^ m_Identity.Code[0]; }
    friend bool operator==(const Callback& a, const Callback& b) {
        // The owner tells a new object from a destroyed one at the same address.
        return a.m_Identity == b.m_Identity && a.m_Owner.Id() == b.m_Owner.Id();
    }

private:
    static constexpr std::size_t InlineSize = 5 * sizeof(void*);

    void Swap(Callback& other) noexcept {
        std::swap(m_Invoke, other.m_Invoke);
        std::swap(m_Owner, other.m_Owner);
        std::swap(m_HasOwner, other.m_HasOwner);
        std::swap(m_Inline, other.m_Inline);
        std::swap(m_Shared, other.m_Shared);
        std::swap(m_Identity, other.m_Identity);
    }

    void SetOwner(const Object* owner) {
        m_Owner = owner;
        m_HasOwner = true;
    }

    // A running call works on its own copy or share of the closure, so that it may overwrite the callback it came from.
    template <class F>
    void Store(F function) {
        // An inline closure travels as bytes. The test isn't "trivially copyable", which the vectors fail only because
        // they start as zero; what has nothing to destroy owns nothing.
        if constexpr (sizeof(F) <= InlineSize && alignof(F) <= alignof(void*) && std::is_trivially_destructible_v<F> &&
                      std::is_invocable_v<const F&, Args...>) {
            new (m_Inline) F(function);
            m_Invoke = [](const Callback& self, Args&&... args) -> R {
                const F copy = *std::launder(reinterpret_cast<const F*>(self.m_Inline));
                return static_cast<R>(copy(std::forward<Args>(args)...));
            };
        } else {
            m_Shared = std::make_shared<F>(std::move(function));
            m_Invoke = [](const Callback& self, Args&&... args) -> R {
                const std::shared_ptr<void> share = self.m_Shared;
                return static_cast<R>((*static_cast<F*>(share.get()))(std::forward<Args>(args)...));
            };
        }
    }

    R (*m_Invoke)(const Callback&, Args&&...) = nullptr;
    Handle<const Object> m_Owner;
    bool m_HasOwner = false;
    alignas(void*) unsigned char m_Inline[InlineSize]{};
    std::shared_ptr<void> m_Shared;
    Detail::CallbackIdentity m_Identity;
};

using Action = Callback<void()>;

/// A closure that runs `work` only during the present life of `owner`, which may be a pooled object:
///
///     tween.OnComplete(InThisLife(*this, [this] { Rise(); }));
template <class T, class Work>
auto InThisLife(const T& owner, Work work) {
    return [life = LifeHandle<const T>(&owner), work = std::move(work)]<class... Args>(Args&&... args)
        requires std::is_invocable_v<const Work&, Args...>
    {
        if (life)
            work(std::forward<Args>(args)...);
    };
}

} // namespace Engine

template <class Signature>
struct std::hash<Engine::Callback<Signature>> {
    std::size_t operator()(const Engine::Callback<Signature>& callback) const { return callback.Hash(); }
};
