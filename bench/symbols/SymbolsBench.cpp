// The aims: a key typed into the symbol box takes less than 10 ms with 30,000 symbols. An event takes less than 0.02 ms
// in all for 50 windows that do not show its symbol.
#include "market/StockList.h"
#include "market/SymbolSearchTask.h"
#include "market/testing/TestMarket.h"
#include "modules/quotes/Directory.h"

#include <benchmark/benchmark.h>

namespace {

constexpr const char* LARGE_MARKET = "Symbols = 30000";

void SearchOneKey(benchmark::State& state, const char* typed)
{
    CTestMarket market(LARGE_MARKET);
    const CSymbolSearchTask task{typed};
    task.Run(market.m_stocks.GetSymbolTableMgr());
    for (auto _ : state)
        benchmark::DoNotOptimize(task.Run(market.m_stocks.GetSymbolTableMgr()));
}

// Searches for the first key that the user types, which also builds the index.
void SearchFirstKey(benchmark::State& state)
{
    CTestMarket market(LARGE_MARKET);
    for (auto _ : state) {
        market.m_stocks.GetSymbolTableMgr().RebuildSymbolTable();
        benchmark::DoNotOptimize(CSymbolSearchTask{"2"}.Run(market.m_stocks.GetSymbolTableMgr()));
    }
}

// CBystander: a window that checks at each event whether it is about its own symbols, as tables and charts do.
class CBystander : public CWnd {
public:
    CBystander()
    {
        CListID id;
        m_list = GetStockMgr()->CreateStockList(id);
        CreateMessageWindow();
        GetStockMgr()->AddNotifyWnd(m_hWnd);
    }

private:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    LRESULT OnQuoteEvent(int event, const NyDNotify* notice)
    {
        return m_list->OnDataNotify(event, notice) || m_key->OnNyDSDataNotify(event, notice);
    }

    std::unique_ptr<CStockList> m_list;
    std::unique_ptr<CStockKey> m_key = GetStockMgr()->CreateStockKey("2330.TW");
};

const MessageMap CBystander::s_messages{&CWnd::s_messages, {{WM_QUOTE_EVENT, &CBystander::OnQuoteEvent}}};

void EventPastFiftyWindows(benchmark::State& state)
{
    CTestMarket market;
    const std::array<CBystander, 50> windows;
    const NyDNotify trade{NyDEvent::SymbolTick, "JPY.FX", NyDGetSymbol("JPY.FX")};
    for (auto _ : state)
        market.m_onEvent(trade);
}

void DigestAndWriteRow(benchmark::State& state)
{
    CTestMarket market;
    const std::unique_ptr<CStockKey> symbol = GetStockMgr()->CreateStockKey("2330.TW");
    const CVELTitle& columns = *GetStockMgr()->GetTitleMgr().GetDefault();
    const NyDNotify trade{NyDEvent::SymbolTick, symbol->GetID(), symbol->GetBaseAttr().handle};
    CString text;
    for (auto _ : state) {
        symbol->OnNyDSDataNotify(trade.event, &trade);
        for (const VELTitleField& column : columns.GetColumns())
            benchmark::DoNotOptimize(symbol->GetFieldString(column[0], text));
    }
}

}  // namespace

BENCHMARK_CAPTURE(SearchOneKey, code, "23")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(SearchOneKey, name, "台積")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(SearchOneKey, nothing, "ZZZ")->Unit(benchmark::kMillisecond);
BENCHMARK(SearchFirstKey)->Unit(benchmark::kMillisecond);
BENCHMARK(EventPastFiftyWindows)->Unit(benchmark::kMicrosecond);
BENCHMARK(DigestAndWriteRow)->Unit(benchmark::kMicrosecond);
