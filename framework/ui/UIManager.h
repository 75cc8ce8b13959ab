#pragma once

#include "framework/ui/UIBase.h"

namespace Engine {
class Camera;
class Sprite;
class Template;
} // namespace Engine

namespace LumoFramework {

class IncommingMessage;
class ResourcesManager;
class UIStackManager;

/// The panel service: it owns the UI root with its cameras and layers, opens and closes panels by the asset names of
/// their templates ("prefab_UIHome"), and passes network responses on to them. Main thread only.
class UIManager {
public:
    /// Gets null when the panel could not be opened.
    using PanelCallback = Engine::Callback<void(UIBase* panel)>;
    /// Gets null when there is no such sprite.
    using SpriteCallback = Engine::Callback<void(std::shared_ptr<Engine::Sprite> sprite)>;
    using ResponseCallback = Engine::Callback<void(std::int16_t opCode, std::string_view body)>;

    static void Describe(Engine::TypeBuilder<UIManager>& type);

    /// Makes the UI root and begins with empty tables. Before it, no panel opens. Throws without the root's template.
    static void Init();
    static bool IsInit();
    /// Stacks both UI cameras on the main one. Call it after `Init` and whenever the scene has changed.
    static void InitCameraStack();
    /// Installs `NetResponseHandler` in both network clients; `luaAction` is the scripts' share of it.
    static void InitNetHandler(ResponseCallback luaAction);
    /// Treats the framework's own notices, then tells the scripts and every open panel. An error in one of them is
    /// logged, and the others are still told.
    static void NetResponseHandler(const IncommingMessage& message);

    /// Opens a panel once its template has loaded. One that is open already, and isn't `MutiShow`, only gets
    /// `OnOpenAgain` and comes to the front; a name that is still being opened is ignored. Neither calls back.
    static void ShowUI(std::string_view uiName, UIOpenType openType, PanelCallback callBack = {},
                       Engine::ValueList objs = {});
    /// Like `ShowUI`, but the panel is open when this returns.
    static void ShowUISync(std::string_view uiName, UIOpenType openType, PanelCallback callBack = {},
                           Engine::ValueList objs = {});
    /// `ShowUI` for a caller that depends on the answer: `whenOpen` runs exactly once, after the panel's `OnOpen`, also
    /// when the panel is open already or being opened. It gets null when none could be made, or it has closed by then.
    static void ShowUIThen(std::string_view uiName, UIOpenType openType, PanelCallback whenOpen,
                           Engine::ValueList objs = {});
    /// For a caller that waits for the panel's close: `whenClosed` runs exactly once, after any close callback that
    /// the panel has by then, or as soon as it is clear that there is no panel.
    static void ShowUIUntilClosed(std::string_view uiName, UIOpenType openType, Engine::Action whenClosed,
                                  Engine::ValueList objs = {});
    /// `ShowUI` under the transform of another layer. For the stacks the panel keeps its own.
    static void ShowUIAssignLayer(std::string_view uiName, UILayer layer, UIOpenType openType,
                                  Engine::ValueList objs = {});
    /// Destroys the panel at the end of the frame and releases its bundle. `recoveryLast` brings back a panel that hid
    /// itself under it. Null, and a panel that was closed this way before, are ignored.
    static void CloseUI(UIBase* uiBase, bool recoveryLast);
    static void CloseUI(std::string_view uiName, bool recoveryLast) { CloseUI(GetUI(uiName), recoveryLast); }
    /// Closes the active panels under the Dialog, Tips and Toast layers.
    static void ClearPopUI();
    /// For a change of the scene: screens and dialogs whose templates are still loading don't open any more, and don't
    /// call back. Tips and notices do. What is asked for from now on opens, also under the same name.
    static void GiveUpOpening();
    /// What the back key does, in a battle or on the home screen.
    static void CloseTopUI(bool inGame);

    // The table of open panels.
    /// The newest of that name, or null.
    static UIBase* GetUI(std::string_view uiName);
    /// Whether its template is still being loaded, or the panel set up.
    static bool IsOpening(std::string_view uiName);
    static void AddUI(std::string_view uiName, UIBase* uIBase);
    static void RemoveUI(std::string_view uiName, UIBase* uiBase);
    static const UIStackManager& StackMgr();

    /// Moves an open panel to the front of another layer's transform, or back to its own.
    static void ChangeUILayer(std::string_view uiName, UILayer toLayer);
    static void ResetUILayer(std::string_view uiName);
    /// Has the Guide layer drawn over the blurred picture, or over the plain one.
    static void SetGuideCamera(bool isBlur);

    // Panels that wait their turn at home. A name that is waiting isn't added again.
    static void AddAutoOpenPanel(std::string_view name, Engine::ValueList args = {});
    static void ClearAutoOpenPanel();
    /// Opens the first; closing that opens the next.
    static void AutoPopPanel();

    // Sprites stay cached for the life of the process, and a cached one is handed over at once.
    static void GetAtlasSprite(std::string_view spriteName, SpriteCallback callback);
    /// From the built-in resources.
    static void GetSprite(std::string_view path, SpriteCallback callback);

    /// The screen point of a world position, as the UI camera sees it.
    static Engine::Vec2 GetUIScreenPos(Engine::Vec3 pos);
    static Engine::Color GetQualityColor(int quality);

    // Throws when the module isn't registered.
    static ObjectPoolManager& PoolMgr();
    static ResourcesManager& ResMgr();

    // Null before `Init`.
    static Engine::Transform* MainLayerParent() { return LayerParent(UILayer::Main); }
    static Engine::Transform* DialogLayerParent() { return LayerParent(UILayer::Dialog); }
    static Engine::Transform* TipsLayerParent() { return LayerParent(UILayer::Tips); }
    static inline Engine::Handle<Engine::SceneObject> UIRoot;
    static inline Engine::Handle<Engine::Camera> UICamera;
    static inline Engine::Handle<Engine::Camera> UICameraBlur;

    /// A slot for the scripts.
    static inline Engine::Handle<Engine::SceneObject> ModelRoot;
    /// The page that the home screen should show when it next opens; -1 for none.
    static inline int AutoSwitchPage = -1;

private:
    /// What a caller asked for, while the template loads.
    struct Request {
        std::string Name;
        UIOpenType OpenType;
        PanelCallback Callback;
        Engine::ValueList Data;
        bool IsSync;
    };

    /// Throws for a layer that doesn't exist.
    static Engine::Transform* LayerParent(UILayer layer);
    static void Show(Request request);
    static void Create(const Request& request, const Engine::Template* source);
    /// The steps up to the panel's entry in the open table. False when it closed itself on the way.
    static bool SetUp(const Request& request, UIBase& panel, bool& isListed);
    /// Ends a request without a panel, and gives up its bundle and the object that was made for it, if any.
    static void Fail(const Request& request, Engine::SceneObject* made);
};

} // namespace LumoFramework
