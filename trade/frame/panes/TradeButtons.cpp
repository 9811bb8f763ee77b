/*
 * Puts trade buttons into panes of the status bar and keeps them in step with the state of their
 * commands. Create adds the buttons once and in display order; Update then asks the desk for the
 * state of each command and sets caption, check mark, width and visibility from it. A button and
 * its pane share the command's id, which is how one is found from the other.
 */
#include "trade/frame/panes/TradeButtons.h"

#include "modules/trade/logic/DealMgr.h"
#include "platform/bars/StatusBar.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "trade/frame/TradeDesk.h"

namespace {

constexpr UINT IDS_BOOK = 5077;            // 帳務
constexpr UINT IDS_ORDER_FOLDER = 5079;    // 下單夾
constexpr UINT IDS_MESSAGE_CENTRE = 5092;  // 主動回報
constexpr UINT IDS_ORDER_BAR = 37009;      // 下單列
constexpr UINT IDS_REPORT_BAR = 57880;     // 回報列

constexpr UINT loginPane = 5075;

}  // namespace

void CTradeButtons::Create(CXTPStatusBar& statusBar, CTradeDesk& desk)
{
    m_statusBar = &statusBar;
    m_desk = &desk;
    Add(TradeCommand::OpenQuickTrade, LoadString(TradeCommand::OpenQuickTrade));
    Add(TradeCommand::OpenBook, LoadString(IDS_BOOK));
    Add(TradeCommand::OpenOrderFolder, LoadString(IDS_ORDER_FOLDER));
    Add(TradeCommand::OpenMiniTrade, LoadString(TradeCommand::OpenMiniTrade));
    // With a single service there is nothing to choose. The caption is left empty here, because
    // Update sets it to the active service's name.
    if (desk.GetPaneManager().CountServices() > 1)
        Add(TradeCommand::ChooseService, {});
    Add(TradeCommand::ToggleOrderBar, LoadString(IDS_ORDER_BAR));
    Add(TradeCommand::ToggleReportBar, LoadString(IDS_REPORT_BAR));
    Add(TradeCommand::OpenMessageCentre, LoadString(IDS_MESSAGE_CENTRE));
    Update();
}

// Hides buttons that can't be used, so that they take no room.
void CTradeButtons::Update()
{
    for (CButton& button : m_buttons) {
        CCmdUI state(button.GetDlgCtrlID());
        state.DoUpdate(m_desk, TRUE);
        if (state.m_nID == TradeCommand::ChooseService)
            button.SetWindowText(DealMgr()->GetConfigObject().name + " ▼");
        if (state.m_nID == TradeCommand::ToggleReportBar) {
            const int unseen = m_desk->GetPaneManager().GetUnseenReports();
            // Three unseen reports add " ●3" to the caption; none add nothing.
            button.SetWindowText(LoadString(IDS_REPORT_BAR) + (unseen > 0 ? fmt::format(" ●{}", unseen) : ""));
        }
        button.SetCheck(state.GetCheck());
        button.EnableWindow(IsLoggedIn());  // grey while logged out, like the menu's items
        const int pane = m_statusBar->CommandToIndex(state.m_nID);
        // Measured at each update, since the service's name and the number of reports change the
        // caption's length.
        m_statusBar->SetPaneWidth(pane, button.GetFont()->GetTextWidth(button.GetWindowText()) + 2 * Measure::groupGap);
        m_statusBar->ShowPane(pane, state.IsEnabled());
    }
}

void CTradeButtons::Add(UINT command, cstr caption)
{
    // The status bar is given the button's address below. A list keeps its elements in place as it
    // grows, which a vector would not.
    CButton& button = m_buttons.emplace_back();
    button.Create(caption, WS_CHILD | WS_VISIBLE | BS_FLAT, {}, m_statusBar, command);
    button.SetNoFocus();
    button.SetOwner(m_statusBar->GetParent());
    // The login pane is looked up for every button because each new pane shifts it. New panes thus
    // stand before it, in the order of the Add calls.
    m_statusBar->AddIndicator(command, m_statusBar->CommandToIndex(loginPane));
    m_statusBar->SetPaneStyle(m_statusBar->CommandToIndex(command), SBPS_NOBORDERS | SBPS_YIELDS);
    m_statusBar->AddControl(&button, command);
}
