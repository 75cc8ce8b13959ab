/*
 * Reads a picture described in JSON and paints it pixel by pixel on the processor. The constructor
 * checks the measures and turns each figure's source into a `Figure`: a chain of corners, a radius
 * and premultiplied colours. `Paint` then takes each pixel's middle through the figures in their
 * written order, and each lays itself over the colour so far by its distance from that point. The
 * finished figures are constant and shared by copies of a `Drawing`.
 */
#include "engine/render/Drawing.h"

#include "engine/core/Describe.h"
#include "engine/render/Records.h"

#include <glm/gtc/constants.hpp>

#include <algorithm>

namespace Engine {

namespace {

constexpr float LargestDoubled = 256;
// Each pixel near a figure walks all its corners, and a gear has four to a tooth: 256 at most. The
// error text in `Wheel` repeats this number.
constexpr int MostPoints = 64;

// The outer object as written. Its figures stay raw values here, and each is read as a record of
// its own.
struct DrawingSource {
    static void Describe(TypeBuilder<DrawingSource>& type) {
        type.Field("size", &DrawingSource::Size)
            .Field("border", &DrawingSource::Border)
            .Field("figures", &DrawingSource::Figures);
    }

    Vec2 Size;
    Vec4 Border;
    std::vector<Value> Figures;
};

// A figure as written. An empty optional or list means that the shape wasn't given; if several
// are, `TakeCorners` takes the first in its own order of tests.
struct FigureSource {
    static void Describe(TypeBuilder<FigureSource>& type) {
        using S = FigureSource;
        type.Field("rect", &S::Box).Field("circle", &S::Circle).Field("polygon", &S::Polygon).Field("line", &S::Line);
        type.Field("star", &S::Star).Field("gear", &S::Gear).Field("points", &S::Points).Field("radius", &S::Radius);
        type.Field("fill", &S::Fill).Field("outline", &S::Outline).Field("width", &S::Width).Field("soft", &S::Soft);
        type.Field("erase", &S::Erase);
    }

    std::optional<Rect> Box;
    std::optional<Vec3> Circle;
    std::optional<Vec4> Star, Gear;
    std::vector<Vec2> Polygon, Line;
    int Points = 5;
    float Radius = 0, Width = 2, Soft = 0;
    // Kept raw, as it may be one colour or a list of two.
    Value Fill;
    std::optional<Color> Outline;
    bool Erase = false;
};

/// One corner of each point of a star or tooth of a gear.
struct Spoke {
    /// From the point's middle, as a share of the angle between two points.
    float Turn;
    // At the outer radius, else at the inner one.
    bool Outer;
};

// Lists the corners clockwise from the top: y runs down, so angle 0 points to −y. With 5 points, a
// turn of 0.5 on the first is 36 degrees.
std::vector<Vec2> Wheel(Vec4 wheel, int points, std::initializer_list<Spoke> spokes) {
    if (points < 2 || points > MostPoints)
        throw ContentError("\"points\" must be from 2 to 64");
    std::vector<Vec2> corners;
    for (int point = 0; point < points; ++point) {
        for (const Spoke& spoke : spokes) {
            const float angle = glm::two_pi<float>() * (point + spoke.Turn) / points;
            corners.push_back(Vec2(wheel) +
                              (spoke.Outer ? wheel.z : wheel.w) * Vec2(std::sin(angle), -std::cos(angle)));
        }
    }
    return corners;
}

// In this form, covering and erasing work on all four channels alike: (1, 0.5, 0, 0.5) becomes
// (0.5, 0.25, 0, 0.5).
Vec4 Premultiplied(Color color) {
    return {color.r * color.a, color.g * color.a, color.b * color.a, color.a};
}

} // namespace

/// Every figure is a chain of corners, grown by a radius.
struct Drawing::Figure {
    explicit Figure(const FigureSource& source) : Radius(source.Radius), Soft(source.Soft), Erase(source.Erase) {
        // Comes before the measures below, because it may change `Radius`.
        TakeCorners(source);
        if (Corners.empty())
            throw ContentError("a figure needs one of rect, circle, polygon, line, star and gear");
        Low = High = Corners.front();
        for (const Vec2& corner : Corners) {
            Low = glm::min(Low, corner);
            High = glm::max(High, corner);
        }
        TopY = Low.y - Radius;
        // At least 1, since the gradient divides by it and a level line without a radius has no
        // height.
        Height = std::max(High.y + Radius - TopY, 1.0f);

        // Two entries make a gradient; anything else that is given must be one colour, used at
        // both ends.
        if (const ValueList* gradient = source.Fill.AsList(); gradient && gradient->size() == 2) {
            Top = Premultiplied(ValueAs<Color>(gradient->front()));
            Bottom = Premultiplied(ValueAs<Color>(gradient->back()));
        } else if (!source.Fill.IsNone()) {
            Top = Bottom = Premultiplied(ValueAs<Color>(source.Fill));
        }
        // Without an outline the width stays 0, so the fill covers the whole figure.
        if (source.Outline) {
            Outline = Premultiplied(*source.Outline);
            OutlineWidth = source.Width;
        }
    }

