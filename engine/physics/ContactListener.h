#pragma once

#include "engine/core/Event.h"
#include "engine/physics/Collider.h"

namespace Engine {

/// Tells of the contacts of its object's colliders. Contacts are looked for only where somebody listens, so thousands
/// of trigger colliders that nobody asks about cost nothing:
///
///     GetObject().GetOrAddComponent<ContactListener>().Began.Add({this, &Mine::OnTouch});
///
/// Two colliders of different objects are in contact when they touch, one at least is a trigger, and their layers
/// collide. All contacts are found after the components' fixed steps, and then told: listeners in the order in which
/// they were enabled, and to each its contacts in the order in which the other colliders were enabled. A callback may
/// disable, pool or destroy anything; a contact that this breaks is told no more, but for its end.
class ContactListener final : public Component {
public:
    static void Describe(TypeBuilder<ContactListener>& type);

    /// In the first step of a contact, with the other collider.
    Event<Collider&> Began;
    /// In each later step.
    Event<Collider&> Stayed;
    /// After its last step; with null when the other collider has been destroyed. A listener that is disabled forgets
    /// its contacts without this.
    Event<Collider*> Ended;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Contact {
        /// Whether both colliders are still in the life in which they met.
        bool Holds() const;
        auto Key() const { return std::pair(OtherSerial, OwnSerial); }

        Handle<Collider> Own, Other;
        std::uint64_t OwnSerial, OtherSerial;
    };

    static void Step();
    void FindContacts();
    void TellContacts();

    /// The contacts that have begun and not ended, and those of this step; both sorted by key.
    std::vector<Contact> m_Lasting, m_Found;
    /// The listener's place among the enabled ones.
    std::size_t m_Place = 0;
    /// From finding to telling, unless it is disabled meanwhile.
    bool m_MayTell = false;
};

} // namespace Engine
