// The dialogs that add symbols to a list or import them: both let the user choose the list.
#include "modules/common/Messages.h"
#include "modules/lists/ListExchange.h"
#include "modules/lists/SSFile.h"
#include "modules/lists/editors/ListEditors.h"
#include "modules/lists/editors/LongLists.h"
#include "modules/lists/editors/RowEditing.h"
#include "modules/utility/TextUtil.h"
#include "platform/controls/Edit.h"
#include "platform/dialogs/DataExchange.h"
#include "platform/dialogs/Dialog.h"

namespace {

constexpr UINT IDD_ADD_SYMBOLS = 21002;
constexpr UINT IDS_ADD_TO = 21012;             // 將 %s 加入：
constexpr UINT IDS_SEVERAL_SYMBOLS = 21013;    // %s 等 %d 檔商品
constexpr UINT IDS_REPLACE_WITH = 21014;       // 以 %s 取代下列組合的內容：
constexpr UINT IDS_NO_SYMBOL_IN_FILE = 21015;  // 檔案中沒有可辨識的商品代碼。
constexpr UINT IDS_UNKNOWN_CODES = 21016;      // 下列代碼無法辨識，已略過：\n%s
constexpr UINT IDS_CHOOSE_LIST = 21019;        // 請選擇組合，或輸入新組合的名稱。
constexpr UINT IDS_NAME_TAKEN = 21020;         // 已有名為「%s」的組合。...
constexpr UINT IDS_IMPORTED_INTO = 21021;      // 商品已存入組合：%s
constexpr UINT IDS_NO_NEW_LIST = 21022;        // 檔案中的組合都已存在，沒有新增。
constexpr UINT IDS_IMPORT_LISTS = 47401;       // 匯入自選股

// Limit given to GetShortText for joined codes or names, so that a long import does not fill the
// screen with its message.
constexpr int MAX_SHOWN_LENGTH = 300;

// Lets the user pick an existing list or name a new one, then changes that list itself before it
// closes with IDOK. `symbols` must not be empty, because the prompt is made from its first entry.
class CAddSymbolsDlg : public CDialog {
public:
    enum class Purpose { Add, Import };

    CAddSymbolsDlg(CVELSymbolListMgr& lists, CWnd* owner, Purpose purpose, std::vector<CString> symbols,
                   cstr proposedId)
        : CDialog(IDD_ADD_SYMBOLS, owner)
        , m_lists(lists)
        , m_purpose(purpose)
        , m_symbols(std::move(symbols))
        , m_choices(lists.GetLists())
        , m_proposedId(proposedId)
    {
    }

    // Empty until OnOK has accepted a choice. The ID stays usable after the edits, whereas a
    // pointer to the list would not.
    cstr GetTakerId() const { return m_takerId; }

private:
    static constexpr UINT IDC_NEW_NAME = 1122, IDC_LISTS = 1142, IDC_PROMPT = 1151;

    BOOL OnInitDialog() override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // A typed name takes precedence over the selected row, so the box is disabled while there is
    // one. Blanks alone do not count as a name.
    void OnNameTyped() { m_box.EnableWindow(NewName().empty()); }

    CString NewName() const { return Trimmed(m_newName.GetWindowText()); }
    CString DescribeSymbols() const;
    void PutInto(cstr listId);

    CVELSymbolListMgr& m_lists;
    Purpose m_purpose;
    std::vector<CString> m_symbols;
    // A copy of the lists as they were when the dialog was made. Rows of the box are used as
    // indexes into it, and after the edit it is the earlier state for WarnOfLongLists.
    std::vector<CSymbolList> m_choices;
    CString m_proposedId;
    CString m_takerId;
    CListBox m_box;
    CEdit m_newName;
};

// clang-format off
const MessageMap CAddSymbolsDlg::s_messages{&CDialog::s_messages, {
    {ControlEvent{EN_CHANGE, IDC_NEW_NAME}, &CAddSymbolsDlg::OnNameTyped},
    {ControlEvent{LBN_DBLCLK, IDC_LISTS},   &CAddSymbolsDlg::OnOK},
}};
// clang-format on

// Selects no list for an import, since it would replace the symbols of that list.
BOOL CAddSymbolsDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    m_box.SubclassDlgItem(IDC_LISTS, this);
    m_newName.SubclassDlgItem(IDC_NEW_NAME, this);
    m_newName.SetLimitText(CSymbolList::MAX_NAME_LENGTH);
    // The rows must be there before one of them can be selected below.
    ShowRows(m_box, m_choices, &CSymbolList::GetDispName, {});

    const bool isImport = m_purpose == Purpose::Import;
    // A static control takes "&" as the mark of an access key, so a symbol name with "&" would be
    // shown wrongly without the escape.
    SetDlgItemText(IDC_PROMPT,
                   EscapeAmpersands(Format(LoadString(isImport ? IDS_REPLACE_WITH : IDS_ADD_TO), DescribeSymbols())));
    if (isImport) {
        SetWindowText(LoadString(IDS_IMPORT_LISTS));
    } else {
        // Without a list of the proposed ID the default list is selected. If there are no lists at
        // all, its index is -1 and nothing is selected.
        const auto proposed = std::ranges::find(m_choices, m_proposedId, &CSymbolList::id);
        m_box.SetCurSel(proposed == m_choices.end() ? m_lists.GetDefaultListIdx()
                                                    : static_cast<int>(proposed - m_choices.begin()));
    }
    return TRUE;
}

