/*
 * Lets the user choose a set of quote columns and create or edit sets. m_titleListID holds the
 * choice, and the combo box and the preview are derived from it. Choosing an entry updates the ID
 * and the preview, while creating or editing a set fills the combo box again through ShowSets,
 * which ends with the preview.
 */
#include "panes/quotes/FQuoteTitle.h"

#include "modules/lists/TitleMgr.h"
#include "modules/lists/editors/ListEditors.h"
#include "platform/drawing/Theme.h"

namespace {

constexpr UINT IDD_QUOTE_COLUMNS = 345;

}  // namespace

const MessageMap CFQuoteTitle::s_messages{&CDialog::s_messages,
                                          {
                                              {ControlEvent{CBN_SELCHANGE, IDC_SETS}, &CFQuoteTitle::OnSetChosen},
                                              {Command{IDC_NEW}, &CFQuoteTitle::OnNew},
                                              {Command{IDC_EDIT}, &CFQuoteTitle::OnEdit},
                                          }};

CFQuoteTitle::CFQuoteTitle(CVELTitleMgr& sets, cstr titleListID, CWnd* owner)
    : CDialog(IDD_QUOTE_COLUMNS, owner)
    , m_sets(sets)
    , m_titleListID(titleListID)
{
}

BOOL CFQuoteTitle::OnInitDialog()
{
    // Comes first, because ShowSets needs the combo box that DoDataExchange binds to m_combo.
    CDialog::OnInitDialog();
    ShowSets();
    return TRUE;
}

void CFQuoteTitle::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, IDC_SETS, m_combo);
}

void CFQuoteTitle::OnSetChosen()
{
    // The index in the combo box is used as the index in the manager, so both must keep the same
    // order.
    if (const CVELTitle* set = m_sets.GetTitle(m_combo.GetCurSel()))
        m_titleListID = set->GetID();
    ShowPreview();
}

void CFQuoteTitle::OnNew()
{
    if (DoTitleNewUI(m_sets, this))
        m_titleListID = m_sets.GetTitleList().back().GetID();
    ShowSets();
}

void CFQuoteTitle::OnEdit()
{
    if (DoTitleListUI(m_sets, this, m_titleListID))
        ShowSets();
}

void CFQuoteTitle::ShowSets()
{
    // The chosen set may be gone after an edit; the choice then falls back to the default ID.
    if (!m_sets.GetTitle(m_titleListID))
        m_titleListID = CVELTitleMgr::DEFAULT_TITLE_ID;
    m_combo.ResetContent();
    for (const CVELTitle& set : m_sets.GetTitleList()) {
        const int index = m_combo.AddString(set.GetDispName());
        if (set.GetID() == m_titleListID)
            m_combo.SetCurSel(index);
    }
    ShowPreview();
}

// Lists the names of the set's fields, without breaking a name across lines.
void CFQuoteTitle::ShowPreview()
{
    const CVELTitle* set = m_sets.GetTitle(m_titleListID);
    EnableDlgItem(IDC_EDIT, set != nullptr);
    if (!set)
        return;
    const CWnd& preview = *GetDlgItem(IDC_PREVIEW);
    const int room = preview.GetClientRect().Width() - 2 * Measure::groupGap;
    // Starts with one empty line, so lines.back() is valid from the first name on.
    std::vector<CString> lines(1);
    for (const VELTitleField& column : set->GetColumns()) {
        for (const int field : column) {
            if (field <= 0)
                continue;
            const CString name = CVELTitleMgr::GetFieldName(field) + " ";
            // Measures the line with the name added, in the preview's own font. With a room of 100
            // and names 40 wide, two fit at 80, and the third would make 120 and starts a new
            // line.
            if (preview.GetFont()->GetTextExtent(lines.back() + name).cx > room)
                lines.emplace_back();
            lines.back() += name;
        }
    }
    SetDlgItemText(IDC_PREVIEW, Join(lines, "\n"));
}
