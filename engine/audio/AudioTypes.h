#pragma once

namespace Engine {

void RegisterAudioTypes();

} // namespace Engine
