/*
 * Makes a uniquely named folder with mkdtemp, which fills in the X's of the pattern in place, and
 * deletes it without throwing from the destructor.
 */
#include "tests/support/TempFolder.h"

#include <cstdlib>
#include <system_error>

TempFolder::TempFolder() {
    std::string pattern = std::filesystem::temp_directory_path() / "tarn-XXXXXX";
    if (!mkdtemp(pattern.data()))
        throw std::system_error(errno, std::generic_category(), pattern);
    m_Path = pattern;
}

TempFolder::~TempFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(m_Path, ignored);
}
