#pragma once

#include "battle/entities/EnemyEntity.h"
#include "battle/entities/HeroEntity.h"
#include "combat/bullets/BulletManager.h"
#include "combat/damage/EntityHealth.h"
#include "engine/scene/Scene.h"
#include "framework/core/InjectorFactory.h"
#include "tests/support/game/Arena.h"

#include <fmt/format.h>

/// An arena with a hero in the middle, a bullet template, a marker, and a damage row that takes 100 health.
class BulletRange : public Arena {
protected:
    using Vec3 = Engine::Vec3;

    static constexpr int DamageId = 900001;

    BulletRange() {
        AddRow("SkillDamage", "ID=900001 DmgType=2 Dmg=1000 isMustHit=1");
        AddAsset("TestBullet.prefab", R"({"tag": "Bullet", "components": {"BoxCollider": {"Size": [0.2, 0.2, 0.2]}},
            "children": [{"name": "Line", "components": {"LineRenderer": {}}}, {"name": "Bone"}]})");
        AddAsset("TestMarker.prefab", "{}");
    }

    void Begin() {
        Start();
        m_Hero = &AddHero(Middle);
    }
    EnemyEntity& EnemyAt(float x, float z) { return AddEnemy(Middle + Vec3(x, 0, z)); }
    static int HitsOn(const Entity& entity) { return static_cast<int>(1000 - entity.GetEntityHealth()->CurHP()) / 100; }
    static BulletManager& Bullets() { return LumoFramework::InjectorFactory::Get<BulletManager>(); }

    /// The active instances of a template that have no parent of their own, oldest first.
    static std::vector<Engine::Transform*> Spawned(std::string_view name) {
        std::vector<Engine::Transform*> found;
        for (Engine::Transform* child :
             Engine::Scene::Find("ObjectPoolManager")->GetTransform().Find("SpawnRoot")->Children())
            if (child->GetObject().ActiveSelf() && child->GetObject().Name().ends_with(name))
                found.push_back(child);
        return found;
    }

    /// `expected` counts from the middle of the field.
    static testing::AssertionResult IsAt(Vec3 position, Vec3 expected, float tolerance = 0.02f) {
        const Vec3 at = position - Middle;
        if (glm::distance(at, expected) <= tolerance)
            return testing::AssertionSuccess();
        return testing::AssertionFailure() << fmt::format("it is at ({0}, {1}, {2})", at.x, at.y, at.z);
    }

    HeroEntity* m_Hero = nullptr;
};
