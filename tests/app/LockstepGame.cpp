/*
 * Makes a battle repeatable for a given seed by letting the server's answers in only at chosen
 * frames. Server threads wait in HoldRequest while m_Holds is set. A Draw hook calls Exchange,
 * which opens the gate, pumps the network without advancing a frame until an echo shows that the
 * answers are in, and closes it again. On top of this lie helpers that start stages, drive battles
 * to an outcome and find the way home. StartInLockstep has to come first, since it sets up m_Http
 * and the hook.
 */
#include "tests/app/LockstepGame.h"

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/state/BattleManager.h"
#include "combat/damage/EntityHealth.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/script/ScriptState.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/UIProbe.h"
#include "framework/core/InjectorFactory.h"
#include "framework/network/HttpClient.h"
#include "framework/network/NetworkManager.h"
#include "framework/network/SocketWsClient.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/ui/UIManager.h"
#include "framework/ui/UIStackManager.h"
#include "protocol/Frame.h"
#include "shell/script/LuaManager.h"
#include "tests/support/game/Driver.h"
#include "tests/support/game/TryClick.h"

#include <fmt/ranges.h>

#include <thread>

using namespace Engine;
using namespace LumoFramework;
using namespace std::chrono_literals;

namespace {

/// The game doesn't know this opcode. Its echo comes behind every answer to what was sent before.
constexpr std::int16_t EchoOpCode = 32000;
/// More than the start-up's downloads can take before `Await` gives up on them.
constexpr int FrameOfTheLogin = 5100;

NetworkManager& Network() {
    return InjectorFactory::Get<NetworkManager>();
}

bool IsConnected() {
    return SocketWsClient::Status() == ConnectionStatus::Connected;
}

} // namespace

// TARN_SEEDS "7-9" gives 7, 8 and 9, and "7" alone gives just 7, as only one number is read.
// Without the variable, or with no number in it, the defaults stay. The + 1 is there because Range
// leaves its end out.
testing::internal::ParamGenerator<int> Seeds(int first, int last) {
    if (const char* range = std::getenv("TARN_SEEDS"); range && std::sscanf(range, "%d-%d", &first, &last) == 1)
        last = first;
    return testing::Range(first, last + 1);
}

// Threads of the server may be waiting in HoldRequest on this object's lock, so they are let go
// and the server ended while the members still exist.
LockstepGame::~LockstepGame() {
    SetHolding(false);
    m_Server.reset();
}

void LockstepGame::StartInLockstep(std::uint32_t seed, bool tutorial) {
    UPlayerPrefs::SetBool("PrivacyPolicy", true);
    // The hook has to be in place before the start, or the login would slip through unheld.
    m_Prepare = [this] { m_Server->BeforeEachRequest([this](const std::string& target) { HoldRequest(target); }); };
    Start(tutorial);
    Await([] { return InjectorFactory::Find<NetworkManager>() != nullptr; }, "the network");
    m_Http = std::make_shared<HttpClient>(m_Server->LoginUrl());
    // The test keeps a hold on the client it hands over, so that it can ask whether a request is
    // under way.
    Network().SetHttpClient(m_Http);
    Await(
        [this] {
            // The flag is set on a thread of the server.
            const std::scoped_lock lock(m_Lock);
            return m_HasRequest;
        },
        "the login");
    // The clocks and the frame number have a say in a battle.
    while (Time::FrameCount() < FrameOfTheLogin)
        Loop::Advance();
    // Seeding waits until the login is held and the frame number fixed, so that what the start-up
    // drew has no effect on the battle.
    Random::MakeRepeatable(seed);

    Network().SetSocketHandler(EchoOpCode, [this](const IncommingMessage&) { m_HasEcho = true; });
    Loop::Add(Phase::Draw, [this] {
        // Frames without open business skip the exchange: a new request shows as a busy HTTP
        // client or as a request id past the last one answered.
        if (Time::FrameCount() % m_AnswerEvery == 0 && (m_Http->IsBusy() || BasePeer::LastRequestId() != m_Answered))
            Exchange();
    });
}

