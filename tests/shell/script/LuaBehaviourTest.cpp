/*
 * Lets a panel made from a template run its Lua module and checks what passes between the two. The
 * panel calls the module's functions by name as it wakes, opens, closes and is destroyed, and the
 * module notes each call. In the other direction scripts use the global panel to add clicks or to
 * fill a list. Wake must come first, since it packs the script, starts the bridge and creates the
 * panel.
 */
#include "engine/scene/Template.h"
#include "engine/ui/RectTransform.h"
#include "framework/commands/CommonSignals.h"
#include "framework/sound/SoundSignals.h"
#include "shell/script/VellumLuaBehaviour.h"
#include "tests/shell/script/BridgeFixture.h"

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// A module whose every function notes its name and arguments.
constexpr char NotingModule[] = R"(Note("file")
    UITest = setmetatable({}, { __index = function(_, name)
        return function(...) Note(name, ...) end
    end }))";

// The buttons A and B begin without clicks. Bound has two from the template, one without an
// argument and one that passes A.
constexpr char Panel[] = R"({"components": {"RectTransform": {}, "LuaBehaviour": {"LuaPath": "UI/Test/UITest.lua"}},
    "children": [
        {"name": "A", "components": {"RectTransform": {}, "Button": {}}},
        {"name": "B", "components": {"RectTransform": {}, "Button": {}}},
        {"name": "Bound", "components": {"RectTransform": {}, "Button": {"OnClick": [
            {"target": {"ref": ""}, "method": "OnClick"},
            {"target": {"ref": ""}, "method": "OnClickEvent", "argument": {"ref": "A"}}]}}}]})";

// Both cells are inactive, as they are only templates to copy. Just Cell has the component that a
// scripted list needs, while Plain serves to be refused. The path has no .lua here, and both
// spellings are found.
constexpr char ListPanel[] = R"({"components": {"RectTransform": {},
        "VellumLuaBehaviour": {"LuaPath": "UI/Test/UITest", "scroller": {"ref": "List"}}},
    "children": [
        {"name": "Cell", "active": false, "components": {"RectTransform": {}, "VellumCellLuaBehaviour": {}}},
        {"name": "Plain", "active": false, "components": {"RectTransform": {}, "ListCell": {}}},
        {"name": "List", "components": {"RectTransform": {}, "ListView": {}}, "children": [
            {"name": "Viewport", "components": {"RectTransform": {}}, "children": [
                {"name": "Content", "components": {"RectTransform": {}}}]}]}]})";

struct ScriptPanel : BridgeFixture {
    // The script is added before Start launches the content. The global panel is set only after
    // Instantiate, so neither the module's body nor its Awake can use it, only what is called
    // later.
    template <class T = LuaBehaviour>
    T& Wake(std::string script, std::string_view panel = Panel) {
        m_Content.Add("scripts/UI/Test/UITest.lua", std::move(script));
        Start();
        m_Template = Template::FromText("P", panel);
        m_Panel = &m_Template->Instantiate();
        m_Lua.State().SetGlobal("panel", m_Panel->GetComponent<T>());
        return *m_Panel->GetComponent<T>();
    }

    void Click(std::string_view name) { m_Panel->GetTransform().Find(name)->GetComponent<Button>()->OnClick(); }

    std::shared_ptr<Template> m_Template;
    // Turns false once the object is destroyed.
    Handle<SceneObject> m_Panel;
};

