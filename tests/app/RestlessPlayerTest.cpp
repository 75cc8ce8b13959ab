// A player who does anything at any moment, on a slow disk and a bad line. A seed always plays the same session.
// For more seeds than the few of every run:  TARN_SEEDS=100-199 test_app --gtest_filter='*RestlessPlayer*'

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/modes/HookManager.h"
#include "battle/state/BattleManager.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "combat/roguelike/SkillManager.h"
#include "engine/assets/AssetBundle.h"
#include "engine/core/Loop.h"
#include "engine/core/System.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UIProbe.h"
#include "engine/window/Screen.h"
#include "framework/core/InjectorFactory.h"
#include "framework/ui/UIManager.h"
#include "framework/ui/UIStackManager.h"
#include "framework/util/AppConst.h"
#include "protocol/ErrorConstants.h"
#include "protocol/OpCodes.h"
#include "shell/session/GameClient.h"
#include "tests/app/LockstepGame.h"
#include "tests/support/game/Driver.h"

#include <fmt/ranges.h>

#include <csignal>
#include <deque>
#include <random>
#include <ranges>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/common_interface_defs.h>
#endif

using namespace Engine;
using namespace LumoFramework;
using Protocol::OpCodes;

namespace {

// In seconds of the game's unscaled time.
/// A session lasts until it has been in every mode, and at least so long.
constexpr float ShortestSession = 900;
// Between ShortestSession and this, Play sends the player by script into the modes that chance has
// missed.
constexpr float LongestSession = 6000;
/// After so long away the line becomes good and the player tries to get home, for which there is so much more time.
constexpr float LongestTrip = 120;
// Added to LongestTrip, so Check gives up 120 + 600 = 720 seconds after the player was last seen
// at home.
constexpr float LongestWayHome = 600;
/// Loads and sequences may take so long; what lasts longer is stuck.
constexpr float Patience = 20;

/// Beside the values of `StageType`.
constexpr int IdleMode = -1;

// Watch holds the team to this outside the idle mode alone; while AppConst::IsHooking is set, the
// tanks aren't counted.
constexpr int LargestTeam = 3;
/// These open from the home screen alone.
constexpr const char* HomeScreens[] = {"prefab_UIChapterMap", "prefab_UIDungeonTianFu", "prefab_UITanks",
                                       "prefab_UISettings", "prefab_UIWorldPass"};
/// No door leads on under these.
constexpr const char* PausingDialogs[] = {"prefab_UIGamePauseDialog", "prefab_EnsureRetureHome",
                                          "prefab_UIInGameRandomSkillDialog"};

/// The last things that the player did, for a failure and also for a crash.
class Diary {
public:
    // Keeps 100 lines: the 101st pushes out the oldest, so a long session takes no more memory
    // than a short one.
    static void Write(std::string line) {
        s_Lines.push_back(fmt::format("{0:8.2f} {1}", Time::RealTime(), line));
        if (s_Lines.size() > 100)
            s_Lines.pop_front();
    }

    static void Print() { fmt::print(stderr, "The last actions:\n{0}\n", fmt::join(s_Lines, "\n")); }

