/*
 * Plays the game's side of the protocol: a frame of bytes comes in, is checked and decoded, and
 * goes to a handler that changes the stored player, saves, and returns the frames to send. A
 * failed check throws a `Refusal`, which the two entry points, one for the login and one for the
 * session, turn into an error notice. A client first logs in, which finds or makes its account,
 * and then enters the game, which ties the connection to that account; other session requests are
 * served only after that. Battles and arena fights take two requests, linked by an id kept in the
 * player between them.
 */
#include "devserver/GameService.h"

#include "protocol/Arena.pb.h"
#include "protocol/CharacterInfoDetail.pb.h"
#include "protocol/ErrorConstants.h"
#include "protocol/Hook.pb.h"
#include "protocol/Messages.h"
#include "protocol/NetDownError.pb.h"
#include "protocol/OpCodes.h"
#include "protocol/Pay.pb.h"
#include "protocol/Stage.pb.h"
#include "protocol/TankList.pb.h"
#include "protocol/Team.pb.h"
#include "protocol/login.pb.h"

#include <fmt/core.h>

#include <algorithm>
#include <chrono>
#include <utility>

using namespace Protocol;
using ItemIds::Experience;
using ItemIds::Gems;

namespace {

constexpr std::int32_t TutorialStageId = 10100;
constexpr std::int32_t FullStamina = 30;
/// From a player's first level to the second; each further level takes as much more.
constexpr std::int64_t ExperienceOfALevel = 1000;
constexpr std::int32_t GemsOfALevel = 30;
/// These join whoever has won the tutorial.
constexpr std::int32_t TeamMates[] = {1002, 1003};
/// How many chapters must be won for each further tank, and its id.
constexpr std::pair<int, std::int32_t> Newcomers[] = {{2, 1007}, {3, 1011}};
/// The row of the sample's table `LogServer` that follows every login.
constexpr std::int32_t SessionDataPoint = 1;

// The most tanks that an idle team can have; `SetIdleTeam` refuses more.
constexpr int IdleSeats = 3;
constexpr int IdleExperiencePerMinute = 10;
// Each tank of the idle team adds this to a base of 100 percent, so three tanks gather at 130
// percent.
constexpr int IdlePercentPerTank = 10;
constexpr std::int64_t SecondsPerDay = 86'400;
constexpr std::int64_t LongestIdleSeconds = 2 * SecondsPerDay;
/// What a player's first visit finds gathered.
constexpr std::int64_t WelcomeIdleSeconds = 600;
// A quick collection pays for this much time at once: 60 minutes are 600 experience, or 660 with
// the bonus of a single tank.
constexpr std::int64_t QuickIdleSeconds = 3600;
constexpr int QuickCollectionsPerDay = 3;
// Values of a collection's `type`.
constexpr std::int32_t GatheredCollection = 1;
constexpr std::int32_t QuickCollection = 2;

constexpr std::int64_t RivalId = 1;
/// The rival's tanks, each with its place among the nine of its half.
constexpr std::pair<std::int32_t, std::int32_t> RivalTanks[] = {{1007, 1}, {1002, 3}, {1011, 8}};
constexpr std::int32_t ExperienceOfAnArenaWin = 250;

/// Thrown by a check that fails, and answered as an error notice.
struct Refusal {
    std::int32_t ErrorId;
};

void Require(bool condition, std::int32_t errorId) {
    if (!condition)
        throw Refusal{errorId};
}

/// Fills `request` as far as the bytes go, so that a refusal can name it.
void ReadFrame(std::string_view bytes, Frame& request) {
    // `request` is set before the check throws, because the callers' catch blocks build the notice
    // from it. Bytes that don't parse leave an empty frame there. The two bytes at offset 6 hold
    // the body's length, which must match what arrived; as the number is signed, a body over 32767
    // bytes can't pass.
    const auto frame = Frame::Parse(bytes);
    request = frame.value_or(Frame{});
    Require(frame && ReadBigEndian<std::int16_t>(bytes.substr(6)) == std::ssize(frame->Body),
            ErrorConstants::MESSAGE_DECORD_ERROR);
}

// Throws instead of returning a half-read body. Handlers call it before they touch the player, so
// a malformed request changes nothing.
template <class Body>
Body BodyOf(const Frame& request) {
    Body body;
    Require(Decode(body, request.Body), ErrorConstants::MESSAGE_DECORD_ERROR);
    return body;
}

// An answer has the opcode after its request's and the same request id, by which the client can
// match the two: opcode 101 would be answered with 102.
std::string Answer(const Frame& request, std::string_view body = {}) {
    return Frame{static_cast<std::int16_t>(request.OpCode + 1), request.RequestId, body}.ToBytes();
}

// A notice answers no request of its own, so its request id is 0.
std::string Push(std::int16_t opCode, const AnyMessage& body) {
    return Frame{opCode, 0, Encode(body)}.ToBytes();
}

std::int64_t NowInMilliseconds() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

std::int64_t NowInSeconds() {
    return NowInMilliseconds() / 1000;
}

// Stamina isn't stored. It is shown full at each call, so battles cost none.
void FillStamina(StrengthDetail& stamina) {
    stamina.set_curstrength(FullStamina);
    stamina.set_maxstrength(FullStamina);
    stamina.set_time(NowInMilliseconds());
}

// Grows with the level: 1000 from level 1 to 2, 3000 from level 3 to 4.
std::int64_t ExperienceToTheNextLevel(const StoredPlayer& player) {
    return ExperienceOfALevel * player.Level;
}

void FillLevel(const StoredPlayer& player, LevelDetail& level) {
    level.set_level(player.Level);
    level.set_currentexp(player.Experience);
    level.set_currentmaxexp(ExperienceToTheNextLevel(player));
}

CharacterInfoDetail RecordOf(const StoredPlayer& player) {
    CharacterInfoDetail record;
    record.set_name(player.Name);
    FillLevel(player, *record.mutable_leveldetail());
    record.set_gold(player.Gold);
    record.set_ingot(player.Ingot);
    FillStamina(*record.mutable_strengthdetail());
    record.set_now(NowInMilliseconds());
    record.set_guidestagestate(player.TutorialDone ? 1 : 0);
    return record;
}

/// The tanks that go into battle until the player chooses another leader.
std::vector<std::int32_t> FirstTeamOf(const StoredPlayer& player) {
    // The player's own tank comes first. It is skipped among the mates, so a player whose own tank
    // is 1002 gets 1002 and 1003, without a duplicate.
    std::vector<std::int32_t> ids{player.TankId};
    for (const std::int32_t mate : TeamMates)
        if (player.TutorialDone && mate != player.TankId)
            ids.push_back(mate);
    return ids;
}

std::string TeamNotice(const StoredPlayer& player) {
    TeamList teams;
    TeamDetail& team = *teams.add_list();
    team.set_teamid(1);
    for (const std::int32_t id : FirstTeamOf(player))
        team.add_tankidlist(id);
    return Push(OpCodes::SC_TEAM_LIST_MSG, teams);
}

std::string GemNotice(std::int64_t gems) {
    MoneyChange change;
    change.set_moneytype(Gems);
    // The notice carries the new total, not the difference.
    change.set_money(gems);
    return Push(OpCodes::SC_MONEY_CHANGE_MSG, change);
}

/// Adds the experience, raises the level as far as it goes, and answers the notice of it.
std::string LearnFrom(std::int64_t experience, StoredPlayer& player) {
    player.Experience += experience;
    // `Experience` counts only what was gained within the present level, and each step takes off
    // the price of the level being left, before the level goes up. At level 1 with 900, a gain of
    // 2300 makes 3200; 1000 and then 2000 come off, which leaves level 3 with 200.
    for (; player.Experience >= ExperienceToTheNextLevel(player); ++player.Level)
        player.Experience -= ExperienceToTheNextLevel(player);
    LevelChange change;
    FillLevel(player, *change.mutable_leveldetail());
    return Push(OpCodes::SC_LEVEL_CHANGE_MSG, change);
}

void FillItem(ItemInfo& item, std::int32_t itemId, std::int32_t count) {
    // An item has a single stack in the bag, so its own id can serve as the stack's id too.
    item.set_dbid(std::to_string(itemId));
    item.set_itemid(itemId);
    item.set_count(count);
}

std::string BagNotice(const StoredPlayer& player) {
    ItemList bag;
    // Used-up items stay in the map with a count of 0, and looking one up with `[]` also creates
    // such an entry, so these are left out.
    for (const auto& [itemId, count] : player.Bag)
        if (count > 0)
            FillItem(*bag.add_baglist(), itemId, count);
    return Push(OpCodes::SC_ITEM_LIST_MSG, bag);
}

/// Changes what the player holds of an item or currency, and answers the notice of it.
std::string Add(StoredPlayer& player, std::int32_t itemId, std::int64_t count) {
    // A negative count takes away. Nothing here stops a total from falling below zero, so callers
    // that charge must limit the amount first, as `ChargeRevives` does.
    if (itemId == Gems)
        return GemNotice(player.Ingot += count);
    if (itemId == Experience)
        return LearnFrom(count, player);
    ItemInfo item;
    FillItem(item, itemId, player.Bag[itemId] += static_cast<std::int32_t>(count));
    return Push(OpCodes::SC_ITEM_MSG, item);
}

/// Gives the player the rewards, and gems for each level that they bring. Lists all in the answer, and adds their
/// notices to `frames`.
template <class Verdict>
void Grant(const ServerTables::Rewards& rewards, StoredPlayer& player, Verdict& verdict,
           std::vector<std::string>& frames) {
    const auto give = [&](const RewardInfo& reward) {
        *verdict.add_rewardlist() = reward;
        frames.push_back(Add(player, reward.rewardid(), reward.rewardnum()));
    };
    // Read before anything is given, as experience among the rewards can raise the level.
    const std::int32_t oldLevel = player.Level;
    std::ranges::for_each(rewards, give);
    // One entry covers all levels gained: from level 1 to 3 it is 60 gems. Gems bring no
    // experience, so this can't raise the level again.
    if (player.Level > oldLevel)
        give(ServerTables::Reward(Gems, GemsOfALevel * (player.Level - oldLevel)));
}

/// A revive coin pays for the run's first revive, if that is of the cheaper kind.
void ChargeRevives(const BattleReport& report, const ServerTables& tables, StoredPlayer& player,
                   std::vector<std::string>& frames) {
    std::int64_t gems = 0;
    for (int index = 0; index < report.revivelist_size(); ++index) {
        const int kind = report.revivelist(index);
        // A coin covers only the revive at index 0. Later ones, and a first one of another kind,
        // add to the bill in gems, priced by stage, kind and position in the run.
        if (index == 0 && kind == ServerTables::LowRevive && player.Bag[ItemIds::ReviveCoin] > 0)
            frames.push_back(Add(player, ItemIds::ReviveCoin, -1));
        else
            gems += tables.RevivePrice(player.RunningStageId, kind, index);
    }
    // The charge stops at what the player has: a bill of 50 against 20 gems takes 20 and leaves 0.
    if (gems > 0)
        frames.push_back(Add(player, Gems, -std::min(gems, player.Ingot)));
}

DungeonStarListResult StarsOf(const DungeonStarListRequest& dungeon) {
    DungeonStarListResult stars;
    stars.set_dungeontype(dungeon.dungeontype());
    return stars;
}

// The one rival's tanks get the level that the caller passes, which is that of the player's own
// tanks, so the rival keeps pace with the player.
ArenaRivalListResult RivalsAtLevel(int level) {
    ArenaRivalListResult rivals;
    MemberInfo& rival = *rivals.add_memberlist();
    rival.set_memberid(RivalId);
    rival.set_name("Rusty");
    for (const auto& [tankId, place] : RivalTanks) {
        MemberTankInfo& tank = *rival.add_tanklist();
        tank.set_tankid(tankId);
        tank.set_index(place);
        tank.set_level(level);
        tank.set_star(1);
    }
    return rivals;
}

// Works out the idle screen from the stored times and `now`, and changes nothing in the player.
// `CollectIdle` pays out exactly the rewards listed here.
HookShowList IdleStateOf(const StoredPlayer& player, std::int64_t now) {
    HookShowList state;
    state.set_addtanknum(IdleSeats);
    for (const std::int32_t id : player.IdleTeam.empty() ? FirstTeamOf(player) : player.IdleTeam) {
        state.add_tanklist(id);
        HookTankAddition& bonus = *state.add_additionlist();
        bonus.set_tankid(id);
        bonus.set_addition(IdlePercentPerTank / 100.0f);
    }
    // `percent` is fixed when the lambda is made, so this must come after the loop that fills the
    // tank list. With two tanks it is 120, and 630 seconds count as 10 full minutes: 10 * 10 * 120
    // / 100 = 120 experience.
    const auto fill = [percent = 100 + IdlePercentPerTank * state.tanklist_size()](RewardInfo& reward,
                                                                                   std::int64_t seconds) {
        reward.set_rewardid(Experience);
        reward.set_rewardnum(static_cast<std::int32_t>(seconds / 60 * IdleExperiencePerMinute * percent / 100));
    };
    // A clock that was set back gives 0 instead of a negative time, and whatever goes beyond two
    // days is lost.
    state.set_time(static_cast<std::int32_t>(std::clamp<std::int64_t>(now - player.IdleSince, 0, LongestIdleSeconds)));
    // An `IdleSince` of 0 means that the player hasn't opened the idle screen yet; counted from
    // there, the time would come out as the full two days. Under a minute the reward would be 0,
    // so none is listed.
    if (player.IdleSince != 0 && state.time() >= 60)
        fill(*state.add_rewardlist(), state.time());
    fill(*state.add_fastrewardlist(), QuickIdleSeconds);
    // `QuickCount` holds only for the day in `QuickDay`. On another day it is ignored, which
    // brings back all three collections without a reset. Days are counted from the epoch, so they
    // change at midnight UTC.
    state.set_fastfreenum(QuickCollectionsPerDay - (player.QuickDay == now / SecondsPerDay ? player.QuickCount : 0));
    return state;
}

/// 1 for a player who came unasked, which the client reports as the word "campaign"; 2 for one whom a campaign brought.
ChannelResult GradeOf(const ChannelRequest& report) {
    ChannelResult result;
    result.set_grade(report.channel() == "campaign" ? 1 : 2);
    return result;
}

} // namespace

