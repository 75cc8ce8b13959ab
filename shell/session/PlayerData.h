#pragma once

#include "engine/script/ScriptTable.h"
#include "framework/mvc/BaseBusinessObject.h"

namespace com::orvanta::online::message::proto {
class CharacterInfoDetail;
class LevelDetail;
class StrengthDetail;
} // namespace com::orvanta::online::message::proto

/// The player record, under `ModelConst::PLAYER_DATA`: the login fills it, the battle and the scripts read it. It
/// announces no change.
class PlayerData : public LumoFramework::BaseBusinessObject {
    using CharacterInfo = com::orvanta::online::message::proto::CharacterInfoDetail;
    using Level = com::orvanta::online::message::proto::LevelDetail;
    using Strength = com::orvanta::online::message::proto::StrengthDetail;

public:
    /// Tank ids with the scripts' tank tables, in the order of the team.
    using Tanks = std::vector<std::pair<int, Engine::ScriptTablePtr>>;

    static void Describe(Engine::TypeBuilder<PlayerData>& type);

    PlayerData();

    /// Also stores whether the tutorial battle is done. The caller sets `AccountID`.
    void Login(const CharacterInfo& characterInfo);
    std::string ToString() const override;

    /// These refill `TankDatas` from the scripts' models. Of two tanks with one id the first counts.
    void GetTankTeamData();
    void GetDungeonTankTeamData();
    /// The scripts' table of that bag item; null when they have none, or no such function.
    Engine::ScriptTablePtr CheckBagItem(int bagId) const;
    int GetUnlockChapter() const;

    const std::string& NickName() const { return m_NickName; }
    std::int64_t Gold() const { return m_Gold; }
    /// Null until a login has brought them.
    const std::shared_ptr<Level>& LevelData() const { return m_LevelData; }
    const std::shared_ptr<Strength>& StrengthDetail() const { return m_StrengthDetail; }

    std::int64_t Ingot = 0;
    std::int64_t AccountID = 0;
    /// The platform's user id; empty when nobody is signed in.
    std::string SocialID;
    /// Written by the scripts.
    int MainStageId = 0;
    /// The scripts' `AttrItemData`; none in a program without the combat rules.
    std::shared_ptr<Engine::Object> Attr;
    std::vector<int> SuitSkills;
    Tanks TankDatas;

private:
    void ReadTanks(std::string_view modelName, const char* field);
    void AddTank(int tankId, Engine::ScriptTablePtr tank);

    std::string m_NickName;
    std::int64_t m_Gold = 0;
    std::shared_ptr<Level> m_LevelData;
    std::shared_ptr<Strength> m_StrengthDetail;
};
