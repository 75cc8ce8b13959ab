#pragma once

#include "battle/entities/MonsterEntity.h"

/// A hazard, barrier or box that a tree drives and that can't be attacked. It initialises itself when it is enabled,
/// and leaves the registry when it is disabled.
class TrapEntity : public MonsterEntity {
public:
    static void Describe(Engine::TypeBuilder<TrapEntity>& type);

    void EnableBT(bool enable) override;

    /// The trap's actor id, set by the template.
    int TrapId = 0;

protected:
    void OnEnable() override;
    void OnDisable() override { WithdrawInPlace(); }
    void InitAttributeData() override { ReadBaseAttributes(); }
    void OnInit() override;
    void OnFixedUpdate() override;
    void OnAutoDespawn() override;
    void OnDespawn() override;

private:
    void DisableBox();
};
