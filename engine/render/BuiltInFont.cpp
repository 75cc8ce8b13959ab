#include "engine/render/BuiltInFont.h"

asm(".pushsection .rodata\n"
    ".balign 16\n"
    "tarnFontBegin: .incbin \"" TARN_FONT_FILE "\"\n"
    "tarnFontEnd:\n"
    ".popsection");

extern "C" __attribute__((visibility("hidden"))) const char tarnFontBegin[], tarnFontEnd[];

namespace Engine {

std::string_view BuiltInFontFile() {
    return {tarnFontBegin, tarnFontEnd};
}

} // namespace Engine
