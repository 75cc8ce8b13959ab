/*
 * Runs the pause dialog: experience, two hero totals, the sound and music switches, and the list
 * of learned skills. OnOpen fills the view, and OnClose returns the spawned skill items to the
 * pool, so skillTrans must hold each item from its spawn until then. The button handlers share
 * AnswerClick, which plays the click and closes an open skill tip. The switches live in the player
 * preferences, not in the dialog: a handler writes the preference, redraws from it and then passes
 * it to SoundManager.
 */
#include "presentation/dialogs/UIGamePauseDialog.h"

#include "battle/entities/HeroEntity.h"
#include "battle/modes/HookManager.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameNode.h"
#include "combat/effects/EffectManager.h"
#include "combat/roguelike/SkillManager.h"
#include "engine/core/Describe.h"
#include "framework/commands/CommandChannel.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/resources/AtlasManager.h"
#include "framework/sound/SoundManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ViewConst.h"
#include "presentation/dialogs/PauseSkillItem.h"
#include "presentation/widgets/NewPress.h"
#include "tables/Tables.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

void UIGamePauseDialog::Describe(TypeBuilder<UIGamePauseDialog>& type) {
    type.Base<PausingDialog>()
        .Field("skillItem", &UIGamePauseDialog::skillItem)
        .Field("skillParent", &UIGamePauseDialog::skillParent)
        .Field("scrollRect", &UIGamePauseDialog::scrollRect)
        .Field("soundOn", &UIGamePauseDialog::soundOn)
        .Field("soundOff", &UIGamePauseDialog::soundOff)
        .Field("musicOn", &UIGamePauseDialog::musicOn)
        .Field("musicOff", &UIGamePauseDialog::musicOff)
        .Field("soundImg", &UIGamePauseDialog::soundImg)
        .Field("musicImg", &UIGamePauseDialog::musicImg)
        .Field("lvlTxt", &UIGamePauseDialog::lvlTxt)
        .Field("lifeTxt", &UIGamePauseDialog::lifeTxt)
        .Field("attackTxt", &UIGamePauseDialog::attackTxt)
        .Field("expSlider", &UIGamePauseDialog::expSlider)
        .Method("ContinueClick", &UIGamePauseDialog::ContinueClick)
        .Method("SoundClick", &UIGamePauseDialog::SoundClick)
        .Method("MusicClick", &UIGamePauseDialog::MusicClick)
        .Method("JoyStickClick", &UIGamePauseDialog::JoyStickClick)
        .Method("HomeClick", &UIGamePauseDialog::HomeClick)
        .Method("InfoClick", &UIGamePauseDialog::InfoClick);
}

// On until the player has stored a choice; the same holds for the music.
bool UIGamePauseDialog::SoundEnable() {
    return UPlayerPrefs::GetBool(PrefsConst::User_Setting_Sound, true);
}

void UIGamePauseDialog::SetSoundEnable(bool enable) {
    UPlayerPrefs::SetBool(PrefsConst::User_Setting_Sound, enable);
}

bool UIGamePauseDialog::MusicEnable() {
    return UPlayerPrefs::GetBool(PrefsConst::User_Setting_Music, true);
}

void UIGamePauseDialog::SetMusicEnable(bool enable) {
    UPlayerPrefs::SetBool(PrefsConst::User_Setting_Music, enable);
}

void UIGamePauseDialog::OnOpen() {
    // The back key also asks for it while the home screen, or the idle mode's bar, is still loading.
    if (UIManager::GetUI(ViewConst::prefab_UIHome) || UIManager::IsOpening(ViewConst::prefab_UIHome) ||
        InjectorFactory::Get<HookManager>().hooking)
        return Close(/*recoveryLast=*/true);
    ShowExperience();
    const HeroEntity* hero = GameNode::HeroEntityScript();
    // Without a hero the totals are blank, not left over from an earlier opening.
    lifeTxt->SetText(hero ? std::to_string(hero->AttributeData.TotalHp()) : "");
    attackTxt->SetText(hero ? std::to_string(hero->AttributeData.TotalAtk()) : "");
    ShowSwitches();
    ShowSkills();
}

void UIGamePauseDialog::OnClose() {
    EffectManager::SomethingClick(); // the back key closes no tip by itself
    // The list is emptied before the items go back, so a second close cannot despawn them again.
    // Handles that no longer hold an item are skipped.
    for (const auto& item : std::exchange(skillTrans, {}))
        if (item)
            PoolMgr()->Despawn(item.Get());
}

// A new press closes an open tip, even one that hits no button.
void UIGamePauseDialog::OnFrame(float) {
    if (NewPress())
        EffectManager::SomethingClick();
}

