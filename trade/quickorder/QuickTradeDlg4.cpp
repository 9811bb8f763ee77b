#include "trade/quickorder/QuickTradeDlg4.h"

#include "modules/common/SingleDBChecker.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/drawing/ImageList.h"
#include "platform/drawing/Theme.h"
#include "platform/notices/PopupPlacement.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/Seen.h"
#include "trade/helpers/KeloHelper.h"
#include "trade/quickorder/settings/QTSettingDlg4.h"

namespace {

constexpr UINT IDD_QUICK_TRADE = 244;
constexpr UINT IDB_SETTINGS = 25145, IDB_HELP = 25146;
constexpr UINT IDS_KEYS_ARE_ON = 62720;  // 已啟動鍵盤功能
constexpr UINT IDS_HELP = 62723;         // 閃電下單說明
constexpr UINT IDS_SETTINGS = 62724;     // 功能設定

struct CaptionButton {
    UINT command, pictureId, tipId;
};

constexpr CaptionButton captionButtons[] = {{CQuickTradeDlg4::ID_SETTINGS, IDB_SETTINGS, IDS_SETTINGS},
                                            {CQuickTradeDlg4::ID_HELP_TEXT, IDB_HELP, IDS_HELP}};

constexpr CSize usualSizes[CQTModeData4::fontSizeCount] = {{541, 774}, {449, 692}, {365, 660}, {285, 654}};
// Width of the columns for touch orders, counted in letters of the ladder's font.
constexpr int touchColumnsLetters = 10;
constexpr int leastWidthPercent = 85;  // percentage of the usual width; in a narrower window, prices would be cut off
// percentage of the usual height to which a new window may shrink, so that it does not open under the pointer
constexpr int leastHeightPercent = 75;
constexpr int cascadePixels = 24;
constexpr UINT bodyId = 6631;

// Moves a new window away from the mouse pointer: with the next click the user wants to open another window, and must
// not send an order in this one. If there is no room beside the pressed button, the window stays, and ignores a press
// at that place.
CRect MovedOffPointer(const CRect& place)
{
    // Area around the pointer that contains the pressed button.
    const CRect button = CRect(GetCursorPos(), CSize(1, 1)).Inflated(80, 30);
    if (!place.Intersects(button))
        return place;
    const CRect screen = MonitorFromRect(place).workArea;
    const CSize above(0, button.top - place.bottom), below(0, button.bottom - place.top);
    const CSize left(button.left - place.right, 0), right(button.right - place.left, 0);
    const auto heightOf = [&](const CRect& rect) { return rect.Width() == place.Width() ? rect.Height() : 0; };
    const CRect highest = std::ranges::max(
        {(place + above) & screen, (place + left) & screen, (place + right) & screen, (place + below) & screen}, {},
        heightOf);
    return heightOf(highest) * 100 < place.Height() * leastHeightPercent ? place : highest;
}

}  // namespace

const MessageMap CQuickTradeDlg4::s_messages{&CTopMostDlg::s_messages,
                                             {
                                                 {WM_SIZE, &CQuickTradeDlg4::OnSize},
                                                 {WM_EXITSIZEMOVE, &CQuickTradeDlg4::OnExitSizeMove},
                                                 {WM_GETMINMAXINFO, &CQuickTradeDlg4::OnGetMinMaxInfo},
                                                 {WM_ACTIVATE, &CQuickTradeDlg4::OnActivate},
                                                 {WM_MOUSEACTIVATE, &CQuickTradeDlg4::OnMouseActivate},
                                                 {WM_NCLBUTTONDOWN, &CQuickTradeDlg4::OnNcLButtonDown},
                                                 {WM_CLOSE, &CQuickTradeDlg4::OnClose},
                                                 {WM_DESTROY, &CQuickTradeDlg4::OnDestroy},
                                                 {WM_CONTEXTMENU, &CQuickTradeDlg4::OnContextMenu},
                                                 {Command{ID_SETTINGS}, &CQuickTradeDlg4::OnBtFuncSet},
                                                 {Command{ID_HELP_TEXT}, &CQuickTradeDlg4::OnHelpText},
                                             }};

bool CQuickTradeDlg4::ShowMsg(CWnd& parent, bool hasKeyOrders)
{
    const bool isAccepted =
        GetKeloHelper().ShowQuickTradeHelp(hasKeyOrders ? IKeloHelper::RisksOfKeys : IKeloHelper::Risks, parent.m_hWnd);
    MainLog().Info("CQuickTradeDlg3::ShowMsg()--User {} The Risk Warning", isAccepted ? "Accept" : "unAccept");
    return isAccepted;
}

