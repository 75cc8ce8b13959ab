/*
 * Tests the life of panels under UIManager: opening, stacking, hiding, closing, failing and being
 * queued, along with the sprites, network responses and back key it handles. NotingPanel writes
 * each call it receives to a shared list, and the tests compare that list with the expected order.
 * Two further globals name the call in which a panel throws or destroys itself, so failures can be
 * placed at an exact step. The fixture supplies small prefabs, which have to be added before Start
 * launches the content and sets up the manager. Opening with ShowUI needs frames to pass, while
 * ShowUISync finishes within the call.
 */
#include "framework/ui/UIManager.h"
#include "engine/core/Describe.h"
#include "engine/render/Display.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "framework/commands/CommonSignals.h"
#include "framework/network/NetworkManager.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/signals/ContextSignals.h"
#include "framework/ui/UIStackManager.h"
#include "framework/ui/UIView.h"
#include "framework/util/AppConst.h"
#include "tests/framework/ui/PanelFixture.h"

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using enum UIOpenType;

namespace {

// Filled by panels, callbacks and handlers alike, so one list shows their order relative to each
// other.
std::vector<std::string> calls;
/// The call that throws, like "A OnCreate".
std::string broken;
/// The call in which the panel destroys its object.
std::string fatal;

// Hands over the notes and leaves the list empty, so each check sees just what happened since the
// last one.
std::vector<std::string> Calls() {
    return std::exchange(calls, {});
}

} // namespace

struct NotingPanel : UIBase {
    // Hides and Quits can be set from a prefab's JSON. Vanishes is not described, so a test sets
    // it on the open panel.
    static void Describe(TypeBuilder<NotingPanel>& type) {
        type.Base<UIBase>().Field("Hides", &NotingPanel::Hides).Field("Quits", &NotingPanel::Quits);
    }

    // The note is written before anything goes wrong, so a call that fails is still on the list.
    // An empty broken or fatal matches nothing, as a note contains at least a space.
    void Note(std::string_view call) {
        calls.push_back(fmt::format("{0} {1}", GetObject().Name(), call));
        if (calls.back() == broken)
            throw std::runtime_error(broken + " is broken");
        // In OnCreate the object is gone before the call returns, the harshest case for the
        // manager; the other calls use the ordinary Destroy.
        if (calls.back() == fatal)
            call == "OnCreate" ? GetObject().DestroyNow() : GetObject().Destroy();
    }
    // Writes no note, and so is matched by the bare name "OnAwake" without a panel in front.
    void OnAwake() override {
        UIBase::OnAwake();
        if (fatal == "OnAwake")
            GetObject().Destroy();
    }
    void Init() override { Note("Init"); }
    // With Quits set the panel closes in the middle of being created, before it has received data
    // or been opened.
    void OnCreate() override {
        Note("OnCreate");
        if (Quits)
            Close(true);
    }
    void SetData(const ValueList& objs) override {
        // The name is part of the note to show when it is assigned: the expected "Dialog SetData
        // 7" has none, so UIName is still empty here, while the callback that follows already sees
        // prefab_Dialog.
        Note("SetData" + UIName() + (objs.empty() ? "" : " " + objs[0].ToString()));
        if (objs == ValueList{"close"})
            Close(true);
    }
    void OnOpen() override { Note("OnOpen"); }
    // If the note throws, SetActive is not reached and the panel stays visible. Without Hides the
    // object stays active although it was told to hide.
    void OnHide() override {
        Note("OnHide");
        GetObject().SetActive(!Hides);
    }
    void OnOpenAgain() override {
        Note("OnOpenAgain");
        GetObject().SetActive(true);
    }
    // With Vanishes set the object is destroyed while the manager is still in the middle of
    // closing it.
    void OnClose() override {
        Note("OnClose");
        if (Vanishes)
            GetObject().DestroyNow();
    }
    void NetResponseHandler(int opCode, std::string_view) override { Note(std::to_string(opCode)); }

    bool Hides = false;
    bool Quits = false;
    bool Vanishes = false;
};

namespace {

class Panels : public PanelFixture {
protected:
    // The type is registered because the prefabs refer to it by name. A, B and Hider name no layer
    // and land on the main one; Empty has no panel component, for the case where a template loads
    // but cannot be opened.
    Panels() {
        Register<NotingPanel>();
        AddPanel("A");
        AddPanel("B");
        AddPanel("Hider", R"("Hides": true)");
        AddPanel("Dialog", R"("Layer": "Dialog")");
        AddPanel("Tip", R"("Layer": "Tips", "MutiShow": true)");
        m_Content.Add("bundles/empty/Empty.prefab", "{}");
    }

