// Apart from main(), so that benchmarks can have a fresh folder too.
#include "tests/support/Testing.h"

#include <cstdlib>

CFreshDataFolder::CFreshDataFolder()
{
    std::string pattern = std::filesystem::temp_directory_path() / "pelm-test-XXXXXX";
    if (!mkdtemp(pattern.data()))
        throw std::runtime_error("cannot make " + pattern);
    SetDataFolder(pattern);
    m_folder = DataFolder();
}

CFreshDataFolder::~CFreshDataFolder()
{
    SetDataFolder(m_folderBefore);
    std::error_code ignored;
    std::filesystem::remove_all(m_folder, ignored);
}