    static void PrintAtACrash() {
#ifdef __SANITIZE_ADDRESS__
        // The sanitizer handles the deadly signals itself and calls this before it ends the
        // process. Handlers of our own would take the place of its report.
        __sanitizer_set_death_callback(Print);
#else
        for (const int crash : {SIGSEGV, SIGABRT, SIGFPE})
            std::signal(crash, [](int signal) {
                // The default action has to be back before the signal is raised again. Otherwise
                // the raise would lead into this handler once more, and the process wouldn't end
                // with the status of the crash.
                std::signal(signal, SIG_DFL);
                Print();
                std::raise(signal);
            });
#endif
    }

private:
    // Static, since a signal handler gets no object to work on. The lines therefore outlast a
    // test, and the next one in the same process writes on below them.
    static inline std::deque<std::string> s_Lines;
};

// The object that a touch at the point would reach, or null if the point is off the screen,
// nothing is hit, or the hit leads to no handler for clicks, presses or drags.
SceneObject* HearerAt(Vec2 point) {
    std::vector<PointerHit> hits;
    // Clamping leaves a point as it is only if it lies on the screen, edges included. With a width
    // of 1000, an x of 1003 becomes 1000 and differs, so nothing is cast.
    if (glm::clamp(point, Vec2(0), Screen::Size()) == point)
        EventSystem::CastAll(point, hits);
    // Only the first hit is asked. What lies behind it isn't found, even if the first has no
    // handler.
    return hits.empty() ? nullptr
                        : EventSystem::FindHandler<PointerClickHandler, PointerDownHandler, DragHandler>(
                              hits.front().Target.Get());
}

/// The one thing that the player never touches.
bool QuitsAt(Vec2 point) {
    // Check fails as soon as the game wants to quit, so TapAt, Swipe, LoseTheFocus and
    // TouchTwoThings ask here before they touch a point.
    const SceneObject* hearer = HearerAt(point);
    return hearer && hearer->Name() == "Quit";
}

/// Everything on the screen that would hear a touch, by its path, with a point at which it does.
std::map<std::string, Vec2> Touchables() {
    // The rectangles are read right after this. Without it they could be those from before the
    // last change, and the points would lie beside what is drawn.
    UIComponent::UpdateLayout();
    std::vector<Vec2> points;
    for (Canvas* canvas : Canvas::InOrder())
        for (const Canvas::Element& element : canvas->Elements())
            if (const auto* rect = RectTransform::Of(&element.Drawn->GetTransform()); rect && element.TakesTouches)
                points.push_back(RectTransform::WorldToScreen(rect->TransformPoint({rect->GetRect().Center(), 0}),
                                                              canvas->EventCamera()));
    // The first point for a path stays, so two drawn elements with the same hearer give one entry.
    // The map sorts by path, so which entry a draw falls on depends on names and not on addresses,
    // and a seed repeats its session.
    std::map<std::string, Vec2> found;
    for (const Vec2& point : points)
        if (const SceneObject* hearer = HearerAt(point))
            found.emplace(hearer->Path(), point);
    return found;
}

bool IsAnyOpen(std::span<const char* const> panels) {
    return std::ranges::any_of(panels, [](const char* panel) { return UIManager::GetUI(panel); });
}

// Counts the levels and not the kinds: a skill learned twice and another learned once give 3.
// Watch needs this to see a second pick of a known skill.
int LearnedSkills() {
    int sum = 0;
    for (const auto& [skillId, count] : InjectorFactory::Get<SkillManager>().GetLearnedSkill())
        sum += count;
    return sum;
}

/// Those of one stack that can be seen.
std::vector<std::string> NamesOf(const UIStackManager::Stack& stack) {
    std::vector<std::string> names;
    // A handle can be empty, so it is tested before its object is asked.
    for (const Handle<UIBase>& panel : stack)
        if (panel && panel->GetObject().ActiveInHierarchy())
            names.push_back(panel->UIName());
    return names;
}

// Play takes turns between Act, which does one thing, and Check, which fails the test. Watch runs
// in each frame drawn in between and only notes what it sees, in m_Fault and m_SymptomsSince, for
// the next Check to read. What happens by chance is drawn from m_Chance.
class RestlessPlayer : public LockstepGame, public testing::WithParamInterface<int> {
protected:
    void Play(bool tutorial) {
        m_Chance.seed(GetParam());
        StartInLockstep(GetParam(), tutorial);
        // Two loads in three get no lag, the third one between 0 and m_SlowestLoad frames. The 1
        // is needed because Below can't take 0, which is a value that ChangeMood may choose. The
        // lag shares m_Chance with the player, so the order of loads is part of what a seed
        // repeats.
        AssetBundleRequest::SetLag([this] { return OneIn(3) ? Below(m_SlowestLoad + 1) : 0; });
        RunUntil([] { return IsAtHome() || GameNode::MainHero(); }, "the start");
        // Added after the start has been reached, so that the loading before it raises no symptom.
        Loop::Add(Phase::Draw, [this] { Watch(); });

        // The trip is counted from here even if the session starts in a battle, where the player
        // hasn't been at home yet.
        const float start = m_LastAtHome = Time::RealTime();
        // Three things must hold at once for the end: the 900 seconds are over, no mode is left to
        // see, and the player is at home.
        for (float played = 0; played < ShortestSession || !m_ModesToSee.empty() || !IsAtHome();
             played = Time::RealTime() - start) {
            // Takes the mode with the lowest number first, so the idle mode, -1, comes before the
            // others. Only Watch strikes a mode off, once its battle is on the screen; if the
            // start fails, the same script runs again on a later turn at home.
            if (played > ShortestSession && !m_ModesToSee.empty() && IsAtHome()) { // chance has passed these by
                Diary::Write(m_ModesToSee.begin()->second);
                RunScript(m_ModesToSee.begin()->second);
                // Leaves the server one round of answers before the player acts again.
                Wait(m_AnswerEvery);
            }
            Act();
            Check();
            if (played > LongestSession)
                Fail(fmt::format("Never got into the mode {0}", m_ModesToSee.begin()->first));
        }
        // Check looks at the reports only on a return after more than 5 seconds away, so the last
        // short trips are looked at here.
        CheckReports();
    }

private:
    // The limit must not be 0. The remainder gives the same draw with each standard library, which
    // the distributions of <random> don't promise.
    unsigned Below(unsigned limit) { return static_cast<unsigned>(m_Chance() % limit); }
    // OneIn(1) always holds, since Below(1) can only be 0.
    bool OneIn(unsigned cases) { return Below(cases) == 0; }
    // A value that is listed more than once is likelier by as much: {0, 0, 0, 4, 12} gives 0 in
    // three cases of five. The list must not be empty.
    template <class T>
    T AnyOf(std::initializer_list<T> choices) {
        return choices.begin()[Below(choices.size())];
    }
    // Whole pixels from 0 to one less than the size, so the point lies on the screen.
    Vec2 AnyPoint() {
        const auto x = static_cast<float>(Below(Screen::Width()));
        return {x, Below(Screen::Height())};
    }

