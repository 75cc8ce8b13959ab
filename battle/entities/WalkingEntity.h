#pragma once

#include "battle/entities/Entity.h"

#include <optional>

namespace Engine {
class TreeOwner;
struct RaycastHit;
} // namespace Engine

/// What the kinds that walk have in common: the path agent, the behaviour tree and the map's bounds.
class WalkingEntity : public Entity {
public:
    static void Describe(Engine::TypeBuilder<WalkingEntity>& type);

    enum class TreeLoad {
        Missing, ///< the asset didn't load
        Loaded,  ///< set and initialised, not yet started
        Kept,    ///< the owner had a tree already
    };
    /// Takes or adds the object's tree owner and blackboard, and loads that tree unless the owner has one.
    TreeLoad GiveTree(std::string_view assetName);
    /// Null before `GiveTree`.
    Engine::TreeOwner* GetTreeOwner() const;
    /// Starts or stops that tree.
    virtual void EnableBT(bool enable);

protected:
    /// The radius of the capsules of heroes and allies, in units.
    static constexpr float TankRadius = 0.39f;

    /// Takes or adds the path components.
    void OnAwake() override;

    /// Binds `OnAstarMove` and gives the agent its standard settings, at rest.
    void PrepareAgent();
    void UnbindAgent();
    /// Cancels the path request, and switches search and movement off.
    void HaltAgent();
    /// Limits the seeker to the graph of the actor row's `PosType`.
    void ChooseGraph();
    /// Has it swerve round other agents: those on these avoidance layers, or without any those that its template says.
    void AvoidOthers(std::optional<int> avoidedLayers);
    /// Empties the variables "Target", "SkillId" and "Destination".
    void AddTreeVariables();
    /// Starts the tree unless it is running, so that it can play the death.
    void RunTree();
    /// The agent has moved: the turret swings after the hull.
    virtual void OnAstarMove();
    /// Puts into `hits` the obstacles that its capsule, with the radius times `widthScale`, would meet on that move.
    void CastCapsule(Engine::Vec3 move, float widthScale, std::vector<Engine::RaycastHit>& hits) const;
    /// Holds the local position that far inside the map.
    void ClampToMap(float margin);

private:
    /// Takes the object's component, or adds one of its own.
    template <class T>
    T& TakeComponent();

    Engine::Handle<Engine::TreeOwner> m_BehaviourTree;
};
