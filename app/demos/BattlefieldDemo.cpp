/*
 * Tasks that find a scene object by name, drive the agent to it, turn a turret to it, or wait.
 * They meet only in the board's "Target", which DemoChoose writes and DemoDrive and DemoAim read.
 * Without a target, driving fails at once, while aiming idles until there is one.
 */
#include "app/demos/BattlefieldDemo.h"

#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "engine/paths/Ground.h"
#include "engine/paths/PathAgent.h"
#include "engine/scene/Scene.h"

using namespace Engine;

namespace {

BlackboardKey Target() {
    static const BlackboardKey key("Target");
    return key;
}

} // namespace

void DemoChoose::Describe(TypeBuilder<DemoChoose>& type) {
    type.Base<ActionTask>().Field("Name", &DemoChoose::m_Name);
}

void DemoChoose::OnExecute() {
    const SceneObject* found = Scene::Find(m_Name);
    // Written even when nothing is found, so that an earlier target doesn't linger.
    Board().Set(Target(), found ? &found->GetTransform() : nullptr);
    EndAction(found != nullptr);
}

void DemoDrive::OnExecute() {
    const Transform* target = Board().Get<Transform*>(Target());
    if (!target)
        return EndAction(false);
    // The position is read once, so a target that moves later is not followed.
    Agent().GetOrAddComponent<PathAgent>().SetDestination(target->Position());
    SetDriving(true);
}

void DemoDrive::OnUpdate() {
    if (Agent().GetOrAddComponent<PathAgent>().ReachedDestination())
        EndAction(true);
}

void DemoDrive::OnStop() {
    SetDriving(false);
}

void DemoDrive::OnPause() {
    SetDriving(false);
}

void DemoDrive::OnResume() {
    SetDriving(true);
}

void DemoDrive::SetDriving(bool driving) {
    // Doesn't add an agent, unlike OnExecute, so stopping leaves an object without one as it was.
    if (auto* agent = Agent().GetComponent<PathAgent>()) {
        agent->SetSearching(driving);
        agent->Moving = driving;
    }
}

void DemoWait::Describe(TypeBuilder<DemoWait>& type) {
    type.Base<ActionTask>().Field("Seconds", &DemoWait::m_Seconds);
}

void DemoWait::OnUpdate() {
    if (ElapsedTime() >= m_Seconds)
        EndAction(true);
}

void DemoAim::OnInit() {
    m_Turret = Agent().GetTransform().FindDescendant("Turret");
}

void DemoAim::OnUpdate() {
    constexpr float SharePerSecond = 5;
    const Transform* target = Board().Get<Transform*>(Target());
    if (!target || !m_Turret)
        return;
    const Quat wanted = LookRotation(OnGround(target->Position() - m_Turret->Position()));
    // Covers a share of the remaining turn: 0.1 of it in a frame of 0.02 seconds.
    m_Aim = glm::slerp(m_Aim, wanted, SharePerSecond * Time::DeltaTime());
    m_Turret->SetRotation(m_Aim);
}
