#pragma once

#include <string_view>

namespace Engine {

/// The bytes of the font file that the build found and put into the program.
std::string_view BuiltInFontFile();

} // namespace Engine
