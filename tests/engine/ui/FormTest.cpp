/*
 * A text field and a drop-down, both built from JSON under the name "Made", are worked by
 * simulated clicks, typing and keys. The tests compare what is on screen with what the change
 * listeners were told.
 */
#include "engine/ui/DropDown.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "tests/engine/ui/UIFixture.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

using Form = UIFixture;

void TypeIn(std::string_view text) {
    Input::FeedText(text);
    Loop::Frames();
}

TEST_F(Form, ATextFieldTakesWhatIsTypedOnlyWhileItIsSelected) {
    auto& field = *Make(R"({"components": {"RectTransform": {}, "Image": {},
                                           "TextField": {"Text": "a", "Label": {"ref": "Label"}}},
                            "children": [{"name": "Label", "components": {"RectTransform": {}, "Text": {}}}]})")
                       .GetComponent<TextField>();
    std::vector<std::string> heard;
    field.OnValueChanged.Add([&](std::string text) { heard.push_back(text); });

    // Text typed before the click is lost. Afterwards the bar marks the caret, one backspace
    // removes 中 whole although it is several bytes long, and Enter ends the typing, so "late" is
    // lost too.
    TypeIn("unseen");
    UIProbe::Click("Made");
    TypeIn("b中");
    EXPECT_TRUE(UIProbe::Shows("ab中|"));
    TypeIn("\b");
    UIProbe::PressKey(Key::Enter);
    TypeIn("late");
    EXPECT_TRUE(UIProbe::Shows("ab"));

    UIProbe::Click("Made");
    TypeIn("\b\b\b");
    EXPECT_THAT(heard, ElementsAre("ab中", "ab", ""));
}

TEST_F(Form, ADropDownOpensOverItsNeighboursAndClosesWithOrWithoutAChoice) {
    auto& list = *Make(R"({"components": {"RectTransform": {}, "Image": {},
                               "DropDown": {"Index": 1, "Options": ["x", "y", "z"], "Label": {"ref": "Label"}}},
                           "children": [{"name": "Label", "components": {"RectTransform": {}, "Text": {}}}]})")
                      .GetComponent<DropDown>();
    // Below is a later sibling and so lies in front of the closed control. Option 2 can be clicked
    // only if the open list comes above it.
    With<Image>("Below", {0, 0, 720, 580});
    std::vector<int> heard;
    list.OnValueChanged.Add([&](int index) { heard.push_back(index); });
    EXPECT_THAT(UIProbe::Texts(), ElementsAre("y"));

    UIProbe::Click("Made");
    UIProbe::ClickAt({10, 10});
    EXPECT_FALSE(list.IsOpen());
    UIProbe::Click("Made");
    UIProbe::Click("Option 2");
    EXPECT_THAT(UIProbe::Texts(), ElementsAre("z"));
    // 7 is held at the last index, 2, which is already chosen, so nobody is told. -1 becomes 0 and
    // is announced.
    list.SetIndex(7);
    list.SetIndex(-1);
    EXPECT_THAT(heard, ElementsAre(2, 0));
}

} // namespace