GameService::GameService(std::filesystem::path playersFile, bool tutorial, ServerTables tables)
    : m_Players(std::move(playersFile)), m_Tables(std::move(tables)), m_Tutorial(tutorial) {}

// Names the refused request twice: by its opcode in the body, and by its id in the frame.
std::string GameService::ErrorNotice(const Frame& request, std::int32_t errorId) {
    NetDownError notice;
    notice.set_requestid(request.OpCode);
    notice.set_errorid(errorId);
    return Frame{OpCodes::SC_ERROR_MSG, request.RequestId, Encode(notice)}.ToBytes();
}

std::string GameService::NotLoggedIn(const Frame& request) {
    return Frame{OpCodes::CS_NOT_LOGIN, request.RequestId}.ToBytes();
}

std::string GameService::AnswerLogin(std::string_view bytes, const std::string& socketUrl) {
    // Declared outside the try block, so that the catch can still name what `ReadFrame` had read
    // before it threw.
    Frame request;
    try {
        ReadFrame(bytes, request);
        Require(request.OpCode == OpCodes::CS_LOGIN_MSG, ErrorConstants::NOT_KNOW_MESSAGE);
        return LogIn(request, socketUrl);
    } catch (const Refusal& refusal) {
        return ErrorNotice(request, refusal.ErrorId);
    }
}

