/*
 * Moves objects between panels and records which object is on top in which panel, with the
 * preferences as an optional store that `Init` reads back. A press from `ObjectEvents`, or a
 * script's call through `AIManager`, reaches `PointerDown`, which makes the object follow the
 * pointer or glide to a panel. Both ways end in `PointerUp`, which tries the panels under the
 * object and sends it back where the drag began if none takes it. The shared state is the
 * manager's `IdManager`, with a panel's `PanelIdManager` beside it where several objects fit, and
 * the two have to change in step. `Init` must run before a drag, since it sizes the records and
 * takes the homes.
 */
#include "presentation/widgets/DragDrop.h"

#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "engine/prefs/Preferences.h"
#include "engine/scene/Scene.h"
#include "engine/window/Input.h"
#include "framework/util/ProgressLog.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

using Platforms = DragDropManager::Platforms;
using DragModes = DragDropManager::DragModes;
using Position = PanelSettings::ObjectPosStates;
using Lock = PanelSettings::ObjectLockStates;
using Replace = PanelSettings::ObjectReplace;

DragDropManager* FindManager() {
    const SceneObject* object = Scene::Find("DDM");
    return object ? object->GetComponent<DragDropManager>() : nullptr;
}

Vec2 PlaceOf(const PanelSettings& panel) {
    return Vec2(panel.GetTransform().Position());
}

// The tolerance grows with the length of `b`, because floats get coarser further out: for a goal
// at (300, 400) it is 500 * 1e-6 = 0.0005. Within a length of 1 it stays at 1e-6, so a goal at the
// origin can still be reached.
bool IsAlmost(Vec2 a, Vec2 b) {
    return glm::distance(a, b) <= 1e-6f * std::max(glm::length(b), 1.0f);
}

} // namespace

void DragDropManager::Describe(TypeBuilder<DragDropManager>& type) {
    DescribeEnum<Platforms>({{"PC", Platforms::PC}, {"Mobile", Platforms::Mobile}});
    DescribeEnum<DragModes>(
        {{"ChangeToMousePos", DragModes::ChangeToMousePos}, {"DoNotChange", DragModes::DoNotChange}});
    type.Base<Component>()
        .StaticProperty("DDM", [] { return DDM; })
        .Field("TargetPlatform", &DragDropManager::TargetPlatform)
        .Field("DraggingModes", &DragDropManager::DraggingModes)
        .Field("AllPanels", &DragDropManager::AllPanels)
        .Field("AllObjects", &DragDropManager::AllObjects)
        .Field("FirstCanvas", &DragDropManager::FirstCanvas)
        .Field("SecondCanvas", &DragDropManager::SecondCanvas)
        .Field("SaveStates", &DragDropManager::SaveStates)
        .Property("IdManager", &DragDropManager::IdManager, &DragDropManager::IdManager)
        .Property("ObjectsOrder", &DragDropManager::ObjectsOrder, &DragDropManager::ObjectsOrder)
        .Method("Init", &DragDropManager::Init)
        .Method("SetPanelObject", &DragDropManager::SetPanelObject)
        .Static("Reset", &DragDropManager::Reset)
        .Static("GetPanelObject", &DragDropManager::GetPanelObject)
        .Static("GetObjectPanel", &DragDropManager::GetObjectPanel)
        .Static("GetPanelObjects", &DragDropManager::GetPanelObjects);
}

void DragDropManager::OnStart() {
    DDM = this;
    Init();
}

void DragDropManager::Init() {
    // Appends one empty record per panel. `Reset` clears the list beforehand, so that slot n again
    // starts empty for panel n. The slot walks below stop at the shorter of the two lists and
    // would visit nothing without this.
    IdManager.resize(IdManager.size() + AllPanels.size());
    ForEachObject([this](ObjectSettings& object) { AddToOrder(object); });
    // Before the homes are taken, which saves the lists anew.
    ForEachSlot([this](PanelSettings& panel, std::size_t) {
        if (SaveStates && panel.HoldsSeveral())
            panel.ReadList();
    });
    // Homes come from the places in the scene, so this must precede `Restore`, which moves the
    // objects to their saved places.
    ForEachObject([this](ObjectSettings& object) { TakeHome(object); });
    if (!SaveStates)
        return;
    ForEachObject([this](ObjectSettings& object) { Restore(object); });
    // Runs last because `Restore` leaves the record with whichever covered object came last in
    // `AllObjects`. The saved list then sets the true top object and the stacking.
    ForEachSlot([](PanelSettings& panel, std::size_t) {
        if (panel.HoldsSeveral())
            panel.LoadObjectsList();
    });
}

