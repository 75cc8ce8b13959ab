/*
 * Shows one learned skill in the pause dialog and tells a tap from a drag. OnInitData fills the
 * view from data and learnCount, which the dialog sets beforehand. Drag events are passed on to
 * the dialog's scroll view, while the dragging flag keeps ClickFunction from showing a tip.
 */
#include "presentation/dialogs/PauseSkillItem.h"

#include "combat/effects/EffectManager.h"
#include "engine/core/Describe.h"
#include "engine/ui/RectTransform.h"
#include "framework/core/InjectorFactory.h"
#include "framework/resources/AtlasManager.h"
#include "framework/ui/LanguageManager.h"
#include "tables/Tables.h"
#include "tables/lookups/MetaLookups.h"

using namespace Engine;
using namespace LumoFramework;

void PauseSkillItem::Describe(TypeBuilder<PauseSkillItem>& type) {
    type.Base<View>()
        .Field("nameTxt", &PauseSkillItem::nameTxt)
        .Field("iconImg", &PauseSkillItem::iconImg)
        .Field("kuangImg", &PauseSkillItem::kuangImg)
        .Field("bgImg", &PauseSkillItem::bgImg)
        .Field("lvImg", &PauseSkillItem::lvImg)
        .Field("tankIcon", &PauseSkillItem::tankIcon)
        .Field("lvGo", &PauseSkillItem::lvGo)
        .Field("allTextObj", &PauseSkillItem::allTextObj)
        .Field("baiColor", &PauseSkillItem::baiColor)
        .Field("lvColor", &PauseSkillItem::lvColor)
        .Field("lanColor", &PauseSkillItem::lanColor)
        .Field("ziColor", &PauseSkillItem::ziColor)
        .Field("chengColor", &PauseSkillItem::chengColor)
        .Field("hongColor", &PauseSkillItem::hongColor)
        .Method("ClickFunction", &PauseSkillItem::ClickFunction);
}

void PauseSkillItem::OnInitData() {
    // A pooled item may carry the flag over from its last use.
    dragging = false;
    // There is one description for each count, and the last serves for higher ones: learned 3
    // times with 2 texts gives min(3, 2) = 2, so index 1. No texts, or a count of 0, gives an
    // empty description.
    const int described = std::min(learnCount, static_cast<int>(data->Des.size()));
    skillDes = described > 0 ? LanguageManager::Get(data->Des[static_cast<std::size_t>(described - 1)]) : "";
    nameTxt->SetText(LanguageManager::Get(data->Name));
    LoadSprite(data->Icon, *iconImg);
    ShowQuality();
    lvGo->SetActive(true);
    if (data->KindLv >= 1 && data->KindLv <= 3)
        lvImg->SetSprite(AtlasManager::GetAtlasSprite("Skill_level_0" + std::to_string(data->KindLv)));
    ShowTank();
}

void PauseSkillItem::ShowQuality() {
    const auto frame = [this](std::string_view background, Color color) {
        bgImg->SetSprite(AtlasManager::GetAtlasSprite(background));
        kuangImg->SetColor(color);
    };
    switch (data->Quality) {
    case 2: frame("Common_Skill_pinzhikuang_lv", {0.20392157f, 0.7176471f, 0.18039216f, 1}); break;
    case 3: frame("Common_Skill_pinzhikuang_lan", {0.05490196f, 0.6313726f, 1, 1}); break;
    case 4: frame("Common_Skill_pinzhikuang_zi", {0.7137255f, 0.09411765f, 1, 1}); break;
    default: break;
    }
    // Indexed from quality 2: 2 takes lvColor, 6 takes hongColor, and anything outside 2 to 6
    // falls back to baiColor, which also keeps the index in range.
    const Color fromSecond[] = {lvColor, lanColor, ziColor, chengColor, hongColor};
    nameTxt->SetColor(data->Quality >= 2 && data->Quality <= 6 ? fromSecond[data->Quality - 2] : baiColor);
}

void PauseSkillItem::ShowTank() {
    const bool forAll = data->UnlockRole.empty();
    allTextObj->SetActive(forAll);
    // An empty UnlockRole means that the skill is for all tanks. Otherwise the first entry alone
    // picks the icon, which stays hidden if the table has no such row.
    const auto* tank = forAll ? nullptr : Tables::Get<ItemBusinessDataList>().Get(data->UnlockRole.front());
    tankIcon->GetObject().SetActive(tank != nullptr);
    if (tank)
        LoadSprite(tank->Icon, *tankIcon);
}

void PauseSkillItem::LoadSprite(std::string_view name, Image& image) {
    const auto show = [&image](std::shared_ptr<Sprite> sprite) { image.SetSprite(std::move(sprite)); };
    // The callback holds a plain reference to the image, so it must not run once this item is
    // gone; hence the wrapping in InThisLife.
    AtlasManager::GetSprite(name, InThisLife(*this, show));
}

void PauseSkillItem::OnBeginDrag(const PointerEvent& event) {
    dragging = true;
    scrollRect->OnBeginDrag(event);
    EffectManager::SomethingClick();
}

void PauseSkillItem::OnDrag(const PointerEvent& event) {
    scrollRect->OnDrag(event);
}

void PauseSkillItem::OnEndDrag(const PointerEvent& event) {
    scrollRect->OnEndDrag(event);
    dragging = false;
}

void PauseSkillItem::ClickFunction() {
    // A click that arrives between OnBeginDrag and OnEndDrag belongs to a scroll and shows no tip.
    if (!dragging)
        InjectorFactory::Get<EffectManager>().ShowTip(*GetComponent<RectTransform>(), skillDes);
}
