#pragma once

#include "battle/entities/Entity.h"

/// A skill box: the first touch of a hero opens the choice of a skill. It works without `Init`.
class BoxEntity : public Entity {
public:
    static void Describe(Engine::TypeBuilder<BoxEntity>& type);

    /// Whether a hero touches it while the main hero lives.
    bool CheckCollide() const;

    /// It has opened the choice.
    bool isFinsh = false;

protected:
    void OnEnable() override { isFinsh = false; }
    void OnInit() override;
    void OnDespawn() override;

private:
    void OnFrame(float deltaTime) override;
};
