#pragma once

#include "engine/paths/PathScanner.h"
#include "engine/paths/PathTypes.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "engine/scene/Template.h"

/// An obstacle on the ground, by its middle and size in x and z.
inline void AddObstacle(Engine::Vec2 middle, Engine::Vec2 size, int layer = Engine::Layers::Wall) {
    Engine::SceneObject& object = Engine::SceneObject::Create("Obstacle");
    object.SetLayer(layer);
    object.GetTransform().SetPosition({middle.x, 0.5f, middle.y});
    object.AddComponent<Engine::BoxCollider>().SetSize({size.x, 1, size.y});
}

/// The graphs of the game's default map, scanned: x from 5 to 18, z from 6.205 to 27.005.
inline Engine::PathScanner& ScanDefaultMap() {
    Engine::RegisterPathTypes();
    const auto source = Engine::Template::FromText("Scanner", R"({"components": {"PathScanner": {"Graphs": [
        {"Name": "Land", "Obstacles": ["Wall", "Edge", "Water", "VWall"]},
        {"Name": "Fly", "Obstacles": ["Edge", "VWall"]}]}}})");
    auto& scanner = *source->Instantiate().GetComponent<Engine::PathScanner>();
    for (Engine::GridGraph& graph : scanner.Graphs()) {
        graph.Center = {11.5f, 0, 16.605f};
        graph.ErodeIterations = 2;
        graph.SetDimensions(65, 104, 0.2f);
    }
    scanner.Scan();
    return scanner;
}
