/*
 * Keeps the table through which handles find their objects, and gives `Object` its type and text.
 * An object takes a slot when its first handle is made and gives it back when it expires; a handle
 * is valid while its generation matches the slot's. The table is never destroyed, so objects that
 * end at exit can still release their slots.
 */
#include "engine/core/Object.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/core/System.h"

namespace Engine {

namespace {

Detail::HandleSlot emptySlot{};

struct HandleTable {
    std::vector<Detail::HandleSlot> Slots{emptySlot};
    std::vector<std::uint32_t> Free;
};

} // namespace

// Until the first slot is taken, empty handles read slot 0 here, without a table.
Detail::HandleSlot* Detail::handleSlots = &emptySlot;

void Object::Describe(TypeBuilder<Object>& type) {
    type.Method("GetType", &Object::GetType).Method("ToString", &Object::ToString);
}

const Type& Object::GetType() const {
    return Type::Of(*this);
}

std::string Object::ToString() const {
    return Type::NameOf(typeid(*this));
}

std::uint32_t Object::TakeSlot() const {
    TARN_ASSERT(System::IsMainThread());
    HandleTable& table = Immortal<HandleTable>();
    if (table.Free.empty()) {
        m_Slot = static_cast<std::uint32_t>(table.Slots.size());
        table.Slots.emplace_back();
        table.Free.reserve(table.Slots.capacity()); // so that destructors never allocate
        // Growth may have moved the slots, and handles read them through this pointer.
        Detail::handleSlots = table.Slots.data();
    } else {
        m_Slot = table.Free.back();
        table.Free.pop_back();
    }
    table.Slots[m_Slot].Target = const_cast<Object*>(this);
    return m_Slot;
}

void Object::ReleaseSlot() {
    TARN_ASSERT(System::IsMainThread());
    HandleTable& table = Immortal<HandleTable>();
    TARN_ASSERT(table.Slots[m_Slot].Target == this);
    table.Slots[m_Slot].Target = nullptr;
    // Handles made before hold the old number and read as none, even when another object takes the
    // slot.
    ++table.Slots[m_Slot].Generation;
    table.Free.push_back(m_Slot);
}

void ThrowGone() {
    throw std::runtime_error("The object is missing or has been destroyed");
}

} // namespace Engine
