#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Text.h"

/// A click on its object shows a `UISimpleTipView` beside it.
class UISimpleClickView final : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<UISimpleClickView>& type);

    // Language ids.
    int TitleLan = 0;
    int DesLan = 0;

private:
    void OnAwake() override;
    void OnClick();
    void ShowTip();

    Engine::Handle<Engine::Button> Btn;
    /// Loaded by the first click.
    std::shared_ptr<Engine::Template> m_TipTemplate;
};

/// A title and a description under what they explain. The next press destroys it.
class UISimpleTipView final : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<UISimpleTipView>& type);

    void SetData(std::string_view title, std::string_view desc, Engine::Transform& target);

    Engine::Handle<Engine::Text> Title;
    Engine::Handle<Engine::Text> Desc;
    /// What is moved to the target.
    Engine::Handle<Engine::RectTransform> ContentMove;
    /// What has to stay on the screen.
    Engine::Handle<Engine::RectTransform> ContentRect;

private:
    void OnFrame(float deltaTime) override;

    // How far from the middle the tip may stand, in canvas units.
    float MaxX = 120;
    float MaxY = 625;
    /// A quick tap presses and clicks within one frame, and mustn't close the tip that it opens.
    std::int64_t m_ShownInFrame = -1;
};

/// A tip that is part of its panel: it stays in its place, and a press only hides it.
class UISimpleTipViewNoDestroy final : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<UISimpleTipViewNoDestroy>& type);

    void SetData(std::string_view title, std::string_view desc, Engine::Transform* target);

    Engine::Handle<Engine::Text> Title;
    Engine::Handle<Engine::Text> Desc;

private:
    void OnEnable() override;
    void OnFrame(float deltaTime) override;

    /// As in `UISimpleTipView`.
    std::int64_t m_ShownInFrame = -1;
};
