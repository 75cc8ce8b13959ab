/*
 * Opens, layers and closes the UI panels, passes server answers to them, and hands out sprites. An
 * opening runs from Show, which loads the template, through Create and SetUp, and ends either with
 * the panel in the tables or in Fail. A name stays in OpenningList for that whole time, so each
 * way out must go through EndOpening, and callbacks run only after it because they may open the
 * same name again. CloseUI undoes what an opening took. All the static methods share one State,
 * and Init has to fill it before a panel can open.
 */
#include "framework/ui/UIManager.h"

#include "engine/assets/BuiltIn.h"
#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/network/NetworkManager.h"
#include "framework/network/OpCodeConst.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/signals/ContextSignals.h"
#include "framework/ui/UIStackManager.h"
#include "framework/util/AppConst.h"
#include "framework/util/TextMap.h"
#include "framework/util/ViewConst.h"
#include "protocol/CharacterInfoDetail.pb.h"
#include "protocol/NetDownError.pb.h"

#include <algorithm>
#include <deque>
#include <set>

namespace LumoFramework {

using namespace Engine;

namespace {

// Indexed by the value of UILayer, so the order must match the enum. The paths start at the UI
// root, and Init throws when one isn't there.
constexpr std::string_view LayerPaths[UILayerCount] = {"Canvas/UI_Main_Layer", "Canvas/UI_Dialog_Layer",
                                                       "Canvas/UI_Tips_Layer", "Canvas/UI_Toast_Layer",
                                                       "Canvas/UI_Guide_Layer"};

/// What has asked for a panel whose present opening was given up.
struct LaterAsks {
    std::vector<Action> Asks;
    /// So many of them, from the first on, have been given up as well.
    std::size_t GivenUp = 0;
};

/// What `Init` begins anew.
struct PanelTables {
    struct Open {
        std::string Name;
        /// In opening order.
        std::vector<Handle<UIBase>> Panels;
    };

    // The pointer holds only until the table grows, since the entries lie in a vector. Null means
    // that no panel was ever listed under the name.
    Open* Find(std::string_view name) {
        const auto found = std::ranges::find(OpenUIList, name, &Open::Name);
        return found != OpenUIList.end() ? &*found : nullptr;
    }

    /// In the order of each name's first opening; an entry is never removed.
    std::vector<Open> OpenUIList;
    /// The names whose opening has begun and not ended.
    std::set<std::string, std::less<>> OpenningList;
    /// The callers whom `ShowUIThen` still owes an answer, by the name that is being opened.
    TextMap<std::vector<UIManager::PanelCallback>> Waiting;
    /// Those of `OpenningList` that were given up.
    TextMap<LaterAsks> GivenUp;
    /// In opening order, for the back key.
    std::vector<std::string> OpennedStack;
    UIStackManager StackMgr;
};

// A panel that waits for its turn in HomeAutoOpenList, with the data to open it with.
struct AutoPopData {
    std::string Name;
    ValueList args;
};

// The tables are a base class so that Init can reset them in one assignment and leave the queue,
// the script callback and the sprite caches alone.
struct State : PanelTables {
    bool IsInit = false;
    Handle<Transform> Layers[UILayerCount];
    std::deque<AutoPopData> HomeAutoOpenList;
    UIManager::ResponseCallback LuaAction;

