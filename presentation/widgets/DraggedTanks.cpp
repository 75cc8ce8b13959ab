/*
 * Lets the player drag tanks in three settings and passes on where they end up. Beginning a drag
 * marks it or saves the old place, each drag event moves something under the pointer, and the end
 * hands the result to a script or a slot. TankUIDragButton and ArenaDragTank look up their script
 * functions on waking and keep a flag that stops a click from acting during a drag. ArenaTankItem
 * calls no script; it relies on the event system's selected object, which OnBeginDrag sets for the
 * two later steps.
 */
#include "presentation/widgets/DraggedTanks.h"

#include "battle/state/BattleManager.h"
#include "battle/world/LayerManager.h"
#include "engine/core/Describe.h"
#include "engine/render/Camera.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "framework/core/InjectorFactory.h"
#include "framework/ui/UIManager.h"
#include "framework/util/LoggerHelper.h"
#include "shell/script/LuaManager.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr float FloorRayLength = 1000;
constexpr std::string_view SlotTag = "ArenaTankItem";

/// Logs a function that is missing.
ScriptFunctionPtr FindFunction(std::string_view name) {
    // The result is null both without a registered LuaManager and without the function. Callers
    // test it before each call, so a drag still moves the tank when the script is missing.
    const LuaManager* scripts = InjectorFactory::Find<LuaManager>();
    ScriptFunctionPtr function = scripts ? scripts->GetFunction(name) : nullptr;
    if (!function)
        LoggerHelper::ErrorFormat("The script function {} is missing", name);
    return function;
}

template <class T>
void DescribeDrag(TypeBuilder<T>& type) {
    type.Method("OnBeginDrag", &T::OnBeginDrag).Method("OnDrag", &T::OnDrag).Method("OnEndDrag", &T::OnEndDrag);
}

} // namespace

void TankUIDragButton::Describe(TypeBuilder<TankUIDragButton>& type) {
    type.Base<Button>();
}

void TankUIDragButton::OnAwake() {
    Button::OnAwake();
    uicame = UIManager::UICamera;
    dragTarget = GetTransform().Find("TankGroup");
    beginDragFunc = FindFunction("UIEquipmentV2.BeginDrag");
    endDragFunc = FindFunction("UIEquipmentV2.EndDrag");
}

void TankUIDragButton::OnPointerClick(const PointerEvent& event) {
    // OnEndDrag clears the flag, so this holds back just a click that arrives before the end of
    // the drag.
    if (!dragHandle)
        Button::OnPointerClick(event);
}

void TankUIDragButton::OnBeginDrag(const PointerEvent&) {
    dragHandle = true;
    if (beginDragFunc)
        beginDragFunc->Call(dragTarget);
}

void TankUIDragButton::OnDrag(const PointerEvent& event) {
    if (!dragTarget || !uicame)
        return;
    dragTarget->SetPosition(uicame->ScreenToWorldPoint(Vec3(event.Position, 0)));
    // Zeroing the local z keeps the group in its parent's plane, whatever depth the camera's point
    // has, while x and y follow the pointer.
    dragTarget->SetLocalPosition(Vec3(Vec2(dragTarget->LocalPosition()), 0));
}

void TankUIDragButton::OnEndDrag(const PointerEvent&) {
    dragHandle = false;
    if (endDragFunc)
        endDragFunc->Call(dragTarget);
}

void ArenaDragTank::Describe(TypeBuilder<ArenaDragTank>& type) {
    type.Base<Component>()
        .Method("SetPostionList", &ArenaDragTank::SetPostionList)
        .Method("OnPointerDown", &ArenaDragTank::OnPointerDown)
        .Method("OnPointerClick", &ArenaDragTank::OnPointerClick);
    DescribeDrag(type);
}

void ArenaDragTank::OnAwake() {
    m_BeginDragFun = FindFunction("ArenaModel.BeginDragTank");
    m_EndDragFun = FindFunction("ArenaModel.EndDragTank");
}

void ArenaDragTank::OnPointerClick(const PointerEvent&) {
    if (!m_Drag)
        Battle().PvpExitBattleEvent(m_CurTankId);
}

void ArenaDragTank::OnBeginDrag(const PointerEvent&) {
    m_Drag = true;
    if (m_BeginDragFun)
        m_BeginDragFun->Call(m_CurTankId);
}

void ArenaDragTank::OnDrag(const PointerEvent& event) {
    const Camera* camera = Camera::Main();
    if (!camera)
        return;
    m_RayList.clear();
    PhysicsUtil::RaycastAll(camera->ScreenToWorldPoint(Vec3(event.Position, 0)), camera->GetTransform().Forward(),
                            &m_RayList, FloorRayLength, LayerManager::FloorLayerMask);
    // With no floor under the pointer, the tank stays where the previous event left it. With
    // several hits, the last in the list counts.
    if (m_RayList.empty())
        return;
    GetTransform().SetPosition(m_RayList.back().Point);
    GetTransform().SetEulerAngles(Vec3(0));
}

void ArenaDragTank::OnEndDrag(const PointerEvent&) {
    m_Drag = false;
    // The script gets the floor plane as x and y: a tank at (3, 0.5, 7) is reported as (3, 7, 0),
    // without its height.
    const Vec3 at = GetTransform().Position();
    if (m_EndDragFun)
        m_EndDragFun->Call(m_CurTankId, Vec3(at.x, at.z, 0));
}

void ArenaTankItem::Describe(TypeBuilder<ArenaTankItem>& type) {
    type.Base<Component>().Field("TankID", &ArenaTankItem::TankID).Field("canvasParent", &ArenaTankItem::canvasParent);
    DescribeDrag(type);
}

void ArenaTankItem::OnBeginDrag(const PointerEvent&) {
    EventSystem::SetSelected(&GetObject());
    beginParentTransform = GetTransform().Parent();
    GetTransform().SetParent(canvasParent.Get());
}

void ArenaTankItem::OnDrag(const PointerEvent& event) {
    SceneObject* selected = EventSystem::Selected();
    if (!selected)
        return;
    selected->GetTransform().SetLocalPosition(Vec3(event.Position, 0));
    SetCatchesRays(false); // or it would hide the slot under the pointer
}

void ArenaTankItem::OnEndDrag(const PointerEvent& event) {
    if (!EventSystem::Selected())
        return;
    SceneObject* under = event.Hovered.Target.Get();
    // The item hangs under canvasParent during the drag, so a tagged slot that held just this item
    // has no children now and counts as free again.
    const bool isFreeSlot =
        under && under != &GetObject() && under->Tag() == SlotTag && under->GetTransform().ChildCount() == 0;
    // Dropped anywhere else, the item goes back to its old parent. Zeroing the local position
    // afterwards places it on whichever parent it got.
    GetTransform().SetParent(isFreeSlot ? &under->GetTransform() : beginParentTransform.Get());
    GetTransform().SetLocalPosition(Vec3(0));
    SetCatchesRays(true);
}

void ArenaTankItem::SetCatchesRays(bool catches) {
    if (Image* image = GetComponent<Image>())
        image->SetCatchesRays(catches);
}