    bool IsHomesick() const { return Time::RealTime() > m_LastAtHome + LongestTrip; }

    // One action for each call. Driving and leaving in a hurry return early, without the wait at
    // the end.
    void Act() {
        if (IsHomesick()) {
            // Done again at each action of a homesick player. The mood and the line can't get
            // worse meanwhile, as ChangeMood and TroubleTheLine stand in the other branches.
            m_Server->Behave();
            m_AnswerEvery = 6;
            m_Calm = 20;
            Weaken(EntityType::Enemy);
        } else if (OneIn(60)) {
            ChangeMood();
        } else if (OneIn(40)) {
            TroubleTheLine();
        }

        // With a calm of 10, nine actions in ten drive. With 1 none does, as OneIn(1) always
        // holds, and the tank is left to itself.
        if (GameNode::MainHero() && !GameLogic::Paused() && !OneIn(m_Calm))
            return Drive();
        // Driving keeps its touch from one call to the next, so it has to be lifted before another
        // finger goes anywhere.
        m_Driver.LetGo();
        if (IsAtHome() && OneIn(8))
            return LeaveInAHurry();
        // Of 20 cases, 3 touch two things, 10 touch one, 3 press back, 1 goes to the background, 1
        // loses the focus and 2 swipe.
        const unsigned what = Below(20);
        if (what < 3)
            TouchTwoThings();
        else if (what < 13)
            TouchSomething();
        else if (what < 16)
            PressBack();
        else if (what < 17)
            GoToTheBackground();
        else if (what < 18)
            LoseTheFocus();
        else
            Swipe(AnyPoint());
        // In two cases of eight there is no frame in between, and the next action meets the screen
        // just as this one left it.
        Wait(AnyOf({0, 0, 1, 2, 5, 12, 30, 60}));
    }

    void Wait(int frames) {
        for (int frame = 0; frame < frames; ++frame)
            Loop::Advance();
    }

    /// Luck in the fight is part of the mood, so that short trips meet every kind of end.
    void ChangeMood() {
        m_Calm = AnyOf({1, 3, 10, 40});
        m_SlowestLoad = AnyOf({0, 5, 40, 120});
        m_AnswerEvery = AnyOf({1, 6, 40, 200});
        // Enemy stands twice, so the enemies are weak in half of the moods and the tanks in a
        // quarter.
        m_Weakened = AnyOf({EntityType::Enemy, EntityType::Enemy, EntityType::Hero, EntityType::Unknown});
        Diary::Write(fmt::format("calm {0}, loads up to {1} frames late, answers every {2} frames, weak type {3}",
                                 m_Calm, m_SlowestLoad, m_AnswerEvery, static_cast<int>(m_Weakened)));
    }

