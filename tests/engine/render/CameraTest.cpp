/*
 * Holds the camera's conversions between world, screen and viewport against worked numbers and
 * against each other, then checks how the main camera is chosen and how overlays stack. The
 * cameras are staged from templates, and which one is the main camera depends on those in the
 * scene at that moment.
 */
#include "tests/engine/render/Staging.h"

using namespace Engine;

TEST(Camera, AnOrthographicOneMapsUnitsToPixelsFromTheLowerLeft) {
    const Camera& camera = *Staged(R"({"position": [1, 20, 2], "rotation": [90, 0, 0],
        "components": {"Camera": {"Orthographic": true, "OrthographicSize": 6.4}}})")
                                .GetComponent<Camera>();
    // Half the screen's height, 640 pixels, shows 6.4 units, so a unit is 100 pixels. One unit
    // right and two up from the centre (360, 640) gives (460, 840); z is the distance along the
    // view, 20 − 5.
    EXPECT_THAT(camera.WorldToScreenPoint({2, 5, 4}), IsAt(Vec3(460, 840, 15)));
    EXPECT_THAT(camera.WorldToViewportPoint({-2.6f, 0, 8.4f}), IsAt(Vec3(0, 1, 20)));
    EXPECT_THAT(camera.ScreenPointToRay({460, 840}).Direction, IsAt(-AxisUp));
}

TEST(Camera, PointsRaysAndTheMatrixAgree) {
    Camera& camera = *Staged(R"({"position": [3, 9, -7], "rotation": [40, 25, 10], "components": {"Camera": {}}})")
                          .GetComponent<Camera>();
    const Vec3 point(5, 1, 2);
    for (const bool orthographic : {false, true}) {
        camera.SetOrthographic(orthographic);
        const Vec3 screen = camera.WorldToScreenPoint(point);
        EXPECT_THAT(camera.ScreenToWorldPoint(screen), IsAt(point));

        const ScreenRay ray = camera.ScreenPointToRay(screen);
        // Holds only if Direction has length one.
        EXPECT_THAT(ray.Origin + ray.Direction * glm::distance(ray.Origin, point), IsAt(point));

        const Vec4 clip = camera.ViewProjection() * Vec4(point, 1);
        EXPECT_THAT(Vec3(Vec2(clip) / clip.w / 2.0f + 0.5f, screen.z), IsAt(camera.WorldToViewportPoint(point)));
    }
}

TEST(Camera, TheMainOneIsTheTaggedElseTheFirstThatIsNoOverlay) {
    Camera& overlay = *Staged(R"({"components": {"Camera": {"Overlay": true}}})").GetComponent<Camera>();
    EXPECT_EQ(Camera::Main(), nullptr);
    Camera& plain = StagedCamera();
    Camera& tagged = *Staged(R"({"tag": "MainCamera", "components": {"Camera": {}}})").GetComponent<Camera>();
    EXPECT_EQ(Camera::Main(), &tagged);
    tagged.GetObject().DestroyNow();
    // The tagged camera won although it came later; without it, the choice falls to the first that
    // is no overlay.
    EXPECT_EQ(Camera::Main(), &plain);

    plain.AddToStack(overlay);
    plain.AddToStack(overlay);
    EXPECT_EQ(plain.Stack().size(), 1u);
}
