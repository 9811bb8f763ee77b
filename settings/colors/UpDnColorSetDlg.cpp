#include "settings/colors/UpDnColorSetDlg.h"

#include "app/settings/SysParam.h"
#include "modules/login/Login.h"
#include "platform/dialogs/DataExchange.h"

namespace {

constexpr UINT IDD_UP_DOWN_COLORS = 11060;
constexpr int IDC_FIRST_SCHEME = 1196, IDC_LAST_SCHEME = 1198, IDC_UP = 26139, IDC_DOWN = 26140;

constexpr COLORREF RED = RGB(255, 0, 0), GREEN = RGB(0, 255, 0);

}  // namespace

const MessageMap CUpDnColorSetDlg::s_messages{
    &CDialog::s_messages,
    {
        {Command{IDC_FIRST_SCHEME, IDC_LAST_SCHEME}, &CUpDnColorSetDlg::OnScheme},
        {ControlEvent{CPN_XT_SELENDOK, IDC_UP, IDC_DOWN}, &CUpDnColorSetDlg::OnColorChosen},
    }};

CUpDnColorSetDlg::CUpDnColorSetDlg(CWnd* owner)
    : CDialog(IDD_UP_DOWN_COLORS, owner)
    , m_scheme(static_cast<int>(GetSysParam().UpDownColors))
{
    if (GetSysParam().UpDownColors != SysParamValues::UpDownScheme::RedUp) {
        m_up = GetSysParam().UpColor;
        m_down = GetSysParam().DownColor;
    }
}

void CUpDnColorSetDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Radio(exchange, IDC_FIRST_SCHEME, m_scheme);
    DDX_XTColorPicker(exchange, IDC_UP, m_upButton, m_up);
    DDX_XTColorPicker(exchange, IDC_DOWN, m_downButton, m_down);
}

void CUpDnColorSetDlg::OnScheme(UINT id)
{
    UpdateData();
    m_scheme = static_cast<int>(id) - IDC_FIRST_SCHEME;
    if (id != IDC_LAST_SCHEME) {
        m_up = id == IDC_FIRST_SCHEME ? RED : GREEN;
        m_down = id == IDC_FIRST_SCHEME ? GREEN : RED;
    }
    UpdateData(FALSE);
}

void CUpDnColorSetDlg::OnColorChosen()
{
    UpdateData();
    m_scheme = IDC_LAST_SCHEME - IDC_FIRST_SCHEME;
    UpdateData(FALSE);
}

void CUpDnColorSetDlg::OnOK()
{
    UpdateData();
    GetSysParam().UpDownColors = static_cast<SysParamValues::UpDownScheme>(m_scheme);
    GetSysParam().UpColor = m_up;
    GetSysParam().DownColor = m_down;
    GetSysParam().Save();
    VELSCall("", -1, VelsCall::ColorsChanged, "");
    EndDialog(IDOK);
}
