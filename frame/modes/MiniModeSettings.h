#pragma once

#include "modules/lists/ListID.h"
#include "platform/core/Files.h"
#include "platform/core/Geometry.h"
#include "platform/windows/Keys.h"

struct MiniModeSettings {
    static constexpr int deepestFade = 9;

    // Loads the settings; missing and invalid values get their default.
    static MiniModeSettings Load(const Path& userDataFolder);
    void Save(const Path& userDataFolder) const;

    bool operator==(const MiniModeSettings&) const = default;

    std::array<UINT, 2> hotKeys{VK_F1, VK_F2};  // the function keys that switch the mode, by CHotkeySetting::Index

    // Settings of the mini window
    CRect place;  // the window's rectangle on the desktop; empty: it was never shown
    CListID list{ListType::User, FIRST_SYSTEM_LIST_ID};
    int fontSize = 0;   // 0: the default size
    int fadeLimit = 0;  // how transparent the window becomes while the pointer is elsewhere, in tenths
};
