#include "web/PageQuotes.h"

#include "app/StockMgrUtil.h"
#include "modules/records/StockKey.h"

namespace {

std::unique_ptr<CStockKey> MakeSymbol(cstr id)
{
    const CStockMgrUtil* stocks = GetStockMgr();
    return stocks && stocks->IsSymbolExchAuthorized(id) ? stocks->CreateStockKey(id) : nullptr;
}

CString QuoteText(const CStockKey& symbol, cstr fields)
{
    const std::vector<CString> numbers = Split(fields, ',');
    CString text;
    for (cstr number : numbers | std::views::take(CPageQuotes::MOST_FIELDS))
        text += fmt::format("{}:{};", ToInt(number), symbol.GetFieldText(ToInt(number)));
    return text;
}

}  // namespace

CPageQuotes::CPageQuotes(Listener listener)
    : m_listener(std::move(listener))
{
}

CPageQuotes::~CPageQuotes() = default;

CString CPageQuotes::GetQuote(cstr id, cstr fields)
{
    const std::unique_ptr<CStockKey> symbol = MakeSymbol(id);
    if (!symbol)
        return {};
    symbol->LoadQuote();
    return QuoteText(*symbol, fields);
}

void CPageQuotes::Follow(cstr symbols, cstr fields)
{
    m_symbols.clear();
    m_fields = fields;
    const std::vector<CString> ids = Split(symbols, ',');
    for (cstr id : ids | std::views::take(MOST_SYMBOLS)) {
        if (std::unique_ptr<CStockKey> symbol = MakeSymbol(Trimmed(id))) {
            symbol->UpdateQuote();
            Tell(*m_symbols.emplace_back(std::move(symbol)));
        }
    }
}

void CPageQuotes::SetPaused(bool isPaused)
{
    if (std::exchange(m_isPaused, isPaused) == isPaused)
        return;
    for (const auto& symbol : m_symbols)
        Tell(*symbol);
}

void CPageQuotes::OnQuoteEvent(int event, const NyDNotify* notice)
{
    for (const auto& symbol : m_symbols) {
        if (symbol->OnNyDSDataNotify(event, notice))
            Tell(*symbol);
    }
}

void CPageQuotes::Tell(const CStockKey& symbol) const
{
    if (!m_isPaused)
        m_listener(symbol.GetID(), QuoteText(symbol, m_fields));
}
