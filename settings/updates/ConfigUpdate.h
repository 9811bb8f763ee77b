#pragma once

#include "platform/core/Files.h"
#include "platform/windows/Messaging.h"
#include "protocol/login/LoginGrant.h"

#include <thread>

// Downloads newer configuration files. A new file replaces the old one only if it is signed and can be read.
class CConfigUpdate {
public:
    // Told: a function that is called on the main thread after each file. `isUpdated`: the file was replaced by a newer
    // one.
    using Told = std::function<void(cstr name, bool isUpdated)>;

    // Downloads those files in `offered` whose names are in `mayReplace`. An update that is still running is stopped.
    void Start(HWND window, const std::vector<UpdateGroup>& offered, const std::vector<CString>& mayReplace, Told told);
    void Stop() { m_worker = {}; }

private:
    std::jthread m_worker;
};

// Writes checked content into the folder of configurations. The old file goes into "Backup".
Result<> ReplaceConfiguration(cstr name, std::string_view content, CTime time);
