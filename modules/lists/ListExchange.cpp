#include "modules/lists/ListExchange.h"

#include "modules/lists/ImportLimits.h"
#include "modules/lists/SSFile.h"
#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"

#include <unordered_set>

namespace {

constexpr UINT IDS_NO_LIST_PACKAGE = 21721;  // 此檔案不是自選股匯出檔，或已經損毀。
constexpr UINT IDS_TOO_MANY_WORDS = 21723;   // 檔案的內容太多，不是商品代碼的清單。

constexpr std::size_t MAX_FILE_BYTES = 4 << 20;
constexpr std::size_t MAX_WORDS = 50'000;  // limit for the different words in a file; higher than the number of symbols

CString ItemName(int index)
{
    return CSSFile::ItemName("FileContent", "SymbolList", index);
}

using ListsByName = std::unordered_map<CString, std::vector<CString>>;

// Adds a number to the list's name if another list with that name has other symbols. False: an equal list already
// exists.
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

using Line = std::vector<CString>;  // fields of a line; a field may be empty

std::vector<Line> SplitFields(cstr text)
{
    std::vector<Line> lines;
    Line line;
    CString field;
    bool isQuoted = false;
    for (const char letter : text + "\n") {
        const bool endsLine = letter == '\n' || letter == '\r';
        if (letter == '"')
            isQuoted = !isQuoted;
        else if (endsLine || (!isQuoted && (letter == ',' || letter == ';' || letter == '\t')))
            line.push_back(std::exchange(field, {}).Trim(" ="));
        else
            field += letter;
        if (endsLine) {
            lines.push_back(std::exchange(line, {}));
            isQuoted = false;
        }
    }
    std::erase(lines, Line{""});
    for (Line& only : lines) {
        if (only.size() == 1)
            only = Split(only[0], ' ', EmptyParts::Skip);
    }
    return lines;
}

using CodesByWord = std::unordered_map<CString, SharedAttr>;  // for each word of the file: its symbol, or null

Result<CodesByWord> LookUpWords(const CSymbolTableMgr& table, const std::vector<Line>& lines, const Path& file)
{
    CodesByWord codes;
    for (const Line& line : lines) {
        for (cstr word : line)
            codes.try_emplace(word);
        if (codes.size() > MAX_WORDS)
            return Error{IDS_TOO_MANY_WORDS, file.string()};
    }
    for (auto& [word, attr] : codes)
        attr = Big5Length(word) == word.GetLength() ? table.LookUpSymbol(word) : nullptr;
    return codes;
}

bool IsHeadOfCodes(cstr field)
{
    return field.ends_with("代號") || field.ends_with("代碼");
}

// Finds the column with the symbol codes, so that numbers in other columns are not read as codes. nullopt when the text
// is a plain list, which may have codes anywhere.
std::optional<std::size_t> FindCodeColumn(const std::vector<Line>& lines, const CodesByWord& codes)
{
    std::vector<int> counts;
    std::set<std::size_t> widths;  // how many fields the lines with a symbol code have
    bool hasOtherWords = false;
    for (const Line& line : lines) {
        counts.resize(std::max(counts.size(), line.size()));
        for (std::size_t column = 0; column < line.size(); ++column) {
            const bool isCode = codes.at(line[column]) != nullptr;
            counts[column] += isCode ? 1 : IsHeadOfCodes(line[column]) ? static_cast<int>(lines.size()) : 0;
            if (isCode)
                widths.insert(line.size());
            hasOtherWords |= !isCode && !line[column].empty();
        }
    }
    const bool isTable = lines.size() > 1 && hasOtherWords && widths.size() == 1 && *widths.begin() > 1;
    return isTable ? std::optional(std::ranges::max_element(counts) - counts.begin()) : std::nullopt;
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
        // Long names are cut, so two lists can end up with the same name. Then only the ID tells whether the user has
        // the list already.
        const bool isNameCut = Big5Length(list.GetName()) > CSymbolList::MAX_NAME_LENGTH;
        if ((isNameCut && lists.FindList(made.id)) || !MakeDistinct(made, isNameCut, held))
            continue;
        held.emplace(made.name, made.entries);
        added.push_back(std::move(made));
        // MakeDistinct takes longer with each list of the same name, and AddLists refuses so many anyway.
        if (added.size() > MAX_IMPORTED_LISTS)
            break;
    }
    const int count = static_cast<int>(added.size());
    const Result<> joined = lists.AddLists(std::move(added));
    return joined ? Result<int>(count) : joined.error();
}

Result<ImportedSymbols> ReadSymbolText(const CSymbolTableMgr& table, const Path& file)
{
    const Result<std::string> bytes = ReadFile(file, MAX_FILE_BYTES);
    if (!bytes)
        return Error{bytes.error().textId, file.string()};
    const std::vector<Line> lines = SplitFields(FromUtf8OrBig5(*bytes));
    const Result<CodesByWord> codes = LookUpWords(table, lines, file);
    if (!codes)
        return codes.error();

    const std::optional<std::size_t> codeColumn = FindCodeColumn(lines, *codes);
    ImportedSymbols imported;
    std::unordered_set<CString> taken;
    for (const Line& line : lines) {
        for (std::size_t column = 0; column < line.size(); ++column) {
            cstr word = line[column];
            const bool isPassedOver = word.empty() || Big5Length(word) != word.GetLength();
            if (isPassedOver || column != codeColumn.value_or(column))
                continue;
            const SharedAttr& attr = codes->at(word);
            if (taken.insert(attr ? attr->id : word).second)
                (attr ? imported.symbols : imported.unknown).push_back(attr ? attr->id : word);
        }
    }
    if (imported.symbols.size() > MAX_IMPORTED_ENTRIES)
        return Error{IDS_TOO_MANY_WORDS, file.string()};
    return imported;
}