// `accountId` belongs to the caller's connection: 0 until a game login succeeds, and from then on
// the account that its requests act for.
std::vector<std::string> GameService::AnswerSession(std::string_view bytes, std::int64_t& accountId) {
    Frame request;
    try {
        ReadFrame(bytes, request);
        // Must come before the check for 0, as this is the request that sets the account. A later
        // game login on the same connection can switch it to another account.
        if (request.OpCode == OpCodes::CS_GAME_LOGIN_MSG)
            return EnterGame(request, accountId);
        if (accountId == 0)
            return {NotLoggedIn(request)};
        // The result of `Find` is used without a check. This relies on `accountId` holding what
        // `EnterGame` put there, which is the id of a player it had found.
        return Play(request, *m_Players.Find(accountId));
    } catch (const Refusal& refusal) {
        return {ErrorNotice(request, refusal.ErrorId)};
    }
}

std::string GameService::LogIn(const Frame& request, const std::string& socketUrl) {
    const auto login = BodyOf<CSLoginData>(request);
    Require(!login.driverid().empty() && !login.version().empty() && login.platformtype() == 1,
            ErrorConstants::PARAM_ERROE);

    SCLoginData answer;
    StoredPlayer* player = m_Players.Find(login.driverid(), login.platformid());
    if (!player) {
        player = &m_Players.Add();
        // On a server without the tutorial, new players start as if they had won it, and so have
        // the team mates from the beginning.
        player->TutorialDone = !m_Tutorial;
        answer.set_newstate(1);
    }
    // `EnterGame` compares with this, so only the device that logged in last can enter the game
    // with the account.
    player->DeviceId = login.driverid();
    // A login without a platform id keeps the one stored before.
    if (!login.platformid().empty())
        player->PlatformId = login.platformid();
    m_Players.Save();

    answer.set_accountid(player->AccountId);
    answer.set_path(socketUrl);
    return Answer(request, Encode(answer));
}

