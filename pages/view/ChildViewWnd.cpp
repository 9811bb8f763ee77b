/*
 * Decides which window shows an address, and how such a window treats the keyboard. Windows
 * register a factory under a scheme plus a module number or page Content, and FindRootWindowKind
 * looks for the exact key before the general one. The start view is registered here as module 0
 * and offers the login or the held-back page. Keys meant for a view become commands posted to the
 * top-level window, or text for the symbol box.
 */
#include "pages/view/ChildViewWnd.h"

#include "app/MainFrameInterface.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/commands/PageCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/settings/SysParam.h"
#include "modules/login/Login.h"
#include "modules/login/LoginTypes.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "platform/core/Encoding.h"
#include "platform/drawing/Theme.h"
#include "platform/printing/PrintedTable.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_START_PAGE = 47291;      // 起始頁
constexpr UINT IDS_CLICK_TO_LOGIN = 21719;  // 尚未登入。請按這裡登入
constexpr UINT IDS_LOGGED_IN = 37081;       // 檢查登入成功
constexpr UINT IDS_HELD_BACK = 21725;       // 程式上次未正常結束，原因可能是「%s」...
constexpr int keyboardWithFunctionKeys = 1;
constexpr WPARAM deleteCharacter = 0x7F;

constexpr std::pair<UINT, UINT> functionKeys[] = {
    {VK_INSERT, PaneCommand::AddToList},
    {VK_ADD, PaneCommand::NextSymbol},
    {VK_SUBTRACT, PaneCommand::PreviousSymbol},
    {VK_F2, PageCommand::Back},
    {VK_F5, PageCommand::Refresh},
    {VK_F7, PaneCommand::OpenTrendPage},
    {VK_F8, PaneCommand::OpenTechnicalPage},
    {VK_F9, PageCommand::SubmitSymbol},
    {VK_F10, PaneCommand::Zoom},
    {VK_F12, PageCommand::Home},
};

// KindKey: the addresses that a view can show: their scheme, and a module's number or a page's Content. An empty text
// stands for all addresses with that scheme.
using KindKey = std::pair<UrlKind, CString>;

// The map is created on the first call. Registrations come from constructors of static objects in
// several source files, whose order of initialisation is not fixed, so a plain global might not
// exist yet.
std::map<KindKey, RootWindowKind>& Kinds()
{
    static std::map<KindKey, RootWindowKind> kinds;
    return kinds;
}

const RootWindowKind* FindKind(const KindKey& key)
{
    const auto found = Kinds().find(key);
    return found == Kinds().end() ? nullptr : &found->second;
}

// CNullViewWnd fills a work-space that has no page yet. The user can click it to log in after cancelling the login, or
// to open the page that was held back, whose name is in the address.
class CNullViewWnd : public CChildViewWnd {
    BOOL CanPrint(UINT) const override { return FALSE; }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    CString GetHeldBackPage() const { return GetViewDocument()->GetPageUrl().GetQuery(); }

    void OnPaint();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnColorSetChanged() { Invalidate(); }
};

const MessageMap CNullViewWnd::s_messages{&CWnd::s_messages,
                                          {
                                              {WM_PAINT, &CNullViewWnd::OnPaint},
                                              {WM_LBUTTONDOWN, &CNullViewWnd::OnLButtonDown},
                                              {WM_COLOR_SET_CHANGED, &CNullViewWnd::OnColorSetChanged},
                                          }};

void CNullViewWnd::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    const bool isLoggedIn = VELSGetConnState() == ConnState::In;  // true between the login and the first page
    // The query names the held-back page. It counts only after the login; until then the view asks
    // for the login.
    const bool isHeldBack = isLoggedIn && !GetHeldBackPage().empty();
    // Underlining marks the texts that can be clicked; the message after a login without a
    // held-back page is plain.
    dc.SetFont(isLoggedIn && !isHeldBack ? GetThemeFont(ThemeFont::Dialog)
                                         : GetThemeFont(ThemeFont::Dialog).WithUnderline());
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(colors.GetColor(Color::SymbolIDName));
    dc.DrawText(isHeldBack ? Format(LoadString(IDS_HELD_BACK), GetHeldBackPage())
                           : LoadString(isLoggedIn ? IDS_LOGGED_IN : IDS_CLICK_TO_LOGIN),
                GetClientRect(), DT_SINGLELINE | DT_CENTER | DT_VCENTER | DT_NOPREFIX);
}

// The commands are posted and not sent, so this handler has returned before they run.
void CNullViewWnd::OnLButtonDown(UINT, CPoint)
{
    if (VELSGetConnState() == ConnState::Out)
        GetTopLevelWindow()->PostMessage(WM_COMMAND, ManagerCommand::LogIn);
    else if (!GetHeldBackPage().empty())
        GetTopLevelWindow()->PostMessage(WM_COMMAND, FrameCommand::OpenHeldBackPage);
}

