/*
 * Keeps one list of look-up classes and builds from it, at compile time, their forward
 * declarations and their ids. `Register` stores a handle to the look-up it makes in a variable
 * chosen by that id, and `Find` reads the same variable, so access needs no search in the data
 * manager. `Row` builds on `Get` and `Get` on `Find`, each adding its own answer to a missing
 * result: null, an exception, a logged line. `Register` must have run for a class before `Get` or
 * `Row` is used with it.
 */
#pragma once

#include "engine/core/Object.h"
#include "tables/ModelConst.h"

#include <string_view>

/// Every look-up class with its id in the data manager.
#define TABLE_LOOKUPS(X)                                                                                               \
    X(ActorAttrBusinessDataList, ACTORATTR_DATA)                                                                       \
    X(ActorBattleLvBusinessDataList, ACTORBATTLELV_DATA)                                                               \
    X(ActorBusinessDataList, ACTOR_DATA)                                                                               \
    X(ActorCallBusinessDataList, ACTORCALL_DATA)                                                                       \
    X(ActorLevelUpBusinessDataList, ACTORLEVELUP_DATA)                                                                 \
    X(ActorStarBusinessDataList, ACTORSTAR_DATA)                                                                       \
    X(AttributeBusinessDataList, ATTRIBUTE_DATA)                                                                       \
    X(BossHPNumberBusinessDataList, BOSSHPNUM_DATA)                                                                    \
    X(BuffBusinessDataList, BUFF_DATA)                                                                                 \
    X(EquipBusinessDataList, EQUIP_DATA)                                                                               \
    X(EventDataList, EVENT_DATA)                                                                                       \
    X(GlobalBusinessDataList, GLOBAL_DATA)                                                                             \
    X(IapBusinessDataList, IAP_DATA)                                                                                   \
    X(ItemBusinessDataList, ITEM_DATA)                                                                                 \
    X(LogServerBusinessDataList, LOGSERVER_DATA)                                                                       \
    X(MonsterBusinessDataList, MONSTER_DATA)                                                                           \
    X(NPCBusinessData, NPC_DATA)                                                                                       \
    X(PassiveSkillBusinessDataList, PASSIVESKILL_DATA)                                                                 \
    X(PassiveSkillPoolBusinessDataList, PASSIVESKILLPOOL_DATA)                                                         \
    X(SkillBulletCommonBusinessDataList, SKILLBULLETCOMMON_DATA)                                                       \
    X(SkillBulletHoleBusinessDataList, SKILLBULLETHOLE_DATA)                                                           \
    X(SkillBulletLinearBusinessDataList, SKILLBULLETlINEAR_DATA)                                                       \
    X(SkillBulletNwaysBusinessDataList, SKILLBULLETNWAYS_DATA)                                                         \
    X(SkillBulletParabolaBusinessDataList, SKILLBULLETPARABOLA_DATA)                                                   \
    X(SkillBulletRandomBusinessDataList, SKILLBULLETRANDOM_DATA)                                                       \
    X(SkillBulletSinBusinessDataList, SKILLBULLETSIN_DATA)                                                             \
    X(SkillBulletSpiralBusinessDataList, SKILLBULLETSPIRAL_DATA)                                                       \
    X(SkillBulletSpiralNwayBusinessDataList, SKILLBULLETSPIRALNWAY_DATA)                                               \
    X(SkillBulletType0BusinessDataList, SKILLBULLETTYPE0_DATA)                                                         \
    X(SkillBulletType10BusinessDataList, SKILLBULLETTYPE10_DATA)                                                       \
    X(SkillBulletType1BusinessDataList, SKILLBULLETTYPE1_DATA)                                                         \
    X(SkillBulletType2BusinessDataList, SKILLBULLETTYPE2_DATA)                                                         \
    X(SkillBulletType3BusinessDataList, SKILLBULLETTYPE3_DATA)                                                         \
    X(SkillBulletType4BusinessDataList, SKILLBULLETTYPE4_DATA)                                                         \
    X(SkillBulletType5BusinessDataList, SKILLBULLETTYPE5_DATA)                                                         \
    X(SkillBulletType6BusinessDataList, SKILLBULLETTYPE6_DATA)                                                         \
    X(SkillBulletType7BusinessDataList, SKILLBULLETTYPE7_DATA)                                                         \
    X(SkillBulletType8BusinessDataList, SKILLBULLETTYPE8_DATA)                                                         \
    X(SkillBulletType9BusinessDataList, SKILLBULLETTYPE9_DATA)                                                         \
    X(SkillBusinessDataList, SKILLLIST_DATA)                                                                           \
    X(SkillCallBusinessDataList, SKILLCALL_DATA)                                                                       \
    X(SkillDamageBusinessDataList, SKILLDAMAGE_DATA)                                                                   \
    X(SkillMoveBusinessDataList, SKILLMOVE_DATA)                                                                       \
    X(SkillTimeLineBusinessDataList, SKILLTIMELINELIST_DATA)                                                           \
    X(SoundBusinessDataList, Sound_DATA)                                                                               \
    X(StageLevelUpDataList, STAGE_LEVEL_UP_DATA)                                                                       \
    X(StageWorldData, STAGEWORLD_DATA)                                                                                 \
    X(StoreBusinessDataList, STORE_DATA)                                                                               \
    X(WorldBusinesssData, WORLDBUSINESS_DATA)

