/*
 * Checks that sprites, materials, meshes and sliced geometry come out right when built from stored
 * text, bytes or shapes. Most tests pass JSON through Decoded, which registers the types and
 * decodes under the name Sample, and then inspect the result. ExpectRefused takes the same path
 * and demands a ContentError that names both the asset and the fault. No display is opened:
 * pixels, vertices and parameters are read straight from the objects.
 */
#include "engine/render/Geometry.h"
#include "engine/render/Mesh.h"
#include "tests/engine/render/Staging.h"

using namespace Engine;

namespace {

constexpr Pixel Red{255, 0, 0, 255}, Blue{0, 0, 255, 255};

/// Whether each triangle runs clockwise as seen from where its normals point.
bool FacesOutward(const Mesh& mesh) {
    for (std::size_t i = 0; i < mesh.Indices().size(); i += 3) {
        const MeshVertex &a = mesh.Vertices()[mesh.Indices()[i]], &b = mesh.Vertices()[mesh.Indices()[i + 1]],
                         &c = mesh.Vertices()[mesh.Indices()[i + 2]];
        // Written as a negated comparison so that a triangle without area, or one with a NaN in
        // it, counts as wrong too.
        if (!(glm::dot(glm::cross(b.Position - a.Position, c.Position - a.Position), a.Normal + b.Normal + c.Normal) >
              0))
            return false;
    }
    // The loop has nothing to object to in an empty mesh, so that case is turned into a failure
    // here.
    return !mesh.Indices().empty();
}

} // namespace

TEST(Sprite, APngComesBackAsItWasAndACutOneIsRefused) {
    Picture picture(3, 2, Red);
    picture.At(2, 1) = {1, 2, 3, 128};
    const std::string png = picture.ToPng();
    EXPECT_EQ(Decoded<Sprite>(png)->Pixels().Pixels, picture.Pixels);
    ExpectRefused<Sprite>(png.substr(0, png.size() / 2), "damaged");
}

TEST(Sprite, ADrawingIsPaintedFromTheTopInOrder) {
    const auto sprite = Decoded<Sprite>(R"({"size": [20, 40], "border": [2, 4, 6, 8], "figures": [
        {"rect": [0, 0, 20, 20], "radius": 6, "fill": "#FF0000", "outline": "#0000FF", "width": 3},
        {"circle": [10, 10, 2], "erase": true},
        {"polygon": [[0, 40], [20, 40], [20, 20]], "fill": "#0000FF"}]})");
    // The sprite is painted at two pixels to a unit, 40 × 80 here, with rows counted from the
    // bottom, while the drawing counts from the top: at(10, 5) reads pixel (20, 69).
    const auto at = [&](int x, int y) { return sprite->Pixels().At(2 * x, 79 - 2 * y); };
    EXPECT_EQ(at(10, 5), Red);
    EXPECT_EQ(at(10, 1), Blue);
    EXPECT_EQ(at(17, 37), Blue);
    // In turn: the corner cut off by the radius, the erased circle, and a point outside the
    // triangle, whose slope runs along x + y = 40 while 3 + 25 is 28.
    for (const auto& [x, y] : {std::pair{0, 0}, {10, 10}, {3, 25}})
        EXPECT_EQ(at(x, y).a, 0) << x << ", " << y;

    const auto over = Sprite::Over(sprite);
    EXPECT_EQ(&over->Pixels(), &sprite->Pixels());
    EXPECT_EQ(over->Size(), Vec2(20, 40));
    EXPECT_FALSE(over->HasBorder());
}

