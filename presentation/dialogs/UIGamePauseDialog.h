/*
 * Declares a pause screen as one class over two bases, PausingDialog and ExperienceShown. Three
 * private Show methods divide the display into experience, switches and skills, and the template
 * hands in the scene objects and texts.
 */
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "presentation/dialogs/PausingDialog.h"
#include "presentation/hud/ExperienceShown.h"

/// The battle's pause: the hero's level and strength, the skills of this run, the sound switches, and the ways on.
class UIGamePauseDialog final : public PausingDialog, public ExperienceShown {
public:
    static void Describe(Engine::TypeBuilder<UIGamePauseDialog>& type);

    // Static, like the three after it, so code with no pause dialog at hand can also read and set
    // the sound and music switches.
    static bool SoundEnable();
    static void SetSoundEnable(bool enable);
    static bool MusicEnable();
    static void SetMusicEnable(bool enable);

    void OnOpen() override;
    void OnClose() override;

    void ContinueClick();
    void SoundClick();
    void MusicClick();
    void JoyStickClick();
    void HomeClick();
    void InfoClick();

private:
    void OnFrame(float deltaTime) override;
    // Being static, it has no dialog to work on, unlike the click handlers above.
    static void AnswerClick();
    void ShowExperience();
    void ShowSwitches();
    void ShowSkills();

    std::vector<Engine::LifeHandle<Engine::Transform>> skillTrans;

    // Set by the template.
    Engine::Handle<Engine::Transform> skillItem, skillParent;
    Engine::Handle<Engine::ScrollView> scrollRect;
    Engine::Handle<Engine::SceneObject> soundOn, soundOff, musicOn, musicOff;
    Engine::Handle<Engine::Image> soundImg, musicImg;
    Engine::Handle<Engine::Text> lvlTxt, lifeTxt, attackTxt;
    Engine::Handle<Engine::Slider> expSlider;
};