std::vector<std::string> GameService::EnterGame(const Frame& request, std::int64_t& accountId) {
    const auto login = BodyOf<CSLoginGameData>(request);
    StoredPlayer* player = m_Players.Find(login.accountid());
    // An account id alone isn't enough: the device must be the one that the login stored.
    Require(player && player->DeviceId == login.driverid(), ErrorConstants::PARAM_ERROE);
    // The name is settled at the first entry, and a name sent later is ignored. Without one,
    // account 7 becomes "Commander 7".
    if (player->Name.empty()) {
        player->Name = login.charname().empty() ? fmt::format("Commander {0}", player->AccountId) : login.charname();
        m_Players.Save();
    }
    // Set only after the checks, so a refused game login leaves the connection as it was.
    accountId = player->AccountId;

    // Matters for a player who had won the last stage there was: if the tables have a further one
    // by now, it opens here. It must come before the stage list and the tanks are built from the
    // player.
    OpenNextStage(*player);
    StageList stages;
    stages.set_mainstageid(player->MainStageId);
    stages.set_mainstagestate(player->MainStageWon);
    DataPointNotice dataPoints;
    dataPoints.add_list(SessionDataPoint);
    // The answer goes first here and the notices follow it, whereas handlers such as `EndStage`
    // send their notices before the answer.
    return {Answer(request, Encode(RecordOf(*player))),
            Push(OpCodes::SC_STAGE_LIST_MSG, stages),
            TankNotice(*player),
            TeamNotice(*player),
            BagNotice(*player),
            Push(OpCodes::SC_DATA_POINT_MSG, dataPoints)};
}

