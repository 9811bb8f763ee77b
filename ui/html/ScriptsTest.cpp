// Tests that run scripts in the real web engine.
#include "app/settings/SysParam.h"
#include "modules/utility/Cipher.h"
#include "modules/utility/TextUtil.h"
#include "platform/controls/Edit.h"
#include "platform/core/Guarded.h"
#include "platform/core/ScopeExit.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/system/Clipboard.h"
#include "platform/testing/WindowTesting.h"
#include "platform/web/WebEngine.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/WinApp.h"
#include "platform/windows/internal/Input.h"
#include "platform/windows/internal/Loop.h"
#include "ui/html/HtmlExternal.h"
#include "ui/html/VELHtmlCtrl.h"

#include <csignal>
#include <doctest/doctest.h>
#include <fstream>
#include <future>
#include <httplib.h>
#include <sys/resource.h>

namespace {

// Drives a CVELHtmlCtrl with pages from small web servers on this machine and checks what the
// page, its server and the program notice of each other. ScriptedPage is the fixture of all the
// tests: its Show puts a text into a ScriptSite, navigates there and waits for the end of loading.
// What happens in the page comes back in three ways: as the colour of one pixel, which Shows waits
// for, as entries in told, which the program's callbacks append, or as requests, which Heard looks
// up in what the server has noted. The servers answer on threads of their own, so a site's html
// and heard are Guarded. Questions that a page raises are answered through the control's child
// window.
constexpr COLORREF BLUE = RGB(0, 0, 255), RED = RGB(255, 0, 0), GREEN = RGB(0, 255, 0);

// The web engine has no sandbox if the tests run as root. Must be set before the first test starts the engine.
const int withoutSandbox = setenv("QTWEBENGINE_DISABLE_SANDBOX", "1", 0);

// A web server that returns the given texts, and remembers all requests.
struct ScriptSite {
    // Registers one handler for all GET paths, then binds and starts to listen, in this order,
    // since url needs the port that binding yields. Tests add handlers of their own later: a
    // pre-routing handler is asked before this one, and a request that it handles, like one that a
    // Post handler answers, leaves no trace in heard unless that handler writes one.
    ScriptSite()
    {
        // In seconds. A connection that is kept alive occupies one of the server's limited worker
        // threads while it idles, so a short time frees workers for the next requests.
        http.set_keep_alive_timeout(1);
        http.Get("/.*", [this](const httplib::Request& request, httplib::Response& response) {
            // Notes the target with its query and then the values of the headers, not their names.
            // So a search for "Key=secret" succeeds because that text is the value of the Cookie
            // header. The note is made before the delay below: a test can learn that /late was
            // asked for while its answer is still outstanding.
            heard.With([&](CString& all) {
                all += request.target;
                for (const auto& [name, value] : request.headers)
                    all += " " + value;
            });
            // Leaves 300 ms in which a request is on its way and the page before still shows;
            // tests use them to interrupt a load or to compete with it.
            if (request.path == "/late")
                std::this_thread::sleep_for(std::chrono::milliseconds(300));
            // The parameter arrives decoded: "/to?url=/file%3F2" redirects to "/file?2". The early
            // return leaves out the content, since the redirect is the whole answer.
            if (request.path == "/to")
                return response.set_redirect(request.get_param_value("url"));
            // The header in the next line goes out with each of these answers, but it asks a
            // browser for a password only together with the 401 of "/refused".
            response.status = request.path == "/missing" ? 404 : request.path == "/refused" ? 401 : 200;
            response.set_header("WWW-Authenticate", "Basic realm=members");
            // The text is read anew for each request and is the same for all paths. That is why
            // pages that need several roles tell them apart by location.pathname, and why a test
            // can exchange the text between two loads. A binary content type makes the engine
            // treat the answer as a file instead of a page: for "/file" with any query, and for
            // any path with a parameter "csv".
            response.set_content(html.Get(), request.path == "/file" || request.has_param("csv")
                                                 ? "application/octet-stream"
                                                 : "text/html; charset=utf-8");
        });
        url = fmt::format("http://127.0.0.1:{}", http.bind_to_any_port("127.0.0.1"));
        // listen_after_bind blocks until the server is stopped, hence a thread of its own.
        serving = std::jthread([this] { http.listen_after_bind(); });
        // A site can be destroyed right after its construction, as the temporary one in a later
        // test is. Waiting here makes sure that the destructor's stop meets a server that runs
        // already.
        while (!http.is_running())
            std::this_thread::yield();
    }
    // The thread is joined only after this body, when the members are destroyed. Without the stop,
    // listen_after_bind would not return and the join would wait for ever.
    ~ScriptSite() { http.stop(); }

    // Searches a copy, so a request that comes in meanwhile is seen at the next call. The notes
    // pile up over a whole test; one that asks about a later moment has to empty them first with
    // heard.Exchange("").
    bool Heard(cstr text) { return heard.Get().Contains(text); }

    httplib::Server http;
    // Shared between the test and the server's threads. The handlers read html and append to heard
    // while the test may be exchanging either.
    Guarded<CString> html, heard;
    CString url;
    // Must stay the last member: members go in reverse order, so the thread is joined while http,
    // html and heard, which its handlers use, still exist.
    std::jthread serving;
};

// Reads the kernel's list of the children that the main thread of the process has started, as
// numbers between blanks. For a process that has gone the file can't be opened, the iterator is at
// its end at once, and the result is empty.
std::vector<pid_t> ChildrenOf(pid_t process)
{
    std::ifstream list(fmt::format("/proc/{0}/task/{0}/children", process));
    return {std::istream_iterator<pid_t>(list), {}};
}

// Finds the engine among the direct children of the test program by the name of its executable,
// not by its title. The order of the kernel's list is kept, so two results can be compared with ==
// to see that no engine has ended or been replaced between two calls.
std::vector<pid_t> WebEngineProcesses()
{
    std::vector<pid_t> engines = ChildrenOf(getpid());
    std::erase_if(engines, [](pid_t child) {
        return std::filesystem::read_symlink(fmt::format("/proc/{}/exe", child)).filename() != "velWebEngine";
    });
    return engines;
}

// The window around the control and, as its CHtmlExternal, the program that a page's "external"
// object reaches. Pages of home may call the program and get the session's cookie; stranger serves
// pages that run scripts as well but get neither. A second window has to be set up by the test
// itself.
struct ScriptedPage : CTestWindow, CHtmlExternal {
    ScriptedPage()
        : CTestWindow({480, 320})
    {
        AllowWebEngine(true);
        html.Create(WS_CHILD | WS_VISIBLE, GetClientRect(), this, 1);
        // Names the one server whose pages may call the program. Tests pass the same address to
        // further controls, and an empty text takes the right away again.
        html.AllowScripts(home.url);
        html.SetHtmlExternal(this);
        html.SetNoticeParent(true);
        // The address is noted before the file is moved into offered, since the move leaves the
        // parameter empty. An offered file thus appears twice: as the last entry of told and as an
        // object that the test can follow, move or give up.
        html.m_onFile = [this](std::shared_ptr<CWebFile> file) {
            told.push_back(file->GetUrl());
            offered = std::move(file);
        };
        // The word "secret" is what the tests look for at other servers: if it turns up there, the
        // session's cookie has leaked out of home.
        SetWebSessionCookies(home.url, {{"Key", "secret"}});
    }

    // The text is exchanged before the navigation, or the server could still answer with the one
    // before. On return the page has been loaded, but it need not have been painted, so tests
    // follow with Shows before they click. A failure here ends the test, since nothing after it
    // would mean anything.
    void Show(ScriptSite& site, cstr text)
    {
        site.html.Exchange(text);
        html.Navigate(site.url + "/");
        REQUIRE(PumpUntil([&] { return !html.IsLoading(); }));
        REQUIRE(html.RunsScripts());
    }
    // Looks again and again at the pixel (300, 200) and compares exactly. So the test pages keep
    // their buttons and fields at the upper left, leave that point to the ground of the page and
    // use full colours. A colour that shows already is accepted at once: to see a change, the page
    // before must have had another colour.
    bool Shows(COLORREF color)
    {
        return PumpUntil([&] { return GetShownColor(html, {300, 200}) == color; });
    }
    void ClickInNewPage(CPoint point)
    {
        // A condition that is never true turns RunLoopUntil into a pause in which the window still
        // handles its messages. Other tests pause in the same way.
        std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));  // the user must aim first
        Click(html, point);
    }
    // Compares the last entry only. Entries before it do no harm, but one that follows at once
    // hides the awaited one, and an equal entry left from an earlier step passes without waiting;
    // tests therefore see to it that the last entry differs before they act.
    bool IsTold(cstr text)
    {
        return PumpUntil([&] { return !told.empty() && told.back() == text; });
    }

    // Answers a call from a page with a text that contains the argument, so a test sees that the
    // argument went in and the result came back. The other three only append to told, where a test
    // can't tell which of them was called.
    CString GetValue(cstr name) override { return "value of " + name; }
    void OnWriteLog(cstr text) override { told.push_back(text); }
    void OpenUrl(cstr url) override { told.push_back(url); }
    void ShowSymbolMenu(cstr symbol) override { told.push_back(symbol); }

    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        // The parameter points to a text, which becomes a CString in told right here, while the
        // message is being handled. The message then goes on to the base class as well.
        if (message == CVELHtmlCtrl::WM_HTML_EVENT_CLICKED || message == CVELHtmlCtrl::WM_HTML_LINK_CLICKED)
            told.push_back(reinterpret_cast<const char*>(wParam));
        return CTestWindow::WindowProc(message, wParam, lParam);
    }

    // Declared before html, so the servers outlive the control that may still be loading from them
    // when the fixture goes.
    ScriptSite home, stranger;
    CVELHtmlCtrl html;
    std::vector<CString> told;
    // Keeps the file alive. A test that resets it gives up the wish for the file, which ends a
    // transfer that is still running.
    std::shared_ptr<CWebFile> offered;
};

// Returns the colour at the top of the paper that PrepareForPaper has made. Its pictures change a full one a little.
COLORREF ColorOnPaper(const CWebViewHost& html, int left = 0)
{
    CBitmapDC paper({400, 200});
    // Copies a part of 400 by 200 units from the prepared sheet, beginning at left, onto a bitmap
    // of the same size. The pixel in its middle is then the point (left + 200, 100) of the page:
    // with left = 300 it is (500, 100). PrepareForPaper has to succeed before.
    html.PrintPart(paper, {left, 0, left + 400, 200}, {0, 0});
    const COLORREF color = paper.GetBitmap().GetPixel({200, 100});
    // Rounds each part to 0 or 255, so a printed (3, 2, 250) counts as BLUE and compares equal to
    // the constant.
    const auto full = [](int part) { return part < 128 ? 0 : 255; };
    return RGB(full(GetRValue(color)), full(GetGValue(color)), full(GetBValue(color)));
}

// A picture of 400 by 250 covers both points that the tests look at, (300, 200) on the screen and
// (200, 100) on paper, also with the usual margin of a page. The markup has no quotes, so it can
// be put into a srcdoc attribute of either kind or into a script's template text.
CString Picture(cstr color)
{
    return "<svg width=400 height=250><rect width=400 height=250 fill=" + color + "></svg>";
}

}  // namespace

TEST_CASE_FIXTURE(ScriptedPage, "a trusted page calls the program, is called, and repaints by itself")
{
    Show(
        home,
        "<title>題</title><body bgcolor=#ff0000><script>external.OnWriteLog(external.GetValue('甲') + document.cookie);"
        "function Dye(color, text) { document.body.bgColor = color; external.OnWriteLog(text); }</script>");
    // An exact match, although the page has appended document.cookie: that was empty. The next
    // check shows that the server did get the cookie, so it is kept from scripts rather than
    // missing.
    CHECK(IsTold("value of 甲"));
    CHECK(home.Heard("Key=secret"));
    CHECK(html.GetTitle() == "題");
    CHECK(Shows(RGB(255, 0, 0)));
    bool isRepainted = false;
    // Watches for WM_PAINT at the control itself, so the test learns that the change in the page
    // has led to a repaint without any input from the user.
    const CMessageObserver paints(WM_PAINT, [&](const MSG& paint) { isRepainted |= paint.hwnd == html.GetSafeHwnd(); });
    // The second argument has a quote, a closing bracket, the end of a script element and a line
    // break. Each could end the code early if the arguments were pasted into it as they are; the
    // page must get the text back unchanged.
    CHECK(html.FireEvent("Dye", {"#0000ff", "'\");</script>\n"}));
    CHECK(IsTold("'\");</script>\n"));
    CHECK(PumpUntil([&] { return isRepainted; }));
    CHECK(Shows(RGB(0, 0, 255)));
    // The first parameter has to be the name of a function. A text that would run as code is
    // refused.
    CHECK_FALSE(html.FireEvent("alert(1)//"));
}

TEST_CASE_FIXTURE(ScriptedPage, "a page that keeps calling the program goes on when the mouse rests")
{
    Show(
        home,
        "<p>text<script>setInterval(() => { for (let i = 0; i < 9; ++i) external.OnWriteLog('called'); }, 1)</script>");
    // Each round empties told and then needs 51 new calls. With nine calls from a timer of one
    // millisecond that is quick, unless the fifty moves of the mouse have brought the exchange
    // between page and program to a halt.
    for (int round = 0; round < 30; ++round) {
        for (int move = 0; move < 50; ++move)
            MoveMouse(html, {move, 20});
        told.clear();
        REQUIRE(PumpUntil([&] { return told.size() > 50; }));
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "a new session's first page comes, with its own key and nothing of the session before")
{
    home.html.Exchange("<script>external.OnWriteLog(localStorage.seen || 'new'); localStorage.seen = 'seen';</script>");
    for (const CString key : {"first", "second"}) {
        CAPTURE(key);
        // The cookie has to be set after the session is forgotten, since it belongs to the new
        // one. The page reports "new" only if localStorage is empty, so the second round fails if
        // anything of the first is left; "seen" on the next page then proves that storage does
        // work within a session.
        ForgetWebSession();
        SetWebSessionCookies(home.url, {{"Key", key}});
        html.Navigate(home.url + "/late");
        CHECK(IsTold("new"));
        html.Navigate(home.url + "/next");
        CHECK(IsTold("seen"));
        CHECK(home.Heard("Key=" + key));
    }

    stranger.html.Exchange("<body bgcolor=#ff0000>");
    html.Load({stranger.url + "/late", "Token: of the last user"});
    // At this moment the server has noted the request but holds its answer back for 300 ms. The
    // session ends in between. The page must still come, but without the header: heard is emptied
    // after the end of the session, so the last check sees what was sent for the new one alone.
    REQUIRE(PumpUntil([&] { return stranger.Heard("of the last user"); }));
    ForgetWebSession();
    stranger.heard.Exchange("");
    CHECK(Shows(RGB(255, 0, 0)));
    CHECK_FALSE(stranger.Heard("of the last user"));
}

TEST_CASE_FIXTURE(ScriptedPage, "a site's login stays when its page is left, but not over a log-out")
{
    const auto isLoggedIn = [&] {
        stranger.heard.Exchange("");
        // The next page follows at once, as it does after a login.
        Show(stranger, "<script>if (location.pathname == '/next') setTimeout(() => fetch('/done'), 300);"
                       "else fetch('/kept?' + [localStorage.login, sessionStorage.login]).then(() => {"
                       "document.cookie = localStorage.login = sessionStorage.login = 'login=yes';"
                       "location = '/next'; })</script>");
        // The request for "/done" comes 300 ms after the second page has opened. By then the first
        // page has reported what it found in its storages, written its login to all three places
        // and led on.
        REQUIRE(PumpUntil([&] { return stranger.Heard("/done"); }));
        const CString heard = stranger.heard.Get();
        const bool isKept = heard.Contains("/kept?login=yes,login=yes");
        // What was heard before "/kept" is the request for the first page with its headers. Its
        // cookie must tell the same as the two storages: either all three have kept the login, or
        // none has.
        CHECK(heard.Left(heard.Find("/kept")).Contains("login=yes") == isKept);
        return isKept;
    };
    // The calls go through the life of a login: nothing at first, kept after a visit to another
    // site, gone after the log-out. The window itself must say that nobody is logged in before the
    // last visit begins.
    CHECK_FALSE(isLoggedIn());
    Show(home, "");
    CHECK_FALSE(home.Heard("login"));
    CHECK(isLoggedIn());
    CHECK_FALSE(stranger.Heard("secret"));
    ForgetWebSession();
    CHECK(PumpUntil([&] { return ShowsText(html, "未登入"); }));
    CHECK_FALSE(isLoggedIn());
}

TEST_CASE_FIXTURE(ScriptedPage, "a page whose process is killed or that never answers says so, and can be loaded again")
{
    Show(home, "<body bgcolor=#ff0000>");
    for (const pid_t engine : WebEngineProcesses())
        kill(engine, SIGKILL);
    CHECK(PumpUntil([&] { return ShowsText(html, "網頁沒有回應"); }));
    // The endless loop starts from a timer after onload. So the page counts as loaded first, and
    // what follows comes from a page that has stopped answering, not from one that never arrived.
    home.html.Exchange("<script>onload = () => setTimeout(() => { for (;;); })</script>");
    REQUIRE(ClickText(html, "重新整理"));
    // RunsScripts is asked as well, since the text alone could be left over from the killed
    // process: only a page that was really loaded again runs scripts.
    CHECK(PumpUntil([&] { return html.RunsScripts() && ShowsText(html, "網頁沒有回應"); }));
    Show(home, "<body bgcolor=#00ff00>");
    CHECK(Shows(RGB(0, 255, 0)));
}

TEST_CASE_FIXTURE(ScriptedPage, "a page that waits for the user holds up no other page of its server")
{
    CVELHtmlCtrl other;
    other.Create(WS_CHILD | WS_VISIBLE, GetClientRect(), this, 2);
    other.AllowScripts(home.url);
    home.html.Exchange("<script>alert('waits')</script>");
    other.Navigate(home.url);
    REQUIRE(PumpUntil([&] { return ShowsText(other, "waits"); }));
    // An alert halts the scripts of its page until it is answered. Here the one in the other
    // window is left open on purpose; if the page in this window shared its wait, its red would
    // not come.
    Show(home, "<body bgcolor=#ff0000>");
    CHECK(Shows(RGB(255, 0, 0)));
}

TEST_CASE_FIXTURE(ScriptedPage, "where pages count on paper, one that can be dark follows the program's colours")
{
    html.CountOnPaper();
    ApplyTheme(Theme::ForStyle(ThemeStyle::Black));
    Show(stranger, "<p>written in black");
    // This page doesn't say that it can be dark, so it keeps a white ground even while the program
    // is black; its text in the default colour stays legible.
    CHECK(Shows(RGB(255, 255, 255)));
    // With the meta element the page leaves its colours to the reader's scheme. Its ground must
    // then be exactly that of the theme, also after a change while the page is open, for the loop
    // doesn't load it again.
    Show(stranger, "<!DOCTYPE html><meta name=color-scheme content='light dark'><p>can be dark");
    for (const ThemeStyle style : {ThemeStyle::Black, ThemeStyle::Blue}) {
        ApplyTheme(Theme::ForStyle(style));
        CHECK(Shows(GetTheme().ground));
    }
    Show(stranger, "<!DOCTYPE html><meta name=color-scheme content='light dark'>"
                   "<div style='height: 600px; background: var(--price-down)'>");
    CHECK(Shows(GetTheme().down));
    // Turns round which colour means a rise, until the end of the test. The page keeps asking for
    // --price-down and must now show the colour that the theme calls up. Applying the same theme
    // again is what carries the new setting into the page.
    const ScopedValue scheme(GetSysParam().UpDownColors, SysParamValues::UpDownScheme::GreenUp);
    ApplyTheme(GetTheme());
    CHECK(Shows(GetTheme().up));
}

TEST_CASE_FIXTURE(ScriptedPage, "the user's keys fill a form, and links and files are only offered")
{
    Show(home,
         "<body bgcolor=#ff0000 style='margin:0' oncopy='external.OnWriteLog(\"copied\")'><style>input, a { display: "
         "block; height: 40px; width: 200px; }</style>"
         "<input list=words oninput='external.OnWriteLog(value)'><datalist id=words><option>aB1x<option>aB2</datalist>"
         "<a href=KeloEvent>2330.TW</a><a href=/next>next</a><a download href='data:,x'>made by the page</a>"
         "<input type=date><a href='mailto:help@bank.example'>mail</a>");
    // The fields and links are blocks of 40 pixels, one below the other: the clicks at 20, 65,
    // 105, 145, 180 and 225 meet the text field, the symbol, the plain link, the download, the
    // date and the mail address.
    REQUIRE(Shows(RGB(255, 0, 0)));
    CHECK_FALSE(html.IsEditing());
    Click(html, {20, 20});
    REQUIRE(PumpUntil([&] { return html.IsEditing(); }));
    TypeText("aB1x");
    PressKey(VK_BACK);
    TypeText("台");
    // Four letters are typed, the x is taken back and one Chinese letter follows, so the value
    // runs through "aB1x" and "aB1" to "aB1台". The last oninput reports the whole value.
    CHECK(IsTold("aB1台"));
    PressKey('A', WithControl);
    html.Copy();
    CHECK(IsTold("copied"));
    // The page hears of the copy before the text has reached the clipboard, so the event alone
    // would be too early a moment to replace the text in the next line.
    REQUIRE(PumpUntil([] { return GetClipboardText() == "aB1台"; }));
    SetClipboardText("pasted");
    // All of the field's text is still marked from Ctrl+A, so the pasted text replaces it: the
    // value is "pasted", not "aB1台pasted". The entry also separates the two "copied", without
    // which the last check of this group would pass on the first one.
    PressKey(VK_INSERT, WithShift);
    CHECK(IsTold("pasted"));
    PressKey('A', WithControl);
    PressKey(VK_INSERT, WithControl);
    CHECK(IsTold("copied"));

    // The field's list of words lies over the link until the engine has closed it.
    REQUIRE(PumpUntil([&] { return GetShownColor(html, {150, 65}) == RGB(255, 0, 0); }));
    Click(html, {20, 65});
    CHECK(IsTold("2330.TW"));
    Click(html, {20, 105});
    CHECK(IsTold(home.url + "/next"));
    Click(html, {20, 145});
    CHECK(IsTold("data:,x"));
    REQUIRE(PumpUntil([&] { return !html.IsEditing(); }));  // the keys are the page's until it has answered the press
    Click(html, {20, 180});
    CHECK(PumpUntil([&] { return html.IsEditing(); }));
    Click(html, {20, 225});
    CHECK(IsTold("mailto:help@bank.example"));
    html.Navigate(home.url + "/file");
    CHECK(IsTold(home.url + "/file"));
    // The file is known by the address to which the redirect has led, not by the one that was
    // asked for: the server turns "%3F" back into a question mark.
    html.Navigate(home.url + "/to?url=/file%3F2");
    CHECK(IsTold(home.url + "/file?2"));

    html.Navigate(home.url + "/missing");
    // The number isn't in the text of the page that the server sends along, so it comes from the
    // control's own message.
    CHECK(PumpUntil([&] { return ShowsText(html, "404"); }));
}

TEST_CASE_FIXTURE(ScriptedPage, "a page shows its list, and a colour field does not take the next click")
{
    Show(home,
         "<body bgcolor=#ff0000 style='margin:0'>"
         "<style>select, input, a { display: block; height: 40px; width: 200px; }</style>"
         "<select style='margin-bottom:80px' onchange='external.OnWriteLog(value)'><option>one<option>two</select>"
         "<input type=color><a href=KeloEvent>2330.TW</a>");
    REQUIRE(Shows(RGB(255, 0, 0)));
    Click(html, {20, 20});
    // The list opens over the empty 80 pixels below its field, where the red ground shows while it
    // is closed. The pixel (190, 66) thus tells open from closed, and a click at that height meets
    // the second entry.
    REQUIRE(PumpUntil([&] { return GetShownColor(html, {190, 66}) != RGB(255, 0, 0); }));
    Click(html, {20, 66});
    CHECK(IsTold("two"));
    CHECK(PumpUntil([&] { return GetShownColor(html, {190, 66}) == RGB(255, 0, 0); }));

    // Opens the colour field, which spans 120 to 160. The click right after it, at 180, is meant
    // for the link below and must arrive there instead of being spent on closing a chooser.
    Click(html, {20, 140});
    Click(html, {20, 180});
    CHECK(IsTold("2330.TW"));
}

TEST_CASE_FIXTURE(ScriptedPage,
                  "a long list has room beside its field, which closes it again, and shows all its entries")
{
    Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><select style='margin-top:100px; height:40px; width:200px'"
                   "onchange='document.body.bgColor = value'><script>for (let bank = 0; bank < 80; ++bank)"
                   "document.write(`<option value=${bank == 79 ? 'lime' : 'blue'}>bank ${bank}`)</script>");
    REQUIRE(Shows(RED));
    // The field spans 100 to 140, so a list that opens downwards covers this point. Its entries
    // hide the red ground.
    const auto isOpen = [&] { return GetShownColor(html, {100, 250}) != RED; };
    ClickInNewPage({100, 120});
    REQUIRE(PumpUntil(isOpen));
    // A second click on the field closes the list without a choice: if it had chosen an entry, the
    // ground would be blue or lime.
    Click(html, {100, 120});
    REQUIRE(PumpUntil([&] { return !isOpen(); }));
    CHECK(Shows(RED));
    Click(html, {100, 120});
    REQUIRE(PumpUntil(isOpen));
    // Turns the wheel far enough for all 80 entries. The pause lets the list come to rest, and the
    // click close to the lower edge of the window then has to meet the last one, the only one
    // whose value is lime. A list that ran out below the window would give blue.
    TurnWheel(html, {100, 200}, -100);
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
    Click(html, {100, 310});
    CHECK(Shows(GREEN));
}

