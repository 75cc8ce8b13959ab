/*
 * Checks particles, lines, trails and volumes by what a camera draws of them. The fixture
 * registers the effect types and stages a camera; Make then builds an object with one component
 * from JSON fields, and Drawn collects the blended geometry in world space. Time moves in frames
 * of a quarter second, so ages and lengths can be worked out by hand. Respawn stands for an object
 * coming back into use, after which no trace of its earlier life may show.
 */
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/effects/EffectTypes.h"
#include "engine/effects/LineRenderer.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/effects/TrailRenderer.h"
#include "engine/effects/Volume.h"
#include "engine/render/Display.h"
#include "tests/engine/render/Staging.h"
#include "tests/support/Allocations.h"

using namespace Engine;

namespace {

void Quarters(int count) {
    // A quarter is exact in binary, so sums of frames carry no rounding error into the
    // comparisons.
    Loop::Frames(count, 0.25f);
}

void Respawn(Component& component) {
    // The new life begins while the object is inactive, so that its components are switched on
    // already belonging to that life.
    component.GetObject().SetActive(false);
    component.GetObject().BeginNewLife();
    component.GetObject().SetActive(true);
}

struct Effects : testing::Test {
    // Make looks its components up by type name, so the types have to be registered before a test
    // body runs.
    Effects() { RegisterEffectTypes(); }

    template <class T>
    T& Make(const std::string& fields) {
        return *Staged("{\"components\": {\"" + TypeOf<T>().FullName() + "\": {" + fields + "}}}")
                    .template GetComponent<T>();
    }
    /// What the camera draws, in the world.
    std::vector<Geometry::PackedVertex> Drawn() {
        // The same list is collected into again on each call, so a test can look at the scene
        // after any number of frames.
        List.Collect(&Main);
        std::vector<Geometry::PackedVertex> vertices;
        for (const DrawList::Item* item : List.Blended())
            for (const Geometry::PackedVertex& vertex : item->Flat->Vertices())
                vertices.push_back({item->Placed.ToWorld * Vec4(vertex.Position, 1), vertex.Uv, vertex.Tint});
        return vertices;
    }

    Camera& Main = StagedCamera();
    DrawList List;
};

} // namespace

TEST_F(Effects, ABurstComesWhereTheObjectWasPutAndLivesItsLife) {
    auto& system = Make<ParticleSystem>(R"("Burst": 1, "Duration": 0, "Lifetime": [1, 1], "Speed": [4, 4], "Spread": 0,
        "Size": [1, 1], "EndSize": 3, "Colors": ["#FF0000", "#00FF00", "#0000FF"])");
    // The object moves before its first frame, so the burst must come at x 1 and not where the
    // object was made. The later move to -2 must not drag the particle along.
    system.GetTransform().SetPosition({1, 0, 0});
    Quarters(1);
    system.GetTransform().SetPosition({-2, 0, 0});
    Quarters(2);
    ASSERT_EQ(Drawn().size(), 4u);
    // The particle is born in the first frame and is 0.5 old after two more. At speed 4 it has
    // risen by 2, and its size is halfway from 1 to 3, so its corners lie 1 from the middle (1, 2,
    // 0). Its color is the middle one of three.
    EXPECT_THAT(Drawn()[0].Position, IsAt(Vec3(0, 1, 0)));
    EXPECT_THAT(Drawn()[2].Position, IsAt(Vec3(2, 3, 0)));
    EXPECT_EQ(Drawn()[0].Tint, (Pixel{0, 255, 0, 255}));
    Quarters(2);
    EXPECT_FALSE(system.IsPlaying());
}

TEST_F(Effects, EmittersGiveTheirCounts) {
    const std::pair<const char*, int> cases[] = {
        {R"("Rate": 10, "Duration": 1.1)", 11},      {R"("Rate": 2, "Loop": true)", 6},
        {R"("Burst": 5, "Loop": true)", 15},         {R"("Burst": 50, "MaxParticles": 8)", 8},
        {R"("Burst": 5, "PlayOnEnable": false)", 0},
    };
    for (const auto& [fields, count] : cases) {
        // A lifetime of 9 outlasts the 3 seconds run here, so the count is the number of particles
        // emitted. For example, a rate of 2 over 3 seconds gives 6.
        const auto& system = Make<ParticleSystem>(std::string(R"("Lifetime": [9, 9], )") + fields);
        Quarters(12);
        EXPECT_EQ(system.ParticleCount(), count) << fields;
    }
}

TEST_F(Effects, ParticlesRestartFromTimeZeroComeBackCleanAndLeaveTheGamesChanceAlone) {
    // This number waits for the game's next draw. It must still be there in the last line, which
    // shows that the particles took none of the game's random numbers.
    Random::Script({7});
    auto& system = Make<ParticleSystem>(R"("Burst": 3, "Lifetime": [9, 9])");
    Quarters(2);
    // Going back to time zero repeats the burst but keeps the living particles, which makes 3 + 3.
    system.SetTime(0);
    system.Play();
    Quarters(1);
    EXPECT_EQ(system.ParticleCount(), 6);
    Respawn(system);
    EXPECT_EQ(system.ParticleCount(), 0);
    Quarters(1);
    EXPECT_EQ(system.ParticleCount(), 3);
    EXPECT_EQ(Random::Range(0, 1000), 7);
}

