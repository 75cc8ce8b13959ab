#pragma once

#include "engine/ui/Image.h"

namespace LumoFramework {

/// An image cut to a disc round its pivot, whose radius is the width times the pivot's x. After writing a field from
/// C++, call `MarkChanged`.
class CircleImage : public Engine::Image {
public:
    static void Describe(Engine::TypeBuilder<CircleImage>& type);

    /// The triangles of the disc.
    int segementCount = 100;
    /// Where the rim begins, in degrees despite its name.
    float beginRadian = 0;
    /// The vertices of the mesh that was built last.
    int circleVertexCount = 0;

protected:
    void BuildMesh(Engine::UIMesh& mesh) override;
    Engine::Rect Reach() override;

private:
    float Radius() const;
};

} // namespace LumoFramework
