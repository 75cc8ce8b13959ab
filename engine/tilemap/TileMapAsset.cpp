/*
 * Parses the text of a tile map into its asset. A reader goes through the lines, and each section
 * heading switches the method that handles those after it. Rows of the drawing are only gathered
 * at first; they are painted into the blueprint layers at the end, when the size, origin and
 * legend are all known. Words stay views into the text, from which errors work out their line and
 * column, so the text must outlive the reader. Decoding and listing templates run the same reader
 * and differ only in the callback that looks a template up.
 */
#include "engine/tilemap/TileMapAsset.h"

#include "engine/core/Describe.h"
#include "engine/core/Numbers.h"
#include "engine/scene/Template.h"

#include <fmt/core.h>

#include <algorithm>
#include <map>

namespace Engine {

namespace {

// Limits the drawing and the origin separately, so a map can reach 1024 cells a side.
constexpr int MaxSide = 512;
// The carriage return is among them so that lines ending in CR LF read the same.
constexpr std::string_view Blanks = " \t\r";

using Kind = BuildLayer::Kind;

// Defaults and allowed options of each kind. Unused places in `Options` are empty strings, so an
// empty key must be turned away before it is looked up. `Tint` must be a colour that parses,
// because it is dereferenced unchecked.
const struct KindInfo {
    std::string_view Word;
    Kind What;
    std::array<std::string_view, 3> Options;
    std::string_view Tint = "#FFFFFF";
    float Height = 0;
} Kinds[] = {
    {"floor", Kind::Floor, {"color"}, "#93C86F"},
    {"wall", Kind::Wall, {"color", "height"}, "#E3B778", 0.9f},
    {"edge", Kind::Edge, {"color", "height"}, "#66758C", 0.6f},
    {"water", Kind::Water, {"color"}, "#4BA9E3"},
    {"barrier", Kind::Barrier, {}},
    {"object", Kind::Object, {"name", "template", "yaw"}},
};

/// Every word is a view into the text, and so knows its line and column.
using Word = std::string_view;

// Runs of separators count as one, so no word is empty. For the last word the search gives `npos`,
// and `substr` cuts the excessive length to what is left.
std::vector<Word> Split(std::string_view text, std::string_view separators) {
    std::vector<Word> words;
    for (std::size_t start = 0; (start = text.find_first_not_of(separators, start)) != text.npos;) {
        words.push_back(text.substr(start, text.find_first_of(separators, start) - start));
        start += words.back().size();
    }
    return words;
}

// Good for one `Read`, since the legend, rows and ids gather in its members.
class Reader {
public:
    /// Sets the template of a view name; false when there is none.
    using FindTemplate = std::function<bool(std::string_view viewName, std::shared_ptr<Template>& found)>;

    Reader(std::string_view text, FindTemplate findTemplate) : m_Text(text), m_FindTemplate(std::move(findTemplate)) {}

    std::shared_ptr<TileMapAsset> Read() {
        // Lines before the first heading are settings.
        auto readLine = &Reader::ReadSetting;
        for (const Word line : Split(m_Text, "\n")) {
            // A drawing's row that began with two slashes would be dropped here as a comment,
            // which is why the legend refuses '/'.
            const std::vector<Word> words = Split(line, Blanks);
            if (words.empty() || words[0].starts_with("//"))
                continue;
            if (words.size() == 1 && words[0] == "[legend]")
                readLine = &Reader::ReadLegend;
            else if (words.size() == 1 && words[0] == "[build]")
                readLine = &Reader::ReadBuildLayer;
            else if (words.size() == 1 && words[0] == "[map]")
                readLine = &Reader::ReadRow;
            else
                (this->*readLine)(words);
        }
        // Has to wait for the last line: the number of rows decides both the height and the y of
        // each row.
        Paint();
        return m_Map;
    }

private:
    template <class... Args>
    [[noreturn]] void Fail(Word at, fmt::format_string<Args...> format, Args&&... args) const {
        const std::string_view before(m_Text.data(), at.data());
        const std::size_t column = before.size() - (before.rfind('\n') + 1) + 1;
        throw ContentError(fmt::format("line {0}, column {1}: {2}", std::ranges::count(before, '\n') + 1, column,
                                       fmt::format(format, std::forward<Args>(args)...)));
    }

