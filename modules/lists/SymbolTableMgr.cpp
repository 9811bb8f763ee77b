/*
 * Turns what a user types into symbols. An ID is looked up as it stands, a bare code is then tried
 * with the suffix of one default exchange after another, and names go through a search index that
 * is built on first use. The exchange settings and the index lie in a state that copies share,
 * each behind its own guard. The order of exchanges decides both which exchange wins for a bare
 * code and in which order a search without exchanges goes through them.
 */
#include "modules/lists/SymbolTableMgr.h"

#include "modules/lists/SymbolIndex.h"
#include "modules/login/LoginInfo.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/records/StockAttr.h"
#include "platform/resources/Resources.h"

namespace {

// Limits and the trading date come from the symbol's current quote, other fields from its
// attributes. `attr` must not be null, since its handle is read without a check.
int TableValue(const SharedAttr& attr, int field)
{
    switch (field) {
    case Field::LimitDate: return NyDGetQuote(attr->handle).quote.tradingDate;
    case Field::TableLimitUp: return NyDGetQuote(attr->handle).quote.limitUp;
    case Field::TableLimitDown: return NyDGetQuote(attr->handle).quote.limitDown;
    default: return CStockAttr(attr).GetFieldValue(field);
    }
}

}  // namespace

std::vector<int> ParseExchangeList(cstr list)
{
    std::vector<int> exchanges;
    // Empty parts are skipped, so "1,,3" gives 1 and 3, without a number for the gap.
    for (cstr number : Split(list, ',', EmptyParts::Skip))
        exchanges.push_back(ToInt(number));
    return exchanges;
}

CodeAndExchange CSymbolTableMgr::GetSymbolAndExchID(cstr id)
{
    // "2330.TW" has its dot at 4 and gives "2330" and "TW". In ".ABC" the dot is at 0, so the
    // whole text is the code and the exchange stays empty.
    const int dot = id.ReverseFind('.');
    return dot > 0 ? CodeAndExchange{id.Left(dot), id.Mid(dot + 1)} : CodeAndExchange{id, ""};
}

SharedAttr CSymbolTableMgr::LookUpSymbol(cstr symbol, cstr exchange) const
{
    if (symbol.empty())
        return nullptr;
    // A given exchange is binding: if the symbol is not there, no other exchange is tried. The
    // suffix is added only when it is not yet there, so "2330" with "TW" becomes "2330.TW", and
    // "2330.tw" stays as it is.
    if (!exchange.empty())
        return NyDGetBaseAttr(EndsWithNoCase(symbol, "." + exchange) ? symbol : CString(symbol + "." + exchange));
    // The text is tried unchanged first. An ID with its suffix is thus found even if its exchange
    // is not a default one.
    if (SharedAttr attr = NyDGetBaseAttr(symbol))
        return attr;
    // The first default exchange that knows the code wins, so a change of the order can change
    // which symbol a bare code means. With a suffix given, the inner call ends in the direct
    // lookup above.
    for (const ExchangeInfo& tried : ExchangesInOrder()) {
        if (SharedAttr attr = IsDefaultExchange(tried.number) ? LookUpSymbol(symbol, tried.suffix) : nullptr)
            return attr;
    }
    return nullptr;
}

bool CSymbolTableMgr::LookUpSymbolGetString(int field, cstr symbol, cstr exchange, CString& out) const
{
    const CStockAttr attr(LookUpSymbol(symbol, exchange));
    // A field that has a text is answered with it; only for the others is the number read and
    // formatted.
    if (std::optional<CString> text = attr.GetTextField(field)) {
        out = std::move(*text);
        return true;
    }
    const double value = attr.GetDoubleFieldValue(field);
    if (value != NO_DOUBLE)
        out = attr.FormatField(field, value);
    return value != NO_DOUBLE;
}

bool CSymbolTableMgr::LookUpSymbolGetInt(int field, cstr symbol, cstr exchange, int& out) const
{
    const SharedAttr attr = LookUpSymbol(symbol, exchange);
    // NO_VALUE covers both an unknown symbol and a field without a value, so one test below
    // decides whether `out` is set.
    const int value = attr ? TableValue(attr, field) : NO_VALUE;
    if (value != NO_VALUE)
        out = value;
    return value != NO_VALUE;
}

bool CSymbolTableMgr::LookUpNameGetSymbolID(cstr name, CString& id) const
{
    // An empty name is not searched for, because an empty query matches everything.
    std::vector<SharedAttr> found = name.empty() ? std::vector<SharedAttr>() : Search({name});
    // Search also returns symbols whose code matches or whose name merely contains the text. Only
    // those whose whole name is equal remain, with both sides brought into the same search form.
    std::erase_if(found, [&](const SharedAttr& attr) { return ToSearchText(attr->name) != ToSearchText(name); });
    if (found.size() == 1)
        id = found.front()->id;
    return found.size() == 1;
}

