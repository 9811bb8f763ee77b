#include "tests/client/Tour.h"

#include "app/commands/FrameCommands.h"
#include "app/commands/TradeCommands.h"
#include "app/settings/AppIni.h"
#include "app/settings/SysParam.h"
#include "frame/manager/FrameMgr.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneWnd.h"
#include "platform/controls/Button.h"
#include "platform/controls/Edit.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/dialogs/PropertySheet.h"
#include "platform/resources/Resources.h"
#include "platform/web/WebEngine.h"
#include "platform/web/WebViewHost.h"
#include "platform/windows/WindowPicture.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/support/Testing.h"

namespace {

using namespace std::chrono_literals;

constexpr auto stopLimit = 10s;  // also on a busy machine
constexpr int fewestTexts = 2;

// A message box has nothing but its text and the standard buttons.
bool IsMessageBox(const CWnd& window)
{
    constexpr int messageId = 100;
    return window.GetDlgItem(messageId) && std::ranges::all_of(window.GetChildren(), [](HWND handle) {
               const int id = CWnd::FromHandle(handle)->GetDlgCtrlID();
               return id == messageId || (id >= IDOK && id <= IDNO);
           });
}

CString AllTexts(CWnd& window)
{
    CString all;
    for (const PaintedText& text : GetPaintedTexts(window))
        all += text.text + " ";
    return all.substr(0, 300);
}

// The button of a trade view is grey until the broker has answered.
bool IsQueryRunning(CWnd& frame)
{
    return std::ranges::any_of(FindShown<CButton>(frame), [](const CButton* button) {
        return !button->IsWindowEnabled() && button->GetWindowText() == TranslateText("查詢");
    });
}

bool IsFilled(CWnd* window)
{
    const auto hasLetters = [](const PaintedText& text) { return !text.text.empty(); };
    return window && std::ranges::count_if(GetPaintedTexts(*window), hasLetters) >= fewestTexts
           && !ShowsText(*window, "找不到相關資料");
}

// Else it has only its background, or says why there is no more.
bool ShowsAnything(CWnd* window)
{
    constexpr const char* excuses[] = {"尚無", "找不到", "讀取中", "不支援", "不提供"};
    if (!window)
        return false;
    const std::vector<PaintedText> texts = GetPaintedTexts(*window);
    if (!texts.empty())
        return std::ranges::any_of(texts, [&](const PaintedText& text) {
            return !text.text.empty() && std::ranges::none_of(excuses, [&](const char* excuse) {
                return text.text.Contains(TranslateText(excuse));
            });
        });
    const CBitmap picture = TakeClientPicture(*window);
    const CSize size = picture.GetSize();
    for (CPoint point; point.y < size.cy; ++point.y) {
        for (point.x = 0; point.x < size.cx; ++point.x) {
            if (picture.GetPixel(point) != picture.GetPixel({}))
                return true;
        }
    }
    return false;
}

CString EnvironmentValue(const char* name)
{
    const char* const value = std::getenv(name);
    return value ? value : "";
}

// Looking takes long, and may itself cause messages; so it is done now and then, and has a limit of its own.
bool WaitUntil(const std::function<bool()>& condition)
{
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + stopLimit;
    auto nextLook = Clock::now();
    bool holds = false;
    RunLoopUntil(
        [&] {
            if (Clock::now() < nextLook)
                return false;
            holds = condition();
            nextLook = Clock::now() + 50ms;
            return holds || Clock::now() >= end;
        },
        stopLimit);
    return holds || condition();
}

CString Describe(CWnd* window)
{
    return window ? CString(typeid(*window).name()) + " shows only [" + AllTexts(*window) + "]" : "no window";
}

std::vector<HWND> ShownWindows()
{
    std::vector<HWND> windows = CWnd::GetTopLevelWindows();
    std::erase_if(windows, [](HWND handle) { return !CWnd::FromHandle(handle)->IsWindowVisible(); });
    return windows;
}

}  // namespace

CTour::CTour()
    : m_client(EnvironmentValue("PELM_EDITION").empty() ? AppIni().edition : EnvironmentValue("PELM_EDITION"))
{
    AllowWebEngine(false);
    GetSysParam().DefaultFont = ToInt(EnvironmentValue("PELM_FONT"));
    GetSysParam().Save();
    // By default the one who has all that others have but the web work-spaces, and the customers' reports
    LogInAs(EnvironmentValue("PELM_USER").empty() ? "sales" : EnvironmentValue("PELM_USER"));
    if (const std::vector<CString> size = Split(EnvironmentValue("PELM_SCREEN"), 'x'); size.size() == 2) {
        Frame().MoveWindow(0, 0, ToInt(size[0]), ToInt(size[1]));
        if (constexpr int lowScreen = 900; ToInt(size[1]) < lowScreen)
            Client().Command(TradeCommand::ToggleReportBar);  // as it starts there
    }
    ChooseStyle();
    StandByForDialogs();
}

// A last box uses up the waiting call, which would otherwise take the first dialog of the next test.
CTour::~CTour()
{
    m_isOver = true;
    AfxMessageBox("");
}

