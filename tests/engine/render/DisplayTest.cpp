/*
 * Draws small scenes into an off-screen display and compares single pixels with what the camera's
 * geometry predicts. The Pictures fixture supplies a screen, a main camera and one unlit material;
 * tests add boxes or a Sheet and read pixels through At, which captures a new picture per call, so
 * a change made between two reads shows in the second. Pixels count from the lower left, and world
 * point (x, y) lands on (50 + 10x, 50 + 10y) unless a test resizes the screen or moves the camera.
 */
#include "engine/render/Display.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Quality.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/TextLayout.h"
#include "engine/window/Screen.h"
#include "tests/engine/render/Staging.h"
#include "tests/support/Allocations.h"

#include <fmt/core.h>

using namespace Engine;

namespace Engine {
// GoogleTest finds this by argument-dependent lookup, so it has to stand in namespace Engine.
// Alpha is left out: two pixels that differ in nothing else print alike.
void PrintTo(const Pixel& pixel, std::ostream* out) {
    *out << fmt::format("#{:02X}{:02X}{:02X}", pixel.r, pixel.g, pixel.b);
}
} // namespace Engine

namespace {

constexpr Pixel Black{0, 0, 0, 255}, White{255, 255, 255, 255}, Red{255, 0, 0, 255}, Green{0, 255, 0, 255};

/// Geometry that one camera draws, or the screen.
struct Sheet final : Geometry, Drawable {
    // A null camera stands for the screen itself, whose list has no camera either.
    explicit Sheet(const Camera* camera = nullptr, int order = 0) : Viewer(camera), Order(order) { SetShown(true); }
    void Submit(DrawList& list) override {
        // A list made for another camera is left as it is, so the sheet does not turn up in
        // several views.
        if (list.GetCamera() == Viewer)
            list.Add(*this, Mat4(1), Order);
    }

    const Camera* Viewer;
    int Order;
};

/// A screen of 100 × 100 pixels, ten to a unit of the world.
struct Pictures : testing::Test {
    // Runs after the members below are initialised, so the display and the camera already exist
    // when the size changes.
    Pictures() { Screen::SetSize(100, 100); }

    MeshRenderer& AddBox(Vec3 position, Pixel color) {
        auto& box = SceneObject::Create("box").AddComponent<MeshRenderer>();
        box.GetTransform().SetPosition(position);
        box.SetColor(color.ToColor());
        // Without lighting the pixel has exactly the box's colour, which lets tests compare with
        // EXPECT_EQ.
        box.SetMaterial(Unlit);
        return box;
    }
    Pixel At(int x, int y) { return Output.Capture().At(x, y); }

    Display Output{Display::Kind::OffScreen};
    Camera& Main = StagedCamera();
    std::shared_ptr<Material> Unlit = std::make_shared<Material>(Shader::Unlit);
};

} // namespace

TEST_F(Pictures, TheNearestMeshIsSeenWhereTheCameraSaysAtEveryQuality) {
    AddBox({3, 2, 0}, Red);
    AddBox({3, 2, 4}, Green);
    // A negative scale reverses the winding of the triangles, and the box still has to be seen
    // from outside.
    AddBox({-3, 0, 0}, Green).GetTransform().SetLocalScale({-1, 1, 1});
    for (int level = 0; level < Quality::LevelCount; ++level) {
        Quality::SetLevel(level);
        EXPECT_EQ(At(80, 70), Red);
        EXPECT_EQ(At(20, 50), Green);
        // The first point mirrored across the middle row; it would be red if the picture were
        // upside down.
        EXPECT_EQ(At(80, 30), Black);
    }
}

TEST_F(Pictures, AnOverlayDrawsItsOwnLayersOverAllOnceItIsStacked) {
    AddBox({0, 0, 0}, Red);
    AddBox({0, 0, 5}, Green).GetObject().SetLayer(5);
    Camera& overlay = StagedCamera();
    overlay.SetOverlay(true);
    // Bit 5 selects the layer of the green box. That box lies behind the red one, so it can come
    // to the front only by being drawn in a later view.
    overlay.SetCullingMask(1 << 5);
    EXPECT_EQ(At(50, 50), Red);
    Main.AddToStack(overlay);
    EXPECT_EQ(At(50, 50), Green);
    overlay.SetEnabled(false);
    Main.SetCullingMask(0);
    EXPECT_EQ(At(50, 50), Black);
}

