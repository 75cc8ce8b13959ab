/*
 * Brings a horizontal scroll view to rest on whole pages. InitPage must run before pages can be
 * turned: it counts them and fills m_PageList with the normalised position of each. A release or a
 * call to TurnToPage picks a target from that list and sets the status to AutoMoving, and OnFrame
 * then moves the view through Glide until it arrives. PageViewStatusListener hears of drags,
 * scrolling and arrival, and OnPageChanged of a new page index.
 */
#include "presentation/widgets/PageView.h"

#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "framework/util/LoggerHelper.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr float ArrivalDistance = 0.0002f;

} // namespace

void PageView::Describe(TypeBuilder<PageView>& type) {
    DescribeEnum<ScrollMode>({{"Always", ScrollMode::Always}, {"Nearest", ScrollMode::Nearest}});
    DescribeEnum<PageViewStatus>({{"Idel", PageViewStatus::Idel},
                                  {"BeginDrag", PageViewStatus::BeginDrag},
                                  {"EndDrag", PageViewStatus::EndDrag},
                                  {"Arrived", PageViewStatus::Arrived},
                                  {"AutoMoving", PageViewStatus::AutoMoving},
                                  {"Moving", PageViewStatus::Moving}});
    const auto state = [&type](const char* name, auto member) { type.Property(name, member, member); };
    type.Base<Component>()
        .Field("m_ScrollMode", &PageView::m_ScrollMode)
        .Field("m_fFrontalResistance", &PageView::m_fFrontalResistance)
        .Field("m_fSmoothing", &PageView::m_fSmoothing)
        .Field("m_DragEnable", &PageView::m_DragEnable)
        .Method("Init", &PageView::Init)
        .Method("InitPage", &PageView::InitPage)
        .Method("InitPage", [](PageView& view) { view.InitPage(); })
        .Method("CalculatePercent", &PageView::CalculatePercent)
        .Method("GetPageCount", &PageView::GetPageCount)
        .Method("GetPageCount", [](PageView& view) { return view.GetPageCount(); })
        .Method("IsMoving", &PageView::IsMoving)
        .Method("IsAutoMoving", &PageView::IsAutoMoving)
        .Method("OnBeginDrag", &PageView::OnBeginDrag)
        .Method("OnEndDrag", &PageView::OnEndDrag)
        .Method("NextPage", &PageView::NextPage)
        .Method("PrePage", &PageView::PrePage)
        .Method("TurnToPage", &PageView::TurnToPage)
        .Method("TurnToPage", [](PageView& view, int index) { view.TurnToPage(index); })
        .Method("ScrollToFirstPage", &PageView::ScrollToFirstPage)
        .Method("GetPageIndex", &PageView::GetPageIndex)
        .Method("ScrollToStartPos", &PageView::ScrollToStartPos);
    state("m_IsViewInit", &PageView::m_IsViewInit);
    state("m_ScrollRect", &PageView::m_ScrollRect);
    state("m_Content", &PageView::m_Content);
    state("m_nPageCount", &PageView::m_nPageCount);
    state("m_fPagePercent", &PageView::m_fPagePercent);
    state("m_PageList", &PageView::m_PageList);
    state("m_fTargetHorizontalPosition", &PageView::m_fTargetHorizontalPosition);
    state("m_nLastPageIndex", &PageView::m_nLastPageIndex);
    state("m_nPageIndex", &PageView::m_nPageIndex);
    state("m_Status", &PageView::m_Status);
    state("m_IsDraging", &PageView::m_IsDraging);
    state("PageViewStatusListener", &PageView::PageViewStatusListener);
    state("OnPageChanged", &PageView::OnPageChanged);
    state("IsLockDrag", &PageView::IsLockDrag);
}

void PageView::Init() {
    if (std::exchange(m_IsViewInit, true))
        return;
    m_ScrollRect = GetComponent<ScrollView>();
    Transform* content = m_ScrollRect ? m_ScrollRect->Content() : nullptr;
    m_Content = content ? content : GetTransform().Find("Viewport/Content");
}

void PageView::InitPage(int forcePageCount) {
    Init();
    GetPageCount(forcePageCount);
    CalculatePercent();
    if (!m_ScrollRect)
        return;
    // Removing first keeps a single subscription when InitPage is called again for a new number of
    // pages.
    m_ScrollRect->OnValueChanged.Remove({this, &PageView::OnValueChanged});
    m_ScrollRect->OnValueChanged.Add({this, &PageView::OnValueChanged});
}

void PageView::CalculatePercent() {
    // Five pages give a step of 0.25 and the positions 0, 0.25, 0.5, 0.75 and 1. A single page
    // gets step 0 and position 0, which avoids a division by zero.
    m_fPagePercent = m_nPageCount > 1 ? 1 / static_cast<float>(m_nPageCount - 1) : 0;
    m_PageList.clear();
    for (int page = 0; page < m_nPageCount; ++page)
        m_PageList.push_back(static_cast<float>(page) * m_fPagePercent);
}

// Stores the count and no more. Until CalculatePercent runs too, m_PageList and the step still
// belong to the old number of pages.
int PageView::GetPageCount(int forcePageCount) {
    if (forcePageCount != CountChildren)
        return m_nPageCount = forcePageCount;
    m_nPageCount = 0;
    if (m_Content)
        for (const Transform* page : m_Content->Children())
            m_nPageCount += page->GetObject().ActiveInHierarchy();
    return m_nPageCount;
}

