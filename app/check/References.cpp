/*
 * Checks content rows against rules kept as data: which column refers to which other, which keys
 * are unique, which numbers choose a kind and how long certain lists are. CheckReferences makes
 * one Walk, runs its Demand methods and then calls Follow for each line of References. These
 * methods all read rows through ForEachKey, which turns a text such as "Skill.Icon" into pairs of
 * row and key, and report through Tell, which remembers what it has logged. A new rule of a known
 * sort is therefore a new line in one of the tables.
 */
#include "app/check/References.h"

#include "app/check/ContentRows.h"
#include "battle/state/StageType.h"
#include "combat/attributes/AttributeConst.h"
#include "combat/buffs/BuffBase.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/bullets/SkillBulletBaseView.h"
#include "combat/skills/SkillTimeLineSystem.h"
#include "combat/skills/SkillTimingLine.h"
#include "engine/core/Assert.h"
#include "engine/core/Convert.h"
#include "engine/core/Log.h"
#include "framework/core/RefPool.h"
#include "framework/util/Split.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

using LumoFramework::RefPool;
using LumoFramework::Split;

namespace {

/// Columns are written "Kind.Column", with the kinds of `ContentRows`. The kind "*" is whatever has such a column;
/// "Kind.A,B" is a key of two columns; "Kind.Column[1]" is one element of a list. Of "901&250" only 901 counts. An
/// empty text, 0 and -1 name nothing.
struct Target {
    // Its keys, gathered over all rows, are the names that exist. It is spelled like `From`, so it
    // may be a double key too.
    std::string_view Column;
    /// What the code puts round the cell's text.
    std::string_view Prefix = {};
    // With the prefix "png_UI_Role_" and this set to "_1_Tex", the key 7 is looked up as
    // "png_UI_Role_7_1_Tex".
    std::string_view Suffix = {};
};

/// Which rows a reference holds for: those with one of the `Values` in `Column`.
struct Only {
    // Leaves `Column` empty, which Follow takes to mean that the reference holds for all rows.
    Only() = default;
    // Takes enumerators and plain numbers alike. Each becomes the text of its number, because
    // cells are compared as text: 1 and 2 are stored as "1" and "2".
    Only(std::string_view column, auto... values)
        : Column(column), Values{std::to_string(static_cast<int>(values))...} {}