CString CAddSymbolsDlg::DescribeSymbols() const
{
    // Starts with the code itself, which remains as the text when the lookup finds no name.
    CString first = m_symbols.front();
    m_lists.GetSymbolTableMgr().LookUpSymbolGetString(Field::Name, m_symbols.front(), "", first);
    return m_symbols.size() == 1 ? first : Format(LoadString(IDS_SEVERAL_SYMBOLS), first, m_symbols.size());
}

void CAddSymbolsDlg::OnOK()
{
    const bool isNew = !NewName().empty();
    // A new name must differ from the names of all lists, compared without the system mark.
    // Without a new name, a row must be selected. Otherwise the dialog stays open and nothing has
    // been changed yet.
    if (isNew ? std::ranges::count(m_choices, NewName(), &CSymbolList::name) > 0 : m_box.GetCurSel() < 0)
        return RefuseEntry(*this, IDC_NEW_NAME,
                           isNew ? Format(LoadString(IDS_NAME_TAKEN), NewName()) : LoadString(IDS_CHOOSE_LIST));

    m_takerId = isNew ? CVELSymbolListMgr::NewListID() : m_choices[m_box.GetCurSel()].id;
    // The new list is created empty, so that PutInto can treat it like an existing one.
    if (isNew)
        m_lists.AddSymbolList(m_takerId, NewName(), "");
    PutInto(m_takerId);
    // One notice covers both the new list and its symbols, so it comes after the two edits.
    m_lists.SaveSymbolList(isNew ? CVELSymbolListMgr::Changed::Lists : CVELSymbolListMgr::Changed::Symbols);
    // Fetches the lists anew, because the edits above have ended the validity of earlier
    // references.
    WarnOfLongLists(this, m_choices, m_lists.GetLists());
    EndDialog(IDOK);
}

void CAddSymbolsDlg::PutInto(cstr listId)
{
    if (m_purpose == Purpose::Import) {
        // An import replaces all entries, separators included.
        m_lists.SetEntries(listId, m_symbols);
        return;
    }
    const CSymbolList* list = m_lists.FindList(listId);
    // Edits a copy and hands it over as a whole, so the list is saved once and not for each
    // symbol.
    std::vector<CString> entries = list ? list->entries : std::vector<CString>();
    for (cstr symbol : m_symbols) {
        // Looks in the growing copy, so symbols given twice are added once, too: A,B with B,B,C
        // added becomes A,B,C.
        if (std::ranges::count(entries, symbol) == 0)
            entries.push_back(symbol);
    }
    m_lists.SetEntries(listId, std::move(entries));
}

CString DescribeTakers(std::span<const CSymbolList> takers)
{
    std::vector<CString> names;
    std::ranges::transform(takers, std::back_inserter(names), &CSymbolList::GetDispName);
    // Display names are used here, so system lists carry their mark in the message.
    return names.empty() ? LoadString(IDS_NO_NEW_LIST)
                         : Format(LoadString(IDS_IMPORTED_INTO), GetShortText(Join(names, ", "), MAX_SHOWN_LENGTH));
}

Result<CString> ImportListFile(CVELSymbolListMgr& lists, const Path& file)
{
    const Result<int> added = ImportSymbolLists(lists, file);
    if (!added)
        return added.error();
    lists.SaveSymbolList(CVELSymbolListMgr::Changed::Lists);
    // Relies on imported lists standing at the end of the user's lists. If none was added, the
    // span is empty and the text says so.
    return DescribeTakers(std::span(lists.GetLists()).last(*added));
}

}  // namespace

bool DoSymbolAddUI(CVELSymbolListMgr& lists, CWnd* owner, cstr symbols, cstr listId)
{
    // Empty parts are skipped, so a text such as "," gives no symbols. The dialog is then not
    // opened and the result is false.
    const std::vector<CString> ids = Split(symbols, ',', EmptyParts::Skip);
    const CString proposed = CListID(ListType::User, listId).GetID();
    return !ids.empty() && CAddSymbolsDlg(lists, owner, CAddSymbolsDlg::Purpose::Add, ids, proposed).DoModal() == IDOK;
}

Result<CString> DoSymbolImportUI(CVELSymbolListMgr& lists, CWnd* owner, const Path& file)
{
    // A list file is recognised by its extension in any case, or by its signature, so a renamed
    // one still works. It brings its own lists and needs no choice by the user. Other files are
    // read as text with symbol codes.
    if (EqualsNoCase(file.extension().string(), ".velsl") || CSSFile::HasSignature(file))
        return ImportListFile(lists, file);

    const Result<ImportedSymbols> read = ReadSymbolText(lists.GetSymbolTableMgr(), file);
    if (!read)
        return read.error();
    // The dialog needs at least one symbol, so this check must come before it. A file in which no
    // code is recognised ends here, without the message about unknown codes.
    if (read->symbols.empty())
        return Error{IDS_NO_SYMBOL_IN_FILE, file.string()};
    if (!read->unknown.empty())
        ShowMessageBox(
            owner, Format(LoadString(IDS_UNKNOWN_CODES), GetShortText(Join(read->unknown, ", "), MAX_SHOWN_LENGTH)));
    CAddSymbolsDlg dialog(lists, owner, CAddSymbolsDlg::Purpose::Import, read->symbols, "");
    // An empty text tells the caller that the user has cancelled, as opposed to an error.
    if (dialog.DoModal() != IDOK)
        return CString();
    const CSymbolList* taker = lists.FindList(dialog.GetTakerId());
    // Passes the one list as a span of length 1, or an empty span if it is not found.
    return DescribeTakers({taker, taker ? 1U : 0U});
}
