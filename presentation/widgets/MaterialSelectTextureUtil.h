#pragma once

#include "engine/core/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"

/// Picks the part of a texture that its object's renderer shows, and leaves the shared material alone.
class MaterialSelectTextureUtil final : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<MaterialSelectTextureUtil>& type) {
        type.Base<Component>()
            .Field("Tiling", &MaterialSelectTextureUtil::Tiling)
            .Field("Offset", &MaterialSelectTextureUtil::Offset);
    }

    // Fractions of the texture; read once, when the object wakes.
    Engine::Vec2 Tiling{1};
    Engine::Vec2 Offset{0};

private:
    void OnAwake() override {
        if (auto* renderer = GetComponent<Engine::Renderer>()) {
            renderer->Overrides().SetVector(Engine::ShaderNames::Get().Tiling, {Tiling.x, Tiling.y, 0, 0});
            renderer->Overrides().SetVector(Engine::ShaderNames::Get().Offset, {Offset.x, Offset.y, 0, 0});
        }
    }
};
