#pragma once

struct AttributeBaseData;
class Entity;
class SkillBulletBaseView;
struct BulletOrigin;
struct SkillBulletCommonBusinessData;
namespace Engine {
class Transform;
}

/// How skill bullets are made.
namespace SkillBullets {

/// Takes the row's template from the pool and starts it as the row's kind. Keep the answer by `LifeHandle`. It is null
/// without a template, and for a bullet that has ended already: a bullet can hit, and so run any listener, in here.
SkillBulletBaseView* Fire(int timeLineId, const SkillBulletCommonBusinessData& data, Entity* owner,
                          const AttributeBaseData& attributes, Entity* target);
/// Fires the row as a beam (kind 6) whatever the row's `Type`.
SkillBulletBaseView* FireLink(int timeLineId, const SkillBulletCommonBusinessData& data, Entity* owner,
                              const AttributeBaseData& attributes, Entity* target);

/// Starts an instance that came from its pool as a bullet of that kind; answers as `Fire` does. An unknown kind is
/// logged, and the instance goes back.
SkillBulletBaseView* Start(Engine::Transform& instance, int kind, const SkillBulletCommonBusinessData& data,
                           const BulletOrigin& origin);

} // namespace SkillBullets
