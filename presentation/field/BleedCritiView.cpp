/*
 * Turns a damage result into a short text and lets it drift off the entity that was hit. SetValue
 * chooses wording and colour, then hands over to SetTextValue, which also serves callers with a
 * finished text and starts the drift. OnLateFrame moves the offset on and places the text at the
 * entity's projected position plus that offset. OnEnable clears the entity and the colour of the
 * last use, so values must be set after enabling.
 */
#include "presentation/field/BleedCritiView.h"

#include "combat/damage/DamageResult.h"
#include "engine/core/Describe.h"
#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "engine/ui/Text.h"
#include "framework/ui/LanguageManager.h"
#include "presentation/field/Elements.h"
#include "presentation/field/FieldToUI.h"

#include <fmt/core.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr int ParryWord = 50014;
/// The main hero's numbers are shown in full up to here.
constexpr std::int64_t LongestOnMainHero = 1'000'000;
/// The share of the way to its target offset that a text drifts in a second.
constexpr float DriftRate = 5;

} // namespace

void BleedCritiView::Describe(TypeBuilder<BleedCritiView>& type) {
    type.Base<View>()
        .Field("EleType_None", &BleedCritiView::EleType_None)
        .Field("EleType_Flame", &BleedCritiView::EleType_Flame)
        .Field("EleType_Frost", &BleedCritiView::EleType_Frost)
        .Field("EleType_Thunder", &BleedCritiView::EleType_Thunder)
        .Field("EleType_Corrosion", &BleedCritiView::EleType_Corrosion);
}

void BleedCritiView::OnAwake() {
    View::OnAwake();
    m_RectTrans = GetComponent<RectTransform>();
    m_Text = RequireElement<Text>(GetTransform(), "Text");
    m_TemplateColor = m_Text->GetColor();
}

void BleedCritiView::OnEnable() {
    m_EntityTrans = nullptr;
    m_Text->SetColor(m_TemplateColor);
}

void BleedCritiView::SetValue(Transform* entity, const DamageResult& result) {
    std::string text;
    // The order decides: a crit wins over a miss. Crits, misses and heals keep the template's
    // colour; only a plain or parried hit takes its element's.
    if (result.Crit) {
        text = std::to_string(result.Damage);
    } else if (result.Miss) {
        text = "miss";
    } else if (result.Damage < 1) {
        // Damage below 1 reads as a heal: -30 gives "+30", and 0 gives "+0".
        text = fmt::format("+{0}", 0 - static_cast<std::uint64_t>(result.Damage)); // the least has no negative
    } else {
        text = result.Parry ? fmt::format("{0}({1})", result.Damage, LanguageManager::Get(ParryWord))
                            : std::to_string(result.Damage);
        SetTextColor(result.EleType);
    }

    const auto number = ParsePaddedNumber<std::int64_t>(text);
    // A hit of 2500 reads "2.5k" on others but stays 2500 on the main hero, where 1000001 is the
    // first to shorten, to "1.0m". Text that isn't a number, such as "miss", is left alone.
    if (number && (entity != GameNode::MainHero() || *number > LongestOnMainHero))
        text = LargeNumber(text);
    SetTextValue(entity, text);
}

void BleedCritiView::SetTextValue(Transform* entity, std::string_view text) {
    m_Text->SetText(text);
    m_EntityTrans = entity;
    // A random target spreads texts that start from the same point.
    m_TarOffset = Vec2(Random::Decoration::Range(-100, 100), Random::Decoration::Range(10, 70));
    m_CurOffset = Vec2(0);
    if (entity) // a killing blow may take it away before the next frame
        PlaceAt(*entity);
}

void BleedCritiView::SetTextColor(EleType element) {
    switch (element) {
    case EleType::Flame: return m_Text->SetColor(EleType_Flame);
    case EleType::Frost: return m_Text->SetColor(EleType_Frost);
    case EleType::Thunder: return m_Text->SetColor(EleType_Thunder);
    case EleType::Corrosion: return m_Text->SetColor(EleType_Corrosion);
    default: return m_Text->SetColor(EleType_None);
    }
}

std::string BleedCritiView::LargeNumber(std::string_view text) {
    // Largest first, because the first unit that fits is taken; otherwise millions would come out
    // in thousands.
    static constexpr std::pair<std::int64_t, char> Units[] = {{1'000'000'000, 'b'}, {1'000'000, 'm'}, {1000, 'k'}};
    const std::int64_t value = ParsePaddedNumber<std::int64_t>(text).value_or(0);
    for (const auto& [unit, letter] : Units) {
        if (value >= unit) {
            // Counts in half tenths, then rounds: 1250 / 50 = 25, and (25 + 1) / 2 = 13, so
            // "1.3k".
            const std::int64_t tenths = (value / (unit / 20) + 1) / 2; // halves go up
            return fmt::format("{}.{}{}", tenths / 10, tenths % 10, letter);
        }
    }
    return std::string(text);
}

void BleedCritiView::OnLateFrame(float deltaTime) {
    const Transform* entity = m_EntityTrans.Get();
    if (!entity)
        return;
    // Each frame covers a share of what is left, so the drift slows down: 0.02 s covers a tenth.
    // The clamp makes a frame of 0.2 s or more land on the target instead of passing it.
    m_CurOffset += (m_TarOffset - m_CurOffset) * glm::clamp(deltaTime * DriftRate, 0.0f, 1.0f);
    PlaceAt(*entity);
}

void BleedCritiView::PlaceAt(const Transform& entity) {
    // When the entity has no point on the UI, the text stays where it was.
    if (const auto point = FieldToUI(entity.Position()))
        m_RectTrans->SetAnchoredPosition(*point + m_CurOffset);
}
