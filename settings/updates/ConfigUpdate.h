#pragma once

#include "platform/core/Files.h"
#include "platform/windows/Messaging.h"
#include "protocol/login/LoginGrant.h"

#include <thread>

// Fetches newer configuration files. A file replaces the old one only when it is signed and can be read.
class CConfigUpdate {
public:
    // Called on the main thread, for each file.
    using Told = std::function<void(cstr name, bool isUpdated)>;

    // `mayReplace` names the files that may be replaced. An update that is under way ends first.
    void Start(HWND window, const std::vector<UpdateGroup>& offered, const std::vector<CString>& mayReplace, Told told);
    void Stop() { m_worker = {}; }

private:
    std::jthread m_worker;
};

// Puts checked content into the folder of configurations, and the old file into "Backup".
Result<> ReplaceConfiguration(cstr name, std::string_view content, CTime time);
