#pragma once

#include "framework/sound/ISoundTable.h"
#include "tables/lookups/Lookup.h"
#include "tables/records/MetaRecords.h"

TABLE_ROW(ItemBusinessData, main::Item, ID, Name, Des, Icon, Quality, Type, AwardID, TimeLimit, TimeLimitNum,
          TransformItem);
TABLE_LOOKUP(ItemBusinessDataList, ItemBusinessData);

TABLE_ROW(EquipBusinessData, main::Equip, ID, KindID, Lv, Quality, Body, BaseAttr, MainAttr, RndAttr, RndAttrCount,
          MaxUpgradeLv, SuitID, SkillID, Resolve);
TABLE_LOOKUP(EquipBusinessDataList, EquipBusinessData);

TABLE_ROW(IapBusinessData, main::Iap, id, Name, Des, IapID, Type, Rewards, Price);

/// The products of the app store.
class IapBusinessDataList : public LumoFramework::BaseBusinessObject {
public:
    explicit IapBusinessDataList(const tabtoy::RecordList<main::Iap>& records);

    /// Every product id once, in file order.
    const std::vector<std::string>& IapList() const { return m_IapList; }
    /// In US dollars, of the first row with that product id; 0 when there is none.
    float GetPrice(std::string_view productID) const;

private:
    KeyedRows<IapBusinessData, &IapBusinessData::id> m_DataList;
    FirstRowBy<std::string_view, IapBusinessData> m_ByProduct;
    std::vector<std::string> m_IapList;
};

TABLE_ROW(EventData, main::Event, ID, EventTitle, Describe, UIGameTips, EventType, ThreeStar, EventUnlock, EventTimes,
          EventFree, Param1, Param2, PVPAtkPos, PVPDefPos, GoldProportion);
TABLE_LOOKUP(EventDataList, EventData);

TABLE_ROW(SoundBusinessData, main::Sound, ID, Type, Name, GroupName, SpatialBlend);

class SoundBusinessDataList : public Lookup<SoundBusinessData>, public LumoFramework::ISoundTable {
public:
    explicit SoundBusinessDataList(const tabtoy::RecordList<main::Sound>& records);

    using Lookup::Get;
    /// The first row of that name, or null.
    const SoundBusinessData* Get(std::string_view audioName) const { return m_ByName.Find(audioName); }
    std::optional<Row> FindSound(std::string_view audioName) const override;

private:
    FirstRowBy<std::string_view, SoundBusinessData> m_ByName;
};

TABLE_ROW(LogServerBusinessData, main::LogServer, ID, Info, Duration, Type, Param);
TABLE_LOOKUP(LogServerBusinessDataList, LogServerBusinessData);

TABLE_SCRIPT_ROW(GlobalBusinessData, main::Global, ID, Type, ValueInt, ValueFloat, ValueString);

/// The game's tunable constants; content/tables/Global.tsv tells what each id means.
class GlobalBusinessDataList : public Lookup<GlobalBusinessData> {
public:
    static void Describe(Engine::TypeBuilder<GlobalBusinessDataList>& type);

    using Lookup::Lookup;
};
