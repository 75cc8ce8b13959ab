/*
 * Test classes derived from this fixture get a canvas that receives input, and helpers that put
 * elements on it by rectangle or from JSON. Elements go under the canvas unless a parent is given.
 */
#pragma once

#include "engine/core/Loop.h"
#include "engine/render/RenderTypes.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIProbe.h"
#include "engine/ui/UITypes.h"

#include <gmock/gmock.h>

// Works on anything with x and y, and ignores z. The tolerance absorbs rounding from turns, scales
// and cameras.
MATCHER_P2(IsAt, x, y, "") {
    *result_listener << "which is (" << arg.x << ", " << arg.y << ")";
    return std::abs(arg.x - static_cast<float>(x)) < 0.02f && std::abs(arg.y - static_cast<float>(y)) < 0.02f;
}

/// A canvas on a screen of 720 × 1280, so that its units are pixels.
class UIFixture : public testing::Test {
protected:
    UIFixture() {
        Engine::RegisterRenderTypes();
        Engine::RegisterUITypes();
        m_Root.GetObject().AddComponent<Engine::CanvasRaycaster>();
    }

    /// An element whose lower left corner is at that place from its parent's.
    Engine::RectTransform& Add(std::string name, Engine::Rect place, Engine::Transform* parent = nullptr) {
        Engine::RectTransform& rect = Engine::RectTransform::Create(std::move(name), parent ? parent : &m_Root);
        // With both anchors on the parent's corner the offsets are the element's corners: {100,
        // 200, 400, 200} reaches from (100, 200) to (500, 400).
        rect.SetAnchors({0, 0}, {0, 0});
        rect.SetOffsets(place.Min(), place.Max());
        return rect;
    }

    /// The same with an image and a `T`.
    template <class T>
    T& With(std::string name, Engine::Rect place, Engine::Component* parent = nullptr) {
        Engine::SceneObject& object =
            Add(std::move(name), place, parent ? &parent->GetTransform() : nullptr).GetObject();
        object.AddComponent<Engine::Image>();
        // `T` may be Image itself, which must not be added twice.
        return object.GetOrAddComponent<T>();
    }

    Engine::SceneObject& Make(std::string_view json) {
        Engine::SceneObject& object = Engine::Template::FromText("Made", json)->Instantiate(&m_Root);
        object.SetName("Made");
        return object;
    }

    static Engine::Vec2 LowerLeft(const Engine::RectTransform& rect) { return rect.WorldCorners()[0]; }

    // Has to stay ahead of m_Canvas, whose initialiser uses it. Both are made before the
    // constructor's body runs.
    Engine::RectTransform& m_Root = Engine::RectTransform::Create("Canvas");
    Engine::Canvas& m_Canvas = m_Root.GetObject().AddComponent<Engine::Canvas>();
};