void CTour::ChooseStyle() const
{
    Client().Command(FrameCommand::FirstColorStyle + ToInt(EnvironmentValue("PELM_STYLE")));
}

CvelDoc& CTour::Doc() const
{
    return *Frame().GetWorkspaces().GetActiveDoc();
}

CString CTour::GetPageUrl() const
{
    const CvelDoc* page = Frame().GetWorkspaces().GetActiveDoc();
    return page ? page->GetPageUrl().GetUrl() : "";
}

void CTour::Visit(cstr name, const std::function<void()>& open, const Finder& places, Wanted wanted)
{
    INFO(name);
    m_stop = name;
    const std::vector<HWND> before = ShownWindows();
    const CString page = GetPageUrl();
    open();
    PumpMessages();
    for (const HWND handle : ShownWindows()) {
        if (CWnd* window = CWnd::FromHandle(handle); window && std::ranges::count(before, handle) == 0) {
            LookAt(*window, name);
            if (CWnd::FromHandle(handle))
                Close(*window);
        }
    }
    const bool hasOpenedPage = GetPageUrl() != page;
    if (!places && (!hasOpenedPage || GetPageUrl().empty()))
        return;
    const auto find = [&] { return places ? places() : FindPanes(); };
    const auto isFilled = wanted == Wanted::Texts ? IsFilled : ShowsAnything;
    const auto areFilled = [&] {
        const std::vector<CWnd*> found = find();
        return !found.empty() && std::ranges::all_of(found, isFilled);
    };
    if (!WaitUntil(areFilled)) {
        for (CWnd* place : find()) {
            if (!isFilled(place))
                FAIL_CHECK(name, ": ", Describe(place));
        }
    }
    WaitUntil([&] {
        return std::ranges::none_of(FindShown<CWebViewHost>(Frame()), &CWebViewHost::IsLoading)
               && !IsQueryRunning(Frame());
    });
    KeepPicture(Frame(), Format("%03d-", ++m_pictures) + name);
}

std::vector<CWnd*> CTour::FindPanes() const
{
    CWnd* root = Doc().GetRootWindow();
    std::vector<CWnd*> panes;
    for (CPaneWnd* pane : FindShown<CPaneWnd>(*root))
        panes.push_back(pane);
    return panes.empty() ? std::vector<CWnd*>{root} : panes;
}

void CTour::OpenPage(cstr url)
{
    CString name = url;
    for (const char* part : {"page://", "module://", "[PELM.RCFILE]\\", "http://", "[PELM.HTMLSERVER]"})
        name.Replace(part, "");
    for (const char sign : std::string_view("/\\?"))
        name.Replace(sign, '_');
    Visit(
        name, [&] { CHECK(Frame().ExecuteCommandString(url, 0)); }, [&] { return FindPanes(); });
}

void CTour::StandByForDialogs()
{
    WhenModal([this](CWnd& topmost) {
        if (m_isOver)
            return static_cast<void>(CWnd::GetInnermostModal()->PostMessage(WM_COMMAND, IDOK));
        StandByForDialogs();  // closing one may open another
        CWnd* const modal = CWnd::GetInnermostModal();
        OnModal(modal ? *modal : topmost);
    });
}

void CTour::OnModal(CWnd& window)
{
    if (IsMessageBox(window)) {
        if (!FindPaintedText(window, "?"))  // the sign of what a command asks before it begins
            FAIL_CHECK(m_stop, ": unexpected message: ", AllTexts(window));
    } else if (auto* sheet = dynamic_cast<CPropertySheet*>(&window); sheet && !sheet->IsWizard()) {
        for (int page = 0; page < sheet->GetPageCount(); ++page) {
            CHECK(sheet->SetActivePage(page));
            LookAt(window, m_stop + "-" + std::to_string(page));
        }
    } else
        LookAt(window, m_stop);
    Close(window);
}

void CTour::LookAt(CWnd& window, cstr name)
{
    const HWND handle = window.m_hWnd;  // a notice may go by itself
    const auto isDone = [&] {
        CWnd* const still = CWnd::FromHandle(handle);
        return !still || IsFilled(still) || (!FindShown<CEdit>(*still).empty() && !AllTexts(*still).empty());
    };
    if (!WaitUntil(isDone))
        FAIL_CHECK(name, ": ", Describe(&window));
    if (CWnd::FromHandle(handle))
        KeepPicture(window, Format("%03d-", ++m_pictures) + name + "-window");
}

void CTour::Close(CWnd& window)
{
    const HWND handle = window.m_hWnd;
    if (dynamic_cast<CDialog*>(&window))
        window.SendMessage(WM_COMMAND, IDCANCEL);
    else
        window.SendMessage(WM_CLOSE);
    // Whoever stays open would keep the tour waiting for ever.
    PostCall(handle, [handle, stop = m_stop] {
        CWnd* const still = CWnd::FromHandle(handle);
        if (!still || still != CWnd::GetInnermostModal())
            return;
        FAIL_CHECK(stop, ": ", typeid(*still).name(), " does not close");
        still->EndModalLoop(IDCANCEL);
    });
}