    void TroubleTheLine() {
        if (OneIn(2)) {
            const int refusals = AnyOf({0, 0, 0, 4, 12});
            Diary::Write(fmt::format("the session drops, {0} logins are refused", refusals));
            // Set before the session drops, so that the first login after it already meets the
            // refusals.
            m_Server->Misbehave(OpCodes::CS_LOGIN_MSG, {.What = Fault::Refuse, .Times = refusals});
            return DropSession();
        }
        const int opCode = AnyOf({OpCodes::CS_CHALLENGE_MSG, OpCodes::CS_BATTLE_REPORT_MSG, OpCodes::CS_HOOK_SHOW_MSG,
                                  OpCodes::CS_ARENA_CHALLENGE_MSG, OpCodes::CS_ARENA_REPORT_MSG, OpCodes::CS_PAY_MSG});
        const Fault::Kind kind = AnyOf({Fault::Close, Fault::Withhold, Fault::ErrorNotice, Fault::NotLoggedIn});
        Diary::Write(fmt::format("the next {0} meets the fault {1}", opCode, static_cast<int>(kind)));
        // Nothing happens yet: the fault waits for the next message of this kind, which may come
        // much later or not at all.
        m_Server->Misbehave(opCode, {.What = kind, .Times = 1, .ErrorId = Protocol::ErrorConstants::PARAM_ERROE});
    }

    void Drive() {
        // Repeated at each call, since enemies may have arrived after the last one.
        Weaken(m_Weakened);
        // One to ten steps. A pause ends them early, because a dialog may have opened that wants a
        // touch instead.
        for (unsigned steps = 1 + Below(10); steps > 0 && !GameLogic::Paused(); --steps)
            m_Driver.Step();
        if (IsAtTheDoor() && OneIn(2)) {
            PressBack(); // the tanks still roll
            Wait(AnyOf({1, 20, 60}));
        }
    }

    // Measured along z alone, so a tank that is already past the door counts too. With the door at
    // 10 and the tank at 9.8, 0.2 is left, which is below 0.3.
    static bool IsAtTheDoor() {
        constexpr float Reach = 0.3f;
        const SceneObject* door = GameNode::GetTeleport();
        const Transform* hero = GameNode::MainHero();
        return door && hero && Battle().LevelFinish() && door->GetTransform().Position().z - hero->Position().z < Reach;
    }

    /// Two fingers come down and are lifted in the same frames.
    void TouchTwoThings() {
        const std::map<std::string, Vec2> touchables = Touchables();
        std::vector<std::string> chosen;
        // Gives fewer than two if the screen has fewer. The quit button is taken out only
        // afterwards, so one finger or none may remain.
        std::ranges::sample(std::views::keys(touchables), std::back_inserter(chosen), 2, m_Chance);
        std::erase_if(chosen, [&](const std::string& path) { return QuitsAt(touchables.at(path)); });
        Diary::Write(fmt::format("touches {0} at once", fmt::join(chosen, " and ")));
        for (const bool down : {true, false}) {
            for (int finger = 0; finger < std::ssize(chosen); ++finger)
                Input::FeedTouch(finger, touchables.at(chosen[finger]), down);
            Loop::Advance();
        }
    }

    /// With a finger on the screen.
    void LoseTheFocus() {
        const Vec2 point = AnyPoint();
        if (QuitsAt(point))
            return;
        Diary::Write("loses the focus");
        UIProbe::Press(point);
        // Takes the place of lifting the finger: the touch is cancelled, and no release follows.
        Input::FeedCancel();
        Scene::NotifyFocus(false);
        Wait(AnyOf({1, 30}));
        Scene::NotifyFocus(true);
    }

    /// Is off to the next battle before the screen that was asked for has loaded.
    void LeaveInAHurry() {
        TouchSomething();
        // The touch may itself have led away from home, and then there is no battle button to
        // press.
        if (!IsAtHome())
            return;
        Diary::Write("goes to battle at once");
        UIProbe::ClickAt(UIProbe::PointOf("UIHome/Battle"));
    }

