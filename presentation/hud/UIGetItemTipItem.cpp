/*
 * Turns one entry into a coloured line of text, then raises and fades it by tweens. UIGetItemTips
 * calls InitData, then MoveUp for this line and again for each newer one, and DoFade, whose end
 * reports back through the callback. Clear breaks off both tweens and rewinds the line, so that
 * the same object can serve another entry.
 */
#include "presentation/hud/UIGetItemTipItem.h"

#include "engine/core/Describe.h"
#include "engine/core/Numbers.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "framework/ui/LanguageManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/Split.h"
#include "shell/game/ItemConst.h"
#include "tables/Tables.h"
#include "tables/lookups/MetaLookups.h"

#include <fmt/core.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

/// A language text with the item's name as {0} and the count as {1}.
constexpr int LineFormat = 193;
constexpr Vec3 StartPosition{0, 250, 0};
constexpr float LineHeight = 75;
constexpr float MoveSeconds = 0.3f, StandSeconds = 1.5f, FadeSeconds = 0.5f;
constexpr float FadedAlpha = 0.2f;

std::string NameColor(const ItemBusinessData& item) {
    if (item.ID == ItemConst::Gold)
        return "ffe600";
    // A diamond is coloured by a fixed quality instead of the one in its row.
    const int quality = item.ID == ItemConst::Diamond ? ItemConst::lvQuaility : item.Quality;
    return UIGetItemTipItem::ColorToHex(UIManager::GetQualityColor(quality));
}

} // namespace

void UIGetItemTipItem::Describe(TypeBuilder<UIGetItemTipItem>& type) {
    type.Base<Component>()
        .Field("tipText", &UIGetItemTipItem::tipText)
        .Field("canvasGroup", &UIGetItemTipItem::canvasGroup);
}

void UIGetItemTipItem::InitData(std::string_view data, FadedCallback callback) {
    m_Callback = std::move(callback);
    // Done before the parsing, which may throw; the owner then calls Clear, which drops the
    // callback again.
    Rewind();

    const std::vector<std::string_view> parts = Split(data, '&');
    const auto id = ParsePaddedNumber<int>(parts[0]);
    // An entry without "&" has no count and is refused below, as an unknown id is.
    const auto count = parts.size() > 1 ? ParsePaddedNumber<int>(parts[1]) : std::nullopt;
    const ItemBusinessData* item = id ? Tables::Get<ItemBusinessDataList>().Get(*id) : nullptr;
    if (!item || !count)
        throw std::invalid_argument(fmt::format("The item tip \"{0}\" is no known item with a count", data));

    const std::string name = fmt::format("<color=#{0}>{1}</color>", NameColor(*item), LanguageManager::Get(item->Name));
    // The format is a language text known only at run time, which fmt accepts only through
    // fmt::runtime.
    tipText->SetText(fmt::format(fmt::runtime(LanguageManager::Get(LineFormat)), name, *count));
}

void UIGetItemTipItem::MoveUp() {
    m_Move.Kill();
    // Rises from its present height, so undisturbed moves go from 250 to 325 and then to 400.
    m_Move =
        Tween::LocalMove(GetTransform(), Tween::Axis::Y, GetTransform().LocalPosition().y + LineHeight, MoveSeconds);
}

void UIGetItemTipItem::DoFade() {
    m_Fade.Kill();
    canvasGroup->SetAlpha(1);
    // The callback comes after 1.5 + 0.5 = 2 seconds. The line is still faintly visible then, at
    // 0.2, until Clear hides it.
    m_Fade = Tween::Fade(*canvasGroup, FadedAlpha, FadeSeconds).SetDelay(StandSeconds);
    m_Fade.OnComplete({this, [this] { m_Callback(this); }});
}

void UIGetItemTipItem::Clear() {
    // A line may be cleared before its fade ends, to make room. Without the kill below it would
    // report a second time.
    m_Callback = {};
    m_Move.Kill();
    m_Fade.Kill();
    Rewind();
    GetObject().SetActive(false);
}

void UIGetItemTipItem::Rewind() {
    canvasGroup->SetAlpha(1);
    GetTransform().SetLocalPosition(StartPosition);
}

std::string UIGetItemTipItem::ColorToHex(Color color) {
    // Channels run from 0 to 1 and alpha is left out: red 1, green 0.2, blue 0 gives "FF3300".
    return fmt::format("{0:02X}{1:02X}{2:02X}", RoundToInt(color.r * 255), RoundToInt(color.g * 255),
                       RoundToInt(color.b * 255));
}
