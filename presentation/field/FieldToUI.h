#pragma once

#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "engine/render/Camera.h"

/// Where the main camera shows a point of the world, in UI units from the lower left; none without that camera.
inline std::optional<Engine::Vec2> FieldToUI(Engine::Vec3 point) {
    const Engine::Camera* camera = GameNode::MainCamera();
    if (!camera)
        return std::nullopt;
    const Engine::Vec3 onScreen = camera->WorldToScreenPoint(point);
    return GameLogic::ConvertScreenResolution(onScreen.x, onScreen.y);
}