TEST_F(Effects, ALineHasItsWidthsAndComesBackAsItWasMade) {
    auto& line = Make<LineRenderer>(R"("StartWidth": 1, "EndWidth": 3)");
    // The repeated point has no direction to the one before it and must not spoil the corners
    // there.
    line.SetPoints(std::array{Vec3(0, 0, 0), Vec3(1, 0, 0), Vec3(1, 0, 0), Vec3(4, 0, 0)});
    line.SetWidthMultiplier(2);
    std::set<std::pair<float, float>> corners;
    for (const Geometry::PackedVertex& vertex : Drawn())
        corners.emplace(vertex.Position.x, vertex.Position.y);
    // The width grows with the distance along the line. At x 1, a quarter of the way, it is 1.5,
    // doubled by the multiplier to 3, so the edges lie 1.5 to either side.
    EXPECT_EQ(corners, (decltype(corners){{0, -1}, {0, 1}, {1, -1.5f}, {1, 1.5f}, {4, -3}, {4, 3}}));

    // Switching the component off and on keeps the points. Only a new life clears them, in the
    // copy as well as in the line it was made from.
    line.SetEnabled(false);
    line.SetEnabled(true);
    LineRenderer& copy = *line.GetObject().Instantiate().GetComponent<LineRenderer>();
    for (LineRenderer* used : {&line, &copy}) {
        EXPECT_EQ(used->PointCount(), 4);
        Respawn(*used);
        EXPECT_EQ(used->PointCount(), 0);
        EXPECT_EQ(used->WidthMultiplier(), 1);
    }
}

TEST_F(Effects, ATrailReachesBackForItsTimeAndNeverToTheParkingPlace) {
    auto& trail = Make<TrailRenderer>(R"("Time": 0.625)");
    for (int x = 1; x <= 6; ++x) {
        trail.GetTransform().SetPosition(Vec3(x, 0, 0));
        Quarters(1);
    }
    EXPECT_FLOAT_EQ(Drawn().front().Position.x, 6);
    // 0.625 seconds are two and a half frames at one unit each, so the tail lies 2.5 behind x 6,
    // between two recorded places.
    EXPECT_FLOAT_EQ(Drawn().back().Position.x, 3.5f);
    // The trail ages in game time: with time stopped, further frames do not shorten it.
    Time::SetTimeScale(0);
    Quarters(9);
    EXPECT_FLOAT_EQ(Drawn().back().Position.x, 3.5f);

    Respawn(trail);
    trail.GetTransform().SetPosition({-3, 0, 0});
    Quarters(1);
    // A piece drawn here could only join the new place to one from the earlier life.
    EXPECT_THAT(Drawn(), testing::IsEmpty());
}

TEST_F(Effects, SteadyFramesAllocateNothing) {
    Make<ParticleSystem>(R"("Rate": 100, "Loop": true, "Lifetime": [0.5, 0.5])");
    Transform& mover = Make<TrailRenderer>("").GetTransform();
    const auto frames = [&] {
        for (int i = 0; i < 100; ++i) {
            mover.SetPosition(mover.Position() + AxisRight);
            Loop::Frames();
            List.Collect(&Main);
        }
    };
    // The first run lets the buffers grow to the size they need, and only the second is measured.
    frames();
    EXPECT_EQ(AllocationsOf(frames), 0u);
}

TEST_F(Effects, AVolumeDarkensByItsWeightBeneathItsOwnOverlay) {
    Display display(Display::Kind::OffScreen);
    Main.SetBackground({});
    // With nothing in its mask the main camera draws only its background, which leaves the line to
    // the overlay camera.
    Main.SetCullingMask(0);
    SceneObject& black = Staged(R"({"position": [0, 0, -10], "components": {"Camera": {"Overlay": true}}, "children": [
        {"components": {"Volume": {"Darken": 0.8, "Tint": "#FF00FF", "Weight": 0.5}}}]})");
    Main.AddToStack(*black.GetComponent<Camera>());
    Make<LineRenderer>(R"("Points": [[-9, 0, 0], [9, 0, 0]])");

    const Picture picture = display.Capture();
    // The weight blends the finished effect with the plain picture. Red is darkened to 0.2 and
    // averages with 1 to 0.6, or 153. Green is tinted to 0 and averages to 0.5, or 128.
    EXPECT_NEAR(picture.At(5, 5).r, 153, 1);
    EXPECT_NEAR(picture.At(5, 5).g, 128, 1);
    // The line is drawn by the overlay after the volume has done its work, so it keeps its full
    // brightness.
    EXPECT_EQ(picture.At(360, 640).g, 255);
    black.SetActive(false);
    EXPECT_EQ(display.Capture().At(5, 5).g, 255);

    // This volume belongs to no overlay and acts on the main camera's picture at full weight.
    Make<Volume>(R"("Darken": 1)");
    EXPECT_EQ(display.Capture().At(5, 5).g, 0);
}
