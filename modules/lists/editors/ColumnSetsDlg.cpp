/*
 * Edits the column sets of a CVELTitleMgr with the dialog base CCollectionsDlg. CollectionsOf
 * turns the sets into collections, the base edits these, and Store turns them back and hands them
 * over in one piece. A CSymbolList has no place for the cycle time, so the seconds travel beside
 * it in m_cycleSecs, found by the set's ID. Within an entry, "/" separates the fields that take
 * turns in one column.
 */
#include "modules/common/Messages.h"
#include "modules/lists/TitleMgr.h"
#include "modules/lists/editors/CollectionsDlg.h"
#include "modules/lists/editors/ListEditors.h"

namespace {

constexpr UINT IDD_COLUMN_SETS = 21005;
constexpr UINT IDS_NEW_COLUMN_SET = 21017;  // 新欄位組合
constexpr UINT IDS_COLUMN_NEEDED = 21018;   // 欄位組合至少需要一個欄位。

// Turns each column set into a collection. An entry is one column, as in a field list: "78/79".
std::vector<CSymbolList> CollectionsOf(const CVELTitleMgr& titles)
{
    // The field list "1,2,8/9" becomes the three entries "1", "2" and "8/9".
    std::vector<CSymbolList> collections;
    for (const CVELTitle& title : titles.GetTitleList())
        collections.push_back({title.GetID(), title.GetName(), Split(title.GetFieldList(), ','), title.IsSystem()});
    return collections;
}

class CColumnSetsDlg : public CCollectionsDlg {
public:
    // Starts with a new column set when `firstId` is nullopt.
    CColumnSetsDlg(CVELTitleMgr& titles, CWnd* owner, const std::optional<CString>& firstId)
        : CCollectionsDlg(IDD_COLUMN_SETS, owner, IDS_NEW_COLUMN_SET, CollectionsOf(titles), firstId.value_or(""))
        , m_titles(titles)
        , m_beginsWithNew(!firstId)
    {
        for (const CVELTitle& title : titles.GetTitleList())
            m_cycleSecs[title.GetID()] = title.GetCycleTime();
    }

    // Reads the collections and not a control, so it also works after DoModal has returned.
    CString GetShownID() { return Current().id; }

private:
    static constexpr UINT IDC_ADD_LEVEL = 1108, IDC_CYCLE_SECS = 1123;
    static constexpr int CYCLE_DIGITS = 3, MOST_CYCLE_SECS = 999;

    CString RowOf(cstr entry) const override;
    std::vector<CString> GetOffered() const override;
    // OnNew calls this for each new set. The set so begins with two columns, and Store doesn't
    // refuse it as empty.
    std::vector<CString> GetFirstEntries() const override
    {
        return {std::to_string(Field::ID), std::to_string(Field::Name)};
    }
    void OnCollectionShown() override;
    bool Store() override;
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Takes any number as typed; a 0 is refused later, in Store.
    void OnCycleTyped() { m_cycleSecs[Current().id] = ToInt(m_cycle.GetWindowText()); }
    void OnAddLevel();

