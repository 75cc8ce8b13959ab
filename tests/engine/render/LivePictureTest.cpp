/*
 * Checks that a display of kind Unseen draws when something has changed, rests otherwise, and
 * still gives nearly the same picture as an off-screen one. The fixture lays out a floor, walls, a
 * light and a tank before a slanted camera. Some tests step frames by hand, calling NextFrame,
 * Loop::Advance and Finish in that order, and count PicturesDrawn. Others capture from both kinds
 * and compare with Difference, or look into the FramePlan that a frugal Planner fills.
 */
#include "engine/core/Loop.h"
#include "engine/render/Display.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Quality.h"
#include "engine/render/plan/Planner.h"
#include "engine/window/Screen.h"
#include "tests/engine/render/Staging.h"
#include "tests/support/Allocations.h"

#include <SDL_events.h>

using namespace Engine;

namespace {

/// A slanted view of 200 × 200 pixels, twenty to a unit, on a lit floor with a row of walls and a tank.
struct LivePicture : testing::Test {
    LivePicture() {
        Screen::SetSize(200, 200);
        Eye.SetLocalRotation(FromEuler({55, 0, 0}));
        Eye.SetPosition({0, 16, -11});
        Staged(R"({"components": {"MeshRenderer": {"Shape": "Plane", "Size": [200, 1, 200], "Color": "#80C060",
                                                   "CastsShadow": false}}})");
        // The row runs along the diagonal from −40 to 40, far past the ten units in view, so a
        // camera that travels a little still finds walls.
        for (int i = -20; i <= 20; ++i)
            Staged(R"({"components": {"MeshRenderer": {"Size": [1, 3, 1]}}})")
                .GetTransform()
                .SetPosition({i * 2, 1, i * 2});
    }

    Transform& Eye = StagedCamera().GetTransform();
    SceneObject& Sun = Staged(R"({"rotation": [50, 40, 0], "components": {"Light": {}}})");
    MeshRenderer& Tank =
        *Staged(
             R"({"position": [0, 0.5, 1], "components": {"MeshRenderer": {"Color": "#FF0000", "CastsShadow": false}}})")
             .GetComponent<MeshRenderer>();
};

struct Sheet final : Geometry, Drawable {
    Sheet() { SetShown(true); }
    void Submit(DrawList& list) override {
        // Joins the screen's list alone, the one that has no camera.
        if (!list.GetCamera())
            list.Add(*this, Mat4(1));
    }
};

void PushWindowEvent(Uint8 what) {
    // SDL copies the event into its queue, so a local one is enough.
    SDL_Event event{.window = {.type = SDL_WINDOWEVENT, .event = what}};
    SDL_PushEvent(&event);
}

/// The share of the pixels that differ clearly.
float Difference(const Picture& a, const Picture& b) {
    int count = 0;
    // Red and green count together and blue not at all: 25 and 16 apart make 41 and count, 20 and
    // 20 do not. Both pictures must have the same size, since the length of a bounds the index
    // into b.
    for (std::size_t i = 0; i < a.Pixels.size(); ++i)
        count += std::abs(a.Pixels[i].r - b.Pixels[i].r) + std::abs(a.Pixels[i].g - b.Pixels[i].g) > 40;
    return static_cast<float>(count) / static_cast<float>(a.Pixels.size());
}

} // namespace

