#pragma once

#include "platform/core/String.h"

// VersionInfo: names and numbers of this build.
struct VersionInfo {
    CString company;
    CString product;
    CString appId;
    CString executable;
    CString menuConfigFile;
    CString edition;  // empty: the user logs in to the quote service; else to the broker
    CString version;
};

const VersionInfo& GetVersionInfo();

// Returns the program's name as the user reads it, in the language in use.
CString GetAppTitle();

// The program's name for services and in the settings store.
inline const CString APPID = "PELMKORVAN";
