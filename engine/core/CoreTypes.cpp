/*
 * Makes the basic value types, the clock and a few system calls reachable through type
 * descriptions. `RegisterCoreTypes` is the entry point: it registers the object classes, then lets
 * `Describe` run one lambda per type to fill in that type's builder. Conversions lean on these
 * descriptions too, since a list or a map becomes a rectangle or a vector by way of the fields
 * named here.
 */
#include "engine/core/CoreTypes.h"

#include "engine/core/Asset.h"
#include "engine/core/Describe.h"
#include "engine/core/System.h"
#include "engine/core/Time.h"

namespace Engine {

namespace {

/// Stands for the namespace `System` before scripts.
struct SystemFunctions {};

template <class V>
void DescribeVectorArithmetic(TypeBuilder<V>& type) {
    // `Multiply` comes twice so that the factor may stand on either side. For (2, v) the first
    // form turns the call down, as 2 makes no vector, and the second takes it.
    type.Property("Length", [](const V& v) { return glm::length(v); })
        .Static("Add", [](V a, V b) { return a + b; })
        .Static("Subtract", [](V a, V b) { return a - b; })
        .Static("Multiply", [](V v, float factor) { return v * factor; })
        .Static("Multiply", [](float factor, V v) { return v * factor; })
        .Static("Distance", [](V a, V b) { return glm::distance(a, b); });
}

void DescribeGeometry() {
    Describe<Vec2>([](TypeBuilder<Vec2>& type) {
        type.Name("Engine.Vec2").Field("x", &Vec2::x).Field("y", &Vec2::y);
        DescribeVectorArithmetic(type.Static("New", [](float x, float y) { return Vec2(x, y); }));
    });
    Describe<Vec3>([](TypeBuilder<Vec3>& type) {
        type.Name("Engine.Vec3").Field("x", &Vec3::x).Field("y", &Vec3::y).Field("z", &Vec3::z);
        DescribeVectorArithmetic(type.Static("New", [](float x, float y, float z) { return Vec3(x, y, z); }));
    });
    Describe<Vec4>([](TypeBuilder<Vec4>& type) {
        type.Name("Engine.Vec4").Field("x", &Vec4::x).Field("y", &Vec4::y).Field("z", &Vec4::z).Field("w", &Vec4::w);
        type.Static("New", [](float x, float y, float z, float w) { return Vec4(x, y, z, w); });
    });
    Describe<Quat>([](TypeBuilder<Quat>& type) {
        // The order of the fields is the order of the numbers in a list: {0, 0, 0, 1} sets `w` to
        // 1. A list of three numbers is read as Euler angles before the fields are tried.
        type.Name("Engine.Quat").Field("x", &Quat::x).Field("y", &Quat::y).Field("z", &Quat::z).Field("w", &Quat::w);
        type.Property("EulerAngles", &ToEuler).Static("FromEuler", &FromEuler);
    });
    Describe<Color>([](TypeBuilder<Color>& type) {
        type.Field("r", &Color::r).Field("g", &Color::g).Field("b", &Color::b).Field("a", &Color::a);
        // A call without the fourth argument leaves `a` empty, so New(1, 0, 0) gives a colour with
        // alpha 1.
        type.Static("New",
                    [](float r, float g, float b, std::optional<float> a) { return Color{r, g, b, a.value_or(1)}; });
    });
    Describe<Rect>([](TypeBuilder<Rect>& type) {
        type.Field("x", &Rect::x).Field("y", &Rect::y).Field("width", &Rect::width).Field("height", &Rect::height);
        type.Method("Contains", &Rect::Contains);
    });
}

} // namespace

void RegisterCoreTypes() {
    Register<Object, Asset, TextAsset>();
    DescribeGeometry();
    Describe<Time>([](TypeBuilder<Time>& type) {
        // Without a setter a property can only be read, so `TimeScale` alone can be changed here.
        type.StaticProperty("DeltaTime", &Time::DeltaTime)
            .StaticProperty("UnscaledDeltaTime", &Time::UnscaledDeltaTime)
            .StaticProperty("GameTime", &Time::GameTime)
            .StaticProperty("RealTime", &Time::RealTime)
            .StaticProperty("FrameCount", &Time::FrameCount)
            .StaticProperty("TimeScale", &Time::TimeScale, &Time::SetTimeScale)
            .Constant("FixedDeltaTime", Time::FixedDeltaTime);
    });
    Describe<SystemFunctions>([](TypeBuilder<SystemFunctions>& type) {
        type.Name("Engine.System")
            .StaticProperty("Language", &System::Language)
            .Static("OpenUrl", &System::OpenUrl)
            .Static("Quit", &System::Quit);
    });
}

} // namespace Engine
