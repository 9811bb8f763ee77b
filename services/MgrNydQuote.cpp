#include "services/MgrNydQuote.h"

#include "app/settings/AppIni.h"
#include "modules/log/Log.h"

#include <dlfcn.h>

// Functions that the quote module exports, with C linkage. "NyDQuoteInit" gets the program's folder, and returns 0 if
// the module cannot run.
using InitFunction = int (*)(const char* programFolder);
using FiniFunction = void (*)();

bool CMgrNydQuote::InitPre()
{
    if (!GetAppIni().quoteApi || !FileExists(m_file))
        return true;
    m_library = dlopen(m_file.c_str(), RTLD_NOW | RTLD_LOCAL);
    const auto init = reinterpret_cast<InitFunction>(m_library ? dlsym(m_library, "NyDQuoteInit") : nullptr);
    if (!init)
        MainLog().Error("The quote API was not loaded: {}", dlerror());
    return !init || init(ProgramFolder().c_str()) != 0;
}

void CMgrNydQuote::TermPos()
{
    if (!m_library)
        return;
    if (const auto fini = reinterpret_cast<FiniFunction>(dlsym(m_library, "NyDQuoteFini")))
        fini();
    dlclose(std::exchange(m_library, nullptr));
}