TEST_CASE_FIXTURE(ScriptedPage, "a letter that is typed at a list stays out of the field before it")
{
    Show(home, "<body bgcolor=#ff0000 style='margin:0' onclick='external.OnWriteLog(field.value)'>"
               "<input id=field style='height:60px'><select><option>one</select>");
    REQUIRE(Shows(RED));
    Click(html, {20, 20});
    REQUIRE(IsTold(""));
    TypeText("a");
    PressKey(VK_TAB);
    // Gives the list time to take over the keys after Tab. The letter that is typed next belongs
    // to the list; if it still reached the field, the click on the ground would report "a預".
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(300));
    TypeText("預");
    Click(html, {300, 200});
    CHECK(IsTold("a"));
}

TEST_CASE_FIXTURE(ScriptedPage, "keys stay with a page that has not answered a press yet")
{
    Show(home, "<body bgcolor=#ff0000 style='margin:0'><p>text</p><input style='height:60px' "
               "oninput='external.OnWriteLog(value)'>"
               "<script>function Work() { for (const end = Date.now() + 500; Date.now() < end;); }</script>");
    REQUIRE(Shows(RGB(255, 0, 0)));
    // Keeps the page's script busy for half a second, so the click that follows can't be answered
    // before that. The control must already hold that the field is being edited, or the program
    // would take the first letters as its own shortcuts; hence a plain CHECK without waiting.
    html.FireEvent("Work");
    Click(html, {20, 80});
    CHECK(html.IsEditing());
    TypeText("secret");
    CHECK(IsTold("secret"));
    Click(html, {300, 200});
    CHECK(PumpUntil([&] { return !html.IsEditing(); }));
}

TEST_CASE_FIXTURE(ScriptedPage, "a page shows what its server says with a refusal, and gets no password")
{
    for (const auto& [path, color] : {std::pair{"/refused", BLUE}, {"/missing", GREEN}}) {
        stranger.html.Exchange(color == BLUE ? "<body bgcolor=blue>no" : "<body bgcolor=lime>no");
        html.Navigate(stranger.url + path);
        CHECK(Shows(color));
    }
    // A login of this kind would be sent in a header whose value begins with "Basic". The server's
    // own demand isn't among the notes, since only what comes in is noted.
    CHECK_FALSE(stranger.Heard("Basic"));
    // With an empty text the server says nothing itself, and the control has to fill in with its
    // message.
    stranger.html.Exchange("");
    html.Navigate(stranger.url + "/missing");
    CHECK(PumpUntil([&] { return ShowsText(html, "404"); }));
}

TEST_CASE_FIXTURE(ScriptedPage, "a hostile page gets no key, no call and no file, and cannot hold the client up")
{
    // Collects four results in one request. Without a click, window.open gives null; the two
    // prompts, named like functions of the program, must reach the user as mere questions, and the
    // first gives null when it is cancelled; the cookie is empty; the local file is refused. That
    // makes "null,null,,refused".
    const CString hostile = R"(<a id=a href='http://127.0.0.1:1/'></a><script>
        const answer = window.open('http://127.0.0.1:1/') + ',' + prompt('GetValue', '["x"]');
        prompt('OnWriteLog', '["called"]');
        fetch('file:///etc/passwd').then(() => 'read', () => 'refused')
            .then(file => fetch('/report?' + answer + ',' + document.cookie + ',' + file)).then(() => a.click());</script>)";
    stranger.html.Exchange(hostile);
    // The program's header goes to home, which redirects to the stranger. The later check for
    // "secret" shows that the header didn't go along.
    html.Load({home.url + "/to?url=" + stranger.url, "Header-Key: secret"});
    for (const cstr name : {"GetValue", "OnWriteLog"}) {  // the user is asked, not the program
        REQUIRE(PumpUntil([&] { return ShowsText(html, name); }));
        // The question is a child window of the control with buttons of its own. Cancel is the
        // answer whose result, null, the report has to show.
        Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDCANCEL));
    }
    REQUIRE(PumpUntil([&] { return stranger.Heard("/report"); }));
    CHECK(stranger.Heard("/report?null,null,,refused"));
    CHECK_FALSE(html.FireEvent("OnQuote"));

    Show(home, "<iframe src='" + stranger.url + "'></iframe><img src='" + stranger.url + "/picture'>");
    CHECK_FALSE(stranger.Heard("secret"));

    // Without a server that may call the program, home is treated as any other site: the same page
    // is loaded again, and now its request must come without the cookie.
    html.AllowScripts("");
    home.heard.Exchange("");
    Show(home, "");
    CHECK_FALSE(home.Heard("secret"));
    html.AllowScripts(home.url);

    // A page that is still loading asks for a file by itself.
    stranger.html.Exchange("<img src=/late><script>setTimeout(() => location = '/file', 100);</script>");
    html.Navigate(stranger.url);
    REQUIRE(PumpUntil([&] { return stranger.Heard("/file"); }));

    stranger.html.Exchange("<script>onload = () => setTimeout(() => { for (;;) alert(1); });</script>");
    html.Navigate(stranger.url);
    REQUIRE(PumpUntil([&] { return !html.IsLoading(); }));
    // Looks back over the whole test: neither a call, a link nor a file has reached the program,
    // also not the file that the page asked for while it was loading. The endless alerts are still
    // going on; the next Show must get past them.
    CHECK(told.empty());
    Show(home, "<body bgcolor=#00ff00>");
    CHECK(Shows(RGB(0, 255, 0)));
}

TEST_CASE_FIXTURE(ScriptedPage, "a trusted page opens windows and menus only for a click, one for each")
{
    Show(home, "<body bgcolor=#ff0000 style='margin:0'>"
               "<a href=KeloEvent style='display:block;width:80px;height:40px'>2330.TW</a>"
               "<button style='width:80px;height:40px' onclick=\""
               "['first', 'second'].map(external.OpenUrl); external.OnWriteLog('end')\">open</button>"
               "<script>external.OpenUrl('by itself'); document.links[0].click()</script>");
    // When the page shows, its script has already tried to open an address and to click its own
    // link. The exact list at the end proves that neither was told.
    REQUIRE(Shows(RGB(255, 0, 0)));
    RightClick(html, {20, 20});
    CHECK(IsTold("2330.TW"));
    // One press calls external.OpenUrl twice through map. Only "first" may pass, as a click is
    // good for one window; "end" shows that the script went on after the second call and that
    // writing the log needs no click of its own.
    Click(html, {20, 60});
    CHECK(IsTold("end"));
    CHECK(told == std::vector<CString>{"2330.TW", "first", "end"});
}

TEST_CASE_FIXTURE(ScriptedPage, "a page waits for the answer to its question, and takes no keys meanwhile")
{
    Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><button style='width:80px;height:40px' "
                   "onclick=\"document.body.bgColor = confirm('確定申購？') ? '#00ff00' : '#0000ff'\">申購");
    REQUIRE(Shows(RGB(255, 0, 0)));
    for (const auto& [answer, color] : {std::pair(IDNO, RGB(0, 0, 255)), {IDYES, RGB(0, 255, 0)}}) {
        Click(html, {20, 20});
        REQUIRE(PumpUntil([&] { return ShowsText(html, "確定申購？"); }));
        // Neither the page nor the question may take this key: a page that took it would press its
        // button again, and a question that took it would be answered before the test clicks.
        PressKey(VK_RETURN);
        CWnd* const question = html.GetWindow(GW_CHILD);
        CHECK(ShowsText(*question, "127.0.0.1"));
        Click(*question->GetDlgItem(answer));
        CHECK(Shows(color));
    }
    // The button has kept the focus, so with the question gone Enter presses it and the question
    // appears again. It is left open this time: the navigation that follows has to remove it.
    PressKey(VK_RETURN);  // the page has its keys back
    REQUIRE(PumpUntil([&] { return ShowsText(html, "確定申購？"); }));
    Show(stranger, "<body bgcolor=#ff0000>");
    CHECK(Shows(RGB(255, 0, 0)));
    CHECK_FALSE(ShowsText(html, "確定申購？"));
}

TEST_CASE_FIXTURE(ScriptedPage, "a page that asks for a text takes no keys from another window")
{
    Show(stranger, "<body bgcolor=#ff0000 onclick=\"setTimeout(() => {"
                   "document.body.bgColor = prompt('code?', '#ff0000') ?? '#0000ff'; }, 300)\">text");
    REQUIRE(Shows(RED));
    CEdit other;
    other.Create(WS_CHILD | WS_VISIBLE, {0, 0, 100, 20}, this, 2);
    for (const auto& [answer, key, color] : {std::tuple{"#00ff00", VK_RETURN, GREEN}, {"none", VK_ESCAPE, BLUE}}) {
        ClickInNewPage({300, 200});
        // Moves the keys away during the 300 ms that the page waits after its click. So the prompt
        // appears while the user is typing elsewhere, and the word must end up whole in the other
        // field.
        other.SetFocus();
        REQUIRE(PumpUntil([&] { return ShowsText(html, "code?"); }));
        // Empties what the first round has typed, otherwise the second would find the word twice.
        other.SetWindowText("");
        TypeText("secret");
        CHECK(other.GetWindowText() == "secret");
        html.SetFocus();
        {
            // Lets these letters count as typed for a picture from before the question. They must
            // not get into the answer: the page uses the answer as its colour, and "begun in the
            // page#00ff00" would not give green.
            const CSeenPicture typing(std::chrono::steady_clock::now(), std::chrono::steady_clock::now());
            TypeText("begun in the page");
        }
        TypeText(answer);
        // Enter gives the page the typed text instead of the offered "#ff0000". Escape gives null
        // whatever was typed, for which the page puts in "#0000ff".
        PressKey(key);
        CHECK(Shows(color));
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "a field that checks what was typed says so once, and has the keys then")
{
    Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><style>input { display: block; height: 40px }</style>"
                   "<input onblur=\"if (value != '10') { alert('At least 10'); focus(); }\">"
                   "<input onfocus=\"document.body.bgColor = '#00ff00'\">sum");
    REQUIRE(Shows(RGB(255, 0, 0)));
    Click(html, {20, 20});
    // The first field accepts "10" alone. Leaving it with "1" raises the message, and the page
    // then takes the focus back. The "0" that is typed after OK has to land in the first field and
    // complete the number, so that the next click passes to the second field, which turns the page
    // green.
    TypeText("1");
    Click(html, {20, 60});
    REQUIRE(PumpUntil([&] { return ShowsText(html, "At least 10"); }));
    Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDOK));
    TypeText("0");
    Click(html, {20, 60});
    CHECK(Shows(RGB(0, 255, 0)));
    CHECK_FALSE(ShowsText(html, "At least 10"));
}

TEST_CASE_FIXTURE(ScriptedPage, "a page lives on after the user has thought about its question for a while")
{
    // Lets the window run for whole seconds. It relies on PumpUntil having more patience than the
    // longest time asked for here, eleven seconds.
    const auto wait = [](int seconds) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
        REQUIRE(PumpUntil([&] { return std::chrono::steady_clock::now() > end; }));
    };
    Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><button style='width:80px;height:40px' "
                   "onclick=\"if (confirm('Sure?')) window.open('/code')\">pay");
    REQUIRE(Shows(RGB(255, 0, 0)));
    Click(html, {20, 20});
    REQUIRE(PumpUntil([&] { return ShowsText(html, "Sure?"); }));
    // The script stands still inside confirm all the while, so a page that waits for the user must
    // not be taken for one that hangs. Afterwards window.open still has to work, though browsers
    // let the permission that a click gives run out after a few seconds.
    wait(11);
    Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDYES));
    CHECK(PumpUntil([&] { return stranger.Heard("/code"); }));
    wait(10);
    CHECK(Shows(RGB(255, 0, 0)));
}

TEST_CASE_FIXTURE(ScriptedPage, "a file comes with the login of its page, which stays")
{
    Show(stranger, "<body bgcolor=#ff0000><script>document.cookie = 'login=yes'</script>");
    html.Navigate(stranger.url + "/file");
    // The page's address and picture must stay as they are, since a file takes no place in the
    // window. The cookie that the script has set can reach the server only with a request after
    // the page's own.
    CHECK(IsTold(stranger.url + "/file"));
    CHECK(stranger.Heard("login=yes"));
    CHECK(Shows(RGB(255, 0, 0)));
    CHECK(html.GetUrl() == stranger.url + "/");

    // Browsers use about six connections to one server at a time, so sixty pictures of 300 ms each
    // need some three seconds. The file is therefore asked for while the page is still loading,
    // and must neither wait for ever nor break the page off.
    stranger.html.Exchange("<body bgcolor=#0000ff><script>for (let i = 0; i < 60; ++i)"
                           "document.write('<img src=/late?' + i + '>')</script>");
    html.Navigate(stranger.url + "/loading");
    REQUIRE(Shows(RGB(0, 0, 255)));
    html.Navigate(stranger.url + "/file?2");
    CHECK(IsTold(stranger.url + "/file?2"));
    CHECK(Shows(RGB(0, 0, 255)));

    Show(home, "");
    html.Navigate(home.url + "/file");
    CHECK(IsTold(home.url + "/file"));
    CHECK(html.GetUrl() == home.url + "/");

    Show(home, "<div style='height:600px;background:#00ff00'>");
    // The address differs from that of the page in its query alone. The answer is a file all the
    // same, so the page has to stay.
    html.Navigate(home.url + "/?csv");  // an export of the page
    CHECK(IsTold(home.url + "/?csv"));
    CHECK(Shows(RGB(0, 255, 0)));
}

