#include "market/SymbolSearchTask.h"

#include "app/ThreadPool.h"
#include "modules/lists/SymbolTableMgr.h"
#include "modules/quotes/Directory.h"

void CSymbolSearchTask::Start(HWND receiver, const CSymbolTableMgr& table) const
{
    GetThreadPool().AddTask(
        [task = *this, table, receiver] { PostOwned(receiver, WM_SYMBOLS_FOUND, task.Run(table)); });
}

CSearchResultParam CSymbolSearchTask::Run(const CSymbolTableMgr& table) const
{
    const CString typed = Trimmed(text);
    if (typed.empty())
        return {text};
    if (typed.starts_with('.'))
        return {text, NyDEX2KeloID2(typed.Mid(1))};

    CSearchResultParam result{text};
    for (const SharedAttr& symbol : table.Search({.text = typed, .limit = limit}))
        result.ids.push_back(symbol->id);
    return result;
}