std::vector<std::string> GameService::Play(const Frame& request, StoredPlayer& player) {
    switch (request.OpCode) {
    case OpCodes::CS_HEART_MSG: {
        HeartResult beat;
        beat.set_now(NowInMilliseconds());
        return {Answer(request, Encode(beat))};
    }
    case OpCodes::CS_CHALLENGE_MSG: return {StartStage(request, player)};
    case OpCodes::CS_BATTLE_REPORT_MSG: return EndStage(request, player);
    case OpCodes::CS_HOOK_SHOW_MSG: return {ShowIdle(request, player)};
    case OpCodes::CS_HOOK_RECEIVE_REWARD_MSG: return CollectIdle(request, player);
    case OpCodes::CS_HOOK_ADD_TANK_MSG: return SetIdleTeam(request, player);
    case OpCodes::CS_DUNGEON_STAR_LIST_MSG:
        return {Answer(request, Encode(StarsOf(BodyOf<DungeonStarListRequest>(request))))};
    case OpCodes::CS_ARENA_RIVAL_LIST_MSG: return {Answer(request, Encode(RivalsAtLevel(TankLevelOf(player))))};
    case OpCodes::CS_ARENA_CHALLENGE_MSG: return {StartArenaFight(request, player)};
    case OpCodes::CS_ARENA_REPORT_MSG: return EndArenaFight(request, player);
    case OpCodes::CS_ARENA_SET_DEFENSE_MSG: return {Answer(request)}; // nobody will attack
    case OpCodes::CS_PAY_MSG: return Purchase(request, player);
    case OpCodes::CS_CHANNEL_MSG: return {Answer(request, Encode(GradeOf(BodyOf<ChannelRequest>(request))))};
    // An empty list means that nothing is sent back.
    case OpCodes::CS_FOLLOW_FB: return {};
    default:
        // Requests that the client awaits but that have no handler get an answer with an empty
        // body; other opcodes are refused. The binary search needs `AwaitedRequests` to be sorted.
        Require(std::ranges::binary_search(OpCodes::AwaitedRequests, request.OpCode), ErrorConstants::NOT_KNOW_MESSAGE);
        return {Answer(request)};
    }
}