    void TakeCorners(const FigureSource& source) {
        if (source.Box) {
            // The corners move inwards by what the radius adds again: [4, 4, 88, 88] with radius
            // 20 has corners at 24 and 72. A radius of 60 is cut to 44, half the side.
            Radius = std::min({Radius, source.Box->width / 2, source.Box->height / 2});
            const Vec2 low = source.Box->Min() + Radius, high = source.Box->Max() - Radius;
            Corners = {low, {high.x, low.y}, high, {low.x, high.y}};
        } else if (source.Circle) {
            // A single corner, grown by the circle's own radius and any "radius" besides.
            Corners = {Vec2(*source.Circle)};
            Radius += source.Circle->z;
        } else if (source.Star) {
            Corners = Wheel(*source.Star, source.Points, {{0, true}, {0.5f, false}});
        } else if (source.Gear) {
            // A tooth takes 0.46 of its share of the circle at the foot and 0.26 at the tip.
            Corners =
                Wheel(*source.Gear, source.Points, {{-0.23f, false}, {-0.13f, true}, {0.13f, true}, {0.23f, false}});
        } else {
            // An open chain has no inside and no edge from its end to its start. If neither list
            // is given, the corners stay empty and the constructor throws.
            Closed = source.Line.empty();
            Corners = Closed ? source.Polygon : source.Line;
        }
    }

    /// Negative inside.
    float Distance(Vec2 point) const {
        float nearest = std::numeric_limits<float>::max();
        bool inside = false;
        // Starting at the last corner closes the chain; an open one starts with an edge of length
        // 0 instead.
        Vec2 from = Closed ? Corners.back() : Corners.front();
        for (const Vec2& to : Corners) {
            const float edgeX = to.x - from.x, edgeY = to.y - from.y, x = point.x - from.x, y = point.y - from.y;
            const float length = edgeX * edgeX + edgeY * edgeY;
            // Where on the edge the nearest spot lies, from 0 to 1. `length` is squared, and 0 for
            // a single or repeated corner.
            const float along = length > 0 ? std::clamp((x * edgeX + y * edgeY) / length, 0.0f, 1.0f) : 0;
            const float awayX = x - edgeX * along, awayY = y - edgeY * along;
            nearest = std::min(nearest, awayX * awayX + awayY * awayY);
            // Counts the edges to the right of the point: an odd number means inside. The
            // differing sides of `point.y` also rule out a division by 0.
            if (Closed && (from.y > point.y) != (to.y > point.y) && x < edgeX * y / edgeY)
                inside = !inside;
            from = to;
        }
        // With radius 2, a point 3 outside the chain gets 1 and one 3 inside gets −5.
        return (inside ? -1 : 1) * std::sqrt(nearest) - Radius;
    }

