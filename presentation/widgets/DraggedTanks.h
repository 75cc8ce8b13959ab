#pragma once

#include "engine/script/ScriptFunction.h"
#include "engine/ui/Button.h"
#include "framework/util/PhysicsUtil.h"

/// All three steps of a drag.
struct WholeDragHandler : Engine::BeginDragHandler, Engine::DragHandler, Engine::EndDragHandler {};

/// A tank on the equipment screen. Its child "TankGroup" follows a drag, and the screen's script puts it down.
class TankUIDragButton final : public Engine::Button, public WholeDragHandler {
public:
    static void Describe(Engine::TypeBuilder<TankUIDragButton>& type);

    void OnPointerClick(const Engine::PointerEvent& event) override;
    void OnBeginDrag(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;
    void OnEndDrag(const Engine::PointerEvent& event) override;

private:
    void OnAwake() override;

    Engine::Handle<Engine::Transform> dragTarget;
    Engine::Handle<Engine::Camera> uicame;
    Engine::ScriptFunctionPtr beginDragFunc;
    Engine::ScriptFunctionPtr endDragFunc;
    /// A drag is under way.
    bool dragHandle = false;
};

/// A tank on the arena's formation board: a drag slides it over the floor, a click asks to take it off.
class ArenaDragTank final : public Engine::Component,
                            public Engine::PointerDownHandler,
                            public Engine::PointerClickHandler,
                            public WholeDragHandler {
public:
    static void Describe(Engine::TypeBuilder<ArenaDragTank>& type);

    void SetPostionList(int tankId) { m_CurTankId = tankId; }

    /// Only keeps the press from the objects above.
    void OnPointerDown(const Engine::PointerEvent&) override {}
    void OnPointerClick(const Engine::PointerEvent& event) override;
    void OnBeginDrag(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;
    void OnEndDrag(const Engine::PointerEvent& event) override;

private:
    void OnAwake() override;

    std::vector<Engine::RaycastHit> m_RayList;
    int m_CurTankId = 0;
    bool m_Drag = false;
    Engine::ScriptFunctionPtr m_BeginDragFun;
    Engine::ScriptFunctionPtr m_EndDragFun;
};

/// A tank in the arena's formation list, which can be dragged to an empty slot (an object tagged "ArenaTankItem").
class ArenaTankItem final : public Engine::Component, public WholeDragHandler {
public:
    static void Describe(Engine::TypeBuilder<ArenaTankItem>& type);

    void OnBeginDrag(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;
    void OnEndDrag(const Engine::PointerEvent& event) override;

    int TankID = 0;
    /// The item's parent during a drag, whose local positions are taken to be screen points.
    Engine::Handle<Engine::Transform> canvasParent;

private:
    void SetCatchesRays(bool catches);

    /// The slot that it came from.
    Engine::Handle<Engine::Transform> beginParentTransform;
};
