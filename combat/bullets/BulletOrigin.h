#pragma once

#include "battle/entities/EntityType.h"
#include "combat/attributes/AttributeBaseData.h"
#include "engine/scene/Transform.h"

class Entity;

/// A pooled entity or bullet that another bullet refers to: the thing itself while it lives, and its last pose after.
template <class T>
class Remembered {
public:
    Remembered() = default;
    Remembered(T* thing) : m_Thing(thing), m_Transform(thing ? &thing->GetTransform() : nullptr) {
        if (const Engine::Transform* transform = m_Transform.Get()) {
            m_Life = transform->Life() & ~Engine::Object::BetweenLives;
            Refresh();
        }
    }

    /// Null once it is back in its pool.
    T* Get() const { return m_Thing.Get(); }
    /// Whether there ever was one.
    bool IsKnown() const { return m_Thing.WasSet(); }

    Engine::Vec3 Position() const { return Refresh().m_Position; }
    Engine::Quat Rotation() const { return Refresh().m_Rotation; }

    /// Notes its pose. Its pool leaves that as it was, so it can be read until the object is handed out again.
    const Remembered& Refresh() const {
        const Engine::Transform* transform = m_Transform.Get();
        if (transform && (transform->Life() & ~Engine::Object::BetweenLives) == m_Life) {
            m_Position = transform->Position();
            m_Rotation = transform->Rotation();
        }
        return *this;
    }

private:
    Engine::LifeHandle<T> m_Thing;
    Engine::Handle<Engine::Transform> m_Transform;
    std::uint32_t m_Life = 0;
    mutable Engine::Vec3 m_Position;
    mutable Engine::Quat m_Rotation;
};

/// What a skill bullet is given by the time line or the bullet that makes it.
struct BulletOrigin {
    static constexpr int NoTimeLine = -1;

    int TimeLineId = NoTimeLine;
    Remembered<Entity> Owner;
    /// The caster's camp, which outlasts the caster.
    EntityType Side = EntityType::Unknown;
    Remembered<Entity> Target;
    /// The bullet that made it; none for one of a time line.
    Remembered<Engine::Transform> ParentBullet;
    /// Where that was when it made its children.
    Engine::Vec3 ParentBulletPos;
    Engine::Quat ParentBulletQua;
    /// The caster's, as they were at the cast.
    AttributeBaseData Attributes;
};