    // A column of the row that holds the reference, not of the row referred to. It has no "Kind."
    // before it.
    std::string_view Column;
    std::set<std::string> Values;
};

// One line of the rules below. Lines with the same `From` are checked independently, so all that
// apply must hold: an element of StageLevel.RunePool must be an Actor.ID and also have an asset
// "prefab_Rune_" plus that element.
struct Reference {
    std::string_view From;
    Target To;
    Only Where = {};
};

// For cells that spell out the whole asset name, with nothing to add.
constexpr Target Asset{"Asset.Name"};
// The cell leaves out the prefix: "Fire" stands for the asset "png_Fire".
constexpr Target Sprite{"Asset.Name", "png_"};
constexpr Target Music{"Asset.Name", "ogg_"};
/// The other languages are compared with this one.
constexpr Target Text{"Language_English.ID"};
// Satisfied by an object of that name in any of the templates, since the known names are gathered
// from all "Child" rows together.
constexpr Target Bone{"Child.name"};

using Step = SkillTimeLineTriggerType;

/// Whoever makes the game follow another column adds its line here.
const Reference References[] = {
    {"Actor.ModelPath", {"Asset.Name", "prefab_"}},
    {"Actor.CommonAtk", {"Skill.ID"}},
    {"Actor.TankSkill", {"Skill.ID"}},
    {"Actor.PassiveSkill1", {"PassiveSkill.ID"}},
    {"Actor.PassiveSkill2", {"PassiveSkill.ID"}},
    {"Actor.ActorUpgradeAttrID", {"ActorAttr.ActorUpgradeAttrID"}},
    {"Actor.DeadBoom", Asset},
    {"Actor.DeadBoomSound", Asset},
    {"Actor.WheelEffect", Asset},
    {"Actor.PVPBT", Asset},
    {"ActorCall.ID", {"Actor.ID"}},
    {"ActorStar.ActorID", {"Actor.ID"}},
    {"*.Beahvior", Asset},
    {"Monster.Chapter", {"Stage.ID"}},
    {"Monster.ActorId", {"Actor.ID"}},
    {"Monster.BuffID", {"Buff.ID"}},
    {"Monster.BossDescription", Text},
    {"Monster.Chapter,BarrierMonsterPool", {"Monster.Chapter,ActorId"}},
    {"BossStage.StageId,ActorId", {"Monster.Chapter,ActorId"}},
    {"Npc.ActorId", {"Actor.ID"}},
    {"Npc.PrefabName", Asset},

    {"World.Name", Text},
    {"World.HangUpMap", {"Asset.Name", "prefab_"}},
    {"Stage.WorldId", {"World.ID"}},
    {"Stage.NextStageID", {"Stage.ID"}},
    {"Stage.BattleResource", {"Asset.Name", "asset_"}},
    {"Stage.SkillPoolStore", {"Store.ID"}},
    {"Stage.Bgm", Music},
    {"Stage.ID,MaxLevel", {"StageLevel.Chapter,Level"}},
    {"StageLevel.Chapter", {"Stage.ID"}},
    {"StageLevel.MapResource", {"Asset.Name", "asset_"}},
    {"StageLevel.NpcAppear", {"Npc.NpcId"}},
    {"StageLevel.NpcAppear2", {"Npc.NpcId"}},
    {"StageLevel.BossBgm", Music},
    {"StageLevel.RunePool", {"Actor.ID"}},
    {"StageLevel.RunePool", {"Asset.Name", "prefab_Rune_"}},
    {"Drawn.Chapter,Level", {"StageLevel.Chapter,Level"}},
    {"Enemy.Chapter,ActorId", {"Monster.Chapter,ActorId"}},
    {"Enemy.Template", Asset},
    {"Enemy.ActorId", {"Asset.Name", "png_Boss_"}, {"ActorType", AttributeConst::BossNpc}},

    {"Skill.TimeLineID", {"SkillTimeLine.SkillTimeLineID"}},
    {"Skill.CastActID", {"Transition.trigger"}},
    {"Skill.Icon", Sprite},
    {"Skill.Title", Text},
    {"Skill.Description", Text},
    {"Skill.UIEffect", Asset},
    {"SkillTimeLine.Num", {"SkillBulletCommon.ID"}, {"Type", Step::CreateBullet, Step::CreateLinkBullet}},
    {"SkillTimeLine.Num", {"SkillMove.ID"}, {"Type", Step::ForceMove}},
    {"SkillTimeLine.Num", {"SkillCall.CallID"}, {"Type", Step::Call}},
    {"SkillTimeLine.Num",
     {"Buff.ID"},
     {"Type", Step::AddBuff, Step::RemoveBuff, Step::AllTeamAddBuff, Step::TeammateAddBuff}},
    {"SkillTimeLine.Num", {"SkillBulletLinear.ID"}, {"Type", Step::BulletLinear}},
    {"SkillTimeLine.Num", {"SkillBulletHole.ID"}, {"Type", Step::BulletHole}},
    {"SkillTimeLine.Num", {"SkillBulletNways.ID"}, {"Type", Step::BulletNways}},
    {"SkillTimeLine.Num", {"SkillBulletRandom.ID"}, {"Type", Step::BulletRandom}},
    {"SkillTimeLine.Num", {"SkillBulletSin.ID"}, {"Type", Step::BulletSin}},
    {"SkillTimeLine.Num", {"SkillBulletSpiral.ID"}, {"Type", Step::BulletSpiral}},
    {"SkillTimeLine.Num", {"SkillBulletParabola.ID"}, {"Type", Step::BulletParabola}},
    {"SkillTimeLine.Num", {"SkillBulletSpiralNway.ID"}, {"Type", Step::BulletSpiralNway}},
    {"SkillCall.Monster", {"Monster.ActorId"}, {"Type", 1, 2}},
    {"SkillCall.Monster", {"ActorCall.ID"}, {"Type", 0, 3}},
    {"SkillCall.BornRes", Asset},
    {"SkillDamage.Buff", {"Buff.ID"}},
    {"Buff.Language", Text},
    {"Buff.Bone", Bone},
    {"Buff.EffectRes", Asset},
    {"Buff.AttriNum[0]", {"SkillDamage.ID"}, {"AttriID", BuffEffectKind::ChangeHp}},
    {"Buff.AttriNum[0]", {"Buff.ID"}, {"AttriID", BuffEffectKind::SaveLife}},
    {"Buff.AttriNum[1]", {"Buff.ID"}, {"AttriID", BuffEffectKind::MarkOverlayNumToNewBuff}},

    {"SkillBulletCommon.ID", {"SkillBulletType0.ID"}, {"Type", 0}},
    {"SkillBulletCommon.ID", {"SkillBulletType1.ID"}, {"Type", 1}},
    {"SkillBulletCommon.ID", {"SkillBulletType2.ID"}, {"Type", 2}},
    {"SkillBulletCommon.ID", {"SkillBulletType3.ID"}, {"Type", 3}},
    {"SkillBulletCommon.ID", {"SkillBulletType4.ID"}, {"Type", 4}},
    {"SkillBulletCommon.ID", {"SkillBulletType5.ID"}, {"Type", 5}},
    {"SkillBulletCommon.ID", {"SkillBulletType6.ID"}, {"Type", 6}},
    {"SkillBulletCommon.ID", {"SkillBulletType7.ID"}, {"Type", 7}},
    {"SkillBulletCommon.ID", {"SkillBulletType8.ID"}, {"Type", 8}},
    {"SkillBulletCommon.ID", {"SkillBulletType9.ID"}, {"Type", 9}},
    {"SkillBulletCommon.ID", {"SkillBulletType10.ID"}, {"Type", 10}},
    {"SkillBulletCommon.BulletRes", Asset},
    {"SkillBulletCommon.WallHitRes", Asset},
    {"SkillBulletCommon.BulletSound", Asset},
    {"SkillBulletCommon.NewBullet", {"SkillBulletCommon.ID"}},
    {"*.MoveID", {"SkillMove.ID"}},
    {"*.HitMoveID", {"SkillMove.ID"}},
    {"*.DmgID", {"SkillDamage.ID"}},
    {"*.Bulletdamage", {"SkillDamage.ID"}},
    {"*.BulletDamage", {"SkillDamage.ID"}},
    {"*.FirePoint", Bone},
    {"*.CreateBone", Bone},
    {"*.Bullet", Asset},
    {"*.HitWall", Asset},
    {"*.HitRes", Asset},
    {"*.CenterHitRes", Asset},
    {"*.BarrierHitRes", Asset},
    {"*.AlertResource", Asset},
    {"*.FireSound", Asset},
    {"*.HitSound", Asset},

    {"PassiveSkill.Name", Text},
    {"PassiveSkill.Des", Text},
    {"PassiveSkill.Icon", Sprite},
    {"PassiveSkill.ResultNum", {"SkillTimeLine.SkillTimeLineID"}, {"Result", 1}},
    {"PassiveSkill.ResultNum", {"Buff.ID"}, {"Result", 2}},
    {"PassiveSkill.ResultNum", {"Skill.ID"}, {"Result", 3}},
    {"PassiveSkill.ResultNum", {"PassiveSkill.ID"}, {"Result", 4}},
    {"PassiveSkill.RemoveBulletID", {"SkillBulletCommon.ID"}},
    {"PassiveSkill.UnlockChapter", {"Stage.ID"}},
    {"PassiveSkill.UnlockSkill", {"PassiveSkill.ID"}},
    {"PassiveSkill.UnlockRole", {"Actor.ID"}},
    {"PassiveSkill.UnlockRole", {"Item.ID"}},
    {"PassiveSkillPool.PassiveSkillID", {"PassiveSkill.ID"}},
    {"Store.PassiveSkillPool", {"PassiveSkillPool.PoolID"}},

    {"Item.Name", Text},
    {"Item.Des", Text},
    {"Item.Icon", Sprite},
    {"Equip.ID", {"Item.ID"}},
    {"Sound.Name", Asset},
    {"Language_English.ID", {"Language_ChineseSimplified.ID"}},
    {"Language_ChineseSimplified.ID", Text},

    // Templates, trees and scripts.
    {"*.m_LanguageId", Text},
    {"*.OpenSound", Asset},
    {"Action_PlayEffect.EffectName", Asset},
    {"Action_PlayEffectWaitTime.EffectName", Asset},
    {"TrapEntity.TrapId", {"Actor.ID"}},
    {"Action_SetSkillId.m_SkillId", {"Skill.ID"}},
    {"Action_AddBuff.m_BuffID", {"Buff.ID"}},
    {"Script.Text", Text},
    {"Script.Asset", Asset},
    {"Script.Sprite", Sprite},
    {"Script.Stage", {"Stage.ID"}},
    {"Script.Tank", {"Actor.ID"}},
    {"Script.Tank", {"Asset.Name", "png_UI_Role_", "_1_Tex"}},
};

/// Keys that look-ups go by, besides each table's first column.
constexpr std::string_view FurtherKeys[] = {
    "ActorAttr.ActorUpgradeAttrID,Level",
    "ActorStar.ActorID,Star",
    "Monster.Chapter,ActorId",
    "StageLevel.Chapter,Level",
};

// Texts that a row must not leave blank. DemandText goes through these.
constexpr std::string_view NeverEmpty[] = {
    "Language_English.English",
    "Language_ChineseSimplified.ChineseSimplified",
};

/// The pools hand it out only to be asked.
template <class T>
bool GiveBack(const std::shared_ptr<T>& pooled) {
    // Called before the test, so a null pointer is passed on as well. The caller's pointer is left
    // alone, which keeps the comparison after it valid.
    RefPool::Release(pooled);
    return pooled != nullptr;
}

/// Whether that number has a name for scripts.
template <class Enumeration>
bool IsNamed(int number) {
    // An enumeration's fields are its names, which belong to no object, hence the null given to
    // Get. Numbers are compared, so a cell matches whatever its name is.
    return std::ranges::any_of(Engine::TypeOf<Enumeration>().Fields(), [number](const Engine::FieldInfo& name) {
        return Engine::ValueAs<int>(name.Get(nullptr)) == number;
    });
}

/// Columns whose number chooses a class or rules. The game plays on without, so that only this tells a mistyped number.
constexpr std::pair<std::string_view, bool (*)(int)> Kinds[] = {
    {"Buff.AttriID", [](int kind) { return GiveBack(AcquireBuff(static_cast<BuffEffectKind>(kind))); }},
    {"SkillTimeLine.Type",
     [](int kind) { return GiveBack(SkillTimeLineSystem::AcquireStep(static_cast<Step>(kind))); }},
    {"SkillBulletCommon.Type", [](int kind) { return SkillBulletBaseView::BulletTypeCS(kind) != nullptr; }},
    {"Stage.Type", IsNamed<StageType>},
    {"StageLevel.LevelType", IsNamed<StageLevelType>},
};

/// Columns with that many numbers, or none: the game passes over any other count.
constexpr std::pair<std::string_view, std::size_t> Counts[] = {
    {"Buff.ColorChange", 3},
    {"Buff.Offset", 3},
    {"SkillDamage.DmgAddPer", 3},
    {"SkillBulletType2.CatapultNum", 2},
    {"SkillBulletType5.CatapultNum", 3},
    {"SkillBulletType6.CatapultNum", 2},
    {"*.TrackingNum", 4},
    {"*.FirePointDeviation", 3},
};

/// Pools, each with the column of its weights.
constexpr std::pair<std::string_view, std::string_view> Pools[] = {
    {"StageLevel.RunePool", "RunePer"},
    {"Monster.BarrierMonsterPool", "BarrierMonsterPer"},
};

using Row = ContentRows::Row;

// "Monster.Chapter,ActorId" gives "Monster". The result is a view into `column` and lives no
// longer than that text.
std::string_view KindOf(std::string_view column) {
    return column.substr(0, column.find('.'));
}

// "Monster.Chapter,ActorId" gives "Chapter,ActorId". Without a point, npos + 1 wraps round to 0
// and the whole text comes back.
std::string_view NamesOf(std::string_view column) {
    return column.substr(column.find('.') + 1);
}

/// `name` is "Column" or "Column[1]".
std::span<const std::string> CellOf(const Row& row, std::string_view name) {
    // Without a bracket this is npos, and the substr below then takes the whole name.
    const std::size_t bracket = name.find('[');
    const auto cell = row.Cells.find(name.substr(0, bracket));
    // A missing column looks the same as an empty list. ForEachKey relies on this to pass over
    // rows that lack the column, above all for the kind "*".
    if (cell == row.Cells.end())
        return {};
    // A view of the row's own texts, so nothing is copied and the result is valid only while the
    // row is.
    const std::span<const std::string> elements = cell->second;
    if (bracket == name.npos)
        return elements;
    // Reads a single digit, so indexes run from 0 to 9: in "AttriNum[1]" the character after the
    // bracket is '1', and '1' - '0' is 1.
    const auto index = static_cast<std::size_t>(name[bracket + 1] - '0');
    // An index past the end gives an empty span, not an error, so a Buff with one AttriNum is not
    // asked about its AttriNum[1].
    return index < elements.size() ? elements.subspan(index, 1) : elements.first(0);
}

/// One for each element of a list; the halves of a double key are joined by a comma.
std::vector<std::string> KeysOf(const Row& row, std::string_view names) {
    // Starts with one empty key for the first column to extend; with no key at all the loops below
    // would produce nothing. For Chapter "3" and ActorId "901&250" and "902", the keys grow from
    // "" to "3" and then to "3,901" and "3,902".
    std::vector<std::string> keys = {""};
    for (const std::string_view name : Split(names, ',')) {
        std::vector<std::string> longer;
        // Pairs each key so far with each element. If a column has no element, `longer` stays
        // empty, and the row ends up with no key at all, even if its other column is filled.
        for (const std::string& key : keys)
            for (const std::string& element : CellOf(row, name))
                longer.push_back((key.empty() ? key : key + ',') + element.substr(0, element.find('&')));
        keys = std::move(longer);
    }
    return keys;
}

// Only the last part of a double key decides: "3,0" names nothing, while "0,5" does name
// something. Split has to give at least one part even for an empty key, because back() needs one.
bool NamesNothing(std::string_view key) {
    const std::string_view last = Split(key, ',').back();
    return last.empty() || last == "0" || last == "-1";
}

// Runs the checks over one set of rows. What has been told is kept for the life of the object, so
// the checks should share one Walk if a line is not to be logged again.
class Walk {
public:
    explicit Walk(const ContentRows& rows) : m_Rows(rows) {}

