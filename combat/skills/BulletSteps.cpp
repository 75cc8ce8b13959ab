/*
 * Fires bullets from a time line in two ways. The bullet steps look their row up at the start,
 * fire at the trigger and keep a handle to the bullet, through which a stop or new target reaches
 * it. The pattern steps prepare the owner's shot controller at the start, then fire and stop it by
 * row number.
 */
#include "combat/skills/BulletSteps.h"

#include "battle/entities/Entity.h"
#include "combat/bullets/SkillBulletBaseView.h"
#include "combat/bullets/SkillBullets.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"

void SkillTimingLineCreateBullet::OnStartTimer() {
    m_BulletData = Tables::Get<SkillBulletCommonBusinessDataList>().Get(Num());
}

void SkillTimingLineCreateBullet::OnTrigger() {
    // An unknown row or one without a resource fires nothing, which leaves the handle null for the
    // later calls.
    if (!m_BulletData || m_BulletData->BulletRes.empty())
        return;
    m_SkillBulletView = Fire(*m_BulletData);
    if (Finished()) // the bullet's first hit has stopped this step, which didn't know the bullet yet
        OnStop();
}

SkillBulletBaseView* SkillTimingLineCreateBullet::Fire(const SkillBulletCommonBusinessData& data) {
    return SkillBullets::Fire(TimeLineID(), data, &Owner(), AttributeData(), Target());
}

SkillBulletBaseView* SkillTimingLineCreateLinkBullet::Fire(const SkillBulletCommonBusinessData& data) {
    return SkillBullets::FireLink(TimeLineID(), data, &Owner(), AttributeData(), Target());
}

void SkillTimingLineCreateBullet::OnStop() {
    if (m_SkillBulletView)
        m_SkillBulletView->StopByInterrupt();
}

void SkillTimingLineCreateBullet::UpdateData(Entity* target, const AttributeBaseData& attributes) {
    // Before the trigger there is no bullet to tell; `Fire` reads the target and attributes when
    // it comes.
    if (m_SkillBulletView)
        m_SkillBulletView->UpdateBullet(target, attributes);
}

void SkillTimingLineCreateBullet::Clear() {
    m_BulletData = nullptr;
    // Only forgets the bullet, which flies on; ending it is the work of `OnStop`.
    m_SkillBulletView = nullptr;
}

void SkillTimingLineZorBase::OnStartTimer() {
    m_BulletHellData = ZorPatterns::FindRow(Pattern(), Num());
    ZorPatterns::Prepare(Pattern(), Num(), Owner());
}

void SkillTimingLineZorBase::OnTrigger() {
    // The target is read at the trigger, not when the controller was prepared.
    if (m_BulletHellData)
        Owner().ShotCtrlFire(Num(), Target());
}

void SkillTimingLineZorBase::OnStop() {
    if (m_BulletHellData)
        Owner().ShotCtrlStop(Num());
}