TEST(Assets, BadOnesAreRefusedByName) {
    ExpectRefused<Sprite>(R"({"size": [0, 9]})", "size");
    // The left and right borders add up to 10, more than the width of 9.
    ExpectRefused<Sprite>(R"({"size": [9, 9], "border": [5, 0, 5, 0]})", "border");
    ExpectRefused<Sprite>(R"({"size": [9, 9], "figures": [{"fill": "#FFFFFF"}]})", "a figure needs");
    ExpectRefused<Sprite>(R"({"size": [9, 9], "figures": [{"blob": 1}]})", "blob");
    ExpectRefused<Mesh>(R"({"parts": [{"shape": "Teapot"}]})", "shape");
    // 1e39 is a valid JSON number but exceeds the largest float, about 3.4e38.
    ExpectRefused<Mesh>(R"({"parts": [{"size": [1, 1e39, 1]}]})", "out of range");
    ExpectRefused<Mesh>("{}", "parts");
    ExpectRefused<Material>(R"({"Shader": "Chrome"})", "Shader");
    ExpectRefused<Material>(R"({"Texture": {"asset": "png_Lost"}})", "png_Lost");
}

TEST(Material, AnInstanceHasParametersOfItsOwn) {
    const auto material = Decoded<Material>(R"({"Parameters": {"_Color": "#FF0000", "_Power": 2, "_Center": [1, 2]}})");
    const auto instance = material->Instantiate();
    instance->SetFloat("_Power", 5);
    EXPECT_EQ(material->GetFloat("_Power"), 2);
    EXPECT_EQ(instance->GetColor("_Color"), (Color{1, 0, 0}));
    EXPECT_EQ(instance->GetVector("_Center"), Vec4(1, 2, 0, 0));
    EXPECT_EQ(instance->Name(), "Sample (Instance)");
}

TEST(Mesh, PrimitivesFillTheirSizeAndFaceOutward) {
    using enum Primitive;
    for (const Primitive shape : {Box, RoundedBox, Sphere, Cylinder, Cone, Capsule, Torus, Quad, Plane, Disc}) {
        SCOPED_TRACE(static_cast<int>(shape));
        const Mesh& mesh = *Mesh::Of(shape, {2, 3, 4});
        // Plane and Disc lie flat in y and Quad in z, so their extent there is 0 whatever size is
        // asked for.
        const Vec3 half(1, shape == Plane || shape == Disc ? 0 : 1.5f, shape == Quad ? 0 : 2);
        EXPECT_THAT(mesh.Max(), IsAt(half));
        EXPECT_THAT(mesh.Min(), IsAt(-half));
        EXPECT_TRUE(FacesOutward(mesh));
    }
}

TEST(Mesh, AMirroredPartFacesOutwardToo) {
    // The unit box at x = 2 spans 1.5 to 2.5, so its mirror image reaches −2.5. Mirroring reverses
    // the winding, which has to be turned back for the faces to point outward.
    const auto mesh = Decoded<Mesh>(R"({"parts": [{"position": [2, 0, 0], "color": "#FF0000", "mirror": true}]})");
    EXPECT_THAT(mesh->Min(), IsAt(Vec3(-2.5f, -0.5f, -0.5f)));
    EXPECT_EQ(mesh->Vertices().back().Tint, Red);
    EXPECT_TRUE(FacesOutward(*mesh));
}

TEST(Geometry, ABorderKeepsItsSizeUntilItNoLongerFits) {
    const auto sprite = Decoded<Sprite>(R"({"size": [50, 50], "border": [10, 10, 30, 10]})");
    // At width 200 the borders of 10 and 30 keep their size and end at 10 and 200 − 30 = 170. At
    // width 20 they need 40, so both are halved to 5 and 15 and meet at 5. The texture is cut at
    // (50 − 30) / 50 = 0.4 either way.
    for (const auto& [width, first, second] : {std::tuple{200.0f, 10.0f, 170.0f}, {20.0f, 5.0f, 5.0f}}) {
        Geometry geometry;
        geometry.AddSliced({0, 0, width, 100}, {}, *sprite);
        EXPECT_EQ(geometry.Vertices()[1].Position.x, first);
        EXPECT_EQ(geometry.Vertices()[2].Position.x, second);
        EXPECT_FLOAT_EQ(geometry.Vertices()[2].Uv.x, 0.4f);
    }
}
