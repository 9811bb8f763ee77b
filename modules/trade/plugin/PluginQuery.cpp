#include "modules/trade/plugin/PluginQuery.h"

bool QueryPlugin(Ts::ITSObj& plugin, const Ts::AccountEntry& account, Ts::RequestEcho query, CString& resultXml,
                 Ts::ResultHolder& holder)
{
    const auto ask = [&] {
        return plugin.RequestUrl(query.marketType, query.command, {account}, {}, {query.row}, nullptr, resultXml,
                                 &holder);
    };
    const int outcome = ask();
    if (outcome != Ts::Outcome::FollowUp)
        return outcome == Ts::Outcome::Done;
    query = *holder.followUp;
    holder = {holder.stop};
    return ask() == Ts::Outcome::Done;
}