    template <class T>
    T Number(Word word, T min, T max) const {
        T number{};
        // Written as a negated "within range" so that NaN, which fails every comparison, is
        // refused too.
        if (!TryParseNumber(word, number) || !(number >= min && number <= max))
            Fail(word, "\"{0}\" is not a number from {1} to {2}", word, min, max);
        return number;
    }

    void ReadSetting(const std::vector<Word>& words) {
        if (words[0] == "cellSize" && words.size() == 2)
            m_Map->CellSize = Number(words[1], 0.01f, 100.0f);
        else if (words[0] == "origin" && words.size() == 3)
            m_Origin = {Number(words[1], 0, MaxSide), Number(words[2], 0, MaxSide)};
        else
            Fail(words[0], "expected \"cellSize SIZE\", \"origin X Y\", [legend], [build] or [map]");
    }

    void ReadLegend(const std::vector<Word>& words) {
        if (words[0].size() != 1 || words[0] == "/")
            Fail(words[0], "a line of the legend begins with one ASCII character other than '/'");
        // A character without names keeps an empty list: it may be drawn but sets no cell.
        const auto [entry, isNew] = m_Legend.try_emplace(words[0][0]);
        if (!isNew)
            Fail(words[0], "'{0}' is in the legend already", words[0]);
        for (const Word name : std::span(words).subspan(1)) {
            // For a new name the index found equals the number of layers, which is just the place
            // the layer gets when it is appended next.
            entry->second.push_back(FindBlueprint(name));
            if (entry->second.back() == m_Map->MapBlueprintLayers.size())
                m_Map->MapBlueprintLayers.push_back({++m_LastId, std::string(name)});
        }
    }

    /// The number of layers when there is none of that name.
    std::size_t FindBlueprint(Word name) const {
        const auto& layers = m_Map->MapBlueprintLayers;
        return static_cast<std::size_t>(std::ranges::find(layers, name, &BlueprintLayer::Name) - layers.begin());
    }

    void ReadBuildLayer(const std::vector<Word>& words) {
        const KindInfo* kind = std::ranges::find(Kinds, words[0], &KindInfo::Word);
        if (kind == std::end(Kinds))
            Fail(words[0], "\"{0}\" is none of floor, wall, edge, water, barrier and object", words[0]);
        if (words.size() < 2)
            Fail(words[0], "\"{0}\" needs the name of a layer", words[0]);
        // Starts from the kind's defaults, which the options then overwrite. The blueprint must
        // already be known, so its legend line has to come first.
        BuildLayer layer{++m_LastId, kind->What, FindBlueprint(words[1]), *Color::Parse(kind->Tint), kind->Height};
        if (layer.Blueprint == m_Map->MapBlueprintLayers.size())
            Fail(words[1], "the legend above has no layer \"{0}\"", words[1]);

        for (const Word option : std::span(words).subspan(2)) {
            const Word key = option.substr(0, option.find('='));
            // Without '=' the key is the whole option, and for "yaw=" the value is empty; both
            // fail the length test. "yaw=90" passes with 4 < 6.
            if (key.empty() || key.size() + 1 >= option.size())
                Fail(option, "expected OPTION=VALUE");
            if (std::ranges::count(kind->Options, key) == 0)
                Fail(option, "\"{0}\" has no option \"{1}\"", kind->Word, key);
            SetOption(layer, key, option.substr(key.size() + 1));
        }
        // Done after the loop, because `name` and `template` may come in either order.
        if (layer.Name.empty())
            layer.Name = layer.Source ? layer.Source->Name() : words[1];
        m_Map->MapBuildLayers.push_back(std::move(layer));
    }

    void SetOption(BuildLayer& layer, Word key, Word value) const {
        if (key == "color") {
            const std::optional<Color> color = Color::Parse(value);
            if (!color)
                Fail(value, "\"{0}\" is not a colour like #80C060", value);
            layer.Tint = *color;
        } else if (key == "height") {
            layer.Height = Number(value, 0.1f, 10.0f);
        } else if (key == "yaw") {
            layer.Yaw = Number(value, -360.0f, 360.0f);
        } else if (key == "name") {
            layer.Name = value;
        } else if (!m_FindTemplate(value, layer.Source)) {
            Fail(value, "there is no template \"{0}\"", value);
        }
    }

