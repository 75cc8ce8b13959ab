#pragma once

#include "framework/ui/UIBase.h"
#include "shell/game/IItemTips.h"

#include <deque>

class UIGetItemTipItem;

/// Notices of items received, one rising line for each entry ("1&500"). It closes when all have run their course; one
/// that was given none waits for some.
class UIGetItemTips : public LumoFramework::UIBase, public IItemTips {
public:
    static void Describe(Engine::TypeBuilder<UIGetItemTips>& type);

    /// In a battle it takes the Tips layer, else the Toast layer.
    void Init() override;
    void SetData(const Engine::ValueList& objs) override;
    void InsertItemTips(const std::vector<std::string>& entries) override;
    /// Takes back a line whose time is up, or that must make room.
    void OnAnimComplete(UIGetItemTipItem* line);

private:
    void OnFrame(float deltaTime) override;
    UIGetItemTipItem& TakeLine();

    /// The parent of the lines.
    Engine::Handle<Engine::Transform> content;
    Engine::Handle<UIGetItemTipItem> lineTemplate;
    std::deque<std::string> m_ItemQueue;
    std::vector<Engine::Handle<UIGetItemTipItem>> m_PoolItemList;
    /// On the screen, the oldest first.
    std::vector<Engine::Handle<UIGetItemTipItem>> m_CurItemList;
    /// How many entries it was given, and how many of them have finished.
    std::size_t m_TotalCount = 0;
    std::size_t m_ShowCompleteCount = 0;
    /// Seconds of game time towards the next line.
    float m_Timer = 0;
};
