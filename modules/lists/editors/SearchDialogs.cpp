// The dialogs in which the user chooses a symbol, a list or an indicator.
#include "modules/lists/editors/ListEditors.h"
#include "modules/lists/editors/RowEditing.h"
#include "modules/lists/editors/SymbolPicker.h"
#include "modules/records/StockKey.h"
#include "platform/dialogs/Dialog.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_SEARCH_SYMBOL = 21000;
constexpr UINT IDD_SELECT_LIST = 21003;
constexpr UINT IDD_SEARCH_INDICATOR = 21004;
constexpr UINT IDS_SEARCH_RAW_MATERIAL = 41450;  // 原物料商品查詢

// Lets the user pick one symbol. The picker owns the search and its controls; this class only
// forwards change notifications and keys to it and takes the result on OK.
class CSearchSymbolDlg : public CDialog {
public:
    CSearchSymbolDlg(const CVELSymbolListMgr& lists, CWnd* owner, cstr typed)
        : CDialog(IDD_SEARCH_SYMBOL, owner)
        , m_picker(lists)
        , m_typed(typed)
    {
    }

    // Set only by OnOK, so after a cancelled dialog it still has its default value, which
    // DoSearchUI then returns.
    SharedAttr m_chosen;

private:
    BOOL OnInitDialog() override
    {
        CDialog::OnInitDialog();
        m_picker.Attach(*this, m_typed);
        // FALSE keeps the focus that Attach has put in the search field; TRUE would let Windows
        // move it to the dialog's default control.
        return FALSE;
    }

    void OnOK() override
    {
        // With nothing selected, the field is marked as wrong and the dialog stays open. If
        // several rows are selected, the first one counts.
        const std::vector<SharedAttr> chosen = m_picker.GetChosen();
        if (chosen.empty())
            return m_picker.GetField().SetWrongEntry(true);
        m_chosen = chosen.front();
        EndDialog(IDOK);
    }

    BOOL PreTranslateMessage(MSG* message) override
    {
        // The picker comes first, so that it can pass arrow keys from the search field to the
        // results before the dialog handles them.
        return m_picker.TakeKey(*message) || CDialog::PreTranslateMessage(message);
    }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnQueryChanged() { m_picker.Search(); }

    CSymbolPicker m_picker;
    CString m_typed;
};

// clang-format off
const MessageMap CSearchSymbolDlg::s_messages{&CDialog::s_messages, {
    {ControlEvent{EN_CHANGE, CSymbolPicker::IDC_TEXT},                               &CSearchSymbolDlg::OnQueryChanged},
    {ControlEvent{CBN_SELCHANGE, CSymbolPicker::IDC_RANGE, CSymbolPicker::IDC_TYPE}, &CSearchSymbolDlg::OnQueryChanged},
    {ControlEvent{LBN_DBLCLK, CSymbolPicker::IDC_FOUND},                             &CSearchSymbolDlg::OnOK},
}};
// clang-format on

class CSelectListDlg : public CDialog {
public:
    static constexpr UINT IDC_CATEGORIES = 1142, IDC_LISTS = 1143;

    CSelectListDlg(const CVELSymbolListMgr& lists, CWnd* owner, CListID& list)
        : CDialog(IDD_SELECT_LIST, owner)
        , m_categories(GetListCategories(lists, Rankings::Yes))
        , m_start(FindListPlace(m_categories, lists, list))
        , m_list(list)
    {
    }

private:
    BOOL OnInitDialog() override
    {
        CDialog::OnInitDialog();
        m_categoryBox.SubclassDlgItem(IDC_CATEGORIES, this);
        m_listBox.SubclassDlgItem(IDC_LISTS, this);
        // A negative index in m_start becomes row 0. The categories must be shown and selected
        // before the lists, because Lists() reads the selection of the category box.
        ShowRows(m_categoryBox, m_categories, &ListCategory::name, {std::max(m_start.category, 0)});
        ShowRows(m_listBox, Lists(), &CListID::GetName, {std::max(m_start.list, 0)});
        return TRUE;
    }

