/*
 * Describes the config rows, look-ups and settings object to the scripts through the engine's
 * `TypeBuilder`. Row types pass through one shared helper, while look-ups and settings name each
 * exposed member by hand. `RegisterTableTypes` is the entry point that hands all of them to the
 * engine.
 */
#include "tables/TableTypes.h"

#include "engine/core/Describe.h"
#include "tables/ModelConst.h"
#include "tables/TankSettingBusinessData.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/MetaLookups.h"
#include "tables/lookups/SkillLookups.h"
#include "tables/lookups/StageLookups.h"

using Engine::TypeBuilder;
using LumoFramework::BaseBusinessObject;

namespace {

// Takes its names and members from the row's own `ForEachField`, so a field added there reaches
// the scripts without a change here.
template <class Row>
void DescribeRow(TypeBuilder<Row>& type) {
    Row::ForEachField([&](const char* name, auto member) { type.Field(name, member); });
}

// An entry `(A, 7)` in the list becomes `type.Constant("A", 7);`.
void DescribeModelConst(TypeBuilder<ModelConst>& type) {
#define MODEL_CONSTANT(name, id) type.Constant(#name, id);
    MODEL_CONSTANTS(MODEL_CONSTANT)
#undef MODEL_CONSTANT
}

} // namespace

void GlobalBusinessData::Describe(TypeBuilder<GlobalBusinessData>& type) {
    DescribeRow(type);
}

void MonsterBusinessData::Describe(TypeBuilder<MonsterBusinessData>& type) {
    DescribeRow(type);
}

void PassiveSkillPoolBusinessData::Describe(TypeBuilder<PassiveSkillPoolBusinessData>& type) {
    DescribeRow(type);
}

void GlobalBusinessDataList::Describe(TypeBuilder<GlobalBusinessDataList>& type) {
    type.Base<BaseBusinessObject>().Method("Get", &GlobalBusinessDataList::Get);
}

void StageWorldData::Describe(TypeBuilder<StageWorldData>& type) {
    type.Base<BaseBusinessObject>().Method("GetStageData", &StageWorldData::GetStageData);
}

// Unlike the rows, a new field here stays hidden from the scripts until it gets its own line.
void TankSettingBusinessData::Describe(TypeBuilder<TankSettingBusinessData>& type) {
    type.Base<BaseBusinessObject>()
        .Field("Version", &TankSettingBusinessData::Version)
        .Field("BundleVersionCode", &TankSettingBusinessData::BundleVersionCode)
        .Field("ResourceVersion", &TankSettingBusinessData::ResourceVersion);
}

void RegisterTableTypes() {
    // The describing function is passed in, where the types below bring their own `Describe`.
    Engine::Describe<ModelConst>(DescribeModelConst);
    Engine::Register<GlobalBusinessDataList, GlobalBusinessData, MonsterBusinessData, PassiveSkillPoolBusinessData,
                     StageWorldData, TankSettingBusinessData>();
}