// Insertion into a list sorted by sibling index. The search runs from the back to the last object
// with a lower index, and `base()` points just behind it: with indices 1 and 4 present, 3 stops at
// 1 and goes in before 4. If none is lower, the object goes to the front.
void DragDropManager::AddToOrder(ObjectSettings& object) {
    const int index = object.GetTransform().SiblingIndex();
    const auto behind = std::find_if(ObjectsOrder.rbegin(), ObjectsOrder.rend(), [index](const auto& other) {
        return other && other->GetTransform().SiblingIndex() < index;
    });
    ObjectsOrder.emplace(behind.base(), &object);
}

void DragDropManager::TakeHome(ObjectSettings& object) {
    object.FirstPos = object.GetTransform().Position();
    object.FirstScale = object.GetTransform().LocalScale();
    ForEachSlot([&](PanelSettings& panel, std::size_t slot) {
        // Runs for each panel that covers the object, so an object over two overlapping panels is
        // recorded in both slots.
        if (!panel.Covers(object))
            return;
        object.DefaultPanel = true;
        // With a saved place the object may be in another panel by now, so `Restore` makes the
        // record once it has moved there. `DefaultPanel` is set before this, as it concerns the
        // home alone.
        if (object.HasSavedPlace())
            return;
        object.ApplyDropScale();
        // The saved list was read just before and may name the object already; adding it again
        // would list it twice.
        if (panel.HoldsSeveral() && !(SaveStates && panel.Lists(object.Id)))
            panel.SetMultiObject(object.Id);
        object.Dropped = true;
        IdManager[slot] = object.Id;
    });
}

void DragDropManager::Restore(ObjectSettings& object) {
    // Only reported, not fatal: without an id there is no key to save under, so the check below
    // ends the work for this object.
    if (object.Id.empty())
        LoggerHelper::Error("Set the Id of <" + object.GetObject().Name() + "> Object to use save system with it!");
    if (!object.HasSavedPlace())
        return;
    object.SetPlace({Preferences::GetFloat(object.Id + "X"), Preferences::GetFloat(object.Id + "Y")});
    // The record isn't saved itself but found again from the position, so a panel that has moved
    // since no longer counts the object as its own.
    ForEachSlot([&](const PanelSettings& panel, std::size_t slot) {
        if (!panel.Covers(object))
            return;
        object.ApplyDropScale();
        object.Dropped = true;
        IdManager[slot] = object.Id;
    });
}

// Changes the record alone: no object moves, and a panel's list stays as it is. `at` throws for an
// index outside the list, and for a negative one too, which the cast turns into a huge number.
void DragDropManager::SetPanelObject(int panelIndex, std::string objectId) {
    IdManager.at(static_cast<std::size_t>(panelIndex)) = std::move(objectId);
}

void DragDropManager::Reset() {
    if (!DDM)
        return;
    DragDropManager& manager = *DDM;
    // Going from back to front and putting each object last rebuilds the old stacking: A, B, C
    // moved in that order end as A, B, C, with C on top.
    for (const auto& object : manager.ObjectsOrder)
        if (object)
            object->GetTransform().SetAsLastSibling();
    manager.ForEachObject([](ObjectSettings& object) {
        object.Dropped = false;
        object.GetTransform().SetPosition(object.FirstPos);
        // `Init` below brings saved places back, so the home has to be saved first, or the object
        // would return to where it was before the reset.
        object.SavePlace(Vec2(object.FirstPos));
        if (object.ScaleOnDropped)
            object.GetTransform().SetLocalScale(object.FirstScale);
    });
    // Needs the objects at home already, since `Covers` tests where they are now.
    manager.ForEachSlot([&](PanelSettings& panel, std::size_t) {
        if (!panel.HoldsSeveral())
            return;
        panel.ClearList();
        // `Init` expects an object with a saved place to be in the saved list.
        manager.ForEachObject([&](ObjectSettings& object) {
            if (object.HasSavedPlace() && panel.Covers(object) && !panel.Lists(object.Id))
                panel.SetMultiObject(object.Id);
        });
    });
    // `Init` appends to both lists, so what is left in them would shift the slots and double the
    // order.
    manager.IdManager.clear();
    manager.ObjectsOrder.clear();
    manager.Init();
}

