/*
 * Lets the user tick whether an indicator is shown and pick one from a list. OnOK uses the
 * selected row as an index into m_offered, so the list must keep the order in which OnInitDialog
 * adds the names. The members change only in OnOK, so a cancelled dialog leaves them as the
 * constructor set them.
 */
#include "panes/tick/chart/IndicatorDlg.h"

#include "panes/tick/chart/IndicatorCatalog.h"

namespace {

constexpr UINT IDD_INDICATOR = 352;
constexpr UINT ID_SHOW = 1216;
constexpr UINT ID_LIST = 26089;

}  // namespace

const MessageMap CIndicatorDlg::s_messages{&CDialog::s_messages,
                                           {
                                               {Command{ID_SHOW}, &CIndicatorDlg::OnShowClicked},
                                               {ControlEvent{LBN_DBLCLK, ID_LIST}, &CIndicatorDlg::OnOK},
                                           }};

CIndicatorDlg::CIndicatorDlg(bool shows, std::vector<int> offered, int indicatorId, CWnd* parent)
    : CDialog(IDD_INDICATOR, parent)
    , m_shows(shows)
    , m_offered(std::move(offered))
    , m_indicatorId(indicatorId)
{
}

void CIndicatorDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, ID_LIST, m_list);
}

BOOL CIndicatorDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    for (const int id : m_offered) {
        const int index = m_list.AddString(GetIndicatorName(id));
        if (m_shows && id == m_indicatorId)
            m_list.SetCurSel(index);
    }
    CheckDlgButton(ID_SHOW, m_shows);
    m_list.EnableWindow(m_shows);
    return TRUE;
}

void CIndicatorDlg::OnShowClicked()
{
    // With no row selected, OnOK keeps the former m_indicatorId, so ticking the box without
    // picking a row brings back the earlier indicator.
    m_list.SetCurSel(-1);
    m_list.EnableWindow(IsDlgButtonChecked(ID_SHOW));
}

void CIndicatorDlg::OnOK()
{
    m_shows = IsDlgButtonChecked(ID_SHOW);
    if (m_list.GetCurSel() >= 0)
        m_indicatorId = m_offered.at(m_list.GetCurSel());
    CDialog::OnOK();
}
