#pragma once

namespace Engine {

void RegisterUITypes();

} // namespace Engine