// Empty both for an unknown panel and for one without an object.
std::string DragDropManager::GetPanelObject(const std::string& panelId) {
    std::string found;
    if (DDM)
        DDM->ForEachSlot([&](const PanelSettings& panel, std::size_t slot) {
            if (panel.Id == panelId)
                found = DDM->IdManager[slot];
        });
    return found;
}

std::string DragDropManager::GetObjectPanel(const std::string& objectId) {
    std::string found;
    if (DDM)
        DDM->ForEachSlot([&](const PanelSettings& panel, std::size_t slot) {
            // A panel for several objects answers for all it lists, while a record names just the
            // top one.
            if (panel.HoldsSeveral() ? panel.Lists(objectId) : DDM->IdManager[slot] == objectId)
                found = panel.Id;
        });
    return found;
}

std::vector<std::string> DragDropManager::GetPanelObjects(const std::string& panelId) {
    std::vector<std::string> found;
    if (DDM)
        DDM->ForEachSlot([&](const PanelSettings& panel, std::size_t) {
            if (panel.Id == panelId)
                found = panel.PanelIdManager;
        });
    return found;
}

// Without a touch, a mobile target falls back to the mouse position. Without a camera, screen
// coordinates serve as world coordinates with z at 0; with one, the point is taken at the canvas's
// plane distance.
Vec3 DragDropManager::PointerPosition() const {
    const bool byTouch = TargetPlatform == Platforms::Mobile && Input::TouchCount() > 0;
    const Vec2 point = byTouch ? Input::Touches().front().Position : Input::MousePosition();
    const Camera* camera = FirstCanvas ? FirstCanvas->EventCamera() : nullptr;
    return camera ? camera->ScreenToWorldPoint(Vec3(point, FirstCanvas->PlaneDistance())) : Vec3(point, 0);
}

void DragDropMember::Describe(TypeBuilder<DragDropMember>& type) {
    type.Base<Component>().Property("DDM", &DragDropMember::Manager, &DragDropMember::DDM);
}

// The lookup is repeated while the handle is empty, so a manager that appears later is still
// found. Methods that use `DDM` directly rely on a caller having come through here.
DragDropManager* DragDropMember::Manager() {
    if (!DDM)
        DDM = FindManager();
    return DDM.Get();
}

void PanelSettings::Describe(TypeBuilder<PanelSettings>& type) {
    DescribeEnum<Position>({{"UseObjectSettings", Position::UseObjectSettings},
                            {"DroppedPosition", Position::DroppedPosition},
                            {"PanelPosition", Position::PanelPosition}});
    DescribeEnum<Lock>({{"UseObjectSettings", Lock::UseObjectSettings},
                        {"LockObject", Lock::LockObject},
                        {"DoNotLockObject", Lock::DoNotLockObject}});
    DescribeEnum<Replace>({{"Allowed", Replace::Allowed},
                           {"NotAllowed", Replace::NotAllowed},
                           {"MultiObjectMode", Replace::MultiObjectMode}});
    type.Base<DragDropMember>()
        .Field("Id", &PanelSettings::Id)
        .Field("ObjectPosition", &PanelSettings::ObjectPosition)
        .Field("LockObject", &PanelSettings::LockObject)
        .Field("ObjectReplacement", &PanelSettings::ObjectReplacement)
        .Property("PanelIdManager", &PanelSettings::PanelIdManager, &PanelSettings::PanelIdManager)
        .Method("SetupPanelEvents", &PanelSettings::SetupPanelEvents)
        .Method("SetMultiObject", &PanelSettings::SetMultiObject)
        .Method("RemoveMultiObject", &PanelSettings::RemoveMultiObject)
        .Method("LoadObjectsList", &PanelSettings::LoadObjectsList);
    DescribeEvent(type, "OnObjectDropped", &PanelSettings::OnObjectDropped, "ObjectDropped");
}

