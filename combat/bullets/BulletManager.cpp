#include "combat/bullets/BulletManager.h"

#include "combat/bullets/BulletTemplates.h"
#include "combat/bullets/ChildBullets.h"
#include "combat/bullets/SkillBulletBaseView.h"
#include "combat/patterns/ZorBullet.h"
#include "engine/core/Describe.h"
#include "framework/util/AppConst.h"
#include "framework/util/LoggerHelper.h"
#include "tables/lookups/BulletLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

template <class Bullet>
void AddOnce(LiveList<Bullet>& list, Bullet& bullet) {
    if (!list.Add(bullet) && AppConst::DebugMode)
        LoggerHelper::Error("This bullet is already added in m_bulletList.");
}

template <class Test>
void InterruptIf(LiveList<SkillBulletBaseView>& list, Test test) {
    list.Walk([&](SkillBulletBaseView& bullet) {
        if (test(bullet))
            bullet.Despawn(/*interrupt=*/true);
    });
}

void ReleaseAll(LiveList<ZorBullet>& list) {
    list.Walk([&](ZorBullet& bullet) {
        list.Remove(bullet);
        bullet.Release();
    });
}

} // namespace

void BulletManager::Describe(TypeBuilder<BulletManager>& type) {
    type.Base<IModule>()
        .Method("UpdateZorBullets", &BulletManager::UpdateZorBullets)
        .Method("AddZorBullet", &BulletManager::AddZorBullet)
        .Method("RemoveZorBullet", &BulletManager::RemoveZorBullet)
        .Method("AddSkillBulletView", &BulletManager::AddSkillBulletView)
        .Method("RemoveSkillBulletView", &BulletManager::RemoveSkillBulletView)
        .Method("RemoveSkillBullet", &BulletManager::RemoveSkillBullet)
        .Method("OnEnterNextLevel", &BulletManager::OnEnterNextLevel)
        .Method("RemoveAllBullets", &BulletManager::RemoveAllBullets);
}

BulletManager::BulletManager()
    : m_Templates(std::make_unique<BulletTemplates>()), m_Children(std::make_unique<ChildBullets>(*this)) {}

BulletManager::~BulletManager() = default;

void BulletManager::FixedUpdate(float deltaTime) {
    UpdateZorBullets(deltaTime);
    m_SkillBulletList.CloseGaps();
}

void BulletManager::UpdateZorBullets(float deltaTime) {
    // A hit runs listeners, and one that throws mustn't freeze the older bullets.
    m_bulletList.Walk(
        [deltaTime](ZorBullet& bullet) { LoggerHelper::Guard([&] { bullet.UpdateBullet(deltaTime); }, &bullet); },
        [](const ZorBullet& bullet) { bullet.PrefetchParts(); });
}

void BulletManager::AddZorBullet(ZorBullet& bullet) {
    AddOnce(m_bulletList, bullet);
}

void BulletManager::RemoveZorBullet(ZorBullet& bullet) {
    m_bulletList.Remove(bullet);
}

void BulletManager::AddSkillBulletView(SkillBulletBaseView& bullet) {
    AddOnce(m_SkillBulletList, bullet);
}

void BulletManager::RemoveSkillBulletView(SkillBulletBaseView& bullet) {
    m_SkillBulletList.Remove(bullet);
}

void BulletManager::RemoveSkillBullet(int id) {
    InterruptIf(m_SkillBulletList, [id](const SkillBulletBaseView& bullet) {
        return bullet.CommonData() && bullet.CommonData()->ID == id;
    });
}

void BulletManager::RemoveBulletsOn(const Transform& carrier) {
    InterruptIf(m_SkillBulletList, [&](const SkillBulletBaseView& bullet) {
        const Transform* parent = bullet.GetTransform().Parent();
        return parent && parent->IsChildOf(carrier);
    });
}

void BulletManager::OnEnterNextLevel() {
    ReleaseAll(m_bulletList);
    InterruptIf(m_SkillBulletList, [](const SkillBulletBaseView& bullet) { return bullet.OrRemove(); });
    m_Children->OnEnterNextLevel();
}

void BulletManager::RemoveAllBullets() {
    m_UntilAllRemoved.End();
    ReleaseAll(m_bulletList);
    m_SkillBulletList.Walk([this](SkillBulletBaseView& bullet) {
        m_SkillBulletList.Remove(bullet);
        bullet.Despawn(/*interrupt=*/true);
    });
    m_Children->DropAll();
    m_Templates->Clear();
}
