/*
 * Serialises the members of a request: 64-bit integers stay JSON numbers, and anything else goes
 * in as its text.
 */
#include "framework/resources/download/UpdateStep.h"

#include <nlohmann/json.hpp>

namespace LumoFramework {

std::string UpdateStep::ToJson(const Engine::ValueMap& members) {
    using Json = nlohmann::ordered_json;
    Json object = Json::object();
    for (const auto& [name, value] : members) {
        const auto* number = value.If<std::int64_t>();
        object[Engine::ValueAs<std::string>(name)] = number ? Json(*number) : Json(Engine::ValueAs<std::string>(value));
    }
    // Invalid UTF-8 becomes the replacement character instead of an exception.
    return object.dump(-1, ' ', false, Json::error_handler_t::replace);
}

} // namespace LumoFramework