void PanelSettings::SetMultiObject(std::string objectId) {
    PanelIdManager.push_back(std::move(objectId));
    SaveList();
}

// The list gets one shorter and `SaveList` only writes, so the last saved key has to go first.
// Removing a from a, b, c deletes key 2, then b and c are written to keys 0 and 1. If the id isn't
// listed, `SaveList` writes the deleted key back.
void PanelSettings::RemoveMultiObject(const std::string& objectId) {
    if (IsSaving() && !PanelIdManager.empty())
        Preferences::DeleteKey(Key(PanelIdManager.size() - 1));
    if (const auto listed = std::ranges::find(PanelIdManager, objectId); listed != PanelIdManager.end())
        PanelIdManager.erase(listed);
    SaveList();
}

void PanelSettings::LoadObjectsList() {
    if (!Manager())
        return;
    ReadList();
    // Each listed object goes on top of the one before and overwrites the record, so the last one
    // that exists ends up as the top object. Ids without an object leave the record alone.
    for (const std::string& objectId : PanelIdManager)
        DDM->ForEachObject(objectId, [&](ObjectSettings& object) {
            object.GetTransform().SetAsLastSibling();
            DDM->ForEachSlot([&](const PanelSettings& panel, std::size_t slot) {
                if (panel.Id == Id)
                    DDM->IdManager[slot] = objectId;
            });
        });
}

bool PanelSettings::Lists(const std::string& objectId) const {
    return std::ranges::find(PanelIdManager, objectId) != PanelIdManager.end();
}

// The panel's own setting wins; the object's flag counts only under `UseObjectSettings`.
bool PanelSettings::Locks(const ObjectSettings& object) const {
    return LockObject == Lock::LockObject || (LockObject == Lock::UseObjectSettings && object.LockObject);
}

// Tests the object's position alone, so an overlap of the edges isn't enough. A panel without a
// `RectTransform` covers nothing.
bool PanelSettings::Covers(const ObjectSettings& object) const {
    const RectTransform* rect = RectTransform::Of(&GetTransform());
    return rect && rect->Contains(Vec2(object.GetTransform().Position()), nullptr);
}

void PanelSettings::SaveList() {
    if (!IsSaving())
        return;
    for (std::size_t place = 0; place < PanelIdManager.size(); ++place)
        Preferences::SetString(Key(place), PanelIdManager[place]);
}

void PanelSettings::ReadList() {
    if (!Manager())
        return;
    // Looks at as many keys as there are objects, and passes over gaps instead of stopping at the
    // first.
    for (std::size_t place = 0; place < DDM->AllObjects.size(); ++place) {
        const std::string key = Key(place);
        if (std::string objectId = Preferences::GetString(key); Preferences::HasKey(key) && !Lists(objectId))
            PanelIdManager.push_back(std::move(objectId));
    }
}

void PanelSettings::ClearList() {
    // Takes the larger count, since the preferences may hold more keys than the list in memory,
    // and `ReadList` would bring those back.
    if (IsSaving())
        for (std::size_t place = 0; place < std::max(PanelIdManager.size(), DDM->AllObjects.size()); ++place)
            Preferences::DeleteKey(Key(place));
    PanelIdManager.clear();
}

