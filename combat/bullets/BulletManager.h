#pragma once

#include "combat/bullets/LiveList.h"
#include "engine/core/Epoch.h"
#include "framework/core/IModule.h"

class BulletTemplates;
class ChildBullets;
class SkillBulletBaseView;
class ZorBullet;
namespace Engine {
class Transform;
}

/// The module that knows every bullet in flight. It steps the pattern bullets; skill bullets step themselves, and are
/// listed to be ended together. Every operation may be called from inside a bullet's step.
class BulletManager : public LumoFramework::IModule {
public:
    static void Describe(Engine::TypeBuilder<BulletManager>& type);

    BulletManager();
    ~BulletManager() override;

    void FixedUpdate(float deltaTime) override;
    /// One step of every pattern bullet, the newest first.
    void UpdateZorBullets(float deltaTime);

    // Bullets call these themselves.
    void AddZorBullet(ZorBullet& bullet);
    void RemoveZorBullet(ZorBullet& bullet);
    void AddSkillBulletView(SkillBulletBaseView& bullet);
    void RemoveSkillBulletView(SkillBulletBaseView& bullet);

    // These end bullets as interrupted, so without children.
    /// The skill bullets of that `SkillBulletCommon` row.
    void RemoveSkillBullet(int id);
    /// The skill bullets that hang anywhere below `carrier`: for an entity or bullet that is about to go to its pool.
    void RemoveBulletsOn(const Engine::Transform& carrier);
    /// All pattern bullets, and the skill bullets whose row has `OrRemoved`, also those that are still on their way.
    void OnEnterNextLevel();
    /// All, and the child bullets that are still on their way.
    void RemoveAllBullets();

    /// True until the next `RemoveAllBullets`, which also drops the summons that are under way.
    Engine::Ticket UntilAllRemoved() const { return &m_UntilAllRemoved; }
    int ZorBulletCount() const { return m_bulletList.Count(); }
    int SkillBulletCount() const { return m_SkillBulletList.Count(); }

    BulletTemplates& Templates() { return *m_Templates; }
    ChildBullets& Children() { return *m_Children; }

private:
    LiveList<ZorBullet> m_bulletList;
    LiveList<SkillBulletBaseView> m_SkillBulletList;
    std::unique_ptr<BulletTemplates> m_Templates;
    std::unique_ptr<ChildBullets> m_Children;
    Engine::Epoch m_UntilAllRemoved;
};
