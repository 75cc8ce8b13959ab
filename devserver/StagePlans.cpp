/*
 * Reads two tab-separated tables and answers questions about stages from their rows: the gates
 * with their monsters and NPCs, the stage that follows, the price of a revive. The constructor
 * loads both tables once and nothing changes them later. Cells stay text until a query converts
 * them, so a cell that isn't a number throws at the query and not at loading. An unknown stage
 * isn't an error: each query has a plain answer for it.
 */
#include "devserver/StagePlans.h"

#include <algorithm>
#include <fstream>
#include <sstream>

using namespace Protocol;

namespace {

using Row = std::map<std::string, std::string>;

// The server doesn't read the chapters, so a gate lists more placements than any level of the sample has.
constexpr int FirstSerialId = 100001;
constexpr int PlacementsOfAGate = 100;

// An empty text gives no pieces, and a separator at the very end adds none: "a||b" gives "a", ""
// and "b", but "a|" just "a".
std::vector<std::string> Split(const std::string& text, char separator) {
    std::vector<std::string> pieces;
    std::istringstream stream(text);
    for (std::string piece; std::getline(stream, piece, separator);)
        pieces.push_back(piece);
    return pieces;
}

std::vector<Row> ReadTable(const std::filesystem::path& file) {
    std::ifstream in(file);
    std::string line;
    if (!std::getline(in, line))
        throw std::runtime_error("can't read " + file.string());
    const std::vector<std::string> columns = Split(line, '\t');
    std::vector<Row> rows;
    while (std::getline(in, line)) {
        // Tested only after the header, which is the first line whatever it holds.
        if (line.empty() || line.starts_with('#'))
            continue;
        const std::vector<std::string> cells = Split(line, '\t');
        Row& row = rows.emplace_back();
        // A row shorter than the header simply lacks its last columns, and cells beyond the header
        // are dropped.
        for (std::size_t index = 0; index < std::min(cells.size(), columns.size()); ++index)
            row[columns[index]] = cells[index];
    }
    return rows;
}

// A missing column and an empty cell both give an empty list; "3|5" gives 3 and 5. A piece that
// doesn't start with a number makes `std::stoi` throw.
std::vector<int> Numbers(const Row& row, const std::string& column) {
    std::vector<int> numbers;
    if (const auto cell = row.find(column); cell != row.end())
        for (const std::string& piece : Split(cell->second, '|'))
            numbers.push_back(std::stoi(piece));
    return numbers;
}

int Number(const Row& row, const std::string& column) {
    const std::vector<int> numbers = Numbers(row, column);
    return numbers.empty() ? 0 : numbers.front();
}

// Adds to the gate's lists, so several rows for one gate pile up their monsters and NPCs, while
// the type is that of the last row.
void FillGate(StageGateRecord& gate, const Row& level) {
    gate.set_gatetype(Number(level, "LevelType"));
    const int experience = Number(level, "Experience"), gold = Number(level, "GoldPackage");
    const int item = Number(level, "DropPackage");
    for (int id = FirstSerialId; id < FirstSerialId + PlacementsOfAGate; ++id) {
        StageGateMonster& monster = *gate.add_monsterlist();
        monster.set_id(id);
        monster.set_exp(experience);
        monster.set_gold(gold);
        // With item 1 and a gold of 30 the reward is 30 pieces, with another item it is one piece.
        // Without an item the list of rewards stays empty.
        if (item > 0) {
            RewardInfo& drop = *monster.add_rewardlist();
            drop.set_rewardid(item);
            drop.set_rewardnum(item == 1 ? gold : 1); // item 1 is coins
        }
    }
    for (const int npcId : Numbers(level, "NpcAppear")) {
        StageGateNpc& npc = *gate.add_npclist();
        npc.set_npcid(npcId);
        npc.add_storelist()->set_storetype(1);
    }
}

} // namespace

StagePlans::StagePlans(const std::filesystem::path& tablesFolder) {
    if (tablesFolder.empty())
        return;
    m_Stages = ReadTable(tablesFolder / "Stage.tsv");
    m_Levels = ReadTable(tablesFolder / "StageLevel.tsv");
}

// The pointer leads into `m_Stages` and is good for as long as that list is.
const StagePlans::Row* StagePlans::Find(int stageId) const {
    const auto found = std::ranges::find(m_Stages, stageId, [](const Row& row) { return Number(row, "ID"); });
    return found == m_Stages.end() ? nullptr : &*found;
}

StageRecord StagePlans::PlanOf(int stageId) const {
    StageRecord plan;
    plan.set_stageid(stageId);
    plan.set_skillpoollevel(1);
    plan.set_skillrolladnum(1);
    plan.set_skillrollfreenum(1);
    plan.set_revivesale(ReviveSale);
    const Row* stage = Find(stageId);
    if (!stage)
        return plan;
    plan.set_revivenum(Number(*stage, "ReviveNum"));
    // "MaxLevel" is included: 10 makes 11 gates, 0 to 10. A number without a row in the levels
    // still gets its gate, with nothing but the id.
    for (int number = 0; number <= Number(*stage, "MaxLevel"); ++number) {
        StageGateRecord& gate = *plan.add_gatelist();
        gate.set_gateid(number);
        for (const Row& level : m_Levels)
            if (Number(level, "Chapter") == stageId && Number(level, "Level") == number)
                FillGate(gate, level);
    }
    return plan;
}

int StagePlans::NextOf(int stageId) const {
    const Row* stage = Find(stageId);
    // A negative number in the table also means that no stage follows.
    return stage ? std::max(Number(*stage, "NextStageID"), 0) : 0;
}

int StagePlans::RevivePrice(int stageId, int kind, int index) const {
    const Row* stage = Find(stageId);
    const auto prices = stage ? Numbers(*stage, kind == 1 ? "LowReviveItem" : "HighReviveItem") : std::vector<int>();
    if (prices.empty())
        return 0;
    // An index past the list takes the last price. Adding 99 before the division rounds up: a
    // price of 33 at 20 percent off is 2640 / 100, so 27 and not 26.
    return (prices[std::min(static_cast<std::size_t>(index), prices.size() - 1)] * (100 - ReviveSale) + 99) / 100;
}