TEST_F(LivePicture, EveryChangeIsDrawnOnceAndThenItRests) {
    const auto paint = std::make_shared<Material>(), ink = std::make_shared<Material>(Shader::Unlit);
    const auto mesh = std::make_shared<Mesh>();
    mesh->Add(*Mesh::Of(Primitive::Box), Mat4(1));
    Tank.SetMaterial(paint);
    Tank.SetMesh(mesh);
    auto icon = std::make_shared<Texture>(Picture(4, 4)), other = std::make_shared<Texture>(Picture(4, 4));
    Sheet sheet;
    // Builds the sheet anew with one rectangle. The clip is set before the rectangle is added,
    // because it holds for what comes after it.
    const auto fill = [&](Texture* texture, float clipWidth) {
        sheet.Clear();
        sheet.SetClip(Rect{0, 0, clipWidth, 50});
        sheet.AddRect({0, 0, 50, 50}, {}, texture, ink.get());
    };
    // Starting with this texture makes the later switch to the icon a real change, and the step
    // after that a return to one already drawn.
    fill(other.get(), 50);
    Display display(Display::Kind::Unseen);

    // The steps run in this order on one display and build on each other. The tank is switched off
    // last, since moving it or changing its mesh while hidden would alter nothing in view.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"the first frame", [] {}},
        {"a move", [&] { Tank.GetTransform().SetPosition({1, 0.5f, 0}); }},
        {"the camera", [&] { Eye.SetPosition({1, 16, -11}); }},
        {"a mesh's material", [&] { paint->SetColor("_Color", {0.5f, 1, 1, 1}); }},
        {"a material's texture", [&] { paint->SetTexture(other); }},
        {"a mesh", [&] { mesh->Add(*Mesh::Of(Primitive::Cone), Mat4(1)); }},
        {"a flat material", [&] { ink->SetColor("_Color", {0, 1, 0, 1}); }},
        {"a texture", [&] { fill(icon.get(), 50); }},
        {"a texture that was seen before", [&] { fill(other.get(), 50); }},
        {"a clip", [&] { fill(other.get(), 20); }},
        {"the light", [&] { Sun.GetTransform().SetLocalRotation(FromEuler({60, 0, 0})); }},
        {"the quality", [] { Quality::SetLevel(0); }},
        {"the background", [] { Camera::Main()->SetBackground({1, 0, 0, 1}); }},
        {"the size", [] { Screen::SetSize(150, 200); }},
        {"an uncovered window", [] { PushWindowEvent(SDL_WINDOWEVENT_EXPOSED); }},
        {"a restored window",
         [] {
             // Both events are waiting when the next frame begins, and together they may cause
             // just one new picture.
             PushWindowEvent(SDL_WINDOWEVENT_MINIMIZED);
             PushWindowEvent(SDL_WINDOWEVENT_RESTORED);
         }},
        {"a thing less", [&] { Tank.SetEnabled(false); }},
    };
    // Asks for 1000 frames a second, so that the many steps take little time.
    Screen::SetTargetFrameRate(1000);
    for (const auto& [name, change] : changes) {
        const int before = display.PicturesDrawn();
        change();
        // The first of these frames has to draw the change, and the other two must not draw it
        // again.
        for (int frame = 0; frame < 3; ++frame) {
            Loop::Advance(display.NextFrame());
            display.Finish();
            EXPECT_EQ(display.PicturesDrawn(), before + 1) << name << ", frame " << frame;
        }
    }
    EXPECT_EQ(AllocationsOf([] { Loop::Frames(); }), 0u);
}

TEST_F(LivePicture, AfterALongRestAnEventIsAnsweredAtOnceAndAnythingElseSoon) {
    Display display(Display::Kind::Unseen);
    const auto picturesOf = [&](int frames) {
        const int before = display.PicturesDrawn();
        for (int frame = 0; frame < frames; ++frame) {
            Loop::Advance(display.NextFrame());
            display.Finish();
        }
        return display.PicturesDrawn() - before;
    };
    Screen::SetTargetFrameRate(1000);
    // One picture for the first frame, then sixty frames of rest.
    EXPECT_EQ(picturesOf(61), 1);
    Tank.SetEnabled(false);
    // No event announces this change, so it may be noticed a few frames late, but within four.
    EXPECT_EQ(picturesOf(4), 1);
    EXPECT_EQ(picturesOf(60), 0);
    Tank.SetEnabled(true);
    SDL_Event event{.motion = {.type = SDL_MOUSEMOTION}};
    SDL_PushEvent(&event);
    // The mouse event ends the rest at once: the very next frame shows the tank again.
    EXPECT_EQ(picturesOf(1), 1);
}

