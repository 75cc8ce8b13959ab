/*
 * Copies the pairs in order; a missing text keeps its key, with a default Value.
 */
#include "services/TextPairs.h"

Engine::ValueMap ToValueMap(const TextPairs& pairs) {
    Engine::ValueMap map;
    map.reserve(pairs.size());
    for (const auto& [key, text] : pairs)
        map.emplace_back(key, text ? Engine::Value(*text) : Engine::Value());
    return map;
}