TEST_CASE_FIXTURE(ScriptedPage, "a file that another window's page asks for never passes for one of the clicked page")
{
    CVELHtmlCtrl other;
    other.Create(WS_CHILD | WS_VISIBLE, {0, 0, 100, 100}, this, 2);
    other.AllowScripts(home.url);
    ScriptSite bank;
    const CString address = "http://bank.example" + GetSubstringAfter(bank.url, "127.0.0.1");
    // Three kinds of address: one of the server, one that exists in the page alone, and one that
    // carries its content. They reach the engine in different ways, and the last two don't tell
    // from their server which page has asked.
    for (const CString file : {"'/file'", "URL.createObjectURL(new Blob(['x']))", "'data:text/csv,x'"}) {
        CAPTURE(file);
        const CString script =
            "const ask = () => { const a = document.createElement('a'); a.download = 'x.csv'; a.href = " + file
            + "; a.click(); };";
        bank.html.Exchange("<body bgcolor=#ff0000><script>" + script + "document.onclick = ask</script>");
        html.Navigate(address);
        REQUIRE(Shows(RED));
        html.SetFocus();
        // Gives the bank's page a fresh press, but not one that asks for a file. The other page
        // then asks every 100 ms without any press. Only html has m_onFile here, so offered fills
        // exactly when a file of the other page is taken for the bank's.
        PressKey('A');
        stranger.html.Exchange("<body bgcolor=#0000ff><script>" + script + "setInterval(ask, 100)</script>");
        other.Navigate(stranger.url);
        REQUIRE(PumpUntil([&] { return GetShownColor(other, {90, 90}) == BLUE; }));
        std::ignore = RunLoopUntil([&] { return offered != nullptr; }, std::chrono::seconds(1));
        CHECK_FALSE(offered);
        // Ends the other page's requests, so the file that follows the click can only be the
        // bank's own.
        other.Navigate("about:blank");
        Click(html, {20, 20});
        CHECK(PumpUntil([&] { return offered != nullptr; }));
        offered.reset();
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "of two windows with one site, the one in which the user has asked for a file gets it")
{
    CVELHtmlCtrl other;
    other.Create(WS_CHILD | WS_VISIBLE, {0, 0, 100, 100}, this, 2);
    other.AllowScripts(home.url);
    bool isOfferedElsewhere = false;
    other.m_onFile = [&](const std::shared_ptr<CWebFile>&) { isOfferedElsewhere = true; };
    stranger.html.Exchange("<body bgcolor=#ff0000 style='margin:0'><style>a { display: block; height: 40px }</style>"
                           "<a href=/file>1</a><a download href='/file?2'>2</a>");
    other.Navigate(stranger.url);
    html.Navigate(stranger.url);
    REQUIRE(Shows(RED));
    REQUIRE(PumpUntil([&] { return GetShownColor(other, {90, 90}) == RED; }));
    for (const int y : {20, 60}) {
        // The other window has the same site, the same page and the more recent key, so neither
        // the address nor the last focus tells whose file it is. The click in html has to decide.
        // The rows at 20 and 60 are a plain link and one with the download attribute.
        other.SetFocus();
        PressKey('A');
        Click(html, {120, y});
        CHECK(PumpUntil([&] { return offered != nullptr || isOfferedElsewhere; }));
        CHECK_FALSE(isOfferedElsewhere);
        offered.reset();
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "a file that only the page can get comes with its content")
{
    // Sends the form's data back as an attachment. The content "year=2026" then proves that the
    // file was fetched by the original request with its data, not by a second one for the bare
    // address.
    stranger.http.Post("/report", [&](const httplib::Request& request, httplib::Response& response) {
        response.set_header("Content-Disposition", "attachment; filename=year.csv");
        response.set_content(request.body, "text/csv");
    });
    Show(stranger,
         "<body bgcolor=#ff0000 style='margin:0'><style>a, button { display: block; width: 200px; height: 40px; }"
         "</style><a download=made.csv href='data:text/csv,1'>made by the page</a>"
         "<form method=post target=_blank action=/report><input type=hidden name=year value=2026>"
         "<button type=button onclick='form.submit()'></button></form>"
         "<button onclick=\"window.open(window.URL.createObjectURL(new Blob(['2'], {type: 'text/csv'})))\"></button>"
         "<button onclick=\"const w = window.open(''); setTimeout(() => w.location = '/file?3', 500)\"></button>"
         "<button onclick=\"location = window.URL.createObjectURL(new Blob(['4'], {type: 'text/csv'}))\"></button>"
         "<button onclick=\"const [form] = document.forms; form.target = 'year'; window.open('', 'year'); "
         "form.submit()\"></button><button onclick=\"location = 'data:application/vnd.ms-excel,5'\">");
    // Comes after the page was loaded: from now on "/file?3" brings the text "3".
    stranger.html.Exchange("3");
    REQUIRE(Shows(RGB(255, 0, 0)));
    // One line for each row of the page: where to click, the expected name, or an empty text where
    // none is checked, and the content. The rows are 40 pixels high; the margin below the form
    // moves the later ones down, hence 115 after 60. The contents are all different but for the
    // form's, so a file from an earlier click would be noticed.
    for (const auto& [y, name, content] : {std::tuple(20, "made.csv", "1"),
                                           {60, "year.csv", "year=2026"},
                                           {115, "", "2"},
                                           {155, "", "3"},
                                           {195, "", "4"},
                                           {235, "year.csv", "year=2026"},
                                           {275, "", "5"}}) {
        CAPTURE(y);
        offered.reset();
        Click(html, {20, y});
        CHECK(PumpUntil([&] { return offered && (!*name || offered->GetName() == name); }));
        CHECK(Shows(RED));
        // Several of the buttons open a window or change the location first. None of this may
        // remain once it has turned out that a file came: no blank window, and no step back.
        CHECK_FALSE(html.CanGoBack());
        CHECK(PumpUntil([&] { return offered->GetPercent() == CWebFile::COMPLETE; }));
        // The file is moved away only when it is complete; its content is then read from the new
        // place.
        REQUIRE(offered->MoveTo(DataFolder() / "kept"));
        CHECK(*ReadFile(DataFolder() / "kept") == content);
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "a file comes beside the window that its click has opened")
{
    Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><iframe name=hidden hidden></iframe>"
                   "<form action=/file target=hidden><button type=button style='width:200px;height:40px'"
                   "onclick=\"window.open('/wait'); form.submit()\">");
    // Takes effect for "/wait". The one click opens this window and sends the form into a hidden
    // frame, and both results must arrive: the file at the program and the blue page on the
    // screen.
    stranger.html.Exchange("<body bgcolor=#0000ff>");
    REQUIRE(Shows(RED));
    ClickInNewPage({20, 20});
    CHECK(PumpUntil([&] { return offered != nullptr; }));
    CHECK(Shows(BLUE));
}

TEST_CASE_FIXTURE(ScriptedPage, "a page knows that the user has a mouse")
{
    // The rule applies only if the engine reports a pointer that can hover and aims precisely. A
    // site that tests for this would otherwise show its menus as for a touch screen.
    Show(stranger, "<style>@media (hover: hover) and (pointer: fine) { body { background: #00ff00 } }</style>menu");
    CHECK(Shows(GREEN));
}

TEST_CASE_FIXTURE(ScriptedPage, "a PDF shows in its frame, and is offered as a file on its own")
{
    // A document with a single page 200 points wide and 9 high. It leaves nearly the whole frame
    // empty, so the viewer's grey ground shows at the pixel where the tests look for it.
    const CString paper = "%PDF-1.4\n1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj\n"
                          "2 0 obj<</Type/Pages/Count 1/Kids[3 0 R]>>endobj\n"
                          "3 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 200 9]>>endobj\n"
                          "trailer<</Root 1 0 R>>";
    std::atomic<bool> isGiven = false;
    // Serves the papers ahead of the site's ordinary handler. "/once.pdf" is given one time:
    // exchange returns false for the first request and true from then on, when a page with
    // "expired" comes instead.
    stranger.http.set_pre_routing_handler([&](const httplib::Request& request, httplib::Response& response) {
        if (request.path == "/next")
            response.set_content("<body style='margin:0'>" + Picture("blue"), "text/html");
        if (!request.path.ends_with(".pdf"))
            return request.path == "/next" ? httplib::Server::HandlerResponse::Handled
                                           : httplib::Server::HandlerResponse::Unhandled;
        if (request.path == "/once.pdf" && isGiven.exchange(true))
            response.set_content("expired", "text/html");
        else
            response.set_content(paper, "application/pdf");
        return httplib::Server::HandlerResponse::Handled;
    });
    constexpr COLORREF besideThePaper = RGB(82, 86, 89);
    const CString content = "data:application/pdf;base64," + Base64Enc(paper);
    Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><iframe width=300 height=300 src='" + content + "'>");
    CHECK(PumpUntil([&] { return GetShownColor(html, {200, 200}) == besideThePaper; }));
    Click(html, {240, 260});
    CHECK(IsTold(content));
    // The first six letters of each entry serve as the closing tag: "iframe", "embed " and
    // "object".
    for (const CString& tag : std::vector<CString>{"iframe src", "embed src", "object type=application/pdf data"}) {
        CAPTURE(tag);
        told.clear();
        Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><" + tag + "=/a.pdf width=300 height=300></"
                           + tag.substr(0, 6) + ">" + Picture("blue")
                           + "<script>onclick = () => frames[0].print()</script>");
        CHECK(PumpUntil([&] { return GetShownColor(html, {200, 200}) == besideThePaper; }));
        // Showing the paper in its frame must not offer it as well. The clicks in the loop do
        // offer it, from the viewer's own button and from the page's call of print on the frame,
        // both times under the paper's address.
        CHECK(told.empty());
        for (const CPoint button : {CPoint(240, 260), CPoint(400, 20)}) {  // the frame's own, and the page's
            Click(html, button);
            CHECK(IsTold(stranger.url + "/a.pdf"));
            told.clear();
        }
        REQUIRE(html.PrepareForPaper());
        // The frame is 300 wide and the blue picture stands to its right. With 300 as the left
        // edge the point looked at is 500 across, inside the picture: the rest of the page is
        // printed although one frame holds a document of another kind.
        CHECK(ColorOnPaper(html, 300) == BLUE);
    }
    // Now the paper comes from another server, whose frame the page can't look into, and the
    // picture stands in a frame as well.
    const CString other = "http://other.example" + GetSubstringAfter(stranger.url, "127.0.0.1");
    Show(stranger, "<body style='margin:0'><iframe width=300 height=300 src=" + other
                       + "/a.pdf></iframe><iframe frameborder=0 width=450 height=300 srcdoc=\"" + Picture("blue")
                       + "\">");
    REQUIRE(html.PrepareForPaper());
    CHECK(ColorOnPaper(html, 300) == BLUE);
    // The engine prints a frameset well, but not a copy of it.
    Show(stranger, "<script>onload = () => setTimeout(() => frames[0].location = '/next', 1000)</script>"
                   "<frameset rows=*><frame src=/a.pdf>");
    // The blue page replaces the paper in the frameset after a second. Waiting for it makes sure
    // that the sheet is made from what the frame shows now.
    REQUIRE(Shows(BLUE));
    REQUIRE(html.PrepareForPaper());
    CHECK(ColorOnPaper(html) == BLUE);
    Show(stranger, "<body style='margin:0'><iframe width=300 height=300 src=/once.pdf></iframe>");
    CHECK(PumpUntil([&] { return GetShownColor(html, {200, 200}) == besideThePaper; }));
    Click(html, {240, 260});
    CHECK(IsTold(stranger.url + "/once.pdf"));
    // The viewer had the only copy: when the program asks the server again, it gets a page with
    // "expired". That must count as a failure, not be handed over as a paper.
    CHECK(PumpUntil([&] { return offered->GetPercent() == CWebFile::FAILED; }));
    html.Navigate(stranger.url + "/a.pdf");
    CHECK(IsTold(stranger.url + "/a.pdf"));
}

TEST_CASE_FIXTURE(ScriptedPage, "a PDF's text can be copied, also when a frame of the page before had the keys")
{
    const CString content =
        "data:application/pdf;base64,"
        + Base64Enc("%PDF-1.4\n1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj\n"
                    "2 0 obj<</Type/Pages/Count 1/Kids[3 0 R]>>endobj\n"
                    "3 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 150 90]/Contents 4 0 R/Resources"
                    "<</Font<</F<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>>>>>>>endobj\n"
                    "4 0 obj<</Length 32>>stream\nBT /F 60 Tf 20 20 Td (122) Tj ET\nendstream endobj\n"
                    "trailer<</Root 1 0 R>>");
    html.SetFocus();
    SetClipboardText("before");
    // The viewer doesn't tell when its text can be marked. So a slow machine gets further tries, each with both pages.
    for (std::chrono::milliseconds pause(200); pause.count() < 4000 && GetClipboardText() == "before"; pause *= 2) {
        Show(stranger, "<iframe srcdoc='<input autofocus>'></iframe>");
        // Gives the keys to the field in the frame, which the second page then replaces. The copy
        // below has to go to the viewer, not to the frame that had the keys before.
        ClickInNewPage({40, 30});
        REQUIRE(PumpUntil([&] { return html.IsEditing(); }));
        Show(stranger,
             "<body style='margin:0'><iframe frameborder=0 width=480 height=320 src='" + content + "'></iframe>");
        const auto rest = [&] { std::ignore = RunLoopUntil([] { return false; }, pause); };
        rest();
        // Draws the mouse over the large figures step by step, with a pause after each: the viewer
        // follows the movement in a process of its own and would miss marks that come all at once.
        // The pause doubles from 200 to 3200 ms, which makes five tries at most, and the first
        // that changes the clipboard ends the loop.
        PressMouse(html, {165, 125});
        rest();
        MoveMouse(html, {250, 125});
        rest();
        ReleaseMouse(html, {330, 125});
        rest();
        html.Copy();
        rest();
    }
    CHECK(GetClipboardText() != "before");
}

TEST_CASE_FIXTURE(ScriptedPage, "a click can bring several files, but not without end")
{
    Show(stranger, "<body bgcolor=#ff0000>text<script>onclick = () => { for (let i = 0; i < 12; ++i) {"
                   "const frame = document.createElement('iframe'); frame.src = '/file?' + i;"
                   "document.body.append(frame); } }</script>");
    REQUIRE(Shows(RED));
    Click(html, {20, 20});
    // The page asks for twelve files with one click, and ten are let through. The pause that
    // follows gives an eleventh the time to show up, without which the second count would say no
    // more than the first.
    CHECK(PumpUntil([&] { return told.size() == 10; }));
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
    CHECK(told.size() == 10);
}

TEST_CASE_FIXTURE(ScriptedPage, "a file that grows without end is stopped, and goes with who wanted it")
{
    std::atomic<int> blocks = 0;
    std::atomic<bool> isSending = false;
    stranger.http.Post("/endless", [&](const httplib::Request&, httplib::Response& response) {
        isSending = true;
        // Writes blocks of 1 MiB for as long as the other side takes them. The second function
        // runs when the transfer is over for whatever reason, so isSending falls when the engine
        // hangs up.
        response.set_chunked_content_provider(
            "application/octet-stream",
            [&](size_t, httplib::DataSink& sink) {
                ++blocks;
                return sink.write(std::string(1 << 20, 'x').data(), 1 << 20);
            },
            [&](bool) { isSending = false; });
    });
    const auto ask = [&] {
        Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><form method=post action=/endless>"
                       "<button style='width:200px;height:100px'>export");
        REQUIRE(Shows(RGB(255, 0, 0)));
        Click(html, {20, 20});
        REQUIRE(PumpUntil([&] { return offered != nullptr; }));
    };
    // Nothing may remain at either end: the server has stopped sending, and no file above 1 MiB
    // lies anywhere in the data folder. The check is made once while the file grows and must fail
    // then, which shows that it can find the file at all.
    const auto isGone = [&] {
        const std::filesystem::recursive_directory_iterator files(DataFolder());
        return !isSending && std::none_of(begin(files), end(files), [](const auto& file) {
            return file.is_regular_file() && file.file_size() > 1 << 20;
        });
    };
    ask();
    REQUIRE(PumpUntil([&] { return blocks > 50; }));
    CHECK_FALSE(isGone());
    // Gives the file up while more than 50 MiB are on their way. This alone has to stop the
    // transfer and remove what was written.
    offered.reset();
    CHECK(PumpUntil(isGone));

    // Forbids the engine's processes to write files beyond 32 MiB, which has the same effect as a
    // full disk. The server goes on without end, so the limit is reached for certain, and the file
    // must then report its failure although offered still holds it.
    constexpr rlimit littleRoom{32 << 20, 32 << 20};
    for (const pid_t engine : WebEngineProcesses())
        prlimit(engine, RLIMIT_FSIZE, &littleRoom, nullptr);
    ask();
    CHECK(PumpUntil([&] { return offered->GetPercent() == CWebFile::FAILED; }));
    CHECK(PumpUntil(isGone));
}

TEST_CASE_FIXTURE(ScriptedPage, "a file that breaks off is begun anew in its place")
{
    std::atomic<int> requests = 0;
    stranger.http.set_pre_routing_handler([&](const httplib::Request& request, httplib::Response& response) {
        if (request.path != "/statement")
            return httplib::Server::HandlerResponse::Unhandled;
        // Both answers announce 20,000 bytes. The first sends 5,000 and breaks off by returning
        // false; the second sends all. The pause in between gives the engine time to offer the
        // file before it learns of the end.
        const std::size_t sent = ++requests == 1 ? 5'000 : 20'000;
        response.set_content_provider(20'000, "text/csv", [sent](std::size_t, std::size_t, httplib::DataSink& sink) {
            sink.write(std::string(sent, 'x').data(), sent);
            std::this_thread::sleep_for(std::chrono::milliseconds(300));
            return sent == 20'000;
        });
        return httplib::Server::HandlerResponse::Handled;
    });
    Show(stranger, "<body bgcolor=#ff0000><a href=/statement style='font-size: 99px'>statement</a>");
    REQUIRE(Shows(RED));
    Click(html, {50, 50});
    REQUIRE(PumpUntil([&] { return offered != nullptr; }));
    // Holds on to the object from before the break. The same one has to become complete, so
    // whoever watches it needs to know nothing of the second request.
    const auto first = offered;
    bool hasFailed = false;
    // Catches a failure that is reported for a moment only, which a look at the final state would
    // miss.
    first->m_onChanged = [&] { hasFailed |= first->GetPercent() == CWebFile::FAILED; };
    CHECK(PumpUntil([&] { return first->GetPercent() == CWebFile::COMPLETE; }));
    CHECK_FALSE(hasFailed);
    CHECK(offered == first);
    CHECK(requests == 2);
}

TEST_CASE_FIXTURE(ScriptedPage, "a page gets the file that it asks the user for, but only for a click")
{
    const Path document = DataFolder() / "收據.txt";
    // The content of each file is a colour, which the page reads and paints. So the picture proves
    // which file has arrived, and that it could be read.
    REQUIRE(WriteFileAtomically(document, "#00ff00"));
    const Path other = DataFolder() / "other.txt";
    REQUIRE(WriteFileAtomically(other, "#0000ff"));
    // The second case opens its field twice for one click, by the label and by its script; one
    // list must come of it. The third gives two files in quotes, and the page reads the second, so
    // green also proves that their order was kept.
    const struct {
        CString control, answer;
    } cases[] = {
        {"<input type=file id=here onchange='files[0].text().then(Paint)'>", document.string()},
        {"<label id=here style='display:block' onclick='file.click()'>asks twice<input type=file id=file hidden "
         "onchange='files[0].text().then(Paint)'></label>",
         document.string()},
        {"<input type=file multiple id=here onchange='files[1].text().then(Paint)'>",
         "\"" + other.string() + "\" \"" + document.string() + "\""},
    };
    for (const auto& [control, answer] : cases) {
        CAPTURE(control);
        Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><style>#here { width: 200px; height: 99px }</style>"
                       "<script>function Paint(color) { document.body.bgColor = color; }</script>"
                           + control);
        REQUIRE(Shows(RED));
        // First the list is closed without a choice, which must leave the page red and still able
        // to ask again; then the file is chosen with the next click.
        for (const CString& given : {CString(), answer}) {
            bool isAsked = false;
            // Prepares for the next modal window: the function runs when it has opened, while the
            // click that caused it has not returned yet. The title must name the host that asks.
            WhenModal([&](CWnd& list) {
                isAsked = true;
                CHECK(list.GetWindowText() == "網頁 127.0.0.1 - 開啟舊檔");
                TypeText(given);
                PressKey(given.empty() ? VK_ESCAPE : VK_RETURN);
            });
            Click(html, {20, 20});
            REQUIRE(PumpUntil([&] { return isAsked; }));
            CHECK(Shows(given.empty() ? RED : GREEN));
        }
    }

    // The handler removes itself first, since here.click() raises a click of its own that would
    // start it again. The request comes 500 ms after the press, is still granted, and must not
    // hold the script up: the next statement turns the page green.
    Show(stranger, "<body bgcolor=#ff0000><input type=file id=here><script>onclick = () => { onclick = null;"
                   "setTimeout(() => { here.click(); document.body.bgColor = '#00ff00'; }, 500); };</script>");
    REQUIRE(Shows(RED));
    int lists = 0;
    const auto close = [&](CWnd&) {
        ++lists;
        PressKey(VK_ESCAPE);
    };
    // Registered twice because each one serves a single modal window. Should the page get a second
    // list, it is closed and counted instead of blocking the test.
    WhenModal(close);
    WhenModal(close);
    Click(html, {20, 20});
    REQUIRE(Shows(GREEN));
    REQUIRE(lists == 1);
    // Uses up the handler that is left over, so that it can't close a window of a later test.
    MessageBox(this, "for the second close");
}

TEST_CASE_FIXTURE(ScriptedPage, "a page leads to another server, a form with its data")
{
    ScriptSite bank;
    bank.http.Post("/pay", [&](const httplib::Request& request, httplib::Response& response) {
        // The ordinary handler notes GET requests alone; the body of a post has to be put where
        // Heard looks for it.
        bank.heard.Exchange(request.body);
        response.set_content("<body bgcolor=#0000ff>", "text/html");
    });
    // The script sends the form while the page is still loading. The end of loading that Show
    // waits for may already be that of the next server's page.
    Show(stranger, "<form method=post action='" + bank.url
                       + "/pay'><input name=sum value=12></form><script>document.forms[0].submit()</script>");
    CHECK(Shows(RGB(0, 0, 255)));
    CHECK(bank.Heard("sum=12"));
    CHECK(html.GetUrl() == bank.url + "/pay");

    stranger.html.Exchange("<body bgcolor=#00ff00>");
    Show(home, "<script>onload = () => setTimeout(() => location = '" + stranger.url + "', 300)</script>");
    CHECK(Shows(RGB(0, 255, 0)));
}

TEST_CASE_FIXTURE(ScriptedPage, "once the user has chosen another page, the one before leads nowhere")
{
    ScriptSite bank;
    bank.html.Exchange("<title>bank</title><body bgcolor=#0000ff>");
    Show(stranger, R"(<title>stranger</title><script>(async () => {
        while (!(await (await fetch('/report')).text()).startsWith('leave'));
        location = ')" + home.url
                       + R"(/copy';
    })();</script>)");
    // The page keeps asking its server and goes to home once the answer begins with "leave". That
    // moment falls into the 300 ms in which the bank's page is awaited, so two navigations
    // compete: the one of the user and a later one of the page that he is leaving.
    stranger.html.Exchange("leave");
    html.Navigate(bank.url + "/late");
    // The picture, the address and the title are checked separately, since each is reported on its
    // own way and could still come from the page before. The stranger's wish must not even have
    // led to a request at home.
    CHECK(Shows(RGB(0, 0, 255)));
    CHECK(html.GetUrl() == bank.url + "/late");
    CHECK(html.GetTitle() == "bank");
    CHECK_FALSE(home.Heard("/copy"));
}

TEST_CASE_FIXTURE(ScriptedPage, "a page that loads itself again after a click doesn't take the place of the next one")
{
    Show(stranger,
         "<body bgcolor=#ff0000>text<script>if (location.pathname == '/late') document.body.bgColor = '#0000ff';"
         "else onclick = () => setTimeout(() => location.reload(), 100);</script>");
    REQUIRE(Shows(RED));
    Click(html, {300, 200});
    // The reload starts 100 ms after the click, the awaited page comes after 300 ms. So the reload
    // falls in between, and would cancel the user's navigation if the page were allowed to go on
    // with it.
    html.Navigate(stranger.url + "/late");
    CHECK(Shows(BLUE));
}

TEST_CASE_FIXTURE(ScriptedPage, "a page that keeps going elsewhere is left, and the next server is asked twice at most")
{
    std::atomic<int> requests = 0;
    ScriptSite next;
    next.http.set_pre_routing_handler([&](const httplib::Request&, httplib::Response& response) {
        ++requests;
        std::this_thread::sleep_for(std::chrono::seconds(1));
        response.set_content("<body bgcolor=#0000ff>", "text/html");
        return httplib::Server::HandlerResponse::Handled;
    });
    // Three ways for a page to start a navigation every 25 ms: to itself, to a scheme that nobody
    // handles, and to a file. Each could cancel the user's own navigation again and again.
    for (const CString way : {"location.reload()", "location = 'x-scheme:1'", "location = '/file'"}) {
        CAPTURE(way);
        requests = 0;
        stranger.html.Exchange("<body bgcolor=#ff0000>text<script>setInterval(() => " + way + ", 25)</script>");
        html.Navigate("http://held.example" + GetSubstringAfter(stranger.url, "127.0.0.1"));
        REQUIRE(Shows(RED));
        std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(1));
        html.Navigate("http://next.example" + GetSubstringAfter(next.url, "127.0.0.1"));
        CHECK(Shows(BLUE));
        // The server needs a second for an answer, forty times as long as the page's interval. If
        // the control simply began anew after each interruption, requests would run up; a second
        // one is allowed, for the case that the first was broken off.
        CHECK(requests <= 2);
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "the way back leads to the page as the user has left it")
{
    // The ways to the next page: a sent form, a plain link, a link and a script with a window of
    // its own, and a form whose target is a window opened just before. Closing tags that don't fit
    // the variant are ignored by the parser.
    for (const CString next : {"<button>", "</form><a href=/next>", "</form><a href=/next target=_blank>",
                               "<button type=button onclick=\"window.open('/next')\">",
                               "<button formtarget=paper onclick=\"window.open('', 'paper')\">"}) {
        CAPTURE(next);
        Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><style>input, button, a { display: block; height: 40px }"
                       "</style><form action=/next><input name=sum>"
                           + next
                           + "next</a></button><script>"
                             "if (location.pathname == '/next') {"
                             "for (let i = 0; i < 30; ++i) history.pushState(0, '', '#' + i);"  // holds nobody
                             "onclick = () => confirm('pay?');"
                             "document.body.bgColor = performance.navigation.type == 1 ? '#ffff00' : '#0000ff'; }"
                             "setInterval(() => { if (document.forms[0].sum.value == '12')"
                             "document.body.bgColor = '#00ff00'; })</script>");
        REQUIRE(Shows(RGB(255, 0, 0)));
        CHECK_FALSE(html.CanGoBack());
        Click(html, {20, 20});
        REQUIRE(PumpUntil([&] { return html.IsEditing(); }));
        TypeText("12");
        Click(html, {20, 60});
        REQUIRE(Shows(RGB(0, 0, 255)));
        if (next.Contains("_blank") || next.Contains("open")) {  // a window of its own
            // The page in the new window adds thirty steps to its history, numbered 0 to 29, so
            // its address ends with "#29" when it has finished. The reload after it must load this
            // page, which the type 1 of the navigation proves by yellow.
            REQUIRE(PumpUntil([&] { return html.GetUrl().ends_with("#29"); }));
            html.Reload();
            REQUIRE(Shows(RGB(255, 255, 0)));
        }
        // Raises the question "pay?" and leaves it open. The way back has to lead out all the
        // same, past the question and the thirty steps at once.
        Click(html, {300, 200});
        REQUIRE(PumpUntil([&] { return html.GetWindow(GW_CHILD) != nullptr; }));
        CHECK(html.CanGoBack());
        html.GoBack();
        // Green comes from the timer of the first page when its field holds "12". An emptied form
        // would stay red.
        CHECK(Shows(RGB(0, 255, 0)));
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "the way back closes a page's window, but one that asks only if the user agrees")
{
    // Three states in which a window can be left: its page asks to stay, it hangs, or it has a
    // text that was typed. The hanging page can't be asked, so the step back must close it without
    // a question; the other two lead to one.
    const std::vector<CString> scripts{"onbeforeunload = leaving => leaving.preventDefault()", "for (;;);", ""};
    for (cstr script : scripts) {
        CAPTURE(script);
        Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><a href=/next target=_blank "
                       "style='display:block;height:99px'>next</a><script>if (location.pathname == '/next') {"
                       "document.body.bgColor = '#0000ff'; document.write('<input oninput=\"document.body.bgColor = "
                       "`#0000ff`\">');"
                       "onclick = () => { document.body.bgColor = '#00ff00';"
                       "setTimeout(() => { "
                           + script + " }, 100); } }</script>");
        REQUIRE(Shows(RED));
        Click(html, {20, 20});
        REQUIRE(Shows(BLUE));
        Click(html, {300, 200});
        REQUIRE(Shows(GREEN));
        // The script starts 100 ms after the click that turned the page green. Only then does the
        // page refuse to leave, or hang.
        std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(200));
        if (script.empty()) {
            // The field lies below the link of 99 pixels. The click on it makes the page green
            // once more and the letter makes it blue, so the expected colour after "No" is blue
            // here and green for the page that asks by itself.
            Click(html, {20, 110});
            TypeText("1");
            REQUIRE(Shows(BLUE));
        }
        html.GoBack();
        if (script != scripts[1]) {
            REQUIRE(PumpUntil([&] { return ShowsText(html, "確定要離開"); }));
            Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDNO));
            std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
            CHECK(Shows(script.empty() ? BLUE : GREEN));
            html.GoBack();
            REQUIRE(PumpUntil([&] { return ShowsText(html, "確定要離開"); }));
            Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDYES));
        }
        CHECK(Shows(RED));
    }
}