TEST_F(ScriptPanel, ForwardsItsLifeAfterItsOwnWork) {
    NoteSignal<PlaySFXSignal>("sound");
    InjectorFactory::ToSingleton<RemoveViewSignal>()->AddListener(
        [this](IView*) { m_Notes.push_back("view removed"); });
    LuaBehaviour& panel = Wake(NotingModule);
    EXPECT_THAT(TakeNotes(), ElementsAre("file", testing::StartsWith("Awake P(Clone)")));

    // Replaces the noting version for this one name, to show that the C++ values arrive as a Lua
    // table counted from 1.
    Run("function UITest.SetData(data) Note('SetData', #data, data[2]) end");
    panel.OnCreate();
    panel.SetData({1, "two"});
    panel.OnOpen();
    panel.OnHide();
    panel.OnOpenAgain();
    panel.NetResponseHandler(1101, "body");
    Click("Bound");
    panel.OpenSound = "ogg_own";
    panel.OnOpen();
    panel.OnClose();
    m_Panel->DestroyNow();
    // OnCreate and OnHide are missing although the module would note any call, so neither is
    // forwarded. The panel's own sound comes before the script's OnOpen or OnClose, and the view
    // is removed after OnDestroy. An own OpenSound replaces the default one.
    EXPECT_THAT(TakeNotes(),
                ElementsAre("SetData 2 two", "sound ogg_sfx_UIMessagebox", "OnOpen", "OnOpenAgain",
                            "NetResponseHandler 1101 body", "OnClick", "OnClick P(Clone)/A", "sound ogg_own", "OnOpen",
                            "sound ogg_sfx_close", "OnClose", "OnDestroy", "view removed"));

    // Every new panel runs the module's file again instead of sharing the first one's.
    m_Template->Instantiate();
    EXPECT_EQ(TakeNotes().at(0), "file");
}

TEST_F(ScriptPanel, SkipsMissingFunctionsAndRaisesErrors) {
    bool removed = false;
    InjectorFactory::ToSingleton<RemoveViewSignal>()->AddListener([&](IView*) { removed = true; });
    // OnOpen is missing and is skipped without a log. OnClose is Lua's own error function, so
    // calling it raises to the caller.
    LuaBehaviour& panel = Wake("UITest = { OnClose = error, OnDestroy = function() error('late') end }");
    panel.OnOpen();
    EXPECT_THAT(m_Log.Errors(), ElementsAre());
    EXPECT_THROW(panel.OnClose(), ScriptError);

    // A weak table whose only entry nobody else holds. It is empty after the panel is destroyed,
    // which shows that the destruction runs a garbage collection.
    Run("weak = setmetatable({ {} }, { __mode = 'v' })");
    m_Panel->DestroyNow();
    // An error in OnDestroy is logged, not raised, so the removal is still told.
    EXPECT_TRUE(removed);
    EXPECT_EQ(Eval("#weak"), "0");

    SceneObject::Create("No path").AddComponent<LuaBehaviour>();
    EXPECT_THAT(m_Log.Errors(), ElementsAre(HasSubstr("late"), HasSubstr("no such script")));
}

TEST_F(ScriptPanel, HoldsOneClickOfAddClick) {
    Wake("");
    // A nil object or function is ignored and takes no hold, or the third call would fail like the
    // one for b below.
    Run(R"(a, b = Util.Child(panel, "A"), Util.Child(panel, "B")
        panel:AddClick(nil, Note); panel:AddClick(a, nil); panel:AddClick(a, Note); panel:RemoveClick(nil))");
    ExpectErrors({"panel:AddClick(b, Note)"});
    Click("A");
    Click("B");
    EXPECT_THAT(TakeNotes(), ElementsAre("P(Clone)/A"));

    // Removing by b frees the hold although a had it, and takes a's click away too.
    Run("panel:RemoveClick(b); panel:AddClick(b, Note)");
    Click("A");
    Click("B");
    EXPECT_THAT(TakeNotes(), ElementsAre("P(Clone)/B"));
    EXPECT_TRUE(m_Panel->GetTransform().Find("A")->GetComponent<Button>()->OnClick.IsEmpty());

    Run("panel:ClearClick()");
    Click("B");
    EXPECT_THAT(TakeNotes(), ElementsAre());
}

