// write_table_seeds <folder of table sources> <folder for their table files>

#include "tables/records/TableSource.h"

#include <fstream>

int main(int argc, char** argv) {
    if (argc != 3)
        return 2;
    const std::filesystem::path seeds = argv[2];
    std::filesystem::create_directories(seeds);
    for (const auto& source : std::filesystem::directory_iterator(argv[1]))
        if (source.path().extension() == ".tsv")
            std::ofstream(seeds / source.path().stem(), std::ios::binary) << CompileTableFile(source);
}
