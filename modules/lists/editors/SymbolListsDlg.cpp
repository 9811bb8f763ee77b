#include "modules/lists/editors/CollectionsDlg.h"
#include "modules/lists/editors/ListEditors.h"
#include "modules/lists/editors/LongLists.h"
#include "modules/quotes/Directory.h"
#include "platform/controls/Button.h"

namespace {

constexpr UINT IDD_SYMBOL_LISTS = 21001;
constexpr UINT IDS_NEW_LIST = 21010;  // 新組合

CString DefaultIdOf(const CVELSymbolListMgr& lists)
{
    const CSymbolList* list = lists.FindList("", ListType::Default);
    return list ? list->id : CString();
}

class CSymbolListsDlg : public CCollectionsDlg {
public:
    CSymbolListsDlg(CVELSymbolListMgr& lists, CWnd* owner, cstr firstId)
        : CCollectionsDlg(IDD_SYMBOL_LISTS, owner, IDS_NEW_LIST, lists.GetLists(),
                          firstId.empty() ? DefaultIdOf(lists) : firstId)
        , m_lists(lists)
        , m_defaultId(DefaultIdOf(lists))
        , m_picker(lists)
    {
    }

private:
    static constexpr UINT IDC_ADD_SEPARATOR = 1108, IDC_SEPARATOR_TEXT = 1123, IDC_IS_DEFAULT = 1161;

    CString RowOf(cstr entry) const override;
    std::vector<CString> GetOffered() const override;
    void OnCollectionShown() override;
    bool Store() override;
    BOOL OnInitDialog() override;
    BOOL PreTranslateMessage(MSG* message) override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnQueryChanged();
    void OnAdd() override;
    void OnMakeDefault();
    void OnAddSeparator();

    CVELSymbolListMgr& m_lists;
    const Path m_folder = m_lists.GetFolder();
    CString m_defaultId;
    CSymbolPicker m_picker;
    bool m_isTextAdded = false;
    CButton m_isDefault;
    CEdit m_separatorText;
};

// clang-format off
const MessageMap CSymbolListsDlg::s_messages{&CCollectionsDlg::s_messages, {
    {ControlEvent{EN_CHANGE, CSymbolPicker::IDC_TEXT},      &CSymbolListsDlg::OnQueryChanged},
    {ControlEvent{CBN_SELCHANGE, CSymbolPicker::IDC_RANGE}, &CSymbolListsDlg::OnQueryChanged},
    {Command{IDC_IS_DEFAULT},                               &CSymbolListsDlg::OnMakeDefault},
    {Command{IDC_ADD_SEPARATOR},                            &CSymbolListsDlg::OnAddSeparator},
}};
// clang-format on

BOOL CSymbolListsDlg::OnInitDialog()
{
    m_isDefault.SubclassDlgItem(IDC_IS_DEFAULT, this);
    m_separatorText.SubclassDlgItem(IDC_SEPARATOR_TEXT, this);
    m_separatorText.SetLimitText(CSymbolList::MAX_NAME_LENGTH);
    CCollectionsDlg::OnInitDialog();
    m_picker.Attach(*this, "");
    return FALSE;
}

// Enter in the search field adds the selected symbol and clears the field for the next one. Only in the empty field
// does Enter mean OK.
BOOL CSymbolListsDlg::PreTranslateMessage(MSG* message)
{
    CEdit& field = m_picker.GetField();
    const bool isEnter = message->message == WM_KEYDOWN && message->wParam == VK_RETURN;
    if (!isEnter || !field.HasFocus() || field.GetWindowText().empty())
        return m_picker.TakeKey(*message) || CCollectionsDlg::PreTranslateMessage(message);
    if (GetOffered().empty()) {
        field.SetWrongEntry(true);
    } else {
        OnAdd();
        field.SetWindowText("");
    }
    return TRUE;
}

void CSymbolListsDlg::OnQueryChanged()
{
    m_isTextAdded = false;
    m_picker.Search();
}

// Adds the selected symbols to the list. The search text stays, so that the user can add the same symbols to another
// list.
void CSymbolListsDlg::OnAdd()
{
    CCollectionsDlg::OnAdd();
    m_isTextAdded = true;
}

// OK first adds a symbol whose code, ID or name is still in the search field. Any other text there was only a search.
void CSymbolListsDlg::OnOK()
{
    const CString typed = ToUpper(Trimmed(m_picker.GetField().GetWindowText()));
    const std::vector<SharedAttr> found = m_picker.GetChosen();
    if (!m_isTextAdded && found.size() == 1
        && (NyDGetTradeID(found[0]->id) == typed || found[0]->id == typed || found[0]->name == typed))
        OnAdd();
    if (!Trimmed(GetDlgItemText(IDC_SEPARATOR_TEXT)).empty())
        OnAddSeparator();
    CCollectionsDlg::OnOK();
}

CString CSymbolListsDlg::RowOf(cstr entry) const
{
    if (CSymbolList::IsSeparator(entry))
        return "──── " + CSymbolList::SeparatorText(entry);
    const SharedAttr symbol = m_lists.GetSymbolTableMgr().LookUpSymbol(entry);
    return CCodeListBox::Row(entry, symbol ? symbol->name : CString());
}

std::vector<CString> CSymbolListsDlg::GetOffered() const
{
    std::vector<CString> ids;
    for (const SharedAttr& symbol : m_picker.GetChosen())
        ids.push_back(symbol->id);
    return ids;
}

// Keeps exactly one list as the default: the first one if the default list was deleted. The user cannot clear the check
// box.
void CSymbolListsDlg::OnCollectionShown()
{
    if (std::ranges::count(m_collections, m_defaultId, &CSymbolList::id) == 0)
        m_defaultId = m_collections.front().id;
    m_isDefault.SetCheck(Current().id == m_defaultId ? BST_CHECKED : BST_UNCHECKED);
}

void CSymbolListsDlg::OnMakeDefault()
{
    m_defaultId = Current().id;
    OnCollectionShown();
}

void CSymbolListsDlg::OnAddSeparator()
{
    InsertEntries({CSymbolList::MakeSeparator(Trimmed(GetDlgItemText(IDC_SEPARATOR_TEXT)))});
    SetDlgItemText(IDC_SEPARATOR_TEXT, "");
}

bool CSymbolListsDlg::Store()
{
    if (m_lists.GetFolder() != m_folder)
        return true;  // closes without saving, because another user has logged in meanwhile
    const auto isSameRow = [](const CSymbolList& a, const CSymbolList& b) { return a.id == b.id && a.name == b.name; };
    const bool areSameLists = std::ranges::equal(m_collections, m_lists.GetLists(), isSameRow);
    WarnOfLongLists(this, m_lists.GetLists(), m_collections);
    m_lists.SetLists(m_collections, m_defaultId);
    m_lists.SaveSymbolList(areSameLists ? CVELSymbolListMgr::Changed::Symbols : CVELSymbolListMgr::Changed::Lists);
    return true;
}

}  // namespace

bool DoSymbolListUI(CVELSymbolListMgr& lists, CWnd* owner, cstr listId)
{
    return CSymbolListsDlg(lists, owner, listId).DoModal() == IDOK;
}