    // The bundle is the name in lower case, so "Dialog" is found as dialog.motor3d. The scale of 2
    // is deliberate: opening has to bring it back to 1. The fields are bare JSON, pasted between
    // the component's braces.
    void AddPanel(std::string name, std::string_view fields = "") {
        std::string bundle = name;
        std::ranges::transform(bundle, bundle.begin(), [](char c) { return std::tolower(c); });
        m_Content.Add(
            fmt::format("bundles/{0}/{1}.prefab", bundle, name),
            fmt::format(
                R"({{"scale": [2, 2, 2], "components": {{"RectTransform": {{}}, "NotingPanel": {{ {0} }} }} }})",
                fields));
    }

    // The content comes first, since Init builds the UI from the root prefab in it.
    void Start() {
        m_Content.Launch();
        UIManager::Init();
    }

    /// Opens "prefab_<name>" at once, and forgets the calls so far.
    static UIBase* Open(const std::string& name, UIOpenType type = OverLay) {
        // If opening fails the result is null. With several panels of one name it is the newest.
        UIManager::ShowUISync("prefab_" + name, type);
        Calls();
        return UIManager::GetUI("prefab_" + name);
    }

    // A null panel is how a failed opening is reported.
    static void NoteCallback(UIBase* panel) {
        calls.push_back(panel ? "callback " + panel->UIName() : "callback none");
    }
    static bool IsLoaded(std::string_view bundle) { return UIManager::ResMgr().FindLoaded(bundle) != nullptr; }
};

TEST_F(Panels, InitMakesTheRootAndNothingOpensBeforeIt) {
    m_Content.Launch();
    // Before Init the request is dropped entirely; not even the callback hears of it.
    UIManager::ShowUISync("prefab_A", Stack, &NoteCallback);
    EXPECT_THAT(Calls(), IsEmpty());

    UIManager::Init();
    Camera& main = SceneObject::Create("Main").AddComponent<Camera>();
    UIManager::InitCameraStack();
    // The blurred camera comes after the sharp one in the main camera's stack.
    EXPECT_THAT(main.Stack(), ElementsAre(UIManager::UICamera, UIManager::UICameraBlur));
    EXPECT_EQ(UIManager::TipsLayerParent()->GetObject().Path(), "UIRoot/Canvas/UI_Tips_Layer");
    // The main layer sits at the middle of a 720 by 1280 screen, hence 360 and 640.
    EXPECT_LT(glm::distance(UIManager::GetUIScreenPos(UIManager::MainLayerParent()->Position()), Vec2(360, 640)),
              0.01f);

    const auto& guide = *Scene::Find("UI_Guide_Layer")->GetComponent<Canvas>();
    UIManager::SetGuideCamera(false);
    EXPECT_EQ(guide.EventCamera(), UIManager::UICamera.Get());
    UIManager::SetGuideCamera(true);
    EXPECT_EQ(guide.EventCamera(), UIManager::UICameraBlur.Get());
}

// Covers waiters that join while the panel is loading, while it is open, when it cannot open and
// when it destroys itself.
TEST_F(Panels, WhoWaitsForACloseIsAnsweredOnceHoweverFarThePanelHasCome) {
    Start();
    const auto await = [](std::string_view name, std::string who) {
        UIManager::ShowUIUntilClosed(name, OverLay, [who] { calls.push_back(who); });
    };
    // Sets the panel's own close callback as soon as it exists. The waiters must be kept apart
    // from it, or one would replace the other.
    UIManager::ShowUI("prefab_A", OverLay,
                      [](UIBase* panel) { panel->SetCloseCallback([] { calls.push_back("opener"); }); });
    // Joins the opening under way: the notes below show a single OnCreate. The later wait on the
    // open panel brings it to the front, which gives OnOpenAgain.
    await("prefab_A", "while opening");
    Loop::Frames(5);
    await("prefab_A", "while open");
    EXPECT_THAT(Calls(), ElementsAre("A Init", "A OnCreate", "A SetData", "A OnOpen", "A OnOpenAgain"));
    UIManager::CloseUI("prefab_A", true);
    // The panel's own callback runs first, then the waiters in the order they came.
    EXPECT_THAT(Calls(), ElementsAre("A OnClose", "opener", "while opening", "while open"));

    // A waiter must not be left hanging when there will never be a panel to close.
    await("prefab_Unknown", "no template");
    await("prefab_Empty", "no panel on it");
    Loop::Frames(5);
    EXPECT_THAT(Calls(), ElementsAre("no template", "no panel on it"));

    // Here nobody calls CloseUI; the end of the object itself has to answer the waiter.
    fatal = "B OnOpen";
    await("prefab_B", "gone as it opened");
    Loop::Frames(5);
    EXPECT_EQ(Calls().back(), "gone as it opened");
}

TEST_F(Panels, WhatWasGivenUpOpensOnlyWhenItIsAskedForAgain) {
    Start();
    const auto ask = [](std::string_view name, std::string who) {
        UIManager::ShowUIThen(name, OverLay, [who](UIBase* panel) { calls.push_back(who + (panel ? "" : ": none")); });
    };
    // The three requests differ in what giving up does to them. A is dropped without its callback
    // being called, B answers its asker with none, and Tip, which is on the Tips layer and may
    // show several times, opens all the same.
    UIManager::ShowUI("prefab_A", OverLay, &NoteCallback);
    ask("prefab_B", "first");
    ask("prefab_Tip", "tip");
    UIManager::GiveUpOpening();
    EXPECT_FALSE(UIManager::IsOpening("prefab_B"));
    // Asked again while the abandoned load is still running. It counts as a new request, so it
    // must not be answered with the first one's none.
    ask("prefab_B", "second");
    EXPECT_TRUE(UIManager::IsOpening("prefab_B"));
    Settle();
    Settle();
    // B Init comes twice, once for the abandoned request and once for the new one. The order is
    // left open because several bundles load side by side.
    EXPECT_THAT(Calls(), testing::UnorderedElementsAre("A Init", "B Init", "first: none", "Tip Init", "Tip OnCreate",
                                                       "Tip SetData", "Tip OnOpen", "tip", "B Init", "B OnCreate",
                                                       "B SetData", "B OnOpen", "second"));
    // Giving up also has to release what was loaded for A in the meantime.
    EXPECT_FALSE(IsLoaded("a.motor3d") || Scene::Find("A"));

    // Opens nothing new, as B is already there; closing it and dropping the notes gives the next
    // part a clean start.
    ask("prefab_B", "third");
    UIManager::CloseUI("prefab_B", true);
    Calls();
    // Each request is given up before a frame passes, so two abandoned ones stand in line for the
    // same panel.
    for (const char* who : {"fourth", "fifth"}) {
        ask("prefab_B", who);
        UIManager::GiveUpOpening();
    }
    EXPECT_FALSE(UIManager::IsOpening("prefab_B"));
    // Both abandoned requests run through their own load, one after the other, so this waits
    // longer than for one panel.
    for (int i = 0; i < 4; ++i)
        Settle();
    EXPECT_EQ(Calls(), (std::vector<std::string>{"B Init", "fourth: none", "B Init", "fifth: none"}));
}

TEST_F(Panels, TheGuideLayerBlursTheOthersOnlyWhileItShowsSomethingWithTheBlurredCamera) {
    Start();
    // On black, any red at the probed pixel can come only from the square or its blur.
    SceneObject::Create("Main").AddComponent<Camera>().SetBackground({0, 0, 0, 1});
    UIManager::InitCameraStack();
    RectTransform::Create("Square", UIManager::MainLayerParent()).GetObject().AddComponent<Image>();
    Display display(Display::Kind::OffScreen);
    const auto besideSquare = [&] {
        // The screen's middle is at x 360, so this pixel is 53 to the right, just outside the
        // square. It stays 0 while the edge is sharp and rises above 20 once blur spreads the
        // square over it.
        Loop::Frames();
        return display.Capture().At(413, 640).r;
    };
    EXPECT_EQ(besideSquare(), 0);

    // Gives the guide layer something to show. It stands 400 above the middle, well away from the
    // probed pixel.
    RectTransform& hint = RectTransform::Create("Hint", &Scene::Find("UI_Guide_Layer")->GetTransform());
    hint.SetAnchoredPosition({0, 400});
    hint.GetObject().AddComponent<Image>();
    EXPECT_GT(besideSquare(), 20);
    // The hint is still visible, so it is the choice of camera that ends the blur.
    UIManager::SetGuideCamera(false);
    EXPECT_EQ(besideSquare(), 0);
}

TEST_F(Panels, OpenInOrderOnceAndCloseInOrder) {
    Start();
    AppConst::DebugMode = true;
    UIManager::ShowUI("prefab_Dialog", Stack, &NoteCallback, {7});
    // A second request during loading is ignored along with its data and callback: 8 never appears
    // below, and the callback is noted once.
    UIManager::ShowUI("prefab_Dialog", Stack, &NoteCallback, {8});
    EXPECT_TRUE(m_Log.Has("prefab_Dialog is showing."));
    EXPECT_THAT(Calls(), IsEmpty());
    Settle();
    // The callback falls between SetData and OnOpen, so the caller can still prepare the panel
    // before it counts as opened.
    EXPECT_THAT(Calls(), ElementsAre("Dialog Init", "Dialog OnCreate", "Dialog SetData 7", "callback prefab_Dialog",
                                     "Dialog OnOpen"));

    // A handle, because the object is destroyed further down and the handle then tests false where
    // a plain pointer would dangle.
    const Handle<UIBase> panel = UIManager::GetUI("prefab_Dialog");
    const RectTransform& rect = *RectTransform::Of(&panel->GetTransform());
    EXPECT_EQ(rect.Parent(), UIManager::DialogLayerParent());
    // The panel is stretched over the whole layer, and the prefab's scale of 2 is replaced.
    EXPECT_EQ(rect.Size(), Vec2(720, 1280));
    EXPECT_EQ(rect.LocalScale(), Vec3(1));
    EXPECT_EQ(panel->Status(), UIStatus::Opened);
    EXPECT_TRUE(IsLoaded("dialog.motor3d"));

    // There is one close callback at a time; the second call discards this one.
    panel->SetCloseCallback([] { calls.push_back("replaced"); });
    // Checks from inside the callback that the bundle has already been released by the time it
    // runs.
    panel->SetCloseCallback([] { calls.push_back(IsLoaded("dialog.motor3d") ? "too early" : "closed"); });
    panel->Close(true);
    // A second close finds the status already Closed and must neither call OnClose nor the
    // callback again.
    panel->Close(true);
    EXPECT_THAT(Calls(), ElementsAre("Dialog OnClose", "closed"));
    EXPECT_EQ(panel->Status(), UIStatus::Closed);
    EXPECT_EQ(UIManager::GetUI("prefab_Dialog"), nullptr);
    // The object outlives Close until the next frame, which is why its status could still be read
    // above.
    Loop::Frames();
    EXPECT_FALSE(panel);

    // Closing a name that is not open, or no panel at all, does nothing.
    UIManager::CloseUI("prefab_Dialog", true);
    UIManager::CloseUI(nullptr, true);
    // Opening at once goes without Init, in contrast to ShowUI at the start of this test.
    UIManager::ShowUISync("prefab_Dialog", Stack);
    EXPECT_THAT(Calls(), ElementsAre("Dialog OnCreate", "Dialog SetData", "Dialog OnOpen"));
    EXPECT_THAT(m_Log.Errors(), IsEmpty());
}

TEST_F(Panels, AnOpenOneComesToTheFrontUnlessSeveralMayShow) {
    Start();
    UIBase *a = Open("A"), *b = Open("B");
    // For a panel that is already open the type, the data and the callback are all disregarded: B
    // is not replaced, and neither SetData nor the callback is noted. Just the drawing order
    // changes, while the stack keeps a before b.
    UIManager::ShowUI("prefab_A", Replace, &NoteCallback, {1});
    EXPECT_THAT(Calls(), ElementsAre("A OnOpenAgain"));
    EXPECT_EQ(a->GetTransform().SiblingIndex(), 1);
    EXPECT_THAT(UIManager::StackMgr().ListMain(), ElementsAre(a, b));

    // MutiShow lets a second Tip open beside the first; closing by name takes the newest and
    // leaves the other.
    UIBase *first = Open("Tip"), *second = Open("Tip");
    EXPECT_NE(first, second);
    UIManager::CloseUI("prefab_Tip", true);
    EXPECT_EQ(UIManager::GetUI("prefab_Tip"), first);
}

TEST_F(Panels, OpenTypesActOnTheTopOfTheirOwnLayer) {
    Start();
    UIBase* hider = Open("Hider");
    // Replace finds no other panel on the dialog layer, so Hider on the main layer is left alone.
    // A then goes on the main layer and does hide it.
    UIManager::ShowUISync("prefab_Dialog", Replace);
    UIManager::ShowUISync("prefab_A", Stack);
    // The panel below is hidden between OnCreate and SetData of the new one, so a failure in
    // SetData has to undo the hiding.
    EXPECT_THAT(Calls(), ElementsAre("Dialog OnCreate", "Dialog SetData", "Dialog OnOpen", "A OnCreate", "Hider OnHide",
                                     "A SetData", "A OnOpen"));
    EXPECT_EQ(hider->Status(), UIStatus::Hide);

    const Handle<UIBase> a = UIManager::GetUI("prefab_A");
    // A is closed once B has been created, and Hider further down stays hidden.
    UIManager::ShowUISync("prefab_B", Replace);
    EXPECT_THAT(Calls(), ElementsAre("B OnCreate", "A OnClose", "B SetData", "B OnOpen"));
    Loop::Frames();
    EXPECT_EQ(a->Status(), UIStatus::Closed) << "its object stays";
    EXPECT_EQ(UIManager::GetUI("prefab_A"), nullptr);

    // Closed with false, B leaves Hider hidden; the next close, with true, brings it back.
    UIManager::CloseUI("prefab_B", false);
    EXPECT_THAT(Calls(), ElementsAre("B OnClose"));
    Open("B")->Close(true);
    EXPECT_THAT(Calls(), ElementsAre("B OnClose", "Hider OnOpenAgain"));
    EXPECT_EQ(hider->Status(), UIStatus::Opened);
}

TEST_F(Panels, AReplacedOneThatDestroysItselfLeavesItsStack) {
    Start();
    // A destroys its object inside OnClose while Replace is closing it. The stack must drop the
    // entry all the same, or it would keep a dead panel below b.
    static_cast<NotingPanel*>(Open("A"))->Vanishes = true;
    UIBase* b = Open("B", Replace);
    EXPECT_THAT(UIManager::StackMgr().ListMain(), ElementsAre(b));
}

TEST_F(Panels, OneThatStayedActiveIsNotBroughtBackAndABrokenHideKeepsItsStatus) {
    Start();
    UIBase* a = Open("A");
    // The exception comes before the status is changed, so A still counts as opened and there is
    // nothing to bring back.
    broken = "A OnHide";
    Open("B", Stack)->Close(true);
    EXPECT_EQ(a->Status(), UIStatus::Opened);
    broken = "";
    // This time A is told to hide and its status says so, but its object stays active. Closing B
    // therefore gives no OnOpenAgain, and the status stays at Hide.
    Open("B", Stack)->Close(true);
    EXPECT_THAT(Calls(), ElementsAre("B OnClose"));
    EXPECT_EQ(a->Status(), UIStatus::Hide);
    EXPECT_THAT(m_Log.Errors(), ElementsAre(HasSubstr("A OnHide is broken")));
}

TEST_F(Panels, OneThatFailsToOpenLeavesNothingBehind) {
    Start();
    UIBase* hider = Open("Hider");
    struct Case {
        std::string Name, Broken, Data, Logged;
    };
    // The cases fail ever later: no panel component, no template, then Init, OnCreate and SetData
    // throwing, and last a panel that closes itself in SetData.
    for (const Case& c : {Case{"prefab_Empty", "", "", "prefab_Empty not found UIBase commponent!"},
                          {"prefab_Nowhere", "", "", "prefab_Nowhere"},
                          {"prefab_A", "A Init", "", "A Init is broken"},
                          {"prefab_A", "A OnCreate", "", "A OnCreate is broken"},
                          {"prefab_A", "A SetData x", "x", "A SetData x is broken"},
                          {"prefab_A", "", "close", ""}}) {
        SCOPED_TRACE(c.Name + " " + c.Broken + c.Data);
        broken = c.Broken;
        // The second attempt shows that the first left no mark of an opening in progress, which
        // would make the manager ignore the request.
        for (int attempt = 0; attempt < 2; ++attempt) {
            UIManager::ShowUI(c.Name, Stack, &NoteCallback, {c.Data});
            Settle();
            EXPECT_THAT(Calls(), testing::Contains("callback none"));
        }
        EXPECT_TRUE(m_Log.Has(c.Logged));
        EXPECT_THAT(UIManager::StackMgr().ListMain(), ElementsAre(hider));
        // In the SetData cases Hider had already been hidden for A, so being Opened here means it
        // was brought back.
        EXPECT_EQ(hider->Status(), UIStatus::Opened);
        EXPECT_FALSE(Scene::Find("A") || Scene::Find("Empty") || IsLoaded("a.motor3d") || IsLoaded("empty.motor3d"));
    }
    UIManager::ShowUISync("prefab_Nowhere", Stack, &NoteCallback);
    // Closes Hider, which shows that it is on top again and no failed panel lies above it.
    UIManager::CloseTopUI(false);
    EXPECT_THAT(Calls(), ElementsAre("callback none", "Hider OnClose"));

    // OnOpen is the last step; an exception there comes too late to undo the opening.
    broken = "A OnOpen";
    EXPECT_NE(Open("A"), nullptr) << "it was open by then";
}

TEST_F(Panels, OneThatDestroysItsObjectWhileItIsCreatedNeverOpens) {
    Start();
    UIBase* hider = Open("Hider");
    for (const char* call : {"OnAwake", "A Init", "A OnCreate", "A SetData"}) {
        // The argument of the trace also sets fatal for this pass.
        SCOPED_TRACE(fatal = call);
        // Passes no data, so the note is exactly "A SetData" and matches fatal.
        UIManager::ShowUI("prefab_A", Stack, &NoteCallback);
        Settle();
        // The asker is told none, whichever step the object was lost in, and OnOpen is never
        // reached.
        EXPECT_THAT(Calls(),
                    testing::AllOf(testing::Contains("callback none"), testing::Not(testing::Contains("A OnOpen"))));
        EXPECT_THAT(UIManager::StackMgr().ListMain(), ElementsAre(hider));
        EXPECT_EQ(hider->Status(), UIStatus::Opened);
        EXPECT_FALSE(IsLoaded("a.motor3d"));
    }
    UIManager::CloseTopUI(false);
    EXPECT_THAT(Calls(), ElementsAre("Hider OnClose"));
}

TEST_F(Panels, OneThatClosesWhileItIsCreatedReplacesNothingAndIsNoError) {
    AddPanel("Quitter", R"("Quits": true)");
    Start();
    UIBase* a = Open("A");
    // The panel closes in OnCreate, before Replace would close A, so A must stay. Closing itself
    // is a legitimate choice, so the asker gets none but no error is logged.
    UIManager::ShowUISync("prefab_Quitter", Replace, &NoteCallback);
    EXPECT_THAT(Calls(), ElementsAre("Quitter OnCreate", "Quitter OnClose", "callback none"));
    EXPECT_THAT(UIManager::StackMgr().ListMain(), ElementsAre(a));
    EXPECT_FALSE(IsLoaded("quitter.motor3d"));
    EXPECT_THAT(m_Log.Errors(), IsEmpty());
}

TEST_F(Panels, AFailedOneIsNotClosedAgainAndAnAssetThatIsNoTemplateGivesItsBundleBack) {
    m_Content.Add("bundles/odd/Odd.mat", "{}");
    Start();
    broken = "Dialog OnCreate";
    UIManager::ShowUISync("prefab_Dialog", Stack);
    // The failed dialog must already be off the stack, or it would receive an OnClose here.
    UIManager::ClearPopUI();
    EXPECT_THAT(Calls(), ElementsAre("Dialog OnCreate"));

    // A material loads without trouble but cannot be instantiated as a panel, so the bundle has to
    // be released and the asker told.
    UIManager::ShowUI("mat_Odd", Stack, &NoteCallback);
    Settle();
    EXPECT_THAT(Calls(), ElementsAre("callback none"));
    EXPECT_FALSE(IsLoaded("odd.motor3d"));
}

TEST_F(Panels, MoveBetweenLayersAndPopUpsAreCleared) {
    Start();
    Open("A");
    Open("Tip");
    // B's prefab names no layer; the layer given here counts for this opening and makes it a
    // pop-up.
    UIManager::ShowUIAssignLayer("prefab_B", UILayer::Dialog, OverLay);
    Settle();
    UIBase* dialog = Open("Dialog");
    UIManager::ChangeUILayer("prefab_Dialog", UILayer::Main);
    EXPECT_EQ(dialog->GetTransform().Parent(), UIManager::MainLayerParent());
    UIManager::ResetUILayer("prefab_Dialog");
    EXPECT_EQ(UIManager::StackMgr().ListMain().size(), 2u);

    // Closes the panels of the dialog and tips layers. A stays open, while B goes with the dialogs
    // because of the layer it was assigned.
    UIManager::ClearPopUI();
    EXPECT_THAT(Calls(), ElementsAre("B OnClose", "Dialog OnClose", "Tip OnClose"));
}

TEST_F(Panels, TheBackKeyFollowsItsTable) {
    struct Case {
        std::string Top;
        bool InGame, Closes;
        std::string Opens;
    };
    // Each row gives the panel on top, whether a battle is running, whether the back key closes
    // that panel and what it opens. UIGameResultDialog shows why the battle flag matters: the key
    // is ignored in a battle and closes it at home.
    const Case cases[] = {{"UIGameExitTip", false, false, ""},
                          {"EnsureRetureHome", true, false, ""},
                          {"UIContinueGame", false, false, ""},
                          {"UILogOutTip", false, false, ""},
                          {"UIGamePauseDialog", true, true, "EnsureRetureHome"},
                          {"UIGamePauseDialog", false, true, "EnsureRetureHome"},
                          {"UIInGameRandomSkillDialog", true, false, ""},
                          {"UIInGameTurntableDialog", true, false, ""},
                          {"UIInGameAladDialog", true, true, ""},
                          {"UIInGameDevilFactoryDialog", true, true, ""},
                          {"UIInGameSkillShop", true, true, ""},
                          {"UIInGameTrainFactoryDialog", true, true, ""},
                          {"UIReBornPlayerDialog", true, false, ""},
                          {"UIGameDefeatedDialog", true, false, ""},
                          {"UIGameResultDialog", true, false, ""},
                          {"UIGameResultDialog", false, true, ""},
                          {"UIHome", true, false, "UIGamePauseDialog"},
                          {"UIHome", false, false, "UIGameExitTip"}};
    // Every panel named in the last column is also the top of some row, so this loop provides
    // prefabs for those too.
    for (const Case& c : cases)
        AddPanel(c.Top, c.Top == "UIHome" ? "" : R"("Layer": "Dialog")");
    Start();
    // With nothing open the key has nothing to act on and must simply return.
    UIManager::CloseTopUI(false);
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Top + (c.InGame ? " in a battle" : " at home"));
        Open(c.Top);
        UIManager::CloseTopUI(c.InGame);
        Settle();
        std::vector<std::string> expected;
        if (c.Closes)
            expected.push_back(c.Top + " OnClose");
        // The closing note comes before these. Init is among them because the follow-up panel is
        // opened with ShowUI, which is also why the loop waits first.
        if (!c.Opens.empty())
            for (const char* call : {" Init", " OnCreate", " SetData", " OnOpen"})
                expected.push_back(c.Opens + call);
        EXPECT_EQ(Calls(), expected);
        // Closes whatever the key left open, so the next row starts with its own panel on top. For
        // a row that opens nothing the name is just "prefab_", which matches no panel.
        UIManager::CloseUI("prefab_" + c.Top, true);
        UIManager::CloseUI("prefab_" + c.Opens, true);
    }
}