CQuickTradeDlg4::CQuickTradeDlg4(int number, CQTModeData4& settings, CTaskMgr& touchOrders, Keeper& keeper)
    : m_number(number)
    , m_settings(settings)
    , m_keeper(keeper)
    , m_body(settings, touchOrders)
{
}

bool CQuickTradeDlg4::Open(CWnd* owner, const CRect& over, std::span<CQuickTradeDlg4* const> others)
{
    if (!Create(IDD_QUICK_TRADE, owner)
        || !m_body.CreateEx(WS_EX_CONTROLPARENT, nullptr, "", WS_CHILD | WS_VISIBLE, GetClientRect(), this, bodyId))
        return false;
    KeepClearOfPopups(*this);
    m_title = Format(GetWindowText(), m_number);
    ApplySharedSettings();

    const CRect stored(CPoint(m_settings.left, m_settings.top), CSize(m_settings.width, m_settings.height));
    MoveWindow(MovedOffPointer(MovedIntoWorkArea(stored.IsRectEmpty() ? FindPlace(over, others) : stored)));
    ApplyTopMost(m_settings.topMost);
    m_settings.show = true;
    ShowWindow(SW_SHOW);
    m_body.FocusLadderInKeyMode();
    return true;
}

bool CQuickTradeDlg4::AcceptOrder(const COrder& order)
{
    return m_body.AcceptOrder(order);
}

void CQuickTradeDlg4::ApplySharedSettings()
{
    SetWindowText(m_settings.keyEnable ? CString(fmt::format("{}({})", m_title, LoadString(IDS_KEYS_ARE_ON)))
                                       : m_title);
    m_body.ApplySettings();
}

BOOL CQuickTradeDlg4::PreTranslateMessage(MSG* message)
{
    return m_body.OnFunctionKey(*message) || m_body.TakeTypedCode(*message)
           || CTopMostDlg::PreTranslateMessage(message);
}

INT_PTR CQuickTradeDlg4::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    for (int index = 0; index < std::ssize(captionButtons); ++index) {
        if (IsOverCaptionButton(GetCaptionButton(index), captionButtons[index].tipId, point, info))
            return captionButtons[index].tipId;
    }
    return CTopMostDlg::OnToolHitTest(point, info);
}

void CQuickTradeDlg4::DrawTitleBarDetail(CDC& dc)
{
    CTopMostDlg::DrawTitleBarDetail(dc);
    for (int index = 0; index < std::ssize(captionButtons); ++index) {
        CImageList picture;
        picture.Create(captionButtons[index].pictureId, Measure::smallIcon, 0, CLR_NONE);
        dc.FillSolidRect(GetCaptionButton(index), GetTheme().panel);
        picture.DrawTinted(&dc, 0, GetCaptionButton(index).Centered(picture.GetImageSize()).TopLeft(),
                           GetTheme().label);
    }
}

void CQuickTradeDlg4::OnExitSizeMove()
{
    StoreState();
    m_keeper.OnQuickTradeMoved();
}

void CQuickTradeDlg4::OnSize(UINT, int, int)
{
    m_body.MoveWindow(GetClientRect());
}

void CQuickTradeDlg4::OnGetMinMaxInfo(MINMAXINFO* limits)
{
    if (m_body.m_hWnd)
        limits->ptMinTrackSize = {GetWidth(leastWidthPercent), GetCaptionRect().bottom + m_body.GetBarHeight()};
}

// Decides whether the ladder reacts to keys at once when the window becomes active. It does so only after its own
// questions. In other cases it waits for a click: another window may have been closed, and a key meant for that one
// must not send an order here.
void CQuickTradeDlg4::OnActivate(UINT state, CWnd* other, BOOL isMinimized)
{
    CTopMostDlg::OnActivate(state, other, isMinimized);
    if (state == WA_INACTIVE) {
        const bool asks = other && other->GetParent() == this;
        // Some desktops take the activation away for a moment. If the window is active again before the user could aim
        // elsewhere, the ladder still reacts to keys.
        m_keysKeptUntil = !m_body.IsChild(GetFocus()) ? Clock::time_point()
                          : asks                      ? Clock::time_point::max()
                                                      : Clock::now() + CSeenPicture::timeToAim;
    } else if (m_settings.keyEnable) {
        Clock::now() < m_keysKeptUntil ? m_body.FocusLadder() : void(m_body.SetFocus());
    }
}

