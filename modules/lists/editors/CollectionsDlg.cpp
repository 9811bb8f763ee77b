/*
 * Keeps a list of collections and the entries of the selected one in step with two list boxes and
 * a name field. Each handler changes m_collections first and then redraws through ShowCollection
 * or ShowEntries, which end in UpdateButtons, except that typing a name updates just its own row.
 * m_current says which collection the handlers work on. The edits stay in the dialog's own copy
 * until OnOK has checked the names and the derived dialog's Store has accepted them.
 */
#include "modules/lists/editors/CollectionsDlg.h"

#include "platform/dialogs/DataExchange.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_NAME_NEEDED = 21011;  // 請輸入名稱，且不可與其他名稱相同。

}  // namespace

// clang-format off
const MessageMap CCollectionsDlg::s_messages{&CDialog::s_messages, {
    {ControlEvent{LBN_SELCHANGE, IDC_COLLECTIONS}, &CCollectionsDlg::OnCollectionChosen},
    {ControlEvent{EN_CHANGE, IDC_NAME},            &CCollectionsDlg::OnNameTyped},
    {Command{IDC_NEW},                             &CCollectionsDlg::OnNew},
    {Command{IDC_DELETE},                          &CCollectionsDlg::OnDelete},
    {Command{IDC_UP, IDC_DOWN},                    &CCollectionsDlg::OnMove},
    {Command{IDC_ADD},                             &CCollectionsDlg::OnAdd},
    {ControlEvent{LBN_DBLCLK, IDC_OFFER},          &CCollectionsDlg::OnAdd},
    {Command{IDC_REMOVE_ENTRIES},                  &CCollectionsDlg::OnRemoveEntries},
    {Command{IDC_ENTRIES_UP, IDC_ENTRIES_DOWN},    &CCollectionsDlg::OnMoveEntries},
    {ControlEvent{LBN_SELCHANGE, IDC_ENTRIES},     &CCollectionsDlg::UpdateButtons},
}};
// clang-format on

CCollectionsDlg::CCollectionsDlg(UINT templateId, CWnd* owner, UINT newNameId, std::vector<CSymbolList> collections,
                                 cstr firstId)
    : CDialog(templateId, owner)
    , m_collections(std::move(collections))
    , m_newNameId(newNameId)
    , m_before(m_collections)
{
    // If no collection has this ID, m_current keeps its 0 and the first collection is shown.
    if (const auto first = std::ranges::find(m_collections, firstId, &CSymbolList::id); first != m_collections.end())
        m_current = static_cast<int>(first - m_collections.begin());
}

BOOL CCollectionsDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    // The boxes must be attached before ShowCollection or OnNew below, since both fill them.
    m_collectionBox.SubclassDlgItem(IDC_COLLECTIONS, this);
    m_entryBox.SubclassDlgItem(IDC_ENTRIES, this);
    m_name.SubclassDlgItem(IDC_NAME, this);
    m_name.SetLimitText(CSymbolList::MAX_NAME_LENGTH);
    // Current() indexes m_collections without a check, so an empty vector gets a new collection
    // before anything is shown.
    if (m_collections.empty())
        OnNew();
    else
        ShowCollection(m_current);
    return TRUE;
}

void CCollectionsDlg::OnOK()
{
    // Stops at the first bad name. That collection is shown before the refusal, because IDC_NAME
    // holds just the name of the current one.
    for (int index = 0; index < std::ssize(m_collections); ++index) {
        if (!HasGoodName(m_collections[index])) {
            ShowCollection(index);
            return RefuseEntry(*this, IDC_NAME, LoadString(IDS_NAME_NEEDED));
        }
    }
    if (Store())
        EndDialog(IDOK);
}

// Refuses an empty name and a name that two collections share. A name that the user has not changed is accepted anyway,
// since an import can make equal names.
bool CCollectionsDlg::HasGoodName(const CSymbolList& collection) const
{
    // A new collection has no counterpart in m_before, so its name must pass the full check. The
    // count includes the collection itself, which is why 1 means unique.
    const auto before = std::ranges::find(m_before, collection.id, &CSymbolList::id);
    const bool isUnchanged = before != m_before.end() && before->name == collection.name;
    return isUnchanged || (!collection.name.empty() && CountNamed(collection.name) == 1);
}

int CCollectionsDlg::CountNamed(cstr name) const
{
    return static_cast<int>(std::ranges::count(m_collections, name, &CSymbolList::name));
}