// Only the class name is taken from an entry here. The declaration is enough to name the class as
// a template argument; code that calls its members must include the look-up's own header.
#define TABLE_DECLARE(lookup, id) class lookup;
// Expanded outside `namespace Tables`, because the look-up classes are global. Inside it, the same
// line would declare different classes of the same names.
TABLE_LOOKUPS(TABLE_DECLARE)
#undef TABLE_DECLARE
struct GlobalBusinessData;

/// The short way to the config look-ups (tables/lookups/), cheap enough for every shot and hit:
///
///     const BuffBusinessData* row = Tables::Get<BuffBusinessDataList>().Get(buffId);
namespace Tables {

/// Doesn't compile for a class that is no look-up.
template <class T>
constexpr int IdOf = T::IsNoLookup;
// `X(BuffBusinessDataList, BUFF_DATA)` becomes `IdOf<BuffBusinessDataList> =
// ModelConst::BUFF_DATA`. An entry therefore needs a constant of that name in `ModelConst`, and a
// class listed twice doesn't compile.
#define TABLE_ID(lookup, id)                                                                                           \
    template <>                                                                                                        \
    inline constexpr int IdOf<lookup> = ModelConst::id;
// The specialisations have to come before any use of `IdOf` with a listed class, since such a use
// would pick the general template, which doesn't compile for it.
TABLE_LOOKUPS(TABLE_ID)
#undef TABLE_ID

namespace Detail {
// One handle for each id, shared by the whole program because the variable is inline. The id is
// the only key, so two classes in the list must not have the same one: the second registration
// would replace the first, and `Find` would cast the object to the wrong class.
template <int Id>
inline Engine::Handle<Engine::Object> registered;
// Kept out of the templates, so that formatting the message needs no further include here. As it
// never returns, `Get` goes on only with a look-up that isn't null.
[[noreturn]] void ThrowNotLoaded(int id);
} // namespace Detail

/// Makes the look-up with `args`, under its id in that data manager.
template <class T>
void Register(auto& dataManager, const auto&... args) {
    // `template` is needed because the type of `dataManager` is deduced: without it, the `<` would
    // be read as a comparison. Registering a class again overwrites its handle, and later calls of
    // `Find` and `Get` give the new look-up, so a reference kept from before doesn't follow the
    // change.
    Detail::registered<IdOf<T>> = dataManager.template SetBusinessData<T>(IdOf<T>, args...);
}

/// Null before its table is loaded.
template <class T>
T* Find() {
    // The cast isn't checked at run time. It holds because `Register` fills this handle with the
    // object made for the same `T`, so nothing else should write to `registered`.
    return static_cast<T*>(Detail::registered<IdOf<T>>.Get());
}

/// Throws before its table is loaded.
template <class T>
T& Get() {
    T* lookup = Find<T>();
    // For code that may run before the tables are loaded, `Find` is the one to call, as it gives
    // null here instead of an exception.
    if (!lookup)
        Detail::ThrowNotLoaded(IdOf<T>);
    return *lookup;
}

/// The error line for an id without a row.
void LogMissingRow(std::string_view tableName, int id);

/// The row of that id; when there is none, null after `LogMissingRow`.
template <class T>
auto* Row(int id) {
    // A table that isn't loaded throws here, so a null `row` means that the table is there but has
    // no such id.
    auto* row = Get<T>().Get(id);
    // The table's name comes from the type of the row, not from the look-up. `Row` therefore works
    // only for look-ups whose `Get(int)` returns a pointer to a class with a `Record` that has a
    // `TableName`.
    if (!row)
        LogMissingRow(std::remove_pointer_t<decltype(row)>::Record::TableName, id);
    return row;
}

/// A row of the `Global` table, or null; not logged.
const GlobalBusinessData* FindGlobal(int id);
// One column of a `Global` row. A missing row is logged, and reads as 0 or as the empty text.
int GlobalInt(int id);
// Reads the `ValueFloat` column alone: a row that has its number in `ValueInt` isn't converted,
// and no error line tells of it.
float GlobalFloat(int id);
// The view doesn't own its text, so copy it if it has to outlive the row.
std::string_view GlobalString(int id);

} // namespace Tables
