// cmake --preset fuzz && cmake --build build/fuzz --target fuzz
// Needs clang and its fuzzer runtime, which the ordinary build does not.

#include "tables/records/Table.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    static main::Table table;
    try {
        tabtoy::TableReader reader({reinterpret_cast<const char*>(data), size});
        table.Deserialize(reader);
    } catch (const tabtoy::TableError&) {
        // Refusing the input is right; what was read before it must still be sound.
    }
    table.IndexData("");
    table.ResetData();
    return 0;
}
