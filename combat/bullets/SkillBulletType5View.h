#pragma once

#include "combat/bullets/RayBulletView.h"
#include "engine/tween/Tween.h"
#include "framework/timers/Timer.h"

struct SkillBulletType5BusinessData;
namespace Engine {
class Animation;
class LineRenderer;
} // namespace Engine

/// Kind 5, lightning: one line, cast at the start, that may pierce, rebound, or jump on after a delay.
/// Template: one or more line renderers in world space, of width 1 (the row's `Width` multiplies it when `OrChange` is
/// above 0), and perhaps an `Animation` on the root. All of it is copied for each segment after the first.
class SkillBulletType5View final : public RayBulletView {
    /// The bullet's object, or a copy of it: draws one segment.
    struct Segment {
        struct Line {
            Engine::Handle<Engine::LineRenderer> Renderer;
            Engine::Tween Pulse;
        };

        explicit Segment(Engine::SceneObject& object);
        void Draw(Engine::Vec3 from, Engine::Vec3 to, const SkillBulletType5BusinessData& row);
        void Hide();

        Engine::Handle<Engine::SceneObject> Object;
        Engine::Handle<Engine::Animation> Animation;
        std::vector<Line> Lines;
    };

    bool OnInit() override;
    void OnDespawn() override;
    /// Casts from `m_StartPosition` on, with all rebounds, and draws that unless a hit has ended the bullet.
    void Strike(Engine::Vec3 direction);
    /// Casts one segment. Answers the wall that the line goes on from, if it does.
    std::optional<Engine::RaycastHit> TriggerTestInternal(Engine::Vec3 direction);
    void OnHitEntity(Entity& victim, const Engine::RaycastHit& hit);
    void CatapultBullet();
    void DrawSegments();
    Engine::SceneObject& CopyForSegment();

    const SkillBulletType5BusinessData* m_BulletData = nullptr;
    /// Where the next segment starts.
    Engine::Vec3 m_StartPosition;
    int m_WallBounceIndex = 0;
    /// The line has ended on something once; jumps don't reset this.
    bool m_HitWall = false;
    LumoFramework::DelayedCall m_NextJump;
    /// The bullet's own object first. The copies stay with it in the pool.
    std::vector<Segment> m_Segments;
};
