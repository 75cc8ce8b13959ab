#pragma once

#include "engine/core/Convert.h"

#include <tuple>

namespace LumoFramework {

namespace Detail {

/// The counted storage of one dispatch's arguments.
class ArgumentPack {
public:
    virtual Engine::ValueList Values() const = 0;
    virtual std::size_t Count() const = 0;
    /// Lets go of the arguments and waits for another dispatch.
    virtual void Recycle() = 0;

    int Holders = 0;

protected:
    ~ArgumentPack() = default;
};

template <class Tuple>
class TuplePack final : public ArgumentPack {
public:
    static TuplePack& Take() { return s_Idle ? *std::exchange(s_Idle, s_Idle->m_NextIdle) : *new TuplePack; }

    Engine::ValueList Values() const override {
        return std::apply([](const auto&... item) { return Engine::ValueList{Engine::ToValue(item)...}; }, Items);
    }
    std::size_t Count() const override { return std::tuple_size_v<Tuple>; }
    void Recycle() override {
        std::apply([](auto&... item) { (Empty(item), ...); }, Items);
        m_NextIdle = std::exchange(s_Idle, this);
    }

    Tuple Items;

private:
    /// Texts and lists keep their room, unless it is a download's worth.
    template <class T>
    static void Empty(T& item) {
        if constexpr (requires { item.capacity(); }) {
            item.clear();
            if (item.capacity() > 1024)
                item.shrink_to_fit();
        } else {
            item = T{};
        }
    }

    /// Packs are never freed: there are as many as were ever in use at once.
    static inline TuplePack* s_Idle = nullptr;
    TuplePack* m_NextIdle = nullptr;
};

} // namespace Detail

/// What a firing hands to untyped listeners and commands: nothing, a signal's arguments, or any value (an event, a
/// script's list of arguments). It owns its content, which copies share; making one allocates nothing once warm.
class Payload {
public:
    Payload() = default;
    Payload(Engine::Value value) : m_Value(std::move(value)) {}
    Payload(const Payload& other) : m_Value(other.m_Value) { Hold(other.m_Pack); }
    Payload& operator=(const Payload& other) {
        m_Value = other.m_Value;
        Hold(other.m_Pack);
        return *this;
    }
    ~Payload() { Hold(nullptr); }

    /// The arguments as a `Tuple`.
    template <class Tuple, class... Args>
    static Payload Of(const Args&... args) {
        Payload payload;
        if constexpr (sizeof...(Args) > 0)
            payload.TakePack<Tuple>() = std::tie(args...);
        return payload;
    }

    /// The number of arguments; 0 for what is no list.
    std::size_t Count() const;
    /// The arguments as a list, the value itself, or none.
    Engine::Value AsValue() const;

    /// The arguments, valid as long as this payload is unchanged. Those that came in another form are converted, a
    /// missing one counting as none; throws `BadCast` when they don't fit.
    template <class Tuple>
    const Tuple& As() const {
        if (const auto* pack = dynamic_cast<const Detail::TuplePack<Tuple>*>(m_Pack))
            return pack->Items;
        m_Value = AsValue();
        auto values = Engine::ValueAs<Engine::ValueList>(m_Value);
        values.resize(std::tuple_size_v<Tuple>);
        Tuple converted;
        std::apply(
            [value = values.begin()]<class... T>(T&... item) mutable { ((item = Engine::ValueAs<T>(*value++)), ...); },
            converted);
        return TakePack<Tuple>() = std::move(converted);
    }

private:
    template <class Tuple>
    Tuple& TakePack() const {
        auto& pack = Detail::TuplePack<Tuple>::Take();
        Hold(&pack);
        return pack.Items;
    }

    void Hold(Detail::ArgumentPack* pack) const {
        if (pack)
            ++pack->Holders;
        if (Detail::ArgumentPack* old = std::exchange(m_Pack, pack); old && --old->Holders == 0)
            old->Recycle();
    }

    // Two forms of one content; `As` fills in the one that is missing.
    mutable Engine::Value m_Value;
    mutable Detail::ArgumentPack* m_Pack = nullptr;
};

} // namespace LumoFramework

template <>
struct Engine::Convert<LumoFramework::Payload> {
    static Value To(const LumoFramework::Payload& payload) { return payload.AsValue(); }
    static bool From(const Value& value, LumoFramework::Payload& result);
};
