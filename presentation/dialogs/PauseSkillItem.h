/*
 * Declares the pause dialog's skill row, whose public fields the dialog must set before it calls
 * OnInitData.
 */
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "framework/ui/View.h"
#include "tables/lookups/SkillLookups.h"

/// One learned skill in the pause dialog. A tap explains it; a drag scrolls the list.
class PauseSkillItem final : public LumoFramework::View,
                             public Engine::BeginDragHandler,
                             public Engine::DragHandler,
                             public Engine::EndDragHandler {
public:
    static void Describe(Engine::TypeBuilder<PauseSkillItem>& type);

    /// Shows `data`.
    void OnInitData() override;
    void OnBeginDrag(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;
    void OnEndDrag(const Engine::PointerEvent& event) override;

    // Not owned. OnInitData reads it without a check, so it must not be null.
    const PassiveSkillBusinessData* data = nullptr;
    // Picks the description: the first for 1, the second for 2, up to the last.
    int learnCount = 1;
    Engine::Handle<Engine::ScrollView> scrollRect;

    void ClickFunction();

private:
    void ShowQuality();
    void ShowTank();
    void LoadSprite(std::string_view name, Engine::Image& image);

    // True from OnBeginDrag to OnEndDrag; OnInitData clears it for reuse.
    bool dragging = false;
    std::string skillDes;

    // Set by the template.
    Engine::Handle<Engine::Text> nameTxt;
    Engine::Handle<Engine::Image> iconImg, kuangImg, bgImg, lvImg, tankIcon;
    Engine::Handle<Engine::SceneObject> lvGo, allTextObj;
    // Colours of the name: baiColor outside quality 2 to 6, the others in order from 2.
    Engine::Color baiColor, lvColor, lanColor, ziColor, chengColor, hongColor;
};
