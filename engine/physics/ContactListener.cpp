/*
 * Finds the trigger contacts of all listeners once in each contacts phase and tells what has
 * changed. `Step` makes two passes, so callbacks run only after every listener has searched the
 * same scene. Each listener then compares its sorted `m_Found` with `m_Lasting` from the step
 * before: missing ones have ended, new ones begin and the rest stay.
 */
#include "engine/physics/ContactListener.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/physics/ColliderIndex.h"

namespace Engine {

namespace {

struct State {
    /// In order of enabling; null for those disabled since the last step began.
    std::vector<ContactListener*> Listeners;
    // Scratch space that the listeners share, refilled by each `FindContacts`.
    std::vector<Collider*> OwnColliders;
    bool InLoop = false;
};

} // namespace

void ContactListener::Describe(TypeBuilder<ContactListener>& type) {
    type.Base<Component>();
}

bool ContactListener::Contact::Holds() const {
    // A collider that was disabled and enabled again has a new serial, so a contact from its
    // former life no longer holds.
    return Own && Other && Own->Serial() == OwnSerial && Other->Serial() == OtherSerial;
}

void ContactListener::OnEnable() {
    State& state = Immortal<State>();
    if (!std::exchange(state.InLoop, true))
        Loop::Add(Phase::Contacts, &ContactListener::Step);
    m_Place = state.Listeners.size();
    state.Listeners.push_back(this);
    // Overlaps that outlast a disabling begin anew.
    m_Lasting.clear();
}

void ContactListener::OnDisable() {
    TARN_ASSERT(Immortal<State>().Listeners[m_Place] == this, this);
    // Nulled and not erased, since `Step` may be walking the list by index; the next step drops
    // the nulls.
    Immortal<State>().Listeners[m_Place] = nullptr;
    m_MayTell = false;
}

void ContactListener::Step() {
    std::vector<ContactListener*>& listeners = Immortal<State>().Listeners;
    std::erase(listeners, nullptr);
    // Listeners that a callback enables are appended beyond this count and wait for the next step.
    const std::size_t count = listeners.size();
    for (std::size_t i = 0; i < count; ++i) {
        listeners[i]->m_Place = i;
        listeners[i]->FindContacts();
    }
    for (std::size_t i = 0; i < count; ++i)
        if (ContactListener* listener = listeners[i])
            listener->TellContacts();
}

void ContactListener::FindContacts() {
    m_MayTell = true;
    m_Found.clear();
    std::vector<Collider*>& ownColliders = Immortal<State>().OwnColliders;
    ownColliders.clear();
    GetObject().GetComponents(ownColliders);

    const LayerMask layers = Layers::CollisionMask(GetObject().Layer());
    for (Collider* own : ownColliders) {
        if (!own->IsActiveAndEnabled())
            continue;
        const Convex shape = own->WorldShape();
        ColliderIndex::Get().ForEachIn(shape.GetBounds(), layers,
                                       [&](Collider& other, const Convex& solid, const Bounds&) {
                                           // At least one of the two must be a trigger, and an
                                           // object never touches itself.
                                           if ((own->IsTrigger() || other.IsTrigger()) &&
                                               &other.GetObject() != &GetObject() && Overlap(shape, solid))
                                               m_Found.push_back({own, &other, own->Serial(), other.Serial()});
                                           return true;
                                       });
    }
    // `TellContacts` searches both lists by binary search and needs this order.
    std::ranges::sort(m_Found, {}, &Contact::Key);
}

void ContactListener::TellContacts() {
    const auto isIn = [](const std::vector<Contact>& contacts, const Contact& contact) {
        return std::ranges::binary_search(contacts, contact.Key(), {}, &Contact::Key);
    };
    // By index: a callback that disables and enables this listener empties the list.
    for (std::size_t i = 0; m_MayTell && i < m_Lasting.size(); ++i)
        if (!isIn(m_Found, m_Lasting[i]))
            Log::Guard([&] { Ended(m_Lasting[i].Other.Get()); }, this);

    std::size_t kept = 0;
    for (std::size_t i = 0; m_MayTell && i < m_Found.size(); ++i) {
        const Contact contact = m_Found[i];
        const bool hasBegun = isIn(m_Lasting, contact), holds = contact.Holds();
        // Compacts the list in place, keeping its order. A new contact that an earlier callback
        // broke is dropped, since it never began and mustn't end; one that had begun stays, so
        // that its end is told next step.
        if (hasBegun || holds)
            m_Found[kept++] = contact;
        if (holds)
            Log::Guard([&] { (hasBegun ? Stayed : Began)(*contact.Other); }, this);
    }
    // Skipped if a callback disabled this listener, as `m_Lasting` must then stay as `OnEnable`
    // left it.
    if (m_MayTell)
        m_Lasting.assign(m_Found.begin(), m_Found.begin() + static_cast<std::ptrdiff_t>(kept));
}

} // namespace Engine
