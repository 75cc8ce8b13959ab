/*
 * Runs steps that last for a time of their own after the trigger. `CountdownStep` counts the time
 * down and calls the hooks through which the others turn the owner, free a turret, darken the
 * scene or scale a part. Darkness is shared by all casts and a part's scale by all steps on it, so
 * each change first kills the tween before it.
 */
#include "combat/skills/CountdownSteps.h"

#include "battle/entities/HeroEntity.h"
#include "battle/world/GameNode.h"
#include "combat/skills/Facing.h"
#include "combat/skills/SkillSeconds.h"
#include "engine/core/Time.h"
#include "engine/effects/Volume.h"
#include "engine/render/Camera.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "tables/Tables.h"

using namespace Engine;

namespace {

constexpr int ScaleFoldRow = 223;
constexpr int ScaleTweenTimeRow = 224;
constexpr float DarknessFadeSeconds = 0.3f;

/// There is one darkness for all steps, so whoever changes it ends the fade of the one before.
Tween darknessFade;

Volume* DarknessVolume() {
    const SceneObject* camera = GameNode::BlackCamera();
    return camera ? camera->GetComponentInChildren<Volume>(/*includeInactive=*/true) : nullptr;
}

// Without a volume the result is an empty tween, which callers can tell by `IsActive`.
Tween FadeDarkness(float weight) {
    darknessFade.Kill();
    Volume* volume = DarknessVolume();
    darknessFade =
        volume ? Tween::Property(*volume, &Volume::Weight, &Volume::SetWeight, weight, DarknessFadeSeconds) : Tween();
    return darknessFade;
}

void DrawBarsWith(Camera* camera) {
    const Transform* root = GameNode::UI3DRoot();
    if (Canvas* canvas = root ? root->GetComponent<Canvas>() : nullptr)
        canvas->SetCamera(camera);
}

// Also the completion callback of the fade-out, so it must work with or without a running fade.
// The bars go back to the main camera because the dark one is switched off.
void EndDarkness() {
    darknessFade.Kill();
    if (Volume* volume = DarknessVolume())
        volume->SetWeight(0);
    if (SceneObject* camera = GameNode::BlackCamera())
        camera->SetActive(false);
    DrawBarsWith(GameNode::MainCamera());
}

/// A part has one scale, however many steps overlap, so each change ends the tween of the one before.
Tween& ScalingOf(Transform& part) {
    struct Scaling : Component {
        Tween Current;
    };
    return part.GetObject().GetOrAddComponent<Scaling>().Current;
}

} // namespace

void CountdownStep::OnStartTimer() {
    m_DurationTime = SkillSeconds(Num());
}

// At a fixed step of 0.02 s, 55 ms counts three times, leaving 0.035, 0.015 and -0.005 s, and the
// third count also calls `OnTimeUp`. From then on the first test returns, so it comes only once.
void CountdownStep::OnUpdate() {
    if (!Triggered() || IsTimeUp(m_DurationTime))
        return;
    OnCount();
    m_DurationTime -= Time::FixedDeltaTime;
    if (IsTimeUp(m_DurationTime))
        OnTimeUp();
}

void SkillTimingLineFacingTarget::OnCount() {
    if (const Entity* target = Target())
        FaceAlong(Owner(), Normalized(target->GetTransform().Position() - Owner().GetTransform().Position()));
}

void SkillTimingLineUnlockRotateTarget::Lock(bool lockTarget) {
    if (auto* hero = dynamic_cast<HeroEntity*>(&Owner()))
        hero->LockTarget = lockTarget;
}

void SkillTimingLineCameraBlack::OnTrigger() {
    SceneObject* camera = GameNode::BlackCamera();
    if (!camera)
        return;
    camera->SetActive(true);
    FadeDarkness(1);
    DrawBarsWith(camera->GetComponent<Camera>());
}

void SkillTimingLineCameraBlack::OnTimeUp() {
    // The fade runs on unscaled time, so a slowed game doesn't draw it out. Without an active
    // tween the callback would never come and the dark camera would stay on, hence the direct
    // call.
    if (!FadeDarkness(0).SetUnscaled().OnComplete(EndDarkness).IsActive())
        EndDarkness();
}

void SkillTimingLineCameraBlack::OnStop() {
    EndDarkness();
}

void SkillTimingLineTankScale::OnStartTimer() {
    CountdownStep::OnStartTimer();
    m_RTrans = Owner().BaseRTrans;
    // Takes the stored base scale, not the present one, so overlapping steps don't multiply: with
    // a fold of 1.5 a second step also aims at 1.5 times the base, not 2.25.
    m_BaseScale = Owner().BaseRScale;
    m_ScaleTweenTime = Tables::GlobalFloat(ScaleTweenTimeRow);
    m_ScaleFold = Tables::GlobalFloat(ScaleFoldRow);
    m_ScaleFinished = false;
}

void SkillTimingLineTankScale::ScaleTo(Vec3 scale) {
    if (!m_RTrans)
        return;
    Tween& tween = ScalingOf(*m_RTrans);
    tween.Kill();
    tween = Tween::Scale(*m_RTrans, scale, m_ScaleTweenTime);
}

void SkillTimingLineTankScale::ShrinkBack() {
    // Time-up and stop may both come; only the first starts the tween back.
    if (!std::exchange(m_ScaleFinished, true))
        ScaleTo(m_BaseScale);
}

void SkillTimingLineTankScale::Clear() {
    // A step cleared while still enlarged snaps back at once. If it is already shrinking, its
    // tween is left to finish.
    if (!m_ScaleFinished && m_RTrans) {
        ScalingOf(*m_RTrans).Kill();
        m_RTrans->SetLocalScale(m_BaseScale);
    }
    m_RTrans = nullptr;
    m_ScaleFinished = false;
}