    void OnOK() override
    {
        // An empty category has no row to select, so OK does nothing there.
        if (m_listBox.GetCurSel() < 0)
            return;
        m_list = Lists()[m_listBox.GetCurSel()];
        EndDialog(IDOK);
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Another category starts at its first list; m_start matters only when the dialog opens.
    void OnCategoryChosen() { ShowRows(m_listBox, Lists(), &CListID::GetName, {0}); }
    // Without a selected category this falls back to the first one, so m_categories must not be
    // empty.
    const std::vector<CListID>& Lists() const { return m_categories[std::max(m_categoryBox.GetCurSel(), 0)].lists; }

    // Must stay declared before m_start, whose initializer searches it: members are initialized in
    // the order of their declaration.
    std::vector<ListCategory> m_categories;
    ListPlace m_start;
    // Refers to the caller's variable. Only OnOK writes to it, so cancelling leaves the caller's
    // choice as it was.
    CListID& m_list;
    CListBox m_categoryBox;
    CListBox m_listBox;
};

// clang-format off
const MessageMap CSelectListDlg::s_messages{&CDialog::s_messages, {
    {ControlEvent{LBN_SELCHANGE, IDC_CATEGORIES}, &CSelectListDlg::OnCategoryChosen},
    {ControlEvent{LBN_DBLCLK, IDC_LISTS},         &CSelectListDlg::OnOK},
}};
// clang-format on

class CSearchIndicatorDlg : public CDialog {
public:
    static constexpr UINT IDC_TEXT = 1121, IDC_FOUND = 1141;

    CSearchIndicatorDlg(CWnd* owner, int infoTable, cstr currentCode)
        : CDialog(IDD_SEARCH_INDICATOR, owner)
        , m_infoTable(infoTable)
        , m_currentCode(currentCode)
    {
    }

    std::optional<IndicatorChoice> m_chosen;

private:
    // Positions of the two fields used from a table row. Search skips rows with fewer than four
    // fields, so both can be read.
    enum Column : std::size_t { CODE = 2, NAME = 3 };

    BOOL OnInitDialog() override
    {
        CDialog::OnInitDialog();
        if (m_infoTable == InfoTable::RawMaterials)
            SetWindowText(LoadString(IDS_SEARCH_RAW_MATERIAL));
        // The box must be connected before Search, which fills it.
        m_box.SubclassDlgItem(IDC_FOUND, this);
        Search();
        return TRUE;
    }

    void OnOK() override
    {
        if (m_box.GetCurSel() < 0)
            return;
        m_chosen = m_found[m_box.GetCurSel()];
        EndDialog(IDOK);
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void Search()
    {
        // The typed text and the rows both go through ToSearchText, so that they are compared in
        // the same form. Code and name are joined by a space, so a search can match either of them
        // or run across both.
        const CString typed = Trimmed(ToSearchText(GetDlgItemText(IDC_TEXT)));
        int current = 0;
        m_found.clear();
        for (const TextRow& row : CStockKey::GetInfoArray(m_infoTable)) {
            if (row.size() <= NAME || !ToSearchText(row[CODE] + " " + row[NAME]).Contains(typed))
                continue;
            // Taken before the row is added, so the size of m_found is the index that this row
            // will get: with two matches already found, the current indicator is row 2. If the
            // search filters it out, row 0 is selected.
            if (row[CODE] == m_currentCode)
                current = static_cast<int>(m_found.size());
            m_found.push_back({row[CODE], row[NAME]});
        }
        // The box shows m_found in its own order, which lets OnOK use the selected row as an index
        // into it.
        ShowRows(m_box, m_found, [](const IndicatorChoice& found) { return CCodeListBox::Row(found.code, found.name); },
                 {current});
    }

    int m_infoTable;
    CString m_currentCode;
    std::vector<IndicatorChoice> m_found;
    CCodeListBox m_box;
};

// clang-format off
const MessageMap CSearchIndicatorDlg::s_messages{&CDialog::s_messages, {
    {ControlEvent{EN_CHANGE, IDC_TEXT},   &CSearchIndicatorDlg::Search},
    {ControlEvent{LBN_DBLCLK, IDC_FOUND}, &CSearchIndicatorDlg::OnOK},
}};
// clang-format on

}  // namespace

SharedAttr DoSearchUI(const CVELSymbolListMgr& lists, CWnd* owner, cstr typed)
{
    CSearchSymbolDlg dialog(lists, owner, typed);
    dialog.DoModal();
    return dialog.m_chosen;
}

// Returns true only if the user confirmed a list, and only then has `list` been assigned.
bool DoSelectUI(const CVELSymbolListMgr& lists, CWnd* owner, CListID& list)
{
    return CSelectListDlg(lists, owner, list).DoModal() == IDOK;
}

// Returns no value if the dialog is cancelled. `currentCode` only decides which row is selected at
// first and after each search.
std::optional<IndicatorChoice> DoSearchIndi(CWnd* owner, int infoTable, cstr currentCode)
{
    CSearchIndicatorDlg dialog(owner, infoTable, currentCode);
    dialog.DoModal();
    return dialog.m_chosen;
}
