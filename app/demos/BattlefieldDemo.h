#pragma once

#include "engine/trees/Task.h"

// The tasks of the tree in the scene "battlefield". They share the variable "Target".

/// Makes the object of that name the target; fails when there is none.
class DemoChoose : public Engine::ActionTask {
public:
    static void Describe(Engine::TypeBuilder<DemoChoose>& type);

private:
    void OnExecute() override;

    std::string m_Name;
};

/// Lets the path agent drive to the target.
class DemoDrive : public Engine::ActionTask {
    void OnExecute() override;
    void OnUpdate() override;
    void OnStop() override;
    void OnPause() override;
    void OnResume() override;
    void SetDriving(bool driving);
};

class DemoWait : public Engine::ActionTask {
public:
    static void Describe(Engine::TypeBuilder<DemoWait>& type);

private:
    void OnUpdate() override;

    float m_Seconds = 0.4f;
};

/// Keeps turning the turret to the target, and never ends.
class DemoAim : public Engine::ActionTask {
    void OnInit() override;
    void OnUpdate() override;

    Engine::Handle<Engine::Transform> m_Turret;
    /// In the world, so that the hull can turn under it.
    Engine::Quat m_Aim;
};
