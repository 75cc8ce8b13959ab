#pragma once

#include "engine/core/Callback.h"

namespace Engine {

/// The parts of a frame, in their order.
enum class Phase {
    // Once for every fixed step:
    FixedStep, ///< the components' fixed steps
    Contacts,  ///< trigger contacts

    // Once for every rendered frame:
    Loading,     ///< asynchronous loads and web requests advance
    Input,       ///< input is read, UI events are delivered
    Frame,       ///< the components' frame steps
    Routines,    ///< waiting routines and delayed calls
    Tweens,      ///< tweens
    Animation,   ///< animators and effects
    LateFrame,   ///< the components' late steps
    Destruction, ///< objects whose destruction was asked for go
    Layout,      ///< the UI lays itself out, sounds follow their objects
    Draw,        ///< the picture is drawn, when there is somewhere to draw it
    Count
};

/// The frame loop. It has no clock of its own: the program, or a test, tells it how much time has passed.
class Loop {
public:
    /// One frame of `seconds` real time: a fixed step for every 0.02 s of scaled time, then the rendered frame.
    static void Advance(float seconds = 1.0f / 60);
    /// `count` fixed steps alone; frame time and frame number stay.
    static void FixedSteps(int count = 1);
    /// `count` rendered frames of `seconds` real time each, without fixed steps.
    static void Frames(int count = 1, float seconds = 1.0f / 60);

    /// Runs `work` in that phase from now on, after the work added before. Its exceptions are logged. This is how the
    /// engine's rooms join the frame, each when it is first used; game code has the component hooks.
    static void Add(Phase phase, Action work);

private:
    static void BeginFrame(float seconds);
};

} // namespace Engine
