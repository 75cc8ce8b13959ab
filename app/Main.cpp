/*
 * Takes the program from its command line to its exit code. `main` reads the options and turns
 * exceptions into messages and codes; `Run` sets up the state that the whole process shares, in an
 * order that later steps rely on. It then either checks the content or hands over to a `Player`,
 * which loads the first scene, carries out the clicks, advances the frames and shuts the modules
 * down when it is destroyed.
 */
#include "app/Deployment.h"
#include "app/GameRooms.h"
#include "app/GameSetup.h"
#include "app/Options.h"
#include "app/Usage.h"
#include "app/check/ContentCheck.h"
#include "engine/assets/SceneLoader.h"
#include "engine/audio/AudioOutput.h"
#include "engine/core/CrashStack.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/System.h"
#include "engine/core/Time.h"
#include "engine/platform/SignIn.h"
#include "engine/prefs/Preferences.h"
#include "engine/render/Display.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UIProbe.h"
#include "framework/mvc/BaseControllerCenter.h"
#include "framework/util/LoggerHelper.h"
#include "framework/util/ProgressLog.h"
#include "services/device/CommonDeviceUtils.h"

#include <fmt/ranges.h>

#include <csignal>
#include <random>
#include <thread>

using namespace Engine;
using LumoFramework::LoggerHelper;

namespace {

/// One run of the program, from its first scene to its last frame.
class Player {
public:
    // A window brings sound with it, a picture without a window gets an off-screen display, and a
    // plain headless run has neither. When the scene can't be opened the constructor throws, so
    // the destructor's steps don't run.
    explicit Player(const Options& options) : m_Options(options) {
        if (options.HasWindow()) {
            m_Display.emplace(Display::Kind::Window, "Tarn");
            m_Audio.emplace();
        } else if (!options.Shot.empty()) {
            m_Display.emplace(Display::Kind::OffScreen);
        }
        if (!SceneLoader::Load(options.Scene))
            throw std::runtime_error("the scene \"" + options.Scene + "\" can't be opened");
    }

    // The scene hears of the end first, while the modules still exist. Preferences are saved last,
    // so changes made during the two steps before are kept. The sound output goes after that and
    // the display at the very end, in reverse order of the members.
    ~Player() {
        Scene::NotifyQuit();
        // The network's threads must be joined, and the sound sources let go, before the process ends.
        if (auto* modules = LumoFramework::InjectorFactory::Find<LumoFramework::BaseControllerCenter>())
            LoggerHelper::Guard([modules] { modules->Release(); });
        LoggerHelper::Guard(Preferences::Save);
    }

    void Play() {
        for (const std::string& element : m_Options.Clicks)
            ClickWhenPossible(element);
        // Zero means no limit, which is the default with a window; without one it is 3 seconds.
        // The clock starts after the clicks, so waiting for an element doesn't use up the time.
        const float seconds = m_Options.Seconds.value_or(m_Options.HasWindow() ? 0 : 3);
        for (const float start = Time::RealTime();
             !System::IsQuitRequested() && (seconds == 0 || Time::RealTime() < start + seconds);)
            Frame();

        // A run with `Shot` has no window, so the constructor has made the off-screen display that
        // is used here.
        if (!m_Options.Shot.empty())
            m_Display->SavePng(m_Options.Shot);
        if (!m_Options.HasWindow())
            for (const std::string& text : UIProbe::Texts())
                fmt::print("{0}\n", text);
    }

private:
    void Frame() {
        if (m_Options.HasWindow())
            return Loop::Advance(m_Display->NextFrame());
        // Every frame counts the same, so that runs repeat. The game still keeps pace with its server; a demo needn't.
        constexpr std::chrono::duration<float> Length(1.0f / 60);
        // Taken before the frame's work, so that the work counts towards the 1/60 s: after 5 ms of
        // work the thread sleeps for about 11.7 ms, and after 20 ms not at all.
        const auto due = std::chrono::steady_clock::now() + Length;
        Loop::Advance(Length.count());
        // An unset `Seconds` doesn't equal 0, so a demo is held to real time only when the option
        // itself asks for an endless run.
        if (m_Options.Scene == "start" || m_Options.Seconds == 0)
            std::this_thread::sleep_until(due);
    }

    // Tries once before each frame until `Click` no longer throws, since the element may appear
    // only after loading. A quit ends the wait without a click and without an error. After 20
    // seconds the last failure is thrown, with the names that would have worked.
    void ClickWhenPossible(const std::string& element) {
        constexpr float Patience = 20;
        for (const float start = Time::RealTime(); !System::IsQuitRequested(); Frame()) {
            try {
                return UIProbe::Click(element);
            } catch (const std::runtime_error& error) {
                if (Time::RealTime() > start + Patience)
                    throw std::runtime_error(fmt::format("{0}. These can be clicked: {1}", error.what(),
                                                         fmt::join(UIProbe::Controls(), ", ")));
            }
        }
    }

    // Only a reference, so the options must outlive the player.
    const Options& m_Options;
    std::optional<Display> m_Display;
    std::optional<AudioOutput> m_Audio;
};

/// Without one every sign-in is cancelled, and no account can be linked.
void GiveTheDeviceAUser() {
    const std::size_t number = std::hash<std::string>()(CommonDeviceUtils::deviceUtils().GetDeviceID());
    SignIn::Get().SetDeviceUser({.Id = fmt::format("stand-in-{0:x}", number), .Name = "Commander"});
}

int Run(const Options& options) {
    // The handler just asks for the end. The loops see it after the current frame, and the player
    // is destroyed in the usual way, so modules are released and preferences saved.
    for (const int ending : {SIGINT, SIGTERM})
        std::signal(ending, [](int) { System::Quit(); });
    if (!options.Profile.empty())
        System::SetPersistentFolder(options.Profile);
    if (options.Seed)
        Random::MakeRepeatable(*options.Seed);
    else
        Random::Seed(std::random_device()());
    RegisterGameTypes();
    // The check needs the registered types, but no servers, user or modules, so it leaves before
    // they are set up.
    if (options.Check)
        return CheckContent() ? 0 : 1;

    // This comes before `UseServer`, since both write the same server settings and the last one
    // wins.
    Deployment::Apply();
    if (!options.Server.empty())
        UseServer(options.Server);
    GiveTheDeviceAUser();
    InstallGameRooms();
    // The player is a temporary and is destroyed at the end of this statement, so errors logged
    // during the shutdown still count in the exit code below.
    Player(options).Play();
    // Nobody watches a run without a window, so it tells by its exit code.
    return !options.HasWindow() && Log::ErrorCount() > LumoFramework::ProgressLog::Count() ? 1 : 0;
}

} // namespace

int main(int argc, char** argv) {
    PrintStackOnCrash();
    Options options;
    try {
        options = Options::Parse({argv + 1, argv + argc});
    } catch (const std::invalid_argument& error) {
        // Code 2 stands for a command line that can't be read, and 1 for a run that failed.
        fmt::print(stderr, "tarn: {0}; --help lists the options\n", error.what());
        return 2;
    }
    if (options.Help) {
        fmt::print("{0}", Usage);
        return 0;
    }
    try {
        return Run(options);
    } catch (const std::exception& error) {
        fmt::print(stderr, "tarn: {0}\n", error.what());
        return 1;
    }
}
