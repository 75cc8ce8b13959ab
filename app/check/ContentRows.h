#pragma once

#include "tables/records/Table.h"

#include <map>

namespace Engine {
class Value;
}
class QMChapterData;

/// All of the content that can name something or be named, in one shape, so that one list of references serves it all.
class ContentRows {
public:
    struct Row {
        /// The source file and the place in it, for errors.
        std::string Place;
        /// By column; a list has one text for each element.
        std::map<std::string, std::vector<std::string>, std::less<>> Cells;
    };

    /// Rows of the kind `tableName`.
    void AddTable(const main::Table& tables, std::string_view tableName, const std::string& file);
    /// A row for each component of a template, of the kind of its class, and likewise for each task of a tree. Also a
    /// "Child" for each object in it, and a "Transition" for each that an animator's trigger starts.
    void AddJson(const Engine::Value& json, const std::string& file);
    /// A "Drawn" (Chapter, Level) for each level that the stage plays of its chapter asset, and an "Enemy" (Chapter,
    /// ActorId, ActorType, Template) for each that it places.
    void AddLevels(const QMChapterData& chapter, const main::Stage& stage, const main::Table& tables,
                   const std::string& file);
    /// A "Script" (Text, Asset, Sprite, Stage or Tank) for each id and name that the source spells out.
    void AddScript(std::string_view source, const std::string& file);
    /// An "Asset" (Name).
    void AddAsset(const std::string& viewName, const std::string& file);

    const std::map<std::string, std::vector<Row>, std::less<>>& ByKind() const { return m_ByKind; }

private:
    void AddMembers(const std::string& kind, const Engine::Value& members, const std::string& file);

    std::map<std::string, std::vector<Row>, std::less<>> m_ByKind;
};
