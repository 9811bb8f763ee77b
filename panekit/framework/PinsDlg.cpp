#include "panekit/framework/PinsDlg.h"

namespace {

constexpr UINT IDD_PINS = 222;
enum : int { IDC_FONT = 1216, IDC_SYMBOL, IDC_LIST, IDC_CONTENT, IDC_COMPARED_SYMBOL, IDC_TRADE_BAR };

}  // namespace

CPinsDlg::CPinsDlg(CModeData& settings, CWnd* parent)
    : CDialog(IDD_PINS, parent)
    , m_settings(settings)
{
}

void CPinsDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Check(exchange, IDC_FONT, m_settings.m_useUserFont);
    DDX_Check(exchange, IDC_SYMBOL, m_settings.m_useUserSymbol);
    DDX_Check(exchange, IDC_LIST, m_settings.m_useUserList);
    DDX_Check(exchange, IDC_TRADE_BAR, m_settings.m_syncTradeBar);
    for (const auto& [id, mode] : {std::pair{IDC_CONTENT, PaneMode::Tick}, {IDC_COMPARED_SYMBOL, PaneMode::KChart}}) {
        bool* pin = m_settings.GetMode() == mode ? m_settings.GetOwnPin() : nullptr;
        EnableDlgItem(id, pin != nullptr);
        if (pin)
            DDX_Check(exchange, id, *pin);
    }
}
