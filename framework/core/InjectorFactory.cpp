/*
 * Creates objects from their reflected types and keeps the singletons in one registry. A lookup
 * goes by the exact type first; `Find` and the `GetInstance` that takes a type then accept a
 * singleton that is assignable to it. Only that `GetInstance` goes on to create an object when
 * nothing fits, and it doesn't register the result, whereas `ToSingleton` creates and enters.
 * Creation also starts the object, and that code may itself come back to the registry.
 */
#include "framework/core/InjectorFactory.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/core/System.h"
#include "engine/scene/Component.h"

#include <unordered_map>

namespace LumoFramework {

using namespace Engine;

namespace {

// `Places` gives a type's index in `Entries` rather than a pointer, because the vector may move
// its entries as it grows. Entries are only ever appended, so an index stays right.
struct Registry {
    std::vector<InjectorFactory::Entry> Entries;
    std::unordered_map<const Type*, std::size_t> Places;
    /// Singletons that found their place taken; their creators point to them.
    std::vector<std::shared_ptr<Object>> Unplaced;
};

// Lets `FirstAssignableTo` return a reference even when nothing fits.
const std::shared_ptr<Object> none;

const std::shared_ptr<Object>& FirstAssignableTo(const Type& type) {
    // Goes in the order of registration, so of two singletons that fit, the older one wins. An
    // entry without an instance is passed over.
    for (const auto& [registered, instance] : InjectorFactory::Singletons())
        if (instance && registered->Is(type, *instance))
            return instance;
    return none;
}

} // namespace

void InjectorFactory::Describe(TypeBuilder<InjectorFactory>& type) {
    type.Static("ToSingleton", [](const Type& o, const ValueList& args) { return ToSingleton(o, args); })
        .Static("ToSingleton", [](const Object& o, const ValueList& args) { return ToSingleton(o, args); })
        .Static("GetInstance", [](std::string_view fullName) { return GetInstance(fullName); })
        .Static("GetInstance", [](const Type& wanted) { return GetInstance(wanted); })
        .Static("GetInstanceInLua", &GetInstanceInLua)
        .Static("CreateFromValue",
                [](const Type& wanted, const ValueList& args) { return CreateFromValue(wanted, args); })
        .StaticProperty("Singletons", [] {
            ValueMap singletons;
            for (const auto& [registered, instance] : Singletons())
                singletons.emplace_back(registered->FullName(), instance);
            return singletons;
        });
}

Object* InjectorFactory::ToSingleton(const Type& type, const ValueList& args) {
    const Entry* entry = EntryOf(type);
    // An entry counts even if its instance is null, so a creation that failed isn't tried again.
    // `CreateFromValue` finishes before `Enter` starts, and by then the object's `Start` may have
    // entered the same type.
    return entry ? entry->Instance.get() : Enter(type, CreateFromValue(type, args));
}

Object* InjectorFactory::Find(const Type& type) {
    const Entry* entry = EntryOf(type);
    return (entry ? entry->Instance : FirstAssignableTo(type)).get();
}

std::shared_ptr<Object> InjectorFactory::GetInstance(const Type& type) {
    if (const Entry* entry = EntryOf(type))
        return entry->Instance;
    const std::shared_ptr<Object>& assignable = FirstAssignableTo(type);
    // The new object isn't entered here, so the next call makes another one unless the type has
    // been registered by then.
    return assignable ? assignable : CreateFromValue(type);
}

Object* InjectorFactory::GetInstance(std::string_view fullName) {
    const Type* type = Type::Find(fullName);
    // Goes by the exact type alone: an unknown name or a type without an entry gives null, and
    // nothing is created.
    const Entry* entry = type ? EntryOf(*type) : nullptr;
    return entry ? entry->Instance.get() : nullptr;
}

std::shared_ptr<Object> InjectorFactory::CreateFromValue(const Type& type, const ValueList& args) {
    std::shared_ptr<Object> created;
    LoggerHelper::Guard([&] {
        if (!args.empty())
            throw std::invalid_argument(fmt::format("{0} can't be created with these arguments", type.FullName()));
        if (type.DerivesFrom(TypeOf<Component>()))
            throw std::invalid_argument(fmt::format("{0} is a component: add it to an object", type.FullName()));
        std::shared_ptr<Object> object = type.Create();
        if (type.Is(TypeOf<IStartable>(), *object))
            dynamic_cast<IStartable&>(*object).Start();
        // Set last, so a throw in any step before, `Start` included, leaves `created` null.
        created = std::move(object);
    });
    return created;
}

const std::vector<InjectorFactory::Entry>& InjectorFactory::Singletons() {
    return Immortal<Registry>().Entries;
}

const InjectorFactory::Entry* InjectorFactory::EntryOf(const Type& type) {
    const Registry& registry = Immortal<Registry>();
    const auto place = registry.Places.find(&type);
    // The pointer is good until the next entry goes in, since the vector may then move.
    return place == registry.Places.end() ? nullptr : &registry.Entries[place->second];
}

Object* InjectorFactory::Enter(const Type& type, const std::shared_ptr<Object>& instance) {
    TARN_ASSERT(System::IsMainThread(), type);
    Registry& registry = Immortal<Registry>();
    // The size before the push is the index that the push fills: with three entries the new type
    // gets place 3, and `s_Count` becomes 4.
    if (registry.Places.try_emplace(&type, registry.Entries.size()).second) {
        registry.Entries.push_back({&type, instance});
        s_Count = registry.Entries.size();
    } else { // its creation has registered the type already, and that entry stays
        LoggerHelper::Exception(std::logic_error(fmt::format("{0} is a singleton already", type.FullName())));
        registry.Unplaced.push_back(instance);
    }
    // After a clash this is the creator's own object, while lookups go on finding the one that was
    // entered first.
    return instance.get();
}

void InjectorFactory::ThrowMissing(const Type& type) {
    throw std::logic_error(fmt::format("There is no singleton of {0}", type.FullName()));
}

} // namespace LumoFramework