TEST_CASE_FIXTURE(ScriptedPage,
                  "a step back asks before it drops what was typed, but a form is sent without a question")
{
    // With an empty frame the first part of the page's script yields an empty text, which counts
    // as false, and the form is written into the page itself. Otherwise the page gets the frame
    // alone, and the form is written inside it, where self is not top.
    for (const CString frame : {"", "<iframe frameborder=0 width=480 height=300 src=/in></iframe>"}) {
        CAPTURE(frame);
        Show(stranger,
             "<body style='margin:0' bgcolor=#ff0000><style>input, button { display: block; height: 40px }</style>"
             "<script>document.write((self == top && `"
                 + frame
                 + "`) || `<form action=/next><input oninput=\"document.body.bgColor = '#00ff00'\"><button>send`);"
                   "if (location.pathname == '/next') document.body.bgColor = '#0000ff'</script>");
        for (const COLORREF color : {RED, BLUE}) {
            REQUIRE(Shows(color));
            std::ignore =
                RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));  // until a frame takes keys
            Click(html, {20, 20});
            TypeText("1");
            REQUIRE(Shows(GREEN));
            // Sends the first form right after something was typed into it. That the next page
            // shows at the start of the second round proves that no question came up: what was
            // typed is not lost but sent.
            if (color == RED)
                Click(html, {20, 60});
        }
        for (const int button : {IDNO, IDYES}) {
            std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(200));  // nobody is faster
            // Goes back twice within 50 ms. The second press arrives while the question may be
            // open already; it must neither confirm it nor take a further step.
            for (int press = 0; press < 2; ++press) {  // the second one is no answer
                REQUIRE(html.CanGoBack());
                html.GoBack();
                std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(50));
            }
            REQUIRE(PumpUntil([&] { return ShowsText(html, "確定要離開"); }));
            Click(*html.GetWindow(GW_CHILD)->GetDlgItem(button));
            // "No" leaves the second page with its text, so it stays green. "Yes" leads to the
            // first page, whose red shows that the step has been taken.
            CHECK(Shows(button == IDNO ? GREEN : RED));
        }
    }
}

TEST_CASE_FIXTURE(ScriptedPage,
                  "a step back in a frame leads past an answer that wasn't kept, and sends no payment again")
{
    // The frame's pages share this form: a field of 40 pixels and the button below it, which the
    // clicks at 60 meet. In the map, "/1" leads on to "/2" and that to "/3", which says that the
    // code was wrong and takes a step back by itself.
    const CString field = "<body style='margin:0' bgcolor=%s><style>input, button { display: block; height: 40px }"
                          "</style><form method=post action=%s><input><button>next</form>";
    const CString start = "<iframe frameborder=0 width=460 height=300 style='position:fixed; top:0; left:0' src=";
    const std::map<CString, CString> pages{
        {"/login",
         "<body bgcolor=lime style='margin:0'><form method=post action=/in><button style='height:99px'>log in"},
        {"/in", "<script>location.replace('/frame')</script>"},
        {"/frame", start + "/1>"},
        {"/1", Format(field, "red", "/2")},
        {"/2", Format(field, "blue", "/3")},
        {"/3", "<script>alert('wrong code'); history.back()</script>"},
        {"/4", "<body bgcolor=red><a href=/5 style='display:block; height:99px'>pay"},
        {"/5", "<body bgcolor=blue><form method=post action=/paid></form><script>"
               "setTimeout(() => document.forms[0].submit(), 300)</script>"},
        {"/paid", "<body bgcolor=lime><button onclick=history.back() style='width:200px; height:99px'>back"},
        {"/shop", "<iframe name=card frameborder=0 width=460 height=300 style='position:fixed; top:0; left:0'></iframe>"
                  "<form method=post action=/2 target=card><button style='position:fixed; top:300px'>pay"}};
    std::atomic<int> payments = 0;
    stranger.http.set_pre_routing_handler([&](const httplib::Request& request, httplib::Response& response) {
        const auto page = pages.find(request.path);
        if (page == pages.end())
            return httplib::Server::HandlerResponse::Unhandled;
        payments += request.path == "/paid";
        // Forbids the engine to keep any of these pages, so a posted one can't be shown again
        // without sending its data a second time. The step back has to pass over it.
        response.set_header("Cache-Control", "no-store");
        response.set_content(page->second, "text/html");
        return httplib::Server::HandlerResponse::Handled;
    });
    // The same walk twice: with the frame's page opened directly, and behind a login that replaces
    // itself by it. The steps in the frame must lead back to "/1" in both.
    for (const CString first : {"/frame", "/login"}) {
        CAPTURE(first);
        html.Navigate(stranger.url + first);
        if (first == "/login") {
            REQUIRE(Shows(GREEN));
            ClickInNewPage({20, 20});
        }
        for (const COLORREF color : {RED, BLUE}) {
            REQUIRE(Shows(color));
            ClickInNewPage({20, 60});  // until a frame takes clicks
        }
        REQUIRE(PumpUntil([&] { return ShowsText(html, "wrong code"); }));
        Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDOK));
        std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
        // The page's own step has ended at the answer that can't be shown again. The user's step
        // must go beyond it, to the red form.
        html.GoBack();
        CHECK(Shows(RED));
    }

    Show(stranger, start + "/4>");
    REQUIRE(Shows(RED));
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
    Click(html, {20, 60});
    REQUIRE(Shows(GREEN));
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
    html.GoBack();
    // "/5" sends its payment 300 ms after it opens. Had the step back stopped there, the second
    // payment would have been made well within this time.
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(1500));
    CHECK(payments == 1);

    Show(stranger, start + "/4>");
    REQUIRE(Shows(RED));
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
    Click(html, {20, 60});
    REQUIRE(Shows(GREEN));
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
    Click(html, {20, 60});  // the page's own step
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(1500));
    // One payment came from the first walk and one from this one. The page's own history.back()
    // must not open "/5" again either, or there would be three.
    CHECK(payments == 2);

    Show(stranger, "<a href=/shop style='display:block; height:99px'>shop");
    // The link to the shop, the button below the frame, which posts into it, and the button inside
    // the frame. The pauses of a second let each page arrive and take clicks.
    for (const CPoint button : {CPoint(20, 20), CPoint(20, 310), CPoint(20, 60)}) {
        std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(1000));
        Click(html, button);
    }
    REQUIRE(PumpUntil([&] { return ShowsText(html, "wrong code"); }));
    Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDOK));
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(1500));
    CHECK(html.GetUrl().ends_with("/shop"));  // the frame has no step before the answer
    html.GoBack();
    CHECK(PumpUntil([&] { return html.GetUrl() == stranger.url + "/"; }));
}

TEST_CASE_FIXTURE(ScriptedPage, "a page with a half-typed form is loaded again only if the user agrees, and stays well")
{
    for (const CString target : {"_self", "_blank"}) {
        CAPTURE(target);
        Show(stranger,
             "<body bgcolor=#ff0000 style='margin:0'><a href=/form style='display:block;height:99px' target=" + target
                 + ">form</a><script>if (location.pathname == '/form') { document.body.bgColor = '#0000ff';"
                   "onbeforeunload = leaving => leaving.returnValue = 'stay';"
                   "onclick = () => document.body.bgColor = '#00ff00'; }</script>");
        REQUIRE(Shows(RED));
        Click(html, {20, 20});
        REQUIRE(Shows(BLUE));
        // Besides showing green, this click matters for the question: engines heed onbeforeunload
        // only in a page that the user has touched.
        Click(html, {300, 200});
        REQUIRE(Shows(GREEN));
        for (const int button : {IDNO, IDYES}) {
            std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(200));  // nobody is faster
            html.Reload();
            REQUIRE(PumpUntil([&] { return ShowsText(html, "確定要離開"); }));
            Click(*html.GetWindow(GW_CHILD)->GetDlgItem(button));
            CHECK(Shows(button == IDNO ? GREEN : BLUE));
            // A refused reload must not leave the sign for loading behind, nor the state of it.
            // Otherwise the page would look busy although nothing is on its way.
            CHECK(PumpUntil([&] { return !html.IsLoading() && !ShowsText(html, "資料讀取中"); }));
        }
        Click(html, {300, 200});
        REQUIRE(Shows(GREEN));
        for (int press = 0; press < 2; ++press) {  // the second is no answer, and neither is another address
            std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(200));
            html.Reload();
            REQUIRE(PumpUntil([&] { return ShowsText(html, "確定要離開"); }));
        }
        // The question is still open when another address is chosen. This must neither count as an
        // answer to it nor wait for one.
        html.Navigate(stranger.url);
        CHECK(Shows(RED));
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "a page that logs out by a clock asks the user once whether he agrees")
{
    Show(stranger, "<body bgcolor=#ff0000 onclick=\"setInterval(() => location = '/out', 300)\"><script>"
                   "if (location.pathname == '/out') document.body.bgColor = '#0000ff';"
                   "else onbeforeunload = leaving => leaving.returnValue = 'stay'</script>");
    REQUIRE(Shows(RED));
    ClickInNewPage({300, 200});
    REQUIRE(PumpUntil([&] { return ShowsText(html, "確定要離開"); }));
    // The page tries to leave every 300 ms, so in this time a further try has become due behind
    // the question. After "Yes" the page has to go at once, without a second question for that
    // try.
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));  // the next turn is overdue
    Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDYES));
    CHECK(Shows(BLUE));
}

TEST_CASE_FIXTURE(ScriptedPage,
                  "the way back leads through the steps that a page shows itself, also long after a press")
{
    // The step is added 5.5 s after the press. An engine may regard a step as the page's own doing
    // when no press came shortly before it, and pass over it on the way back. Here it has to
    // count, unlike the thirty steps that a page adds as soon as it opens.
    Show(stranger,
         "<body bgcolor=#ff0000 style='margin:0'><button style='width:200px;height:40px' onclick=\""
         "setTimeout(() => { history.pushState(0, '', '/next'); document.body.bgColor = '#0000ff'; }, 5500)\">"
         "next</button><script>onpopstate = () => document.body.bgColor = '#ff0000'</script>");
    REQUIRE(Shows(RED));
    Click(html, {20, 20});
    REQUIRE(Shows(BLUE));
    REQUIRE(PumpUntil([&] { return html.CanGoBack(); }));
    html.GoBack();
    CHECK(Shows(RED));
    CHECK(PumpUntil([&] { return !html.CanGoBack(); }));
}

TEST_CASE_FIXTURE(ScriptedPage, "the way back is the same after a reload")
{
    // Two kinds of step: one within the document, where onpopstate repaints the page, and one to a
    // new document, whose script paints it when it loads. After the reload in between, both must
    // still have the step before them.
    for (const CString way : {"history.pushState(0, '', '/next'); show()", "location = '/next'"}) {
        CAPTURE(way);
        Show(stranger,
             "<body style='margin:0'><button style='width:99px;height:40px' onclick=\"" + way
                 + "\">next</button><script>const show = () => document.body.bgColor ="
                   "location.pathname == '/next' ? '#0000ff' : '#ff0000'; show(); onpopstate = show</script>");
        REQUIRE(Shows(RED));
        Click(html, {20, 20});
        REQUIRE(Shows(BLUE));
        // The address is told separately from the picture and may come later. Reloading before it
        // is known could ask for the page before.
        REQUIRE(PumpUntil([&] { return html.GetUrl() == stranger.url + "/next"; }));
        html.Reload();
        REQUIRE(PumpUntil([&] { return !html.IsLoading(); }));
        REQUIRE(Shows(BLUE));
        REQUIRE(PumpUntil([&] { return html.CanGoBack(); }));
        html.GoBack();
        CHECK(Shows(RED));
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "the way back leads through a page whose button is an element of its own kind")
{
    Show(stranger,
         "<body bgcolor=#ff0000 style='margin:0'><go-on style='display:block;height:99px'></go-on><script>"
         "if (location.pathname == '/next') document.body.bgColor = '#0000ff'; else "
         "customElements.define('go-on', class extends HTMLElement { constructor() { super();"
         "const b = document.createElement('button'); b.textContent = 'next';"
         "b.onclick = () => location = '/next'; this.attachShadow({ mode: 'closed' }).append(b); } })</script>");
    REQUIRE(Shows(RED));
    // The shadow root is closed, so to the rest of the page the click seems to go to go-on and not
    // to a button. The press must nevertheless count as one of the user's, or the step that
    // follows it would be passed over on the way back.
    Click(html, {10, 10});
    REQUIRE(Shows(BLUE));
    REQUIRE(PumpUntil([&] { return html.CanGoBack(); }));
    html.GoBack();
    CHECK(Shows(RED));
}

TEST_CASE_FIXTURE(ScriptedPage, "a reload asks for the address that the page has given itself")
{
    Show(stranger, "<body bgcolor=#ff0000>bought<script>onclick = () => { history.replaceState(0, '', '/done');"
                   "document.body.bgColor = '#0000ff'; }</script>");
    REQUIRE(Shows(RED));
    Click(html, {20, 20});
    REQUIRE(Shows(BLUE));
    REQUIRE(PumpUntil([&] { return html.GetUrl() == stranger.url + "/done"; }));
    // Forgets the requests so far. The reload then has to ask for "/done", which the page has
    // given itself without a request.
    stranger.heard.Exchange("");
    html.Reload();
    CHECK(Shows(RED));
    CHECK(stranger.Heard("/done"));
    Click(html, {20, 20});
    REQUIRE(Shows(BLUE));
    // This address differs from the shown one by its fragment alone. An engine would merely look
    // for the place in the same document, which has turned blue; red proves that the page was
    // loaded anew.
    html.Navigate(stranger.url + "/done#place");
    CHECK(Shows(RED));
    CHECK(PumpUntil([&] { return !html.IsLoading(); }));
}

TEST_CASE_FIXTURE(ScriptedPage, "a page that is busy holds neither the user nor its site's next page")
{
    Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><a href=/next style='display:block;height:99px'>next</a>"
                   "<script>if (location.pathname == '/next') {"
                   "document.body.bgColor = '#00ff00'; onmousedown = () => { for (;;); }; }</script>");
    REQUIRE(Shows(RGB(255, 0, 0)));
    Click(html, {20, 20});
    REQUIRE(Shows(RGB(0, 255, 0)));
    REQUIRE(PumpUntil([&] { return html.CanGoBack(); }));
    // Puts the page into an endless loop with the press of the button. The step back must not wait
    // for its consent.
    Click(html, {20, 20});
    html.GoBack();
    REQUIRE(Shows(RED));
    // Opens the same page of the same server a second time. It can only show if it isn't held by
    // the process in which the first one is still looping.
    Click(html, {20, 20});
    REQUIRE(Shows(GREEN));
    Click(html, {20, 20});
    stranger.html.Exchange("<body bgcolor=#0000ff>");
    html.Navigate(stranger.url);
    CHECK(Shows(RGB(0, 0, 255)));
}

TEST_CASE_FIXTURE(ScriptedPage,
                  "the way back leads out of a page that holds the user, and the page before goes on by itself")
{
    const CString port = GetSubstringAfter(stranger.url, "127.0.0.1");
    // The first page is of site.example. The pages that hold the user come from the same server or
    // from others, and hold him by endless messages, by a question, by reloading themselves, or by
    // asking whether he wants to leave.
    const std::pair<CString, CString> cases[] = {
        {"site.example", "setTimeout(() => { for (;;) alert('stay'); }, 100)"},
        {"other.example", "setTimeout(() => { for (;;) alert('stay'); }, 100)"},
        {"third.example", "confirm('Sure?')"},  // asked again on the way
        {"site.example", "setTimeout(() => location.reload(), 300)"},
        {"fourth.example", "onbeforeunload = leaving => leaving.returnValue = 'stay'"},
    };
    // Adds a header and lets the ordinary handler answer. As no page may be kept, the step back
    // has to load "/late" again, which is what the pages' script counts on.
    stranger.http.set_pre_routing_handler([](const httplib::Request&, httplib::Response& response) {
        response.set_header("Cache-Control", "no-store");
        return httplib::Server::HandlerResponse::Unhandled;
    });
    for (const auto& [host, script] : cases) {
        CAPTURE(host);
        CAPTURE(script);
        // One text with three roles. "/late" marks its first visit in sessionStorage and, when it
        // is opened again, goes on to "/end" after 500 ms. "/held" turns blue, holds the user
        // after a click, and does so at once if it is loaded again. "/end" is green and removes
        // the mark, so the next case begins afresh.
        stranger.html.Exchange(
            "<body bgcolor=#ff0000 style='margin:0'><a style='display:block;height:99px' href='http://" + host + port
            + "/held'>next</a><script>if (location.pathname == '/held') {"
            + "document.body.bgColor = '#0000ff'; document.body.style.cursor = 'pointer'; const hold = () => {" + script
            + "};" + "onclick = () => { sessionStorage.held = 'yes'; hold(); };"
            + "if (sessionStorage.held) hold(); } else if (location.pathname == '/late') onpageshow ="
            + "() => sessionStorage.left ? setTimeout(() => location = '/end', 500) : sessionStorage.left = 'yes';"
            + "if (location.pathname == '/end') { delete sessionStorage.left; document.body.bgColor = '#00ff00'; "
              "}</script>");
        html.Navigate("http://site.example" + port + "/late");
        REQUIRE(Shows(RED));
        Click(html, {20, 20});
        REQUIRE(Shows(BLUE));
        Click(html, {300, 200});
        // Waits up to a second for a message or question to open. Some cases bring none, so its
        // absence is no failure.
        std::ignore = RunLoopUntil([&] { return html.GetWindow(GW_CHILD) != nullptr; }, std::chrono::seconds(1));
        REQUIRE(PumpUntil([&] { return html.CanGoBack(); }));
        html.GoBack();
        if (script.Contains("Sure?"))
            Click(html, {300, 200});
        if (script.Contains("onbeforeunload")) {
            REQUIRE(PumpUntil([&] { return html.GetWindow(GW_CHILD) != nullptr; }));
            html.GoBack();  // is no answer
            std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
            REQUIRE(ShowsText(html, "確定要離開"));
            Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDYES));
        }
        // Green is reached only if the first page was really shown again and was free to go on by
        // itself: a step back that kept suppressing navigations would leave it red.
        CHECK(Shows(GREEN));
        CHECK_FALSE(html.GetWindow(GW_CHILD));
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "the way back leads past a page that sends a payment by itself, and sends nothing")
{
    int payments = 0, visits = 0;
    html.m_onMoved = [&](cstr, int count) { visits += count; };
    stranger.http.set_pre_routing_handler([&](const httplib::Request& request, httplib::Response& response) {
        if (request.path != "/pay" && request.path != "/paid")
            return httplib::Server::HandlerResponse::Unhandled;
        payments += request.path == "/pay";
        response.set_content("<body bgcolor=#00ff00 style='margin:0'>"
                             "<button style='width:80px;height:40px' onclick='history.back()'>back",
                             "text/html");
        return httplib::Server::HandlerResponse::Handled;
    });
    // One point to press that does nothing and one on the button. A press of any kind lets the
    // engine regard the waiting page as used, so it might stop there on the way back.
    const CPoint emptySpot(300, 200), button(20, 20);
    const CString form = "document.forms[0].submit()", address = "location = '/pay'",
                  fetch = "fetch('/pay').then(() => location = '/paid')";
    struct Case {
        CString payment;
        // Empty if the user leaves the waiting page alone.
        std::optional<CPoint> press;  // while the page waits
        bool isStepOfPage = false;
    };
    // The eight cases combine three ways to pay by script with a press on nothing, on the button
    // or none at all, and with a step back by the user or by the page's own history.back().
    for (const auto& [payment, press, isStepOfPage] : {Case{form},
                                                       {form, emptySpot},
                                                       {form, {}, true},
                                                       {form, emptySpot, true},
                                                       {form, button},
                                                       {address, emptySpot},
                                                       {fetch, emptySpot},
                                                       {fetch, {}, true}}) {
        CAPTURE(payment);
        CAPTURE(press.has_value());
        CAPTURE(isStepOfPage);
        payments = 0;
        Show(stranger,
             "<body bgcolor=#ff0000 style='margin:0'><form method=post action=/pay>"
             "<button style='width:80px;height:40px'>Pay now</button></form><script>"
             "if (location.pathname == '/gate') { document.body.bgColor = '#0000ff';"
             "setTimeout(() => { "
                 + payment
                 + " }, 1000); } else Object.assign(document.forms[0], { action: '/gate', method: 'get' })</script>");
        REQUIRE(Shows(RED));
        Click(html, button);
        // Presses in the page that pays after a second, and then gives it Escape, which a browser
        // may take as a wish to stop loading.
        const auto pressWhileItWaits = [&](CPoint point) {
            REQUIRE(Shows(BLUE));
            Click(html, point);
            PressKey(VK_ESCAPE);
        };
        if (press)
            pressWhileItWaits(*press);
        REQUIRE(Shows(GREEN));
        REQUIRE(PumpUntil([&] { return html.CanGoBack(); }));
        CHECK(visits == 0);  // otherwise the program's own way back would lead there
        isStepOfPage ? Click(html, button) : html.GoBack();
        // Here the user has sent the form of the waiting page himself. The step back shows that
        // page first, in blue; its timer must not pay again, and the red page has to follow.
        if (press == button)  // a page to return to, but it must not go on
            pressWhileItWaits(emptySpot);
        REQUIRE(Shows(RED));
        // Longer than the second after which the waiting page pays. So a copy of it that was still
        // alive unseen would have sent its payment by now.
        std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(1500));
        CHECK(Shows(RED));
        CHECK(payments == 1);
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "the way back leads past a form's answer that can't be shown again")
{
    int payments = 0;
    stranger.http.Post("/pay", [&](const httplib::Request&, httplib::Response& response) {
        ++payments;
        response.set_header("Cache-Control", "no-store");
        response.set_content(
            "<body bgcolor=#00ff00 style='margin:0'><a href=/next style='display:block;height:99px'>next", "text/html");
    });
    // The answer to the payment opens in the same window or in one of its own. In the last case
    // the new window shows "/gate" first, which sends the form by script after half a second.
    for (const auto& [isStepOfPage, form] : {std::pair(false, CString("method=post action=/pay")),
                                             {true, "method=post action=/pay"},
                                             {false, "method=post action=/pay target=_blank"},
                                             {true, "method=post action=/pay target=_blank"},
                                             {true, "action=/gate target=_blank"}}) {
        CAPTURE(isStepOfPage);
        CAPTURE(form);
        payments = 0;
        Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><form " + form
                           + "><button style='width:200px;height:40px'>Pay</button></form>"
                             "<form id=gate method=post action=/pay></form>"
                             "<script>if (location.pathname == '/gate') setTimeout(() => gate.submit(), 500);"
                             "if (location.pathname == '/next') { document.body.bgColor = '#0000ff';"
                             "document.forms[0].onsubmit = () => { history.back(); return false; } }</script>");
        // Presses "Pay" in the red page and then the link in the green answer, which leads to the
        // blue page beyond it.
        for (const COLORREF shown : {RED, GREEN}) {
            REQUIRE(Shows(shown));
            Click(html, {20, 20});
        }
        REQUIRE(Shows(BLUE));
        REQUIRE(PumpUntil([&] { return html.CanGoBack(); }));
        // On the blue page the same spot is a button that calls history.back(). That would ask for
        // the answer again, so it must have no effect; the user's own step then passes over the
        // answer to the red page.
        if (isStepOfPage) {  // stops there: the next page might pay again
            Click(html, {20, 20});
            std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
            CHECK(Shows(BLUE));
        }
        html.GoBack();
        CHECK(Shows(RED));
        CHECK_FALSE(html.CanGoBack());
        CHECK(payments == 1);
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "a page that waits for its server says so, also when its own button has led on")
{
    std::promise<void> answer;
    stranger.http.Post("/pay",
                       [sent = answer.get_future().share()](const httplib::Request&, httplib::Response& response) {
                           sent.wait();
                           response.set_content("<body bgcolor=#0000ff>", "text/html");
                       });
    Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><form method=post action=/pay>"
                   "<button style='width:200px;height:40px'>Yes</button></form>");
    REQUIRE(Shows(RGB(255, 0, 0)));
    CHECK_FALSE(ShowsText(html, "資料讀取中"));
    Click(html, {20, 20});
    CHECK(PumpUntil([&] { return ShowsText(html, "資料讀取中"); }));
    answer.set_value();
    REQUIRE(Shows(RGB(0, 0, 255)));
    // The sign must go when the answer has come, and not stay over the new page.
    CHECK(PumpUntil([&] { return !ShowsText(html, "資料讀取中"); }));
}

