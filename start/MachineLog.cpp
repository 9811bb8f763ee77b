/*
 * Describes the machine in the main log and registers the running program. CvelApp calls
 * LogSystemInfo once the log is open, and WriteAppList after the region has been set.
 */
#include "start/MachineLog.h"

#include "app/settings/Config.h"
#include "app/settings/VersionInfo.h"
#include "modules/log/Log.h"
#include "modules/utility/NetUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/windows/Monitors.h"
#include "settings/updates/AppMenuMap.h"

#include <sys/utsname.h>
#include <unistd.h>

void LogSystemInfo()
{
    const CString processors = ReadFile("/proc/cpuinfo").value_or("");
    // The file has a block for each logical processor; the first model name stands for all.
    MainLog().Info("CPU: {}", GetSubstringBefore(GetSubstringAfter(processors, "model name\t: "), "\n"));
    // The product is taken before the shift: 4194304 pages of 4096 bytes give 16384 MB.
    MainLog().Info("Total Physical Mem: {}MB", sysconf(_SC_PHYS_PAGES) * sysconf(_SC_PAGESIZE) >> 20);
    if (utsname system{}; uname(&system) == 0)
        MainLog().Info("OS Version: {} {}", system.sysname, system.release);
    MainLog().Info("Monitor Count: {}", GetMonitors().size());
    for (const NetworkAdapter& adapter : GetNetworkAdapters())
        MainLog().Info("MACAddr & IP Info: {} {}", adapter.macAddress, adapter.ipAddress);
}

void WriteAppList()
{
    const VersionInfo& info = GetVersionInfo();
    RegisterProgram(APPID,
                    {GetAppTitle(), info.executable, info.version, GetConfig().GetRegion(), info.menuConfigFile});
}