TEST_F(ScriptPanel, RemovesOnlyTheLastClickOfAButton) {
    Wake("");
    // The panel's root has no Button, so the first call adds nothing. The button a gets two
    // clicks, which run in the order they were added.
    Run(R"(a, b = Util.Child(panel, "A"), Util.Child(panel, "B")
        panel:AddButtonClick(panel.Object, Note)
        panel:AddButtonClick(a, function() Note("first") end)
        panel:AddButtonClick(a, Note)
        panel:AddButtonClick(b, Note)
        panel:AddButtonClick(Util.Child(panel, "Bound"), Note))");
    Click("A");
    EXPECT_THAT(TakeNotes(), ElementsAre("first", "P(Clone)/A"));

    // Takes away Note, the later of the two, and leaves "first".
    Run("panel:RemoveButtonClick(a)");
    Click("A");
    // Clearing must cope with a button that was destroyed while it still had a click.
    Run("Util.Child(panel, 'Bound'):DestroyNow(); panel:ClearClick()");
    Click("B");
    EXPECT_THAT(TakeNotes(), ElementsAre("first"));
}

TEST_F(ScriptPanel, FillsAListCountingDataFromOne) {
    // The count of 5.9 is cut to 5. Data counts from 1 but cells from 0, so the first cell is
    // noted as "set 1 0". It is 70 high and the others 50.
    auto& panel = Wake<VellumLuaBehaviour>(R"(UITest = {
        GetNumberOfCells = function() return 5.9 end,
        GetCellViewSize = function(_, index) return index == 1 and 70 or 50 end,
        GetCellView = function() return Util.Child(panel, "Cell") end,
        SetCellData = function(list, index, cellIndex, cell) Note("set", index, cellIndex, cell.Object.Name) end,
        CellViewInstantiated = function(list, cell) Note("made", list == panel.scroller) end,
        CellViewReused = function() Note("reused") end,
        RefreshOneCell = function(cell) Note("refresh", cell.Object.Name) end })",
                                           ListPanel);
    panel.OnOpen();
    Loop::Frames();
    EXPECT_EQ(panel.scroller->NumberOfCells(), 5);
    EXPECT_THAT(TakeNotes(), ElementsAre("made true", "set 1 0 Cell 1", "made true", "set 2 1 Cell 2"));

    Run("function UITest.ScrollerScrolledDelegate(_, value, position) Note('scrolled', value.y < 1, position) end");
    // Scrolls by exactly the first cell's height. That cell leaves the view and is reused for the
    // third, so the notes hold "reused" and "set 3 2".
    panel.scroller->SetScrollPosition(70);
    Loop::Frames();
    EXPECT_THAT(TakeNotes(), testing::IsSupersetOf({"reused", "set 3 2 Cell 3", "scrolled true 70"}));
    panel.scroller->RefreshActiveCellViews();
    EXPECT_THAT(TakeNotes(), testing::IsSupersetOf({"refresh Cell 2", "refresh Cell 3"}));
}

TEST_F(ScriptPanel, AScriptMayDestroyItsPanelWhileTheListAsks) {
    // The handle must be taken before OnOpen, because the panel is gone when the list has asked
    // for its count. The list has to stop there without touching it.
    const Handle panel = &Wake<VellumLuaBehaviour>(
        "UITest = { GetNumberOfCells = function() panel.Object:DestroyNow(); return 0 end }", ListPanel);
    panel->OnOpen();
    Loop::Frames();
    EXPECT_FALSE(panel);
}

TEST_F(ScriptPanel, AListWithoutItsFunctionsIsEmpty) {
    auto& panel = Wake<VellumLuaBehaviour>("UITest = {}", ListPanel);
    ListView& list = *panel.scroller;
    // Asked directly, a missing function answers 0 or null instead of raising.
    EXPECT_EQ(panel.GetNumberOfCells(list), 0);
    EXPECT_EQ(panel.GetCellViewSize(list, 0), 0);
    EXPECT_EQ(panel.GetCellView(list, 0, 0), nullptr);

    Run("function UITest.GetCellView() return Util.Child(panel, 'Plain') end");
    // The returned object has a ListCell but not the scripted cell's component, and that is an
    // error, not an empty cell.
    EXPECT_THROW(panel.GetCellView(list, 0, 0), ScriptError);
}

} // namespace