void ObjectSettings::Describe(TypeBuilder<ObjectSettings>& type) {
    // Passes the same member for reading and for writing.
    const auto state = [&type](const char* name, auto member) { type.Property(name, member, member); };
    type.Base<DragDropMember>()
        .Field("Id", &ObjectSettings::Id)
        .Field("UserControl", &ObjectSettings::UserControl)
        .Field("AIControl", &ObjectSettings::AIControl)
        .Field("ReturnSmoothly", &ObjectSettings::ReturnSmoothly)
        .Field("ReturnSpeed", &ObjectSettings::ReturnSpeed)
        .Field("ScaleOnDrag", &ObjectSettings::ScaleOnDrag)
        .Field("DragScale", &ObjectSettings::DragScale)
        .Field("StayDroppedPos", &ObjectSettings::StayDroppedPos)
        .Field("ScaleOnDropped", &ObjectSettings::ScaleOnDropped)
        .Field("DropScale", &ObjectSettings::DropScale)
        .Field("LockObject", &ObjectSettings::LockObject)
        .Field("ReturnObject", &ObjectSettings::ReturnObject)
        .Field("ReplaceSmoothly", &ObjectSettings::ReplaceSmoothly)
        .Field("ReplacementSpeed", &ObjectSettings::ReplacementSpeed)
        .Field("SwitchObjects", &ObjectSettings::SwitchObjects)
        .Field("MoveSmoothly", &ObjectSettings::MoveSmoothly)
        .Field("MovementSpeed", &ObjectSettings::MovementSpeed)
        .Field("FilterPanels", &ObjectSettings::FilterPanels)
        .Field("AllowedPanels", &ObjectSettings::AllowedPanels)
        .Method("PointerDown", &ObjectSettings::PointerDown)
        .Method("PointerUp", &ObjectSettings::PointerUp);
    type.Property("thisRT", [](ObjectSettings& self) { return RectTransform::Of(&self.GetTransform()); })
        .Property("differenceX", [](ObjectSettings& self) { return self.m_Difference.x; })
        .Property("differenceY", [](ObjectSettings& self) { return self.m_Difference.y; });
    state("thisParent", &ObjectSettings::thisParent);
    state("MousePos", &ObjectSettings::MousePos);
    state("PDown", &ObjectSettings::PDown);
    state("Dropped", &ObjectSettings::Dropped);
    state("OnReturning", &ObjectSettings::OnReturning);
    state("CheckStatus", &ObjectSettings::CheckStatus);
    state("DefaultPanel", &ObjectSettings::DefaultPanel);
    state("CurrentPos", &ObjectSettings::CurrentPos);
    state("FirstPos", &ObjectSettings::FirstPos);
    state("FirstScale", &ObjectSettings::FirstScale);
    DescribeEvent(type, "OnBeginDragging", &ObjectSettings::OnBeginDragging, "BeginDragging");
    DescribeEvent(type, "OnDragDropFailed", &ObjectSettings::OnDragDropFailed, "DragDropFailed");
    DescribeEvent(type, "OnDroppedSuccessfully", &ObjectSettings::OnDroppedSuccessfully, "DroppedSuccessfully");
}

void ObjectSettings::OnStart() {
    DragDropMember::OnStart();
    // The parent that `PointerUp` restores, since a drag may move the object under `SecondCanvas`.
    thisParent = GetTransform().Parent();
}

void ObjectSettings::OnFrame(float) {
    if (!PDown || !DDM)
        return;
    MousePos = DDM->PointerPosition();
    SetPlace(Vec2(MousePos) + m_Difference);
}

// Zero means the object can't be moved: its panel locks it, or another object lies on top of it in
// a panel for several. It uses `DDM` unchecked, so callers ask `Manager()` first.
int ObjectSettings::WaysOut() {
    if (!Dropped)
        return 1;
    int count = 0;
    DDM->ForEachSlot([&](const PanelSettings& panel, std::size_t slot) {
        count += DDM->IdManager[slot] == Id && !panel.Locks(*this);
    });
    return count;
}

void ObjectSettings::PointerDown(const std::string& state, const std::string& panelId) {
    const bool byUser = state == "User";
    // A state other than "User" or "AI" is ignored, as is one whose control flag is off.
    if (!(byUser ? UserControl : state == "AI" && AIControl) || !Manager())
        return;
    // The count is taken once, before the first round, so an object on top in two unlocked slots
    // begins twice and raises the event twice. `DDM` is tested again each round because listeners
    // have run in between.
    for (int left = WaysOut(); left > 0 && DDM; --left)
        BeginDragging(byUser, panelId);
}

