#pragma once

#include "platform/core/Files.h"

// CFreshDataFolder: an empty folder that is the program's data folder as long as this object lives. Every test program
// runs inside one. A test case that stores something makes its own.
class CFreshDataFolder {
public:
    CFreshDataFolder();
    CFreshDataFolder(const CFreshDataFolder&) = delete;
    ~CFreshDataFolder();

    const Path& GetPath() const { return m_folder; }
    Path operator/(const Path& name) const { return m_folder / name; }

private:
    Path m_folder;
    Path m_folderBefore = DataFolder();
};
