/*
 * Shows the time left in a stage as a shrinking bar, with stars that appear or disappear as it
 * passes their thresholds. `Find` measures the bar, `InitStarSlider` places the marks by that
 * width, and `Update` then sets the fill and the stars from the milliseconds left.
 */
#include "presentation/hud/StarBar.h"

#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "presentation/field/Elements.h"
#include "tables/lookups/StageLookups.h"

#include <utility>

using namespace Engine;

namespace {

/// The seconds that must be left for star 1 or 2; 0 when the row doesn't say.
int Threshold(const StageData& stage, std::size_t star) {
    // `star` counts from 1; 0 would reach before the start of the list.
    return star <= stage.StarThreshold.size() ? stage.StarThreshold[star - 1] : 0;
}

float ShareOfStage(const StageData& stage, float amount) {
    return stage.StageCountdown > 0 ? amount / static_cast<float>(stage.StageCountdown) : 0;
}

} // namespace

void StarBar::Find(Transform& block) {
    starNode = RequireElement<RectTransform>(block, "Star");
    starSlider = RequireElement<Image>(*starNode, "Slider");
    starSliderWidth = starNode->Size().x;
    for (std::size_t i = 0; i < m_Stars.size(); ++i) {
        const std::string name = "Star" + std::to_string(i);
        m_Stars[i] = {RequireElement<RectTransform>(*starNode, name), RequireElement<Animator>(*starNode, name)};
    }
}

void StarBar::SetShown(bool shown) {
    starNode->GetObject().SetActive(shown);
}

void StarBar::InitStarSlider(const StageData& stage) {
    starSlider->SetFillAmount(1);
    for (std::size_t star = 1; star < m_Stars.size(); ++star) {
        // A width of 300 and a threshold of 30 in a stage of 90 seconds put the mark at 100.
        const float x = ShareOfStage(stage, starSliderWidth * static_cast<float>(Threshold(stage, star)));
        m_Stars[star].Mark->SetAnchoredPosition({x, 0});
    }
}

void StarBar::Update(const StageData& stage, int leftMs) {
    starSlider->SetFillAmount(ShareOfStage(stage, static_cast<float>(leftMs) / 1000));
    // The test against 0 matters for a threshold of 0, which would otherwise leave the star on
    // when time is up. With thresholds of 30 and 60, 45,000 ms give the second star but not the
    // third.
    const bool hasSecond = leftMs > 0 && leftMs >= Threshold(stage, 1) * 1000;
    const bool hasThird = hasSecond && leftMs >= Threshold(stage, 2) * 1000;
    if (leftMs <= 0 || hasThird) // in between, the first star stays as it is
        m_Stars[0].SetActive(hasThird);
    m_Stars[1].SetActive(hasSecond);
    m_Stars[2].SetActive(hasThird);
}

void StarBar::Star::SetActive(bool active) {
    // Comparing with the stored state fires a trigger only on a change, however often `Update`
    // runs.
    if (std::exchange(IsActive, active) != active)
        Animator->SetTrigger(active ? "appear" : "disappear");
}
