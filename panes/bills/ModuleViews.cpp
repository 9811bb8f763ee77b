#include "panes/bills/ModuleViews.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "app/commands/PaneCommands.h"
#include "modules/quotes/Connection.h"
#include "modules/records/StockKey.h"
#include "modules/utility/TextUtil.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneMessages.h"
#include "panekit/framework/SymbolMenu.h"
#include "panekit/tools/PaneTools.h"
#include "panekit/tools/ToolMgr.h"
#include "panes/bills/RateChart.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

const MessageMap CTickChartBaseModuleWnd::s_messages{
    &CChildViewWnd::s_messages,
    {
        {WM_PAINT, &CTickChartBaseModuleWnd::PaintGround},
        {WM_SIZE, &CTickChartBaseModuleWnd::LayOut},
        {WM_DESTROY, &CTickChartBaseModuleWnd::OnDestroy},
        {WM_KEYDOWN, &CTickChartBaseModuleWnd::OnKeyDown},
        {WM_QUOTE_EVENT, &CTickChartBaseModuleWnd::OnQuoteEvent},
        {WM_REFRESH_PANE, &CTickChartBaseModuleWnd::OnRefresh},
        {WM_COLOR_SET_CHANGED, &CTickChartBaseModuleWnd::OnColorSetChanged},
        {WM_FONTS_CHANGED, &CTickChartBaseModuleWnd::OnFontsChanged},
        {Command{CFontSize::ID_FONT_LARGER, CFontSize::ID_FONT_DEFAULT}, &CTickChartBaseModuleWnd::OnFontSize},
        {UpdateCommand{CFontSize::ID_FONT_LARGER, CFontSize::ID_FONT_DEFAULT},
         &CTickChartBaseModuleWnd::OnUpdateFontSize},
        {Command{PaneCommand::AddToList}, &CTickChartBaseModuleWnd::OnAddToList},
        {Command{PaneCommand::AddToListByKey}, &CTickChartBaseModuleWnd::OnAddToList},
        {UpdateCommand{PaneCommand::AddToList}, &CTickChartBaseModuleWnd::OnUpdateAddToList},
    }};

CTickChartBaseModuleWnd::CTickChartBaseModuleWnd(std::unique_ptr<CTickChildWnd> view)
    : m_view(std::move(view))
{
}

void CTickChartBaseModuleWnd::InitialUpdate()
{
    const int kind = m_view->AcceptsTools() ? TickKind::Chart : TickKind::Trades;
    m_pane.Create(this, IDC_PANE, std::move(m_view), kind);
    m_pane.ShowWindow(SW_SHOWNA);
    CreateHead();
    LayOut();
    ShowAsked(GetSubstringBefore(GetViewDocument()->GetPageUrl().GetQuery(), ";").Trim());
    GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
}

// Releases the symbol while the view is hidden, so that the server sends nothing for it.
void CTickChartBaseModuleWnd::OnViewShown(BOOL shown)
{
    if (!m_pane.GetSafeHwnd())
        return;
    if (!shown)
        m_pane.GetView().ReleaseTool();
    m_pane.ShowSymbol(shown ? m_symbol : CString());
    if (shown)
        ReportDate();
}

BOOL CTickChartBaseModuleWnd::GetCurrentSymbol(CString& id) const
{
    id = m_symbol;
    return !id.empty();
}

BOOL CTickChartBaseModuleWnd::PreviewKey(UINT key)
{
    CTickChildWnd& view = m_pane.GetView();
    if (key != VK_ESCAPE || view.GetCurrentToolID() == Tool::Pointer || !view.IsToolAllowed())
        return FALSE;
    view.GetToolMgr()->SetCurrentTool(Tool::Pointer);
    return TRUE;
}

BOOL CTickChartBaseModuleWnd::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    return CChildViewWnd::OnCmdMsg(id, code, extra, handlerInfo)
           || (m_pane.GetSafeHwnd() && m_pane.GetView().AcceptsTools()
               && RunToolCommand(*this, m_pane.GetView(), id, code, extra, handlerInfo));
}

void CTickChartBaseModuleWnd::ShowSymbol(cstr id)
{
    m_symbol = id;
    m_pane.ShowSymbol(m_symbol);
    ReportDate();
}

void CTickChartBaseModuleWnd::LayOut()
{
    const CRect client = GetClientRect();
    if (!m_pane.GetSafeHwnd() || client.IsRectEmpty())
        return;
    m_pane.MoveWindow({0, std::min(PlaceHead(client.Width()), client.bottom), client.right, client.bottom});
    Invalidate();
}

void CTickChartBaseModuleWnd::OnDestroy()
{
    if (GetStockMgr())
        GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    Default();
}

void CTickChartBaseModuleWnd::OnKeyDown(UINT key)
{
    m_pane.GetView().SendMessage(WM_KEYDOWN, key);
}

void CTickChartBaseModuleWnd::OnQuoteEvent(int /*event*/, const NyDNotify* /*notice*/)
{
    ReportDate();
}

void CTickChartBaseModuleWnd::OnColorSetChanged()
{
    m_pane.OnColorSetChanged();
    Invalidate();
}

void CTickChartBaseModuleWnd::OnFontsChanged()
{
    m_pane.ChangeSettings([](CTickModeData&) {});
    SetHeadFont(GetFontSize());
    LayOut();
}

void CTickChartBaseModuleWnd::OnFontSize(UINT command)
{
    m_pane.ChangeSettings([command](CTickModeData& settings) { settings.m_font.OnFontSizeCmd(command); });
    SetHeadFont(GetFontSize());
    LayOut();
}

void CTickChartBaseModuleWnd::OnAddToList()
{
    if (m_pane.GetStockKey())
        AddSymbolsToList(*this, m_symbol);
}

void CTickChartBaseModuleWnd::PaintGround()
{
    CPaintDC(this).FillSolidRect(GetClientRect(), GetFrameColorSet(this)->GetColor(Color::BG));
}

void CTickChartBaseModuleWnd::ReportDate()
{
    if (const CString date = FormatBillDate(m_pane.GetStockKey()); std::exchange(m_date, date) != date)
        OnDateChanged(m_date);
}