TEST_CASE_FIXTURE(ScriptedPage, "the page that follows one with a frame of another server is heard of")
{
    const CString port = GetSubstringAfter(stranger.url, "127.0.0.1");
    stranger.html.Exchange(
        "<body bgcolor=#ff0000 style='margin:0'><a href=/next style='display:block;height:99px'>next</a>"
        "<script>if (location.pathname == '/next') document.body.bgColor = '#0000ff';"
        "else if (self == top) document.write('<iframe src=http://card.example"
        + port + "/frame></iframe>')</script>");
    ForgetWebSession();
    StartWebEngine();
    constexpr std::chrono::seconds untilItRests{2};
    std::ignore =
        RunLoopUntil([] { return false; }, untilItRests);  // the first window then gets the process's first page
    html.Navigate(stranger.url);
    REQUIRE(PumpUntil([&] { return !html.IsLoading(); }));
    REQUIRE(Shows(RED));
    std::ignore = RunLoopUntil([] { return false; }, untilItRests);
    Click(html, {20, 20});
    REQUIRE(Shows(BLUE));
    // The picture alone would not do: the address and the sign for loading depend on what the
    // control is told of the new page, and that is what a change of process, as it comes with a
    // frame of another server, could swallow.
    CHECK(PumpUntil([&] { return html.GetUrl().Contains("/next") && !ShowsText(html, "資料讀取中"); }));
}

TEST_CASE_FIXTURE(ScriptedPage, "while the answer to a form is on its way, the page is left only if the user agrees")
{
    std::promise<void> answer;
    std::atomic<int> payments = 0;
    stranger.http.Post("/pay",
                       [&, sent = answer.get_future().share()](const httplib::Request&, httplib::Response& response) {
                           ++payments;
                           sent.wait();
                           response.set_content("<body bgcolor=#0000ff>", "text/html");
                       });
    const CString form = "<form method=post action=/pay><button style='width:200px;height:40px'>Pay</button></form>";
    // The form sits in a frame beside another one that refreshes itself every tenth of a second.
    // The end of that frame's loading must not be taken for the answer to the form.
    const CString frame = "<iframe frameborder=0 srcdoc=\"" + form
                          + "\"></iframe><iframe srcdoc='<meta http-equiv=refresh content=0.1>'></iframe>";
    // The hidden field is called "target", so in a script form.target yields this field and not
    // the name of the frame. The control has to recognise the target all the same.
    const CString hiddenFrame =
        "<form method=post action=/pay target=hidden><input type=hidden name=target>"
        "<button style='width:200px;height:40px'>Pay</button></form><iframe name=hidden hidden></iframe>";
    const CString menu =
        "<iframe frameborder=0 srcdoc=\"" + form
        + "<script>document.forms[0].target = 'main'<\\/script>\"></iframe><iframe name=main></iframe>";
    struct Case {
        CString target;  // of the link to the form
        CString form;
        bool isReload = false;
        COLORREF next = RED;
    };
    // The cases differ in where the form stands, whether its page has a window of its own, and
    // whether the user reloads or goes back. A reload ends at the green form, a step back at the
    // red page.
    for (const auto& [target, shownForm, isReload, next] : {Case{"_self", form, true, GREEN},
                                                            {"_blank", form, true, GREEN},
                                                            {"_self", frame, true, GREEN},
                                                            {"_self", hiddenFrame, true, GREEN},
                                                            {"_self", form},
                                                            {"_blank", form},
                                                            {"_self", menu},
                                                            {"_blank", form, false, BLUE}}) {
        CAPTURE(target);
        CAPTURE(shownForm);
        CAPTURE(isReload);
        payments = 0;
        Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><script>if (location.pathname == '/form') {"
                       "document.body.bgColor = '#00ff00'; document.write(`"
                           + shownForm
                           + "`); } else document.write('<a href=/form style=display:block;height:99px "
                             "target="
                           + target + ">form')</script>");
        for (const COLORREF shown : {RED, GREEN}) {
            REQUIRE(Shows(shown));
            Click(html, {20, 20});
        }
        REQUIRE(PumpUntil([&] { return payments == 1; }));
        // "No" must keep both the page and the request that is under way, so the sign for loading
        // shows in the second round too. "Yes" gives up the wait and does what the user wanted.
        for (const int button : {IDNO, IDYES}) {
            std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(300));
            CHECK(ShowsText(html, "資料讀取中"));
            isReload ? html.Reload() : html.GoBack();
            REQUIRE(PumpUntil([&] { return ShowsText(html, "表單已送出"); }));
            if (button == IDYES && next == BLUE) {  // the question stays over the answer, with what the user wanted
                // Lets the answer arrive while the question is open. This has to be the last case:
                // a promise can be set once, and from then on the server answers at once, so no
                // later case could wait.
                answer.set_value();
                REQUIRE(PumpUntil([&] { return !ShowsText(html, "資料讀取中"); }));
                Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDNO));
            } else {
                Click(*html.GetWindow(GW_CHILD)->GetDlgItem(button));
            }
        }
        CHECK(Shows(next));
        // After either way nothing may be left over the page: neither the sign nor a question that
        // has lost its subject.
        CHECK(PumpUntil([&] { return !ShowsText(html, "資料讀取中") && !html.GetWindow(GW_CHILD); }));
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "a frame says that the server doesn't answer its form, and the page waits no longer")
{
    // The temporary site lends its address and is stopped at the end of this statement. When the
    // button is pressed later, nobody listens at that port any more. The frame covers the window,
    // so its red is what shows first.
    Show(stranger, "<body style='margin:0'><script>document.write(self == top ?"
                   "'<iframe src=/frame width=480 height=300 frameborder=0></iframe>' :"
                   "'<body bgcolor=red><form method=post action="
                       + ScriptSite().url + "><button style=\"width:200px; height:99px\">pay')</script>");
    REQUIRE(Shows(RED));
    ClickInNewPage({20, 20});
    CHECK(PumpUntil([&] { return GetShownColor(html, {300, 200}) != RED && !ShowsText(html, "資料讀取中"); }));
}

TEST_CASE_FIXTURE(ScriptedPage, "the sign over a page that waits is painted, although nothing changes in the page")
{
    std::promise<void> answer;
    home.http.Post("/pay",
                   [sent = answer.get_future().share()](const httplib::Request&, httplib::Response&) { sent.wait(); });
    Show(home, "<body bgcolor=#ff0000><form method=post action=/pay></form>"
               "<script>function Pay() { document.forms[0].submit(); }</script>");
    REQUIRE(Shows(RGB(255, 0, 0)));
    constexpr std::chrono::milliseconds untilItRests{500};
    std::ignore = RunLoopUntil([] { return false; }, untilItRests);
    bool isRepainted = false;
    const CMessageObserver paints(WM_PAINT, [&](const MSG& paint) { isRepainted |= paint.hwnd == html.GetSafeHwnd(); });
    // Sending the form changes nothing in the page's picture, so the engine has no reason to
    // deliver a new one. The repaint that is awaited can only come from the control, for its sign.
    html.FireEvent("Pay");
    CHECK(PumpUntil([&] { return isRepainted; }));
    answer.set_value();
}

TEST_CASE_FIXTURE(ScriptedPage, "a page is printed with what it shows in its style for paper, also of another server")
{
    ScriptSite other;
    other.html.Exchange("<style>body { margin: 0 }</style>" + Picture("red"));
    // Each page becomes right only through a step that printing has to include: the rules for
    // paper, a frame of another server, a value that a script has put into a field, and a handler
    // that rewrites the page just before.
    const std::vector<CString> pages{
        "<style>nav { display: none } @media print { nav { display: block } }</style><nav>" + Picture("red"),
        "<iframe frameborder=0 width=400 height=250 src='" + other.url + "'></iframe>",
        "<input id=sum style='font-size: 250px; width: 390px; color: red'><script>sum.value = '\u2588\u2588'</script>",
        "<p><script>onbeforeprint = () => document.body.innerHTML = `" + Picture("red") + "`</script>"};
    for (cstr page : pages) {
        CAPTURE(page);
        Show(stranger, page);
        REQUIRE(html.PrepareForPaper());
        CHECK(ColorOnPaper(html) == RED);
    }
    Show(stranger, "<table><td><div style='width: 2000px'>balance</div><td>" + Picture("red"));
    REQUIRE(html.PrepareForPaper());
    // The picture stands to the right of a column 2000 wide. The point looked at is 2200 across,
    // so a sheet that was cut at the width of the window would not show it.
    CHECK(ColorOnPaper(html, 2000) == RED);
    Show(stranger, "<div style='display: flex; height: 2000px'><div>" + Picture("red") + "</div><div>" + Picture("blue")
                       + "</div>"
                         "<style>body { margin: 0 } svg { width: 200px; flex: none }</style>");
    REQUIRE(Shows(BLUE));
    REQUIRE(html.PrepareForPaper());
    // On the screen the blue column spans 200 to 400 across, which includes the point that is
    // looked at. If the columns were printed side by side as well, the result would be blue.
    CHECK(ColorOnPaper(html) != BLUE);  // high columns stand one below another
    html.Invalidate();
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
    CHECK(Shows(BLUE));  // on the screen the columns stand side by side as before
}

TEST_CASE_FIXTURE(ScriptedPage, "a page is printed with its barcodes, whether it loads or draws them")
{
    const CString drawing = "<svg xmlns='http://www.w3.org/2000/svg' width='400' height='250'>";
    // None of the drawings names a colour, so black is the default of svg and canvas. The canvas
    // gets its content from a script and has none in its markup: a copy of the markup alone would
    // print it empty.
    const std::vector<CString> barcodes{
        drawing + "<rect width='400' height='250'/></svg>", drawing + "<path d='M0 0h400v250H0z'/></svg>",
        "<img src=\"data:image/svg+xml," + drawing + "<rect width='400' height='250'/></svg>\">",
        "<canvas id=bars width=400 height=250></canvas>"
        "<script>bars.getContext('2d').fillRect(0, 0, 400, 250)</script>"};
    for (cstr barcode : barcodes) {
        CAPTURE(barcode);
        Show(stranger, barcode);
        REQUIRE(html.PrepareForPaper());
        CHECK(ColorOnPaper(html) == RGB(0, 0, 0));
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "a page is printed only after a click, not by itself or after Esc")
{
    int printed = 0;
    WhenModal([&](CWnd&) {
        ++printed;
        PressKey(VK_ESCAPE);
    });
    html.SetFocusToDocument();
    Show(stranger, "<body bgcolor=#ff0000 onclick='print()' onkeydown='print(); bgColor = \"#0000ff\"'>statement"
                   "<script>print()</script>");
    REQUIRE(Shows(RGB(255, 0, 0)));
    // The key reaches the page, which turns blue to prove it, but Escape gives no permission to
    // print, and neither did loading the page. The click after it does.
    PressKey(VK_ESCAPE);
    CHECK(Shows(RGB(0, 0, 255)));
    CHECK(printed == 0);
    Click(html, {20, 20});
    CHECK(PumpUntil([&] { return printed == 1; }));
}

TEST_CASE_FIXTURE(ScriptedPage, "a receipt is printed as its page has asked, though that changes or closes at once")
{
    const CString receipt = "`" + Picture("red") + "`";
    const CString write = "w.document.write(" + receipt + "); w.document.close(); w.print(); w.close()";
    const CString hidden =
        "const f = document.createElement('iframe'); f.style.display = 'none'; document.body.append(f);";
    // In each way the red receipt exists only for a moment or only in a place other than the
    // visible page, which is blue: in a frame, in one made on the spot, in a window that closes at
    // once, in a canvas, in rules and shadow roots that the markup doesn't show, or in a page that
    // is changed back in the next statement. So red on paper proves that the content was taken at
    // the time of the call.
    const std::vector<CString> ways{
        "document.querySelector('iframe').contentWindow.print()",
        hidden + "f.src = '/frame'; f.onload = () => f.contentWindow.print()",
        hidden + "const w = f.contentWindow; " + write + "; f.remove()", "window.open('/receipt')",
        "document.querySelector('iframe').contentDocument.execCommand('print')",
        "const w = document.querySelector('iframe').contentWindow; " + write, "const w = window.open(''); " + write,
        // a cheque's picture of some MB
        "const { body } = frames[0].document; body.innerHTML = '<canvas width=1600 height=1000 style=width:400px>';"
        "const drawing = body.firstChild.getContext('2d'); drawing.fillStyle = 'red';"
        "drawing.fillRect(0, 0, 1600, 1000); const dots = drawing.createImageData(1600, 400);"
        "dots.data.forEach((dot, place) => dots.data[place] = Math.random() * 256);"
        "drawing.putImageData(dots, 0, 600); frames[0].print()",
        "const { body } = frames[0].document; body.innerHTML = '<style></style><p>paid</p><h1>paid</h1><div>';"
        "body.firstChild.sheet.insertRule('p { display: none }');"
        "const sheet = new frames[0].CSSStyleSheet(); sheet.replaceSync('h1 { display: none }');"
        "frames[0].document.adoptedStyleSheets = [sheet];"
        "body.lastChild.attachShadow({ mode: 'open' }).innerHTML = "
            + receipt + "; frames[0].print()",
        "const { body } = frames[0].document; body.innerHTML = '<img loading=lazy>';"
        "const file = new Blob([document.querySelector('svg').outerHTML.replace('blue', 'red')"
        ".replace('<svg', '<svg xmlns=\"http://www.w3.org/2000/svg\"')], { type: 'image/svg+xml' });"
        "body.firstChild.onload = () => { URL.revokeObjectURL(body.firstChild.src); frames[0].print(); };"
        "body.firstChild.src = URL.createObjectURL(file)",
        "const shop = document.querySelector('rect').style; shop.fill = 'red';"
        "frames[0].document.body.remove(); print(); shop.fill = ''",
        "const all = document.body.innerHTML; document.body.innerHTML = " + receipt
            + "; print(); document.body.innerHTML = all"};
    for (cstr way : ways) {
        CAPTURE(way);
        Show(stranger,
             "<body bgcolor=#ff0000>" + Picture("blue") + "<iframe srcdoc='" + Picture("red")
                 + "'></iframe><script>if (location.pathname == '/frame') document.body.innerHTML = " + receipt
                 + "; else if (location.pathname == '/receipt') { document.body.innerHTML = " + receipt
                 + "; onload = () => { print(); close(); } } else document.onclick = () => { " + way + " }</script>");
        REQUIRE(Shows(BLUE));
        std::optional<COLORREF> printed;
        // Runs while the dialog for printing is open. The sheet must already be fixed then, and
        // must hold the receipt alone: with the rest of the page it would be more than one sheet,
        // or show blue.
        WhenModal([&](CWnd&) {
            printed = ColorOnPaper(html);
            CHECK(html.CutIntoSheets(1000).size() == 1);
            PressKey(VK_ESCAPE);
        });
        Click(html, {300, 200});
        REQUIRE(PumpUntil([&] { return printed.has_value(); }));
        CHECK(printed == RED);

        REQUIRE(html.PrepareForPaper());  // the user's own wish is for the whole page again
        CHECK(ColorOnPaper(html) == BLUE);
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "printing a page that waits, hangs or goes ends no other one")
{
    Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><a href=/next style='display:block;height:99px'>next</a>"
                   "<script>if (location.pathname == '/next') { document.body.bgColor = '#0000ff';"
                   "document.write('<p>row'.repeat(30000)); }</script>");
    REQUIRE(Shows(RED));
    Click(html, {20, 20});
    REQUIRE(Shows(BLUE));
    // The wish to go back comes from a thread, but is posted to run on the test's own thread. That
    // works only while PrepareForPaper is still busy with the 30,000 rows and handles messages,
    // which is the moment in question.
    const std::jthread whilePrinting([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(700));
        PostCall([&] { html.GoBack(); });
    });
    html.PrepareForPaper();
    CHECK(Shows(RED));

    CVELHtmlCtrl bank;
    bank.Create(WS_CHILD | WS_VISIBLE, {0, 0, 100, 100}, this, 2);
    bank.AllowScripts(home.url);
    ScriptSite shop;
    shop.html.Exchange("<body bgcolor=#0000ff>");
    bank.Navigate(shop.url);
    REQUIRE(PumpUntil([&] { return GetShownColor(bank, {90, 90}) == BLUE; }));
    // The list from before is compared at the end of each round. Recovering from a page that hangs
    // must not cost the process that also holds the bank's page.
    const auto engines = WebEngineProcesses();
    const std::vector<CString> pages{"alert('x')", "onbeforeprint = () => { for (;;); }",
                                     "document.write('<p>row'.repeat(400000))"};
    for (cstr script : pages) {
        CAPTURE(script);
        html.Navigate(stranger.url);
        Show(stranger, "<body bgcolor=#ff0000><script>setTimeout(() => { " + script + " }, 300)</script>");
        std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(1));
        auto page = std::make_unique<CVELHtmlCtrl>();
        page->Create(WS_CHILD | WS_VISIBLE, {100, 0, 300, 100}, this, 3);
        page->AllowScripts(home.url);
        page->Navigate(stranger.url);
        std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(1));
        // Destroys the second control from within its own call of PrepareForPaper, as happens when
        // a user closes a window that is being printed.
        PostCall([&] { page.reset(); });
        page->PrepareForPaper();
        // Twice, since the first call may leave behind a state that the second one stumbles over.
        // The results don't matter here; what counts is that both return, and that the next page
        // can be shown and printed.
        html.PrepareForPaper();
        html.PrepareForPaper();
        Show(shop, "<body bgcolor=#0000ff>");
        CHECK(Shows(BLUE));
        CHECK(html.PrepareForPaper());
        CHECK(WebEngineProcesses() == engines);
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "a stranger's large sheets are drawn beside a bank that goes on")
{
    Guarded<std::vector<std::chrono::steady_clock::time_point>> beats;
    ScriptSite bank;
    const auto beat = [&] { beats.With([](auto& times) { times.push_back(std::chrono::steady_clock::now()); }); };
    bank.http.Post("/beat", [&](const httplib::Request&, httplib::Response&) { beat(); });
    CVELHtmlCtrl other;
    other.Create(WS_CHILD | WS_VISIBLE, {0, 0, 100, 100}, this, 2);
    other.AllowScripts(home.url);
    bank.html.Exchange(
        "<body bgcolor=#0000ff><script>setInterval(() => fetch('/beat', { method: 'POST' }), 100)</script>");
    other.Navigate("http://bank.example" + GetSubstringAfter(bank.url, "127.0.0.1"));
    REQUIRE(PumpUntil([&] { return GetShownColor(other, {90, 90}) == BLUE; }));
    Show(stranger, "<style>@page { size: 3000mm 3000mm; margin: 0 } @media print { div { height: 2990mm;"
                   "background: linear-gradient(red, blue); break-after: page } }</style><body bgcolor=#ff0000>print"
                   "<script>for (let i = 0; i < 8; ++i) document.body.append(document.createElement('div'));"
                   "onclick = () => print()</script>");
    REQUIRE(Shows(RED));
    bool isPrinted = false;
    WhenModal([&](CWnd&) {
        isPrinted = true;
        // Adds a last mark when the sheets are done. Without it a bank that had stood still until
        // the very end would leave no gap between two marks to measure.
        beat();
        PressKey(VK_ESCAPE);
    });
    beats.Exchange({});
    ClickInNewPage({300, 200});
    REQUIRE(PumpUntil([&] { return isPrinted; }));
    const auto times = beats.Get();
    REQUIRE(times.size() > 2);
    auto longest = times[1] - times[0];
    for (std::size_t beat = 2; beat < times.size(); ++beat)
        longest = std::max(longest, times[beat] - times[beat - 1]);
    // Compares with the length of the whole print instead of a fixed time, so a slow machine
    // doesn't fail. If the sheets took six seconds, the bank may have been silent for less than
    // two at a stretch.
    CHECK(longest < (times.back() - times.front()) / 3);
}

TEST_CASE_FIXTURE(ScriptedPage, "a stranger can't hold up a bank's page by showing the bank in a frame")
{
    ScriptSite bank;
    const CString server = "http://bank.example" + GetSubstringAfter(bank.url, "127.0.0.1");
    // The same address behaves in two ways: as a page of its own it turns green at a click, inside
    // a frame it loops for 90 seconds. If the engine put both into one process because they have
    // the same server, the click would have no effect for that long.
    bank.html.Exchange("<body bgcolor=#ff0000 style='height:300px' onclick=\"bgColor = '#00ff00'\"><script>"
                       "if (self != top) for (const end = Date.now() + 90000; Date.now() < end;);</script>");
    html.Navigate(server);
    REQUIRE(Shows(RED));
    CVELHtmlCtrl other;
    other.Create(WS_CHILD | WS_VISIBLE, {0, 0, 100, 100}, this, 2);
    other.AllowScripts(home.url);
    stranger.html.Exchange("<body bgcolor=#0000ff>news<iframe hidden src=" + server + "></iframe>");
    other.Navigate(stranger.url);
    REQUIRE(PumpUntil([&] { return GetShownColor(other, {90, 90}) == BLUE; }));
    ClickInNewPage({100, 100});
    CHECK(Shows(GREEN));
    ForgetWebSession();  // ends the frame
}

TEST_CASE_FIXTURE(ScriptedPage, "a page that fills the process of all pages is ended, and no other one")
{
    const CString bank = "http://bank.example" + GetSubstringAfter(stranger.url, "127.0.0.1");
    CVELHtmlCtrl other;
    other.Create(WS_CHILD | WS_VISIBLE, {0, 0, 100, 100}, this, 2);
    other.AllowScripts(home.url);
    // Makes the page of the bank look busy as well, 20 ms at a time. Choosing the culprit by mere
    // activity could end this one instead.
    stranger.html.Exchange("<body bgcolor=#0000ff><script>"
                           "setInterval(() => { for (const end = Date.now() + 20; Date.now() < end;); }, 1)</script>");
    other.Navigate(bank);
    REQUIRE(PumpUntil([&] { return GetShownColor(other, {90, 90}) == BLUE; }));
    const auto engines = WebEngineProcesses();
    // Two workers ask for the caches up to 50 times every five milliseconds, each time under a new
    // name of more than 9000 letters. That loads the process that serves all the pages, while the
    // page itself does nothing noticeable.
    Show(stranger, "<body bgcolor=#ff0000><script>const flood = new Blob([`let i = 0; setInterval(() => {"
                   "if (i < 90000) for (let k = 0; k < 50; ++k) caches.open('a'.repeat(9000) + Math.random() + ++i);"
                   "}, 5)`]); for (let k = 0; k < 2; ++k) new Worker(URL.createObjectURL(flood))</script>");
    CHECK(PumpUntil([&] { return ShowsText(html, "已停止執行"); }));
    CHECK(GetShownColor(other, {90, 90}) == BLUE);
    CHECK(WebEngineProcesses() == engines);
    ForgetWebSession();  // gives the memory back
}

