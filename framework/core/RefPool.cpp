#include "framework/core/RefPool.h"

#include "engine/core/Assert.h"
#include "engine/core/Immortal.h"
#include "engine/core/System.h"

namespace LumoFramework {

using namespace Engine;

namespace {

struct Collections : std::unordered_map<const Type*, RefCollection> {};

} // namespace

void RefCollection::OnBecameInvisible(Object& target) {
    const std::uint32_t life = target.Life();
    dynamic_cast<IReference&>(target).Clear();
    TARN_ASSERT(target.Life() == life || IsContains(&target), &target); // the pool takes a new life for a hand-out
}

std::shared_ptr<Object> RefPool::Acquire(const Type& type) {
    Object* reference = GetReferenceCollection(type).Spawn(type);
    return reference ? reference->shared_from_this() : nullptr;
}

void RefPool::Release(Object* reference) {
    // An object that lives on the stack or inside another can't be kept.
    if (reference && !reference->weak_from_this().expired())
        GetReferenceCollection(reference->GetType()).Despawn(reference);
}

bool RefPool::IsContains(const Object* instance) {
    return instance && GetReferenceCollection(instance->GetType()).IsContains(instance);
}

RefCollection& RefPool::GetReferenceCollection(const Type& referenceType) {
    TARN_ASSERT(System::IsMainThread(), referenceType);
    return Immortal<Collections>()[&referenceType];
}

} // namespace LumoFramework
