/*
 * Loads each prefab under the content bundles whose name begins with a listed prefix, and adds up
 * the triangles of its sprites and meshes, hidden parts included. The sum must stay within the
 * prefix's budget, or within 4 if the root carries an EntityBullet. Meshes that cast shadows fail
 * as well, because these things move. Prefabs without a listed prefix are passed over.
 */
#include "combat/patterns/EntityBullet.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Template.h"
#include "framework/core/InjectorFactory.h"
#include "framework/resources/ResourcesManager.h"
#include "tests/support/game/Arena.h"

using namespace Engine;

namespace {

using PictureBudget = Arena;

template <class Kind>
std::vector<Kind*> AllOf(SceneObject& object) {
    std::vector<Kind*> found;
    object.GetComponentsInChildren(found, /*includeInactive=*/true);
    return found;
}

TEST_F(PictureBudget, WhatComesInCrowdsHasFewTrianglesAndLeavesTheKeptGroundAlone) {
    const std::pair<std::string_view, std::size_t> budgets[] = {{"Bullet_", 100}, {"Drop", 100},  {"Monster_", 300},
                                                                {"Ally_", 300},   {"Tank_", 400}, {"Boss_", 1000}};
    StartWithoutField();
    int checked = 0;
    for (const auto& file :
         std::filesystem::recursive_directory_iterator(TestContent::SourceFolder() / "content/bundles")) {
        const std::string name = file.path().stem();
        const auto budget = std::ranges::find_if(budgets, [&](const auto& b) { return name.starts_with(b.first); });
        if (file.path().extension() != ".prefab" || budget == std::end(budgets))
            continue;
        const auto source =
            LumoFramework::InjectorFactory::Get<LumoFramework::ResourcesManager>().LoadAssetSync<Template>("prefab_" +
                                                                                                           name);
        ASSERT_TRUE(source) << name;
        // A sprite counts as a quad of two triangles, and a mesh has three indices to a triangle:
        // one sprite and a mesh of 36 indices make 2 + 12 = 14.
        std::size_t triangles = 2 * AllOf<SpriteRenderer>(source->Root()).size();
        for (const MeshRenderer* renderer : AllOf<MeshRenderer>(source->Root())) {
            triangles += renderer->GetMesh()->Indices().size() / 3;
            EXPECT_FALSE(renderer->CastsShadow()) << name << " moves, so it should have a spot under it instead";
        }
        // A pattern's bullet is one sprite; a lobbed one has its spot too.
        EXPECT_LE(triangles, source->Root().GetComponent<EntityBullet>() ? 4 : budget->second) << name;
        ++checked;
    }
    // Without this the test would pass when the folder is empty or the prefixes no longer match.
    EXPECT_GT(checked, 30);
}

} // namespace