    /// What was touched less often is likelier.
    void TouchSomething() {
        const std::map<std::string, Vec2> touchables = Touchables();
        // One touch in twenty goes to a random point even if there is something to touch, so that
        // places without a hearer get their taps too.
        if (touchables.empty() || OneIn(20)) {
            const Vec2 point = AnyPoint();
            Diary::Write(fmt::format("taps at {0}, {1}", point.x, point.y));
            return TapAt(point);
        }
        // Each draws a lot from 10 to 109, times one more than its touches so far, and the lowest
        // wins. One never touched with the lot 50 beats one touched nine times, which has at least
        // 10 * 10 = 100. The first lot is always below ~0u, so something is chosen.
        auto chosen = touchables.end();
        unsigned least = ~0u;
        for (auto each = touchables.begin(); each != touchables.end(); ++each)
            if (const unsigned lot = (1 + m_Touches[each->first]) * (10 + Below(100)); lot < least)
                std::tie(least, chosen) = std::pair(lot, each);
        ++m_Touches[chosen->first];
        if (OneIn(3) && EventSystem::FindHandler<DragHandler>(HearerAt(chosen->second)))
            return Swipe(chosen->second);
        // One tap in six is doubled. The second goes to the same point, whatever lies there by
        // then, so TapAt asks for the quit button again.
        for (int times = OneIn(6) ? 2 : 1; times > 0; --times) {
            Diary::Write("taps " + chosen->first);
            TapAt(chosen->second);
        }
    }

    static void TapAt(Vec2 point) {
        if (!QuitsAt(point))
            UIProbe::ClickAt(point);
    }

    static void PressBack() {
        Diary::Write("presses the back key");
        UIProbe::PressKey(Key::Escape);
    }

    void GoToTheBackground() {
        Diary::Write("goes to the background");
        // The focus goes before the game is in the background and comes back after it, so the two
        // calls are undone in reverse order.
        Scene::NotifyFocus(false);
        Scene::NotifyBackground(true);
        Wait(AnyOf({0, 1, 90}));
        Scene::NotifyBackground(false);
        Scene::NotifyFocus(true);
        // The first frame after the return is a long one, a third of a second.
        Loop::Advance(1.0f / 3);
    }

    /// Steers, scrolls or drags, whichever lies under the finger.
    void Swipe(Vec2 from) {
        const Vec2 to = AnyPoint();
        if (QuitsAt(from))
            return;
        Diary::Write(fmt::format("swipes from {0}, {1} to {2}, {3}", from.x, from.y, to.x, to.y));
        UIProbe::Press(from);
        // A short move first, then longer ones: from 0 to 200 the finger passes 20, 100 and 200.
        for (const float part : {0.1f, 0.5f, 1.0f})
            UIProbe::MoveTo(glm::mix(from, to, part));
        // The back key comes while the finger is still down, so a panel may close under a drag.
        if (OneIn(4))
            PressBack();
        Wait(AnyOf({0, 10, 60}));
        UIProbe::LetGo();
    }

