#pragma once

namespace Engine {

void RegisterWindowTypes();

} // namespace Engine
