/*
 * Keeps one refresh session, made of server, key and stop source, and hands it to the feed with
 * each item to fetch. NyDRefreshBegin fills s_session, the fetching functions go through Refresh,
 * and NyDRefreshEnd empties it. Outside that span they report nothing as fetched.
 */
#include "modules/quotes/Refresh.h"

#include "modules/quotes/QuoteModule.h"

namespace {

struct Session {
    CString server;
    CString key;
    std::stop_source stop{};
};

Guarded<std::optional<Session>> s_session;

bool Refresh(unsigned item)
{
    // Works on a copy, so the guard is not held during the fetch and NyDRefreshAbort can get in.
    const std::optional<Session> session = s_session.Get();
    return session && !session->stop.stop_requested()
           && TellFeed(&IQuoteFeed::Refresh, session->server, session->key, item, session->stop.get_token());
}

}  // namespace

BOOL NyDRefreshBegin(const CString& server, const CString& key)
{
    return s_session.With([&](std::optional<Session>& session) {
        if (session)
            return false;
        session = {server, key};
        return true;
    });
}

unsigned NyDRefreshSetting(unsigned mask)
{
    unsigned refreshed = 0;
    for (const unsigned item :
         {RefreshItem::ExchangeCategories, RefreshItem::Configuration, RefreshItem::NewsCategories}) {
        if ((mask & item) && Refresh(item))
            refreshed |= item;
    }
    return refreshed;
}

std::vector<int> NyDRefreshSymbol(const std::vector<int>& exchanges)
{
    std::vector<int> refreshed;
    std::ranges::copy_if(exchanges, std::back_inserter(refreshed),
                         [](int exchange) { return Refresh(RefreshItem::Symbols | exchange); });
    return refreshed;
}

BOOL NyDRefreshGroup()
{
    return Refresh(RefreshItem::Groups);
}

void NyDRefreshAbort()
{
    // Copies of a stop_source share one state, so stopping this copy also stops the token of a
    // running fetch.
    if (std::optional<Session> session = s_session.Get())
        session->stop.request_stop();
}

void NyDRefreshEnd()
{
    s_session.Exchange(std::nullopt);
}
