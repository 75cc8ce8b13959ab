/*
 * Draws health as lines lying on each other under one holder, where the order of the children
 * decides what covers what. `SetData` has to lay out the lines first; after it, hits come in
 * through `SetSliderValue` and the boss stage through `SetBossValue`, and both move the current
 * line. Images are recycled from top to bottom, and each reuse appends to `processImgs`, so one
 * image can stand there at several positions. White trails are children of the same holder and are
 * told apart by their tag.
 */
#include "presentation/hud/BossHealthView.h"

#include "engine/core/Describe.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

#include <fmt/core.h>

#include <algorithm>
#include <ranges>

using namespace Engine;

namespace {

constexpr int Dividers = 10;

void Show(Image& image, float fill) {
    image.GetObject().SetActive(true);
    image.SetFillAmount(fill);
}

} // namespace

void BloodBarItemTag::Describe(TypeBuilder<BloodBarItemTag>& type) {
    type.Base<Component>().Field("m_isWhite", &BloodBarItemTag::m_isWhite);
}

void BossHealthView::Describe(TypeBuilder<BossHealthView>& type) {
    using Self = BossHealthView;
    type.Base<Component>()
        .Field("whiteImg", &Self::whiteImg)
        .Field("curImg", &Self::curImg)
        .Field("processImgs", &Self::processImgs)
        .Field("bloodBarCountTxt", &Self::bloodBarCountTxt)
        .Field("lineParent", &Self::lineParent)
        .Field("line", &Self::line)
        .Field("bottomSliderImg", &Self::bottomSliderImg)
        .Field("whiteImgs", &Self::whiteImgs)
        .Property("totalCount", &Self::totalCount, &Self::totalCount)
        .Property("curIndex", &Self::curIndex, &Self::curIndex)
        .Property("IsSingle", &Self::IsSingle, &Self::IsSingle)
        .Method("SetData", &Self::SetData)
        .Method("SetSliderValue", &Self::SetSliderValue)
        .Method("SetBossValue", &Self::SetBossValue)
        .Method("MakeLines", &Self::MakeLines)
        .Method("AddHPLine", &Self::AddHPLine)
        .Method("GetCurWhiteImg", &Self::GetCurWhiteImg)
        .Method("AdjustIsWhite", [](Self&, const Image* image) { return AdjustIsWhite(image); })
        .Method("AdjustIsLastWhite", &Self::AdjustIsLastWhite);
}

void BossHealthView::OnAwake() {
    ResetLines();
}

// Forgetting the current line makes the next `ChangeCur` do its full work even for an index that
// was current before, so `SetData` calls this first.
void BossHealthView::ResetLines() {
    curIndex = NoLine;
    IsSingle = !bloodBarCountTxt;
    if (!IsSingle)
        for (const ImageHandle& image : processImgs)
            image->SetFillAmount(defaultFill);
}

void BossHealthView::SetData(int count, int pageIndex, float fill) {
    defaultFill = fill;
    totalCount = count;
    if (count == 1)
        return;
    // With 7 lines the shift is 3: the last line, 6, lands on position 9, and 9 % 5 = 4 is the
    // fifth image. The outer modulo turns a shift of 5 into 0 when the count is a multiple of
    // five.
    fixedNumb = (Colours - count % Colours) % Colours;
    // Drops the entries that recycling appended during an earlier use.
    processImgs.resize(std::min<std::size_t>(processImgs.size(), Colours));

    // That leaves the trails at the bottom, and the first line on top.
    whiteImg->GetTransform().SetAsFirstSibling();
    for (const ImageHandle& image : std::views::reverse(processImgs))
        image->GetTransform().SetAsLastSibling();

    if (bottomSliderImg)
        bottomSliderImg->SetFillAmount(fill);
    ResetLines();
    MakeLines(Dividers);
    ChangeCur(pageIndex);
}

void BossHealthView::SetSliderValue(float value, int pageIndex) {
    if (IsSingle)
        return;
    // The new trail must be stored before `ChangeCur`, which sorts `whiteImg` under the current
    // line.
    whiteImg = GetCurWhiteImg();
    bottomSliderImg->SetFillAmount(value);
    ChangeCur(pageIndex);
}

void BossHealthView::SetBossValue(float value, int pageIndex) {
    if (IsSingle)
        return;
    bottomSliderImg->SetFillAmount(value);
    BossStageChangeCur(pageIndex);
}

void BossHealthView::MakeLines(int count) {
    if (!lineParent)
        return;
    const int surplus = lineParent->ChildCount() - count;
    if (surplus < 0)
        return AddHPLine(-surplus);
    // With 12 children and 10 wanted, the surplus is 2: children 0 and 1 are hidden, the rest
    // shown.
    for (int i = 0; i < lineParent->ChildCount(); ++i)
        lineParent->GetChild(i).GetObject().SetActive(i >= surplus);
}