// Constructing these two objects registers the views; nothing else refers to them.
const ModuleView<CNullViewWnd> startView{0, IDS_START_PAGE};
const UrlView<CPageViewWnd> pageView{UrlKind::Page};

}  // namespace

// Null while the window has no CvelView above it.
CvelDoc* CChildViewWnd::GetViewDocument() const
{
    const auto* view = FindAncestor<CvelView>();
    return view ? view->GetDocument() : nullptr;
}

CString CChildViewWnd::GetShownSymbol() const
{
    CString id;
    return GetCurrentSymbol(id) ? id : CString();
}

std::unique_ptr<PrintedTable> CChildViewWnd::PreparePrint() const
{
    return nullptr;
}

// Sorts a message in three steps: the start of input-method text, then function keys, then typed
// characters. TRUE means the message is used up; FALSE lets it go on to its window.
BOOL CChildViewWnd::PreTranslateMessage(MSG* message)
{
    if (!IsOwnKeyMessage(*message))
        return CWnd::PreTranslateMessage(message);

    IMainFrame* frame = GetMainFrame(this);
    if (message->message == WM_IME_STARTCOMPOSITION) {
        if (frame && AcceptsTypedText())
            // Opens the symbol box, so that the text of the input method appears there.
            frame->SetSymbolBoxText("", TRUE, TRUE, -1);
        // The box is open by now, but the message must still go on, or the composition would not
        // start.
        return FALSE;
    }
    const auto key = static_cast<UINT>(message->wParam);
    // Windows reports F10 as WM_SYSKEYDOWN, unlike the other function keys.
    const bool isKey = message->message == WM_KEYDOWN || (message->message == WM_SYSKEYDOWN && key == VK_F10);
    // GetKeyState is negative while a key is held down.
    const bool isPlain = GetKeyState(VK_CONTROL) >= 0 && GetKeyState(VK_SHIFT) >= 0;
    if (isKey && isPlain && GetSysParam().KeyBoardType == keyboardWithFunctionKeys)
        return HandleKey(key);

    // Leaves out control characters such as Backspace (8), Enter (13) and Escape (27), also the
    // space (32) and 0x7F.
    if (message->message != WM_CHAR || key <= ' ' || key == deleteCharacter || !frame || !AcceptsTypedText())
        return FALSE;
    frame->SetSymbolBoxText(ToUtf8(static_cast<char32_t>(key)), TRUE, TRUE, -1);
    return TRUE;
}

BOOL CChildViewWnd::TranslateFunctionKey(UINT key)
{
    const auto found = std::ranges::find(functionKeys, key, &std::pair<UINT, UINT>::first);
    // TRUE needs both a key from the table and a successfully posted command.
    return found != std::end(functionKeys) && GetTopLevelWindow()->PostMessage(WM_COMMAND, found->second);
}

bool CChildViewWnd::IsOwnKeyMessage(const MSG& message) const
{
    constexpr UINT keyMessages[] = {WM_KEYDOWN, WM_SYSKEYDOWN, WM_CHAR, WM_IME_STARTCOMPOSITION};
    if (std::ranges::count(keyMessages, message.message) == 0)
        return false;
    const CWnd* target = FromHandle(message.hwnd);
    // A dialog is a top-level window of its own and fails the first test. Edit controls answer
    // WM_GETDLGCODE with DLGC_HASSETSEL, so typing in a text field stays there.
    return target && target->GetTopLevelWindow() == GetTopLevelWindow()
           && (target->SendMessage(WM_GETDLGCODE) & DLGC_HASSETSEL) == 0;
}

void RegisterModuleView(int moduleType, RootWindowKind kind)
{
    // A later registration under the same key replaces the earlier one; this holds for the two
    // functions below as well.
    Kinds()[{UrlKind::Module, std::to_string(moduleType)}] = kind;
}

void RegisterUrlView(UrlKind urlKind, RootWindowKind kind)
{
    Kinds()[{urlKind, ""}] = kind;
}

void RegisterPageContentView(cstr content, RootWindowKind kind)
{
    Kinds()[{UrlKind::Page, content}] = kind;
}

const RootWindowKind* FindRootWindowKind(const CPageUrl& url, cstr content)
{
    // A path that is no valid number is looked up as "-1". Modules have no general entry to fall
    // back on, so an unregistered number gives null.
    if (url.GetKind() == UrlKind::Module)
        return FindKind({UrlKind::Module, std::to_string(url.GetModuleType().value_or(-1))});
    // A page with the Content "SplitPage" gets the view registered for it; if there is none, the
    // entry with the empty text applies, which for pages is CPageViewWnd.
    const RootWindowKind* special = FindKind({url.GetKind(), content});
    return special ? special : FindKind({url.GetKind(), ""});
}
