/*
 * Ties the table to the signals themselves: a key that is resolved gets this mapper as a listener,
 * and one that is unmapped loses it before its entry goes. Keys that aren't signals are filed all
 * the same, but there is nothing to hear.
 */
#include "framework/commands/SignalCommandMapper.h"

namespace LumoFramework {

using namespace Engine;

void SignalCommandMapper::UnMap(const Value& key) {
    if (GetMapping(key))
        StopHearing(key);
    CommandMapper::UnMap(key);
}

void SignalCommandMapper::ResolveMapping(Mapping& mapping, const Value& key) {
    CommandMapper::ResolveMapping(mapping, key);
    if (auto* signal = dynamic_cast<BaseSignal*>(key.AsObject()))
        signal->AddListener({this, &SignalCommandMapper::OnSignal});
}

void SignalCommandMapper::OnRemove() {
    for (const auto& [key, mapping] : GetAllMapping())
        StopHearing(key);
}

void SignalCommandMapper::StopHearing(const Value& key) {
    if (auto* signal = dynamic_cast<BaseSignal*>(key.AsObject()))
        signal->RemoveListener({this, &SignalCommandMapper::OnSignal});
}

} // namespace LumoFramework
