// The arrow at the edge of the screen that shows where the heroes' target is.
#include "battle/entities/EnemyEntity.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/GameNode.h"
#include "engine/render/Camera.h"
#include "engine/scene/Template.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/util/ViewConst.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// How far the camera's line of sight falls for each unit that it goes forward.
constexpr float ViewSlope = 1.4f;

Vec2 OnGround(Vec3 point) {
    return {point.x, point.z};
}

float Cross(Vec2 a, Vec2 b) {
    return a.x * b.y - a.y * b.x;
}

} // namespace

bool EnemyEntity::IsVisible() const {
    return !GameNode::MainCamera() || CommonUtility::InCameraRange(GetTransform().Position());
}

void EnemyEntity::ShowTips() {
    if (IsVisible())
        HideTips();
    else if (!m_Tips && m_TipsTemplate)
        m_Tips = PoolMgr()->Spawn(ViewConst::prefab_UIEnemyTips, &m_TipsTemplate->Root().GetTransform(), {}, {},
                                  GameNode::EnemyRoot(), /*refCountIncrease=*/true);
}

void EnemyEntity::HideTips() {
    ReturnToPool(m_Tips);
}

void EnemyEntity::UpdateTips() {
    if (!m_Tips)
        return;
    const Camera* camera = GameNode::MainCamera();
    const Transform* hero = GameNode::MainHero();
    if (!camera || !hero)
        return;

    const Vec3 eye = camera->GetTransform().Position();
    const Vec3 topRight = camera->ViewportToWorldPoint({1, 1, std::abs(eye.z)});
    const Vec3 bottomRight = camera->ViewportToWorldPoint({1, 0, std::abs(eye.z)});
    const float left = 2 * eye.x - topRight.x;
    const float right = topRight.x;
    const float bottom = bottomRight.z + bottomRight.y / ViewSlope;
    const float top = topRight.z + topRight.y / ViewSlope;

    struct Edge {
        Vec2 From, To;
        /// Along x, so that the arrow is whole on the screen.
        float Inset;
    };
    const Edge edges[] = {{{left, bottom}, {left, top}, 1},
                          {{right, bottom}, {right, top}, -1},
                          {{left, bottom}, {right, bottom}, 0},
                          {{left, top}, {right, top}, 0}};
    for (const Edge& edge : edges) {
        Vec2 crossing;
        if (CheckGetIntersection(OnGround(hero->Position()), OnGround(GetTransform().Position()), edge.From, edge.To,
                                 crossing) == 1)
            return m_Tips->SetPosition({crossing.x + edge.Inset, 0, crossing.y});
    }
    m_Tips->SetPosition({});
}

int EnemyEntity::CheckGetIntersection(Vec2 a, Vec2 b, Vec2 c, Vec2 d, Vec2& intersection) {
    const float determinant = Cross(b - a, d - c);
    if (determinant == 0)
        return 0;
    // As shares of the two segments: comparing coordinates would let rounding miss a level or upright edge.
    const float alongFirst = Cross(c - a, d - c) / determinant;
    const float alongSecond = Cross(c - a, b - a) / determinant;
    intersection = c + alongSecond * (d - c);
    return alongFirst >= 0 && alongFirst <= 1 && alongSecond >= 0 && alongSecond <= 1 ? 1 : -1;
}