std::string GameService::StartStage(const Frame& request, StoredPlayer& player) {
    const auto challenge = BodyOf<ChallengeStage>(request);
    Require(challenge.stageid() > 0, ErrorConstants::PARAM_ERROE);
    // Remembered for `EndStage`, whose report is judged by this id. A stage started earlier and
    // never reported is replaced.
    player.RunningStageId = challenge.stageid();
    m_Players.Save();
    return Answer(request, Encode(m_Tables.PlanOf(challenge.stageid())));
}

void GameService::OpenNextStage(StoredPlayer& player) const {
    // A result of 0 means that no stage follows. The player then stays on the last one, with
    // `MainStageWon` still set.
    if (const int next = player.MainStageWon ? m_Tables.NextOf(player.MainStageId) : 0) {
        player.MainStageId = next;
        player.MainStageWon = false;
    }
}

int GameService::ChaptersWon(const StoredPlayer& player) const {
    // The present stage adds one if it is won: with one chapter before it, a win makes two, enough
    // for tank 1007.
    return m_Tables.ChaptersBefore(player.MainStageId) + player.MainStageWon;
}

// Ownership isn't stored but worked out anew from the tutorial and the chapters won. Each id
// appears once, which `SetIdleTeam` relies on.
std::vector<std::int32_t> GameService::TanksOf(const StoredPlayer& player) const {
    std::vector<std::int32_t> ids = FirstTeamOf(player);
    for (const auto& [chapters, tankId] : Newcomers)
        if (ChaptersWon(player) >= chapters && tankId != player.TankId)
            ids.push_back(tankId);
    return ids;
}

std::string GameService::TankNotice(const StoredPlayer& player) const {
    TankList tanks;
    for (const std::int32_t id : TanksOf(player)) {
        TankDetail& tank = *tanks.add_tanklist();
        tank.set_tankid(id);
        tank.set_level(TankLevelOf(player));
        tank.set_star(1);
    }
    return Push(OpCodes::SC_TANK_LIST_MSG, tanks);
}

