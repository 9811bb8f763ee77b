// Components: programs that installers have put into the folder "Components" of the data folder. Each has a subfolder
// with its name, in which "component.ini" describes it.
#pragma once

#include "platform/core/Files.h"

struct InstalledComponent {
    static Path FolderOf(cstr key);  // returns the component's folder; empty if `key` cannot be the name of one
    // Returns the component with this key, or nothing if it is not installed.
    static std::optional<InstalledComponent> Find(cstr key);
    static std::optional<InstalledComponent> Read(const Path& iniFile);

    Path folder;
    CString name, version, language;
    // The component's programs; empty if there is none, or if it is outside the component's folder.
    Path uninstaller, executable;
};
