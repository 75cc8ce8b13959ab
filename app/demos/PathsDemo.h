#pragma once

#include "engine/scene/Template.h"

namespace Engine {
class GridGraph;
class PathAgent;
} // namespace Engine

/// Has its object's scanner scan once the scene stands.
class ScanOnStart : public Engine::Component {
    void OnStart() override;
};

/// The scene "paths": dots the walkable nodes, and lets a tank of each colour wander, with its path drawn before it.
class PathsDemo : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<PathsDemo>& type);

private:
    void OnStart() override;
    void OnFrame(float deltaTime) override;
    void DrawNodes(const Engine::GridGraph& graph);

    std::shared_ptr<Engine::Template> m_Tank;
    std::vector<Engine::Color> m_Colors;
    std::vector<Engine::Handle<Engine::PathAgent>> m_Agents;
};