TEST_F(Pictures, ABlurredCameraBlursOnlyWhileItDrawsAndNotItsOwn) {
    Screen::SetSize(400, 400);
    AddBox({0, 0, 0}, Red);
    Camera& overlay = *Staged(R"({"position": [0, 0, -10],
        "components": {"Camera": {"Orthographic": true, "Overlay": true, "CullingMask": 0, "Blur": 1}}})")
                           .GetComponent<Camera>();
    Main.AddToStack(overlay);
    // At 40 pixels to a unit the box ends at 220, so 222 is just outside it. The stacked overlay
    // has nothing to draw yet, and so nothing is blurred.
    EXPECT_EQ(At(222, 200), Black);

    Sheet guide(&overlay);
    guide.AddRect({-5, -5, 1, 1}, Green.ToColor());
    // Now that the overlay draws the guide, red spreads past the box's edge. The guide itself
    // covers pixels 0 to 40 and stays sharp up to its corner.
    EXPECT_GT(At(222, 200).r, 30);
    EXPECT_EQ(At(39, 39), Green);
}

TEST_F(Pictures, ParametersOfOneRendererLeaveTheOthersAloneAndEndWithItsLife) {
    MeshRenderer &tinted = AddBox({-3, 0, 0}, White), &flashed = AddBox({3, 0, 0}, Red);
    AddBox({0, 0, 0}, White);
    tinted.Overrides().SetColor("_ToonColor", Green.ToColor());
    flashed.Overrides().SetFloat("_Power", 2);
    EXPECT_EQ(At(20, 50), Green);
    EXPECT_EQ(At(50, 50), White);
    // The box is pure red, so any green here comes from the override.
    EXPECT_GT(At(80, 50).g, 50);
    // A new life drops the overrides, and the box is back to its own white.
    tinted.GetObject().BeginNewLife();
    EXPECT_EQ(At(20, 50), White);
}

TEST_F(Pictures, RenderersOfOneMaterialShowTheirOwnPartOfItsTextureInTheirOwnColour) {
    Picture halves(8, 1, White);
    std::fill_n(halves.Pixels.begin(), 4, Red);
    Unlit->SetTexture(std::make_shared<Texture>(halves));
    // A box shows half the texture's width: the first takes the red half from offset 0, the second
    // is moved by 0.5 through its own parameters to the white half, which its own colour turns
    // green.
    Unlit->SetVector("_Tiling", {0.5f, 1, 0, 0});
    AddBox({-3, 0, 0}, White);
    Parameters& own = AddBox({3, 0, 0}, White).Overrides();
    own.SetVector("_Offset", {0.5f, 0, 0, 0});
    own.SetColor("_Color", Green.ToColor());
    EXPECT_EQ(At(21, 50), Red);
    EXPECT_EQ(At(79, 50), Green);
}

TEST_F(Pictures, ASpriteLaidOnTheGroundCoversIt) {
    Main.GetTransform().SetPosition({0.3f, 16.4f, -11});
    Main.GetTransform().SetLocalRotation(FromEuler({55, 0, 0}));
    AddBox({}, Red).SetShape(Primitive::Plane, Vec3(61));
    auto& tile = *Staged(R"({"rotation": [90, 0, 0], "components": {"SpriteRenderer": {"Size": [23, 29]}}})")
                      .GetComponent<SpriteRenderer>();
    tile.SetSprite(std::make_shared<Sprite>(Picture(1, 1, Green)));
    for (const bool orthographic : {true, false}) {
        Main.SetOrthographic(orthographic);
        Main.SetFieldOfView(30);
        // The sprite and the plane both lie at height 0, so their depths tie. A single red pixel
        // would mean that the ground won somewhere.
        EXPECT_EQ(std::ranges::count(Output.Capture().Pixels, Green), 100 * 100) << orthographic;
    }
}