void PageView::OnBeginDrag(const PointerEvent&) {
    if (!m_DragEnable || IsLockDrag)
        return;
    m_IsDraging = true;
    // A status other than AutoMoving stops OnFrame from gliding, so the view doesn't pull against
    // the pointer.
    m_Status = PageViewStatus::Moving;
    PageViewStatusListener(PageViewStatus::BeginDrag);
}

void PageView::OnEndDrag(const PointerEvent& event) {
    if (!m_DragEnable || m_PageList.empty() || !m_ScrollRect)
        return;
    m_IsDraging = false;
    // The last movement counts as a push of at most one page, and a movement to the left leads to
    // later pages. With five pages and a resistance of 100, a release at 0.3 after a movement of
    // -20 pixels aims at 0.5, which is page 2.
    const float push = glm::clamp(-event.Delta.x / m_fFrontalResistance, -m_fPagePercent, m_fPagePercent);
    const float aim = m_ScrollRect->HorizontalNormalizedPosition() + push;
    const auto nearest = std::ranges::min_element(m_PageList, {}, [aim](float page) { return std::abs(page - aim); });
    if (const int index = static_cast<int>(nearest - m_PageList.begin()); index != m_nPageIndex)
        TurnToPage(index);
    PageViewStatusListener(PageViewStatus::EndDrag);
    // When the nearest page is the current one, no turn is made, and this status alone lets
    // OnFrame glide back to the target set earlier.
    m_Status = PageViewStatus::AutoMoving;
}

void PageView::TurnToPage(int index, bool immediately) {
    if (index < 0 || index >= std::ssize(m_PageList)) {
        LoggerHelper::Error("Page not exist!!! " + std::to_string(index));
        return;
    }
    if (!m_ScrollRect)
        m_ScrollRect = GetComponent<ScrollView>();
    if (!m_ScrollRect)
        return;

    const auto positionOf = [this](int page) { return m_PageList[static_cast<std::size_t>(page)]; };
    if (immediately) {
        // Glide below then finds no distance left and reports the arrival within this call, unless
        // a drag is on.
        m_ScrollRect->SetHorizontalNormalizedPosition(positionOf(index));
    } else if (m_ScrollMode == ScrollMode::Nearest && std::abs(index - m_nPageIndex) > 1) {
        // The current page may lie beyond the last one, when there are fewer than before.
        const int neighbour = index > m_nPageIndex ? index - 1 : index + 1;
        // From page 0 to page 6, the view jumps to page 5 and glides just the last step.
        if (neighbour >= 0 && neighbour < std::ssize(m_PageList))
            m_ScrollRect->SetHorizontalNormalizedPosition(positionOf(neighbour));
    }
    // Also for the same page, whose position changes with the number of pages.
    m_fTargetHorizontalPosition = positionOf(index);
    if (index != m_nPageIndex) {
        // The target and the index are set before the callback, so a listener reads the new page,
        // and a turn that it makes itself sets the target that Glide uses afterwards.
        m_nLastPageIndex = m_nPageIndex = index;
        OnPageChanged(index);
    }
    m_Status = PageViewStatus::AutoMoving;
    Glide(Time::DeltaTime());
}

void PageView::NextPage() {
    if (m_nPageIndex < m_nPageCount - 1)
        TurnToPage(m_nPageIndex + 1);
}

void PageView::PrePage() {
    if (m_nPageIndex > 0)
        TurnToPage(m_nPageIndex - 1);
}

void PageView::ScrollToFirstPage() {
    // With the index already 0, TurnToPage sees no change of page and no far page to skip towards
    // in Nearest mode, so the view glides all the way.
    m_nPageIndex = 0;
    m_fTargetHorizontalPosition = 0;
    TurnToPage(0);
}

void PageView::ScrollToStartPos() {
    m_nPageIndex = 0;
    m_fTargetHorizontalPosition = 0;
    if (m_ScrollRect)
        m_ScrollRect->SetHorizontalNormalizedPosition(0);
}

void PageView::OnFrame(float deltaTime) {
    if (IsAutoMoving())
        Glide(deltaTime);
}

void PageView::OnValueChanged(Vec2) {
    PageViewStatusListener(PageViewStatus::Moving);
}

void PageView::Glide(float seconds) {
    if (!m_ScrollRect)
        return;
    // Each step covers a share of the distance left: a tenth, with a smoothing of 4 and a frame of
    // 0.025 seconds. The cap of 1 keeps a long frame from overshooting. Such steps only creep
    // closer, so the view is put exactly on the target once it is within ArrivalDistance.
    const float target = m_fTargetHorizontalPosition;
    const float position =
        Lerp(m_ScrollRect->HorizontalNormalizedPosition(), target, std::min(seconds * m_fSmoothing, 1.0f));
    const bool arrived = !m_IsDraging && std::abs(position - target) <= ArrivalDistance;
    m_ScrollRect->SetHorizontalNormalizedPosition(arrived ? target : position);
    if (arrived) {
        m_Status = PageViewStatus::Idel;
        PageViewStatusListener(PageViewStatus::Arrived);
    }
}
