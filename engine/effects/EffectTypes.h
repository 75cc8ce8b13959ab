#pragma once

namespace Engine {

void RegisterEffectTypes();

} // namespace Engine