    /// After every frame: notes where the player is, and since when anything looks wrong.
    void Watch() {
        const BattleManager& battle = Battle();
        const UIStackManager& panels = UIManager::StackMgr();
        const bool showsHome = UIManager::GetUI("prefab_UIHome");
        const bool hasEntities = InjectorFactory::Get<EntityManager>().EntityCount() > 0;
        const bool isCovered = GameNode::GetUILoadingDialog()->GetObject().ActiveSelf();
        const bool showsDialog = !NamesOf(panels.ListDialog()).empty() || !NamesOf(panels.ListGuide()).empty() ||
                                 !NamesOf(panels.ListTips()).empty();
        if (hasEntities && !showsHome && !isCovered) {
            // The idle mode has no stage type of its own here, so IsHooking is asked first and the
            // stage type counts only without it.
            const int mode = AppConst::IsHooking ? IdleMode : static_cast<int>(battle.CurrentStageType());
            m_ModesToSee.erase(mode);
            if (const std::pair place(mode, battle.CurrentLevel()); std::exchange(m_Place, place) != place)
                Diary::Write(fmt::format("is in mode {0}, level {1}", place.first, place.second));
        }

        const int skills = LearnedSkills(), level = battle.CurrentLevel();
        // Compared with the frame before: from 4 to 5 is one pick, from 4 to 6 is a fault. A drop
        // at the start of a new battle is none.
        if (skills > std::exchange(m_Skills, skills) + 1)
            m_Fault = "One pick has taught two skills";
        // m_WasInDialog must still be that of the frame before, as the dialog may be gone once the
        // cover shows. So this has to come before the line that renews it.
        if (isCovered && !m_WasCovered)
            m_HasSweptDialog = m_WasInDialog;
        m_WasCovered = isCovered;
        m_WasInDialog = IsAnyOpen(PausingDialogs);
        // The exchange runs in each frame, whatever the flag says, so m_Level keeps up. The flag
        // holds until the cover next closes, so it still tells of this change of level when the
        // number rises under the cover.
        if (level > std::exchange(m_Level, level) && m_HasSweptDialog)
            m_Fault = "The next level has swept a dialog away";
        if (hasEntities && !showsHome && !isCovered && IsAnyOpen(HomeScreens))
            m_Fault = "A screen of home has opened over the battle";
        if (!AppConst::IsHooking &&
            InjectorFactory::Get<EntityManager>().GetSelfGroupCount(EntityType::Hero) > LargestTeam)
            m_Fault = "There are too many tanks";

        // Each of these may show for a moment in a sound game, while something loads or an answer
        // is on its way. So they aren't faults at once, but only after Patience.
        const std::pair<const char*, bool> symptoms[] = {
            {"The cover stays on", isCovered},
            // Till the answer to the report, the field stands still.
            {"Time stands, and nothing on the screen says why",
             Time::TimeScale() == 0 && !showsDialog && (showsHome || !battle.IsBattleOver())},
            {"Time runs at the wrong speed", Time::TimeScale() != 0 && Time::TimeScale() != 1 && showsHome},
            {"The client has stopped trying to log in, and doesn't say so",
             !GameClient::IsReConnect && !UIManager::GetUI("prefab_UIReloginTip")},
            {"The idle mode is on under the home screen", showsHome && InjectorFactory::Get<HookManager>().hooking},
            {"A battle goes on under the home screen", showsHome && hasEntities},
            {"There is neither a battle nor a home screen", !showsHome && !GameNode::Astar() && !showsDialog},
        };
        // A symptom that goes away for a single frame starts anew. Seen without a break since 100,
        // it fails a Check after 120; gone at 110 and back at 111, only one after 131.
        for (const auto& [symptom, shows] : symptoms) {
            if (!shows)
                m_SymptomsSince.erase(symptom);
            else if (m_SymptomsSince.try_emplace(symptom, Time::RealTime()).second)
                Diary::Write(fmt::format("(for now: {0})", symptom));
        }
    }

    void Check() {
        std::vector<std::string> errors = m_Log.Errors();
        // "The idle mode has stopped": how it notes an enemy that arrives too late, and is sent back.
        std::erase_if(errors, [](const std::string& error) { return error.starts_with("挂机停止了"); });
        if (!errors.empty())
            Fail(fmt::format("Errors:\n{0}", fmt::join(errors, "\n")));
        // The errors are gone from here on, so the next Check sees only new ones.
        m_Log.Clear();
        if (!m_Fault.empty())
            Fail(m_Fault);
        if (System::IsQuitRequested())
            Fail("The game wants to quit");
        for (const auto& [symptom, since] : m_SymptomsSince)
            if (Time::RealTime() > since + Patience)
                Fail(fmt::format("{0}, since {1:.2f}", symptom, since));
        if (IsAtHome()) {
            // More than 5 seconds since the last sight of home means that the player has been
            // away. The exchange renews the time in either case.
            if (Time::RealTime() > std::exchange(m_LastAtHome, Time::RealTime()) + 5)
                CheckReports();
        } else if (Time::RealTime() > m_LastAtHome + LongestTrip + LongestWayHome) {
            Fail("There is no way home");
        }
    }

