#include "frame/modes/MiniWindow.h"

#include "app/FrameMgrInterface.h"
#include "app/MainFrameInterface.h"
#include "app/OrderEntryInterface.h"
#include "app/PageFunctions.h"
#include "app/StockMgrUtil.h"
#include "app/ViewModes.h"
#include "app/commands/ManagerCommands.h"
#include "frame/modes/MiniModeSettings.h"
#include "modules/common/Messages.h"
#include "modules/records/StockKey.h"
#include "modules/trade/logic/TradeSetting.h"
#include "panes/quotes/QuotePaneWnd.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/Monitors.h"

namespace {

constexpr UINT IDD_MINI_WINDOW = 45705;
constexpr UINT IDM_MINI_WINDOW = 45705;
constexpr UINT IDS_FRAME_IS_BUSY = 63000;  // 主視窗有尚未完成的操作，請完成後再關閉

constexpr CSize firstSize{520, 300};
constexpr UINT_PTR fadeTimer = 12;
constexpr UINT fadeStepMs = 50;
constexpr int fadeSteps = 10, opaque = 255;

CRect FirstPlace(const CWnd& frame)
{
    CRect screen = MonitorFromRect(frame.GetWindowRect()).workArea.Deflated(Measure::groupGap, Measure::groupGap);
    return {CPoint(screen.right - firstSize.cx, screen.top), firstSize};
}

}  // namespace

const MessageMap CMiniWindow::s_messages{
    &CMiniFloatingDlg::s_messages,
    {
        {WM_SIZE, &CMiniWindow::OnSize},
        {WM_MOVE, &CMiniWindow::OnMove},
        {WM_TIMER, &CMiniWindow::OnTimer},
        {Command{ID_NORMAL_MODE, ID_HIDDEN_MODE}, &CMiniWindow::OnSwitchMode},
        {UpdateCommand{ID_HIDDEN_MODE}, &CMiniWindow::OnUpdateHiddenMode},
        {Command{ID_EXIT}, &CMiniWindow::OnExit},
        {Command{ID_NO_FADE, ID_DEEPEST_FADE}, &CMiniWindow::OnFadeLimit},
        {UpdateCommand{ID_NO_FADE, ID_DEEPEST_FADE}, &CMiniWindow::OnUpdateFadeLimit},
    }};

bool CMiniWindow::Open()
{
    if (!GetFrame()
        || (!m_hWnd && !(CreateFloating(IDD_MINI_WINDOW, IDM_MINI_WINDOW) && m_list.Create(*this, m_settings.list))))
        return false;
    m_list.m_onRowSelected = [this](const CStockKey& symbol) {
        m_chart.ShowSymbol(symbol.GetID(), GetWindowRect().TopLeft(), GetWindowRect());
    };
    m_list.m_onRowOpened = [this](const CStockKey& symbol) { OpenSymbolPage(symbol.GetID()); };
    m_chart.m_onAlertClicked = [this](cstr id) { OpenSymbolPage(id); };
    m_list.m_onFontStep = [this](int steps) {
        m_settings.fontSize = CFontMgr2::StepFontSize(GetFontSize(), steps);
        OnLookChanged();
    };
    CListID shown = m_settings.list;
    GetStockMgr()->GetValidListID(shown);
    m_standIn = shown == m_settings.list ? CListID() : shown;
    m_list.ShowList(shown);
    MoveWindow(m_settings.place.IsRectEmpty() ? FirstPlace(GetFrame()->GetFrameWindow())
                                              : MovedIntoWorkArea(m_settings.place));
    OnLookChanged();
    m_list.SetActive(true);
    m_list.ShowWindow(SW_SHOWNA);
    OnFadeLimit(ID_NO_FADE + m_settings.fadeLimit);
    ShowWindow(SW_SHOW);
    m_list.GetTable().SetFocus();
    return true;
}

void CMiniWindow::StoreState()
{
    m_settings.place = GetWindowRect();
    // Stores the list that is shown, but not m_standIn, which only takes the place of a list that this user does not
    // have.
    if (const CListID list = m_list.GetList(); list.GetType() == ListType::User && list != m_standIn) {
        m_settings.list = list;
        m_standIn = {};
    }
}

void CMiniWindow::Close()
{
    if (!IsWindowVisible())
        return;
    KillTimer(fadeTimer);
    m_list.SetActive(false);
    m_chart.ShowWindow(SW_HIDE);
    ShowWindow(SW_HIDE);
}

bool CMiniWindow::TakeQuote(CStockKey* symbol, int field, OrderClick click)
{
    IOrderEntry* orders = GetOrderEntry();
    return orders && orders->PassQuoteToOrder(symbol, field, click, CTradePriceSetting::MiniWindow);
}

void CMiniWindow::OnTimer()
{
    const CPoint pointer = GetCursorPos();
    const bool isPointedAt = GetCapture() || GetWindowRect().PtInRect(pointer)
                             || (m_chart.IsWindowVisible() && m_chart.GetWindowRect().PtInRect(pointer));
    Fade(std::clamp(m_fadeStep + (isPointedAt ? -1 : 1), 0, m_settings.fadeLimit));
}

void CMiniWindow::OnSwitchMode(UINT command)
{
    GetViewModes()->SwitchDisplayMode(command == ID_HIDDEN_MODE ? ViewMode::Hidden : ViewMode::Normal);
}

void CMiniWindow::OnUpdateHiddenMode(CCmdUI* item)
{
    item->Enable(GetViewModes()->CanHide());
}

// Returns to the main frames first, since the questions at the program's end are about their pages.
void CMiniWindow::OnExit()
{
    if (GetInnermostModal())
        return void(ShowMessageBoxById(this, IDS_FRAME_IS_BUSY, MB_ICONEXCLAMATION));
    GetViewModes()->SwitchDisplayMode(ViewMode::Normal);
    GetFrameMgr()->GetManagerWindow().PostMessage(WM_COMMAND, ManagerCommand::Exit);
}

void CMiniWindow::OnFadeLimit(UINT command)
{
    m_settings.fadeLimit = static_cast<int>(command - ID_NO_FADE);
    Fade(0);
    if (m_settings.fadeLimit > 0)
        SetTimer(fadeTimer, fadeStepMs);
    else
        KillTimer(fadeTimer);
}

void CMiniWindow::OnUpdateFadeLimit(CCmdUI* item)
{
    item->SetRadio(item->m_nID == ID_NO_FADE + m_settings.fadeLimit);
}

int CMiniWindow::GetFontSize() const
{
    return CFontSize(m_settings.fontSize).GetSize();
}

void CMiniWindow::OpenSymbolPage(cstr id)
{
    const CString argument = id + "|" + m_list.GetList().ToString();
    if (GetViewModes()->SwitchDisplayMode(ViewMode::Normal) && GetFrame())
        GetFrame()->ExecuteFunction(PageFunction::Trend, argument);
}

void CMiniWindow::Fade(int step)
{
    m_fadeStep = step;
    for (CWnd* window : std::initializer_list<CWnd*>{this, &m_chart})
        window->SetOpacity(opaque * (fadeSteps - step) / fadeSteps);
}