void CCollectionsDlg::ShowCollection(int index)
{
    // Must come first: Current() depends on it, and setting the text of the name field can send
    // EN_CHANGE, which makes OnNameTyped write to the current collection.
    m_current = index;
    ShowRows(m_collectionBox, m_collections, &CSymbolList::GetDispName, {index});
    m_name.SetWindowText(Current().name);
    m_entryBox.SetTopIndex(0);
    ShowEntries({});
    OnCollectionShown();
}

void CCollectionsDlg::ShowEntries(const std::vector<int>& chosen)
{
    ShowRows(
        m_entryBox, Current().entries, [this](cstr entry) { return RowOf(entry); }, chosen);
    UpdateButtons();
}

void CCollectionsDlg::InsertEntries(const std::vector<CString>& entries)
{
    // InsertRows changes the entries before ShowEntries reads them, and its result tells which
    // rows to select.
    ShowEntries(InsertRows(Current().entries, m_entryBox, entries));
}

void CCollectionsDlg::UpdateButtons()
{
    EnableDlgItem(IDC_DELETE, CanDelete());
    EnableDlgItem(IDC_UP, CanMoveRows(m_collectionBox, Towards::Top));
    EnableDlgItem(IDC_DOWN, CanMoveRows(m_collectionBox, Towards::Bottom));
    EnableDlgItem(IDC_REMOVE_ENTRIES, m_entryBox.GetSelCount() > 0);
    EnableDlgItem(IDC_ENTRIES_UP, CanMoveRows(m_entryBox, Towards::Top));
    EnableDlgItem(IDC_ENTRIES_DOWN, CanMoveRows(m_entryBox, Towards::Bottom));
}

void CCollectionsDlg::OnCollectionChosen()
{
    // GetCurSel gives -1 when no row is selected; the first collection is taken then.
    ShowCollection(std::max(m_collectionBox.GetCurSel(), 0));
}

void CCollectionsDlg::OnNameTyped()
{
    // Stores the trimmed name but leaves the field as typed. Calling ShowCollection here would set
    // the field's text again while the user is typing in it.
    Current().name = Trimmed(m_name.GetWindowText());
    m_collectionBox.SetText(m_current, Current().GetDispName());
}

void CCollectionsDlg::OnNew()
{
    CString name = LoadString(m_newNameId);
    // Numbering starts at 2. If the plain name and the name with 2 are taken, the new collection
    // gets the name with 3.
    for (int number = 2; CountNamed(name) > 0; ++number)
        name = LoadString(m_newNameId) + std::to_string(number);
    m_collections.push_back({CVELSymbolListMgr::NewListID(), name, GetFirstEntries()});
    ShowCollection(static_cast<int>(m_collections.size()) - 1);
    GotoDlgCtrl(&m_name);
}

// Ignores the second click of a double click: another collection is selected by then, and would be deleted, too.
void CCollectionsDlg::OnDelete()
{
    // CanDelete is asked first, so that a refused deletion doesn't reach m_removals.
    if (CanDelete() && m_removals.Begin())
        ShowCollection(RemoveRows(m_collections, m_collectionBox).front());
}

void CCollectionsDlg::OnMove(UINT id)
{
    // The row returned becomes m_current, so the moved collection stays the selected one.
    ShowCollection(MoveRows(m_collections, m_collectionBox, id == IDC_UP ? Towards::Top : Towards::Bottom).front());
}

// Adds the offered entries. Entries that the collection already has are only selected.
void CCollectionsDlg::OnAdd()
{
    const std::vector<CString>& entries = Current().entries;
    std::vector<CString> added;
    std::vector<int> present;
    for (cstr entry : GetOffered()) {
        // The positions in `present` hold only while the entries stay unchanged. They are used
        // when nothing is new: for entries 1, 2, 8 and the offer 2, 8, rows 1 and 2 get selected.
        // With the offer 2, 9, only 9 is passed on to InsertEntries.
        if (const auto found = std::ranges::find(entries, entry); found != entries.end())
            present.push_back(static_cast<int>(found - entries.begin()));
        else
            added.push_back(entry);
    }
    if (added.empty())
        ShowEntries(present);
    else
        InsertEntries(added);
}

void CCollectionsDlg::OnRemoveEntries()
{
    if (m_removals.Begin())
        ShowEntries(RemoveRows(Current().entries, m_entryBox));
}

void CCollectionsDlg::OnMoveEntries(UINT id)
{
    ShowEntries(MoveRows(Current().entries, m_entryBox, id == IDC_ENTRIES_UP ? Towards::Top : Towards::Bottom));
}