// The condition is asked before the first frame, so one that already holds lets no time pass. The
// limit counts real time, not game time.
void LockstepGame::RunUntil(const std::function<bool()>& condition, std::string_view what, float seconds) {
    for (const float end = Time::RealTime() + seconds; !condition(); Loop::Advance())
        if (Time::RealTime() > end)
            throw std::runtime_error(fmt::format("Waited in vain for {0}. Errors:\n{1}\nOn the screen:\n{2}", what,
                                                 fmt::join(m_Log.Errors(), "\n"), fmt::join(UIProbe::Texts(), "\n")));
}

void LockstepGame::Tap(std::string_view path) {
    RunUntil([path] { return TryClick(path); }, path);
}

// A ray at the button has to meet the button or a child of it first, so a dialog lying over it
// means not at home. Without a button there are no hits, and the button is not looked into.
bool LockstepGame::IsAtHome() {
    const SceneObject* button = Scene::Find("UIHome/Battle");
    std::vector<PointerHit> hits;
    if (button)
        EventSystem::CastAll(UIProbe::PointOf("UIHome/Battle"), hits);
    return !hits.empty() && hits.front().Target->GetTransform().IsChildOf(button->GetTransform());
}

void LockstepGame::RunScript(std::string_view source) {
    InjectorFactory::Get<LuaManager>().State().DoString(source);
}

void LockstepGame::StartStage(int stageId) {
    RunScript(fmt::format("Battle.Start({0})", stageId));
}

// Health of 1 or less is left alone, so that an entity already at 0 is not brought back to 1.
void LockstepGame::Weaken(EntityType type) {
    for (const Entity* entity : InjectorFactory::Get<EntityManager>().GetEntityGroup(type))
        if (EntityHealth* health = entity->GetEntityHealth(); health && health->CurHP() > 1)
            health->SetCurHP(1);
}

void LockstepGame::DriveUntil(const std::function<bool()>& condition, bool hurry) {
    Driver driver;
    RunUntil(
        [&] {
            // An error ends the drive as well, to be thrown below at once and not after 1200
            // seconds of waiting.
            if (condition() || !m_Log.Errors().empty())
                return true;
            if (hurry)
                Weaken(EntityType::Enemy);
            driver.Step();
            return false;
        },
        "the battle to go on", /*seconds=*/1200);
    // The driver lets go before the throw, so its input is released either way.
    driver.LetGo();
    if (!m_Log.Errors().empty())
        throw std::runtime_error(fmt::format("Errors:\n{0}", fmt::join(m_Log.Errors(), "\n")));
}

void LockstepGame::DriveToTheOutcome(bool hurry) {
    DriveUntil(ShowsOutcome, hurry);
}

void LockstepGame::DriveToADefeat() {
    DriveUntil([] { return Battle().CurrentLevel() > 0; }, /*hurry=*/true);
    // The end is reckoned when the lambda is made, after the first level has begun: four seconds
    // of game time from there.
    DriveUntil([end = Time::GameTime() + 4] { return Time::GameTime() > end; }, /*hurry=*/false);
    RunUntil(
        [] {
            const EntityManager::Entities& team =
                InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Hero);
            // The first of the team dies on every 30th frame until the defeat shows, while the
            // offer of a rebirth is closed whenever it comes up.
            if (!team.empty() && Time::FrameCount() % 30 == 0)
                team.front()->Die(nullptr);
            TryClick("UIReBornPlayerDialog/Window/Close");
            return ShowsOutcome();
        },
        "the defeat");
}

bool LockstepGame::ShowsOutcome() {
    return UIManager::GetUI("prefab_UIGameResultDialog") || UIManager::GetUI("prefab_UIGameDefeatedDialog");
}

