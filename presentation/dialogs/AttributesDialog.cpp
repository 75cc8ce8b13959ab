/*
 * Fills a list with five totals of the hero, read once when the dialog opens. OnOpen spawns a
 * pooled row for each value and calls Init before SetData, because SetData skips a text that Init
 * has not found.
 */
#include "presentation/dialogs/AttributesDialog.h"

#include "battle/entities/HeroEntity.h"
#include "battle/world/GameNode.h"
#include "engine/core/Describe.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/ui/LanguageManager.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/Elements.h"

using namespace Engine;
using namespace LumoFramework;

/// The language id of the first row's label; the others follow.
constexpr int FirstLabel = 1841;

void AttributeItemBase::Describe(TypeBuilder<AttributeItemBase>& type) {
    type.Base<UIView>();
}

// A pooled row can come back with its children already looked up, so the flag makes later calls do
// nothing.
void AttributeItemBase::Init() {
    if (std::exchange(m_IsInit, true))
        return;
    m_AttrNameTextPro = ComponentOf<Text>(GetTransform().Find("name"));
    m_AttrValueTextPro = ComponentOf<Text>(GetTransform().Find("value"));
}

void AttributeItemBase::SetData(std::string_view nameString, std::string_view valueString) {
    if (m_AttrNameTextPro)
        m_AttrNameTextPro->SetText(nameString);
    if (m_AttrValueTextPro)
        m_AttrValueTextPro->SetText(valueString);
}

void AttributesDialog::Describe(TypeBuilder<AttributesDialog>& type) {
    type.Base<PausingDialog>()
        .Field("m_MainAttrList", &AttributesDialog::m_MainAttrList)
        .Field("m_RowTemplate", &AttributesDialog::m_RowTemplate)
        .Method("ClickClose", &AttributesDialog::ClickClose);
}

// Without a hero the list stays empty.
void AttributesDialog::OnOpen() {
    const HeroEntity* hero = GameNode::HeroEntityScript();
    if (!hero)
        return;
    const AttributeBaseData& totals = hero->AttributeData;
    // The order must match the language ids that count up from FirstLabel: attack takes 1841, the
    // dodge rate 1845. An attack speed of 0.5 shows as 60 / 0.5 = 120, and a crit rate of 0.25 as
    // 25.
    const std::int64_t values[] = {totals.TotalAtk(), totals.TotalHp(), RoundToInt64(60 / totals.TotalAttackSpeed()),
                                   RoundToInt64(100 * totals.TotalCritRate()),
                                   RoundToInt64(100 * totals.TotalDodgeRate())};
    int label = FirstLabel;
    for (const std::int64_t value : values) {
        Transform* spawned = PoolMgr()->Spawn(ViewConst::prefab_AttributesDialogItem, m_RowTemplate.Get(), {}, {},
                                              m_MainAttrList.Get(), /*refCountIncrease=*/true);
        AttributeItemBase& row = *spawned->GetComponent<AttributeItemBase>();
        row.Init();
        row.SetData(LanguageManager::Get(label++), std::to_string(value));
    }
}

void AttributesDialog::ClickClose() {
    PlayClick();
    Close(true);
}