std::vector<std::string> GameService::EndStage(const Frame& request, StoredPlayer& player) {
    const auto report = BodyOf<BattleReport>(request);
    // `RunningStageId` is cleared at the end, so a report that comes twice, or without a start, is
    // refused and can't pay again.
    Require(player.RunningStageId != 0, ErrorConstants::BATTLE_REPORT_ERROR);

    BattleReportResult verdict;
    verdict.set_challengestageid(player.RunningStageId);
    verdict.set_result(report.result());
    verdict.set_star(report.star());
    FillStamina(*verdict.mutable_strengthdetail());

    std::vector<std::string> frames;
    if (report.result() == 1) {
        // `std::exchange` sets the flag and yields its old value, so the notices go out only for
        // the first win. It runs only if the stage matches, as `&&` stops before it otherwise.
        if (player.RunningStageId == TutorialStageId && !std::exchange(player.TutorialDone, true))
            frames = {TankNotice(player), TeamNotice(player)};
        if (player.RunningStageId == player.MainStageId && !std::exchange(player.MainStageWon, true)) {
            // The flag is already set here, so the list includes a tank that joins through this
            // very win.
            frames.push_back(TankNotice(player));
            OpenNextStage(player);
        }
    }
    // Charged before the rewards are given, so gems won in this run can't pay for its revives.
    // Both steps need `RunningStageId`, so it is cleared only after them. Revives cost the same
    // after a defeat.
    ChargeRevives(report, m_Tables, player, frames);
    Grant(m_Tables.RewardsOf(player.RunningStageId, report), player, verdict, frames);
    // Filled in only now, so that after a win the client gets the stage that has just opened, not
    // yet won, rather than the one it has finished.
    verdict.set_stageid(player.MainStageId);
    verdict.set_mainstagestate(player.MainStageWon);
    player.RunningStageId = 0;
    m_Players.Save();
    frames.push_back(Answer(request, Encode(verdict)));
    return frames;
}

std::vector<std::string> GameService::Purchase(const Frame& request, StoredPlayer& player) {
    const auto report = BodyOf<PayRequest>(request);
    PayResult verdict;
    verdict.set_productid(report.productid());
    verdict.set_orderid(report.orderid());

    // There is no store to ask, so any token passes but the two with which the client says that it has none.
    const bool hasToken = !report.content().empty() && report.content() != "p";
    const ServerTables::Rewards goods = m_Tables.GoodsOf(report.productid());
    // Refused inside the verdict and not with an error notice, so the client also gets back the
    // product and order that failed.
    if (goods.empty() || report.orderid().empty() || !hasToken) {
        verdict.set_errorid(ErrorConstants::PARAM_ERROE);
        return {Answer(request, Encode(verdict))};
    }
    // A client that missed the verdict reports the order again, and needs a yes to close it.
    if (!player.Orders.insert(report.orderid()).second)
        return {Answer(request, Encode(verdict))};

    std::vector<std::string> frames;
    Grant(goods, player, verdict, frames);
    // Saves the order's id together with the goods, so a repeat of the order stays recognized
    // after a restart if there is a players' file.
    m_Players.Save();
    frames.push_back(Answer(request, Encode(verdict)));
    return frames;
}

std::string GameService::ShowIdle(const Frame& request, StoredPlayer& player) {
    const std::int64_t now = NowInSeconds();
    if (player.IdleSince == 0) {
        // Dated back so that the first visit already has ten minutes to collect, which is 110
        // experience with one tank.
        player.IdleSince = now - WelcomeIdleSeconds;
        m_Players.Save();
    }
    return Answer(request, Encode(IdleStateOf(player, now)));
}