std::vector<SharedAttr> CSymbolTableMgr::Search(const SymbolQuery& query) const
{
    SymbolQuery ordered = query;
    // The index gets its order of exchanges from the query, so a query that names none is given
    // all exchanges in the user's order.
    if (query.exchanges.empty()) {
        for (const ExchangeInfo& exchange : ExchangesInOrder())
            ordered.exchanges.push_back(exchange.number);
    }
    return Index()->Search(ordered);
}

std::shared_ptr<const CSymbolIndex> CSymbolTableMgr::Index() const
{
    // The index is built inside the guard, so threads that search at the same time share one
    // build. An empty index is not kept: a search made before there are symbols would otherwise
    // leave later ones without results. The returned pointer keeps the index alive if another
    // thread drops it meanwhile.
    return m_state->index.With([](std::shared_ptr<const CSymbolIndex>& index) {
        if (!index || index->IsEmpty())
            index = std::make_shared<const CSymbolIndex>(NyDGetAllBaseAttrs());
        return index;
    });
}

void CSymbolTableMgr::RebuildSymbolTable()
{
    m_state->index.Exchange(nullptr);
}

void CSymbolTableMgr::SetDefaultExchanges(std::vector<int> exchanges)
{
    m_state->exchanges.With([&](Exchanges& held) { held.defaults = std::move(exchanges); });
}

void CSymbolTableMgr::LoadDefExchOrder(std::vector<int> exchanges)
{
    // The index needs no rebuilding for a new order, because Search passes the order along with
    // the query.
    m_state->exchanges.With([&](Exchanges& held) { held.order = std::move(exchanges); });
}

std::vector<ExchangeInfo> CSymbolTableMgr::ExchangesInOrder() const
{
    // Works on a copy of the order, so the guard is not held while the exchanges are fetched and
    // sorted.
    const std::vector<int> order = m_state->exchanges.With([](const Exchanges& held) { return held.order; });
    std::vector<ExchangeInfo> exchanges = NyDGetExch();
    // The sort key is the position in `order`. Exchanges that are not listed get its end and so
    // come last, in their former sequence: with the order 3,1 the exchanges 1,2,3 become 3,1,2.
    std::ranges::stable_sort(exchanges, {},
                             [&](const ExchangeInfo& exchange) { return std::ranges::find(order, exchange.number); });
    return exchanges;
}

bool CSymbolTableMgr::IsDefaultExchange(int exchange) const
{
    return m_state->exchanges.With([&](const Exchanges& held) {
        return held.defaults.empty() || std::ranges::count(held.defaults, exchange) > 0;
    });
}

CString CSymbolTableMgr::GetDefaultExchange(cstr code) const
{
    const SharedAttr attr = LookUpSymbol(code);
    return attr ? GetSymbolAndExchID(attr->id).exchange : CString();
}

CString CSymbolTableMgr::HandleDefaultExchangeSymbol(cstr id) const
{
    // "2330.TW" becomes "2330" only if the bare code leads to TW. If another exchange wins for
    // that code, or the code is unknown, the suffix must stay, or the ID would mean something
    // else.
    const auto [code, exchange] = GetSymbolAndExchID(id);
    return EqualsNoCase(GetDefaultExchange(code), exchange) ? code : id;
}

CString CSymbolTableMgr::FindExchID(int exchange)
{
    const std::vector<ExchangeInfo> exchanges = NyDGetExch();
    const auto found = std::ranges::find(exchanges, exchange, &ExchangeInfo::number);
    return found == exchanges.end() ? CString() : found->suffix;
}

int CSymbolTableMgr::FindExchNumber(cstr suffixOrName)
{
    for (const ExchangeInfo& exchange : NyDGetExch()) {
        // Suffixes match in any case, names only exactly.
        if (EqualsNoCase(exchange.suffix, suffixOrName) || exchange.name == suffixOrName)
            return exchange.number;
    }
    return 0;
}

CString CSymbolTableMgr::MapExchIDsToExchName(cstr list)
{
    std::vector<CString> suffixes;
    for (const int exchange : ParseExchangeList(list)) {
        // Unknown numbers are left out, so the result can have fewer parts than `list`.
        if (CString suffix = FindExchID(exchange); !suffix.empty())
            suffixes.push_back(std::move(suffix));
    }
    return Join(suffixes, ",");
}

void CSymbolTableMgr::InitAuthorizedExch()
{
    std::vector<int> granted = ParseExchangeList(VELSGetUserInfo(LoginItem::Exchanges));
    m_state->exchanges.With([&](Exchanges& held) { held.authorized = std::move(granted); });
}

bool CSymbolTableMgr::IsAuthorized(int exchange) const
{
    // Unlike an empty list of defaults, an empty list here means none: until InitAuthorizedExch
    // has run, no exchange counts as granted.
    return m_state->exchanges.With(
        [&](const Exchanges& held) { return std::ranges::count(held.authorized, exchange) > 0; });
}

bool CSymbolTableMgr::IsAuthorizedExch(cstr suffixOrName) const
{
    return IsAuthorized(FindExchNumber(suffixOrName));
}