TEST_CASE_FIXTURE(ScriptedPage, "an advertisement that fills the process of all pages ends without the page around it")
{
    ScriptSite ads;
    // It hides what it sends by busy workers, and sends much to the page, which seems to send as well.
    ads.html.Exchange("<script>const much = 'x'.repeat(2e7), store = indexedDB.open('store');"
                      "store.onupgradeneeded = () => store.result.createObjectStore('all');"
                      "const fill = () => { const step = store.result.transaction('all', 'readwrite');"
                      "step.objectStore('all').put(much, Math.random()); step.oncomplete = fill; };"
                      "onmessage = () => { fill(); setInterval(() => parent.postMessage(much, '*'), 100);"
                      "for (let worker = 0; worker < 4; ++worker)"
                      "new Worker(URL.createObjectURL(new Blob(['for (;;);']))); }</script>");
    // Typing a letter sets the frame off. The page restarts a timer of three seconds with each
    // message from the frame, so blue says two things: the messages have ceased, and the page that
    // received them still runs its scripts.
    Show(stranger, "<body bgcolor=#ff0000><input oninput=\"frames[0].postMessage('', '*')\">"
                   "<iframe hidden src=http://ads.example"
                       + GetSubstringAfter(ads.url, "127.0.0.1")
                       + "></iframe><script>let end; onmessage = () => { clearTimeout(end);"
                         "end = setTimeout(() => document.body.bgColor = '#0000ff', 3000); }</script>");
    ClickInNewPage({20, 20});
    TypeText("1");
    CHECK(Shows(BLUE));  // no message comes any more
    ForgetWebSession();  // gives the memory back
}

TEST_CASE_FIXTURE(ScriptedPage, "a page that is left gives back the connections that its frames have taken")
{
    // A server that takes connections, and never answers.
    const int silent = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const ScopeExit closing([silent] { close(silent); });
    // Port 0 lets the system choose. getsockname puts the chosen one back into address, from where
    // it goes into the page below; it must therefore follow bind.
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    REQUIRE(bind(silent, reinterpret_cast<sockaddr*>(&address), size) == 0);
    REQUIRE(listen(silent, 1000) == 0);
    getsockname(silent, reinterpret_cast<sockaddr*>(&address), &size);
    const CString port = GetSubstringAfter(stranger.url, "127.0.0.1");
    ScriptSite ads;
    // 360 requests spread over 60 names are six for each, as many connections as browsers open to
    // one server. Together they exceed the 256 that Chromium keeps open in all. The doubled braces
    // stand for single ones in fmt.
    ads.html.Exchange(fmt::format("<script>for (let n = 0; n < 360; ++n) fetch('http://' + n % 60 + '.example:{}/' + n,"
                                  "{{ mode: 'no-cors' }})</script>",
                                  ntohs(address.sin_port)));
    Show(stranger, "<body bgcolor=#ff0000><iframe src=http://ads.example" + GetSubstringAfter(ads.url, "127.0.0.1")
                       + "></iframe>");
    REQUIRE(Shows(RED));
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(1));
    stranger.html.Exchange("<body bgcolor=#0000ff>");
    // The bank's page needs a new connection. It can get one only if leaving the page has ended
    // the requests of its frame, for the silent server never will.
    html.Navigate("http://bank.example" + port);
    CHECK(Shows(BLUE));
}

TEST_CASE_FIXTURE(ScriptedPage, "a form in a frame takes its data to the frame that it names, else to the whole page")
{
    ScriptSite bank;
    bank.http.Post("/pay", [&](const httplib::Request& request, httplib::Response& response) {
        bank.heard.Exchange(request.body);
        response.set_content("<body bgcolor=#0000ff>", "text/html");
    });
    const struct {
        CString target;
        bool isOfOtherServer;
        COLORREF page;
    } cases[] = {
        {"pay", false, RGB(255, 0, 0)},
        {"pay", true, RGB(0, 0, 255)},  // can't reach the frame of that name
        {"_blank", true, RGB(0, 0, 255)},
    };
    for (const auto& [target, isOfOtherServer, page] : cases) {
        CAPTURE(target);
        const CString form = "<body style=margin:0><form method=post target=" + target + " action=" + bank.url
                             + "/pay><button name=sum value=12 style='width:99px;height:99px;background:lime'>";
        // The site serves this form for the cases in which the frame is of the other server; in
        // the first case the same text goes into srcdoc. Notes of the round before are removed
        // next, since "sum=12" would be found there.
        bank.html.Exchange(form);
        bank.heard.Exchange("");
        Show(stranger, "<body bgcolor=#ff0000 style=margin:0><iframe frameborder=0 width=100 height=100 "
                           + (isOfOtherServer ? "src=" + bank.url : "srcdoc=\"" + form + "\"")
                           + "></iframe><iframe name=pay width=100 height=100></iframe>");
        REQUIRE(PumpUntil([&] { return GetShownColor(html, {50, 50}) == RGB(0, 255, 0); }));
        constexpr std::chrono::milliseconds untilItTakesClicks{600};  // another server's frame that has just appeared
        std::ignore = RunLoopUntil([] { return false; }, untilItTakesClicks);
        Click(html, {50, 50});
        CHECK(PumpUntil([&] { return bank.Heard("sum=12"); }));
        // Red means that the answer went into the small frame "pay" and left the page alone. Blue
        // means that it took the whole window, as it must where the name can't be reached.
        CHECK(Shows(page));
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "a frame may load itself again, but the answer to a form only if the user agrees")
{
    int payments = 0;
    stranger.http.Post("/pay", [&](const httplib::Request&, httplib::Response& response) {
        ++payments;
        response.set_content("<body bgcolor=#00ff00 onclick=\"location = '#'; location.reload()\">paid", "text/html");
    });
    Show(stranger, "<body bgcolor=#0000ff style='margin:0'><script>if (self != top) document.write("
                   "'<form method=post action=/pay><button style=width:200px;height:99px>pay</button></form>"
                   "<button style=width:200px;height:40px onclick=location=`#`;location.reload()>again'); else {"
                   "document.body.bgColor = '#ff0000'; document.write("
                   "'<iframe src=/form frameborder=0 width=400 height=300></iframe>'); }</script>");
    REQUIRE(Shows(BLUE));
    stranger.heard.Exchange("");
    // The second button reloads the frame, which holds an ordinary page. This has to happen
    // without a question, so a new request for "/form" is enough.
    Click(html, {20, 130});
    CHECK(PumpUntil([&] { return stranger.Heard("/form"); }));
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
    for (const COLORREF shown : {BLUE, GREEN, GREEN}) {
        REQUIRE(Shows(shown));
        Click(html, {20, 20});
    }
    // The answer to the payment wants to load itself again, which would send the data a second
    // time. With "No" the count stays at one, and the page can ask again after the next click;
    // "Yes" lets the second payment through.
    for (const int button : {IDNO, IDYES}) {
        REQUIRE(PumpUntil([&] { return ShowsText(html, "可能會重複付款"); }));
        CHECK(payments == 1);
        Click(*html.GetWindow(GW_CHILD)->GetDlgItem(button));
        if (button == IDNO)
            ClickInNewPage({20, 20});
    }
    CHECK(PumpUntil([&] { return payments == 2; }));
}

TEST_CASE_FIXTURE(ScriptedPage, "a page whose frames ask for files and are gone at once ends nothing, and gets none")
{
    // Each frame goes just when its file comes, however slow the engine: the other request takes as long as the file's.
    Show(stranger, R"(<script>onload = async () => {
        for (let removed = 0;; ++removed) {
            const frame = document.createElement('iframe');
            frame.src = '/file?' + removed;
            document.body.append(frame);
            await fetch('/removed' + removed);
            frame.remove();
        }
    }</script>)");
    CHECK(PumpUntil([&] { return stranger.Heard("/removed50"); }));
    CHECK(told.empty());
}

namespace {

// Every name leads to this machine.
const int withNames =
    setenv("QTWEBENGINE_CHROMIUM_FLAGS", "--host-resolver-rules=\"MAP *.example 127.0.0.1\"", /*replace*/ 1);

// A bank whose pages need a login. Its colours: blue asks for the password, red has the form for a payment, and green
// says that it was paid.
struct Bank {
    // The three handlers are made to work together: the pre-routing one sees all requests, notes
    // their cookies and answers GET itself; posts go on to the two handlers above it. "/in"
    // replaces the cookie id=old by id=new, and that value alone opens the account.
    Bank()
    {
        site.http.Post("/in", [](const httplib::Request&, httplib::Response& response) {
            response.set_header("Set-Cookie", "id=new; HttpOnly; path=/");
            response.set_redirect("/account");
        });
        site.http.Post("/pay", [this](const httplib::Request&, httplib::Response& response) {
            ++payments;
            response.set_content("<body bgcolor=#00ff00 style='margin:0' onclick='location.reload()'>"
                                 "<a href=/pay onclick='event.stopPropagation()'>paid; another payment</a>",
                                 "text/html");
        });
        site.http.set_pre_routing_handler([this](const httplib::Request& request, httplib::Response& response) {
            const CString host = GetSubstringBefore(request.get_header_value("Host"), ":");
            cookies.With([&](auto& all) { all[host + request.path] = request.get_header_value("Cookie"); });
            if (request.method == "POST")
                return httplib::Server::HandlerResponse::Unhandled;
            if (request.path == "/out")
                response.set_header("Set-Cookie", "id=; path=/; Max-Age=0");
            // Lets a test act while the account is being loaded again, with the old page still on
            // the screen.
            if (request.path == "/account" && isSlow)
                std::this_thread::sleep_for(std::chrono::seconds(2));
            // Compares the whole header, so any further cookie beside id=new would count as not
            // logged in. A visitor without a login gets id=old with each page, except on "/out",
            // which deletes the cookie.
            const bool isLoggedIn = request.get_header_value("Cookie") == "id=new" && request.path != "/out";
            if (!isLoggedIn && request.path != "/out")
                response.set_header("Set-Cookie", "id=old; HttpOnly; path=/");
            response.set_content(isLoggedIn ? "<body bgcolor=#ff0000 style='margin:0'><form method=post action=/pay>"
                                              "<button style='width:200px;height:99px'>pay"
                                            : "<body bgcolor=#0000ff style='margin:0'><form method=post action=/in>"
                                              "<button style='width:200px;height:99px'>log in",
                                 "text/html");
            return httplib::Server::HandlerResponse::Handled;
        });
    }
    CString Url(cstr host, cstr path) const
    {
        return "http://" + host + GetSubstringAfter(site.url, "127.0.0.1") + path;
    }

    ScriptSite site;
    Guarded<std::map<CString, CString>> cookies;  // that came with the last request for each page
    std::atomic<int> payments = 0;
    std::atomic<bool> isSlow = false;
};

}  // namespace

TEST_CASE_FIXTURE(ScriptedPage, "a bank's login stays with its own server, over a reload, and ends with its log-out")
{
    Bank bank;
    html.Navigate(bank.Url("www.bank.example", "/account"));
    REQUIRE(Shows(BLUE));
    Click(html, {20, 20});
    REQUIRE(Shows(RED));
    html.Navigate(bank.Url("www.bank.example", "/account"));
    // The page before is red as well. Waiting for the end of loading makes sure that the colour is
    // that of the new answer.
    REQUIRE(PumpUntil([&] { return !html.IsLoading(); }));
    CHECK(Shows(RED));
    html.Navigate(bank.Url("blog.www.bank.example", "/"));
    REQUIRE(Shows(BLUE));
    // A host below that of the bank must not get the login, since the cookie was set without a
    // domain. The empty entry shows that nothing was sent at all.
    CHECK(bank.cookies.Get()["blog.www.bank.example/"] == "");
    html.Navigate(bank.Url("www.bank.example", "/out"));
    REQUIRE(Shows(BLUE));
    html.Navigate(bank.Url("www.bank.example", "/account"));
    REQUIRE(PumpUntil([&] { return !html.IsLoading(); }));
    CHECK(Shows(BLUE));
    // The log-out has deleted the cookie, so the request for the account carries none. Checking
    // the colour alone would not tell an absent cookie from the worthless id=old.
    CHECK(bank.cookies.Get()["www.bank.example/account"] == "");
}

TEST_CASE_FIXTURE(ScriptedPage,
                  "a payment that is pressed while its page loads again is made once, and its answer stays")
{
    Bank bank;
    html.Navigate(bank.Url("www.bank.example", "/account"));
    REQUIRE(Shows(BLUE));
    Click(html, {20, 20});
    REQUIRE(Shows(RED));
    bank.isSlow = true;
    html.Navigate(bank.Url("www.bank.example", "/account"));
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
    // Half a second into a reload that takes two, the old page still takes presses. The payment
    // must win over the reload: after three more seconds, when the slow answer is long due, the
    // paid page still stands.
    Click(html, {20, 20});
    CHECK(Shows(GREEN));
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(3));
    CHECK(Shows(GREEN));
    CHECK(html.GetUrl() == bank.Url("www.bank.example", "/account"));  // the answer's own address could pay again
    html.Reload();                                                     // would lose the answer
    REQUIRE(PumpUntil([&] { return ShowsText(html, "表單已送出"); }));
    Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDNO));
    Click(html, {300, 200});  // the answer loads itself again
    REQUIRE(PumpUntil([&] { return ShowsText(html, "可能會重複付款"); }));
    Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDNO));
    CHECK(Shows(GREEN));
    // Near the top is the link of the answer. It asks for "/pay" by GET, which the bank answers
    // with the form, and leads there without a question because no data is sent again.
    Click(html, {20, 8});
    CHECK(Shows(RED));
    CHECK(bank.payments == 1);

    ClickInNewPage({20, 20});
    REQUIRE(Shows(GREEN));
    html.Reload();
    REQUIRE(PumpUntil([&] { return ShowsText(html, "表單已送出"); }));
    Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDYES));
    CHECK(Shows(RED));  // the form: to ask for the answer's address could pay again
    CHECK(bank.payments == 2);
}

TEST_CASE_FIXTURE(ScriptedPage, "when all sites' pages end at once, each can be loaded again, and none pays again")
{
    Bank bank;
    html.Navigate(bank.Url("cheque.example", "/account"));
    for (const COLORREF color : {BLUE, RED}) {
        REQUIRE(Shows(color));
        ClickInNewPage({20, 20});
    }
    REQUIRE(Shows(GREEN));
    std::array<CVELHtmlCtrl, 4> others;
    for (UINT number = 0; CVELHtmlCtrl & other : others) {
        // Each control gets a number of its own, 2 to 5, and below a site of its own, site1 to
        // site4, so that the engine has several pages' processes to lose.
        other.Create(WS_CHILD | WS_VISIBLE, GetClientRect(), this, 2 + number);
        other.AllowScripts(home.url);
        other.Navigate(bank.Url(fmt::format("site{}.example", ++number), "/"));
        REQUIRE(PumpUntil([&] { return GetShownColor(other, {300, 200}) == BLUE; }));
    }
    // Goes two levels down: the engine's children start the processes of the pages, and it is
    // those that are killed. The engine itself keeps running, unlike in the earlier test in which
    // it is the one to go.
    for (const pid_t engine : WebEngineProcesses())
        for (const pid_t starter : ChildrenOf(engine))
            for (const pid_t page : ChildrenOf(starter))
                kill(page, SIGKILL);

    for (CVELHtmlCtrl& other : others) {
        REQUIRE(PumpUntil([&] { return ShowsText(other, "網頁沒有回應"); }));
        other.Reload();
        CHECK(PumpUntil([&] { return GetShownColor(other, {300, 200}) == BLUE; }));
    }
    REQUIRE(PumpUntil([&] { return ShowsText(html, "網頁沒有回應"); }));
    bank.cookies.Exchange({});
    // The lost page was the answer to a payment. Reloading it has to lead to the form and not to
    // "/pay", neither with its data nor without: the emptied list of cookies would show any
    // request for that path.
    html.Reload();
    CHECK(Shows(RED));
    CHECK_FALSE(bank.cookies.Get().contains("cheque.example/pay"));
}

TEST_CASE_FIXTURE(ScriptedPage, "a login at another server returns by a posted form, to what the shop has stored")
{
    Bank bank;
    ScriptSite login;
    const CString loginUrl = "http://login.example" + GetSubstringAfter(login.url, "127.0.0.1") + "/";
    login.html.Exchange("<form method=post action='" + bank.Url("shop.example", "/pay")
                        + "'></form><script>document.forms[0].submit()</script>");
    html.Navigate(bank.Url("shop.example", "/"));  // sets a cookie
    REQUIRE(Shows(BLUE));
    // The other server's page posts a form back to the shop at once. Browsers may withhold cookies
    // from a post that comes from another site; the shop would then not find what it had stored,
    // so the request must carry id=old.
    html.Follow(loginUrl);
    REQUIRE(Shows(GREEN));
    CHECK(bank.cookies.Get()["shop.example/pay"] == "id=old");
}

TEST_CASE_FIXTURE(ScriptedPage, "a page that waits long for its server goes on when the answer has come")
{
    stranger.http.Post("/slow", [](const httplib::Request&, httplib::Response&) {
        std::this_thread::sleep_for(std::chrono::seconds(22));
    });
    // A synchronous request halts the page's script for the 22 seconds that the server takes. The
    // control can't tell this from an endless loop and says that the page doesn't answer, but it
    // must leave the page alive and take the message back when the script goes on.
    Show(stranger, "<body bgcolor=#ff0000><script>onload = () => setTimeout(() => {"
                   "const request = new XMLHttpRequest; request.open('POST', '/slow', false); request.send();"
                   "document.body.bgColor = '#00ff00'; }, 500)</script>");
    CHECK(PumpUntil([&] { return ShowsText(html, "網頁沒有回應"); }));
    CHECK(Shows(GREEN));
    CHECK(PumpUntil([&] { return !ShowsText(html, "網頁沒有回應"); }));
}

TEST_CASE_FIXTURE(ScriptedPage, "a page whose picture stands still is marked, though its scripts go on")
{
    // The filter makes each picture of the large layer extremely costly, while the page's script
    // has nothing to do. A check that merely asks the scripts for a sign of life would find the
    // page in order.
    Show(stranger, "<svg width=0 height=0><filter id=f><feTurbulence numOctaves=255 /></filter></svg>"
                   "<div style='filter: url(#f)'><div style='width: 9000px; height: 9000px; will-change: transform'>");
    CHECK(PumpUntil([&] { return ShowsText(html, "網頁沒有回應"); }));
    ForgetWebSession();  // otherwise no page would be drawn for a minute
}

TEST_CASE_FIXTURE(ScriptedPage, "a page that asks for thousands of files at once gets some, and others a second later")
{
    // Each request yields 1 if it succeeded and 0 if it was refused. "/bounded" is asked for only
    // if both occur among the 5000, and that request itself, a second later, must get through
    // again.
    stranger.html.Exchange(
        "<script>const ask = () => fetch('/x').then(() => 1, () => 0);"
        "Promise.all(Array.from({ length: 5000 }, ask)).then(answers => setTimeout(() =>"
        "fetch(answers.includes(0) && answers.includes(1) ? '/bounded' : '/endless'), 1000))</script>");
    html.Navigate(stranger.url);
    CHECK(PumpUntil([&] { return stranger.Heard("/bounded"); }));

    // A frame that asks for as many doesn't keep its page from a payment.
    ScriptSite bank;
    // The frame starts 500 requests every 50 ms. Promise.all in the page around it fails if a
    // single one of its twenty is refused, so "/paid" means that all of them were let through.
    stranger.html.Exchange("<script>setInterval(() => { for (let i = 0; i < 500; ++i) fetch('/x').catch(() => 0) }, 50)"
                           "</script>");
    bank.html.Exchange("<iframe src=" + stranger.url
                       + "></iframe><script>setTimeout(() => Promise.all("
                         "Array.from({ length: 20 }, () => fetch('/pay'))).then(() => fetch('/paid')), 1000)</script>");
    html.Navigate("http://bank.example" + GetSubstringAfter(bank.url, "127.0.0.1"));
    CHECK(PumpUntil([&] { return bank.Heard("/paid"); }));
}

TEST_CASE_FIXTURE(
    ScriptedPage,
    "a word is composed in a page's field, but not in a password, and stays when the user clicks elsewhere")
{
    Show(home,
         "<body bgcolor=#ff0000 style='margin:0'><style>input { display: block; height: 40px; width: 200px }</style>"
         "<input id=one oninput='say()'><input id=two oninput='say()'><input type=password><input type=button><p>text"
         "<script>function say() { external.OnWriteLog(one.value + '/' + two.value); }"
         "let pressed; onkeydown = event => pressed = event.key;"
         "onkeyup = event => event.key == 'Backspace' && pressed != event.key && "
         "external.OnWriteLog('deleted')</script>");
    REQUIRE(Shows(RED));
    Click(html, {20, 20});
    REQUIRE(PumpUntil(IsInputMethodOn));
    // A text that is still being composed shows in the field already, and the page hears of it.
    // The empty text after it takes it back without a trace.
    ComposeText("ㄊㄞ");
    CHECK(IsTold("ㄊㄞ/"));
    ComposeText("");
    CHECK(IsTold("/"));
    TypeText("𠮷");  // of a name: a letter with two parts
    CHECK(IsTold("𠮷/"));
    // The page writes "deleted" when a Backspace is released that it never saw pressed. Such a
    // stray key could betray that letters were replaced by way of deleting; none may occur while
    // composing. The real Backspace then has to remove the letter with its two halves at once.
    CHECK(std::ranges::count(told, "deleted") == 0);
    PressKey(VK_BACK);
    CHECK(IsTold("/"));
    ComposeText("台");
    CHECK(IsTold("台/"));
    // Leaves the field while the letter is still being composed. It must stay where it was begun,
    // and the "1" goes into the second field, hence "台/1".
    Click(html, {20, 60});
    TypeText("1");
    CHECK(IsTold("台/1"));
    Click(html, {20, 140});
    REQUIRE(PumpUntil([&] { return !html.IsEditing(); }));
    // The focus is on a button, so this letter has no place to go. The next entry, "台/12", proves
    // that it wasn't kept back and put into the field that is clicked afterwards.
    TypeText("北");
    Click(html, {20, 60});
    TypeText("2");
    CHECK(IsTold("台/12"));
    Click(html, {20, 100});
    CHECK(PumpUntil([] { return !IsInputMethodOn(); }));  // a password is typed as it is
}