TEST_F(Panels, ResponsesReachEveryReceiverWhateverFails) {
    Start();
    Open("B");
    Open("A");
    InjectorFactory::ToSingleton<NetworkManager>();
    // Throws after noting, to show that a failing script does not keep the response from the
    // panels.
    UIManager::InitNetHandler([](std::int16_t opCode, std::string_view body) {
        calls.push_back(fmt::format("script {0} {1}", opCode, body.size()));
        throw std::runtime_error("script is broken");
    });
    InjectorFactory::ToSingleton<GameLogEventSignal>()->AddListener(
        [](const std::vector<int>& ids) { calls.push_back(testing::PrintToString(ids)); });
    broken = "B 1182";

    UIManager::NetResponseHandler({1182, "\x0a\x02\x05\x03", nullptr});
    // The log signal comes first with the ids read from the body, then the script with the raw
    // four bytes, then the panels in the order they were opened. The script and B both throw,
    // which gives the two errors, yet A is still reached.
    EXPECT_THAT(Calls(), ElementsAre("{ 5, 3 }", "script 1182 4", "B 1182", "A 1182"));
    EXPECT_EQ(m_Log.Errors().size(), 2u);
    // An empty body is valid and gives an empty list of ids.
    UIManager::NetResponseHandler({1182, "", nullptr});
    EXPECT_EQ(Calls().front(), "{}");

    // These two codes are reported in the log: 999 as a server that has closed, 1000 as a server
    // error with the id taken from the body, here 42.
    UIManager::NetResponseHandler({999, "", nullptr});
    UIManager::NetResponseHandler({1000, "\x08\x01\x10\x2a", nullptr});
    EXPECT_TRUE(m_Log.Has("服务器已关闭"));
    EXPECT_TRUE(m_Log.Has("服务器下行错误：Error OpCode = 1000, Error Id = 42"));
}