    // Works in two passes, gathering all keys of the target before looking any up. A row may refer
    // to a later one, even of its own kind, as Stage.NextStageID does.
    void Follow(const Reference& reference) {
        const auto& [from, to, where] = reference;
        // Built anew for each reference. If the target's kind has no rows it stays empty, and each
        // key that names something is reported.
        std::set<std::string> known;
        ForEachKey(to.Column, [&](const Row&, const std::string& key) { known.insert(key); });
        ForEachKey(from, [&](const Row& row, const std::string& key) {
            // The key is tested before prefix and suffix are added, since "png_0" would no longer
            // look like nothing. Of the condition's column only the first element counts. A
            // SkillCall with Type 0 is passed over by the line for Monster.ActorId and checked by
            // the one for ActorCall.ID.
            if (NamesNothing(key) || (!where.Column.empty() && !where.Values.contains(CellOf(row, where.Column)[0])))
                return;
            // The message shows the name as it was looked up. For an Icon "Fire" it reads "Icon:
            // there is no Asset with the Name png_Fire".
            if (const std::string wanted = fmt::format("{0}{1}{2}", to.Prefix, key, to.Suffix); !known.contains(wanted))
                Tell(row, fmt::format("{0}: there is no {1} with the {2} {3}", NamesOf(from), KindOf(to.Column),
                                      NamesOf(to.Column), wanted));
        });
    }

