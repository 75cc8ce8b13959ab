#pragma once

#include "engine/render/Camera.h"
#include "engine/render/RenderTypes.h"
#include "engine/scene/Template.h"

#include <gmock/gmock.h>

/// An asset of that class from its stored form, which refers to no other.
template <class T>
std::shared_ptr<T> Decoded(std::string_view bytes) {
    Engine::RegisterRenderTypes();
    return std::static_pointer_cast<T>(Engine::TypeOf<T>().Decode({"Sample", bytes}));
}

/// An object in the scene, from the text of its template.
inline Engine::SceneObject& Staged(std::string_view json) {
    Engine::RegisterRenderTypes();
    return Engine::Template::FromText("Sample", json)->Instantiate();
}

/// Looks along z from z = −10, and sees from −5 to 5 in height.
inline Engine::Camera& StagedCamera() {
    return *Staged(
                R"({"position": [0, 0, -10], "components": {"Camera": {"Orthographic": true, "Background": "#000000"}}})")
                .GetComponent<Engine::Camera>();
}

template <class T>
void ExpectRefused(std::string_view bytes, const std::string& complaint) {
    EXPECT_THAT([&] { Decoded<T>(bytes); }, testing::ThrowsMessage<Engine::ContentError>(testing::AllOf(
                                                testing::HasSubstr("Sample"), testing::HasSubstr(complaint))))
        << bytes;
}

MATCHER_P(IsAt, wanted, "") {
    *result_listener << "it is at " << arg.x << ", " << arg.y << ", " << arg.z;
    return glm::distance(Engine::Vec3(arg), wanted) < 2e-3f;
}
