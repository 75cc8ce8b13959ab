#pragma once

#include "engine/core/Value.h"
#include "engine/render/Picture.h"

namespace Engine {

/// A picture written as JSON: figures painted over each other. Lengths are UI units; as on paper, x runs to the right
/// and y down from the upper left corner.
///
///     { "size": [96, 96], "border": [24, 24, 24, 24],            // for nine slices: left, bottom, right, top
///       "figures": [ { "rect": [4, 4, 88, 88], "radius": 20, "fill": ["#FFE27A", "#F5A623"] } ] }
///
/// A figure is one of
///     "rect": [x, y, width, height]            "circle": [x, y, radius]
///     "polygon": [[x, y], ...]                 "line": [[x, y], ...]
///     "star": [x, y, outer, inner radius]      "gear": [x, y, outer, inner radius]       both with "points"
/// and may have
///     "radius"     rounds a rect's corners; every other figure grows by it, which is what gives a line its width
///     "fill"       a colour, or two for a gradient from top to bottom
///     "outline"    a colour, on the innermost "width" units
///     "soft"       the width of a blurred edge: shadows and glows
///     "erase"      true: it takes away what lies beneath
class Drawing {
public:
    /// Throws `ContentError` or `BadCast`, naming the member that is wrong.
    explicit Drawing(const Value& json);

    Vec2 Size() const { return m_Size; }
    Vec4 Border() const { return m_Border; }
    /// Small drawings get two pixels to a unit, so that they stay sharp on a large screen.
    glm::ivec2 PixelSize() const;
    Picture Paint() const;

private:
    struct Figure;

    Vec2 m_Size;
    Vec4 m_Border;
    std::shared_ptr<const std::vector<Figure>> m_Figures;
};

} // namespace Engine