void LockstepGame::GoHomeFromTheOutcome() {
    Tap(UIManager::GetUI("prefab_UIGameResultDialog") ? "Window/Collect" : "Window/Home");
    // Dialogs wait their turn there.
    for (int calm = 0; calm < 10; ++calm)
        RunUntil(
            [&calm] {
                // Ten looks in a row have to find the home screen; a miss sets the count back to
                // 0. The frame is advanced here because RunUntil runs none when its condition
                // holds at once.
                if (IsAtHome()) {
                    Loop::Advance();
                    return true;
                }
                calm = 0;
                // Escape is pressed only with the home panel there and a dialog on its stack.
                if (UIManager::GetUI("prefab_UIHome") && UIManager::StackMgr().ListDialog().size() > 0)
                    UIProbe::PressKey(Key::Escape);
                return false;
            },
            "the home screen");
}

// Open requests are answered first. The gate opens so that no thread is stuck in it while the
// server stops, and closes before the restart so that the next connection is held.
void LockstepGame::DropSession() {
    Exchange();
    SetHolding(false);
    m_Server->Stop();
    SetHolding(true);
    m_Server->Start();
    PumpUntil([] { return !IsConnected(); });
}

// Runs on the server's threads. Targets of digits alone, such as "1145", and "connect" are held;
// others, such as "AssetbundleInfo", pass at once. The echo passes too, and is not counted.
void LockstepGame::HoldRequest(const std::string& target) {
    const bool isMessage = target.find_first_not_of("0123456789") == std::string::npos;
    if (target == std::to_string(EchoOpCode) || (!isMessage && target != "connect"))
        return;
    std::unique_lock lock(m_Lock);
    m_HasRequest = true;
    m_HoldEnded.wait(lock, [this] { return !m_Holds; });
    ++m_Passed;
}

// The count is read under the same lock that moves the gate, so it fits the moment of the change.
int LockstepGame::SetHolding(bool holds) {
    const std::scoped_lock lock(m_Lock);
    m_Holds = holds;
    m_HoldEnded.notify_all();
    return m_Passed;
}

void LockstepGame::Exchange() {
    const auto isConnecting = [this] {
        return m_Http->IsBusy() || SocketWsClient::Status() == ConnectionStatus::Connecting;
    };
    // What has passed was answered, and an answer can call forth more requests.
    for (int before = -1, passed = SetHolding(false); passed != before || isConnecting(); passed = SetHolding(false)) {
        // Rounds go on until one lets nothing new through. With counts of 4, 6 and 6 there are two
        // rounds: the first because -1 differs from 4, the second because 6 does.
        before = passed;
        PumpUntil([&] { return !isConnecting(); });
        // Without a connection no echo can come, so the loop's condition decides whether to go on.
        if (!IsConnected())
            continue;
        m_HasEcho = false;
        // The server doesn't know the opcode either, so the reply is prepared before the echo is
        // sent.
        m_Server->Misbehave(EchoOpCode, {.What = Fault::Replace, .Bytes = Protocol::Frame{EchoOpCode}.ToBytes()});
        Network().SendSocketMessage(EchoOpCode, std::string(), /*timeoutSecs=*/0);
        // A lost connection ends the wait too, or it would last until the pump gives up.
        PumpUntil([this] { return m_HasEcho || !IsConnected(); });
    }
    SetHolding(true);
    // Noted last, so that what was sent during the exchange doesn't call for another.
    m_Answered = BasePeer::LastRequestId();
}

// Only the network is executed here, so game time and frame number stand still however long the
// server takes. The limit of 60 seconds is by the wall clock, and the short sleep leaves the
// server's threads time to work.
void LockstepGame::PumpUntil(const std::function<bool()>& condition) {
    for (const auto end = std::chrono::steady_clock::now() + 60s; !condition(); Network().Execute(0)) {
        if (std::chrono::steady_clock::now() > end)
            throw std::runtime_error("The server doesn't answer");
        std::this_thread::sleep_for(50us);
    }
}