    // By atlas name, then by sprite name. The three caches are never emptied here, so what they
    // hold stays loaded.
    TextMap<TextMap<std::shared_ptr<Sprite>>> SpriteDic;
    TextMap<std::shared_ptr<SpriteAtlas>> AtlasDic;
    TextMap<std::shared_ptr<Sprite>> ResourceSpriteDic;
};

State& Self() {
    return Immortal<State>();
}

// Only the first match goes. A name that is listed twice, for two panels of one kind, stays listed
// once.
template <class T, class Item>
void RemoveFirst(std::vector<T>& list, const Item& item) {
    if (const auto found = std::find(list.begin(), list.end(), item); found != list.end())
        list.erase(found);
}

/// An instance without a parent, under its template's own name.
SceneObject& MakeInstance(const Template& source) {
    SceneObject& object = source.Instantiate(Vec3(0), Quat());
    object.SetName(source.Root().Name());
    return object;
}

// Throws with the missing path, so that a wrong root template shows up in Init and not at a later
// use of the part.
Transform& PartOfRoot(std::string_view path) {
    Transform* part = UIManager::UIRoot->GetTransform().Find(path);
    if (!part)
        throw ContentError(fmt::format("{0} has no \"{1}\"", ViewConst::prefab_UIRoot, path));
    return *part;
}

void MoveToFront(UIBase& panel, Transform* parent, bool keepWorldPlacement) {
    panel.GetTransform().SetParent(parent, keepWorldPlacement);
    // The last sibling is drawn after the others and so lies in front of them.
    panel.GetTransform().SetAsLastSibling();
}

/// What remains to be done when an opening has ended.
struct Owed {
    std::string Name;
    std::vector<UIManager::PanelCallback> Waiting;
    LaterAsks Later;
};

// Removes the entry and returns its value, or an empty value when the name has none.
template <class T>
T Take(TextMap<T>& map, const std::string& name) {
    auto entry = map.extract(name);
    return entry ? std::move(entry.mapped()) : T();
}

/// Frees the name for its next opening.
Owed EndOpening(const std::string& name) {
    // The callers and asks are moved out of the tables, so a new opening of the same name starts
    // with none and can't disturb those being settled.
    Self().OpenningList.erase(name);
    return {name, Take(Self().Waiting, name), Take(Self().GivenUp, name)};
}

// The mere presence of an entry marks the opening as given up. Giving up again with two asks noted
// sets GivenUp to 2; a third ask that comes later is still wanted.
void GiveUp(const std::string& name) {
    LaterAsks& later = Self().GivenUp[name];
    later.GivenUp = later.Asks.size();
}

void Settle(const Owed& owed, UIBase* panel) {
    // Tested anew for each caller, because an earlier one may have closed the panel; the rest then
    // get null.
    for (const UIManager::PanelCallback& whenOpen : owed.Waiting)
        LoggerHelper::Guard([&] { whenOpen(panel && !panel->IsDestroyRequested() ? panel : nullptr); });
    const auto& [asks, givenUp] = owed.Later;
    for (std::size_t i = 0; i < asks.size(); ++i) {
        LoggerHelper::Guard(asks[i]);
        // Once the last given-up ask has run, an opening that these asks began is given up too.
        // With asks A, B, C and GivenUp at 2, the opening begun by A and B is dropped, and C then
        // queues behind it through AsksAgain.
        if (i + 1 == givenUp && Self().OpenningList.contains(owed.Name))
            GiveUp(owed.Name);
    }
}

/// True when the name's present opening was given up. Then `ask` runs once that has ended.
bool AsksAgain(std::string_view name, const Action& ask) {
    const auto givenUp = Self().GivenUp.find(name);
    if (givenUp == Self().GivenUp.end())
        return false;
    givenUp->second.Asks.push_back(ask);
    return true;
}

// Brings a panel that is already open to the front. The request's own callback and data play no
// part in this; only callers noted in Waiting are answered.
void ShowAgain(UIBase& panel, const std::string& name) {
    try {
        panel.OnOpenAgain();
    } catch (...) {
        // Without this a throwing panel would keep its name in OpenningList, and later requests
        // for it would be turned away as already showing.
        Settle(EndOpening(name), &panel);
        throw;
    }
    panel.SetStatus(UIStatus::Opened);
    panel.GetTransform().SetAsLastSibling();
    Settle(EndOpening(name), &panel);
}

// Treats three op codes and lets the others pass. The message goes on to the script callback and
// the panels in either case.
void TreatNotice(const IncommingMessage& message) {
    switch (message.OpCode()) {
    case OpCodeConst::SC_CLOSE_SERVER_MSG: LoggerHelper::Log("服务器已关闭"); break; // "the server has shut down"
    case OpCodeConst::SC_ERROR_MSG:
        if (const auto error = message.Deserialize2Message<Protocol::NetDownError>())
            // "an error from the server"
            LoggerHelper::LogFormat("服务器下行错误：Error OpCode = {0}, Error Id = {1}", message.OpCode(),
                                    error->errorid());
        break;
    case OpCodeConst::SC_DATA_POINT_MSG:
        if (const auto notice = message.Deserialize2Message<Protocol::DataPointNotice>())
            CommandChannel::GetInstance().PostCommand<GameLogEventSignal>(
                std::vector<int>(notice->list().begin(), notice->list().end()));
        break;
    }
}

std::shared_ptr<Sprite> TakeSprite(const std::shared_ptr<SpriteAtlas>& atlas, const std::string& atlasName,
                                   std::string_view spriteName) {
    if (!atlas)
        return nullptr;
    // Keeps the atlas that is there when two loads of the same one overlapped.
    Self().AtlasDic.try_emplace(atlasName, atlas);
    std::shared_ptr<Sprite> sprite = atlas->GetSprite(spriteName);
    // A sprite that the atlas doesn't have isn't cached, so the atlas is asked again next time.
    if (sprite)
        ValueAt(Self().SpriteDic[atlasName], spriteName) = sprite;
    return sprite;
}

// The closures keep the pointer, so the slot must live as long as the type description; the
// callers pass static members.
template <class T>
void DescribeSlot(TypeBuilder<UIManager>& type, std::string name, T* slot) {
    type.StaticProperty(std::move(name), [slot] { return *slot; }, [slot](T value) { *slot = value; });
}

} // namespace

void UIManager::Describe(TypeBuilder<UIManager>& type) {
    type.Static("Init", &Init)
        .Static("InitCameraStack", &InitCameraStack)
        .Static("InitNetHandler", &InitNetHandler)
        .Static("SetGuideCamera", &SetGuideCamera)
        .Static("ShowUI", &ShowUI)
        .Static("ShowUISync", &ShowUISync)
        .Static("ShowUIAssignLayer", &ShowUIAssignLayer)
        .Static("GetUI", &GetUI)
        .Static("AddUI", &AddUI)
        .Static("RemoveUI", &RemoveUI)
        .Static("CloseUI", [](UIBase* uiBase, bool recoveryLast) { CloseUI(uiBase, recoveryLast); })
        .Static("CloseUI", [](std::string_view uiName, bool recoveryLast) { CloseUI(uiName, recoveryLast); })
        .Static("ClearPopUI", &ClearPopUI)
        .Static("ChangeUILayer", &ChangeUILayer)
        .Static("ResetUILayer", &ResetUILayer)
        .Static("CloseTopUI", &CloseTopUI)
        .Static("AddAutoOpenPanel", &AddAutoOpenPanel)
        .Static("ClearAutoOpenPanel", &ClearAutoOpenPanel)
        .Static("AutoPopPanel", &AutoPopPanel)
        .Static("GetAtlasSprite", &GetAtlasSprite)
        .Static("GetSprite", &GetSprite)
        .Static("GetUIScreenPos", &GetUIScreenPos)
        .Static("GetQualityColor", &GetQualityColor)
        .StaticProperty("IsInit", &IsInit)
        .StaticProperty("PoolMgr", &PoolMgr)
        .StaticProperty("ResMgr", &ResMgr)
        .StaticProperty("MainLayerParent", &MainLayerParent)
        .StaticProperty("DialogLayerParent", &DialogLayerParent)
        .StaticProperty("TipsLayerParent", &TipsLayerParent);
    DescribeSlot(type, "UIRoot", &UIRoot);
    DescribeSlot(type, "UICamera", &UICamera);
    DescribeSlot(type, "UICameraBlur", &UICameraBlur);
    DescribeSlot(type, "ModelRoot", &ModelRoot);
    DescribeSlot(type, "AutoSwitchPage", &AutoSwitchPage);
}

void UIManager::Init() {
    // Assigns the base part only. The names of openings under way are forgotten as well.
    static_cast<PanelTables&>(Self()) = {};
    const auto source = ResMgr().LoadAssetSync<Template>(ViewConst::prefab_UIRoot);
    if (!source)
        throw ContentError(fmt::format("{0} can't be loaded", ViewConst::prefab_UIRoot));
    UIRoot = &MakeInstance(*source);
    // The layers and the cameras hang below this root, so the handles to them outlive a change of
    // scene.
    UIRoot->KeepAcrossScenes();
    UICamera = PartOfRoot("UICamera").GetComponent<Camera>();
    UICameraBlur = PartOfRoot("UICameraBlur").GetComponent<Camera>();
    for (std::size_t layer = 0; layer < UILayerCount; ++layer)
        Self().Layers[layer] = &PartOfRoot(LayerPaths[layer]);
    // Set last: if the first call throws on the way, requests for panels go on being ignored.
    Self().IsInit = true;
}

bool UIManager::IsInit() {
    return Self().IsInit;
}

// Needs the cameras that Init finds. Without a main camera it only logs an error.
void UIManager::InitCameraStack() {
    Camera* main = Camera::Main();
    if (!main)
        return LoggerHelper::Error("The scene has no main camera to stack the UI cameras on");
    main->AddToStack(*UICamera);
    main->AddToStack(*UICameraBlur);
}

void UIManager::InitNetHandler(ResponseCallback luaAction) {
    // Set before the handlers are registered, so that the first answer already finds it. Both
    // kinds of connection share one handler.
    Self().LuaAction = std::move(luaAction);
    auto& network = InjectorFactory::Get<NetworkManager>();
    network.SetHttpResponseHandler(&NetResponseHandler);
    network.SetSocketResponseHandler(&NetResponseHandler);
}

// Each receiver has its own guard, so one that throws doesn't keep the message from those after
// it.
void UIManager::NetResponseHandler(const IncommingMessage& message) {
    LoggerHelper::Guard([&] { TreatNotice(message); });
    LoggerHelper::Guard([&] { Self().LuaAction(message.OpCode(), message.AsBytes()); });
    if (!IsInit())
        return;
    // By index, because panels open and close meanwhile. Names that are new in the table aren't visited.
    const std::vector<PanelTables::Open>& table = Self().OpenUIList;
    // The name's index is tested again in the inner loop because a panel's handler may run Init,
    // which empties the table.
    for (std::size_t name = 0, count = table.size(); name < count; ++name)
        for (std::size_t i = 0; name < table.size() && i < table[name].Panels.size(); ++i)
            if (UIBase* panel = table[name].Panels[i].Get())
                LoggerHelper::Guard([&] { panel->NetResponseHandler(message.OpCode(), message.AsBytes()); }, panel);
}

void UIManager::ShowUI(std::string_view uiName, UIOpenType openType, PanelCallback callBack, ValueList objs) {
    Show({std::string(uiName), openType, std::move(callBack), std::move(objs), false});
}

void UIManager::ShowUISync(std::string_view uiName, UIOpenType openType, PanelCallback callBack, ValueList objs) {
    Show({std::string(uiName), openType, std::move(callBack), std::move(objs), true});
}

// Answers the caller also when the panel is open already or another request is opening it, where
// the callback of ShowUI isn't run. Before Init the answer is null at once.
void UIManager::ShowUIThen(std::string_view uiName, UIOpenType openType, PanelCallback whenOpen, ValueList objs) {
    if (!IsInit())
        return whenOpen(nullptr);
    if (AsksAgain(uiName, [name = std::string(uiName), openType, whenOpen, objs] {
            ShowUIThen(name, openType, whenOpen, objs);
        }))
        return;
    // Noted before the request, since ShowUI can settle the opening before it returns, as it does
    // for a panel that is already open.
    ValueAt(Self().Waiting, uiName).push_back(std::move(whenOpen));
    ShowUI(uiName, openType, {}, std::move(objs));
}

void UIManager::ShowUIUntilClosed(std::string_view uiName, UIOpenType openType, Action whenClosed, ValueList objs) {
    // A panel that couldn't be opened counts as closed, so the caller goes on in either case.
    const auto await = [whenClosed](UIBase* panel) { panel ? panel->AddCloseCallback(whenClosed) : whenClosed(); };
    ShowUIThen(uiName, openType, await, std::move(objs));
}

void UIManager::ShowUIAssignLayer(std::string_view uiName, UILayer layer, UIOpenType openType, ValueList objs) {
    // Runs after SetUp has put the panel into its own layer. Only the parent changes, so
    // ResetUILayer can still bring the panel back.
    const auto assign = [layer](UIBase* panel) {
        if (panel)
            panel->GetTransform().SetParent(LayerParent(layer), /*keepWorldPlacement=*/false);
    };
    ShowUI(uiName, openType, assign, std::move(objs));
}

void UIManager::Show(Request request) {
    // The whole request is copied and runs again once the opening that was given up has ended.
    if (!IsInit() || AsksAgain(request.Name, [request] { Show(request); }))
        return;
    const std::string& name = request.Name;
    // The insertion is test and claim in one. A second request for a name that is being opened
    // stops here, together with its callback and data.
    if (!Self().OpenningList.insert(name).second) {
        if (AppConst::DebugMode)
            LoggerHelper::LogFormat("{0} is showing.", name);
        return;
    }
    // A panel that may be open several times skips this and gets another instance.
    if (UIBase* open = GetUI(name); open && !open->MutiShow())
        return ShowAgain(*open, name);

    if (request.IsSync) {
        std::shared_ptr<Template> source;
        // A load that throws leaves the template null, so it ends in Fail like any other failed
        // load and the name is freed.
        LoggerHelper::Guard([&] { source = ResMgr().LoadAssetSync<Template>(name); });
        return Create(request, source.get());
    }
    if (!ResMgr().GetBundleName(name)) // such a load would never call back
        return Create(request, nullptr);
    ResMgr().LoadAssetAsync(name, TypeOf<Template>(), /*bResident=*/false, [request](std::shared_ptr<Asset> source) {
        // An asset of another type becomes null here and is treated as a failed load.
        Create(request, dynamic_cast<const Template*>(source.get()));
    });
}

void UIManager::Create(const Request& request, const Template* source) {
    if (!source) {
        LoggerHelper::ErrorFormat("The panel {0} can't be loaded", request.Name);
        return Fail(request, nullptr);
    }
    SceneObject& object = MakeInstance(*source);
    UIBase* panel = object.GetComponent<UIBase>();
    if (!panel) {
        Fail(request, &object);
        return LoggerHelper::ErrorFormat("{0} not found UIBase commponent!", request.Name);
    }

    // SetUp reports through this flag how far it got, which still holds when it leaves by an
    // exception.
    bool isListed = false, isSetUp = false;
    // While this is set, CloseUI leaves the object, the name in OpennedStack and the bundle to
    // this method.
    panel->m_IsBeingSetUp = true;
    LoggerHelper::Guard([&] { isSetUp = SetUp(request, *panel, isListed); });
    panel->m_IsBeingSetUp = false;
    if (!isSetUp) {
        // Tells whether the panel was closed during its own set-up, and turns any later CloseUI
        // for it into a no-op.
        const bool closedItself = std::exchange(panel->m_IsGivenUp, true);
        if (isListed) {
            std::vector<std::string>& names = Self().OpennedStack;
            // Searched from the back, because an older panel of the same name may be listed too.
            // With A, B, A the last A goes; base() points one past the match, hence the minus one.
            if (const auto last = std::find(names.rbegin(), names.rend(), request.Name); last != names.rend())
                names.erase(last.base() - 1);
            // If the panel closed itself, CloseUI has already passed on its caller's choice about
            // the panel below, so this call doesn't ask for that panel to be brought back.
            Self().StackMgr.CloseUI(*panel, !closedItself);
        }
        return Fail(request, &object);
    }

    panel->SetStatus(UIStatus::Opened);
    panel->SetUIName(request.Name);
    // The name and the table entry come before the callbacks, so that GetUI finds the panel there
    // and closing it releases the right bundle.
    AddUI(request.Name, panel);
    const Owed owed = EndOpening(request.Name);
    // The opener's callback goes before OnOpen. If it throws, OnOpen is left out, but the panel
    // stays open and the waiting callers are still answered.
    LoggerHelper::Guard([&] {
        request.Callback(panel);
        panel->OnOpen();
    });
    Settle(owed, panel);
}

// False, or an exception, means that the panel is not to open, and Create then undoes what was
// done. The panel is tested again after its own hooks, since each of them may close or destroy it.
bool UIManager::SetUp(const Request& request, UIBase& panel, bool& isListed) {
    const auto isGone = [&] { return panel.m_IsGivenUp || panel.IsDestroyRequested(); };
    if (!request.IsSync && !panel.IsDestroyRequested())
        panel.Init();
    // Read after Init, which may still set the layer. Panels of the Tips, Toast and Guide layers
    // open even if the opening was given up.
    const bool isNotice = panel.Layer() != UILayer::Main && panel.Layer() != UILayer::Dialog;
    if (panel.IsDestroyRequested() || (Self().GivenUp.contains(request.Name) && !isNotice))
        return false;
    RectTransform* rect = RectTransform::Of(&panel.GetTransform());
    if (!rect)
        throw ContentError(fmt::format("The root of {0} has no RectTransform", request.Name));
    MoveToFront(panel, LayerParent(panel.Layer()), /*keepWorldPlacement=*/false);
    // Stretched only under its new parent, whose area it is to fill.
    rect->Stretch();
    rect->SetLocalScale(Vec3(1));

    Self().OpennedStack.push_back(request.Name);
    // Set right after the name is listed, so that Create takes the name out again even if OnCreate
    // throws.
    isListed = true;
    panel.OnCreate();
    if (isGone())
        return false;
    // Only now is the panel below affected, so one that fails in OnCreate doesn't replace or hide
    // it.
    Self().StackMgr.OpenUI(panel, request.OpenType);
    panel.SetData(request.Data);
    return !isGone();
}

void UIManager::Fail(const Request& request, SceneObject* made) {
    if (made)
        made->Destroy();
    // A bundle that opened has counted the request, also when it gave no template.
    if (const std::string* bundle = ResMgr().GetBundleName(request.Name); bundle && ResMgr().FindLoaded(*bundle))
        ResMgr().UnloadViewConstBundle(request.Name, /*isUnloadResident=*/true, /*bDependencies=*/true);
    // Read first, because EndOpening removes the entry.
    const bool isGivenUp = Self().GivenUp.contains(request.Name);
    const Owed owed = EndOpening(request.Name);
    // A request that was given up isn't told of the failure, while the callers of ShowUIThen
    // always get their null through Settle.
    if (!isGivenUp)
        LoggerHelper::Guard([&] { request.Callback(nullptr); });
    Settle(owed, nullptr);
}

void UIManager::CloseUI(UIBase* uiBase, bool recoveryLast) {
    // The flag is set before anything else runs, so a second call does nothing, also one from
    // within OnClose.
    if (!uiBase || std::exchange(uiBase->m_IsGivenUp, true))
        return;
    // Copied before OnClose, so a callback that OnClose sets or adds doesn't run.
    const Action closeCallback = uiBase->m_CloseCallback;
    if (!LoggerHelper::Guard([&] { uiBase->OnClose(); })) {
        // A panel whose OnClose throws stays open, and clearing the flag lets it be closed later.
        uiBase->m_IsGivenUp = false;
        return;
    }
    LoggerHelper::Guard([&] {
        // A copy, because the name is still needed after the object has been told to go.
        const std::string name = uiBase->UIName();
        uiBase->SetStatus(UIStatus::Closed);
        RemoveUI(name, uiBase);
        Self().StackMgr.CloseUI(*uiBase, recoveryLast);
        if (!uiBase->m_IsBeingSetUp) {
            RemoveFirst(Self().OpennedStack, name);
            uiBase->GetObject().Destroy();
            ResMgr().UnloadViewConstBundle(name, /*isUnloadResident=*/true, /*bDependencies=*/true);
        }
        // Comes last, so that a callback which opens the next panel, as AutoPopPanel does, finds
        // this one gone from the tables.
        closeCallback();
    });
}

// Goes by where the panels hang now and not by their own layer, so one that ChangeUILayer moved to
// the main layer stays open.
void UIManager::ClearPopUI() {
    for (const UILayer layer : {UILayer::Dialog, UILayer::Tips, UILayer::Toast}) {
        // Gathered before any is closed, since closing changes the children. A close callback may
        // destroy others of the list, hence the test in the loop.
        std::vector<UIBase*> panels;
        if (const Transform* parent = LayerParent(layer))
            parent->GetObject().GetComponentsInChildren(panels);
        for (UIBase* panel : panels)
            if (!panel->IsDestroyed())
                CloseUI(panel, true);
    }
}

// Doesn't stop a load. The names stay claimed until the template arrives and SetUp turns it down,
// and requests made meanwhile are queued to run after that.
void UIManager::GiveUpOpening() {
    for (const std::string& name : Self().OpenningList)
        GiveUp(name);
}

void UIManager::CloseTopUI(bool inGame) {
    if (Self().OpennedStack.empty())
        return;
    // A copy, because closing the panel removes the entry from the list.
    const std::string top = Self().OpennedStack.back();
    const auto isOneOf = [&](auto... names) { return ((top == names) || ...); };

    // The last two need the player's own answer: without it a run is lost, or another device thrown out.
    if (isOneOf("prefab_UIGameExitTip", "prefab_EnsureRetureHome", "prefab_UIContinueGame", "prefab_UILogOutTip"))
        return;
    // Tested before inGame, so the pause dialog leads to the question about going home in both
    // cases.
    if (isOneOf("prefab_UIGamePauseDialog")) {
        CloseUI(top, true);
        return ShowUI("prefab_EnsureRetureHome", UIOpenType::Replace);
    }
    // Outside a run the home panel asks about leaving the game, and any other panel just closes.
    if (!inGame)
        return isOneOf("prefab_UIHome") ? ShowUI("prefab_UIGameExitTip", UIOpenType::Replace) : CloseUI(top, true);

    // These stay open without any reaction, like the three tested further down.
    if (isOneOf("prefab_UIInGameRandomSkillDialog", "prefab_UIInGameTurntableDialog"))
        return;
    if (isOneOf("prefab_UIInGameAladDialog", "prefab_UIInGameDevilFactoryDialog", "prefab_UIInGameSkillShop",
                "prefab_UIInGameTrainFactoryDialog"))
        return CloseUI(top, true);
    if (isOneOf("prefab_UIReBornPlayerDialog", "prefab_UIGameDefeatedDialog", "prefab_UIGameResultDialog"))
        return;
    // Any other top panel in a run stays open, and the pause dialog comes up.
    ShowUI("prefab_UIGamePauseDialog", UIOpenType::Replace);
}

// Gives the newest panel of the name that still exists, passing over handles whose panel is gone.
UIBase* UIManager::GetUI(std::string_view uiName) {
    if (const PanelTables::Open* open = Self().Find(uiName))
        for (auto panel = open->Panels.rbegin(); panel != open->Panels.rend(); ++panel)
            if (*panel)
                return panel->Get();
    return nullptr;
}

bool UIManager::IsOpening(std::string_view uiName) {
    const auto givenUp = Self().GivenUp.find(uiName);
    // With GivenUp at 2, three asks mean that one came after the giving up, so the panel is still
    // going to open; two mean that it isn't wanted.
    const bool isStillWanted = givenUp == Self().GivenUp.end() || givenUp->second.Asks.size() > givenUp->second.GivenUp;
    return isStillWanted && Self().OpenningList.contains(uiName);
}

void UIManager::AddUI(std::string_view uiName, UIBase* uIBase) {
    PanelTables::Open* open = Self().Find(uiName);
    if (!open)
        open = &Self().OpenUIList.emplace_back(std::string(uiName));
    open->Panels.push_back(uIBase);
}

// Leaves the name's entry even when its list becomes empty, so the indices that NetResponseHandler
// walks by stay right.
void UIManager::RemoveUI(std::string_view uiName, UIBase* uiBase) {
    if (PanelTables::Open* open = Self().Find(uiName))
        RemoveFirst(open->Panels, Handle<UIBase>(uiBase));
}

const UIStackManager& UIManager::StackMgr() {
    return Self().StackMgr;
}

// Moves the newest panel of the name, but leaves its own layer as it is, which ResetUILayer relies
// on to move it back.
void UIManager::ChangeUILayer(std::string_view uiName, UILayer toLayer) {
    if (UIBase* panel = GetUI(uiName))
        MoveToFront(*panel, LayerParent(toLayer), /*keepWorldPlacement=*/true);
}

void UIManager::ResetUILayer(std::string_view uiName) {
    if (const UIBase* panel = GetUI(uiName))
        ChangeUILayer(uiName, panel->Layer());
}

void UIManager::SetGuideCamera(bool isBlur) {
    const Transform* layer = LayerParent(UILayer::Guide);
    if (auto* canvas = layer ? layer->GetComponent<Canvas>() : nullptr)
        canvas->SetCamera((isBlur ? UICameraBlur : UICamera).Get());
}

void UIManager::AddAutoOpenPanel(std::string_view name, ValueList args) {
    std::deque<AutoPopData>& queue = Self().HomeAutoOpenList;
    // A name that is queued already keeps its place and its first data.
    if (std::ranges::find(queue, name, &AutoPopData::Name) == queue.end())
        queue.push_back({std::string(name), std::move(args)});
}

void UIManager::ClearAutoOpenPanel() {
    Self().HomeAutoOpenList.clear();
}

void UIManager::AutoPopPanel() {
    std::deque<AutoPopData>& queue = Self().HomeAutoOpenList;
    if (queue.empty())
        return;
    // Taken out before it is shown, so the next call goes on with the one behind it.
    AutoPopData next = std::move(queue.front());
    queue.pop_front();
    // Closing the panel calls AutoPopPanel again, which shows the queue one by one. If a panel
    // fails to open, the others stay queued until the next call.
    const auto chain = [](UIBase* panel) {
        if (panel)
            panel->SetCloseCallback(&AutoPopPanel);
    };
    ShowUI(next.Name, UIOpenType::Stack, chain, std::move(next.args));
}

// Tries the cached sprite, then the cached atlas, then a load. The callback runs before the return
// in the first two cases, and gets null for a sprite that belongs to no atlas.
void UIManager::GetAtlasSprite(std::string_view spriteName, SpriteCallback callback) {
    const std::string* mapped = ResMgr().GetAtlasName(spriteName);
    const std::string_view atlasName = mapped ? std::string_view(*mapped) : std::string_view();
    if (atlasName.empty() || spriteName.empty())
        return callback(nullptr);
    if (const auto sprites = Self().SpriteDic.find(atlasName); sprites != Self().SpriteDic.end())
        if (const auto sprite = sprites->second.find(spriteName); sprite != sprites->second.end())
            return callback(sprite->second);
    if (const auto atlas = Self().AtlasDic.find(atlasName); atlas != Self().AtlasDic.end())
        return callback(TakeSprite(atlas->second, atlas->first, spriteName));
    if (!ResMgr().GetBundleName(atlasName)) // such a load would never call back
        return callback(nullptr);
    // The names are copied into the callback because the load may end after the caller's strings
    // are gone.
    CommandChannel::GetInstance().PostCommand<LoadAssetSignal>(
        atlasName, true,
        [atlasName = std::string(atlasName), spriteName = std::string(spriteName),
         callback](std::shared_ptr<Asset> asset) {
            callback(TakeSprite(std::dynamic_pointer_cast<SpriteAtlas>(asset), atlasName, spriteName));
        });
}

// Only a sprite that was found is cached, so a failed path is loaded again at the next request.
void UIManager::GetSprite(std::string_view path, SpriteCallback callback) {
    if (const auto cached = Self().ResourceSpriteDic.find(path); cached != Self().ResourceSpriteDic.end())
        return callback(cached->second);
    BuiltIn::LoadAsync<Sprite>(std::string(path), [path = std::string(path), callback](std::shared_ptr<Sprite> sprite) {
        if (sprite)
            Self().ResourceSpriteDic.try_emplace(path, sprite);
        callback(sprite);
    });
}

Vec2 UIManager::GetUIScreenPos(Vec3 pos) {
    return UICamera->WorldToScreenPoint(pos);
}

Color UIManager::GetQualityColor(int quality) {
    static constexpr Pixel Colors[] = {{205, 222, 225, 255}, {220, 220, 220, 255}, {72, 207, 19, 255},
                                       {0, 186, 255, 255},   {255, 186, 0, 255},   {210, 88, 255, 255},
                                       {255, 90, 0, 255},    {250, 40, 40, 255},   {246, 96, 199, 255}};
    constexpr Pixel Unknown{220, 220, 220, 255};
    // Quality 3 gives (0, 186, 255). Both -1 and 9 lie outside the table and give the same grey as
    // quality 1.
    return (quality >= 0 && quality < std::ssize(Colors) ? Colors[quality] : Unknown).ToColor();
}

ObjectPoolManager& UIManager::PoolMgr() {
    return InjectorFactory::Get<ObjectPoolManager>();
}

ResourcesManager& UIManager::ResMgr() {
    return InjectorFactory::Get<ResourcesManager>();
}

Transform* UIManager::LayerParent(UILayer layer) {
    // A negative layer becomes a huge index here, so the one test below catches it as well. Before
    // Init a valid layer gives null.
    const auto index = static_cast<std::size_t>(layer);
    if (index >= UILayerCount)
        throw std::out_of_range(fmt::format("There is no UI layer {0}", static_cast<int>(layer)));
    return Self().Layers[index].Get();
}

} // namespace LumoFramework