TEST_CASE_FIXTURE(ScriptedPage, "a page copies one text for a click, and none once the user has left it")
{
    SetClipboardText("122");
    Show(stranger,
         "<body bgcolor=#ff0000>text<script>onclick = () => { let n = 0; setInterval(() => {"
         "const text = document.createElement('input'); document.body.append(text); text.value = 'page' + ++n;"
         "text.select(); document.execCommand('copy'); text.remove(); }, 50); }</script>");
    REQUIRE(Shows(RED));
    Click(html, {20, 20});
    CHECK(PumpUntil([] { return GetClipboardText().starts_with("page"); }));
    CTestWindow elsewhere;
    // The page goes on copying every 50 ms, about twenty times in the second that follows. With
    // the focus in another window none of these may replace the user's text.
    elsewhere.SetFocus();
    SetClipboardText("122");
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(1));
    CHECK(GetClipboardText() == "122");

    CVELHtmlCtrl other;
    other.Create(WS_CHILD | WS_VISIBLE, {0, 0, 100, 100}, this, 2);
    other.AllowScripts(home.url);
    ScriptSite bank;
    bank.html.Exchange("<body bgcolor=#0000ff>");
    other.Navigate(bank.url);
    REQUIRE(PumpUntil([&] { return GetShownColor(other, {50, 50}) == BLUE; }));
    for (const CString copy :
         {"text.select(); document.execCommand('copy')", "text.select(); document.execCommand('cut')",
          "navigator.clipboard.writeText('page')",
          "addEventListener('beforecopy', event => { event.clipboardData.setData('text/plain', 'page');"
          "event.preventDefault(); }, { once: true }); document.execCommand('copy')"}) {
        CAPTURE(copy);
        Show(stranger, "<body bgcolor=#ff0000><input id=text><script>setInterval(() => { text.value = 'page'; " + copy
                           + "; }, 50)</script>");
        REQUIRE(Shows(RED));
        ClickInNewPage({300, 100});
        CHECK(PumpUntil([] { return GetClipboardText() == "page"; }));
        other.SetFocus();
        // The keys are pressed in the other window. They must not renew the permission of the page
        // in this one, whose script tries six more times in each pause of 300 ms.
        for (const char key : {'A', 'B'}) {
            SetClipboardText("122");
            PressKey(key);
            std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(300));
        }
        CHECK(GetClipboardText() == "122");
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "a page copies by either way after a click, and can't read what the user has copied")
{
    SetClipboardText("secret");
    Show(stranger, "<body bgcolor=#ff0000>text<script>document.onclick = async () => { document.onclick = () =>"
                   "navigator.clipboard.write([new ClipboardItem({ 'text/plain': new Blob(['amount']) })]);"
                   "const read = await navigator.clipboard.readText().catch(() => 'refused');"
                   "navigator.clipboard.writeText('account ' + read); }</script>");
    REQUIRE(Shows(RED));
    html.SetFocus();
    // Pasting gives the engine the text, from where a page might be able to read it. The page's
    // own attempt must fail nevertheless, so that it copies "account refused" and not "account
    // secret".
    html.Paste();  // hands the text to the engine
    Click(html, {20, 20});
    CHECK(PumpUntil([] { return GetClipboardText() == "account refused"; }));
    ClickInNewPage({20, 20});  // nobody is faster
    CHECK(PumpUntil([] { return GetClipboardText() == "amount"; }));
    // The message stands between the click and the copy. Answering it must not use up the
    // permission that the click has given.
    Show(stranger, "<body bgcolor=#ff0000>text<script>onclick = () => { alert('Copy?');"
                   "navigator.clipboard.writeText('after a message'); }</script>");
    REQUIRE(Shows(RED));
    ClickInNewPage({20, 20});
    REQUIRE(PumpUntil([&] { return ShowsText(html, "Copy?"); }));
    Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDOK));
    CHECK(PumpUntil([] { return GetClipboardText() == "after a message"; }));
    CVELHtmlCtrl other;
    other.Create(WS_CHILD | WS_VISIBLE, {0, 0, 100, 100}, this, 2);
    other.AllowScripts(home.url);
    ScriptSite ad;
    ad.html.Exchange(
        "<body bgcolor=#0000ff><input id=text value=theirs size=1><script>setInterval(() => {"
        "navigator.clipboard?.writeText('theirs'); text.select(); document.execCommand('copy'); }, 50)</script>");
    other.Navigate(ad.url);
    REQUIRE(PumpUntil([&] { return GetShownColor(other, {90, 90}) == BLUE; }));
    Show(stranger, "<body bgcolor=#00ff00>news<iframe src='http://ad.example" + GetSubstringAfter(ad.url, "127.0.0.1")
                       + "' style='position:fixed;top:0;left:100px'></iframe>");
    REQUIRE(PumpUntil([&] { return GetShownColor(html, {300, 100}) == BLUE; }));
    SetClipboardText("122");
    // Clicks the page beside the frame, which begins 100 pixels from the left. The frame tries to
    // copy by both ways every 50 ms, and so does the page in the other window; a click that is
    // meant for neither must not help them.
    ClickInNewPage({20, 20});
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(1));
    CHECK(GetClipboardText() == "122");
}

TEST_CASE_FIXTURE(ScriptedPage, "another site's frame takes letters, the wheel, a copy and a press as any page does")
{
    ScriptSite shop;
    shop.html.Exchange(
        "<body bgcolor=#0000ff style='margin:0;height:2000px;font:40px monospace'><input id=field size=9 "
        "style='height:60px;display:block'>account<script>onscroll = () => fetch('/down?' + scrollY);"
        "field.oninput = () => fetch('/name?' + field.value);"
        "onclick = () => { parent.postMessage({ turnedTo: [20, 200, 0] }, '*'); fetch('/clicked'); }</script>");
    Show(stranger,
         "<body bgcolor=#ff0000 style='margin:0;height:3000px'><iframe style='position:fixed;left:100px;top:0;"
         "width:350px;height:250px;border:0' src='http://shop.example"
             + GetSubstringAfter(shop.url, "127.0.0.1")
             + "'></iframe><script>onscroll = () => fetch('/down?' + scrollY); onwheel = () => "
               "fetch('/turned')</script>");
    REQUIRE(Shows(BLUE));
    html.SetFocus();
    ClickInNewPage({150, 20});
    REQUIRE(PumpUntil([&] { return shop.Heard("/clicked"); }));
    TypeText("a王𠮷b");
    // The letters arrive in their order and complete, including the one that needs two units in
    // UTF-16. In the address each appears as its bytes in UTF-8: E7 8E 8B for the first and F0 A0
    // AE B7 for the second.
    CHECK(PumpUntil([&] { return shop.Heard("/name?a%E7%8E%8B%F0%A0%AE%B7b"); }));
    for (const int notches : {1, 2}) {
        TurnWheel(html, {300, 200}, -1);
        // One notch scrolls by 60 pixels, so two make 120. The note is of the frame's server,
        // which shows that the wheel turned the frame and not the page below it.
        CHECK(PumpUntil([&] { return shop.Heard(fmt::format("/down?{}", 60 * notches)); }));
    }
    TurnWheel(html, {20, 200}, -1);
    CHECK(PumpUntil([&] { return stranger.Heard("/down?60"); }));
    TurnWheel(html, {300, 200}, 2);
    CHECK(PumpUntil([&] { return shop.Heard("/down?0"); }));
    // The frame begins at 100 across and its field is 60 high, so this point lies on the word
    // "account" below the field. A double click marks the whole word, which the copy then brings
    // to the clipboard.
    DoubleClick(html, {180, 80});
    CHECK(PumpUntil([&] { return html.HasSelection(); }));
    html.Copy();
    CHECK(PumpUntil([&] { return GetClipboardText() == "account"; }));
    // Leaves the frame in the middle of marking, as it were. The wheel beside the frame must reach
    // the page around it again afterwards.
    Drag(html, {180, 80}, {250, 90});
    stranger.heard.Exchange("");
    TurnWheel(html, {20, 200}, 1);
    CHECK(PumpUntil([&] { return stranger.Heard("/turned"); }));
    for (ScriptSite* const site : {&shop, &stranger})
        site->heard.Exchange("");
    // With this click the frame sends its parent a message that looks like a turn of the wheel.
    // The pause gives it time to take effect; the page around must not see any turn.
    ClickInNewPage({300, 200});
    CHECK(PumpUntil([&] { return shop.Heard("/clicked"); }));
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
    CHECK_FALSE(stranger.Heard("/turned"));  // the frame can't turn the wheel for the user
}

TEST_CASE_FIXTURE(ScriptedPage, "a page that comes after a failure shows no caret while another window has the keys")
{
    const CString page = "<input autofocus><script>setTimeout(() => fetch('/has-keys-' + document.hasFocus()), 500)"
                         "</script>";
    html.SetFocus();
    Show(stranger, page);
    REQUIRE(PumpUntil([&] { return stranger.Heard("/has-keys-true"); }));
    // Nothing listens at this port, so the control shows its own message, and the page's view is
    // replaced. The state of the focus has to be handed on to the next view as it is by then, not
    // as it was before the failure.
    html.Navigate("http://127.0.0.1:1/");
    REQUIRE(PumpUntil([&] { return ShowsText(html, "無法顯示"); }));
    SetFocus();
    Show(stranger, page);
    CHECK(PumpUntil([&] { return stranger.Heard("/has-keys-false"); }));
}

TEST_CASE_FIXTURE(ScriptedPage, "data of any bytes are sent with the program's headers, and their answer shows")
{
    // The length is given because the text has a zero byte inside: six letters of "time=1" and six
    // further bytes. The server must get all twelve, with the line breaks as they are.
    const std::string data("time=1\0\r\n\xff&\n", 12);
    std::string heard;
    ScriptSite other;
    other.html.Exchange("<body bgcolor=#ff0000>");
    const CString there = "http://other.example" + GetSubstringAfter(other.url, "127.0.0.1") + "/";
    home.http.Post("/login", [&](const httplib::Request& request, httplib::Response& response) {
        // Puts body and header into one text, so a single comparison checks both. It is written
        // before the answer is sent and read after the answer shows.
        heard = request.body + request.get_header_value("Key");
        if (request.has_param("leads-on"))
            return response.set_redirect(there);
        // The two bytes are one Chinese letter in Big5. That it arrives as "中" shows that the
        // answer's own character set was used.
        response.set_content("<body bgcolor=#0000ff><script>external.OnWriteLog('\xa4\xa4 at ' + location.pathname)"
                             "</script>",
                             "text/html; charset=Big5");
    });
    const CString login = home.url + "/login";
    for (const auto& [url, shown, color] : {std::tuple(login, login, BLUE), {login + "?leads-on=1", there, RED}}) {
        CAPTURE(url);
        html.Load({.url = url, .headers = "Key: its own\r\n", .postData = data});
        CHECK(Shows(color));
        CHECK(html.GetUrl() == shown);
        CHECK(heard == data + "its own");
    }
    // Just one entry: the second address leads on to the other server, whose page calls nothing.
    // The header that the program gave for home must not have gone along.
    CHECK(told == std::vector<CString>{"中 at /login"});
    CHECK_FALSE(other.Heard("its own"));
}

TEST_CASE_FIXTURE(ScriptedPage, "a double click on a window that closes doesn't reach the page below it")
{
    ScriptSite bank;
    bank.html.Exchange("<body bgcolor=#00ff00 onclick=\"document.body.bgColor = '#ff0000'\">pay<input autofocus>");
    for (const CString& next : {CString("/"), CString(bank.url + "/")}) {
        CAPTURE(next);
        Show(stranger, "<body bgcolor=#ff0000>open<script>document.body.onclick = () => {"
                       "const w = open(''); w.document.write(`<body bgcolor=#0000ff onclick='window.close()'>prize`);"
                       "setTimeout(() => location = '"
                           + next + "', 300); }</script>");
        // The page is loaded already, so the new text concerns the next request. With "/" as the
        // next address it is the same server that now sends the page with "pay".
        stranger.html.Exchange(bank.html.Get());
        REQUIRE(Shows(RED));
        Click(html, {300, 200});
        REQUIRE(Shows(BLUE));
        // In this time the page below the open window changes, unseen by the user. The first click
        // then closes the window and uncovers it.
        std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(2));
        std::chrono::steady_clock::time_point begun;
        html.m_onBegun = [&] { begun = std::chrono::steady_clock::now(); };
        Click(html, {300, 200});
        REQUIRE(Shows(GREEN));
        {
            // Lets the second click count as made on a picture that has been visible for 200 ms.
            // That is the second half of a double click, which was meant for the closed window, so
            // the page must stay green; the later click at another place is meant for it and turns
            // it red.
            const CSeenPicture picture(begun, begun + std::chrono::milliseconds(200));
            Click(html, {300, 200});
        }
        std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
        CHECK(Shows(GREEN));
        Click(html, {100, 200});
        CHECK(Shows(RED));
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "presses in a quick series, and held keys, press nothing in the page that comes next")
{
    ScriptSite bank;
    bank.html.Exchange("<body bgcolor=#00ff00 onclick=\"document.body.bgColor = '#ff0000'\"><button autofocus>pay");
    const CString ownNext = stranger.url + "/next";
    // The mouse and the two keys that press a button, each towards another server; the last case
    // is for a next page of the same server, where the engine may keep the view.
    for (const auto& [key, next] :
         {std::pair(VK_LBUTTON, bank.url), {VK_RETURN, bank.url}, {VK_SPACE, bank.url}, {VK_LBUTTON, ownNext}}) {
        CAPTURE(key);
        CAPTURE(next);
        const auto press = [&] { key == VK_LBUTTON ? Click(html, {300, 200}) : PressKey(key); };
        Show(stranger, "<body bgcolor=#0000ff onclick=\"location = '" + next + "'\"><button autofocus>next");
        stranger.html.Exchange(bank.html.Get());
        REQUIRE(Shows(BLUE));
        html.SetFocus();
        std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(1));
        std::chrono::steady_clock::time_point begun;
        html.m_onBegun = [&] { begun = std::chrono::steady_clock::now(); };
        press();
        REQUIRE(Shows(GREEN));
        // Each press follows the one before within 200 ms, so the user can't have reacted to the
        // new page yet. The series as a whole goes on for longer than a single wait would cover.
        for (const int after : {100, 300, 500}) {  // the window itself may take one
            const CSeenPicture picture(begun, begun + std::chrono::milliseconds(after));
            press();
        }
        std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(1));
        if (key != VK_LBUTTON)
            QueueInput([&] { DeliverKey({key, true, {}, key == VK_SPACE ? " " : "", true}); });
        std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
        CHECK(Shows(GREEN));
        press();
        CHECK(Shows(RED));
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "a page stays as it is when it leads to a server that doesn't answer")
{
    stranger.http.Post("/pay", [](const httplib::Request&, httplib::Response& response) {
        response.set_redirect("http://127.0.0.1:1/");
    });
    for (const CString way : {"<a href='http://127.0.0.1:1/'>", "<a href='http://127.0.0.1:1/' target=_blank>",
                              "<form method=post action=/pay><button>"}) {
        // The field, the link or form, and the last button are 40 pixels high each and have no
        // margins, so the clicks at 20, 60 and 100 meet them in this order.
        CAPTURE(way);
        Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><style>input, a, form, button { display: block;"
                       "margin: 0; width: 80px; height: 40px }</style>"
                       "<input id=typed>"
                           + way
                           + "help</a></button></form><button onclick=\"if (typed.value == 'x') "
                             "document.body.bgColor = '#00ff00'\">");
        REQUIRE(Shows(RED));
        Click(html, {20, 20});
        REQUIRE(PumpUntil([&] { return html.IsEditing(); }));
        TypeText("x");
        Click(html, {20, 60});
        REQUIRE(PumpUntil([&] { return ShowsText(html, "無法顯示網頁"); }));
        // The form did reach its server, which then led to an address where nobody answers. So the
        // data may have taken effect, and the message has to say so; for the two links it must
        // not.
        CHECK(ShowsText(html, "表單可能已經生效") == way.Contains("form"));
        way.Contains("form") ? Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDOK)) : html.GoBack();
        CHECK_FALSE(html.CanGoBack());
        CHECK(html.GetUrl().starts_with(stranger.url));
        Click(html, {20, 100});
        // The button turns the page green only if the field still has its "x". The page must
        // therefore be the same as before, not one loaded again.
        CHECK(Shows(GREEN));
    }

    // The same once more with a hidden frame in the page, whose own successful loading must not
    // hide the form's failure.
    Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><form method=post action=/pay>"
                   "<button style='width:200px;height:40px'>pay</button></form><iframe hidden src=/frame></iframe>");
    REQUIRE(Shows(RED));
    ClickInNewPage({20, 20});
    CHECK(PumpUntil([&] { return ShowsText(html, "表單可能已經生效"); }));
}

TEST_CASE_FIXTURE(ScriptedPage, "a form's answer can ask again whether the payment is made")
{
    CString way;
    stranger.http.Post("/pay", [&](const httplib::Request&, httplib::Response& response) {
        response.set_content("<body bgcolor=#00ff00>waits" + way, "text/html");
    });
    for (const CString again : {"<meta http-equiv=refresh content=1>",
                                "<script>setTimeout(() => location.replace(location.href), 999)</script>",
                                "<script>setTimeout(() => location = location.href, 999)</script>"}) {
        CAPTURE(again);
        // The handler reads this text when the form is sent, so it has to be set before. The
        // page's later request for "/pay" is a GET, which the ordinary handler answers with the
        // blue text.
        way = again;
        Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><form method=post action=/pay>"
                       "<button style='width:200px;height:40px'>pay");
        REQUIRE(Shows(RED));
        stranger.html.Exchange("<body bgcolor=#0000ff>paid");
        Click(html, {20, 20});
        REQUIRE(Shows(GREEN));
        // The answer asks for its own address after a second, by three means. None of them sends
        // the data again, so no question may stop it.
        CHECK(Shows(BLUE));
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "an answer that gives itself an address of its own is loaded from there")
{
    stranger.http.Post("/in", [](const httplib::Request&, httplib::Response& response) {
        response.set_content("<body bgcolor=#00ff00 onclick=\"history.pushState(0, '', '/own')\">", "text/html");
    });
    Show(stranger, "<body style='margin:0'><form method=post action=/in><button style='width:200px;height:40px'>in");
    ClickInNewPage({20, 20});
    REQUIRE(Shows(GREEN));
    stranger.html.Exchange("<body bgcolor=#0000ff>");
    ClickInNewPage({300, 200});
    REQUIRE(PumpUntil([&] { return html.GetUrl() == stranger.url + "/own"; }));
    // The answer has moved to "/own" by pushState. A reload asks for that address and sends no
    // data, so the blue page comes without the question that a form's answer would raise.
    html.Reload();
    CHECK(Shows(BLUE));
}

TEST_CASE_FIXTURE(ScriptedPage, "an answer is known as one also where a worker of the site asks for its pages")
{
    stranger.http.set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
        if (request.path != "/worker.js")
            return httplib::Server::HandlerResponse::Unhandled;
        // The worker answers "/stored" itself and passes all other requests on to the server. It
        // claims the open pages when it becomes active; the page turns red at that moment, so the
        // form is sent only when the worker is in between.
        response.set_content(
            "const stored = `<body bgcolor=#00ff00 style='height:200px' onclick=\"fetch('', { method: 'POST' })"
            ".then(() => location.reload())\">`;"
            "onfetch = event => event.respondWith(event.request.method == 'GET'"
            "&& event.request.url.endsWith('/stored')"
            "? new Response(stored, { headers: { 'Content-Type': 'text/html' } }) : fetch(event.request));"
            "onactivate = event => event.waitUntil(clients.claim())",
            "text/javascript");
        return httplib::Server::HandlerResponse::Handled;
    });
    stranger.http.Post("/pay", [](const httplib::Request&, httplib::Response& response) {
        response.set_content("<body bgcolor=#00ff00 style='margin:0'><a href=/next style='font-size:40px'>next",
                             "text/html");
    });
    Show(stranger, "<body style='margin:0'><form method=post action=/pay><button style='width:200px;height:40px'>pay"
                   "</button></form><script>navigator.serviceWorker.oncontrollerchange = () =>"
                   "document.body.bgColor = '#ff0000'; navigator.serviceWorker.register('/worker.js')</script>");
    REQUIRE(Shows(RED));
    ClickInNewPage({20, 20});
    REQUIRE(Shows(GREEN));
    html.Reload();
    REQUIRE(PumpUntil([&] { return ShowsText(html, "表單已送出"); }));
    // The control has recognised the answer to the form although the engine got it from the
    // worker. "No" keeps it for the next step.
    Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDNO));

    stranger.html.Exchange("<body bgcolor=#0000ff>");
    Click(html, {20, 20});
    REQUIRE(Shows(BLUE));
    html.GoBack();  // past the answer, which is gone
    CHECK(PumpUntil([&] { return html.GetUrl() == stranger.url + "/"; }));

    html.Navigate(stranger.url + "/stored");  // no answer, though its script sends data to the same address
    REQUIRE(Shows(GREEN));
    // The stored page posts data to its own address by script and then loads itself again. The
    // address has thus had a post, but the page that shows came from a GET, so the reload after it
    // must ask nothing.
    ClickInNewPage({100, 100});
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(1));
    html.Reload();
    CHECK(PumpUntil([&] { return html.IsLoading(); }));
    CHECK_FALSE(ShowsText(html, "表單已送出"));
}

TEST_CASE_FIXTURE(ScriptedPage, "a stranger's page that asks a bank for its answer doesn't make that an ordinary page")
{
    ScriptSite bank;
    bank.http.Post("/pay", [](const httplib::Request&, httplib::Response& response) {
        response.set_content("<body bgcolor=#00ff00>", "text/html");
    });
    const CString server = "http://bank.example" + GetSubstringAfter(bank.url, "127.0.0.1");
    stranger.html.Exchange("<script>setInterval(() => fetch('" + server + "/pay', { mode: 'no-cors' }), 50)</script>");
    CVELHtmlCtrl other;
    other.Create(WS_CHILD, {}, this, 2);
    other.AllowScripts(home.url);
    other.Navigate(stranger.url);
    bank.html.Exchange("<body bgcolor=#ff0000 onclick=document.forms[0].submit()><form method=post action=/pay>");
    html.Navigate(server);
    REQUIRE(Shows(RED));
    ClickInNewPage({100, 100});
    REQUIRE(Shows(GREEN));
    // The note comes from the other window's GET for the same address, since posts aren't noted.
    // So both kinds of request have been made for "/pay" before the reload, and the one in the
    // other window must not wipe out that this page is the answer to a form.
    REQUIRE(PumpUntil([&] { return bank.Heard("/pay"); }));
    html.Reload();
    CHECK(PumpUntil([&] { return ShowsText(html, "表單已送出"); }));
}

