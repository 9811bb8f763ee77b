/*
 * Turns typed text into a list of symbol IDs, either directly in Run or through Start, which calls
 * Run on the thread pool and posts the result to a window.
 */
#include "market/SymbolSearchTask.h"

#include "app/ThreadPool.h"
#include "modules/lists/SymbolTableMgr.h"
#include "modules/quotes/Directory.h"

namespace {

std::vector<int> NumbersOf(cstr suffixes)
{
    std::vector<int> exchanges;
    for (cstr suffix : Split(suffixes, ',', EmptyParts::Skip))
        exchanges.push_back(CSymbolTableMgr::FindExchNumber(suffix));
    return exchanges;
}

}  // namespace

void CSymbolSearchTask::Start(HWND receiver, const CSymbolTableMgr& table) const
{
    // The lambda copies the task and the symbol table, so the worker doesn't depend on the
    // caller's objects.
    GetThreadPool().AddTask(
        [task = *this, table, receiver] { PostOwned(receiver, WM_SYMBOLS_FOUND, task.Run(table)); });
}

CSearchResultParam CSymbolSearchTask::Run(const CSymbolTableMgr& table) const
{
    const CString typed = Trimmed(text);
    if (typed.empty())
        return {text};
    // Text after a dot is converted as a code; the filter and limit play no part here.
    if (typed.starts_with('.'))
        return {text, NyDEX2KeloID2(typed.Mid(1))};

    SymbolQuery query{.text = typed, .exchanges = ParseExchangeList(exchangeOrder), .limit = limit};
    if (const std::vector<int> allowed = NumbersOf(exchangeFilter); !allowed.empty()) {
        // Without an order of its own the search takes the filter's. Otherwise the order stays and
        // exchanges outside the filter drop out.
        if (query.exchanges.empty())
            query.exchanges = allowed;
        std::erase_if(query.exchanges, [&](int exchange) { return std::ranges::count(allowed, exchange) == 0; });
        // This has to stop here, since an empty list would mean that no exchanges were named.
        if (query.exchanges.empty())
            return {text};
    }

    CSearchResultParam result{text};
    for (const SharedAttr& symbol : table.Search(query))
        result.ids.push_back(symbol->id);
    return result;
}