TEST_F(Pictures, AShadowFallsAwayFromTheSunExceptAtLowQuality) {
    // The light shines halfway between right and forward, and the inner −45 turns its children
    // back to face the camera. The box stands 3 in front of the quad, so its shadow falls 3 to the
    // right, on pixel 80; pixel 20 is the matching spot on the lit side.
    Staged(R"({"rotation": [0, 45, 0], "components": {"Light": {}}, "children": [
        {"rotation": [0, -45, 0], "children": [
            {"components": {"MeshRenderer": {"Shape": "Quad", "Size": [10, 10, 1]}}},
            {"position": [0, 0, -3], "components": {"MeshRenderer": {}}}]}]})");
    EXPECT_LT(At(80, 50).r + 40, At(20, 50).r);
    Quality::SetLevel(0);
    EXPECT_EQ(At(80, 50), At(20, 50));
}

TEST_F(Pictures, AChangedMeshIsDrawnAnew) {
    const auto mesh = std::make_shared<Mesh>();
    AddBox({}, White).SetMesh(mesh);
    for (const Pixel color : {Red, Green}) {
        // The renderer keeps the same mesh pointer, so the change has to be noticed from the
        // mesh's contents; otherwise the second picture would still be red.
        mesh->Clear();
        mesh->Add(*Mesh::Of(Primitive::Box), Mat4(1), color.ToColor());
        EXPECT_EQ(At(50, 50), color);
    }
}

TEST_F(Pictures, FlatGeometryGoesByOrderAndKeepsToItsClipBlendAndMask) {
    // The front sheet is constructed first, so it ends up on top through its order and not through
    // the sequence of creation.
    Sheet front(nullptr, 1), back;
    back.AddRect({0, 0, 100, 100}, Red.ToColor());
    Material additive(Shader::Unlit, Blend::Additive), mask(Shader::RectMask);
    front.AddRect({0, 90, 100, 10}, Green.ToColor(), nullptr, &additive);
    // The clip applies to what is added after it: the strip at height 90 lies outside it and still
    // shows, where green added to red gives yellow.
    front.SetClip(Rect{0, 0, 50, 50});
    front.AddRect({0, 0, 100, 100}, Green.ToColor(), nullptr, &mask);
    // These values count when the sheet is drawn, so they may be set after the rectangle was
    // added. The hole reaches 10 sideways and 5 up and down from (20, 30), so row 34 is inside it
    // and row 35 is not.
    mask.SetVector("_Center", {20, 30, 0, 0});
    mask.SetFloat("_SliderX", 10);
    mask.SetFloat("_SliderY", 5);

    const Picture picture = Output.Capture();
    EXPECT_EQ(picture.At(5, 95), (Pixel{255, 255, 0, 255}));
    EXPECT_EQ(picture.At(49, 49), Green);
    EXPECT_EQ(picture.At(50, 49), Red);
    EXPECT_EQ(picture.At(29, 34), Red);
    EXPECT_EQ(picture.At(29, 35), Green);
}