    /// `pixel` is a pixel's width in units.
    void PaintOver(Vec4& beneath, Vec2 point, float pixel) const {
        // Hard edges are still blurred over one `pixel`. Cover ends half a blur beyond the edge,
        // so nothing outside this reach needs the costly distance.
        const float blur = std::max(Soft, pixel), reach = std::max(Radius, 0.0f) + blur / 2;
        if (point.y < Low.y - reach || point.y > High.y + reach || point.x < Low.x - reach || point.x > High.x + reach)
            return;
        const float distance = Distance(point);
        // With a blur of 2, cover is 1 at distance −1, a half on the edge and 0 at 1. An inset
        // moves the edge inwards.
        const auto cover = [&](float inset) { return glm::smoothstep(0.0f, 1.0f, 0.5f - (distance + inset) / blur); };
        const float whole = cover(0);
        if (whole == 0)
            return;
        if (Erase) {
            beneath *= 1 - whole;
            return;
        }
        const float inner = cover(OutlineWidth);
        const Vec4 fill = glm::mix(Top, Bottom, std::clamp((point.y - TopY) / Height, 0.0f, 1.0f));
        // What `whole` covers and `inner` doesn't is the outline's ring.
        const Vec4 paint = fill * inner + Outline * (whole - inner);
        beneath = paint + beneath * (1 - paint.a);
    }

    std::vector<Vec2> Corners;
    /// The box round the corners.
    Vec2 Low, High;
    bool Closed = true;
    float Radius, Soft;
    bool Erase;
    float TopY = 0, Height = 1, OutlineWidth = 0;
    /// Multiplied by their alpha.
    Vec4 Top, Bottom, Outline;
};

Drawing::Drawing(const Value& json) {
    const auto source = ReadRecord<DrawingSource>(json);
    m_Size = source.Size;
    m_Border = source.Border;
    // A side of at least 1 also keeps `PixelSize` above 0, by which `Paint` divides.
    if (!(std::min(m_Size.x, m_Size.y) >= 1 && std::max(m_Size.x, m_Size.y) <= Picture::MaxSide))
        throw ContentError("\"size\" must be from 1 to 4096 each way");
    // A negative border differs from its absolute value. Opposite borders may meet: 48 and 48 fit
    // into 96.
    if (m_Border != glm::abs(m_Border) || m_Border.x + m_Border.z > m_Size.x || m_Border.y + m_Border.w > m_Size.y)
        throw ContentError("\"border\" doesn't fit into \"size\"");

    std::vector<Figure> figures;
    for (const Value& figure : source.Figures)
        figures.emplace_back(ReadRecord<FigureSource>(figure));
    m_Figures = std::make_shared<const std::vector<Figure>>(std::move(figures));
}

glm::ivec2 Drawing::PixelSize() const {
    // A longer side of 96 gives 192 pixels and one of 300 stays 300; both sides share the factor.
    return glm::round(m_Size * (std::max(m_Size.x, m_Size.y) <= LargestDoubled ? 2.0f : 1.0f));
}

Picture Drawing::Paint() const {
    Picture picture(PixelSize().x, PixelSize().y);
    const Vec2 pixel = m_Size / Vec2(PixelSize());
    for (int y = 0; y < picture.Height; ++y) {
        for (int x = 0; x < picture.Width; ++x) {
            // The picture's rows run upwards but the drawing's y runs down: at 96 units and 192
            // pixels, row 0 lies at y = 95.75.
            const Vec2 point((x + 0.5f) * pixel.x, m_Size.y - (y + 0.5f) * pixel.y);
            Vec4 paint;
            for (const Figure& figure : *m_Figures)
                figure.PaintOver(paint, point, pixel.x * 1.5f);
            // The picture takes colours without their alpha multiplied in; the test avoids
            // dividing by 0.
            if (paint.a > 0)
                picture.At(x, y) = Pixel::From({paint.r / paint.a, paint.g / paint.a, paint.b / paint.a, paint.a});
        }
    }
    return picture;
}

} // namespace Engine
