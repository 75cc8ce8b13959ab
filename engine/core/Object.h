#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <string>

namespace Engine {

class Object;
class Type;
template <class T>
class TypeBuilder;

namespace Detail {

struct HandleSlot {
    Object* Target;
    /// Grows each time the slot is given up, which cuts off the handles made before.
    std::uint32_t Generation;
};

/// The handle table. Slot 0 is always empty.
extern HandleSlot* handleSlots;

} // namespace Detail

/// The base of everything that is created by type, held by a handle or seen by scripts: scene objects, components,
/// assets, modules, commands. Handles are made and read on the main thread only.
class Object : public std::enable_shared_from_this<Object> {
public:
    static void Describe(TypeBuilder<Object>& type);

    Object() = default;
    /// A copy is another object: handles of the original don't follow it.
    Object(const Object&) noexcept : enable_shared_from_this() {}
    Object& operator=(const Object&) noexcept { return *this; }
    virtual ~Object() { Expire(); }

    /// The record of the most derived class.
    const Type& GetType() const;

    /// For logs: the full type name, unless the class knows better.
    virtual std::string ToString() const;

    /// Changes whenever a pool takes this object back or hands it out again; see `LifeHandle`.
    std::uint32_t Life() const { return m_Life; }
    void EndLife() { m_Life |= BetweenLives; }
    void BeginNewLife() { m_Life = (m_Life + 1) & ~BetweenLives; }
    /// The bit of `Life` that is set while the object lies in its pool.
    static constexpr std::uint32_t BetweenLives = 1u << 31;

    /// What a script or a `Value` must hold to keep this object alive; none when its owner alone decides.
    virtual std::shared_ptr<Object> KeepAlive() { return weak_from_this().lock(); }

    /// The part of this object that stands for it where a `type` is wanted: a scene object's component, a template's
    /// root.
    virtual Object* PartOfType(const Type&) { return nullptr; }

protected:
    /// From now on every handle of this object reads as none.
    void Expire() {
        if (m_Slot != NoSlot && m_Slot != 0)
            ReleaseSlot();
        m_Slot = 0;
    }

private:
    template <class T>
    friend class Handle;

    static constexpr std::uint32_t NoSlot = ~0u;

    std::uint32_t Slot() const { return m_Slot == NoSlot ? TakeSlot() : m_Slot; }
    std::uint32_t TakeSlot() const;
    void ReleaseSlot();

    /// Taken when the first handle is made; 0 once expired.
    mutable std::uint32_t m_Slot = NoSlot;
    std::uint32_t m_Life = 0;
};

/// Throws the error of using a handle whose object is gone.
[[noreturn]] void ThrowGone();

/// A reference that doesn't own its object and reads as none once the object is destroyed.
template <class T>
class Handle {
public:
    Handle() = default;
    Handle(std::nullptr_t) {}
    Handle(T* object) {
        if (const Object* base = object) {
            m_Slot = base->Slot();
            m_Generation = Detail::handleSlots[m_Slot].Generation;
        }
    }
    template <std::derived_from<T> U>
    Handle(const Handle<U>& other) : m_Slot(other.m_Slot), m_Generation(other.m_Generation) {}

    /// The object, or null.
    T* Get() const { return static_cast<T*>(Target()); }
    /// Throws when the object is gone.
    T& operator*() const {
        T* object = Get();
        if (!object)
            ThrowGone();
        return *object;
    }
    T* operator->() const { return &**this; }
    explicit operator bool() const { return Target() != nullptr; }

    /// Whether it ever named an object, gone or not.
    bool WasSet() const { return m_Slot != 0; }
    /// Unique for each object that ever lived, and unchanged when it goes: a key for maps.
    std::uint64_t Id() const { return std::uint64_t{m_Generation} << 32 | m_Slot; }

    /// Handles of objects that are gone equal none, and each other.
    friend bool operator==(const Handle& a, const Handle& b) { return a.Target() == b.Target(); }

private:
    template <class U>
    friend class Handle;

    Object* Target() const {
        const Detail::HandleSlot& slot = Detail::handleSlots[m_Slot];
        return slot.Generation == m_Generation ? slot.Target : nullptr;
    }

    std::uint32_t m_Slot = 0;
    std::uint32_t m_Generation = 0;
};

/// A handle to one life of a pooled object: it also reads as none from the moment the object goes back to its pool, and
/// stays so when the object is handed out again. One made of an object that lies in its pool is none from the start.
template <class T>
class LifeHandle {
public:
    LifeHandle() = default;
    LifeHandle(std::nullptr_t) {}
    LifeHandle(T* object) : m_Handle(object), m_Life(object ? object->Life() & ~Object::BetweenLives : 0) {}

    /// The object, or null.
    T* Get() const {
        T* object = m_Handle.Get();
        return object && object->Life() == m_Life ? object : nullptr;
    }
    /// Throws when that life is over.
    T& operator*() const {
        T* object = Get();
        if (!object)
            ThrowGone();
        return *object;
    }
    T* operator->() const { return &**this; }
    explicit operator bool() const { return Get() != nullptr; }
    /// Whether it ever named an object, gone or not.
    bool WasSet() const { return m_Handle.WasSet(); }

    friend bool operator==(const LifeHandle& a, const LifeHandle& b) { return a.Get() == b.Get(); }

private:
    Handle<T> m_Handle;
    std::uint32_t m_Life = 0;
};

} // namespace Engine