void ObjectSettings::BeginDragging(bool byUser, const std::string& panelId) {
    // Must be taken before the object moves: a failed drop, `ReturnObject` and a switch all lead
    // back to this place.
    CurrentPos = GetTransform().Position();
    if (ScaleOnDrag)
        GetTransform().SetLocalScale(DragScale);
    if (DDM->SecondCanvas)
        GetTransform().SetParent(&DDM->SecondCanvas->GetTransform());
    if (byUser) {
        const bool keepsOffset = DDM->DraggingModes == DragModes::DoNotChange;
        MousePos = DDM->PointerPosition();
        // With the object at (110, 45) and the pointer at (100, 50) the kept offset is (10, -5),
        // which `OnFrame` adds to the pointer. A zero offset makes the object jump to the pointer
        // instead.
        m_Difference = keepsOffset ? Place() - Vec2(MousePos) : Vec2(0);
        PDown = true;
    } else {
        const AIManager* mover = DDM->GetComponent<AIManager>();
        DDM->ForEachSlot([&](const PanelSettings& panel, std::size_t) {
            // The glide ends with `PointerUp`, so a scripted move passes the same panel checks as
            // a user's drop.
            if (panel.Id == panelId)
                StartRoutine(*this,
                             Glide(this, PlaceOf(panel), mover ? mover->MovementSpeed : 1, /*thenRelease=*/true));
        });
    }
    OnBeginDragging();
}

void ObjectSettings::PointerUp() {
    // A drag leaves the records untouched, so an object that could be picked up normally still has
    // its way out here.
    if (!Manager() || WaysOut() == 0)
        return;
    PDown = false;
    CheckStatus = false;
    // Several panels may take the same release. A drop can move the object, and the panels after
    // it are then tested against its new place.
    DDM->ForEachSlot([this](PanelSettings& panel, std::size_t slot) {
        if (!panel.Covers(*this))
            return;
        // With the filter on, a panel is tried as often as its id stands in `AllowedPanels`, so
        // not at all when it is missing.
        for (auto tries = FilterPanels ? std::ranges::count(AllowedPanels, panel.Id) : 1; tries > 0 && DDM; --tries)
            TryPanel(panel, slot);
    });
    // `TryPanel` sets the flag, so it is still false if no panel lay under the object or all of
    // them refused.
    if (!CheckStatus) {
        Send(*this, Vec2(CurrentPos), ReturnSmoothly, ReturnSpeed);
        ProgressLog::Write("drop action1");
        GetTransform().SetLocalScale(FirstScale);
        OnDragDropFailed();
    }
    ProgressLog::Write("reset to origin parent");
    // The listeners above may have destroyed the object or its old parent.
    if (thisParent && !IsDestroyed())
        GetTransform().SetParent(thisParent.Get());
}

void ObjectSettings::TryPanel(PanelSettings& panel, std::size_t slot) {
    if (const std::string& occupant = DDM->IdManager[slot]; !occupant.empty() && occupant != Id) {
        bool refused = panel.ObjectReplacement == Replace::NotAllowed;
        // An occupant still gliding can't be displaced, as a second glide would pull it towards
        // another goal.
        DDM->ForEachObject(occupant, [&](const ObjectSettings& other) { refused |= other.OnReturning; });
        if (refused)
            return;
    }
    CheckStatus = true;
    Drop(panel, slot);
}

