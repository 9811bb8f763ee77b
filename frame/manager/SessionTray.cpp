/*
 * Shows the state of the login and the quote line as an icon in the notification area, and opens
 * the program's menu from there. Show picks text and icon by state number; for a busy state it
 * also starts a timer, which turns the icon and, if the state lasts, shows a balloon. The timer
 * needs a window, so the class has a message window whose parent, the manager, receives the menu
 * commands. The menu is built anew at each click from the resource and the list of applications.
 */
#include "frame/manager/SessionTray.h"

#include "app/ViewModes.h"
#include "app/commands/ManagerCommands.h"
#include "app/settings/VersionInfo.h"
#include "modules/login/LoginTypes.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/drawing/Bitmap.h"
#include "platform/drawing/Icon.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "settings/updates/AppMenuMap.h"

namespace {

constexpr UINT IDM_TRAY = 2000;
constexpr UINT IDS_TRADE_LOG_IN = 37057;   // 下單登入...
constexpr UINT IDS_TRADE_LOG_OUT = 37058;  // 下單登出
constexpr UINT IDI_ON = 6687;
constexpr UINT IDI_OFF = 6688;
constexpr UINT IDI_FIRST_BUSY = 159;
constexpr UINT BUSY_STEPS = 4;
constexpr UINT BUSY_STEP_MS = 200;
// how long a state must last before a balloon tells of it, in steps of BUSY_STEP_MS
constexpr UINT STEPS_BEFORE_BALLOON = 15;

// looks: text and icon for each state: first the values of ConnState, then those of QuoteLine.
constexpr struct {
    // A row is found by its position, so the rows must keep the order of the states. The quote
    // line's values start after the three of ConnState: row 4 is its connecting state.
    UINT textId;
    UINT iconId;
} looks[] = {
    {37374, IDI_OFF},         // 已登出
    {37375, IDI_FIRST_BUSY},  // 登入中...
    {37376, IDI_ON},          // 已登入
    {37379, IDI_ON},          // 已連線
    {37378, IDI_FIRST_BUSY},  // 報 價 資 訊 連 線 中 . . .
    {37377, IDI_OFF},         // 未連線
};

CBitmap PictureOf(UINT iconId)
{
    return LoadIconPicture(iconId, Measure::largeIcon, iconId == IDI_OFF ? GetTheme().faint : GetTheme().accent);
}

void InsertTradeServiceMenu(CMenu& menu)
{
    int position = 0;
    // Finds the placeholder by its command, so the new menu takes its place. Without a
    // placeholder, the position ends up behind the last item.
    while (position < menu.GetMenuItemCount() && menu.GetMenuItemID(position) != ManagerCommand::TradeServicesPopup)
        ++position;
    CMenu& service = menu.InsertPopup(position, DealMgr()->GetConfigObject().name);
    service.AppendMenu(MF_STRING, ManagerCommand::TradeLogIn, LoadString(IDS_TRADE_LOG_IN));
    service.AppendMenu(MF_STRING, ManagerCommand::TradeLogOut, LoadString(IDS_TRADE_LOG_OUT));
}

// Replaces the item for the help by one for each program.
void ListHelp(CMenu& menu, const CAppMenuMap& applications)
{
    // The menu must contain the help item, as the result is dereferenced unchecked.
    CMenu& help = *menu.FindMenuHolding(ManagerCommand::Help);
    // Copied first, because the item is gone after DeleteMenu.
    const CString caption = help.FindItem(ManagerCommand::Help)->text;
    help.DeleteMenu(ManagerCommand::Help);
    // The help commands run parallel to the start commands: if the latter begin at 1900, the
    // program with 1902 gets the first help command plus 2.
    for (const auto& item : applications.Items())
        help.AppendMenu(MF_STRING, item->commandId - CAppMenuMap::FIRST_COMMAND + ManagerCommand::FirstApplicationHelp,
                        caption + " " + EscapeMnemonics(item->name));
}

}  // namespace

const MessageMap CSessionTray::s_messages{&CWnd::s_messages, {{WM_TIMER, &CSessionTray::OnTimer}}};

CSessionTray::CSessionTray(CWnd& manager, const CAppMenuMap& applications)
    : m_applications(applications)
    , m_icon([this](UINT mouseMessage) { OnClick(mouseMessage); })
{
    // The window comes first, since setting a state starts or stops a timer on it. The icon is
    // shown last, when it has its picture and tooltip.
    CreateMessageWindow(&manager);
    SetLoginState(ConnState::Out);
    m_icon.Show(true);
}

void CSessionTray::Show(int state)
{
    // The state is used as an index without a check, so it must be from 0 to 5.
    const auto& look = looks[state];
    m_text = Trimmed(LoadString(look.textId));
    m_icon.SetToolTip(GetAppTitle() + " - " + m_text);
    m_icon.SetPicture(PictureOf(look.iconId));
    // A lasting state stops the animation, and with it a balloon that is still due.
    if (look.iconId != IDI_FIRST_BUSY)
        return void(KillTimer(1));
    // Each busy state counts from zero, so going from login to connecting begins a new wait for
    // the balloon.
    m_busyStep = 0;
    SetTimer(1, BUSY_STEP_MS);
}

void CSessionTray::OnClick(UINT mouseMessage)
{
    if (mouseMessage != WM_LBUTTONUP && mouseMessage != WM_RBUTTONUP)
        return;
    // While the program is hidden, a click with either button only brings it back; the menu needs
    // another click.
    if (GetViewMode() == ViewMode::Hidden)
        return void(GetViewModes()->SwitchDisplayMode(ViewMode::Normal));
    // An open modal dialog comes to the front instead of the menu, so no command can start behind
    // it.
    if (CWnd* dialog = GetInnermostModal()) {
        dialog->SetForegroundWindow();
        return;
    }
    CMenu menu = CMenu::LoadPopup(IDM_TRAY);
    if (IsTradeLoginEdition())
        InsertTradeServiceMenu(menu);
    // Removed in every edition, but only after InsertTradeServiceMenu has used it to find its
    // position.
    menu.RemoveMenu(ManagerCommand::TradeServicesPopup, MF_BYCOMMAND);
    if (MenuItem* const popup = menu.FindItem(ManagerCommand::ApplicationsPopup); popup && popup->subMenu) {
        for (const auto& item : m_applications.Items())
            popup->subMenu->AppendMenu(MF_STRING, item->commandId, EscapeMnemonics(item->name));
    }
    ListHelp(menu, m_applications);
    CPoint pointer;
    GetCursorPos(&pointer);
    menu.TrackPopupMenu(TPM_RIGHTBUTTON, pointer.x, pointer.y, GetParent());
}

void CSessionTray::OnTimer()
{
    // The step is raised before the remainder is taken: steps 1, 2 and 3 show icons 160 to 162,
    // and step 4 returns to 159.
    m_icon.SetPicture(PictureOf(IDI_FIRST_BUSY + ++m_busyStep % BUSY_STEPS));
    // Compares for equality, so the balloon appears once per busy state, after 15 steps of 200 ms,
    // or about 3 seconds. A quick login shows none.
    if (m_busyStep == STEPS_BEFORE_BALLOON)
        m_icon.ShowBalloon(GetAppTitle(), m_text);
}
