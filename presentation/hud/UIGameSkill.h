#pragma once

#include "framework/ui/UIBase.h"

namespace Engine {
class Button;
class Image;
class Toggle;
} // namespace Engine
class UISkillItem;

/// The skill bar: a button for each hero with an initiative skill, and the switch that has full buttons fire by
/// themselves.
class UIGameSkill : public LumoFramework::UIBase {
public:
    static void Describe(Engine::TypeBuilder<UIGameSkill>& type);

    /// Scripts clear it to take the buttons and the switch from the player. Set again when a bar is destroyed.
    static inline bool CanControl = true;
    static void SetControl(bool control) { CanControl = control; }
    /// Whether this is the tutorial's level that teaches the switch.
    static bool IsAutoLesson();

    void OnCreate() override;
    /// Binds the buttons again: the heroes are new after a revive.
    void OnOpenAgain() override;

    bool MAuto() const { return m_Auto; }
    void SetAutoButtonActive(bool active);
    void AutoButtonClick();
    void OnHeroDead(int id);

    Engine::Handle<Engine::Button> AutoButton;
    /// Button i belongs to hero i.
    std::vector<Engine::Handle<UISkillItem>> SkillList;

protected:
    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    /// Answers how many buttons are shown.
    int BindButtons();
    void ShowAuto();

    bool m_Auto = false;
    Engine::Handle<Engine::Toggle> m_AutoToggle1;
    Engine::Handle<Engine::Toggle> m_AutoToggle2;
    /// What stands between the buttons, and at the ends of their column.
    Engine::Handle<Engine::Transform> m_XianItem1;
    Engine::Handle<Engine::Transform> m_XianItem2;
    Engine::Handle<Engine::Image> m_TopImage;
    Engine::Handle<Engine::Image> m_BottomImage;
};
