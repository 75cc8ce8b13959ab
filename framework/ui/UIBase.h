#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/View.h"

namespace LumoFramework {

/// From back to front.
enum class UILayer { Main, Dialog, Tips, Toast, Guide };
inline constexpr std::size_t UILayerCount = 5;

/// What a new panel does to the top panel of its layer.
enum class UIOpenType {
    Replace, ///< closes it, but leaves its object
    Stack,   ///< tells it to hide
    OverLay  ///< nothing
};

/// The framework writes only `Opened`, `Hide` and `Closed`; the others are for panels and scripts.
enum class UIStatus { Create, Opening, Opened, Hide, Closing, Closed };

/// The base of every panel that `UIManager` opens, on the root of the panel's template. A new panel sees: the creation
/// hook, `Init`, `OnCreate`, `SetData`, the opener's callback, `OnOpen`.
class UIBase : public View {
public:
    static void Describe(Engine::TypeBuilder<UIBase>& type);

    UILayer Layer() const { return m_Layer; }
    void SetLayer(UILayer layer) { m_Layer = layer; }
    UIStatus Status() const { return m_UIStatus; }
    void SetStatus(UIStatus status) { m_UIStatus = status; }
    /// The name that it was opened under; set only after `SetData`.
    const std::string& UIName() const { return m_UIName; }
    void SetUIName(std::string_view name) { m_UIName = name; }
    /// Whether several of it may be open at once.
    bool MutiShow() const { return m_MutiShow; }
    void SetMutiShow(bool several) { m_MutiShow = several; }

    virtual void SetData(const Engine::ValueList& objs) { m_Data = objs; }
    /// Left out by `UIManager::ShowUISync`.
    virtual void Init() {}
    virtual void OnCreate() {}
    virtual void OnOpen() {}
    /// A panel that wants `OnOpenAgain` when the one above it closes deactivates its object here.
    virtual void OnHide() {}
    virtual void OnOpenAgain() {}
    virtual void OnClose() {}
    /// An open panel hears all that the server answers.
    virtual void NetResponseHandler(int /*opCode*/, std::string_view /*message*/) {}

    /// See `UIManager::CloseUI`.
    void Close(bool recoveryLast);
    void SetCloseCallback(Engine::Action callback) { m_CloseCallback = std::move(callback); }
    /// Keeps the close callback that is set, and runs this one after it.
    void AddCloseCallback(Engine::Action callback);

    /// The asset name of the sound that a script panel opens with.
    std::string OpenSound;
    /// Runs once, after the panel has been closed.
    Engine::Action m_CloseCallback;

protected:
    UILayer m_Layer = UILayer::Main;
    UIStatus m_UIStatus = UIStatus::Create;
    std::string m_UIName;
    bool m_MutiShow = false;
    Engine::ValueList m_Data;

private:
    friend class UIManager;

    /// `UIManager::CloseUI` has it, and mustn't release its bundle a second time.
    bool m_IsGivenUp = false;
    /// The panel has no name yet, so if it closes now, its opener gives back what was taken under that name.
    bool m_IsBeingSetUp = false;
};

} // namespace LumoFramework
