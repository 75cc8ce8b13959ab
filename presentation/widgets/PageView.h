#pragma once

#include "engine/ui/ScrollView.h"

enum class ScrollMode {
    Always, ///< glides past every page on the way
    Nearest ///< skips to the neighbour of a far page, and glides the rest
};

/// Both the state of a page view and what it tells its listener.
enum class PageViewStatus { Idel, BeginDrag, EndDrag, Arrived, AutoMoving, Moving };

/// Makes the horizontal scroll view of its object come to rest on whole pages.
class PageView : public Engine::Component, public Engine::BeginDragHandler, public Engine::EndDragHandler {
public:
    static void Describe(Engine::TypeBuilder<PageView>& type);

    /// As a page count: as many as the content has active children.
    static constexpr int CountChildren = -1;

    Engine::Callback<void(PageViewStatus)> PageViewStatusListener;
    Engine::Callback<void(int)> OnPageChanged;
    /// Keeps new drags from being noted; a release still picks a page.
    bool IsLockDrag = false;
    ScrollMode m_ScrollMode = ScrollMode::Always;

    virtual void Init();
    virtual void InitPage(int forcePageCount = CountChildren);
    virtual void CalculatePercent();
    virtual int GetPageCount(int forcePageCount = CountChildren);
    void OnBeginDrag(const Engine::PointerEvent& event) override;
    void OnEndDrag(const Engine::PointerEvent& event) override;
    virtual void TurnToPage(int index, bool immediately = false);

    void NextPage();
    void PrePage();
    // These two don't call `OnPageChanged`.
    void ScrollToFirstPage();
    void ScrollToStartPos();

    /// -1 until a page was turned to.
    int GetPageIndex() const { return m_nPageIndex; }
    bool IsMoving() const { return IsAutoMoving() || m_Status == PageViewStatus::Moving; }
    bool IsAutoMoving() const { return m_Status == PageViewStatus::AutoMoving; }

protected:
    void OnAwake() override { Init(); }

private:
    void OnFrame(float deltaTime) override;
    void OnValueChanged(Engine::Vec2 position);
    void Glide(float seconds);

    bool m_IsViewInit = false;
    Engine::Handle<Engine::ScrollView> m_ScrollRect;
    Engine::Handle<Engine::Transform> m_Content;
    int m_nPageCount = 0;
    /// From one page to the next, in normalised positions like those below.
    float m_fPagePercent = 0;
    std::vector<float> m_PageList;
    float m_fTargetHorizontalPosition = 0;
    /// The pixels of a last movement that would carry a release over the whole content.
    float m_fFrontalResistance = 100;
    float m_fSmoothing = 4;
    bool m_DragEnable = true;
    int m_nLastPageIndex = 0;
    int m_nPageIndex = -1;
    PageViewStatus m_Status = PageViewStatus::Idel;
    bool m_IsDraging = false;
};
