/*
 * Ties a file's ending to the prefix of its view name, its class and the function that examines
 * its bytes. FindContentKind looks the ending up in the table, and its caller runs the Examine
 * that it finds there, if any. Those functions gather the view names that the bytes refer to, and
 * the one for plain JSON may also replace the entry's class.
 */
#include "packer/ContentKinds.h"

#include "engine/core/Asset.h"
#include "engine/core/Convert.h"
#include "engine/core/Json.h"
#include "engine/tilemap/TileMapAsset.h"

#include <algorithm>

namespace Packer {

using namespace Engine;

namespace {

// Uses ResolveLinks just for its callback, which notes the name and gives back an empty value, as
// the resolved result is dropped.
std::vector<std::string> LinksOf(const Value& json) {
    std::vector<std::string> references;
    ResolveLinks(json, "asset", [&](const std::string& viewName) { return references.push_back(viewName), Value(); });
    return references;
}

std::vector<std::string> ExamineJson(BundleEntry& entry) {
    const Value json = ParseJson(entry.Bytes);
    if (const Value* name = json.AsMap() ? FindEntry(*json.AsMap(), "class") : nullptr)
        entry.Class = ValueAs<std::string>(*name);
    // Checked after the override: a ".mat" without "class" passes as "Engine.Material", while an
    // ".asset" without one fails, since its class in the table is empty.
    if (entry.Class.empty() || entry.Class.find('/') != std::string::npos)
        throw ContentError("its member \"class\" must name a class");
    return LinksOf(json);
}

// A base is a plain string under "template", not a link under "asset", so it is gathered
// separately from LinksOf. The recursion finds bases at any depth of "children".
void AddBaseTemplates(const Value& node, std::vector<std::string>& references) {
    if (!node.AsMap())
        throw ContentError("a scene object must be a JSON object");
    if (const Value* base = FindEntry(*node.AsMap(), "template"))
        references.push_back(ValueAs<std::string>(*base));
    if (const Value* children = FindEntry(*node.AsMap(), "children"))
        for (const Value& child : ValueAs<ValueList>(*children))
            AddBaseTemplates(child, references);
}

std::vector<std::string> ExamineTemplate(BundleEntry& entry) {
    const Value json = ParseJson(entry.Bytes);
    std::vector<std::string> references = LinksOf(json);
    AddBaseTemplates(json, references);
    return references;
}

std::vector<std::string> ExamineTileMap(BundleEntry& entry) {
    return TileMapAsset::TemplatesOf(entry.Bytes);
}

// Endings that share a prefix compete for names: "coin.png" and "coin.sprite" both become
// "png_coin".
constexpr ContentKind Kinds[] = {
    {".prefab", "prefab", "Engine.Template", ExamineTemplate},
    {".scene", "scene", "Engine.Template", ExamineTemplate},
    {".asset", "asset", "", ExamineJson},
    {".png", "png", "Engine.Sprite"},
    {".sprite", "png", "Engine.Sprite", ExamineJson},
    {".spriteatlas", "spriteatlas", "Engine.SpriteAtlas", ExamineJson},
    {".mat", "mat", "Engine.Material", ExamineJson},
    {".mesh", "mesh", "Engine.Mesh", ExamineJson},
    {".tilemap", "asset", "Engine.TileMapAsset", ExamineTileMap},
    {".ogg", "ogg", "Engine.AudioClip"},
    {".mixer", "mixer", "Engine.AudioMixer", ExamineJson},
    {".bytes", "bytes", "Engine.TextAsset"},
    {".txt", "bytes", "Engine.TextAsset"},
};

} // namespace

// The ending includes its dot, and case counts: ".PNG" finds nothing.
const ContentKind* FindContentKind(std::string_view ending) {
    const auto* found = std::ranges::find(Kinds, ending, &ContentKind::Ending);
    return found == std::end(Kinds) ? nullptr : found;
}

} // namespace Packer