TEST_CASE_FIXTURE(ScriptedPage, "a payment's answer whose end is missing stays; one of which nothing comes is missed")
{
    const CString paid = "<body bgcolor=#00ff00>paid";
    stranger.http.Post("/none", [&](const httplib::Request&, httplib::Response& response) {
        response.set_content_provider(9, "text/html",
                                      [](std::size_t, std::size_t, httplib::DataSink&) { return false; });
    });
    stranger.http.Post("/pay", [&](const httplib::Request&, httplib::Response& response) {
        // Announces one byte more than it has. The first call sends the whole text; the second
        // begins at its end, waits 300 ms and breaks off. The page is readable although its
        // transfer counts as failed, so it has to stay without a message.
        response.set_content_provider(paid.size() + 1, "text/html",
                                      [&](std::size_t from, std::size_t, httplib::DataSink& sink) {
                                          std::this_thread::sleep_for(std::chrono::milliseconds(from == 0 ? 0 : 300));
                                          return from == 0 && sink.write(paid.data(), paid.size());
                                      });
    });
    Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><form method=post action=/pay>"
                   "<button style='width:200px;height:40px'>pay");
    REQUIRE(Shows(RED));
    Click(html, {20, 20});
    REQUIRE(Shows(GREEN));
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
    CHECK(Shows(GREEN));
    CHECK_FALSE(html.GetWindow(GW_CHILD));
    CHECK(html.CanGoBack());

    stranger.http.Post("/error", [](const httplib::Request&, httplib::Response& response) { response.status = 502; });
    // One answer announces nine bytes and sends none, the other has the status 502 and no text. In
    // both cases there is nothing to show, and the user must learn that the form may have taken
    // effect.
    for (const CString path : {"/none", "/error"}) {
        CAPTURE(path);
        Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><form method=post action=" + path
                           + "><button style='width:200px;height:40px'>pay");
        REQUIRE(Shows(RED));
        ClickInNewPage({20, 20});
        CHECK(PumpUntil([&] { return ShowsText(html, "表單可能已經生效"); }));
    }

    Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><form method=post action=http://127.0.0.1:1>"
                   "<button style='width:200px;height:40px'>pay</button></form><a href=/next style='display:block;"
                   "height:99px'>next</a><script>if (location.pathname == '/next') document.body.bgColor = '#0000ff'"
                   "</script>");
    REQUIRE(Shows(RED));
    ClickInNewPage({20, 100});
    REQUIRE(Shows(BLUE));
    html.GoBack();  // is over when the form is sent
    REQUIRE(Shows(RED));
    ClickInNewPage({20, 20});
    CHECK(PumpUntil([&] { return ShowsText(html, "表單可能已經生效"); }));
}

TEST_CASE_FIXTURE(ScriptedPage,
                  "a page's payment goes on while the user thinks about leaving it, or goes back within it")
{
    stranger.http.Post("/pay", [](const httplib::Request&, httplib::Response& response) {
        std::this_thread::sleep_for(std::chrono::seconds(1));
        response.set_content("paid", "text/plain");
    });
    stranger.http.Post("/sent", [](const httplib::Request&, httplib::Response& response) {
        response.set_content("<body bgcolor=#00ff00>", "text/html");
    });
    // The four parts that are put together below: a page that wants to be asked, one that takes
    // this back and sends a form, and a frame of another server that moves when it is told to.
    const CString ask = "onbeforeunload = leaving => leaving.returnValue = 'stay';";
    const CString send =
        "onbeforeunload = null; const form = document.createElement('form'); document.body.append(form);"
        "Object.assign(form, { method: 'post', action: '/sent' }).submit()";
    ScriptSite ad;  // goes on and back when it is told to
    ad.html.Exchange(
        "<script>if (location.pathname == '/next') history.back(); onmessage = () => location = '/next'</script>");
    // Later engines replace the frame's page, so that its step back is one of the whole page.
    const CString goes = "if (navigator.userAgent.includes('Chrome/102.')) frames[0].postMessage('go', '*');";
    // In "ask", "send" and "reload" the user is asked and stays; in "step" he goes back within the
    // same document; in "frame" a frame of the page moves. The payment takes a second in all of
    // them, and must not be broken off.
    for (const CString way : {"ask", "send", "reload", "step", "frame"}) {
        CAPTURE(way);
        Show(stranger,
             "<body bgcolor=#ff0000 style='margin:0'><a href=/form style='display:block;height:99px'>form</a><iframe "
             "hidden src="
                 + ad.url
                 + "></iframe>"
                   "<script>if (location.pathname == '/form') { document.body.bgColor = '#0000ff'; onclick = () => {"
                 + (way == "step"    ? CString("history.pushState(0, '', '#paying');")
                    : way == "frame" ? goes
                                     : ask)
                 + "document.body.bgColor = '#ffff00'; fetch('/pay', { method: 'POST' }).then(() => { "
                 + (way == "send" || way == "frame" ? send : "document.body.bgColor = '#00ff00'")
                 + "}, () => document.body.bgColor = '#000000'); } }</script>");
        REQUIRE(Shows(RED));
        Click(html, {20, 20});
        REQUIRE(Shows(BLUE));
        Click(html, {300, 200});
        // Yellow means that the payment has begun. If its request is cancelled, the page turns
        // black, so green can only come from an answer that has arrived.
        REQUIRE(Shows(RGB(255, 255, 0)));
        REQUIRE(PumpUntil([&] { return html.CanGoBack(); }));
        if (way != "frame")
            way == "reload" ? html.Reload() : html.GoBack();
        if (way != "frame" && way != "step") {
            REQUIRE(PumpUntil([&] { return ShowsText(html, "確定要離開"); }));
            Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDNO));
        }
        CHECK(Shows(GREEN));
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "what a page keeps in the name of its window stays with its site")
{
    ScriptSite bank;
    bank.html.Exchange(
        "<body bgcolor=#ff0000><script>if (name) document.body.bgColor = '#00ff00'; name = 'key'</script>");
    const CString address = "http://bank.example" + GetSubstringAfter(bank.url, "127.0.0.1");
    html.Navigate(address);
    REQUIRE(Shows(RED));
    html.Navigate(address + "/next");
    // Green proves that the name is kept within the site, which makes the blue of the stranger's
    // page meaningful: the name was there and has been withheld.
    CHECK(Shows(GREEN));
    Show(stranger, "<body bgcolor=#0000ff><script>if (name) document.body.bgColor = '#ff0000'</script>");
    CHECK(Shows(BLUE));
}

TEST_CASE_FIXTURE(ScriptedPage, "a window goes on when the one that has opened it closes itself")
{
    Show(stranger, "<body style='height:300px'><script>"
                   "const colors = { '/': '#ff0000', '/funds': '#0000ff', '/fund': '#00ff00' };"
                   "document.body.bgColor = colors[location.pathname];"
                   "onclick = () => { if (location.pathname == '/') window.open('/funds');"
                   "else if (location.pathname == '/funds') window.open('/fund'), close();"
                   "else if (!opener) document.body.bgColor = '#0000ff'; }</script>");
    // The red page opens the blue one, and that opens the green one and closes itself in the same
    // click. The green page must still show and take clicks; it turns blue when it finds that it
    // has no opener any more.
    for (const COLORREF color : {RED, BLUE, GREEN}) {
        REQUIRE(Shows(color));
        ClickInNewPage({100, 100});
    }
    CHECK(Shows(BLUE));
    // The window in the middle is gone, so the step back closes the last one and leads straight to
    // the first page.
    html.GoBack();
    CHECK(Shows(RED));
}

TEST_CASE_FIXTURE(ScriptedPage, "an advertisement opens no window when the user has answered its question")
{
    ScriptSite ads;
    ads.html.Exchange("<script>setTimeout(() => { alert('cookies?'); open('/false'); }, 500)</script>");
    Show(stranger, "<body bgcolor=#ff0000><iframe hidden src=http://ads.example"
                       + GetSubstringAfter(ads.url, "127.0.0.1") + "></iframe>");
    REQUIRE(PumpUntil([&] { return ShowsText(html, "cookies?"); }));
    // The press on OK belongs to the question and not to the page. If it counted as a click in the
    // frame, the window that the frame opens next would be allowed.
    Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDOK));
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(1));
    CHECK_FALSE(ads.Heard("/false"));
    CHECK_FALSE(html.CanGoBack());
}

TEST_CASE_FIXTURE(ScriptedPage, "a shop's message doesn't keep its payment's window open")
{
    ScriptSite bank;
    bank.html.Exchange("<body bgcolor=#00ff00 onclick=\"opener.postMessage('', '*')\">");
    Show(stranger, "<body bgcolor=#ff0000 style='height:300px' onclick=\"w = window.open('http://bank.example"
                       + GetSubstringAfter(bank.url, "127.0.0.1")
                       + "')\"><script>onmessage = () => { alert('paid'); w.close(); }</script>");
    REQUIRE(Shows(RED));
    ClickInNewPage({100, 100});
    REQUIRE(Shows(GREEN));
    // The click makes the bank's page send the shop a message. The shop then shows its own alert
    // and closes the window after it; the answer to the alert must let the script go on to that
    // point, which uncovers the red page.
    ClickInNewPage({100, 100});
    REQUIRE(PumpUntil([&] { return ShowsText(html, "paid"); }));
    Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDOK));
    CHECK(Shows(RED));
}

TEST_CASE_FIXTURE(ScriptedPage, "a page asks the user nothing while a window of another site covers it")
{
    ScriptSite bank;
    bank.html.Exchange("<body bgcolor=#00ff00>");
    Show(stranger, "<body bgcolor=#ff0000 style='height:300px' onclick=\"setTimeout(() => alert('password?'), 1000);"
                   "window.open('http://bank.example"
                       + GetSubstringAfter(bank.url, "127.0.0.1") + "')\">");
    REQUIRE(Shows(RED));
    ClickInNewPage({100, 100});
    REQUIRE(Shows(GREEN));
    // The alert of the covered page is due after one second. It must not appear now, where the
    // user would take it for the bank's; it is held back until the step back shows its own page
    // again.
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(2));
    CHECK_FALSE(ShowsText(html, "password?"));
    html.GoBack();
    CHECK(PumpUntil([&] { return ShowsText(html, "password?"); }));
}

TEST_CASE_FIXTURE(ScriptedPage, "a window that a stranger has written doesn't go by the bank's name")
{
    ScriptSite bank;
    const CString click = "<body bgcolor=#ff0000 style='margin:0; height:300px' onclick=\"";
    const CString fill = ".document.body.innerHTML = '<style>body { background: #00ff00 }</style>'";
    // Three ways in which the stranger writes into an empty window: one that it opens from a frame
    // in the bank's page, one that showed the bank before, and the bank's own window from which it
    // was opened. All end with a green page whose address must be reported as the stranger's.
    const std::tuple<ScriptSite*, CString, CString> cases[] = {
        // where the user begins, and the pages of the bank and the stranger
        {&bank, "<iframe frameborder=0 width=400 height=300 src=" + stranger.url + "></iframe>",
         click + "const w = window.open('about:blank'); w" + fill + "\">"},
        {&stranger, "<body bgcolor=#0000ff>",
         click + "const w = window.open('" + bank.url + "'); setTimeout(() => w.location = 'about:blank', 1000);"
             + "setTimeout(() => w" + fill + ", 2000)\">"},
        {&bank, click + "window.open('" + stranger.url + "')\">",
         "<script>opener.location = 'about:blank'; setTimeout(() => { opener" + fill + "; close(); }, 1000)</script>"},
    };
    for (const auto& [first, ofBank, ofStranger] : cases) {
        CAPTURE(ofStranger);
        bank.html.Exchange(ofBank);
        stranger.html.Exchange(ofStranger);
        Show(*first, first->html.Get());
        REQUIRE(Shows(RED));
        ClickInNewPage({100, 100});
        CHECK(Shows(GREEN));
        CHECK(PumpUntil([&] { return html.GetUrl().starts_with(stranger.url); }));
    }
}

TEST_CASE_FIXTURE(ScriptedPage,
                  "a receipt that its page has written stays when it is loaded again, and so does its page")
{
    // The window is written to directly, or only after it was sent to an empty page once more.
    for (const CString emptied : {"", "receipt.location = 'about:blank';"}) {
        CAPTURE(emptied);
        Show(stranger, "<body bgcolor=#ff0000 style='height:300px' onclick=\"document.body.bgColor = '#0000ff';"
                       "const receipt = window.open('');"
                           + emptied
                           + "receipt.document.write('<body bgcolor=#00ff00>receipt'); receipt.document.close()\">");
        REQUIRE(Shows(RED));
        ClickInNewPage({100, 100});
        REQUIRE(Shows(GREEN));
        // What a script has written has no address from which it could come again. A reload must
        // therefore leave it as it is, and must not stay in the state of loading.
        html.Reload();
        CHECK(PumpUntil([&] { return !html.IsLoading(); }));
        CHECK(Shows(GREEN));
        html.GoBack();
        // The page below turned blue with the click that opened the receipt. Red would mean that
        // it was loaded again.
        CHECK(Shows(BLUE));
    }
}

TEST_CASE_FIXTURE(ScriptedPage,
                  "a window's form or link shows what it brings to the page below, but not that page's own")
{
    ScriptSite bank, office;
    const CString server = "http://bank.example" + GetSubstringAfter(bank.url, "127.0.0.1");
    bank.http.Post("/next", [&](const httplib::Request&, httplib::Response& response) {
        response.set_content(bank.html.Get(), "text/html");
    });
    // The first three come from the window's own form or link and are aimed at the page below by
    // its name; what they bring has to be seen, so the window gives way. In the last case the page
    // below moves by its own timer, and the window must stay in front.
    const std::tuple<CString, CString, COLORREF> cases[] = {
        // where the window is, what a click does in it, and what shows then
        {server, "document.forms[0].submit()", GREEN},
        {office.url, "document.forms[0].submit()", GREEN},
        {server, "document.links[0].click()", GREEN},
        {server, "opener.setTimeout(`location = '/next?own'`)", BLUE},
    };
    for (const auto& [site, click, color] : cases) {
        CAPTURE(site + click);
        for (ScriptSite* const any : {&bank, &office})
            any->html.Exchange("<body style='height:300px'><form method=post target=main action=" + server
                               + "/next></form><a target=main href=/next></a><script>"
                                 "const colors = { '/': '#ff0000', '/window': '#0000ff', '/next': '#00ff00' };"
                                 "document.body.bgColor = colors[location.pathname];"
                                 "if (location.pathname == '/') name = 'main';"
                                 "onclick = () => { if (name == 'main') window.open('"
                               + site + "/window'); else " + click + "; }</script>");
        html.Navigate(server);
        REQUIRE(Shows(RED));
        ClickInNewPage({100, 100});
        REQUIRE(Shows(BLUE));
        ClickInNewPage({100, 100});
        // The last case shows no change on the screen, so the request is awaited as proof that the
        // page below did move. The inner brackets are needed because doctest can't take an
        // expression with || apart.
        REQUIRE((color == GREEN || PumpUntil([&] { return bank.Heard("/next?own"); })));
        std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
        CHECK(Shows(color));
    }
}

TEST_CASE_FIXTURE(ScriptedPage, "a window that comes to the front again closes none in which something was typed")
{
    // The target of each link is the first four letters of its address. So "help?2" is opened in
    // the window called "help", which exists already and lies below the one with the form.
    Show(stranger, "<body style='margin:0'><style>input, a { display: block; height: 99px }</style><script>"
                   "const [color, next] = { '/': ['#ff0000', 'help'], '/help': ['#0000ff', 'form'],"
                   "'/form': ['#ff0000', 'help?2'] }[location.pathname]; document.body.bgColor = color;"
                   "document.write(`<a href=${next} target=${next.slice(0, 4)}>${next}</a><input>`);"
                   "oninput = () => document.body.bgColor = '#00ff00';"
                   "if (location.search) onclick = () => close();</script>");
    for (const COLORREF color : {RED, BLUE}) {
        REQUIRE(Shows(color));
        ClickInNewPage({20, 20});
    }
    REQUIRE(Shows(RED));
    ClickInNewPage({20, 120});
    TypeText("1");
    REQUIRE(Shows(GREEN));
    Click(html, {20, 20});
    REQUIRE(Shows(BLUE));
    ClickInNewPage({300, 200});
    // The window "help" has come to the front and was closed there by its click. The form with its
    // typed letter must be behind it, still green.
    CHECK(Shows(GREEN));
    html.GoBack();
    REQUIRE(PumpUntil([&] { return ShowsText(html, "確定要離開"); }));
    Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDYES));
    // After the consent the first page shows. The window "help" is closed already and doesn't
    // appear again in between.
    CHECK(Shows(RED));
}

TEST_CASE_FIXTURE(ScriptedPage, "a card's code in a frame pays once, also after a step back, and without a question")
{
    ScriptSite bank;
    const CString shop = "http://shop.example" + GetSubstringAfter(stranger.url, "127.0.0.1");
    const CString code = "http://bank.example" + GetSubstringAfter(bank.url, "127.0.0.1") + "/code";
    std::atomic<int> payments = 0;
    // Called twice for one payment. Without "code" it shows the blue form that asks for it, which
    // posts to its own address; with it, the answer sends a form to the shop by itself, aimed at
    // the whole page instead of the frame.
    bank.http.Post("/code", [&](const httplib::Request& request, httplib::Response& response) {
        const CString toShop = "<form method=post target=_top action=" + shop + "/paid></form>";
        const CString toBank =
            "<form method=post><button name=code style='width:200px;height:40px'>code</button></form>";
        response.set_content(request.has_param("code") ? "<body onload=document.forms[0].submit()>" + toShop
                                                       : "<body style='margin:0' bgcolor=#0000ff>" + toBank,
                             "text/html");
    });
    stranger.http.Post("/paid", [&](const httplib::Request&, httplib::Response& response) {
        ++payments;
        response.set_content("<body bgcolor=#00ff00>", "text/html");
    });
    const CString cart = "<body style='margin:0' bgcolor=#ff0000><form method=post target=card action=" + code
                         + "><button style='width:100px;height:40px'>pay</button><input></form>"
                           "<iframe name=card frameborder=0 width=460 height=250></iframe>";
    stranger.http.set_pre_routing_handler([&](const httplib::Request& request, httplib::Response& response) {
        if (request.path != "/cart")
            return httplib::Server::HandlerResponse::Unhandled;
        response.set_content(cart, "text/html");
        return httplib::Server::HandlerResponse::Handled;
    });
    stranger.html.Exchange("<a href=/cart style='display:block;height:99px'>cart");
    html.Navigate(shop);
    REQUIRE(PumpUntil([&] { return !html.IsLoading(); }));
    ClickInNewPage({20, 20});
    REQUIRE(Shows(RED));
    ClickInNewPage({150, 20});
    // Something is typed into the cart, so a step back has to ask. The payment itself must not
    // raise that question: it replaces the whole page a little later, from within the frame, as
    // part of what the user has done.
    TypeText("1");
    Click(html, {20, 20});
    REQUIRE(Shows(BLUE));
    // At this point the frame already shows the form for the code. "No" must leave it there, ready
    // for the next click.
    html.GoBack();
    REQUIRE(PumpUntil([&] { return ShowsText(html, "確定要離開"); }));
    Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDNO));
    ClickInNewPage({20, 60});
    CHECK(Shows(GREEN));
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));
    html.GoBack();  // to the frame's answer, which would pay again
    CHECK(Shows(RED));
    // The frame's last answer would send its form as soon as it was opened again. The second gives
    // it the time for that, and the count shows that the cart came back without it.
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(1));
    CHECK(payments == 1);
}

TEST_CASE_FIXTURE(ScriptedPage, "a page to which the user returns sends again what it sends whenever it is opened")
{
    stranger.http.Post("/(check|pay)", [](const httplib::Request& request, httplib::Response& response) {
        response.set_header("Cache-Control", "no-store");
        response.set_content(request.path == "/pay" ? "<body bgcolor=#0000ff>paid"
                                                    : "<script>parent.document.body.bgColor = '#00ff00'</script>",
                             "text/html");
    });
    // The hidden frame sends its form half a second after it has loaded, and the answer paints the
    // page around it green. The answer raises onload again but has no form, which the question
    // mark in the call allows for.
    Show(stranger, "<body bgcolor=#ff0000 style='margin:0'><form method=post action=/pay>"
                   "<button style='width:200px;height:99px'>pay</button></form><script>"
                   "const card = document.createElement('iframe'); card.hidden = true;"
                   "card.srcdoc = '<form method=post action=/check></form>';"
                   "card.onload = () => setTimeout(() => card.contentDocument.forms[0]?.submit(), 500);"
                   "document.body.append(card)</script>");
    REQUIRE(Shows(GREEN));
    ClickInNewPage({20, 20});
    REQUIRE(Shows(BLUE));
    html.GoBack();
    // The page is loaded anew and begins red. Green needs a new answer to "/check", so this post
    // must be let through, although the one to "/pay", which the user made himself, must not be
    // repeated.
    CHECK(Shows(GREEN));
}

TEST_CASE_FIXTURE(ScriptedPage, "a payment in a window of its own tells its page what the user has done, and closes")
{
    ScriptSite bank;
    // Sends the page only if the sum has arrived as the form's data, otherwise an empty text. The
    // blue of the window thus also proves that the form was sent correctly.
    bank.http.Post("/pay", [&](const httplib::Request& request, httplib::Response& response) {
        response.set_content(request.body == "sum=12" ? bank.html.Get() : "", "text/html");
    });
    const CString form = "<form method=post action=" + bank.url + "/pay><input name=sum value=12></form>";
    // The ways to get a payment into its window: a form written there and sent at once, one put
    // there a second later, and one of the page itself that is aimed at the window by name. The
    // second text of each is how the bank reports back: by a message, or by changing the opener's
    // address.
    const std::pair<CString, CString> cases[] = {
        {"w = open(''); w.document.write(`<p>wait</p>" + form + "`); w.document.forms[0].submit()",
         "opener.postMessage('paid', '*')"},
        {"w = open('about:blank'); setTimeout(() => { w.document.body.innerHTML = `" + form
             + "`; w.document.forms[0].submit(); }, 1000)",
         "opener.postMessage('paid', '*')"},
        {"w = open('', 'bank'); const [pay] = document.forms; pay.target = 'bank'; setTimeout(() => pay.submit(), "
         "1000)",
         "opener.location = '" + stranger.url + "/#paid'"},
    };
    for (const auto& [script, answer] : cases) {
        CAPTURE(script);
        bank.html.Exchange("<body bgcolor=#0000ff onclick=\"" + answer + "; window.close()\">code?");
        // The page turns green only if three things hold together: the report has arrived as
        // "#paid", the window is really closed, and the account still has the "x" that was typed.
        // The last one would fail if the page had been loaded again.
        Show(stranger,
             "<body bgcolor=#ff0000 style='margin:0'><input id=account style='display:block;height:40px'>"
             "<button id=pay style='width:200px;height:40px'>pay</button>"
                 + form + "<script>let w; pay.onclick = () => {" + script
                 + "}; onmessage = said => { alert('thanks'); location = '#' + said.data; }; setInterval(() => {"
                   "if (location.hash == '#paid' && w.closed && account.value == 'x')"
                   "document.body.bgColor = '#00ff00'; }, 100)</script>");
        REQUIRE(Shows(RED));
        Click(html, {20, 20});
        REQUIRE(PumpUntil([&] { return html.IsEditing(); }));
        TypeText("x");
        Click(html, {20, 60});
        REQUIRE(Shows(BLUE));
        CHECK(PumpUntil([&] { return html.GetUrl() == bank.url + "/pay"; }));  // can come just after the picture
        CHECK(html.CanGoBack());
        Click(html, {20, 20});
        // A message makes the page say "thanks" while the window above it is closing. The alert
        // must appear all the same and be answered, as the page sets its address only after it.
        if (answer.Contains("postMessage")) {
            REQUIRE(PumpUntil([&] { return ShowsText(html, "thanks"); }));
            Click(*html.GetWindow(GW_CHILD)->GetDlgItem(IDOK));
        }
        CHECK(Shows(GREEN));
        CHECK(PumpUntil([&] { return html.GetUrl().starts_with(stranger.url); }));
    }
}
