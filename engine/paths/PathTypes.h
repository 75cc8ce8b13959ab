#pragma once

namespace Engine {

void RegisterPathTypes();

} // namespace Engine