int CQuickTradeDlg4::OnMouseActivate(CWnd* topLevel, UINT hitTest, UINT message)
{
    const int answer = CTopMostDlg::OnMouseActivate(topLevel, hitTest, message);
    if (m_settings.keyEnable && !m_body.IsChild(GetFocus()))
        m_body.FocusLadder();
    return answer;
}

void CQuickTradeDlg4::OnNcLButtonDown(UINT hitTest, CPoint screen)
{
    for (int index = 0; index < std::ssize(captionButtons); ++index) {
        if ((GetCaptionButton(index) + GetWindowRect().TopLeft()).PtInRect(screen))
            return void(PostMessage(WM_COMMAND, captionButtons[index].command));
    }
    CTopMostDlg::OnNcLButtonDown(hitTest, screen);
}

void CQuickTradeDlg4::OnClose()
{
    DestroyWindow();
    m_keeper.OnQuickTradeClosed();
}

void CQuickTradeDlg4::OnDestroy()
{
    m_closedAt = Clock::now();
    if (m_body.m_hWnd)
        StoreState();
}

void CQuickTradeDlg4::StoreState()
{
    m_body.SaveChoices();
    m_settings.topMost = IsPinned();
    const CRect place = IsIconic() ? CRect() : GetWindowRect();
    m_settings.left = place.left;
    m_settings.top = place.top;
    m_settings.width = place.Width();
    m_settings.height = place.Height();
}

// The menu key opens the settings, as the mouse does in the title.
void CQuickTradeDlg4::OnContextMenu(CWnd*, CPoint screen)
{
    if (screen == CPoint(-1, -1))
        OnBtFuncSet();
}

// Lets the user edit a copy of the settings, because this window may be closed meanwhile.
void CQuickTradeDlg4::OnBtFuncSet()
{
    CQTModeData4 edited = m_settings;
    if (!AskAlone(*this, [&] { return EditQuickTradeSettings(*this, edited); }))
        return MainLog().Info("CQuickTradeWnd4::OnBtFuncSet()--User Click Cancel");
    MainLog().Info("CQuickTradeWnd4::OnBtFuncSet()--User Save the Mit Setting : {}",
                   edited.mitEnable ? "USE" : "CLOSE");
    MainLog().Info("CQuickTradeWnd4::OnBtFuncSet()--User Save the ConfirmCheck Setting : {}",
                   edited.noConfirmation ? "TRUE" : "FALSE");

    const CQTModeData4 before = std::exchange(m_settings, edited);
    if (before.fontSize != edited.fontSize || before.mitEnable != edited.mitEnable)
        MoveWindow(MovedIntoWorkArea({GetWindowRect().TopLeft(), GetUsualSize()}));
    m_keeper.OnQuickTradeSettingsChanged(m_settings);
    m_body.FocusLadderInKeyMode();
}

void CQuickTradeDlg4::OnHelpText()
{
    GetKeloHelper().ShowQuickTradeHelp(IKeloHelper::Help, m_hWnd);
}

CRect CQuickTradeDlg4::GetCaptionButton(int index) const
{
    return GetPinRect() - CSize((index + 1) * GetPinRect().Width(), 0);
}

// Returns the middle of `over`, or the side of the screen where the window covers the least of the other quick order
// windows.
CRect CQuickTradeDlg4::FindPlace(const CRect& over, std::span<CQuickTradeDlg4* const> others) const
{
    const int cascade = (m_number - 1) * cascadePixels;
    const CRect middle = MovedIntoWorkArea(over.Centered(GetUsualSize()) + CSize(cascade, cascade));
    const CRect screen = MonitorFromRect(over).workArea;
    const auto mostCovered = [&](const CRect& place) {
        int most = 0;
        for (const CQuickTradeDlg4* other : others)
            most = std::max<int>(most, (other->GetWindowRect() & place).Width());
        return most;
    };
    return std::ranges::min(
        {middle, middle + CSize(screen.right - middle.right, 0), middle + CSize(screen.left - middle.left, 0)}, {},
        mostCovered);
}

CSize CQuickTradeDlg4::GetUsualSize() const
{
    return {GetWidth(100), usualSizes[m_settings.fontSize].cy};
}

int CQuickTradeDlg4::GetWidth(int percentOfUsual) const
{
    const int touchColumns = m_settings.mitEnable ? touchColumnsLetters * m_settings.GetFontPixels() : 0;
    const int ladder = std::max((usualSizes[m_settings.fontSize].cx + touchColumns) * percentOfUsual / 100,
                                m_body.GetLeastWidth() + 2 * GetCaptionRect().left);
    return m_settings.sideBar ? ladder * 100 / (100 - m_settings.GetSideBarPercent()) : ladder;
}
