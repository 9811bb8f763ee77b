// Components: programs that installers have left in the folder "Components" of the data folder, each in a folder with
// its name, with a file "component.ini" that tells of it.
#pragma once

#include "platform/core/Files.h"

struct InstalledComponent {
    static Path FolderOf(cstr key);  // empty when `key` is no name of a folder
    // Nothing when it is not installed.
    static std::optional<InstalledComponent> Find(cstr key);
    static std::optional<InstalledComponent> Read(const Path& iniFile);

    Path folder;
    CString name, version, language;
    Path uninstaller, executable;  // empty: there is none, or it lies outside the component's folder
};
