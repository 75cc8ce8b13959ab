/*
 * Ties subscriptions to the time between `Bind` and `Release`: each `Listen` also stores the
 * action that undoes it.
 */
#include "combat/roguelike/RoguelikeListener.h"

#include "combat/roguelike/RoguelikeSkill.h"
#include "engine/core/Assert.h"

using namespace Engine;
using namespace LumoFramework;

void RoguelikeListener::Bind(RoguelikeSkill& skill, int param) {
    TARN_ASSERT(!m_Skill && skill.Owner);
    m_Skill = &skill;
    m_Owner = skill.Owner;
    m_Param = param;
    // Comes last, because handlers compare with the owner and parameter set above.
    OnInit();
}

void RoguelikeListener::Release() {
    // Cleared before unsubscribing, so a dispatch under way finds no owner.
    m_Skill = nullptr;
    m_Owner = nullptr;
    for (const Action& unsubscribe : std::exchange(m_Unsubscribe, {}))
        unsubscribe();
}

void RoguelikeListener::Listen(const char* event, const EventCallback& listener) {
    Events().AddListener(event, listener);
    // Keeps the pointer to the name, not its text, so the name must outlive the subscription.
    m_Unsubscribe.push_back([event, listener] { Events().RemoveListener(event, listener); });
}

Entity* RoguelikeListener::EntityOf(const IEvent* payload) {
    return payload ? dynamic_cast<Entity*>(payload->data.AsObject()) : nullptr;
}
