#pragma once

#include "modules/trade/plugin/PluginLoader.h"

struct Reply {
    int outcome = 0;
    CString xml;
    Ts::ResultHolder holder;

    template <class Record>
    const Record& At(std::size_t index) const
    {
        return dynamic_cast<const Record&>(*holder.records.at(index));
    }
};

// CPluginCaller loads the plug-in and sends requests for one account, as the client's trade module does.
class CPluginCaller {
public:
    CPluginCaller(cstr serverUrl, Ts::AccountEntry entry, int timeOutSecs = 30);
    ~CPluginCaller() { plugin.Release(); }

    Reply Ask(int marketType, int command, const Ts::RowList& rows, std::stop_token stop = {}) const;
    Reply AskBatch(int command, const Ts::BatchMap& batch) const;
    static CString LogText();

    Ts::ITSObj& plugin;
    Ts::AccountEntry account;
    Ts::SignatureList signatures;
};
