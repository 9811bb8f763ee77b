// The store of alert strategies, and the financial news. The user's own browser, which has no part in the session,
// opens them with a token.
#include "platform/core/Calendar.h"
#include "platform/core/Guarded.h"
#include "protocol/feed/QuoteFeed.h"
#include "simulator/catalog/AlertLists.h"
#include "simulator/catalog/Exchanges.h"
#include "simulator/catalog/Listing.h"
#include "simulator/content/Html.h"
#include "simulator/login/LoginService.h"
#include "simulator/login/Secrets.h"

#include <json/json.h>

namespace Content {
namespace {

using Clock = std::chrono::steady_clock;

constexpr std::chrono::minutes TOKEN_LIFE{10};
constexpr int STATUS_UNAUTHORIZED = 401;
constexpr std::size_t MOST_SIGNALS = 50, MOST_HEADLINES = 50;

struct Token {
    CString sessionKey;  // key of the login for which the token was made; the token ends with this login
    Clock::time_point endsAt;
};

Guarded<std::map<CString, Token>>& Tokens()
{
    static Guarded<std::map<CString, Token>> tokens;
    return tokens;
}

CString NewToken(cstr sessionKey)
{
    CString token = RandomKey();
    Tokens().With([&](auto& tokens) {
        std::erase_if(tokens, [](const auto& each) { return each.second.endsAt < Clock::now(); });
        tokens[token] = {sessionKey, Clock::now() + TOKEN_LIFE};
    });
    return token;
}

Reply GiveToken(const Request& request)
{
    const CString key = request.Get("k");
    Json::Value answer;
    answer["Success"] = !request.sources.login.UserOfSession(key).empty();
    if (answer["Success"].asBool()) {
        const CString token = NewToken(key);
        const CString host = "http://" + request.Header("Host");
        answer["Result"]["token"] = token;
        answer["Result"]["home"] = host + Address("/store/home", {{"t", token}});
        answer["Result"]["logout"] = host + Address("/store/logout", {{"t", token}});
    }
    return {Json::writeString(Json::StreamWriterBuilder(), answer), "application/json"};
}

Reply GiveNewsToken(const Request& request)
{
    Json::Value answer;
    answer["data"] = NewToken(request.Header("NyD-COOKIE"));
    return {Json::writeString(Json::StreamWriterBuilder(), answer), "application/json"};
}

CString UserOf(const Request& request)
{
    return Tokens().With([&](const auto& tokens) {
        const auto found = tokens.find(request.Get("t"));
        const bool isAlive = found != tokens.end() && found->second.endsAt > Clock::now();
        return isAlive ? request.sources.login.UserOfSession(found->second.sessionKey) : CString();
    });
}

template <Reply (*page)(const Request&, cstr user)>
Reply ForTokenHolder(const Request& request)
{
    const CString user = UserOf(request);
    return user.empty() ? Reply{.body = Document("尚未登入", Paragraph("請由程式的選單重新開啟。")).body,
                                .status = STATUS_UNAUTHORIZED}
                        : page(request, user);
}

CString NameOf(const AlertList& list)
{
    const CString name = list.name;  // leaves out "%1", where the user's limit would stand, and what follows it
    return name.Contains("%1") ? name.Left(name.Find("%1")) : name;
}

CString MarketOf(const AlertList& list)
{
    const auto found = std::ranges::find(AllExchanges(), list.exchange, &ExchangeInfo::number);
    return found == AllExchanges().end() ? CString() : found->name;
}

Cells RowOf(const Request& request, const SignalEntry& signal)
{
    const QuoteSnapshot symbol = request.sources.feed.Snapshot(request.sources.feed.Find(signal.symbol));
    return {CTime(symbol.quote.tradingDate, ToHhmmss(signal.time)).Format("%H:%M:%S"), symbol.attr->name,
            PriceText(*symbol.attr, signal.price),
            Change((signal.price - signal.reference) / PriceScale(*symbol.attr), 2), Number(signal.volume)};
}

Html SignalsOf(const Request& request, const AlertList& list, std::size_t most)
{
    const std::vector<SignalEntry> entries = request.sources.feed.Signals(list.code).entries;
    std::vector<Cells> rows;
    for (const SignalEntry& signal : entries | std::views::reverse | std::views::take(most))
        rows.push_back(RowOf(request, signal));
    return rows.empty() ? Paragraph("今日尚無訊號") : Table({"時間", "商品", "成交", "漲跌", "單量"}, rows);
}

Reply Home(const Request& request, cstr user)
{
    std::vector<Cells> rows;
    for (const AlertList& list : ALERT_LISTS) {
        const std::vector<SignalEntry> entries = request.sources.feed.Signals(list.code).entries;
        rows.push_back({Link(Address("/store/strategy", {{"id", list.code}}), NameOf(list)), MarketOf(list),
                        Number(static_cast<double>(entries.size())),
                        entries.empty() ? Html("--") : RowOf(request, entries.back()).front()});
    }
    return Document("策略商店", Heading("策略商店") + Paragraph(user + "，您好")
                                    + Paragraph(Link(Address("/store/my", {{"t", request.Get("t")}}), "我的策略"))
                                    + Table({"策略", "市場", "今日訊號", "最近一次"}, rows));
}

// The page of the strategies for which the program raises alerts.
Reply My(const Request& request, cstr user)
{
    Html body = Heading(user + "的策略");
    for (const AlertList& list : ALERT_LISTS) {
        if (SendsAlerts(list.condition))
            body += Paragraph(list.name) + SignalsOf(request, list, 10);
    }
    return Document("我的策略", body);
}

Reply Strategy(const Request& request)
{
    const auto list = std::ranges::find_if(
        ALERT_LISTS, [id = request.Get("id")](const AlertList& each) { return id.empty() || id == each.code; });
    return list == std::end(ALERT_LISTS)
               ? NoData()
               : Document(NameOf(*list), Heading(NameOf(*list)) + SignalsOf(request, *list, MOST_SIGNALS));
}

std::vector<NewsHeadline> NewestHeadlines(const IQuoteFeed& feed)
{
    std::vector<NewsHeadline> headlines;
    for (const NewsProviderInfo& provider : feed.NewsProviders()) {
        for (const NewsDayInfo& day : feed.NewsDays(provider.id))
            std::ranges::move(feed.Headlines(provider.id, day.date), std::back_inserter(headlines));
    }
    const auto moment = [](const NewsHeadline& headline) { return std::pair(headline.date, headline.time); };
    std::ranges::stable_sort(headlines, std::greater(), moment);
    headlines.resize(std::min(headlines.size(), MOST_HEADLINES));
    return headlines;
}

Reply FinanceNews(const Request& request, cstr)
{
    Html body = Heading("今日財經");
    for (const NewsHeadline& news : NewestHeadlines(request.sources.feed)) {
        const Values text{{"t", request.Get("t")},
                          {"provider", news.provider},
                          {"date", std::to_string(news.date)},
                          {"number", std::to_string(news.sequence)}};
        body += Paragraph(CTime(news.date, news.time).Format("%m/%d %H:%M　")
                          + Link(Address("/news/text", text), news.title));
    }
    return Document("今日財經", body);
}

Reply FinanceNewsText(const Request& request, cstr)
{
    const CString text = request.sources.feed.NewsText(request.Get("provider"), ToInt(request.Get("date")),
                                                       ToInt(request.Get("number")));
    Html body;
    for (cstr line : Split(text, '\n', EmptyParts::Skip))
        body += Paragraph(line);
    return text.empty() ? NoData() : Document("今日財經", body);
}

Reply LogOut(const Request& request)
{
    Tokens().With([&](auto& tokens) { tokens.erase(request.Get("t")); });
    return Document("已登出", Paragraph("您已登出策略商店。"));
}

const Page pages[] = {
    {"/store/token", Access::Anyone, GiveToken},
    {"/store/home", Access::Anyone, ForTokenHolder<Home>},
    {"/store/my", Access::Anyone, ForTokenHolder<My>},
    {"/store/strategy", Access::Anyone, Strategy},
    {"/store/logout", Access::Anyone, LogOut},
    {"/news/token", Access::Login, GiveNewsToken},
    {"/news/today", Access::Anyone, ForTokenHolder<FinanceNews>},
    {"/news/text", Access::Anyone, ForTokenHolder<FinanceNewsText>},
};

}  // namespace
}  // namespace Content
