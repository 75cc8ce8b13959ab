#pragma once

#include "battle/state/EntitySignals.h"
#include "framework/commands/CommandChannel.h"

class RoguelikeSkill;

/// What triggers and exits have in common: they listen to the battle for one skill until it is released.
///
/// Every hit reaches the listeners of all heroes, so a handler asks `IsOwner` first. A dispatch that
/// is under way still calls a released listener; it has neither skill nor owner then.
class RoguelikeListener : public Engine::Object {
public:
    RoguelikeListener() = default;
    RoguelikeListener(const RoguelikeListener&) = delete;

    virtual void Release();

protected:
    /// Takes the skill and the parameter, then lets the kind subscribe.
    void Bind(RoguelikeSkill& skill, int param);
    virtual void OnInit() {}

    template <class S, class Handler>
    void Listen(Handler handler) {
        const typename S::Handler listener{this, handler};
        LumoFramework::SignalOf<S>().AddListener(listener);
        m_Unsubscribe.push_back([listener] { LumoFramework::SignalOf<S>().RemoveListener(listener); });
    }
    void Listen(const char* event, const LumoFramework::EventCallback& listener);
    /// For an event whose data is an entity: `action` runs when that is the owner.
    template <class Work>
    void ListenToOwner(const char* event, Work action) {
        Listen(event, {this, [this, action](LumoFramework::IEvent& payload) {
                           if (IsOwner(EntityOf(&payload)))
                               action();
                       }});
    }

    bool IsOwner(const Entity* entity) const { return entity == m_Owner && entity; }
    /// Null without a payload, or when its data is no entity.
    static Entity* EntityOf(const LumoFramework::IEvent* payload);

    RoguelikeSkill* m_Skill = nullptr;
    /// The second number of the row's `Method` or `RemoveCondition`.
    int m_Param = 0;
    /// Whether the last event that said so came from a buff. What the skill does to buffs then waits for their step.
    bool m_FromBuff = false;

private:
    const Entity* m_Owner = nullptr;
    std::vector<Engine::Action> m_Unsubscribe;
};