    /// With `having`, only among the rows that have such a column.
    void DemandUnique(std::string_view column, std::string_view having = {}) {
        // One set for all kinds that the column covers, so "*.ID" finds an id that is used in two
        // different tables.
        std::set<std::string> seen;
        // The test of `having` comes before the insert, so rows without that column are neither
        // reported nor take up a key. The first row with a key passes, and later ones are told.
        ForEachKey(column, [&](const Row& row, const std::string& key) {
            if ((having.empty() || row.Cells.contains(having)) && !seen.insert(key).second)
                Tell(row, fmt::format("another row has the {0} {1} too", NamesOf(column), key));
        });
    }

    // Unlike Follow, this tests 0 and -1 too. The texts must be numbers, because std::stoi throws
    // on others. A row without an element in the column is not visited and passes.
    void DemandKind(std::string_view column, bool (*isKind)(int)) {
        ForEachKey(column, [&](const Row& row, const std::string& kind) {
            if (!isKind(std::stoi(kind)))
                Tell(row, fmt::format("{0}: there is no kind {1}", NamesOf(column), kind));
        });
    }

    // Compares the length of AttriNum with the count that the buff class itself states, so a new
    // buff kind needs no line here.
    void DemandBuffValues() {
        ForEachKey("Buff.AttriID", [&](const Row& row, const std::string& kind) {
            const auto buff = AcquireBuff(static_cast<BuffEffectKind>(std::stoi(kind)));
            const std::size_t given = CellOf(row, "AttriNum").size();
            // GiveBack comes first because it both returns the buff to its pool and tells whether
            // there is one; only then may ValueCount be called. A count of 0 sets no demand. An
            // unknown kind is left to DemandKind, which reports it.
            if (GiveBack(buff) && buff->ValueCount() > 0 && buff->ValueCount() != given)
                Tell(row,
                     fmt::format("AttriNum: the kind {0} takes {1} numbers, not {2}", kind, buff->ValueCount(), given));
        });
    }

