/*
 * Sends requests for one account through the loaded trade plug-in, and gathers the outcome, the
 * result XML and the parsed records in one Reply, so that a test can compare them.
 */
#include "tests/plugin/PluginCaller.h"

CPluginCaller::CPluginCaller(cstr serverUrl, Ts::AccountEntry entry, int timeOutSecs)
    : plugin(**LoadTradePlugin(serverUrl, {}, timeOutSecs))
    , account(std::move(entry))
{
    plugin.SetTimeOffset(0);  // removes the offset that an earlier test may have set, since the library stays loaded
}

Reply CPluginCaller::Ask(int marketType, int command, const Ts::RowList& rows, std::stop_token stop) const
{
    Reply reply{.holder = {stop}};
    reply.outcome =
        plugin.RequestUrl(marketType, command, {account}, signatures, rows, nullptr, reply.xml, &reply.holder);
    return reply;
}

Reply CPluginCaller::AskBatch(int command, const Ts::BatchMap& batch) const
{
    Reply reply;
    reply.outcome = plugin.RequestUrl2(Ts::Market::Mixed, command, "", {account}, {}, batch, reply.xml, &reply.holder);
    return reply;
}

CString CPluginCaller::LogText()
{
    CString text;
    // The files come in no fixed order, so a test can look for a text in the log but not rely on
    // the sequence across files.
    for (const auto& file : std::filesystem::directory_iterator(DataFolder() / "Log"))
        text += *ReadFile(file);
    return text;
}
