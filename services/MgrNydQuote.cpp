/*
 * Loads a shared library at run time and finds its functions by name, so that the program can run
 * without it. InitPre loads and starts the library, ApplyLimits passes limits on to it, and
 * TermPos ends and unloads it. If nothing was loaded, m_library stays null and the later calls do
 * nothing.
 */
#include "services/MgrNydQuote.h"

#include "app/settings/AppIni.h"
#include "modules/log/Log.h"
#include "modules/login/LoginInfo.h"

#include <dlfcn.h>

// Functions that the quote module exports, with C linkage. "NyDQuoteInit" gets the program's folder, and returns 0 if
// the module cannot run.
using InitFunction = int (*)(const char* programFolder);
using FiniFunction = void (*)();
using LimitFunction = void (*)(int value);

template <class Function>
Function CMgrNydQuote::Find(const char* name) const
{
    // With glibc, a null handle would make dlsym search the whole program instead of failing.
    return reinterpret_cast<Function>(m_library ? dlsym(m_library, name) : nullptr);
}

bool CMgrNydQuote::InitPre()
{
    if (!GetAppIni().quoteApi || !FileExists(m_file))
        return true;
    m_library = dlopen(m_file.c_str(), RTLD_NOW | RTLD_LOCAL);
    const auto init = Find<InitFunction>("NyDQuoteInit");
    if (!init)
        MainLog().Error("The quote API was not loaded: {}", dlerror());
    // A library that cannot be loaded does not stop the program's start; only an init function
    // that returns 0 does.
    return !init || init(ProgramFolder().c_str()) != 0;
}

void CMgrNydQuote::TermPos()
{
    if (!m_library)
        return;
    if (const auto fini = Find<FiniFunction>("NyDQuoteFini"))
        fini();
    dlclose(std::exchange(m_library, nullptr));
}

void CMgrNydQuote::ApplyLimits() const
{
    const AppIni& ini = GetAppIni();
    const bool enable =
        ini.quoteApiEnable == -1 ? EqualsNoCase(VELSGetUserExtraValue("RTAPI"), "Y") : ini.quoteApiEnable == 1;
    // A setting of -1 leaves the count to the login. If that gives no number either, the count
    // stays -1 and no limit is set.
    const int count =
        ini.quoteApiCount == -1 ? ParseNumber<int>(VELSGetUserExtraValue("RTQuota")).value_or(-1) : ini.quoteApiCount;
    if (const auto setEnable = Find<LimitFunction>("NyDQuoteSetEnable")) {
        setEnable(enable);
        MainLog().Info("Set RT API enable {}", enable ? "Yes" : "No");
    }
    const auto setCount = Find<LimitFunction>("NyDQuoteSetSymbolCount");
    if (setCount && count != -1) {
        setCount(count);
        MainLog().Info("Set RT API Count {}", count);
    } else if (setCount)
        MainLog().Info("Set RT API Count No Limit");
}
