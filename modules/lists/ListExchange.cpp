#include "modules/lists/ListExchange.h"

#include "modules/lists/SSFile.h"
#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"

#include <unordered_set>

namespace {

constexpr UINT IDS_NO_LIST_PACKAGE = 21721;  // 此檔案不是自選股匯出檔，或已經損毀。
constexpr UINT IDS_TOO_MANY_LISTS = 21722;  // 自選股組合最多 %d 個，匯入後會超過，因此沒有匯入。
constexpr UINT IDS_TOO_MANY_WORDS = 21723;  // 檔案的內容太多，不是商品代碼的清單。

constexpr std::size_t MAX_FILE_BYTES = 4 << 20;
constexpr std::size_t MAX_LISTS = 1000;
constexpr std::size_t MAX_WORDS = 50'000;  // different ones: more than there are symbols

CString ItemName(int index)
{
    return CSSFile::ItemName("FileContent", "SymbolList", index);
}

using ListsByName = std::unordered_map<CString, std::vector<CString>>;

// One that is called like another, but holds other symbols, gets a number. False: it is there already.
bool MakeDistinct(CSymbolList& list, bool isNameCut, const ListsByName& held)
{
    const CString name = list.name;
    for (int number = 1; held.contains(list.name); ++number) {
        if (!isNameCut && held.at(list.name) == list.entries)
            return false;
        const CString ending = fmt::format("({})", number);
        list.name = CutToBig5Length(name, CSymbolList::MAX_NAME_LENGTH - ending.GetLength()) + ending;
    }
    return true;
}

// In their order, each once.
Result<std::vector<CString>> ReadWords(const Path& file)
{
    const Result<std::string> bytes = ReadFile(file, MAX_FILE_BYTES);
    if (!bytes)
        return Error{bytes.error().textId, file.string()};
    const CString text = FromUtf8OrBig5(*bytes);
    std::vector<CString> words;
    std::unordered_set<CString> known;
    for (std::size_t start = 0, end = 0; end < text.size(); start = end + 1) {
        end = std::min(text.find_first_of("\r\n\t,;", start), text.size());
        CString word = text.substr(start, end - start);
        if (word.Trim(" \"=").empty() || !known.insert(word).second)
            continue;
        if (known.size() > MAX_WORDS)
            return Error{IDS_TOO_MANY_WORDS, file.string()};
        words.push_back(std::move(word));
    }
    return words;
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
    const Result<CSSFile> store = CSSFile::Open(file, MAX_FILE_BYTES);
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

    ListsByName held;
    for (const CSymbolList& list : lists.GetLists())
        held.emplace(list.name, list.entries);
    std::vector<CSymbolList> added;
    for (const CListID& list : imported) {
        CSymbolList made = CSymbolList::FromTexts(list.GetID(), list.GetName(), list.GetSymbolList());
        // What told such names apart may be gone: then only the ID tells whether it is there.
        const bool isNameCut = Big5Length(list.GetName()) > CSymbolList::MAX_NAME_LENGTH;
        if ((isNameCut && lists.FindList(made.id)) || !MakeDistinct(made, isNameCut, held))
            continue;
        held.emplace(made.name, made.entries);
        added.push_back(std::move(made));
        if (lists.GetLists().size() + added.size() > MAX_LISTS)
            return Error{0, Format(LoadString(IDS_TOO_MANY_LISTS), MAX_LISTS)};
    }
    const int count = static_cast<int>(added.size());
    lists.AddLists(std::move(added));
    return count;
}

Result<ImportedSymbols> ReadSymbolText(const CSymbolTableMgr& table, const Path& file)
{
    const Result<std::vector<CString>> words = ReadWords(file);
    if (!words)
        return words.error();
    ImportedSymbols imported;
    std::unordered_set<CString> ids;
    for (cstr word : *words) {
        if (Big5Length(word) != word.GetLength())
            continue;
        const SharedAttr attr = table.LookUpSymbol(word);
        if (!attr)
            imported.unknown.push_back(word);
        else if (ids.insert(attr->id).second)
            imported.symbols.push_back(attr->id);
    }
    return imported;
}