void ObjectSettings::Drop(PanelSettings& panel, std::size_t slot) {
    if (ReturnObject)
        GetTransform().SetPosition(CurrentPos);
    else
        Dropped = true;
    ProgressLog::Write("drop action2");
    GetTransform().SetLocalScale(FirstScale);
    // Under `UseObjectSettings` the object's `StayDroppedPos` decides whether it snaps to the
    // panel; `DroppedPosition` leaves it where it was released.
    if (!StayDroppedPos && !ReturnObject && panel.ObjectPosition != Position::DroppedPosition)
        SetPlace(PlaceOf(panel));
    SavePlace(Place());

    // A copy, because the steps below rewrite the records.
    const std::string occupant = DDM->IdManager[slot];
    // Comes before the old records are cleared, since `Switch` finds the slot this object came
    // from by its record. A panel for several piles objects up and displaces none.
    const bool switched =
        !occupant.empty() && occupant != Id && panel.ObjectReplacement == Replace::Allowed && Displace(occupant);
    // Takes the object out of the list it came from before the record is cleared, so that the one
    // below moves up: when c leaves a, b, c, the list becomes a, b and the record b. After a
    // switch the occupant has already taken over that place in the list.
    DDM->ForEachSlot([&](PanelSettings& previous, std::size_t previousSlot) {
        if (DDM->IdManager[previousSlot] != Id || !previous.HoldsSeveral())
            return;
        if (!switched)
            previous.RemoveMultiObject(Id);
        ClearPreviousRecords();
    });
    if (panel.HoldsSeveral()) {
        ClearPreviousRecords();
        panel.SetMultiObject(Id);
    }
    if (Dropped)
        ApplyDropScale();
    // Frees the slot the object came from. If two overlapping, empty panels for one object both
    // take the drop, the second clears the first one's record, and the later slot keeps the
    // object.
    if (!(SwitchObjects || DefaultPanel) || DDM->IdManager[slot].empty())
        ClearPreviousRecords();
    DDM->IdManager[slot] = Id;
    // `PanelPosition` overrules both `StayDroppedPos` and `ReturnObject`.
    if (panel.ObjectPosition == Position::PanelPosition)
        SetPlace(PlaceOf(panel));
    // The events come last, so that listeners find the records finished.
    panel.SetupPanelEvents();
    OnDroppedSuccessfully();
}

// A switch is wanted if this object asks for it or if either of the two has its home in a panel.
// It fails when this object came from outside the panels, and the occupant then goes home.
bool ObjectSettings::Displace(const std::string& occupant) {
    bool switches = SwitchObjects || DefaultPanel;
    DDM->ForEachObject(occupant, [&](const ObjectSettings& other) { switches |= other.DefaultPanel; });
    if (switches && Switch(occupant))
        return true;
    DDM->ForEachObject(occupant, [this](ObjectSettings& other) {
        // Clears the flag and tests its old value in one step, so an occupant that isn't dropped
        // stays where it is.
        if (!std::exchange(other.Dropped, false))
            return;
        other.GetTransform().SetLocalScale(other.FirstScale);
        Send(other, Vec2(other.FirstPos), ReplaceSmoothly, ReplacementSpeed);
    });
    return false;
}

// Gives the occupant the first slot that names this object, and the place where the drag began.
// `Drop` writes this object into the occupant's old slot afterwards.
bool ObjectSettings::Switch(const std::string& occupant) {
    bool switched = false;
    DDM->ForEachSlot([&](PanelSettings& previous, std::size_t slot) {
        if (switched || DDM->IdManager[slot] != Id)
            return;
        switched = true;
        DDM->ForEachObject(occupant, [&](ObjectSettings& other) {
            if (previous.HoldsSeveral()) {
                // The list follows the record, with the occupant as its latest arrival and thus on
                // top.
                previous.RemoveMultiObject(Id);
                previous.SetMultiObject(occupant);
            }
            DDM->IdManager[slot] = occupant;
            other.GetTransform().SetAsLastSibling();
            Send(other, Vec2(CurrentPos), MoveSmoothly, MovementSpeed);
        });
    });
    return switched;
}

void ObjectSettings::ClearPreviousRecords() {
    DDM->ForEachSlot([this](const PanelSettings& panel, std::size_t slot) {
        // A panel for several hands its record to the last one listed. The object must be off that
        // list by then, or the record could name it again.
        if (std::string& record = DDM->IdManager[slot]; record == Id)
            record = panel.HoldsSeveral() && !panel.PanelIdManager.empty() ? panel.PanelIdManager.back() : "";
    });
}

void ObjectSettings::ApplyDropScale() {
    if (ScaleOnDropped)
        GetTransform().SetLocalScale(DropScale);
}

// The glide is started on this object even when `target` is another one, and uses the speed of
// this object's settings.
void ObjectSettings::Send(ObjectSettings& target, Vec2 goal, bool smoothly, float speed) {
    if (smoothly) {
        StartRoutine(*this, Glide(&target, goal, speed, /*thenRelease=*/false));
        return;
    }
    target.SetPlace(goal);
    target.SavePlace(goal);
}