    /// Between two reports lies the start of a battle. Only one that may have been lost comes again, once and
    /// unchanged.
    void CheckReports() {
        for (const auto& [start, report] : {std::pair(OpCodes::CS_CHALLENGE_MSG, OpCodes::CS_BATTLE_REPORT_MSG),
                                            {OpCodes::CS_ARENA_CHALLENGE_MSG, OpCodes::CS_ARENA_REPORT_MSG}}) {
            // A start followed by two equal reports passes. A third is compared with the emptied
            // text and fails, as does a report that differs, or one before any start.
            bool isRunning = false;
            std::string repeatable;
            for (const DevServer::Request& request : m_Server->Requests()) {
                isRunning |= request.Target == std::to_string(start);
                if (request.Target != std::to_string(report))
                    continue;
                if (std::exchange(isRunning, false))
                    repeatable = request.Bytes;
                else if (request.Bytes != std::exchange(repeatable, ""))
                    Fail(fmt::format("A second report {0} was sent", report));
            }
        }
    }

    // Throws, so that it ends the session from any depth of calls; GoogleTest turns the exception
    // into a failure. Watch, which runs inside the loop, leaves a note in m_Fault instead of
    // calling this.
    [[noreturn]] void Fail(std::string_view finding) {
        for (const Entity* entity : InjectorFactory::Get<EntityManager>().GetAllEntity())
            Diary::Write(fmt::format("{0} stands at {1:.1f}, {2:.1f}", entity->GetObject().Path(),
                                     entity->GetTransform().Position().x, entity->GetTransform().Position().z));
        Diary::Write(fmt::format("mode and level: {0}", m_Place));
        Diary::Print();
        const UIStackManager& panels = UIManager::StackMgr();
        throw std::runtime_error(
            fmt::format("Seed {0}, at {1:.2f}: {2}\nPause count {3}; panels {4} {5} {6} {7} {8}\nOn the screen: {9}",
                        GetParam(), Time::RealTime(), finding, GameLogic::bPause, NamesOf(panels.ListMain()),
                        NamesOf(panels.ListDialog()), NamesOf(panels.ListTips()), NamesOf(panels.ListToast()),
                        NamesOf(panels.ListGuide()), fmt::join(UIProbe::Texts(), " | ")));
    }

    // The lag of the loads draws from it too. One draw more or less anywhere changes the rest of
    // the session for the same seed.
    std::mt19937 m_Chance;
    Driver m_Driver;

    // The mood.
    /// In a running battle, one in so many actions is something else than driving.
    unsigned m_Calm = 10;
    /// In frames.
    unsigned m_SlowestLoad = 40;
    /// These fall at the first hit.
    EntityType m_Weakened = EntityType::Enemy;

    // By the path of the hearer, over the whole session.
    std::map<std::string, unsigned> m_Touches;
    /// With the script that enters each.
    std::map<int, std::string> m_ModesToSee{
        {IdleMode, "Battle.StartIdle()"}, {1, "Battle.Start(10102)"},
        {2, "Battle.Start(20101)"},       {3, "Battle.Start(30101)"},
        {4, "Battle.Start(40101)"},       {5, "Battle.Start(50101)"},
        {6, "Battle.Start(60101)"},       {7, "Battle.Start(70101)"},
        {8, "ArenaModel.Enter()"},        {9, "Battle.Start(90102, TankModel.OneToTry())"},
        {10, "Battle.Start(100101)"}};
    /// The mode and the level.
    std::pair<int, int> m_Place{0, -1};
    // Renewed in Check, so once for each action and not for each frame.
    float m_LastAtHome = 0;
    /// What is wrong from its first frame on.
    std::string_view m_Fault;
    // In the frame before.
    int m_Skills = 0;
    int m_Level = 0;
    bool m_WasInDialog = false;
    bool m_WasCovered = false;
    /// The cover closed over a dialog.
    bool m_HasSweptDialog = false;
    // When each began to show. The keys point to the literals in Watch, which outlive the map.
    std::map<std::string_view, float> m_SymptomsSince;
};

TEST_P(RestlessPlayer, NeverBreaksTheGame) {
    Diary::PrintAtACrash();
    // Seeds that 3 divides, such as 3 and 6, begin with the tutorial.
    Play(/*tutorial=*/GetParam() % 3 == 0);
}

INSTANTIATE_TEST_SUITE_P(Seed, RestlessPlayer, Seeds(1, 3), testing::PrintToStringParamName());

} // namespace
