/*
 * Makes the UI's types known to the engine's type descriptions in a single call. Component and
 * event types are registered in groups, then four enums are described by pairs of text and value.
 */
#include "engine/ui/UITypes.h"

#include "engine/core/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/ListView.h"
#include "engine/ui/PhysicsRaycaster.h"
#include "engine/ui/RectClip.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"

namespace Engine {

void RegisterUITypes() {
    Register<RectTransform, UIComponent, Canvas, CanvasGroup, RectClip, Graphic, Image, Text>();
    Register<Control, Button, Toggle, Slider, TextField, DropDown, ScrollView, ListView, ListCell>();
    Register<Padding, LayoutGroup, HorizontalLayout, VerticalLayout, GridLayout, IgnoreLayout>();
    Register<EventSystem, PointerEvent, CanvasRaycaster, PhysicsRaycaster>();

    // The texts are written out by hand, apart from the enumerators: renaming an enumerator leaves
    // its text as it was, and a new one has no text until a pair is added to its list. The same
    // holds for the three enums below.
    DescribeEnum<CanvasMode>(
        {{"Screen", CanvasMode::Screen}, {"Camera", CanvasMode::Camera}, {"World", CanvasMode::World}});
    DescribeEnum<ImageFill>({{"None", ImageFill::None},
                             {"LeftToRight", ImageFill::LeftToRight},
                             {"RightToLeft", ImageFill::RightToLeft},
                             {"BottomToTop", ImageFill::BottomToTop},
                             {"TopToBottom", ImageFill::TopToBottom},
                             {"Clockwise", ImageFill::Clockwise},
                             {"CounterClockwise", ImageFill::CounterClockwise}});
    DescribeEnum<ScrollEnds>(
        {{"Elastic", ScrollEnds::Elastic}, {"Clamped", ScrollEnds::Clamped}, {"Free", ScrollEnds::Free}});
    DescribeEnum<PointerButton>(
        {{"Left", PointerButton::Left}, {"Right", PointerButton::Right}, {"Middle", PointerButton::Middle}});
}

} // namespace Engine