std::vector<std::string> GameService::CollectIdle(const Frame& request, StoredPlayer& player) {
    const std::int32_t type = BodyOf<ReceiveHookRewardRequest>(request).type();
    const std::int64_t now = NowInSeconds();
    // Taken once, with the same `now` that the new dates below are based on, so what is paid and
    // what is counted as used agree.
    const HookShowList state = IdleStateOf(player, now);

    ReceiveHookRewardResult result;
    result.set_receivetype(type);
    std::vector<std::string> frames;
    if (type == QuickCollection) {
        Require(state.fastfreenum() > 0, ErrorConstants::PARAM_ERROE);
        Grant({state.fastrewardlist(0)}, player, result, frames);
        player.QuickDay = now / SecondsPerDay;
        // `fastfreenum` is what was left before this collection: 3 left makes the count 1, and 1
        // left makes it 3. On a new day it starts from 3 again, which also replaces the old day's
        // count.
        player.QuickCount = QuickCollectionsPerDay - state.fastfreenum() + 1;
    } else {
        // Also refuses to collect when less than a full minute has been gathered, since no reward
        // is listed then.
        Require(type == GatheredCollection && state.rewardlist_size() > 0, ErrorConstants::PARAM_ERROE);
        Grant({state.rewardlist(0)}, player, result, frames);
        // After 130 seconds two minutes are paid, and the new start lies 10 seconds back.
        player.IdleSince = now - state.time() % 60; // the minute that has begun isn't lost
    }
    m_Players.Save();
    // Worked out again after the changes, so the client sees the time and the free collections as
    // they now stand.
    frames.push_back(Push(OpCodes::SC_HOOK_SHOW_MSG, IdleStateOf(player, now)));
    frames.push_back(Answer(request, Encode(result)));
    return frames;
}

std::vector<std::string> GameService::SetIdleTeam(const Frame& request, StoredPlayer& player) {
    const auto choice = BodyOf<HookAddTankRequest>(request);
    const std::vector<std::int32_t> team(choice.tankidlist().begin(), choice.tankidlist().end());
    const std::vector<std::int32_t> owned = TanksOf(player);
    Require(!team.empty() && std::ssize(team) <= IdleSeats, ErrorConstants::PARAM_ERROE);
    // The first count refuses tanks that the player doesn't own, the second a tank that is named
    // twice.
    for (const std::int32_t id : team)
        Require(std::ranges::count(owned, id) == 1 && std::ranges::count(team, id) == 1, ErrorConstants::PARAM_ERROE);
    // `IdleSince` stays as it is, so time already gathered is paid at the new team's rate: ten
    // minutes worth 110 experience with one tank become 130 with three.
    player.IdleTeam = team;
    m_Players.Save();
    return {Push(OpCodes::SC_HOOK_SHOW_MSG, IdleStateOf(player, NowInSeconds())), Answer(request)};
}

std::string GameService::StartArenaFight(const Frame& request, StoredPlayer& player) {
    // The counter goes up first and is saved, so each fight of an account gets its own id: account
    // 7 with a count of 4 gets "7-5". A new fight replaces one that is still open.
    player.ArenaChallengeId = fmt::format("{0}-{1}", player.AccountId, ++player.ArenaFights);
    m_Players.Save();
    ArenaChallengeResult challenge;
    challenge.set_challengeid(player.ArenaChallengeId);
    return Answer(request, Encode(challenge));
}

std::vector<std::string> GameService::EndArenaFight(const Frame& request, StoredPlayer& player) {
    const auto report = BodyOf<ArenaReportRequest>(request);
    // With no fight open the stored id is empty, and an empty id in the report would match it,
    // hence the first check.
    Require(!report.challengeid().empty() && report.challengeid() == player.ArenaChallengeId &&
                report.rivalid() == RivalId,
            ErrorConstants::PARAM_ERROE);
    // Each challenge can be reported once, whether won or lost; a repeat fails the check above.
    player.ArenaChallengeId.clear();

    ArenaReportResult verdict;
    verdict.set_result(report.result());
    std::vector<std::string> frames;
    if (report.result() == 1)
        Grant({ServerTables::Reward(Experience, ExperienceOfAnArenaWin)}, player, verdict, frames);
    m_Players.Save();
    frames.push_back(Answer(request, Encode(verdict)));
    return frames;
}
