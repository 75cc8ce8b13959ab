#pragma once

namespace Engine {

/// What one picture took to draw, its shadows included.
struct PaintCount {
    void AddCall(int triangles) {
        ++Calls;
        Triangles += triangles;
    }

    int Calls = 0;
    int Triangles = 0;
};

} // namespace Engine
