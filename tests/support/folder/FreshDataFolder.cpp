// CFreshDataFolder is not in the file with the tests' main(), so that benchmarks can use it.
#include "tests/support/folder/FreshDataFolder.h"

CFreshDataFolder::CFreshDataFolder()
{
    SetDataFolder(*MakeTemporaryFolder());
    m_folder = DataFolder();
}

CFreshDataFolder::~CFreshDataFolder()
{
    SetDataFolder(m_folderBefore);
    std::error_code ignored;
    std::filesystem::remove_all(m_folder, ignored);
}
