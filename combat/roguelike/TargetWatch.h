#pragma once

#include "battle/entities/Entity.h"

/// Remembers whom a hero attacked last.
class TargetWatch {
public:
    /// Whether that is another one than before. The very first isn't; any after one that has left the battle is.
    bool Attack(Entity* target) {
        const bool isOther = m_LastTarget.WasSet() && m_LastTarget.Get() != target;
        m_LastTarget = target;
        return isOther;
    }

private:
    Engine::LifeHandle<Entity> m_LastTarget;
};
