/*
 * Builds the solids of the physics tests, each on a new object of its own, and compares points
 * within a tolerance, printing both when they differ.
 */
#pragma once

#include "engine/physics/Collider.h"

#include <gtest/gtest.h>

template <class T>
T& PlaceCollider(Engine::Vec3 position, std::string name = "Solid") {
    Engine::SceneObject& object = Engine::SceneObject::Create(std::move(name));
    object.GetTransform().SetPosition(position);
    return object.AddComponent<T>();
}

inline Engine::BoxCollider& PlaceBox(Engine::Vec3 position, Engine::Vec3 size = Engine::Vec3(1)) {
    auto& box = PlaceCollider<Engine::BoxCollider>(position);
    box.SetSize(size);
    return box;
}

inline testing::AssertionResult IsNear(Engine::Vec3 actual, Engine::Vec3 expected, float tolerance = 1e-4f) {
    /* A NaN coordinate makes this comparison false, so it is reported as a failure and never
       passes as near. */
    if (glm::distance(actual, expected) <= tolerance)
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << "(" << actual.x << ", " << actual.y << ", " << actual.z << ") is not ("
                                       << expected.x << ", " << expected.y << ", " << expected.z << ")";
}
