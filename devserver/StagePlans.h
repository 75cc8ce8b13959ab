#pragma once

#include "protocol/Messages.h"
#include "protocol/Stage.pb.h"

#include <filesystem>
#include <map>

/// What the stand-in server knows of the stages: it reads the sources of the game's tables `Stage` and `StageLevel`.
class StagePlans {
public:
    /// The discount on every revive, in percent.
    static constexpr int ReviveSale = 20;

    /// With an empty path it knows no stage. Throws when a table can't be read.
    explicit StagePlans(const std::filesystem::path& tablesFolder = {});

    /// One gate for each level; an unknown stage has none.
    Protocol::StageRecord PlanOf(int stageId) const;
    /// The stage that a win of this one opens; 0 for none.
    int NextOf(int stageId) const;
    /// In gems, for revive number `index` of a run, counted from 0. `kind` is 1 for the cheaper one.
    int RevivePrice(int stageId, int kind, int index) const;

private:
    /// The cells by the names of their columns.
    using Row = std::map<std::string, std::string>;

    const Row* Find(int stageId) const;

    std::vector<Row> m_Stages, m_Levels;
};