void UIGamePauseDialog::ShowExperience() {
    expSlider->SetValue(expValue);
    lvlTxt->SetText(expLevel);
}

void UIGamePauseDialog::ShowSwitches() {
    // Sets one switch: exactly one of its two marks is active, and the button's face follows the
    // same state.
    const auto show = [](bool on, SceneObject& onMark, SceneObject& offMark, Image& face) {
        onMark.SetActive(on);
        offMark.SetActive(!on);
        face.SetSprite(AtlasManager::GetAtlasSprite(on ? "Inside_zanting_Btn_liang" : "Inside_zanting_Btn_an"));
    };
    show(SoundEnable(), *soundOn, *soundOff, *soundImg);
    show(MusicEnable(), *musicOn, *musicOff, *musicImg);
}

void UIGamePauseDialog::ShowSkills() {
    const SkillManager& skills = InjectorFactory::Get<SkillManager>();
    std::vector<const PassiveSkillBusinessData*> rows;
    // Learned skills without a table row, or whose OrRLSkill is not 1, are left out.
    for (const auto& [id, count] : skills.GetLearnedSkill())
        if (const auto* row = Tables::Get<PassiveSkillBusinessDataList>().Get(id); row && row->OrRLSkill == 1)
            rows.push_back(row);
    // Highest quality first, then highest KindLv: (4, 1) comes before (3, 3), and that before (3,
    // 1). Equal pairs keep the order of GetLearnedSkill.
    std::ranges::stable_sort(rows, std::greater(),
                             [](const auto* row) { return std::pair(row->Quality, row->KindLv); });

    for (const PassiveSkillBusinessData* row : rows) {
        Transform* spawned =
            PoolMgr()->Spawn(ViewConst::prefab_SkillItemSmallModel, skillItem.Get(), {}, {}, skillParent.Get(),
                             /*refCountIncrease=*/true);
        skillTrans.emplace_back(spawned);
        PauseSkillItem& item = *spawned->GetComponent<PauseSkillItem>();
        // OnInitData reads data and learnCount at once, so they are set before it. A drag that
        // starts on the item needs scrollRect.
        item.data = row;
        item.learnCount = skills.GetLearnedSkillCount(row->ID);
        item.scrollRect = scrollRect;
        item.OnInitData();
    }
}

void UIGamePauseDialog::AnswerClick() {
    PlayClick();
    EffectManager::SomethingClick();
}

void UIGamePauseDialog::ContinueClick() {
    AnswerClick();
    Close(true);
    // Close may destroy the dialog, and its widgets must not be touched after that.
    if (!IsDestroyed())
        ShowExperience();
}

void UIGamePauseDialog::SoundClick() {
    AnswerClick();
    SetSoundEnable(!SoundEnable());
    ShowSwitches();
    // Reads back the preference that was just flipped, so this is the new state.
    InjectorFactory::Get<SoundManager>().SetSfxEnable(SoundEnable());
}

void UIGamePauseDialog::MusicClick() {
    AnswerClick();
    SetMusicEnable(!MusicEnable());
    ShowSwitches();
    SoundManager& sounds = InjectorFactory::Get<SoundManager>();
    sounds.SetBgmEnable(MusicEnable());
    // Besides the enabled state, the track itself is resumed or paused to match the new
    // preference.
    if (MusicEnable())
        sounds.BgmUnPause();
    else
        sounds.BgmPause();
}

void UIGamePauseDialog::JoyStickClick() {
    AnswerClick();
    Close(true);
    // The pause dialog's prefab name goes along as data, so the next dialog can tell where it was
    // opened from.
    UIManager::ShowUI(ViewConst::prefab_UIJoyStickSettingDialog, UIOpenType::Stack, {},
                      {ViewConst::prefab_UIGamePauseDialog});
}

void UIGamePauseDialog::HomeClick() {
    const StageData* stage = Battle().GetCurrentConfigData();
    // A DemoPlay battle finishes at once, without the question, the click sound or a Close here.
    if (stage && static_cast<StageType>(stage->Type) == StageType::DemoPlay)
        return Post<BattleFinishSignal>();
    AnswerClick();
    Close(true);
    UIManager::ShowUI(ViewConst::prefab_EnsureRetureHome, UIOpenType::Replace);
}

void UIGamePauseDialog::InfoClick() {
    AnswerClick();
    // Opens on the stack without closing this dialog, and only if there is a hero, whose
    // attributes are converted and handed over as data.
    if (const HeroEntity* hero = GameNode::HeroEntityScript())
        UIManager::ShowUI(ViewConst::prefab_UIAttribute, UIOpenType::Stack, {},
                          {Convert<AttributeBaseData>::To(hero->AttributeData)});
}
