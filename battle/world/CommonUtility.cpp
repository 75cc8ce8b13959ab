/*
 * Holds the shared helpers for resuming a run, for angles and directions, for reading numbers out
 * of texts, and for choosing points on the map. The text readers build on `SplitInto`, which
 * accepts only the exact number of pieces, so a malformed text gives a default instead of a
 * partial value. The point pickers ask the map for free cells and fall back to plain geometry or
 * to the given position. `Describe` registers the functions by name for scripts.
 */
#include "battle/world/CommonUtility.h"

#include "battle/entities/Entity.h"
#include "battle/state/BattleManager.h"
#include "battle/world/GameNode.h"
#include "battle/world/Quiltmap.h"
#include "combat/damage/DamageResult.h"
#include "engine/core/Describe.h"
#include "engine/core/Numbers.h"
#include "engine/paths/PathScanner.h"
#include "engine/render/Camera.h"
#include "engine/window/Screen.h"
#include "framework/commands/CommandChannel.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "protocol/Stage.pb.h"
#include "shell/game/ShellSignals.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// The pieces between the separators, when there are exactly that many.
template <std::size_t Count>
std::optional<std::array<std::string_view, Count>> SplitInto(std::string_view text, char separator) {
    // Counting first refuses texts that are too long as well as too short: for two pieces "1,2"
    // passes, while "1" and "1,2,3" don't.
    if (static_cast<std::size_t>(std::ranges::count(text, separator)) != Count - 1)
        return std::nullopt;
    std::array<std::string_view, Count> pieces;
    for (std::string_view& piece : pieces) {
        piece = text.substr(0, text.find(separator));
        // Drops the piece and its separator: "1.5,2" loses four characters and leaves "2". The
        // last piece has no separator after it, so the minimum keeps the cut within the text.
        text.remove_prefix(std::min(piece.size() + 1, text.size()));
    }
    return pieces;
}

template <class Vector>
Vector ParseVector(std::string_view text, char separator) {
    const auto pieces = SplitInto<Vector::length()>(text, separator);
    if (!pieces)
        return {};
    Vector vector;
    for (int i = 0; i < Vector::length(); ++i) {
        // One unreadable number discards the whole vector, including the components already read.
        const std::optional<float> number = ParsePaddedNumber<float>((*pieces)[i]);
        if (!number)
            return {};
        vector[i] = *number;
    }
    return vector;
}

Vec3 RandomPointInRing(Vec3 position, int min, int max) {
    // The drawn offset is at most `max - min` long, and the next steps push it outwards by `min`.
    // With 2 and 5, an offset 1.5 long ends 3.5 units from the position, at the same height.
    const Vec2 drawn = Random::InsideUnitCircle() * static_cast<float>(max - min);
    const Vec3 offset(drawn.x, 0, drawn.y);
    return position + Normalized(offset) * (glm::length(offset) + static_cast<float>(min));
}

/// The centre of one of the cells, or the walkable point next to it; none without cells.
std::optional<Vec3> RandomPointOf(const std::vector<Vec2Int>& cells, const Quiltmap& map, bool isWalkable) {
    if (cells.empty())
        return std::nullopt;
    // Counts on the integer `Range` leaving out its upper bound; otherwise the index could run
    // past the last cell.
    const Vec3 centre = map.GetWorldPosition(cells[Random::Range(0, static_cast<int>(cells.size()))]);
    return isWalkable ? CommonUtility::GetNearestPostion(centre) : centre;
}

} // namespace

bool CommonUtility::HasArchive() {
    BattleManager& battle = Battle();
    const Protocol::StageRecord* record = battle.CurStageReocrd();
    // These cases leave the current level as it is, whereas the refusal at the end also sets it
    // back to 0.
    if (!record || battle.CurrentChapter() == StageIds::TestDrive || UPlayerPrefs::GetBool(PrefsConst::Hero_Dead)) {
        Post<BattleClearInGameDataSignal>();
        return false;
    }

    const StageData* stage = battle.GetCurrentConfigData();
    const int level = battle.CurrentLevel();
    // An empty run file reads as a record too, and without a gate the level couldn't be built.
    const bool hasGate = level >= 0 && level < record->gatelist_size();
    // The level counts from 0, so a record with 10 gates can resume levels 0 to 9. `stage` is
    // tested before its fields are read, because the configuration may be absent.
    if (!battle.BattleFinish() && stage && static_cast<StageType>(stage->Type) == StageType::Normal &&
        level <= stage->MaxLevel && hasGate && !battle.HasRevNormalBattleReport())
        return true;

    Post<BattleClearInGameDataSignal>();
    battle.SetCurrentLevel(0);
    return false;
}

float CommonUtility::GetDistance(const Entity& fromEntity, const Entity& toEntity) {
    return glm::distance(fromEntity.GetTransform().Position(), toEntity.GetTransform().Position());
}

float CommonUtility::GetAngle(float x, float y) {
    // The negative factor turns radians into clockwise degrees, and 90 moves zero from +x to +y.
    // Adding 360 keeps the operand of `fmod` positive, as its result takes that sign: (0, 1) gives
    // -90 + 90 + 360 = 360, hence 0, and (-1, 0) gives -180 + 450 = 270.
    return GetFloat2(std::fmod(std::atan2(y, x) * -57.29578f + 90 + 360, 360.0f));
}

float CommonUtility::GetFloat2(float f) {
    return std::trunc(f * 100) / 100;
}

float CommonUtility::GetFloat1(float f) {
    return std::trunc(f * 10) / 10;
}

