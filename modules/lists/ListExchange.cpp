#include "modules/lists/ListExchange.h"

#include "modules/lists/SSFile.h"
#include "platform/core/Encoding.h"

namespace {

constexpr UINT IDS_NO_LIST_PACKAGE = 21721;  // 此檔案不是自選股匯出檔，或已經損毀。
constexpr std::size_t MAX_TEXT_FILE_BYTES = 4 << 20;

CString ItemName(int index)
{
    return CSSFile::ItemName("FileContent", "SymbolList", index);
}

void AddOnce(std::vector<CString>& items, cstr item)
{
    if (std::ranges::count(items, item) == 0)
        items.push_back(item);
}

bool UserHas(const CVELSymbolListMgr& lists, const CListID& imported)
{
    return std::ranges::any_of(lists.GetLists(), [&](const CSymbolList& list) {
        return list.name == imported.GetName() && Join(list.entries, ",") == imported.GetSymbolList();
    });
}

}  // namespace

Result<> ExportSymbolLists(const CVELSymbolListMgr& lists, const std::vector<CString>& ids, const Path& file)
{
    if (ids.empty())
        return Error{0, "no list to export"};
    CSSFile store;
    store.SetFileCount(static_cast<int>(ids.size()));
    for (int index = 0; index < std::ssize(ids); ++index) {
        if (!lists.FindList(ids[index]))
            return Error{0, "no list " + ids[index]};
        CListID list(ListType::User, ids[index]);
        list.SetNameAndList(lists);
        store.Write(ItemName(index), list.ToStringForList());
    }
    return store.Save(file);
}

Result<int> ImportSymbolLists(CVELSymbolListMgr& lists, const Path& file)
{
    const Error refused{IDS_NO_LIST_PACKAGE, file.string()};
    const Result<CSSFile> store = CSSFile::Open(file);
    if (!store)
        return refused;

    std::vector<CListID> imported;
    for (int index = 0; index < store->GetFileCount(); ++index) {
        const CString text = FromUtf8OrBig5(store->Read(ItemName(index)).value_or(""));
        if (text.empty())
            continue;
        if (CListID list; list.FromStringForList(text) && list.GetType() == ListType::User)
            imported.push_back(list);
        else
            return refused;
    }
    if (imported.empty())
        return refused;

    int added = 0;
    for (const CListID& list : imported) {
        if (UserHas(lists, list))
            continue;
        const CString id = lists.FindList(list.GetID()) ? CVELSymbolListMgr::NewListID() : list.GetID();
        added += lists.AddSymbolList(id, list.GetName(), list.GetSymbolList());
    }
    return added;
}

Result<ImportedSymbols> ReadSymbolText(const CSymbolTableMgr& table, const Path& file)
{
    const Result<std::string> bytes = ReadFile(file, MAX_TEXT_FILE_BYTES);
    if (!bytes)
        return bytes.error();
    CString text = FromUtf8OrBig5(*bytes);
    for (const char separator : {'\r', '\n', ';', '\t'})
        text.Replace(separator, ',');

    ImportedSymbols imported;
    for (CString word : Split(text, ',')) {
        if (word.Trim(" \"=").empty() || Big5Length(word) != word.GetLength())
            continue;
        if (const SharedAttr attr = table.LookUpSymbol(word))
            AddOnce(imported.symbols, attr->id);
        else
            AddOnce(imported.unknown, word);
    }
    return imported;
}