    void ReadRow(const std::vector<Word>& words) {
        const Word row = words[0];
        if (words.size() > 1)
            Fail(row.substr(row.size()), "a blank is no cell");
        if (row.size() > MaxSide || m_Rows.size() == MaxSide)
            Fail(row, "a drawing has at most {0} rows and columns", MaxSide);
        // Characters aren't checked yet, because the legend may still follow.
        m_Rows.push_back(row);
    }

    void Paint() {
        const int rows = static_cast<int>(m_Rows.size());
        // The first row sets the width that the others must match.
        const std::size_t columns = m_Rows.empty() ? 0 : m_Rows[0].size();
        m_Map->MapWidth = m_Origin.x + static_cast<int>(columns);
        m_Map->MapHeight = m_Origin.y + rows;
        for (BlueprintLayer& layer : m_Map->MapBlueprintLayers)
            layer.Map = BoolMap(m_Map->MapWidth, m_Map->MapHeight);

        // The first row is the northernmost. With an origin of (4, 4) and three rows the map is 7
        // high, so row 0 lands on y 6 and row 2 on y 4.
        for (int r = 0; r < rows; ++r) {
            const Word row = m_Rows[r];
            for (std::size_t c = 0; c < std::min(columns, row.size()); ++c)
                for (const std::size_t layer : LayersOf(row.substr(c, 1)))
                    m_Map->MapBlueprintLayers[layer].Map[m_Origin.x + static_cast<int>(c)][m_Map->MapHeight - 1 - r] =
                        true;
            // Points at the first surplus cell, or at the row's end when it is too short. Cells
            // within the width are looked up first, so an unknown character among them is reported
            // before the length.
            if (row.size() != columns)
                Fail(row.substr(std::min(columns, row.size())), "this row has {0} cells, the first has {1}", row.size(),
                     columns);
        }
    }

    const std::vector<std::size_t>& LayersOf(Word cell) const {
        const auto entry = m_Legend.find(cell[0]);
        // A byte with the high bit set is only part of a UTF-8 character, so the message shows "?"
        // in its place.
        if (entry == m_Legend.end())
            Fail(cell, "'{0}' is not in the legend", cell[0] & 0x80 ? "?" : cell);
        return entry->second;
    }

    const std::string_view m_Text;
    const FindTemplate m_FindTemplate;
    const std::shared_ptr<TileMapAsset> m_Map = std::make_shared<TileMapAsset>();
    std::map<char, std::vector<std::size_t>> m_Legend;
    std::vector<Word> m_Rows;
    glm::ivec2 m_Origin{0};
    // Counts for both kinds of layer, which keeps their ids distinct; the first is 1.
    int m_LastId = 0;
};

} // namespace

void TileMapAsset::Describe(TypeBuilder<TileMapAsset>& type) {
    type.Base<Asset>()
        .Property("MapWidth", &TileMapAsset::MapWidth)
        .Property("MapHeight", &TileMapAsset::MapHeight)
        .Property("CellSize", &TileMapAsset::CellSize);
}

std::shared_ptr<TileMapAsset> TileMapAsset::Decode(const AssetSource& source) {
    const auto find = [&](std::string_view viewName, std::shared_ptr<Template>& found) {
        // Without a `FindAsset`, or when the asset is no template, the result is null and the
        // reader reports the template as not found.
        found = source.FindAsset ? std::dynamic_pointer_cast<Template>(source.FindAsset(viewName)) : nullptr;
        return found != nullptr;
    };
    return Reader(source.Bytes, find).Read();
}

std::vector<std::string> TileMapAsset::TemplatesOf(std::string_view text) {
    std::vector<std::string> viewNames;
    // Loads nothing and leaves `found` null. Names are noted in the order of the text, repeats
    // included; one without the "prefab_" prefix makes the reader throw as for a missing template.
    const auto note = [&](std::string_view viewName, std::shared_ptr<Template>&) {
        viewNames.emplace_back(viewName);
        return viewName.starts_with("prefab_");
    };
    Reader(text, note).Read();
    return viewNames;
}

} // namespace Engine