TEST_F(Pictures, TextHasItsColourInsideAndItsOutlineRoundIt) {
    const auto outlined =
        Decoded<Material>(R"({"Shader": "Text", "Parameters": {"_OutlineWidth": 0.1, "_OutlineColor": "#FF0000"}})");
    TextLayout layout;
    // The mark colours the inside of the letter, while the outline takes its colour from the
    // material.
    layout.Arrange(*Font::Default(), "<#00FF00>l", {.Size = 90}, {0, 0, 100, 100});
    Sheet sheet;
    sheet.AddText(layout, {}, outlined.get());
    EXPECT_EQ(At(50, 50), Green);
    EXPECT_EQ(At(59, 50), Red);
    EXPECT_EQ(At(66, 50), Black);
}

TEST_F(Pictures, AFinePatternDrawnSmallBlendsInsteadOfFlickering) {
    Picture stripes(128, 128, Black);
    // The width is a multiple of 4, so the white pixels line up into every fourth column.
    for (int i = 0; i < 128 * 128; ++i)
        stripes.Pixels[i] = i % 4 == 0 ? White : Black;
    Texture texture(stripes);
    Sheet sheet;
    sheet.AddRect({0, 0, 16, 16}, {}, &texture);
    sheet.AddRect({20, 20, 128, 128}, {}, &texture);
    // Eight columns of the texture fall on one pixel, two of them white, and 255 / 4 is about 64.
    EXPECT_NEAR(At(8, 8).r, 64, 2);
    // Pixel 24 shows column 24 − 20 = 4 of the texture, a white one.
    EXPECT_EQ(At(24, 50), White) << "in its own size it stays sharp";
}

TEST_F(Pictures, BlendedMeshesAndFlatGeometryKeepTheirOrder) {
    const auto blended = std::make_shared<Material>(Shader::Unlit, Blend::Alpha);
    for (const int order : {0, 2}) {
        MeshRenderer& box = AddBox({order * 1.0f, 0, 0}, Red);
        box.SetMaterial(blended);
        box.SetSortingOrder(order);
    }
    Sheet between(&Main, 1), above(&Main, 3);
    between.AddRect({-5, -5, 10, 10}, Green.ToColor());
    above.AddRect({2, 0, 1, 1}, {});
    // Order 1 covers the box of order 0. Pixel (68, 48) is in the box of order 2 but outside the
    // white rectangle, and (72, 52) is in both, where order 3 wins.
    EXPECT_EQ(At(50, 50), Green);
    EXPECT_EQ(At(68, 48), Red);
    EXPECT_EQ(At(72, 52), White);
}

TEST_F(Pictures, MoreTexturesThanTheSheetHoldsAreAllDrawn) {
    std::vector<std::shared_ptr<Texture>> textures;
    Sheet sheet;
    // An 8-bit counter fits into the braces of Pixel without a narrowing conversion; as the red
    // value it tells the textures apart.
    for (std::uint8_t i = 0; i < 70; ++i) {
        textures.push_back(std::make_shared<Texture>(Picture(i == 7 ? 600 : 500, 500, {i, 9, 9, 255})));
        // Only a speck of each, so that it is needed in its full size.
        sheet.AddRect({i * 1.0f, 0, 1, 5}, {}, textures.back().get(), nullptr, {0.5f, 0.5f, 0.001f, 0.001f});
    }
    // A rectangle without a texture has to keep its plain colour even after so many with one.
    sheet.AddRect({0, 50, 5, 5}, {});
    const Picture picture = Output.Capture();
    for (std::uint8_t i = 0; i < 70; ++i)
        EXPECT_EQ(picture.At(i, 2), (Pixel{i, 9, 9, 255}));
    EXPECT_EQ(picture.At(2, 52), White);
}

TEST_F(Pictures, ManyThingsTakeFewCallsAndASteadyFrameAllocatesNothing) {
    const auto sprite = Decoded<Sprite>(R"({"size": [8, 8]})");
    TextLayout layout;
    layout.Arrange(*Font::Default(), "Tarn", {}, {0, 0, 100, 100});
    Sheet sheet;
    for (int i = 0; i < 100; ++i) {
        AddBox({i / 20.0f, 0, 0}, i % 2 ? Red : Green);
        sheet.AddRect({0, 0, 9, 9}, {}, i % 2 ? sprite.get() : nullptr);
        sheet.AddText(layout, {});
    }
    // Lets buffers reach their lasting size first, so that the frame measured below is a steady
    // one.
    for (int warmUp = 0; warmUp < 3; ++warmUp)
        Output.Draw();
    EXPECT_EQ(AllocationsOf([&] { Output.Draw(); }), 0u);
    EXPECT_EQ(Output.LastCount().Calls, 2) << "the boxes and the sheet; the shadows are those of the frame before";
}
