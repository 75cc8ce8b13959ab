#pragma once

#include "engine/ui/Text.h"
#include "framework/ui/UIBase.h"

/// A line that rises and goes; several may be shown at once. Data: its text.
class UICommonTipsDialog final : public LumoFramework::UIBase {
public:
    static void Describe(Engine::TypeBuilder<UICommonTipsDialog>& type);

    void SetData(const Engine::ValueList& objs) override;
    void OnOpen() override;

private:
    // Set by the template.
    Engine::Handle<Engine::SceneObject> mainObj;
    Engine::Handle<Engine::Text> contentText;
};