TEST_F(Panels, TheQueueOpensTheNextWhenOneCloses) {
    Start();
    // Cleared before the queue is started, so Tip must never appear.
    UIManager::AddAutoOpenPanel("prefab_Tip");
    UIManager::ClearAutoOpenPanel();
    UIManager::AddAutoOpenPanel("prefab_A", {1});
    UIManager::AddAutoOpenPanel("prefab_B", {2});
    // A is already waiting, so this entry is dropped and its 3 is never passed on.
    UIManager::AddAutoOpenPanel("prefab_A", {3});
    UIManager::AutoPopPanel();
    // Each close lets the next panel open. The last pass closes nothing; it gives a wrongly queued
    // third panel time to show up.
    for (const char* name : {"prefab_A", "prefab_B", ""}) {
        Settle();
        UIManager::CloseUI(name, true);
    }
    // Removes the notes of setting up, leaving the order in which the queue opens and closes.
    std::erase_if(calls, [](const std::string& call) {
        return call.find("Init") != call.npos || call.find("Create") != call.npos;
    });
    EXPECT_THAT(Calls(), ElementsAre("A SetData 1", "A OnOpen", "A OnClose", "B SetData 2", "B OnOpen", "B OnClose"));
}

TEST_F(Panels, SpritesAreLoadedOnceAndThenComeAtOnce) {
    for (const char* file : {"bundles/icons/Icons.spriteatlas/Coin.png", "bundles/icons/Icons.spriteatlas/Gem.png",
                             "builtin/Tips/Bulb.png"})
        m_Content.Add(file, Picture(2, 2).ToPng());
    // Maps a sprite to an atlas that does not exist, so the lookup succeeds but the load behind it
    // cannot.
    m_Content.Add("bundles/stale/StaleMap.txt", "Ghost|spriteatlas_Gone");
    Start();
    UIManager::ResMgr().InitializeAtlasMap("bytes_StaleMap", "stale.motor3d");
    const UIManager::SpriteCallback note = [](std::shared_ptr<Sprite> sprite) {
        calls.push_back(sprite ? sprite->Name() : "none");
    };
    UIManager::GetAtlasSprite("Coin", note);
    UIManager::GetSprite("Tips/Bulb", note);
    UIManager::GetSprite("Tips/Nothing", note);
    UIManager::GetAtlasSprite("Nothing", note);
    UIManager::GetAtlasSprite("Ghost", note);
    // Two of the three missing sprites are answered within the call; the third, like the real
    // ones, has to wait for a load to end.
    EXPECT_THAT(Calls(), ElementsAre("none", "none"));
    Settle();
    EXPECT_THAT(Calls(), testing::UnorderedElementsAre("Coin", testing::EndsWith("Bulb"), "none"));

    UIManager::GetAtlasSprite("Coin", note);
    // Gem was never asked for, but it shares an atlas with Coin and so comes at once too.
    UIManager::GetAtlasSprite("Gem", note);
    UIManager::GetSprite("Tips/Bulb", note);
    EXPECT_THAT(Calls(), ElementsAre("Coin", "Gem", testing::EndsWith("Bulb")));
    EXPECT_TRUE(UIManager::ResMgr().IsResident("icons.motor3d"));
}

