#pragma once

#include "engine/scene/Routine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ControlEvent.h"

// Drag and drop for scripted screens: objects (`ObjectSettings`) go into panels (`PanelSettings`), and the manager on
// the scene object "DDM" knows which is where.

class ObjectSettings;
class PanelSettings;

class DragDropManager final : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<DragDropManager>& type);

    enum class Platforms { PC, Mobile };
    enum class DragModes {
        ChangeToMousePos, ///< the object's centre goes to the pointer
        DoNotChange       ///< it is held where it was grabbed
    };

    /// The one that started last; the static functions work on it.
    static inline Engine::Handle<DragDropManager> DDM;

    Platforms TargetPlatform = Platforms::PC;
    DragModes DraggingModes = DragModes::ChangeToMousePos;
    /// A panel's place in this list is its slot.
    std::vector<Engine::Handle<PanelSettings>> AllPanels;
    std::vector<Engine::Handle<ObjectSettings>> AllObjects;
    /// The canvas whose camera, if it has one, takes the pointer into the world.
    Engine::Handle<Engine::Canvas> FirstCanvas;
    /// Holds an object while it is dragged.
    Engine::Handle<Engine::Canvas> SecondCanvas;
    /// Keeps positions and the lists of multi-object panels in the preferences.
    bool SaveStates = false;
    /// For each slot the id of the object on top; empty for none.
    std::vector<std::string> IdManager;

    /// Takes the objects' present places as their homes, then brings back what was saved.
    void Init();
    void SetPanelObject(int panelIndex, std::string objectId);
    /// Sends every object home and starts afresh.
    static void Reset();

    // Where several panels fit, the last one answers.
    static std::string GetPanelObject(const std::string& panelId);
    static std::string GetObjectPanel(const std::string& objectId);
    static std::vector<std::string> GetPanelObjects(const std::string& panelId);

    /// In the world.
    Engine::Vec3 PointerPosition() const;

    // These walks pass over what was destroyed, and `visit` may change the lists.
    /// `visit(panel, slot)`
    template <class Visit>
    void ForEachSlot(Visit visit) {
        for (std::size_t slot = 0; slot < std::min(AllPanels.size(), IdManager.size()); ++slot)
            if (AllPanels[slot])
                visit(*AllPanels[slot], slot);
    }
    template <class Visit>
    void ForEachObject(Visit visit) {
        for (std::size_t i = 0; i < AllObjects.size(); ++i)
            if (AllObjects[i])
                visit(*AllObjects[i]);
    }
    template <class Visit>
    void ForEachObject(const std::string& id, Visit visit) {
        ForEachObject([&](auto& object) {
            if (object.Id == id)
                visit(object);
        });
    }

private:
    void OnStart() override;
    void AddToOrder(ObjectSettings& object);
    void TakeHome(ObjectSettings& object);
    void Restore(ObjectSettings& object);

    /// From back to front, as `Init` found them.
    std::vector<Engine::Handle<ObjectSettings>> ObjectsOrder;
};

/// What works with the manager. It is looked up on first use, since the order in which components start is open.
class DragDropMember : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<DragDropMember>& type);

    /// Null while the scene has none.
    DragDropManager* Manager();

protected:
    void OnStart() override { Manager(); }
    bool IsSaving() { return Manager() && DDM->SaveStates; }

    Engine::Handle<DragDropManager> DDM;
};

/// A place to drop objects.
class PanelSettings final : public DragDropMember {
public:
    static void Describe(Engine::TypeBuilder<PanelSettings>& type);

    enum class ObjectPosStates { UseObjectSettings, DroppedPosition, PanelPosition };
    enum class ObjectLockStates { UseObjectSettings, LockObject, DoNotLockObject };
    enum class ObjectReplace { Allowed, NotAllowed, MultiObjectMode };

    std::string Id;
    ObjectPosStates ObjectPosition = ObjectPosStates::UseObjectSettings;
    ObjectLockStates LockObject = ObjectLockStates::UseObjectSettings;
    ObjectReplace ObjectReplacement = ObjectReplace::Allowed;
    Engine::ControlEvent<> OnObjectDropped;
    /// The ids in a multi-object panel, the latest arrival last.
    std::vector<std::string> PanelIdManager;

    void SetupPanelEvents() { OnObjectDropped(); }
    void SetMultiObject(std::string objectId);
    void RemoveMultiObject(const std::string& objectId);
    /// Reads the saved list, and stacks its objects in that order.
    void LoadObjectsList();

    bool HoldsSeveral() const { return ObjectReplacement == ObjectReplace::MultiObjectMode; }
    bool Lists(const std::string& objectId) const;
    bool Locks(const ObjectSettings& object) const;
    bool Covers(const ObjectSettings& object) const;

private:
    friend class DragDropManager;

