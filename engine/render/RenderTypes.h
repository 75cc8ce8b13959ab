#pragma once

namespace Engine {

void RegisterRenderTypes();

} // namespace Engine
