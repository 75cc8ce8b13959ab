/*
 * Adds a static `New` to the class's type record, which makes a plain shared object.
 */
#include "framework/mvc/BaseBusinessObject.h"

#include "engine/core/Describe.h"

namespace LumoFramework {

void BaseBusinessObject::Describe(Engine::TypeBuilder<BaseBusinessObject>& type) {
    type.Static("New", [] { return std::make_shared<BaseBusinessObject>(); });
}

} // namespace LumoFramework
