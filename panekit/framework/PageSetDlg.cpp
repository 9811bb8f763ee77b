/*
 * Connects check boxes directly to flags in a pane's settings. The dialog holds only a reference,
 * so the settings must outlive it.
 */
#include "panekit/framework/PageSetDlg.h"

namespace {

constexpr UINT IDD_PINS = 222;
// The numbers run on from 1216, so IDC_TRADE_BAR is 1221; a new entry in between would shift those
// after it.
enum : int { IDC_FONT = 1216, IDC_SYMBOL, IDC_LIST, IDC_CONTENT, IDC_COMPARED_SYMBOL, IDC_TRADE_BAR };

}  // namespace

CPageSetDlg::CPageSetDlg(CModeData& settings, CWnd* parent)
    : CDialog(IDD_PINS, parent)
    , m_settings(settings)
{
}

void CPageSetDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Check(exchange, IDC_FONT, m_settings.m_useUserFont);
    DDX_Check(exchange, IDC_SYMBOL, m_settings.m_useUserSymbol);
    DDX_Check(exchange, IDC_LIST, m_settings.m_useUserList);
    EnableDlgItem(IDC_TRADE_BAR, GetModeTraits(m_settings.GetMode()).isChartOfSymbol);
    DDX_Check(exchange, IDC_TRADE_BAR, m_settings.m_syncTradeBar);
    // A window type that returns null for a pin has no such setting: its box is disabled and there
    // is no flag to exchange.
    for (const auto& [id, pin] : {std::pair{IDC_CONTENT, m_settings.GetContentPin()},
                                  {IDC_COMPARED_SYMBOL, m_settings.GetComparedSymbolPin()}}) {
        EnableDlgItem(id, pin != nullptr);
        if (pin)
            DDX_Check(exchange, id, *pin);
    }
}