void BossHealthView::AddHPLine(int count) {
    for (int i = 0; i < count; ++i)
        line->GetObject().Instantiate(lineParent.Get());
    for (int i = 1; i < lineParent->ChildCount(); ++i)
        lineParent->GetChild(i).GetObject().SetActive(true);
}

void BossHealthView::ChangeCur(int index) {
    // The line is the same, but the trail may be a new one and still has to be sorted.
    if (index == curIndex)
        return SortUnderCurrent();
    curIndex = index;
    if (bloodBarCountTxt)
        bloodBarCountTxt->SetText(fmt::format("x{0}", totalCount - index));

    if (index + fixedNumb >= 0) {
        const auto position = static_cast<std::size_t>(index + fixedNumb);
        // A position past the end is reached by recycling images, one entry at a time; the loop
        // ends early when the holder has no line to give.
        while (processImgs.size() <= position && ReuseTopLine()) {
        }
        // Hiding must come before showing, since a recycled image also stands at an earlier
        // position: entry 5 can be the same image as entry 0.
        for (const ImageHandle& used : std::views::take(processImgs, position))
            used->GetObject().SetActive(false);
        ShowLinesAfter(position);
        if (position < processImgs.size()) {
            curImg = processImgs[position];
            curImg->GetObject().SetActive(true);
        }
    }
    SortUnderCurrent();
}

void BossHealthView::BossStageChangeCur(int index) {
    if (index == curIndex)
        return SortUnderCurrent();
    curIndex = index;
    if (index < 0 || index % Colours >= std::ssize(processImgs))
        return;
    const auto position = static_cast<std::size_t>(index % Colours);
    ShowLinesAfter(position);
    if (position == 0 && index >= Colours) // the line that was filled last stays beneath
        Show(*processImgs.back(), 1);
    curImg = processImgs[position];
    Show(*curImg, defaultFill);
}

void BossHealthView::ShowLinesAfter(std::size_t position) {
    for (std::size_t i = position + 1; i < processImgs.size(); ++i)
        Show(*processImgs[i], defaultFill);
}

void BossHealthView::SortUnderCurrent() {
    Transform& trail = whiteImg->GetTransform();
    const Transform& current = curImg->GetTransform();
    const int place = current.SiblingIndex();
    // Taking the trail out from below moves the current line down by one: with the trail at 1 and
    // the line at 4, place 3 puts it right beneath. A trail from above takes place 4 itself and
    // pushes the line to 5.
    trail.SetSiblingIndex(trail.SiblingIndex() < place ? place - 1 : place);
    // When more lines are to come but only trails lie below the current one, an image is recycled
    // so that the next colour shows through.
    if (curIndex < totalCount - 1 && AdjustIsLastWhite(current.SiblingIndex()))
        ReuseTopLine();
}

bool BossHealthView::ReuseTopLine() {
    for (Transform* child : std::views::reverse(Holder().Children())) {
        if (Image* image = child->GetComponent<Image>(); image && !AdjustIsWhite(image)) {
            child->SetAsFirstSibling();
            Show(*image, defaultFill);
            processImgs.emplace_back(image);
            return true;
        }
    }
    return false;
}

Image* BossHealthView::GetCurWhiteImg() {
    // A trail that is still shown belongs to an earlier hit and is left alone; only one that is
    // switched off is taken.
    const auto idle = std::find_if(whiteImgs.rbegin(), whiteImgs.rend(),
                                   [](const ImageHandle& image) { return !image->GetObject().ActiveSelf(); });
    Image* trail = idle != whiteImgs.rend() ? idle->Get() : nullptr;
    if (!trail) {
        SceneObject& copy = whiteImgs.at(0)->GetObject().Instantiate(&Holder());
        copy.SetName(fmt::format("process_W{0}", whiteImgIndexx++));
        trail = copy.GetComponent<Image>();
        whiteImgs.emplace_back(trail);
    }
    Show(*trail, defaultFill);
    trail->SetAlpha(1);
    return trail;
}

bool BossHealthView::AdjustIsWhite(const Component* image) {
    // A child without a tag counts as a line.
    const auto* tag = image ? image->GetComponent<BloodBarItemTag>() : nullptr;
    return tag && tag->m_isWhite;
}

bool BossHealthView::AdjustIsLastWhite(int siblingIndex) const {
    // `take` must not get a negative count. For index 0 there is nothing to test, and the answer
    // is true.
    return std::ranges::all_of(std::views::take(Holder().Children(), std::max(siblingIndex, 0)), AdjustIsWhite);
}

Transform& BossHealthView::Holder() const {
    return *whiteImg->GetTransform().Parent();
}