TEST(QualityColors, UnknownQualitiesAreGrey) {
    // The known qualities run from 0 to 8; the values just outside, -1 and 9, both fall back to
    // grey. Comparing as pixels avoids depending on the last digits of a float.
    for (const auto& [quality, color] :
         {std::pair(-1, "#DCDCDC"), {0, "#CDDEE1"}, {4, "#FFBA00"}, {8, "#F660C7"}, {9, "#DCDCDC"}})
        EXPECT_EQ(Pixel::From(UIManager::GetQualityColor(quality)), Pixel::From(*Color::Parse(color))) << quality;
}

struct Item : UIView {
    using UIView::OnAwake;
};

TEST_F(Panels, ViewsAreRegisteredFromCreationToDestruction) {
    auto& controllers = InjectorFactory::Get<BaseControllerCenter>();
    const auto& views = InjectorFactory::Get<BaseViewCenter>();
    int added = 0;
    InjectorFactory::Get<AddViewSignal>().AddListener([&](IView*) { ++added; });
    SceneObject& object = SceneObject::Create("Object");
    // While inactive the object does not wake its components: the plain view has no centres yet,
    // while the UIView finds its controllers without waking.
    object.SetActive(false);
    View& view = object.AddComponent<View>();
    Item& item = object.AddComponent<Item>();
    EXPECT_EQ(view.ControllerCenter(), nullptr);
    EXPECT_EQ(item.ControllerCenter(), &controllers);

    object.SetActive(true);
    // An extra wake-up must not register the view again, so two views still give two additions.
    item.OnAwake();
    EXPECT_EQ(added, 2);
    EXPECT_EQ(view.ViewCenter(), &views);
    EXPECT_EQ(views.GetView<View>(), &view);

    ObjectPoolManager* pools = controllers.Registered<ObjectPoolManager>();
    EXPECT_EQ(view.PoolMgr(), pools);
    controllers.UnRegisteredAll();
    // The view answered once before the controllers were cleared and goes on giving the same
    // manager afterwards.
    EXPECT_EQ(view.PoolMgr(), pools);

    int removed = 0;
    InjectorFactory::Get<RemoveViewSignal>().AddListener([&](IView*) { ++removed; });
    // Destroying the object has to report each view once, matching the two additions.
    object.DestroyNow();
    EXPECT_EQ(removed, 2);
}

} // namespace
