#pragma once

#include "framework/ui/UIBase.h"

/// What the fight asks of the panel at the top of the screen: `GameNode::GameTop`.
class BattleTopBar : public LumoFramework::UIBase {
public:
    /// The wave clock: a number of seconds, or a text in its place.
    virtual void SetRoundTime(int count) = 0;
    virtual void SetRoundTime(std::string_view content) = 0;
    virtual void SetRoundCount(int count, int total) = 0;
    /// Shows or hides the waves' block.
    virtual void SetRoundObjView(bool show) = 0;

    /// Prepares a special level's count-down.
    virtual void ShowSpecialTimeTop(Engine::Action timeRanOutCallBack) = 0;
    /// Starts the count-down that was prepared.
    virtual void StartTopTimer() = 0;
    virtual void StopTimeDown() = 0;
    /// Stops it too.
    virtual void HideTimeDown() = 0;
};