    // ForEachKey visits once for each element. An empty list is thus not visited and passes, while
    // a list of 2 where 3 are needed is found wrong twice, with the same line, which Tell logs
    // once.
    void DemandCount(std::string_view column, std::size_t count) {
        ForEachKey(column, [&](const Row& row, const std::string&) {
            if (const std::size_t given = CellOf(row, NamesOf(column)).size(); given != count)
                Tell(row, fmt::format("{0} takes {1} numbers, not {2}", NamesOf(column), count, given));
        });
    }

    // The two lists are matched by position, so their lengths must agree: a RunePool of 3 with a
    // RunePer of 2 is reported. A row with an empty pool is not visited, whatever its weights.
    void DemandWeights(std::string_view pool, std::string_view weights) {
        ForEachKey(pool, [&](const Row& row, const std::string&) {
            if (CellOf(row, NamesOf(pool)).size() != CellOf(row, weights).size())
                Tell(row, fmt::format("{0} needs a number for each element of {1}", weights, NamesOf(pool)));
        });
    }

    // Looks at the first element, which exists because a row without one yields no key to visit. A
    // blank text is found only if it is stored as one empty element.
    void DemandText(std::string_view column) {
        ForEachKey(column, [&](const Row& row, const std::string&) {
            if (CellOf(row, NamesOf(column))[0].empty())
                Tell(row, fmt::format("{0} is empty", NamesOf(column)));
        });
    }

private:
    // Calls `visit` at once for each key of each row that the column covers. The key is a
    // temporary text, so a visitor that keeps it must copy it, as the sets above do.
    void ForEachKey(std::string_view column, const std::function<void(const Row&, const std::string&)>& visit) const {
        TARN_ASSERT(IsSpelledRight(column));
        for (const auto& [kind, rows] : m_Rows.ByKind())
            if (KindOf(column) == "*" || KindOf(column) == kind)
                for (const Row& row : rows)
                    for (const std::string& key : KeysOf(row, NamesOf(column)))
                        visit(row, key);
    }

