/*
 * Queues entries and turns them, one per interval, into rising lines taken from a pool. OnFrame
 * fills a line from TakeLine and moves all shown lines up; OnAnimComplete takes back a line that
 * has faded, was crowded out or could not be filled. It also counts finished entries, and closes
 * the panel when they reach m_TotalCount.
 */
#include "presentation/hud/UIGetItemTips.h"

#include "battle/state/BattleManager.h"
#include "engine/core/Describe.h"
#include "framework/util/LoggerHelper.h"
#include "presentation/hud/UIGetItemTipItem.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// Seconds from one line to the next.
constexpr float Interval = 0.3f;
constexpr std::size_t MostLines = 4;

} // namespace

void UIGetItemTips::Describe(TypeBuilder<UIGetItemTips>& type) {
    type.Base<UIBase>().Field("content", &UIGetItemTips::content).Field("lineTemplate", &UIGetItemTips::lineTemplate);
}

void UIGetItemTips::Init() {
    SetLayer(Battle().BattleFinish() ? UILayer::Toast : UILayer::Tips);
}

void UIGetItemTips::SetData(const ValueList& objs) {
    UIBase::SetData(objs);
    if (objs.empty())
        return;
    for (const Value& entry : objs)
        m_ItemQueue.push_back(entry.ToString());
    // A full timer lets the first line appear on the next frame that adds time, not 0.3 seconds
    // later.
    m_Timer = Interval;
    m_TotalCount = objs.size();
}

void UIGetItemTips::InsertItemTips(const std::vector<std::string>& entries) {
    // Only an empty queue skips the wait; entries that join a waiting queue keep its spacing.
    if (m_ItemQueue.empty())
        m_Timer = Interval;
    m_ItemQueue.insert(m_ItemQueue.end(), entries.begin(), entries.end());
    m_TotalCount += entries.size();
}

void UIGetItemTips::OnFrame(float deltaTime) {
    m_Timer += deltaTime;
    if (m_Timer <= Interval)
        return;
    m_Timer = 0;
    if (m_ItemQueue.empty())
        return;
    const std::string entry = std::move(m_ItemQueue.front());
    m_ItemQueue.pop_front();

    UIGetItemTipItem& line = TakeLine();
    line.GetObject().SetActive(true);
    // A bad entry must count as finished too, or the panel would never close: of three entries
    // with one bad, the count still reaches 3.
    if (!LoggerHelper::Guard([&] { line.InitData(entry, {this, &UIGetItemTips::OnAnimComplete}); }, this))
        return OnAnimComplete(&line);
    m_CurItemList.emplace_back(&line);
    // The fifth line sends the oldest back before the move, so four remain.
    if (m_CurItemList.size() > MostLines)
        OnAnimComplete(m_CurItemList.front().Get());
    for (const Handle<UIGetItemTipItem>& shown : m_CurItemList)
        shown->MoveUp();
    line.DoFade();
}

UIGetItemTipItem& UIGetItemTips::TakeLine() {
    if (m_PoolItemList.empty())
        return *lineTemplate->GetObject().Instantiate(content.Get()).GetComponent<UIGetItemTipItem>();
    UIGetItemTipItem& line = *m_PoolItemList.back();
    m_PoolItemList.pop_back();
    return line;
}

void UIGetItemTips::OnAnimComplete(UIGetItemTipItem* line) {
    // A line whose InitData failed was never added to the list, and then this removes nothing.
    std::erase(m_CurItemList, Handle(line));
    line->Clear();
    m_PoolItemList.emplace_back(line);
    if (++m_ShowCompleteCount >= m_TotalCount)
        Close(/*recoveryLast=*/true);
}
