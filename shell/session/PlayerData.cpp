/*
 * Keeps the logged-in player's record and answers questions about tanks, bag and chapters from the
 * scripts' models. `Login` copies the server's values in. The two team methods rebuild `TankDatas`
 * through `ReadTanks` and `AddTank`, and a script that assigns the property ends in `AddTank` too.
 * Bag items and the unlocked chapter are asked of the scripts at each call and not stored here.
 */
#include "shell/session/PlayerData.h"

#include "engine/core/Describe.h"
#include "framework/core/InjectorFactory.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "protocol/CharacterInfoDetail.pb.h"
#include "protocol/Messages.h"
#include "shell/script/LuaManager.h"
#include "shell/script/Util.h"

#include <fmt/core.h>

#include <algorithm>

using namespace LumoFramework;
using Engine::ScriptTablePtr;

namespace {

LuaManager& Scripts() {
    return InjectorFactory::Get<LuaManager>();
}

// Doesn't return null: a missing table throws with its name, so callers may dereference the result
// at once.
ScriptTablePtr Model(std::string_view name) {
    ScriptTablePtr model = Scripts().GetLuaModelTable(name);
    if (!model)
        throw std::runtime_error(fmt::format("The scripts have no table {0}", name));
    return model;
}

} // namespace

void PlayerData::Describe(Engine::TypeBuilder<PlayerData>& type) {
    // Builds a new map at each read, so a script that adds or removes an entry must assign the map
    // back to change the team.
    const auto getTanks = [](const PlayerData& self) {
        return Engine::ValueMap(self.TankDatas.begin(), self.TankDatas.end());
    };
    // Replaces the whole team. The tanks are added in the order in which the map yields them.
    const auto setTanks = [](PlayerData& self, const Engine::ValueMap& tanks) {
        self.TankDatas.clear();
        for (const auto& [tankId, tank] : tanks)
            self.AddTank(Engine::ValueAs<int>(tankId), Engine::ValueAs<ScriptTablePtr>(tank));
    };
    type.Base<BaseBusinessObject>()
        .Method("Login", &PlayerData::Login)
        .Method("GetTankTeamData", &PlayerData::GetTankTeamData)
        .Method("GetDungeonTankTeamData", &PlayerData::GetDungeonTankTeamData)
        .Method("CheckBagItem", &PlayerData::CheckBagItem)
        .Method("GetUnlockChapter", &PlayerData::GetUnlockChapter)
        .Property("NickName", &PlayerData::NickName)
        .Property("Gold", &PlayerData::Gold)
        .Property("LevelData", &PlayerData::LevelData)
        .Property("StrengthDetail", &PlayerData::StrengthDetail)
        .Property("TankDatas", getTanks, setTanks)
        .Field("Ingot", &PlayerData::Ingot)
        .Field("AccountID", &PlayerData::AccountID)
        .Field("SocialID", &PlayerData::SocialID)
        .Field("MainStageId", &PlayerData::MainStageId)
        .Field("Attr", &PlayerData::Attr)
        .Field("SuitSkills", &PlayerData::SuitSkills);

    Engine::Describe<Level>([](Engine::TypeBuilder<Level>& level) {
        level.Property("Level", &Level::level, &Level::set_level)
            .Property("CurrentExp", &Level::currentexp, &Level::set_currentexp)
            .Property("CurrentMaxExp", &Level::currentmaxexp, &Level::set_currentmaxexp);
    });
    Engine::Describe<Strength>([](Engine::TypeBuilder<Strength>& strength) {
        strength.Property("CurStrength", &Strength::curstrength, &Strength::set_curstrength)
            .Property("MaxStrength", &Strength::maxstrength, &Strength::set_maxstrength);
    });
}

PlayerData::PlayerData() {
    // Looked up by name, so this class doesn't depend on the type; when it isn't registered,
    // `Attr` stays null.
    if (const Engine::Type* attributes = Engine::Type::Find("AttrItemData"))
        Attr = attributes->Create();
}

void PlayerData::Login(const CharacterInfo& characterInfo) {
    m_NickName = characterInfo.name();
    m_Gold = characterInfo.gold();
    Ingot = characterInfo.ingot();
    // A record without the detail clears the old one, so a later login leaves no stale level. Each
    // login makes a new object, and whoever still holds the former pointer keeps the former
    // values.
    m_LevelData = characterInfo.has_leveldetail() ? std::make_shared<Level>(characterInfo.leveldetail()) : nullptr;
    m_StrengthDetail =
        characterInfo.has_strengthdetail() ? std::make_shared<Strength>(characterInfo.strengthdetail()) : nullptr;
    UPlayerPrefs::SetBool(PrefsConst::Newbie_Battle, characterInfo.guidestagestate() == 1);
}

std::string PlayerData::ToString() const {
    // Before a login both details are null; protobuf's default instances then supply the values to
    // print.
    const Level& level = m_LevelData ? *m_LevelData : Level::default_instance();
    const Strength& strength = m_StrengthDetail ? *m_StrengthDetail : Strength::default_instance();
    return fmt::format("NickName = {0}, Level = {1}, Gold = {2}, Ingot = {3}, CurStrength = {4}, MaxStrength = {5}, "
                       "CurExp = {6}, CurMaxExp = {7}",
                       m_NickName, level.level(), m_Gold, Ingot, strength.curstrength(), strength.maxstrength(),
                       level.currentexp(), level.currentmaxexp());
}

void PlayerData::GetTankTeamData() {
    TankDatas.clear();
    // Has the scripts bring `currentTankDatas` up to date; the call's own result isn't used, as
    // the list is read from that field next.
    Scripts().CallFunction("TeamModel.GetCurrentTanks");
    ReadTanks("TeamModel", "currentTankDatas");
}

void PlayerData::GetDungeonTankTeamData() {
    // Cleared first: when the scripts have no `DungeonModel`, `Model` throws, and the list is left
    // empty instead of showing the former team.
    TankDatas.clear();
    ReadTanks("DungeonModel", "tankDataList");
}

void PlayerData::ReadTanks(std::string_view modelName, const char* field) {
    for (const ScriptTablePtr& tank : Model(modelName)->Get<std::vector<ScriptTablePtr>>(field))
        if (tank)
            AddTank(Util::Int(tank->Get("tankId")), tank);
}

void PlayerData::AddTank(int tankId, ScriptTablePtr tank) {
    // The search keeps ids unique without sorting, so the team's order survives: ids 7, 9, 7 leave
    // 7, 9, with the table that came first for 7.
    if (std::ranges::find(TankDatas, tankId, &Tanks::value_type::first) == TankDatas.end())
        TankDatas.emplace_back(tankId, std::move(tank));
}

ScriptTablePtr PlayerData::CheckBagItem(int bagId) const {
    return Engine::ValueAs<ScriptTablePtr>(Scripts().CallFunction("PlayerModel.GetBagItem", bagId));
}

int PlayerData::GetUnlockChapter() const {
    // Reads the scripts' own value, not the member `MainStageId`, and throws when there is no
    // `PlayerModel`.
    return Util::Int(Model("PlayerModel")->Get("mainStageId"));
}