    std::string Key(std::size_t place) const { return Id + "&&" + std::to_string(place); }
    void SaveList();
    /// Adds the saved ids that aren't listed yet.
    void ReadList();
    /// Empties the list, and the saved one.
    void ClearList();
};

/// Something to drag. The pointer reaches it through an `ObjectEvents`.
class ObjectSettings final : public DragDropMember {
public:
    static void Describe(Engine::TypeBuilder<ObjectSettings>& type);

    std::string Id;
    bool UserControl = true;
    bool AIControl = true;
    /// After a failed drop.
    bool ReturnSmoothly = false;
    float ReturnSpeed = 1;
    bool ScaleOnDrag = false;
    Engine::Vec3 DragScale{1};
    bool StayDroppedPos = false;
    bool ScaleOnDropped = false;
    Engine::Vec3 DropScale{1};
    bool LockObject = false;
    /// Goes back even after a drop that counted.
    bool ReturnObject = false;
    /// For the object that this one sends home.
    bool ReplaceSmoothly = false;
    float ReplacementSpeed = 1;
    bool SwitchObjects = false;
    /// For the object that this one changes places with.
    bool MoveSmoothly = false;
    float MovementSpeed = 1;
    bool FilterPanels = false;
    std::vector<std::string> AllowedPanels;
    Engine::ControlEvent<> OnBeginDragging;
    Engine::ControlEvent<> OnDragDropFailed;
    Engine::ControlEvent<> OnDroppedSuccessfully;

    /// It follows the pointer.
    bool PDown = false;
    /// It is in a panel.
    bool Dropped = false;
    /// It is gliding somewhere.
    bool OnReturning = false;

    /// `state` is "User" to follow the pointer, or "AI" to glide to that panel and drop there.
    void PointerDown(const std::string& state, const std::string& panelId);
    void PointerUp();

private:
    friend class DragDropManager;

    void OnStart() override;
    void OnFrame(float deltaTime) override;

    /// The number of slots that have it on top and would let it go; 1 when it isn't dropped.
    int WaysOut();
    void BeginDragging(bool byUser, const std::string& panelId);
    void TryPanel(PanelSettings& panel, std::size_t slot);
    void Drop(PanelSettings& panel, std::size_t slot);
    /// Switches with the occupant, or sends it home. True for a switch.
    bool Displace(const std::string& occupant);
    bool Switch(const std::string& occupant);
    void ClearPreviousRecords();
    void ApplyDropScale();

    /// Moves `target` at once or gliding, and saves where it ends.
    void Send(ObjectSettings& target, Engine::Vec2 goal, bool smoothly, float speed);
    Engine::Routine Glide(Engine::Handle<ObjectSettings> target, Engine::Vec2 goal, float speed, bool thenRelease);
    Engine::Vec2 Place() const { return Engine::Vec2(GetTransform().Position()); }
    /// Leaves z as it is.
    void SetPlace(Engine::Vec2 place);
    void SavePlace(Engine::Vec2 place);
    bool HasSavedPlace();

    Engine::Handle<Engine::Transform> thisParent;
    /// Where the drag began.
    Engine::Vec3 CurrentPos{0};
    /// The object's home, to which it glides back.
    Engine::Vec3 FirstPos{0};
    Engine::Vec3 FirstScale{1};
    /// The pointer's last place in the drag.
    Engine::Vec3 MousePos{0};
    /// From the pointer to the object.
    Engine::Vec2 m_Difference{0};
    /// A panel took the last release.
    bool CheckStatus = false;
    /// Whether the object's home is in a panel.
    bool DefaultPanel = false;
};

/// Hands presses and releases to the `ObjectSettings` of its object.
class ObjectEvents final : public DragDropMember,
                           public Engine::PointerDownHandler,
                           public Engine::PointerUpHandler,
                           public Engine::DragHandler {
public:
    static void Describe(Engine::TypeBuilder<ObjectEvents>& type);

    void OnPointerDown(const Engine::PointerEvent& event) override;
    void OnPointerUp(const Engine::PointerEvent& event) override;
    /// Taking the drag keeps a scroll view further up from taking the pointer away.
    void OnDrag(const Engine::PointerEvent&) override {}

private:
    bool Accepts(const Engine::PointerEvent& event);

    Engine::Handle<ObjectSettings> OS;
};

/// Moves objects for scripts; it sits on the manager's object.
class AIManager final : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<AIManager>& type);

    static inline Engine::Handle<DragDropManager> DDM;
    float MovementSpeed = 1;

    static void AIDragDrop(const std::string& objectId, const std::string& panelId);

private:
    void OnStart() override;
};
