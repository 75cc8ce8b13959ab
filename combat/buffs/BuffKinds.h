#pragma once

#include "combat/buffs/BuffEffectKind.h"

#include <memory>

class BuffBase;

/// A buff of that kind's class from its pool, not yet started; null for a number that is no kind.
std::shared_ptr<BuffBase> AcquireBuff(BuffEffectKind kind);
