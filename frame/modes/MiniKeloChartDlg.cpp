#include "frame/modes/MiniKeloChartDlg.h"

#include "app/symbols/SymbolText.h"
#include "modules/records/StockKey.h"
#include "panes/tick/quote/TickQuoteWnd.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/WindowDC.h"
#include "trade/minitrade/MiniQuoteSearchWnd.h"
#include "ui/alerts/AlertMarks.h"

namespace {

constexpr UINT IDD_MINI_CHART = 25532;
constexpr int IDC_CHART = 1001, IDC_STRIP = 1002, IDC_PANEL = 1003;
constexpr int anchorGap = 16;

class CMiniKeloQuoteWnd : public CTickQuoteWnd {
    PanelLayout MakeLayout(const CStockKey& symbol) const override
    {
        const PanelLayout whole = CTickQuoteWnd::MakeLayout(symbol);
        return {.upper = whole.upper, .labels = whole.labels};
    }
};

}  // namespace

const MessageMap CMiniKeloChartDlg::s_messages{&CMiniFloatingDlg::s_messages,
                                               {
                                                   {WM_SHOWWINDOW, &CMiniKeloChartDlg::OnShowWindow},
                                                   {WM_MOVE, &CMiniKeloChartDlg::OnMove},
                                                   {WM_PAINT, &CMiniKeloChartDlg::OnPaint},
                                                   {WM_LBUTTONDOWN, &CMiniKeloChartDlg::OnLButtonDown},
                                               }};

void CMiniKeloChartDlg::ShowSymbol(cstr id, CPoint anchor, const CRect& miniWindow)
{
    if (!m_hWnd && !CreateViews())
        return;
    m_symbol = id;
    SetWindowText(GetSymbolDisplayText(id, ShownId::Yes));
    Subscribe(id);
    if (!m_isMoved) {
        const CRect place =
            PlaceMiniChart(GetWindowRect().Size(), anchor, MonitorFromPoint(anchor).workArea, miniWindow);
        m_placedAt = place.TopLeft();
        MoveWindow(place);
    }
    ShowWindow(SW_SHOWNA);
}

BOOL CMiniKeloChartDlg::PreTranslateMessage(MSG* message)
{
    if (message->message != WM_KEYDOWN || message->wParam != VK_F5)
        return CMiniFloatingDlg::PreTranslateMessage(message);
    Subscribe(m_symbol);
    return TRUE;
}

void CMiniKeloChartDlg::OnLookChanged()
{
    for (CTickHostWnd* host : {&m_strip, &m_chart, &m_panel})
        host->OnColorSetChanged();
    Invalidate();
}

void CMiniKeloChartDlg::OnShowWindow(BOOL isShown)
{
    if (!isShown && m_panel.m_hWnd)
        Subscribe({});
}

void CMiniKeloChartDlg::OnMove()
{
    m_isMoved = m_isMoved || (IsWindowVisible() && GetWindowRect().TopLeft() != m_placedAt);
}

void CMiniKeloChartDlg::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), GetColorSet()->GetColor(Color::BG));
    DrawAlertMark(*this, dc, {m_symbol, m_alertBox});
}

void CMiniKeloChartDlg::OnLButtonDown(UINT, CPoint point)
{
    if (IsOverAlertMark(*this, point))
        m_onAlertClicked(m_symbol);
}

bool CMiniKeloChartDlg::CreateViews()
{
    if (!CreateFloating(IDD_MINI_CHART)
        || !m_strip.Create(this, IDC_STRIP, std::make_unique<CMiniQuoteSearchWnd>(), TickKind::Quote)
        || !m_chart.Create(this, IDC_CHART, MakeTickView(TickKind::Chart), TickKind::Chart)
        || !m_panel.Create(this, IDC_PANEL, std::make_unique<CMiniKeloQuoteWnd>(), TickKind::Quote)) {
        DestroyWindow();
        return false;
    }
    static_cast<CMiniQuoteSearchWnd&>(m_strip.GetView()).SetFields({Field::Name});
    for (CTickHostWnd* host : {&m_strip, &m_chart, &m_panel}) {
        host->ChangeSettings([](CTickModeData& settings) {
            settings.m_font.SetSize(CFontMgr2::StepFontSize(CFontMgr2::GetScreenDefaultFontSize(), -1));
            settings.m_volume = VolumeDisplay::Overlaid;
            settings.m_showMaxMinPrice = false;
        });
        host->ShowWindow(SW_SHOWNA);
    }
    return true;
}

void CMiniKeloChartDlg::Subscribe(cstr id)
{
    for (CTickHostWnd* host : {&m_strip, &m_chart, &m_panel})
        host->ShowSymbol(id);
    RecalcLayout();
}

void CMiniKeloChartDlg::RecalcLayout()
{
    const CSize size = GetClientRect().Size();
    CRect line(0, 0, size.cx, m_strip.GetView().GetNeededHeight(size));
    const int panelTop = size.cy - m_panel.GetView().GetNeededHeight({size.cx, size.cy / 2});
    m_alertBox = TakeRight(line, line.Height()).Centered({Measure::smallIcon, Measure::smallIcon});
    m_strip.MoveWindow(line);
    m_chart.MoveWindow({0, line.bottom, size.cx, panelTop});
    m_panel.MoveWindow({0, panelTop, size.cx, size.cy});
    RemoveAlertMarks(*this);
    Invalidate();
}

CRect PlaceMiniChart(CSize size, CPoint anchor, const CRect& monitor, const CRect& miniWindow)
{
    CPoint corner(anchor.x, std::max(anchor.y, monitor.top));
    if (corner.y + size.cy > monitor.bottom)
        corner.y =
            anchor.y - size.cy - anchorGap < monitor.top ? monitor.top + anchorGap : anchor.y - size.cy - anchorGap;
    if (corner.x + size.cx > monitor.right)
        corner.x = anchor.x - size.cx - anchorGap;
    if (!(CRect(corner, size) & miniWindow).IsRectEmpty())
        corner.x = miniWindow.left - monitor.left >= size.cx ? miniWindow.left - size.cx : miniWindow.right;
    return {corner, size};
}