TEST_F(LivePicture, ASwarmOfSpritesLooksAsItDoesInFullQuality) {
    const auto orb = Decoded<Sprite>(R"({"size": [64, 64], "figures": [{"circle": [32, 32, 29], "fill": "#FF0080"},
                                                                       {"circle": [24, 24, 12], "fill": "#FFFFFF"}]})");
    // Hides the world, which leaves the sprites alone to be compared.
    Camera::Main()->SetCullingMask(0);
    Sheet sheet;
    // Seven rows of seven at fractional steps, with sides growing from 12 to 28, so that the
    // sprites differ in scale and in where they fall between pixels. Every other one is tinted.
    for (int i = 0; i < 49; ++i)
        sheet.AddRect({i % 7 * 27.3f, i / 7 * 27.7f, 12.0f + i / 3.0f, 12.0f + i / 3.0f}, {1, i % 2 * 1.0f, 1, 1},
                      orb.get());
    FramePlan plan;
    Planner(/*frugal=*/true).Plan(plan);
    // Makes sure that the swarm does go the unfiltered way; otherwise the comparison below would
    // say nothing about it.
    EXPECT_TRUE(plan.Views.back().Flats.Calls.back().Look.Unfiltered);
    const Picture full = Display(Display::Kind::OffScreen).Capture();
    // Fewer than 400 of the 40,000 pixels may differ clearly.
    EXPECT_LT(Difference(full, Display(Display::Kind::Unseen).Capture()), 0.01f);
}

TEST_F(LivePicture, TheKeptGroundLooksLikeOneDrawnAnewWhereverTheCameraGoes) {
    const auto plain = std::make_shared<RenderSettings>();
    plain->Samples = 1;
    plain->SoftShadows = false;
    // The tour below backs the camera off by 60 to 104 units, and the shadows still have to be
    // drawn at that distance.
    plain->ShadowDistance = 200;
    Quality::SetSettings(Quality::Level(), plain);
    // In whole pixels: a little, back, beyond the kept picture's edges, and far.
    const Vec2 ways[] = {{0, 0}, {3, 2}, {-4, -3}, {11, 9}, {14, 13}, {-30, -25}, {0, 0}};
    const auto tour = [&](Display::Kind kind) {
        Display display(kind);
        std::vector<Picture> pictures;
        for (const Vec2& way : ways) {
            // The view is orthographic, so backing off by 90 + x shifts nothing in the picture but
            // does change every depth, which the kept ground has to follow. A unit is 20 pixels,
            // so these whole steps move the picture by whole pixels.
            Eye.SetPosition(Eye.Right() * way.x + Eye.Up() * way.y - Eye.Forward() * (90 + way.x));
            pictures.push_back(display.Capture());
        }
        // A wall that comes and goes has to appear in the kept ground and vanish from it again.
        // Destroying it also gives the second tour the same scene as the first.
        SceneObject& wall = Staged(R"({"position": [-2, 1, 1], "components": {"MeshRenderer": {"Size": [2, 3, 2]}}})");
        pictures.push_back(display.Capture());
        wall.DestroyNow();
        pictures.push_back(display.Capture());
        return pictures;
    };
    const std::vector<Picture> anew = tour(Display::Kind::OffScreen), kept = tour(Display::Kind::Unseen);
    for (std::size_t i = 0; i < anew.size(); ++i)
        EXPECT_LT(Difference(anew[i], kept[i]), 0.005f) << "picture " << i;
}

TEST_F(LivePicture, TheGroundStaysWhileTheCameraSlidesAndTanksMove) {
    Planner planner(/*frugal=*/true);
    FramePlan first, second;
    planner.Plan(first);
    Eye.SetPosition(Eye.Position() + Vec3(0.513f, 0, 1.27f));
    Tank.GetTransform().SetPosition({2, 0.5f, 0});
    planner.Plan(second);

    // The 41 walls and the floor; the tank is not among them.
    EXPECT_EQ(first.Ground.Scenery.Instances.size(), 42u);
    EXPECT_TRUE(first.Ground == second.Ground);
    // The tank has moved, but it casts no shadow, so the shadows stay equal as well.
    EXPECT_TRUE(first.Views[0].Shadows == second.Views[0].Shadows);
    EXPECT_EQ(second.Views[0].Opaque.Instances.size(), 1u) << "the tank alone";
    // 0.513 units to the right at 20 pixels each is about 10.
    EXPECT_NEAR(second.PlaceOnGround.x - first.PlaceOnGround.x, 10, 1);
}
