#pragma once

#include "framework/ui/UIBase.h"

namespace Engine {
class Button;
class Image;
class Text;
} // namespace Engine
class UIGameSkill;

/// One button of the skill bar, and no panel of its own. It shows its hero's energy and the cool-down that all heroes
/// share, and asks the hero to cast.
class UISkillItem : public LumoFramework::UIBase {
public:
    static void Describe(Engine::TypeBuilder<UISkillItem>& type);

    /// Binds it to a hero whose energy stands at `fill`, from 0 to 1.
    void InitData(int actorId, int entityId, float fill, UIGameSkill* parentUI);
    /// Also ends the heroes' cool-down.
    void ResetSkillItem(float fill);
    void SetActive(bool active) { GetObject().SetActive(active); }
    void SetButtonInteractable(bool interactable);
    void OnHeroDead();
    /// Hears `UpdateSkillEnergySignal`. In auto mode a full button fires.
    void SetFillAmount(int id, float amount, bool isBuff);
    /// The player's tap.
    void UseSkill();
    void OnClear();

    int MEntityId() const { return m_EntityId; }

    /// Whether the button's hero is alive.
    bool Enable = false;
    /// It has been bound, and listens since.
    bool HasInit = false;

private:
    void OnFixedStep(float deltaTime) override;
    void FindElements();
    void ShowCooldown(float secondsLeft);
    /// With `isForce` the hero casts even without a target.
    void Use(bool isForce);

    Engine::Handle<UIGameSkill> m_ParentUI;
    /// Carries the button; the other parts lie anywhere below it.
    Engine::Handle<Engine::Transform> RectTrans;
    Engine::Handle<Engine::Button> m_Button;
    Engine::Handle<Engine::Image> m_TankIcon;
    Engine::Handle<Engine::Image> m_ActiveImage;
    Engine::Handle<Engine::Image> m_CDFill;
    Engine::Handle<Engine::Text> m_CDText;
    Engine::Handle<Engine::Image> m_FillImage;
    Engine::Handle<Engine::Transform> m_FullEffect;
    /// The parent of the effect of a buff's energy.
    Engine::Handle<Engine::Transform> m_EnergyBg;
    int m_ActorId = 0;
    int m_EntityId = 0;
};