    /// A line with a column that its table lacks would pass without looking at anything.
    static bool IsSpelledRight(std::string_view column) {
        // Kinds without a table, such as "*", "Asset" or "Script", have no columns to compare with
        // and are accepted as they are. For "Buff.AttriNum[0]" the index is cut off, and
        // "AttriNum" must occur exactly once in the table.
        const std::span<const tabtoy::Column> columns = main::Table::ColumnsOf(KindOf(column));
        return columns.empty() || std::ranges::all_of(Split(NamesOf(column), ','), [&](std::string_view name) {
                   return std::ranges::count(columns, name.substr(0, name.find('[')), &tabtoy::Column::Name) == 1;
               });
    }

    /// Once, though a level may place the same unknown enemy twenty times.
    void Tell(const Row& row, std::string_view fault) {
        // The place is part of the line, so the same fault in two places is logged for both.
        // `line` points at the text inside the set, which stays put when more are inserted.
        if (const auto [line, isNew] = m_Told.insert(fmt::format("{0}: {1}", row.Place, fault)); isNew)
            Engine::Log::Error(*line);
    }

    // Not owned; the rows must outlive the Walk.
    const ContentRows& m_Rows;
    // The lines logged so far, by all checks together.
    std::set<std::string> m_Told;
};

} // namespace

