/*
 * Takes an MVCSContext from Start() to Release(), then calls framework types by name as scripts
 * do. Start() registers the modules and maps the commands, and the rest follows over later frames:
 * HotUpdate() asks for the manifest, whose arrival leads to the modules' Init() and to
 * PostCommand(). Each hook writes its name into steps, so the test can compare the whole order.
 */
#include "engine/core/Loop.h"
#include "framework/FrameworkTypes.h"
#include "framework/context/MVCSContext.h"
#include "framework/resources/ResourceSignals.h"
#include "framework/timers/TimersManager.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestContent.h"

#include <gmock/gmock.h>

#include <thread>

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;

namespace {

std::vector<std::string> steps;

struct OwnModule : IModule {
    void Init() override { steps.push_back("Init"); }
    void Shut() override { steps.push_back("Shut"); }
};

struct Context : MVCSContext {
    using MVCSContext::MVCSContext;

    void InitMVC(SceneObject* root) override {
        // Each centre is built from those before it, so the channel comes first and the controller
        // centre, which takes all three, comes last.
        m_Channel = &CommandChannel::GetInstance();
        m_ModelCenter = InjectorFactory::ToSingleton<BaseModelCenter>(*m_Channel);
        m_ViewCenter = InjectorFactory::ToSingleton<BaseViewCenter>(*m_Channel, root);
        m_ControllerCenter =
            InjectorFactory::ToSingleton<BaseControllerCenter>(*m_Channel, *m_ModelCenter, *m_ViewCenter);
    }
    void RegisterManagers(SceneObject* root) override {
        MVCSContext::RegisterManagers(root);
        // The base class registers its own modules first, so OwnModule ends up last in the list of
        // names.
        m_ControllerCenter->Registered<OwnModule>();
    }
    void MapToCommand() override { steps.push_back("MapToCommand"); }
    void HotUpdate() override {
        // GetBundleName can answer only once the map of assets to bundles is loaded. If
        // HotUpdate() came too early, the other text would land in steps and fail the comparison.
        steps.push_back(m_ResourceMgr->GetBundleName("bytes_Note") ? "HotUpdate" : "HotUpdate without the map");
        // Listening comes before the request, so that an answer cannot go by unheard.
        ListenToManifest();
        m_ResourceMgr->InitManifest();
    }
    void PostCommand() override { steps.push_back("PostCommand"); }
};

TEST(Context, RegistersLaunchesInitialisesAndReleasesInOrder) {
    TestContent content;
    content.Add("bundles/notes/Note.txt", "hello").Pack();
    const LogCapture log;
    Context context(&SceneObject::Create("Root"));
    context.Start();

    std::string modules;
    for (const std::string& line : log.Lines(LogLevel::Info))
        if (line.starts_with("Registered module "))
            modules += line.substr(line.rfind(' '));
    EXPECT_EQ(modules,
              " LumoFramework.DownloadManager LumoFramework.TimersManager LumoFramework.ObjectPoolManager"
              " LumoFramework.SoundManager LumoFramework.SceneLoadManager LumoFramework.ResourcesManager"
              " LumoFramework.NetworkManager GuideController LumoFramework.LoomManager LanguageManager OwnModule");
    // Start() returns before the resources are ready, so nothing beyond the mapping of commands
    // has happened yet.
    EXPECT_THAT(steps, ElementsAre("MapToCommand"));

    for (int frame = 0; frame < 20000 && !log.Has("Manifest load success."); ++frame) {
        Loop::Frames();
        // The context is not driven by the loop here, so the test updates it by hand each frame.
        // The short sleep leaves time for loading.
        context.Update(Time::DeltaTime());
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_THAT(steps, ElementsAre("MapToCommand", "HotUpdate", "Init", "PostCommand"));

    steps.clear();
    context.Release();
    // A released context must no longer listen to the manifest, or this post would add more steps
    // after "Shut".
    CommandChannel::GetInstance().PostCommand<ResourceManifestSignal>();
    EXPECT_THAT(steps, ElementsAre("Shut"));
}

// The null stands for the missing instance, as the method is static. Both names must already be
// registered, which is why the test below calls RegisterFrameworkTypes() first.
Value CallStatic(std::string_view type, std::string_view method, const ValueList& arguments) {
    return Type::Find(type)->FindMethod(method)->Call(nullptr, arguments);
}

TEST(Context, ScriptsReachSignalsEventsTimersAndPreferencesByName) {
    RegisterFrameworkTypes();
    std::vector<std::string> heard;
    // One Value is used for adding, removing and looking up, because the callback itself is what
    // identifies the listener or the timer. It records any argument as text: a string as it is, an
    // event by its type name.
    const Value hear = ToValue(Callback<void(Value)>([&](Value value) { heard.push_back(value.ToString()); }));

    CallStatic("LumoFramework.InjectorFactory", "ToSingleton", {"LumoFramework.PlaySFXSignal"});
    Object& signal =
        *CallStatic("LumoFramework.InjectorFactory", "GetInstanceInLua", {"LumoFramework.PlaySFXSignal"}).AsObject();
    CallMethod(signal, "AddListener", ValueList{hear});
    CallMethod(signal, "Dispatch", ValueList{"click"});
    CallMethod(signal, "RemoveListener", ValueList{hear});
    // The listener is gone by now, so this text must not turn up in heard.
    CallMethod(signal, "Dispatch", ValueList{"unheard"});

    CommandChannel& channel = CommandChannel::GetInstance();
    CallMethod(channel.GetEventDispatcher(), "AddListener", ValueList{"Rain", hear});
    CallMethod(channel, "PostEventCommand", ValueList{"Rain"});
    CallMethod(channel.GetEventDispatcher(), "RemoveListener", ValueList{"Rain", hear});
    CallMethod(channel, "PostEventCommand", ValueList{"Rain"});
    EXPECT_THAT(heard, ElementsAre("click", "LumoFramework.TmEvent"));

    CallStatic("LumoFramework.TimersManager", "SetTimer", {0.5, 3, hear});
    // The timer is found by its callback, and the 3 passed to SetTimer comes back as its number of
    // loops.
    EXPECT_EQ(TimersManager::GetTimerByName(ValueAs<Action>(hear))->LoopsCount(), 3u);
    // A key that was not stored gives the text "0" and not an empty value.
    EXPECT_EQ(CallStatic("LumoFramework.UPlayerPrefs", "GetLongString", {"absent"}), Value("0"));
}

} // namespace