    CVELTitleMgr& m_titles;
    // The folder at the time the dialog was made, which Store compares with the current one. It is
    // initialized from m_titles and must stay declared after it.
    const Path m_folder = m_titles.GetFolder();
    bool m_beginsWithNew;
    // Keyed by ID and not by row, so moving or deleting sets needs no change here.
    std::map<CString, int> m_cycleSecs;  // for each column set's ID: the seconds until a column shows its next field
    std::vector<int> m_fields = CVELTitleMgr::GetNamedFields();
    CListBox m_fieldBox;
    CEdit m_cycle;
};

// clang-format off
const MessageMap CColumnSetsDlg::s_messages{&CCollectionsDlg::s_messages, {
    {ControlEvent{EN_CHANGE, IDC_CYCLE_SECS}, &CColumnSetsDlg::OnCycleTyped},
    {Command{IDC_ADD_LEVEL},                  &CColumnSetsDlg::OnAddLevel},
}};
// clang-format on

BOOL CColumnSetsDlg::OnInitDialog()
{
    // The controls are attached before the base runs, because its OnInitDialog shows a collection
    // and so calls OnCollectionShown, which writes to m_cycle.
    m_fieldBox.SubclassDlgItem(IDC_OFFER, this);
    m_cycle.SubclassDlgItem(IDC_CYCLE_SECS, this);
    m_cycle.SetLimitText(CYCLE_DIGITS);
    CCollectionsDlg::OnInitDialog();
    ShowRows(m_fieldBox, m_fields, CVELTitleMgr::GetFieldName, {0});
    if (m_beginsWithNew)
        OnNew();
    // FALSE tells Windows to leave the focus where OnNew has put it, in the name field.
    return !m_beginsWithNew;
}

// "8/9" becomes "最高 / 最低". A field without a name appears as its number.
CString CColumnSetsDlg::RowOf(cstr entry) const
{
    std::vector<CString> names;
    for (cstr field : Split(entry, '/')) {
        const CString name = CVELTitleMgr::GetFieldName(ToInt(field));
        names.push_back(name.empty() ? field : name);
    }
    return Join(names, " / ");
}

std::vector<CString> CColumnSetsDlg::GetOffered() const
{
    std::vector<CString> fields;
    // Rows are positions in m_fields, because OnInitDialog fills the box from it in the same
    // order.
    for (const int row : m_fieldBox.GetSelItems())
        fields.push_back(std::to_string(m_fields[row]));
    return fields;
}

void CColumnSetsDlg::OnCollectionShown()
{
    // try_emplace keeps a value that is already there and gives a new set the default. Setting the
    // text can call OnCycleTyped, which then stores the same number for the same set.
    const int secs = m_cycleSecs.try_emplace(Current().id, CVELTitle::DEFAULT_CYCLE_SECS).first->second;
    m_cycle.SetWindowText(std::to_string(secs));
}

// Adds the offered fields to the selected column, or else to the last one. The column then shows its fields in turn.
void CColumnSetsDlg::OnAddLevel()
{
    std::vector<CString>& columns = Current().entries;
    // With no column to extend, each offered field becomes a column of its own.
    if (columns.empty())
        return OnAdd();
    const int row =
        m_entryBox.GetSelCount() > 0 ? m_entryBox.GetSelItems().front() : static_cast<int>(columns.size()) - 1;
    std::vector<CString> levels = Split(columns[row], '/');
    for (cstr field : GetOffered()) {
        // Fields that the column already has, and those beyond TITLE_LEVELS, are dropped silently.
        // Adding 9 to "8" gives "8/9"; adding 9 again changes nothing.
        if (std::ssize(levels) < TITLE_LEVELS && std::ranges::count(levels, field) == 0)
            levels.push_back(field);
    }
    columns[row] = Join(levels, "/");
    ShowEntries({row});
}

bool CColumnSetsDlg::Store()
{
    if (m_titles.GetFolder() != m_folder)
        return true;  // closes without saving, because another user has logged in meanwhile
    // Gets one title for each accepted set, so its size is also the index of the set being
    // checked, as ShowCollection needs it. Being local, it leaves m_titles untouched when a set is
    // refused.
    std::vector<CVELTitle> titles;
    for (const CSymbolList& set : m_collections) {
        if (set.entries.empty()) {
            ShowCollection(static_cast<int>(titles.size()));
            ShowMessageBoxById(this, IDS_COLUMN_NEEDED);
            return false;
        }
        if (const int secs = m_cycleSecs[set.id]; secs == 0) {
            ShowCollection(static_cast<int>(titles.size()));
            // The value is already known to be 0, below the range. DDV_MinMaxInt is called for its
            // refusal alone, and PrepareCtrl names the field it concerns.
            CDataExchange exchange(*this, TRUE);
            exchange.PrepareCtrl(IDC_CYCLE_SECS);
            DDV_MinMaxInt(&exchange, secs, 1, MOST_CYCLE_SECS);
            return false;
        }
        titles.emplace_back(set.id, set.name, m_cycleSecs[set.id], Join(set.entries, ","), set.isSystem);
    }
    // The new list must be in place before the change is announced, so that whoever reacts reads
    // the new sets.
    m_titles.SetTitleList(std::move(titles));
    CVELTitleMgr::AnnounceChange();
    return true;
}

}  // namespace

std::optional<CString> DoTitleListUI(CVELTitleMgr& titles, CWnd* owner, cstr titleId)
{
    // A titleId always makes a filled optional, even for an unknown ID, so this way never starts
    // with a new set.
    CColumnSetsDlg dialog(titles, owner, titleId);
    return dialog.DoModal() == IDOK ? std::optional(dialog.GetShownID()) : std::nullopt;
}

bool DoTitleNewUI(CVELTitleMgr& titles, CWnd* owner)
{
    return CColumnSetsDlg(titles, owner, std::nullopt).DoModal() == IDOK;
}
