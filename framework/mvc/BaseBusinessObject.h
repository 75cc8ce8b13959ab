#pragma once

#include "engine/core/Type.h"

namespace LumoFramework {

/// The base of the shared data objects that the data manager keeps by id.
class BaseBusinessObject : public Engine::Object {
public:
    static void Describe(Engine::TypeBuilder<BaseBusinessObject>& type);
};

} // namespace LumoFramework