Vec3 CommonUtility::ConvertTo4Direction(Vec3 direction) {
    if (direction.x != 0 && direction.z != 0) {
        const float across = std::abs(direction.x), along = std::abs(direction.z);
        // Equal sides are settled by sign, so that each diagonal goes to a direction of its own:
        // (1, 1) to +x, (1, -1) to -z, (-1, -1) to -x and (-1, 1) to +z. The y part isn't dropped
        // and still counts in the normalising.
        const bool tieGoesToX = (direction.x > 0) == (direction.z > 0);
        const bool keepsX = tieGoesToX ? across >= along : across > along;
        (keepsX ? direction.z : direction.x) = 0;
    }
    return Normalized(direction);
}

Vec3 CommonUtility::Parabola(Vec3 start, Vec3 end, float height, float t) {
    // The added height is 0 at both ends. With a height of 3 it is 4 * (0.75 - 0.1875) = 2.25 at t
    // = 0.25, and 3 at the middle.
    return Lerp(start, end, t) + Vec3(0, 4 * (height * t - height * t * t), 0);
}

Vec2 CommonUtility::GetVec2ByString(std::string_view text) {
    return ParseVector<Vec2>(text, ',');
}

Vec3 CommonUtility::GetVec3ByString(std::string_view text) {
    return ParseVector<Vec3>(text, '&');
}

OrderedMap<int, std::int64_t> CommonUtility::GetDictionaryByString(const std::vector<std::string>& items) {
    OrderedMap<int, std::int64_t> values;
    for (const std::string& item : items) {
        const auto pieces = SplitInto<2>(item, '&');
        if (!pieces)
            continue;
        const auto id = ParsePaddedNumber<int>(pieces->front());
        const auto value = ParsePaddedNumber<std::int64_t>(pieces->back());
        // Both halves must be readable before anything is stored, so a bad item neither adds an id
        // nor replaces an earlier value.
        if (id && value)
            values[*id] = *value;
    }
    return values;
}

bool CommonUtility::InCameraRange(Vec3 p) {
    const Camera* camera = GameNode::MainCamera();
    if (!camera)
        return false;
    const Vec3 seen = camera->WorldToViewportPoint(p);
    return seen.x >= 0 && seen.x <= 1 && seen.y >= 0 && seen.y <= 1;
}

bool CommonUtility::IsIphoneX() {
    // Only the ratio of height to width is compared, so another portrait screen within 0.01 of it
    // passes as well.
    return std::abs(Screen::Size().y / Screen::Size().x - 2.1653333f) < 0.01f;
}

Vec3 CommonUtility::GetNearestPostion(Vec3 position) {
    // Limits the search to nodes with this tag; being static, the array is built once and not for
    // each query.
    static const std::string land[] = {"Land"};
    const PathScanner* scanner = PathScanner::Active();
    const std::optional<NearestNode> nearest = scanner ? scanner->Nearest(position, land) : std::nullopt;
    return nearest ? nearest->Point : position;
}

Vec3 CommonUtility::GetRandomRoundEmptyCell(Vec3 position, int min, int max, bool canMove, bool containPos) {
    const Quiltmap* map = GameNode::QmCreator();
    if (!map)
        return RandomPointInRing(position, min, max);
    // `value_or` covers a map without a free cell in reach; the random ring is used only when
    // there is no map at all.
    return RandomPointOf(map->GetRoundEmptyCells(position, min, max, containPos), *map, canMove).value_or(position);
}

Vec3 CommonUtility::GetRandomRoundEmptyCell(Vec3 position, int min, int max, bool canMove, float radius,
                                            bool containPos) {
    const Quiltmap* map = GameNode::QmCreator();
    if (!map)
        return RandomPointInRing(position, min, max);
    return RandomPointOf(map->GetRoundEmptyCells(position, min, max, radius, containPos), *map, canMove)
        .value_or(position);
}

void CommonUtility::Describe(TypeBuilder<CommonUtility>& type) {
    using Self = CommonUtility;
    // Overloaded names are cast to one exact signature, because a bare address would be ambiguous.
    // `Shuffle` is a template, so a lambda fixes its list type.
    type.Static("HasArchive", &Self::HasArchive)
        .Static("PerformDamage", &Self::PerformDamage)
        .Static("CalculationsDamageResult", &Self::CalculationsDamageResult)
        .Static("GetDistance", &Self::GetDistance)
        .Static("GetFloat2", &Self::GetFloat2)
        .Static("GetFloat1", &Self::GetFloat1)
        .Static("ConvertTo4Direction", &Self::ConvertTo4Direction)
        .Static("Parabola", &Self::Parabola)
        .Static("Clamp", &Self::Clamp)
        .Static("GetVec2ByString", &Self::GetVec2ByString)
        .Static("GetVec3ByString", &Self::GetVec3ByString)
        .Static("GetDictionaryByString", &Self::GetDictionaryByString)
        .Static("InCameraRange", &Self::InCameraRange)
        .Static("IsIphoneX", &Self::IsIphoneX)
        .Static("GetNearestPostion", &Self::GetNearestPostion)
        .Static("RandomJudge", &Self::RandomJudge)
        .Static("GetAngle", static_cast<float (*)(float, float)>(&Self::GetAngle))
        // Before the flat one, which would take a vector of three too.
        .Static("GetAngle", static_cast<float (*)(Vec3)>(&Self::GetAngle))
        .Static("GetAngle", static_cast<float (*)(Vec2)>(&Self::GetAngle))
        .Static("GetRandomRoundEmptyCell",
                static_cast<Vec3 (*)(Vec3, int, int, bool, bool)>(&Self::GetRandomRoundEmptyCell))
        .Static("GetRandomRoundEmptyCell",
                static_cast<Vec3 (*)(Vec3, int, int, bool, float, bool)>(&Self::GetRandomRoundEmptyCell))
        .Static("Shuffle", [](ValueList list) { return Self::Shuffle(list); });
}
