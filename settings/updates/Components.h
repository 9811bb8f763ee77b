// Components: programs that installers have put into the folder "Components" of the data folder. Each has a subfolder
// with its name, in which "component.ini" describes it.
#pragma once

#include "platform/core/Files.h"

struct InstalledComponent {
    static Path FolderOf(cstr key);  // empty if `key` cannot be the name of a folder
    // Returns nothing if the component is not installed.
    static std::optional<InstalledComponent> Find(cstr key);
    static std::optional<InstalledComponent> Read(const Path& iniFile);

    Path folder;
    CString name, version, language;
    Path uninstaller, executable;  // empty if there is none, or if it is outside the component's folder
};
