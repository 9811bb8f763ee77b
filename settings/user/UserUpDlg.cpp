/*
 * Fills a settings page once, when the dialog opens, from the update records it is constructed
 * with. One pass over the programs feeds both controls: the list on the left gets a short item,
 * and the edit box gets the full history, so both show the programs in the order in which they
 * were read.
 */
#include "settings/user/UserUpDlg.h"

#include "platform/controls/Edit.h"
#include "platform/resources/Resources.h"
#include "settings/updates/Updates.h"

namespace {

constexpr int IDC_PROGRAMS = 6659, IDC_HISTORY = 6661, IDC_HISTORY_PAGE = 741;
constexpr UINT IDS_VERSION = 37105;  // 版本編號
constexpr UINT IDS_DATE = 37106;     // 更新日期
constexpr UINT IDI_PROGRAM = 2;

// The installed version is kept apart from the earlier ones, so it is added last; a program
// without history still gets its heading and that line.
CString HistoryOf(const CAppMenuItem& program)
{
    const CString label = LoadString(IDS_VERSION);
    CString text = program.name + ": \n";
    for (const CAppHistRec& entry : program.history)
        text += fmt::format("{}: {} ( {} )\n", label, entry.version, entry.date);
    return text + fmt::format("{}: {} ( {} )\n\n", label, program.version, program.installDate);
}

}  // namespace

BOOL CUserUpDlg::OnInitDialog()
{
    m_programs.SubclassDlgItem(IDC_PROGRAMS, this);
    CXTResizeDialog::OnInitDialog();
    ShowDlgItem(IDC_HISTORY_PAGE, false);
    SetResize(IDC_HISTORY, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDC_PROGRAMS, SZ_TOP_LEFT, SZ_BOTTOM_LEFT);

    // Matches the item text below, whose two line breaks make three lines.
    m_programs.SetTextLines(3);
    auto* const history = GetDlgItemAs<CEdit>(IDC_HISTORY);
    for (const auto& program : m_updates.GetMap().Items()) {
        m_programs.AddItem(IDI_PROGRAM, fmt::format("{}\n{}: {}\n{}: {}", program->name, LoadString(IDS_VERSION),
                                                    program->version, LoadString(IDS_DATE), program->installDate));
        history->AppendText(HistoryOf(*program));
    }
    return TRUE;
}