// The checks share nothing but the memory of told lines, so their order only settles the order of
// the messages.
void CheckReferences(const ContentRows& rows) {
    Walk walk(rows);
    // Takes the first column of each table as its key. Kinds without a table have no columns and
    // are left out, so "Drawn" or "Script" rows may repeat.
    for (const auto& [kind, ofKind] : rows.ByKind())
        if (const auto columns = main::Table::ColumnsOf(kind); !columns.empty())
            walk.DemandUnique(fmt::format("{0}.{1}", kind, columns[0].Name));
    for (const std::string_view key : FurtherKeys)
        walk.DemandUnique(key);
    walk.DemandUnique("*.ID", /*having=*/"FirePoint"); // the eight tables of shot patterns share their ids
    for (const std::string_view column : NeverEmpty)
        walk.DemandText(column);
    for (const auto& [column, isKind] : Kinds)
        walk.DemandKind(column, isKind);
    // Needs no table of its own, since the buffs know their counts.
    walk.DemandBuffValues();
    for (const auto& [column, count] : Counts)
        walk.DemandCount(column, count);
    for (const auto& [pool, weights] : Pools)
        walk.DemandWeights(pool, weights);
    // Each call walks the rows of its target again, so lines can be added or moved without regard
    // to each other.
    for (const Reference& reference : References)
        walk.Follow(reference);
}
