/*
 * Gives the kinds of pickup their own flights and looks on top of the shared life cycle. Heap
 * items change only PlayAni: they take a random heading and hand their flight to Fly, which
 * notices its end. Equipment keeps the plain flight, but looks up its icon and name once in Init;
 * each SetData then strips the object and dresses it from the table row of the new item, since a
 * pooled object still wears the last one.
 */
#include "presentation/field/UIDropItems.h"

#include "battle/state/BattleManager.h"
#include "engine/core/Describe.h"
#include "engine/core/Random.h"
#include "engine/render/Picture.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/WorldText.h"
#include "framework/resources/AtlasManager.h"
#include "framework/ui/LanguageManager.h"
#include "presentation/field/Elements.h"
#include "tables/Tables.h"
#include "tables/lookups/MetaLookups.h"

#include <fmt/core.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr float HopHeight = 5;

struct QualityLook {
    const char* EffectField;
    Pixel NameColor;
};
/// By quality, from 1.
constexpr QualityLook QualityLooks[] = {{"baiEffect", {255, 255, 255, 255}},  {"lvEffect", {77, 255, 49, 255}},
                                        {"lanEffect", {49, 97, 255, 255}},    {"ziEffect", {255, 49, 243, 255}},
                                        {"chengEffect", {255, 107, 49, 255}}, {"hongEffect", {255, 0, 0, 255}}};

// An effect that the template doesn't have is an empty handle and is skipped.
void Show(const Handle<SceneObject>& effect, bool shown) {
    if (effect)
        effect->SetActive(shown);
}

} // namespace

void UIDropHeapItem::Describe(TypeBuilder<UIDropHeapItem>& type) {
    type.Base<UIDropItemBase>().Field("m_TempDeltaTime", &UIDropHeapItem::m_TempDeltaTime);
}

void UIDropHeapItem::PlayAni() {
    TurnAtRandom();
    Fly(Tween::Move(GetTransform(), m_TargetPos, m_FlyTime).SetDelay(m_TempDeltaTime).SetUnscaled());
}

void UIDropHeapItem::TurnAtRandom() {
    GetTransform().SetEulerAngles({0, Random::Decoration::Range(0.0f, 180.0f), 0});
}

void UIDropGold::PlayAni() {
    if (Battle().CurrentStageType() != StageType::DungeonCoin)
        return UIDropHeapItem::PlayAni();
    TurnAtRandom();
    Transform& coin = GetTransform();
    // With a flight of 1 s the coin climbs to HopHeight in the first 0.33 s and bounces down to
    // height 0 in the remaining 0.67 s, while X and Z move evenly over the whole second. The parts
    // must add up to m_FlyTime for the coin to land where and when the sideways movement ends.
    const float third = m_FlyTime / 3;
    Fly(Tween::Sequence()
            .Insert(0, Tween::Move(coin, Tween::Axis::X, m_TargetPos.x, m_FlyTime).SetEase(Ease::Linear))
            .Insert(0, Tween::Move(coin, Tween::Axis::Z, m_TargetPos.z, m_FlyTime).SetEase(Ease::Linear))
            .Insert(0, Tween::Move(coin, Tween::Axis::Y, HopHeight, third).SetEase(Ease::OutCirc))
            .Insert(third, Tween::Move(coin, Tween::Axis::Y, 0, 2 * third).SetEase(Ease::OutBounce)));
}

void UIDropEquipItem::Describe(TypeBuilder<UIDropEquipItem>& type) {
    type.Base<UIDropItemBase>().Field("m_TargetEffect", &UIDropEquipItem::m_TargetEffect);
    // Binds each effect under the name in its row of QualityLooks, so that one index gives both
    // the effect and the name's colour. The lambda takes i by value because it outlives the loop's
    // step.
    for (std::size_t i = 0; i < std::size(QualityLooks); ++i)
        type.Field(QualityLooks[i].EffectField,
                   [i](UIDropEquipItem& self) -> auto& { return self.m_QualityEffects[i]; });
}

void UIDropEquipItem::Init() {
    UIDropItemBase::Init();
    m_Icon = ComponentOf<SpriteRenderer>(GetTransform().FindDescendant("icon"));
    // Kept before any item's sprite replaces it, so that Undress can put it back.
    if (m_Icon)
        m_PlainIcon = m_Icon->GetSprite();
    if (Transform* shadow = GetTransform().FindDescendant("Name_Shadow"))
        m_Name = ComponentOf<WorldText>(shadow->Find("name"));
}

void UIDropEquipItem::SetData(const UIDropItemData& data, Transform* parent, int index, bool isRecyleImmediately) {
    // The base goes first: on the first use it runs Init, which finds the parts that are dressed
    // below, and it stores m_Data, which Dress reads.
    UIDropItemBase::SetData(data, parent, index, isRecyleImmediately);
    Undress();
    Dress();
}

void UIDropEquipItem::Recycle(bool immediately) {
    UIDropItemBase::Recycle(immediately);
    // The marker goes as soon as collection is asked for, even if the flight is still running and
    // the rise has to wait.
    Show(m_TargetEffect, false);
}

void UIDropEquipItem::Undress() {
    if (m_Icon)
        m_Icon->SetSprite(m_PlainIcon);
    if (m_Name)
        m_Name->SetText({});
    for (const Handle<SceneObject>& effect : m_QualityEffects)
        Show(effect, false);
    Show(m_TargetEffect, true);
}

void UIDropEquipItem::Dress() {
    const ItemBusinessData* item = Tables::Row<ItemBusinessDataList>(m_Data.m_ID);
    // An id without a row leaves the pickup as Undress made it: the template's icon, no name and
    // no quality effect.
    if (!item)
        return;
    if (m_Icon && !item->Icon.empty()) {
        AtlasManager::GetSprite(item->Icon, InThisLife(*this, [this](AtlasManager::SpritePtr sprite) {
                                    m_Icon->SetSprite(std::move(sprite));
                                }));
    }
    if (m_Name) {
        const std::string name = LanguageManager::Get(item->Name);
        const EquipBusinessData* equip = Tables::Get<EquipBusinessDataList>().Get(m_Data.m_ID);
        // An id that also has an equipment row shows its level before the name, as in "Lv.12
        // Sword"; other items show the name alone.
        m_Name->SetText(equip ? fmt::format("Lv.{0} {1}", equip->Lv, name) : name);
    }

    // Quality 3 gives index 2, "lanEffect". Quality 0 gives -1, which wraps to a huge unsigned
    // number, so the single comparison below turns away values both under 1 and over 6.
    const auto quality = static_cast<std::size_t>(item->Quality - 1);
    if (quality >= m_QualityEffects.size())
        return;
    Show(m_QualityEffects[quality], true);
    if (m_Name)
        m_Name->SetColor(QualityLooks[quality].NameColor.ToColor());
}
