#include "modules/trade/plugin/PluginLoader.h"

#include "protocol/envelope/Texts.h"

#include <dlfcn.h>

Result<Ts::ITSObj*> OpenTradePlugin()
{
    void* library = dlopen((ProgramFolder() / "tsKORVAN.so").c_str(), RTLD_NOW | RTLD_LOCAL | RTLD_NODELETE);
    const auto getObject = reinterpret_cast<decltype(&GetTSObject)>(library ? dlsym(library, "GetTSObject") : nullptr);
    Ts::ITSObj* plugin = nullptr;
    if (!getObject || !getObject(&plugin))
        return Error{0, dlerror()};
    return plugin;
}

Result<Ts::ITSObj*> LoadTradePlugin(cstr serverUrl, const Path& logFolder, int timeOutSecs)
{
    const Result<Ts::ITSObj*> opened = OpenTradePlugin();
    if (!opened)
        return opened;
    Ts::ITSObj* const plugin = *opened;

    const Path logs = logFolder.empty() ? DataFolder() / "Log" : logFolder;
    const CString initData =
        fmt::format("<TSInitData><StockServer>{0}</StockServer><StockServerSim>{0}</StockServerSim>"
                    "<HKStockServer>{0}</HKStockServer><HKPwdLevel>1</HKPwdLevel>"
                    "<StockTradeCheckPeriod>60</StockTradeCheckPeriod>"
                    "<Encrypt>1</Encrypt><EncryptMethod>M1</EncryptMethod>"
                    "<HttpTimeout>{1}</HttpTimeout><LogFolder>{2}</LogFolder></TSInitData>",
                    Ts::EscapeXml(serverUrl), timeOutSecs, Ts::EscapeXml(logs.string()));
    if (!plugin->Init(initData))
        return Error{0, "it has refused its configuration"};

    using namespace Ts::Service;
    plugin->LoadResources();
    plugin->SetServiceFlags(Securities | Futures | Options | OptionCombination | SubBrokerage);
    return plugin;
}
