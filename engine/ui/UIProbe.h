#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/window/Input.h"

/// Uses the UI as a player would, for tests and scripted runs; needs no display. Elements are named as `Scene::Find`
/// takes them: "Ok", or "UISettings/Footer/Ok". What can't be done throws `std::runtime_error` with the reason.
namespace Engine::UIProbe {

/// The texts that can be seen (active, not clear, not scrolled out of sight), from back to front and without their
/// marks: all of them, or those on and below one element. Whether something covers them doesn't count.
std::vector<std::string> Texts(std::string_view path = {});
/// The names of the elements that take a click, from back to front.
std::vector<std::string> Controls();
/// Whether one of those texts is exactly that.
bool Shows(std::string_view text);

/// The screen point of the element's middle.
Vec2 PointOf(std::string_view path);
/// Presses and releases the mouse on the element's middle, which takes two frames. Throws when the front element there
/// is neither it, nor below it, nor the control that it belongs to.
void Click(std::string_view path);
void ClickAt(Vec2 screenPoint);
/// Presses, moves in `steps` frames, and releases.
void Drag(Vec2 from, Vec2 to, int steps = 10);

// The pieces of a drag, for a pointer that stays down while the game runs. Each takes one frame.
void Press(Vec2 screenPoint);
void MoveTo(Vec2 screenPoint);
void LetGo();

/// Down and up again, which takes two frames.
void PressKey(Key key);

} // namespace Engine::UIProbe