Routine ObjectSettings::Glide(Handle<ObjectSettings> target, Vec2 goal, float speed, bool thenRelease) {
    // While the flag is set, `ObjectEvents` and `AIDragDrop` leave the object alone, and
    // `TryPanel` won't displace it.
    target->OnReturning = true;
    // Saved at the start, so a glide that is cut short still counts as arrived when the places are
    // read back.
    target->SavePlace(goal);
    {
        // Also when the routine is cut short, or the object could never be picked up again.
        const ScopeExit ended([target] {
            if (target)
                target->OnReturning = false;
        });
        // At 1 it is as near as rounding lets it come.
        for (float time = 0; target && time < 1 && !IsAlmost(target->Place(), goal);) {
            // `time` runs from 0 to 1 in 1 / `speed` seconds, so the speed must be above 0 for the
            // object to arrive. Each step mixes from the present place, not from the start, which
            // makes it close in quickly: at 0.5 the smoothstep is 0.5, and a gap of 100 shrinks to
            // 50 in that one frame.
            time += Time::DeltaTime() * speed;
            target->SetPlace(glm::mix(target->Place(), goal, glm::smoothstep(0.0f, 1.0f, time)));
            co_await NextFrame{};
        }
    }
    // Outside the block, so the flag is cleared first. Otherwise the scope's end could clear it
    // for a return glide that this release starts.
    if (thenRelease)
        PointerUp();
}

void ObjectSettings::SetPlace(Vec2 place) {
    GetTransform().SetPosition(Vec3(place, GetTransform().Position().z));
}

void ObjectSettings::SavePlace(Vec2 place) {
    // Objects without an id would all share the keys "X" and "Y".
    if (!IsSaving() || Id.empty())
        return;
    Preferences::SetFloat(Id + "X", place.x);
    Preferences::SetFloat(Id + "Y", place.y);
}

bool ObjectSettings::HasSavedPlace() {
    // Looking for X is enough, as `SavePlace` writes both.
    return IsSaving() && !Id.empty() && Preferences::HasKey(Id + "X");
}

void ObjectEvents::Describe(TypeBuilder<ObjectEvents>& type) {
    type.Base<DragDropMember>()
        .Field("OS", &ObjectEvents::OS)
        .Method("OnPointerDown", &ObjectEvents::OnPointerDown)
        .Method("OnPointerUp", &ObjectEvents::OnPointerUp);
}

// Applies to presses and releases alike. On mobile exactly one finger must be down, so a second
// one doesn't start another drag; elsewhere only the left button counts.
bool ObjectEvents::Accepts(const PointerEvent& event) {
    if (!OS)
        OS = GetComponent<ObjectSettings>();
    if (!OS || OS->OnReturning || !Manager())
        return false;
    return DDM->TargetPlatform == Platforms::Mobile ? Input::TouchCount() == 1 : event.Button == PointerButton::Left;
}

void ObjectEvents::OnPointerDown(const PointerEvent& event) {
    if (Accepts(event))
        OS->PointerDown("User", "");
}

void ObjectEvents::OnPointerUp(const PointerEvent& event) {
    // After a refused press there is no drag to end, and no place to go back to.
    if (Accepts(event) && OS->PDown)
        OS->PointerUp();
}

void AIManager::Describe(TypeBuilder<AIManager>& type) {
    type.Base<Component>()
        .StaticProperty("DDM", [] { return DDM; })
        .Field("MovementSpeed", &AIManager::MovementSpeed)
        .Static("AIDragDrop", &AIManager::AIDragDrop);
}

void AIManager::OnStart() {
    // Looked up just once, at the start. Until then, or without a manager in the scene,
    // `AIDragDrop` does nothing.
    DDM = FindManager();
}

// Reaches all objects with that id. Those still gliding are passed over, and `PointerDown` drops
// those that are locked or not under AI control.
void AIManager::AIDragDrop(const std::string& objectId, const std::string& panelId) {
    if (DDM)
        DDM->ForEachObject(objectId, [&](ObjectSettings& object) {
            if (!object.OnReturning)
                object.PointerDown("AI", panelId);
        });
}
