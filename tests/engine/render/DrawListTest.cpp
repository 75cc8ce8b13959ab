/*
 * Checks how a DrawList sorts the renderers of a staged scene into opaque, blended and
 * shadow-casting items for one camera. Collect fills the list, and the tests read its parts
 * without drawing anything. The camera is staged at z = −10 looking along z, so an item's depth is
 * its z plus 10.
 */
#include "engine/render/DrawList.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/WorldText.h"
#include "tests/engine/render/Staging.h"

using namespace Engine;

TEST(DrawList, WhatIsOutOfViewOnlyCastsItsShadow) {
    Staged(R"({"children": [{"components": {"MeshRenderer": {}}},
        {"position": [9, 0, 0], "components": {"MeshRenderer": {}}},
        {"position": [9, 0, 0], "scale": [14, 1, 1], "components": {"MeshRenderer": {"CastsShadow": false}}},
        {"active": false, "components": {"MeshRenderer": {}}}]})");
    DrawList list;
    list.Collect(&StagedCamera());
    // Opaque holds the box at the centre and the stretched one, which spans x = 2 to 16 and so
    // reaches into view. The shadow casters are the centre box and the plain one at 9.
    EXPECT_EQ(list.Opaque().size(), 2u);
    EXPECT_EQ(list.ShadowCasters().size(), 2u);
}

TEST(DrawList, WhatIsBlendedGoesByOrderThenFromFarToNear) {
    Staged(R"({"children": [
        {"position": [0, 0, 9], "components": {"WorldText": {"Text": "x", "SortingOrder": 1}}},
        {"position": [0, 0, 1], "components": {"MeshRenderer": {"Color": "#FFFFFF80"}}},
        {"position": [0, 0, 5], "components": {"WorldText": {"Text": "x"}}}]})");
    DrawList list;
    list.Collect(&StagedCamera());
    std::vector<float> depths;
    for (const DrawList::Item* item : list.Blended())
        depths.push_back(item->Depth);
    // Order 0 comes first, far before near: 15, then 11. The text of order 1 follows although it
    // is the farthest.
    EXPECT_THAT(depths, testing::ElementsAre(15, 11, 19));
}

TEST(DrawList, AMeshIsDrawnWithEachOfItsMaterials) {
    Renderer& renderer = *Staged(R"({"components": {"MeshRenderer": {}}})").GetComponent<Renderer>();
    const std::shared_ptr<Material> both[] = {std::make_shared<Material>(),
                                              std::make_shared<Material>(Shader::Rim, Blend::Alpha)};
    renderer.SetMaterials(both);
    DrawList list;
    list.Collect(&StagedCamera());
    EXPECT_EQ(list.Opaque().size(), 1u);
    EXPECT_EQ(list.Blended().size(), 1u);
    renderer.SetMaterial(both[0]);
    // Collecting into the same list starts afresh; a leftover from before would still count as one
    // blended item.
    list.Collect(Camera::Main());
    EXPECT_EQ(list.Blended().size(), 0u);
}

TEST(DrawList, ASpriteThatFacesTheCameraKeepsItsPlaceAndScale) {
    auto& sprite = *Staged(R"({"position": [0, 1, 0], "rotation": [0, 70, 0], "scale": [2, 2, 2],
        "components": {"SpriteRenderer": {"FaceCamera": true}}})")
                        .GetComponent<SpriteRenderer>();
    sprite.SetSprite(Decoded<Sprite>(R"({"size": [100, 50]})"));
    Camera& camera = StagedCamera();
    camera.GetTransform().SetEulerAngles({90, 0, 0});
    DrawList list;
    list.Collect(&camera);
    const DrawList::Item& item = *list.Blended()[0];
    // The sprite gives up its own 70 degrees for the camera's rotation, whose up is z when looking
    // down. At a hundredth of a unit per pixel and scale 2 it measures 2 × 1, so its upper right
    // corner lies 1 and 0.5 away from (0, 1, 0).
    EXPECT_THAT(item.Placed.ToWorld * Vec4(item.Flat->Vertices()[2].Position, 1), IsAt(Vec3(1, 1, 0.5f)));
}
