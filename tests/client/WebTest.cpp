/*
 * Drives web pages in the client with real clicks and keys, and checks where input, form posts,
 * cookies and secrets end up, and what going back, reloading and logging out do to a page.
 * WebClient starts the client with or without the web engine and opens an address in the
 * work-space or in a pane. The Content::Page objects answer under /test on the content server,
 * while httplib servers on local ports play the sites of others. Pages come asynchronously, so the
 * tests wait with PumpUntil for a title, a colour or a request count before they act. What the
 * local servers' threads share with a test is atomic or guarded.
 */
#include "app/UrlMacros.h"
#include "app/UserValues.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/settings/SysParam.h"
#include "frame/main/VelNoticeBar.h"
#include "modules/login/LoginTypes.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/utility/TextUtil.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/PaneMessages.h"
#include "panes/user/UserPaneModeData.h"
#include "platform/core/ScopeExit.h"
#include "platform/printing/Printing.h"
#include "platform/resources/Resources.h"
#include "platform/system/Clipboard.h"
#include "platform/web/WebEngine.h"
#include "platform/web/WebViewHost.h"
#include "services/Session.h"
#include "simulator/content/Html.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/frame/TradeDesk.h"
#include "trade/web/MenuCustomHandler.h"
#include "trade/web/TradeHostHtml.h"
#include "ui/trade/bars/TradeBar.h"
#include "web/HtmlViewWnd.h"
#include "web/WebAccess.h"

#include <future>
#include <httplib.h>

namespace {

// Root cannot use the engine's sandbox. The variable is set before any test, because the engine is probed only once.
const int withoutSandbox = setenv("QTWEBENGINE_DISABLE_SANDBOX", "1", 0);

// A page whose title shows what its script was told.
const Content::Page askingPage{"/test/asking", Content::Access::Login, [](const Content::Request&) {
                                   // The title becomes id, quote, key and cookie, joined by
                                   // slashes. If the script gets neither key nor cookie, the last
                                   // two are empty and the title ends in two slashes. On loading,
                                   // the page also tries to open a local file, which must not take
                                   // its place.
                                   return Content::Document("asking", {}, R"(
        function OnQuote(id, quote) {
            host.SetPageUrl(location.href, [id, quote, host.GetSysValue('NyDKEY'), document.cookie].join('/'));
        }
        onload = () => { host.OpenUrl('page:///etc/passwd'); host.SetQuoteList('2317.TW,NONE', '48'); };)");
                               }};

// The count runs on for as long as the program does and is not reset by any test. The last test
// expects exactly 1.
std::atomic<int> s_filledForms = 0;

const Content::Page formPage{
    "/test/form", Content::Access::Anyone, [](const Content::Request& request) {
        // A name in any case together with the exact password adds 1. The first request carries no
        // fields and adds 0, so loading the form is not counted.
        s_filledForms += EqualsNoCase(request.Get("CustId"), "demo") && request.Get("CustPwd") == "demo1234";
        return Content::Document(
            request.method, Content::Html::Trusted("<form method=post><input name=CustId><input name=CustPwd></form>"));
    }};

std::atomic<int> s_orders = 0;

// orderPage is the broker's order form. With "ended" in the address it behaves as if its program had ended. The page's
// clock ticks only when the test fires Tick, and the page never leaves its address, which would end its scripts.
const Content::Page orderPage{"/test/order", Content::Access::Login, [](const Content::Request& request) {
                                  s_orders += request.method == "POST";
                                  // The request is copied and sent to the address of the real
                                  // order form, so the page has that form's content while its own
                                  // address stays /test/order.
                                  Content::Request form = request;
                                  form.path = "/broker/order";
                                  CString html = Content::Answer(form).body;
                                  // The answer to an order gets a title of its own, by which the
                                  // test knows that the order has arrived and been answered.
                                  if (request.method == "POST")
                                      html.Replace("<title>", "<title>sent ");
                                  if (!request.Get("ended").empty()) {
                                      html.Replace("<title>網頁下單", "<title>ended");
                                      html.Replace("name=cid value=\"", "name=cid value=\"x");
                                  }
                                  // The observer sets the title to "closed" once no form is left
                                  // in the page. The replaced createObjectURL puts the text of the
                                  // page that would be shown into the title, and returns an
                                  // address that leads nowhere, so the script goes on and the test
                                  // can read that text.
                                  html.Replace("</form>", R"(</form><script>
        function Press() { document.forms[0].send.click(); }
        setInterval = check => window.Tick = () => check();
        new MutationObserver(() => document.forms.length || host.SetPageUrl(location.href, 'closed'))
            .observe(document.body, {childList: true});
        URL.createObjectURL = page => {
            page.text().then(text => host.SetPageUrl(location.href, text));
            return 'javascript:void 0';
        };</script>)");
                                  return Content::Reply{html};
                              }};

// Keeps the name of the latest notification and drops its value. The name is all that the signing
// test compares.
struct Signer : IExternalHost {
    BOOL OnHostNotify(cstr name, cstr) override { return (heard = name, TRUE); }
    CString heard;
};

const Content::Page signingPage{"/test/sign", Content::Access::Anyone, [](const Content::Request&) {
                                    return Content::Document("", {}, "host.SetValue('SignUsPaper', '')");
                                }};

// The bank's port is known only once its server is bound, so the test fills this in before it
// opens the link page, which reads it at each request.
CString s_bank;

const Content::Page linkPage{
    "/test/link", Content::Access::Anyone, [](const Content::Request&) {
        // The link covers the whole view, so a click at any point of the page follows it.
        return Content::Document(
            "link", Content::Html::Trusted("<a style='position:fixed;inset:0' href='" + s_bank + "'>bank</a>"));
    }};

const Content::Page risingPage{"/test/rising", Content::Access::Anyone, [](const Content::Request&) {
                                   return Content::Document("", Content::Html::Trusted("<p class=up>+9.87%</p>"));
                               }};

// As a fixture it is made with its default argument and so without the engine. Tests that need
// scripts make their own WebClient with true instead.
struct WebClient {
    explicit WebClient(bool hasEngine = false)
    {
        AllowWebEngine(hasEngine);
        ForgetWebSession();  // the folder of the last test's engine is gone
    }

    CvelDoc& Doc() { return *frame.GetWorkspaces().GetActiveDoc(); }
    void Open(cstr url) { REQUIRE(frame.ExecuteCommandString(url, 0)); }
    // Opens the address in the active pane of a copied page, so that other panes stay beside it.
    // The pane must be in user mode before the settings are applied, because they are meant for
    // the window of that mode. The first child of the returned window is the web view that the
    // tests work with.
    CPaneWnd& OpenInPane(cstr url)
    {
        client.Command(FrameCommand::CopyToNewPage);
        CPaneFrame& pane = *dynamic_cast<CPageViewWnd&>(*Doc().GetRootWindow()).GetActivePaneFrame();
        REQUIRE(pane.SwitchMode(PaneMode::User));
        CUserPaneModeData settings;
        settings.m_linkAddr = url;
        pane.GetActivePaneWnd()->ApplyModeData(&settings);
        return *pane.GetActivePaneWnd();
    }
    // Waits while messages are handled and gives false if the text does not come in time, so
    // callers must check the result. ShowsText by itself looks just once.
    bool Shows(cstr text)
    {
        return PumpUntil([&] { return ShowsText(frame, text); });
    }
    bool IsTitled(cstr text)
    {
        return PumpUntil([&] { return Doc().GetTitle() == text; });
    }
    // The inner parentheses are needed because the macro takes its expression apart and cannot do
    // that with &&. The text must be on the screen before it can be clicked.
    void Choose(cstr text) { REQUIRE((Shows(text) && ClickText(frame, text))); }

    // The order of these three matters: the client needs the folder, and the reference comes from
    // the client. They are destroyed in reverse, so the folder outlasts the client. The
    // constructor's body runs after all of them exist.
    CFreshDataFolder folder;
    CTestClient client;
    CMainFrame& frame = client.Frame();
};

}  // namespace

TEST_CASE("a page's script gets live quotes, but neither the key nor a file")
{
    WebClient web(true);
    web.Open("http://[PELM.HTMLSERVER]/test/asking");
    // The second price shows that quotes keep coming after the first one. The title then begins
    // with "2317.TW/48:191".
    for (const char* price : {"190", "191"}) {
        REQUIRE(CEmbeddedServices::Shared()->Do(CString("price 2317.TW ") + price).starts_with("ok"));
        CHECK(PumpUntil([&] { return web.Doc().GetTitle().starts_with(CString("2317.TW/48:") + price); }));
    }
    // The semicolon ends the quote, and nothing stands behind either slash: the script has
    // received no key and no cookie.
    CHECK(web.Doc().GetTitle().ends_with(";//"));
}

TEST_CASE("an order form whose program has ended sends no order, and closes")
{
    WebClient web(true);
    const auto open = [&](cstr url, cstr title) {
        web.Open(url);
        REQUIRE(web.IsTitled(title));
    };
    // The order page fills the work-space, so the root window is the web view itself. The event is
    // the name of a function that the page's script has defined.
    const auto fire = [&](cstr event) { static_cast<CHtmlViewWnd&>(*web.Doc().GetRootWindow()).FireEvent(event); };
    open("http://[PELM.HTMLSERVER]/test/order", "網頁下單");
    fire("Press");
    // The next page must not be asked for before the order's answer has come: it would take that page's place.
    CHECK(PumpUntil([&] { return web.Doc().GetTitle().starts_with("sent"); }));
    CHECK(s_orders == 1);
    open("http://[PELM.HTMLSERVER]/test/order?ended=1", "ended");
    fire("Press");
    CHECK(web.IsTitled("closed"));
    // The count is still 1, so the second press closed the form without a request reaching the
    // server.
    CHECK(s_orders == 1);

    open("http://[PELM.HTMLSERVER]/test/order?ended=long", "ended");
    // The page's clock stands still, so its check is run here by hand. The message it then shows
    // arrives in the title by way of the replaced createObjectURL.
    fire("Tick");
    fire("Tick");
    CHECK(PumpUntil([&] { return web.Doc().GetTitle().Contains("程式已結束"); }));
}

TEST_CASE_FIXTURE(WebClient, "a page of another site says whose it is")
{
    httplib::Server site;
    site.Get("/", [](const httplib::Request&, httplib::Response& response) {
        response.set_content("<title>網頁下單</title>", "text/html; charset=utf-8");
    });
    // The port is chosen by the system, and the server is bound before its thread starts, so the
    // address is known here and tests running side by side do not collide.
    const int port = site.bind_to_any_port("127.0.0.1");
    const std::jthread serving([&] { site.listen_after_bind(); });
    // Declared after the thread and therefore run before the thread is joined. In the other order
    // the join would wait for ever, since the server listens until it is stopped. The other tests
    // with a server keep the same order.
    const ScopeExit stop([&] { site.stop(); });
    const CString address = fmt::format("http://127.0.0.1:{}/", port);

    CPaneWnd& pane = OpenInPane(address);
    client.Command(PaneCommand::ShowTabs);
    CHECK(Shows("127.0.0.1"));
    const CWnd& view = *pane.GetWindow(GW_CHILD);
    // Before each click the focus is moved to the order bar, so the check can succeed only if the
    // click itself has brought it back into the page.
    for (const CWnd* row : {&view, static_cast<const CWnd*>(pane.GetPaneFrame())}) {  // the site's name, the tabs
        frame.GetTradeDesk()->GetPaneManager().GetOrderBar()->FocusSymbol();
        Click(*row, {200, 10});
        CHECK(view.IsChild(CWnd::GetFocus()));
    }

    Open(address);
    CHECK(IsTitled("127.0.0.1 - 網頁下單"));
}

// Escape would otherwise lead to the page before, and what was typed into a form would be lost. Tab would lead the rest
// of a password to the site in the next pane, and Alt+S would turn an order.
TEST_CASE("a page of another site gets Escape and Alt with a letter, and Tab goes round in it")
{
    WebClient web(true);
    httplib::Server site;
    std::atomic<int> escapes = 0, links = 0, shortcuts = 0;
    site.Get("/", [](const httplib::Request&, httplib::Response& response) {
        // The page reports to the server what it gets: each key by its name, Alt with a letter as
        // "Alt+s", and each time the link gains the focus as "Link". The button and the link are
        // its only two stops for Tab.
        response.set_content(
            "<button autofocus>pay</button><a href=/ onfocus=fetch('Link')>back</a>"
            "<script>onkeydown = event => fetch(event.altKey ? 'Alt+' + event.key : event.key)</script>",
            "text/html");
    });
    site.Get("/Escape", [&](const httplib::Request&, httplib::Response&) { ++escapes; });
    site.Get("/Link", [&](const httplib::Request&, httplib::Response&) { ++links; });
    // The path is a regular expression, so the plus sign has to be escaped to be taken literally.
    site.Get("/Alt\\+s", [&](const httplib::Request&, httplib::Response&) { ++shortcuts; });
    const CString address = fmt::format("http://127.0.0.1:{}/", site.bind_to_any_port("127.0.0.1"));
    const std::jthread serving([&] { site.listen_after_bind(); });
    const ScopeExit stop([&] { site.stop(); });

    // The page must have loaded and be running its scripts, or its key handler would not exist
    // yet. Tab must leave the focus inside. The count is cleared after that, and Escape is
    // repeated until the server hears of one.
    const auto getsEscape = [&](CWnd* window) {
        CVELHtmlCtrl& page = dynamic_cast<CHtmlViewWnd&>(*window).GetHtmlCtrl();
        REQUIRE(PumpUntil([&] { return page.RunsScripts() && !page.IsLoading(); }));
        page.SetFocus();
        PressKey(VK_TAB);
        CHECK(page.HasFocus());
        escapes = 0;
        return PumpUntil([&] {
            PressKey(VK_ESCAPE);
            return escapes > 0;
        });
    };
    CWnd* const inPane = web.OpenInPane(address).GetWindow(GW_CHILD);
    CHECK(getsEscape(inPane));
    // Digits typed elsewhere would start a symbol entry. Here they must stay in the page, and the
    // Alt+S that follows must still reach it.
    TypeText("2317");
    CHECK(PumpUntil([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        PressKey('S', WithAlt);
        return shortcuts > 0;
    }));
    // More than one focus on the link means that Tab has gone from the link past the end of the
    // page and come round to it again. Shift makes the same trip backwards.
    for (const HeldKeys held : {NoKey, WithShift}) {
        links = 0;
        CHECK(PumpUntil([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(200));
            PressKey(VK_TAB, held);
            return links > 1;
        }));
    }
    CHECK(inPane->IsChild(CWnd::GetFocus()));
    // Nothing listens on port 1, so this page fails and runs no scripts. Tab must stay even in
    // such a page.
    CVELHtmlCtrl& failed =
        dynamic_cast<CHtmlViewWnd&>(*web.OpenInPane("http://127.0.0.1:1/").GetWindow(GW_CHILD)).GetHtmlCtrl();
    REQUIRE(PumpUntil([&] { return !failed.IsLoading() && !failed.RunsScripts(); }));
    failed.SetFocus();
    PressKey(VK_TAB);
    CHECK(failed.HasFocus());
    web.Open(address);
    CHECK(getsEscape(web.Doc().GetRootWindow()));
}

TEST_CASE("nothing that is typed in a page of another site ends in the symbol box, wherever the page's field has gone")
{
    WebClient web(true);
    httplib::Server site;
    // Each script runs at the first character typed and takes the field away in its own manner: by
    // going to an address that fails, by opening a message, by asking for a text, or by removing
    // the field.
    for (const auto& [path, script] : {std::pair<CString, CString>{"/leave", "location = 'http://127.0.0.1:1/'"},
                                       {"/alert", "alert()"},
                                       {"/ask", "prompt()"},
                                       {"/take", "this.remove()"}}) {
        site.Get(path, [script](const httplib::Request&, httplib::Response& response) {
            response.set_content("<body bgcolor=red><input autofocus oninput=\"" + script + "\">", "text/html");
        });
    }
    const CString address = fmt::format("http://127.0.0.1:{}/", site.bind_to_any_port("127.0.0.1"));
    const std::jthread serving([&] { site.listen_after_bind(); });
    const ScopeExit stop([&] { site.stop(); });

    for (const CString path : {"alert", "ask", "leave", "take"}) {
        CAPTURE(path);
        CWnd& view = *web.OpenInPane(address + path).GetWindow(GW_CHILD);
        CVELHtmlCtrl& page = dynamic_cast<CHtmlViewWnd&>(view).GetHtmlCtrl();
        // The red background shows that the page has been painted, and not just that its address
        // has been set.
        REQUIRE(PumpUntil([&] { return GetShownColor(page, {300, 200}) == RGB(255, 0, 0); }));
        page.SetFocus();
        REQUIRE(PumpUntil([&] { return page.IsEditing(); }));
        // One key may be lost, so "s" is typed until the script has acted, which shows in the page
        // having lost the focus or its field.
        REQUIRE(PumpUntil([&] {
            std::this_thread::sleep_for(
                std::chrono::milliseconds(200));  // the engine serves no page while many keys come
            TypeText("s");
            return !page.HasFocus() || !page.IsEditing();
        }));
        TypeText("ecret");
        PressKey(VK_F5);
        TypeText("2317");
        // The rest of the word, F5 and the digits were typed after the field had gone. The focus
        // must still be within the pane's web view, which means that no key opened the symbol box.
        REQUIRE(view.IsChild(CWnd::GetFocus()));
        // In this case the page's question has an input of its own. It must have received
        // everything in order, undisturbed by the F5 in between.
        if (path == "ask")
            CHECK(CWnd::GetFocus()->GetWindowText().Contains("ecret2317"));
    }
}

TEST_CASE("a web page in a pane leaves the other panes alone, and has a way back")
{
    WebClient web(true);
    httplib::Server site, other;
    // The text continues the body tag, so it must begin with a colour: "blue>elsewhere" completes
    // the tag and adds the content. The pattern answers every path, so the form's target needs no
    // handler of its own.
    const auto serve = [](httplib::Server& server, cstr html) {
        server.Get("/.*", [html](const httplib::Request&, httplib::Response& response) {
            response.set_content("<body style='margin:0' bgcolor=" + html, "text/html");
        });
        return fmt::format("http://127.0.0.1:{}/", server.bind_to_any_port("127.0.0.1"));
    };
    const CString elsewhere = serve(other, "blue>elsewhere");
    const CString home = serve(site, "red><a style='display:block;height:99px' href=" + elsewhere
                                         + ">link</a><form action=/answer><button style='height:99px'>send");
    const std::jthread serving([&] { site.listen_after_bind(); }), servingOther([&] { other.listen_after_bind(); });
    const ScopeExit stop([&] { site.stop(), other.stop(); });

    CVELHtmlCtrl& page = dynamic_cast<CHtmlViewWnd&>(*web.OpenInPane(home).GetWindow(GW_CHILD)).GetHtmlCtrl();
    const CWnd* root = web.Doc().GetRootWindow();
    // The address is compared by its beginning because the form is sent with GET, which adds a
    // question mark: "answer" becomes "answer?". The colour shows that the page has also been
    // painted.
    const auto shows = [&](cstr url) {
        const COLORREF color = url == elsewhere ? RGB(0, 0, 255) : RGB(255, 0, 0);
        return PumpUntil([&] {
            return page.GetUrl().starts_with(url) && !page.IsLoading() && GetShownColor(page, {300, 250}) == color;
        });
    };
    // The link is 99 pixels high and the button lies directly below it, so y = 20 hits the link
    // and y = 120 the button.
    for (const auto& [y, next] : {std::pair{20, elsewhere}, {120, CString(home + "answer")}}) {
        REQUIRE(shows(home));
        Click(page, {20, y});
        CHECK(shows(next));
        // The root window is still the same object, so the click changed just the page in the pane
        // and not the work-space around it.
        REQUIRE(web.Doc().GetRootWindow() == root);
        CHECK(PumpUntil([&] { return web.Doc().GetRootWindow()->CanGoBack(); }));
        web.client.Command(PageCommand::Back);
        CHECK(PumpUntil([&] { return page.GetUrl() == home; }));
    }
    REQUIRE(web.Doc().GetRootWindow() == root);
    CHECK_FALSE(web.Doc().GetRootWindow()->CanGoBack());
}

TEST_CASE("the way back from a bank asks before it drops a payment's answer, and a log-out says that it has")
{
    WebClient web(true);
    httplib::Server bank;
    // Holds back the answer to a payment until the test ends, so that the outcome stays open all
    // the while. Its future can be taken once only and is shared, because two payments wait for
    // it.
    std::promise<void> answer;
    std::atomic<int> payments = 0;
    bank.Get("/", [](const httplib::Request&, httplib::Response& response) {
        response.set_content("<title>bank</title><body style='margin:0'><form method=post>"
                             "<button style='width:200px;height:40px'>pay",
                             "text/html");
    });
    bank.Post("/", [&, sent = answer.get_future().share()](const httplib::Request&, httplib::Response&) {
        ++payments;
        sent.wait();
    });
    s_bank = fmt::format("http://127.0.0.1:{}/", bank.bind_to_any_port("127.0.0.1"));
    const std::jthread serving([&] { bank.listen_after_bind(); });
    // The promise must be kept before the server is stopped. The handlers would otherwise wait on,
    // and the server's thread could not end.
    const ScopeExit stop([&] { answer.set_value(), bank.stop(); });

    CVELHtmlCtrl& page =
        dynamic_cast<CHtmlViewWnd&>(*web.OpenInPane("http://[PELM.HTMLSERVER]/test/link").GetWindow(GW_CHILD))
            .GetHtmlCtrl();
    // Clicks twice: first on the link that fills the page, then on the bank's button, which covers
    // the top left 200 by 40 pixels. The title tells which page is there. The loop with a
    // condition that never holds is a pause during which messages are still handled.
    const auto pay = [&] {
        for (const CString title : {"link", "bank"}) {
            REQUIRE(PumpUntil([&] { return page.GetTitle() == title && !page.IsLoading(); }));
            std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(500));  // until it takes clicks
            Click(page, {20, 20});
        }
        REQUIRE(PumpUntil([&, before = payments.load()] { return payments > before; }));
    };
    pay();
    // After No the bank's page stays, so the question can be asked again. After Yes the way back
    // is taken. In both rounds the bank must still be there while the question is open.
    for (const int button : {IDNO, IDYES}) {
        web.client.Command(PageCommand::Back);
        REQUIRE(web.Shows("表單已送出"));
        CHECK(page.GetTitle() == "bank");
        Click(*page.GetWindow(GW_CHILD)->GetDlgItem(button));
    }
    CHECK(PumpUntil([&] { return page.GetTitle() == "link"; }));

    pay();
    Logout();
    REQUIRE(web.Shows("表單可能已經生效"));
    LogInAs("demo");
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(1));
    web.Choose("重新整理");
    CHECK(PumpUntil([&] { return page.GetTitle() == "bank"; }));
    // Two payments were made by clicking. Loading the bank's page again after the log-in has asked
    // for the page without sending the form once more, or this would be 3.
    CHECK(payments == 2);
}

TEST_CASE(
    "the way back leads to a half-filled form as the user has left it; it is loaded only if its page is opened again")
{
    WebClient web(true);
    httplib::Server site;
    std::atomic<int> requests = 0;
    site.Get("/", [&](const httplib::Request&, httplib::Response& response) {
        ++requests;
        response.set_content("<title>form</title><input autofocus oninput='document.title = value'>"
                             "<input type=radio oninput=\"document.bgColor = 'red'\" "
                             "style='position:fixed; left:200px; top:0; width:99px; height:60px'>",
                             "text/html");
    });
    const CString address = fmt::format("http://127.0.0.1:{}/", site.bind_to_any_port("127.0.0.1"));
    const std::jthread serving([&] { site.listen_after_bind(); });
    const ScopeExit stop([&] { site.stop(); });

    // The pane starts with an empty page, and the address is put into its settings without being
    // opened. The page file can so be written before the site has had a single request, and the
    // counts below start from 0.
    auto& settings = web.OpenInPane("about:blank").GetSettings<CUserPaneModeData>();
    settings.m_linkAddr = address;
    settings.SetInit(1);
    const Path file = DataFolder() / "form.xml";
    REQUIRE(WriteFileAtomically(file, *FormatPageFile(*web.Doc().GetMultiPageData(), PageForm::Plain)));
    const CString form = ComposePageUrl(UrlKind::Page, file.string());
    // Looks the web view up at each call, because the windows change as the user moves about. It
    // gives null if the active pane shows something else, which the test uses to confirm that the
    // form is out of sight.
    const auto page = [&] {
        CPaneWnd* const pane = dynamic_cast<CPageViewWnd&>(*web.Doc().GetRootWindow()).GetActivePaneWnd();
        auto* const view = dynamic_cast<CHtmlViewWnd*>(pane->GetWindow(GW_CHILD));
        return view ? &view->GetHtmlCtrl() : nullptr;
    };
    // The count must match exactly, so a load too many fails as well. The title "form" also shows
    // that nothing has been typed yet.
    const auto hasLoaded = [&](int count) {
        return PumpUntil([&] { return requests == count && !page()->IsLoading() && page()->GetTitle() == "form"; });
    };
    // The argument is taken by value, since callers may pass a title that the typing itself
    // changes. "x" may be sent more than once, so the title is compared by its beginning.
    const auto typeInto = [&](CString typed) {
        page()->SetFocus();
        return PumpUntil([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(200));  // the engine drops keys that come at once
            TypeText("x");
            return page()->GetTitle().starts_with(typed + "x");
        });
    };
    web.Open(form);
    REQUIRE(hasLoaded(1));
    REQUIRE(typeInto(""));
    web.frame.OpenSymbolPage("2317.TW", SymbolPage::Trend);
    REQUIRE_FALSE(page());
    // These digits are typed while the form is hidden. The search for a "2" in the title further
    // down shows that none of them has reached it.
    TypeText("2330");
    web.client.Command(PageCommand::Back);
    REQUIRE(page());
    const CString left = page()->GetTitle();
    CHECK(left.starts_with("x"));
    CHECK(typeInto(left));
    CHECK(page()->GetTitle().find('2') == CString::npos);
    CPaneFrame& pane = *dynamic_cast<CPageViewWnd&>(*web.Doc().GetRootWindow()).GetActivePaneFrame();
    // The new tab hides the form, and choosing the first tab again must bring back the same form
    // with its text.
    pane.InsertTabsAfter(0, {std::make_shared<CPaneData>()});
    REQUIRE_FALSE(page());
    pane.SelectTab(0);
    CHECK(typeInto(left + "x"));
    // Applying settings that are equal to the present ones must not reload the page. The text
    // keeps growing, and the count of requests stays at 1.
    CUserPaneModeData same = pane.GetActivePaneWnd()->GetSettings<CUserPaneModeData>();
    pane.GetActivePaneWnd()->ApplyModeData(&same);
    CHECK(typeInto(left + "xx"));
    CHECK(requests == 1);

    web.frame.OpenSymbolPage("2317.TW", SymbolPage::Trend);
    web.Open(form);
    CHECK(hasLoaded(2));
    // The choice of the radio button has no title to show for it, so its script turns the page
    // red. The button spans 200 to 299 across and 0 to 60 down, and the click below lands in its
    // middle.
    const auto isChosen = [&] { return GetShownColor(*page(), {300, 250}) == RGB(255, 0, 0); };
    REQUIRE(PumpUntil([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(200));  // a page that has just come takes no clicks
        Click(*page(), {250, 30});
        return isChosen();
    }));
    // The visited pages are now: first form, 2317, second form, 2317, 2330. Two steps back lead to
    // the second form with its button chosen, two more to the first with its text. Neither is
    // loaded again, so the count stays at 2.
    web.frame.OpenSymbolPage("2317.TW", SymbolPage::Trend);
    web.frame.OpenSymbolPage("2330.TW", SymbolPage::Trend);
    web.client.Command(PageCommand::Back);
    web.client.Command(PageCommand::Back);
    CHECK(PumpUntil(isChosen));
    web.client.Command(PageCommand::Back);
    web.client.Command(PageCommand::Back);
    REQUIRE(page());
    CHECK(page()->GetTitle().starts_with(left));
    CHECK(requests == 2);

    web.frame.OpenSymbolPage("2317.TW", SymbolPage::Trend);
    // The kept page is lost together with the engine's session. Going back must then say so.
    ForgetWebSession();
    web.client.Command(PageCommand::Back);
    CHECK(web.Shows("無法顯示網頁"));  // not an empty form

    web.Open(form);
    REQUIRE(hasLoaded(3));
    web.frame.OpenSymbolPage("2317.TW", SymbolPage::Trend);
    // A log-out also drops the hidden form, so going back after the next log-in loads it afresh,
    // which makes the fourth request.
    Logout();
    REQUIRE(PumpUntil([] { return !IsLoggedIn(); }));
    LogInAs("demo");
    web.client.Command(PageCommand::Back);
    REQUIRE(page());
    REQUIRE(hasLoaded(4));
    REQUIRE(typeInto(""));
    web.client.Command(PageCommand::Back);
    web.frame.OpenSymbolPage("2330.TW", SymbolPage::Trend);
    web.client.Command(PageCommand::Back);
    web.client.Command(PageCommand::Back);
    REQUIRE(page());
    CHECK(page()->GetTitle().starts_with("x"));
    // Opening the page anew gives an empty form, and the step back still finds the one with the
    // text. Both exist side by side, although they have the same address.
    web.Open(form);
    CHECK(PumpUntil([&] { return !page()->IsLoading() && page()->GetTitle() == "form"; }));
    web.client.Command(PageCommand::Back);
    CHECK(page()->GetTitle().starts_with("x"));
    // The same page file is open in a second window and gets more panes there. Saving it brings
    // the first window up to 5 panes, and the form in it must come through that change with its
    // text.
    web.client.Command(FrameCommand::NewQuoteFrame);
    web.client.Frame(1).ExecuteCommandString(form, 0);
    web.client.Command(PageCommand::SplitTwoRows, 1);
    web.client.Frame(1).GetWorkspaces().GetActiveDoc()->AutoSaveSilently();
    REQUIRE(PumpUntil([&] { return web.Doc().GetActivePageData()->GetPaneCount() == 5; }));
    CHECK(page()->GetTitle().starts_with("x"));

    CvelDoc& other = *web.client.Frame(1).GetWorkspaces().GetActiveDoc();
    auto& panes = dynamic_cast<CPageViewWnd&>(*other.GetRootWindow());
    // Clicks one pane after another until the active one is in user mode, because the command
    // below deletes the active pane.
    for (int index = 0; panes.GetActivePaneWnd()->GetPaneData()->GetMode() != PaneMode::User; ++index)
        Click(*panes.GetPaneFrameAt(index)->GetActivePaneWnd(), {20, 60});
    WhenModal([](CWnd& question) { question.PostMessage(WM_COMMAND, IDYES); });
    web.client.Command(PageCommand::DeletePane, 1);
    other.AutoSaveSilently();
    // Nothing visible marks the end of this update, so a fixed time is allowed for it to reach the
    // first window before the form is looked at.
    std::ignore = RunLoopUntil([] { return false; }, std::chrono::seconds(1));
    CHECK(page()->GetTitle().starts_with("x"));
}

TEST_CASE("a website that fills the work-space goes on unseen, with what the user has typed and with his payment")
{
    WebClient web(true);
    httplib::Server bank;
    std::atomic<int> requests = 0, payments = 0;
    bank.Get("/", [&](const httplib::Request&, httplib::Response& response) {
        ++requests;
        // The link begins 99 pixels from the top and fills the rest, so the field above it can be
        // typed into and a click at y = 200 follows the link.
        response.set_content("<title>form</title><form method=post><input autofocus oninput='document.title = value'>"
                             "</form><a href=/late style='position:fixed; inset:99px 0 0 0'>next",
                             "text/html");
    });
    const auto serve = [&](cstr title) {
        // Makes a handler that answers after one second, which leaves time to hide the page while
        // its request is under way. The title is copied, since the handler is used long after this
        // call has returned.
        return [&, title](const httplib::Request& request, httplib::Response& response) {
            payments += request.method == "POST";
            std::this_thread::sleep_for(std::chrono::seconds(1));
            response.set_content("<title>" + title + "</title>", "text/html");
        };
    };
    bank.Get("/late", serve("late"));
    bank.Post("/", serve("paid"));
    const CString address = fmt::format("http://127.0.0.1:{}/", bank.bind_to_any_port("127.0.0.1"));
    const std::jthread serving([&] { bank.listen_after_bind(); });
    const ScopeExit stop([&] { bank.stop(); });

    const auto page = [&] { return &dynamic_cast<CHtmlViewWnd&>(*web.Doc().GetRootWindow()).GetHtmlCtrl(); };
    const auto isTitled = [&](cstr title) { return PumpUntil([&] { return page()->GetTitle() == title; }); };
    const auto wait = [](int ms) {  // the engine drops early keys and presses
        std::ignore = RunLoopUntil([] { return false; }, std::chrono::milliseconds(ms));
    };
    web.Open(address);
    REQUIRE(isTitled("form"));
    wait(500);
    TypeText("x");
    REQUIRE(isTitled("x"));
    // A page that fails comes in between, then another window and a symbol page. The form must
    // survive all of them.
    web.Open("http://127.0.0.1:1/");
    web.client.Command(PageCommand::Back);
    web.client.Command(FrameCommand::NewQuoteFrame);
    web.frame.OpenSymbolPage("2317.TW", SymbolPage::Trend);
    web.frame.SetForegroundWindow();
    // Typed while the form is hidden. The title must still be "x" afterwards and not "xy".
    TypeText("y");
    web.client.Command(PageCommand::Back);
    wait(500);
    CHECK(page()->GetTitle() == "x");
    CHECK(page()->HasFocus());

    // Enter sends the form. The test leaves as soon as the server has the payment but before it
    // answers, so "paid" has to arrive in the hidden page. The count of requests stays at 1, since
    // the form is not asked for again.
    PressKey(VK_RETURN);
    REQUIRE(PumpUntil([&] { return payments == 1; }));
    web.frame.OpenSymbolPage("2317.TW", SymbolPage::Trend);
    web.client.Command(PageCommand::Back);
    CHECK(isTitled("paid"));
    CHECK(requests == 1);

    web.Open(address);
    REQUIRE(isTitled("form"));
    wait(500);
    // The page is left 500 ms after the click, while the answer takes 1000 ms, and 1500 ms pass
    // before the return. "late" must therefore be there at once, and the check does not wait for
    // it.
    Click(*page(), {200, 200});
    wait(500);
    web.frame.OpenSymbolPage("2317.TW", SymbolPage::Trend);
    wait(1500);
    web.client.Command(PageCommand::Back);
    CHECK(page()->GetTitle() == "late");
    CHECK(web.Doc().GetPageUrl().GetUrl() == address + "late");
    web.client.Command(PageCommand::Back);
    CHECK(isTitled("form"));
    CHECK(PumpUntil([&] { return web.Doc().GetPageUrl().GetUrl() == address; }));
}

TEST_CASE("in a pane with a web page, the user copies what is selected there, pastes into a field, and prints all rows")
{
    WebClient web(true);
    httplib::Server site;
    site.Get("/", [](const httplib::Request&, httplib::Response& response) {
        response.set_content(
            "<body bgcolor=red style='margin:0'><p style='margin:0; font-size:60px; height:100px'>250000"
            "<p><input style='height:40px' oninput=\"document.bgColor = value == 250000 ? 'blue' : 'red'\">"
            "<script>for (let row = 0; row < 120; ++row) document.write('<p>row');"
            "addEventListener('paste', event => event.target.value ?? (document.bgColor = 'yellow'))</script>"
            "<div style='height:900px; background:lime'>",
            "text/html");
    });
    const CString address = fmt::format("http://127.0.0.1:{}/", site.bind_to_any_port("127.0.0.1"));
    const std::jthread serving([&] { site.listen_after_bind(); });
    const ScopeExit stop([&] { site.stop(); });

    CPaneWnd& pane = web.OpenInPane(address);
    CVELHtmlCtrl& page = dynamic_cast<CHtmlViewWnd&>(*pane.GetWindow(GW_CHILD)).GetHtmlCtrl();
    const auto shows = [&](COLORREF color) {
        return PumpUntil([&] { return GetShownColor(page, {400, 200}) == color; });
    };
    REQUIRE(shows(RGB(255, 0, 0)));
    DoubleClick(page, {60, 40});
    // The double click takes a moment to select the number, so the copy is repeated until the
    // clipboard holds it.
    CHECK(PumpUntil([&] {
        web.client.Command(PageCommand::Copy);
        return GetClipboardText() == "250000";
    }));
    // Must be set before the right click, because the menu takes over as soon as it opens. The
    // number copied above is then pasted through it.
    WhenModal([&](CWnd& menu) {
        CHECK(PumpUntil([&] { return page.IsEditing(); }));
        CHECK(ClickText(menu, "貼上"));
    });
    RightClick(page, {20, 140});
    CHECK(shows(RGB(0, 0, 255)));
    // A click beside the field takes the focus out of it and ends the selection. The paste that
    // follows therefore goes to the page itself.
    Click(page, {400, 60});
    PressKey('V', WithControl);  // as into a table that the page has made of its own
    CHECK(shows(RGB(255, 255, 0)));
    web.client.Command(PageCommand::Copy);  // copies the pane, since nothing is selected any more
    CHECK(GetClipboardText() != "250000");

    CvelView& view = *pane.FindAncestor<CvelView>();
    view.SendMessageToDescendants(CWebViewHost::WM_PAPER);
    CPrintInfo info;
    // For this range the web page is laid out in full, and its 120 rows need more than one sheet,
    // so a count of 1 would mean that rows were cut off.
    info.range = PrintRange::Selection;
    RenderPage(view, info, 30);
    CHECK(info.pageCount > 1);

    // Scrolls to the end, where the green block is. The print must then show this place, which the
    // search through the sheet's pixels confirms.
    Click(page, {400, 60});
    PressKey(VK_END);
    REQUIRE(shows(RGB(0, 255, 0)));
    info.range = PrintRange::All;  // as on the screen
    const CBitmap sheet = RenderPage(view, info, 30);
    bool isSeen = false;
    for (int y = 0; y < sheet.GetSize().cy; ++y)
        for (int x = 0; x < sheet.GetSize().cx; ++x)
            isSeen |= sheet.GetPixel({x, y}) == RGB(0, 255, 0);
    CHECK(isSeen);
}

TEST_CASE(
    "the way back leads through the pages of another site, also from one that was loaded again, and past a missing one")
{
    WebClient web(true);
    httplib::Server site;
    // Each page has a colour, so that no click comes before the page is there.
    const std::map<CString, COLORREF> colors{{"/", 0xff00ff}, {"/next", 0x00ff00}, {"/sent", 0x808080}};
    const auto answer = [&](const httplib::Request& request, httplib::Response& response) {
        // A COLORREF holds red and blue in the opposite order to a web colour. The three colours
        // used read the same both ways, so the number can be written as it is. The links and
        // buttons are 60 pixels high each: next from 0, missing from 60, home from 120, send from
        // 180 and pay from 240.
        response.set_content(
            fmt::format("<title>{}</title><body bgcolor=#{:06x} style='margin:0'>", request.path,
                        colors.at(request.path))
                + "<style>a, button { display: block; height: 60px }</style>"
                  "<a href=/next>next</a><a href=/missing>missing</a><a href=/>home</a>"
                  "<form method=post action=/sent><button>send</button><button formaction=/pay>pay</button></form>",
            "text/html");
    };
    site.Get("/", answer).Get("/next", answer).Post("/sent", answer);
    site.Post("/pay", [](const httplib::Request&, httplib::Response& response) { response.set_redirect("/next"); });
    // The address leads to itself without end, so the engine gives up and the page counts as
    // failed.
    site.Get("/missing",
             [](const httplib::Request&, httplib::Response& response) { response.set_redirect("/missing"); });
    const CString address = fmt::format("http://127.0.0.1:{}", site.bind_to_any_port("127.0.0.1"));
    const std::jthread serving([&] { site.listen_after_bind(); });
    const ScopeExit stop([&] { site.stop(); });

    for (const bool isInPane : {true, false}) {
        CAPTURE(isInPane);
        if (!isInPane)
            web.Open(address + "/");
        CWnd* const view = isInPane ? web.OpenInPane(address + "/").GetWindow(GW_CHILD) : web.Doc().GetRootWindow();
        CVELHtmlCtrl& page = dynamic_cast<CHtmlViewWnd&>(*view).GetHtmlCtrl();
        // Title and colour together show that the page has loaded and been painted. In the
        // work-space the document's title must follow as well, with the site's name in front.
        const auto shows = [&](cstr path) {
            return PumpUntil([&] {
                return !page.IsLoading() && page.GetTitle() == path
                       && GetShownColor(page, {300, 250}) == colors.at(path)
                       && (isInPane || web.Doc().GetTitle() == "127.0.0.1 - " + path);
            });
        };
        const auto goesBackTo = [&](cstr path) {
            web.client.Command(PageCommand::Back);
            return shows(path);
        };
        REQUIRE(shows("/"));
        Click(page, {20, 20});
        REQUIRE(shows("/next"));
        REQUIRE(goesBackTo("/"));
        // A new step after going back cuts off what lay ahead, so no title is left for the way
        // forward.
        Click(page, {20, 200});
        REQUIRE(shows("/sent"));
        CHECK(web.Doc().GetHistory().GetForwardTitles().empty());
        Click(page, {20, 20});
        REQUIRE(shows("/next"));
        REQUIRE(goesBackTo("/sent"));
        REQUIRE(goesBackTo("/"));
        // The payment answers with a redirect, so the user ends at /next.
        Click(page, {20, 260});
        REQUIRE(shows("/next"));
        Click(page, {20, 140});
        REQUIRE(shows("/"));
        // The failed page offers a button that leads back to where the user was. Neither it nor
        // the reload below may leave an entry, so the next two steps back reach /next and then the
        // first page.
        Click(page, {20, 80});
        REQUIRE(web.Shows("無法顯示網頁"));
        Click(*page.GetWindow(GW_CHILD)->GetDlgItem(IDOK));
        REQUIRE(shows("/"));
        view->SendMessage(WM_REFRESH_PANE);
        REQUIRE(PumpUntil([&] { return !page.IsLoading(); }));
        REQUIRE(goesBackTo("/next"));
        CHECK(goesBackTo("/"));
    }
    // The last round of the loop was the one in the work-space, so this goes forward from its
    // first page.
    web.client.Command(PageCommand::Forward);
    CHECK(PumpUntil([&] { return web.Doc().GetPageUrl().GetUrl() == address + "/next"; }));
}

TEST_CASE("a log-out ends a site's page with its login there; the next login brings it back, and ends no other one")
{
    WebClient web(true);
    httplib::Server site;
    Guarded<std::vector<CString>> cookies;
    site.Get("/", [&](const httplib::Request& request, httplib::Response& response) {
        cookies.With([&](auto& all) { all.push_back(request.get_header_value("Cookie")); });
        response.set_header("Set-Cookie", "user=anna");
        response.set_content("<title>page</title>", "text/html");
    });
    const CString address = fmt::format("http://127.0.0.1:{}/", site.bind_to_any_port("127.0.0.1"));
    const std::jthread serving([&] { site.listen_after_bind(); });
    const ScopeExit stop([&] { site.stop(); });

    CWnd& view = *web.OpenInPane(address).GetWindow(GW_CHILD);
    const CVELHtmlCtrl& page = dynamic_cast<CHtmlViewWnd&>(view).GetHtmlCtrl();
    // A page that could not be shown is not loading either. Asking for running scripts as well
    // tells the site's page from the message that replaces it.
    const auto isShown = [&] { return page.RunsScripts() && !page.IsLoading(); };
    REQUIRE(PumpUntil(isShown));
    Logout();
    REQUIRE(web.Shows("無法顯示網頁"));
    LogInAs("demo");
    CHECK(PumpUntil([&] { return cookies.Get().size() == 2 && isShown(); }));

    Logout();
    REQUIRE(web.Shows("無法顯示網頁"));
    view.SetFocus();
    view.SendMessage(WM_REFRESH_PANE);
    // The user has reloaded the page himself while logged out. The log-in that follows must leave
    // it alone, as must the renewed login after it.
    REQUIRE(PumpUntil(isShown));
    LogInAs("demo");
    DoRelogin();  // as the server can order it
    // The state must first be seen to leave In. If the test waited for In alone, it could pass
    // before the new login has even begun.
    REQUIRE(PumpUntil([] { return GetLoginState() != ConnState::In; }));
    REQUIRE(PumpUntil([] { return GetLoginState() == ConnState::In; }));
    CHECK(isShown());
    view.SendMessage(WM_REFRESH_PANE);
    CHECK(PumpUntil([&] { return cookies.Get().size() == 4; }));
    // The four requests are the first opening, the return after the first log-out, the reload
    // while logged out, and the reload at the end. Just the last one carries the cookie: each
    // log-out removed it, while the renewed login did not.
    CHECK(cookies.Get() == std::vector<CString>{"", "", "", "user=anna"});
}

TEST_CASE("after a log-out another site's page begins where the user has opened it, not at a link that pays by itself")
{
    WebClient web(true);
    httplib::Server site;
    Guarded<std::vector<CString>> requests;
    site.Get("/.*", [&](const httplib::Request& request, httplib::Response& response) {
        requests.With([&](auto& all) { all.push_back(request.path); });
        response.set_content("<body bgcolor=red><a href=/pay style='position:fixed;inset:0'>pay", "text/html");
    });
    const CString address = fmt::format("http://127.0.0.1:{}/", site.bind_to_any_port("127.0.0.1"));
    const std::jthread serving([&] { site.listen_after_bind(); });
    const ScopeExit stop([&] { site.stop(); });

    for (const bool isInPane : {true, false}) {
        CAPTURE(isInPane);
        // Both rounds share the list, so it is emptied before the second one is compared.
        requests.Exchange({});
        if (!isInPane)
            web.Open(address);
        CWnd* const view = isInPane ? web.OpenInPane(address).GetWindow(GW_CHILD) : web.Doc().GetRootWindow();
        CVELHtmlCtrl& page = dynamic_cast<CHtmlViewWnd&>(*view).GetHtmlCtrl();
        const auto shows = [&](cstr path) {
            return PumpUntil([&] {
                return page.GetUrl() == address + path && page.RunsScripts() && !page.IsLoading()
                       && GetShownColor(page, {300, 250}) == RGB(255, 0, 0);
            });
        };
        REQUIRE(shows(""));
        Click(page, {300, 250});
        REQUIRE(shows("pay"));
        Logout();
        REQUIRE(web.Shows("無法顯示網頁"));
        LogInAs("demo");
        CHECK(shows(""));
        // The page was opened, the link was followed, and after the log-in the first address was
        // asked for again. A second "/pay" would mean that the link had been repeated without the
        // user.
        CHECK(requests.Get() == std::vector<CString>{"/", "/pay", "/"});
        CHECK((isInPane || web.Doc().GetPageUrl().GetUrl() == address));
    }
}

TEST_CASE("a stranger's link learns no macro's value, chooses no product, and takes no keys from elsewhere")
{
    WebClient web(true);
    httplib::Server site;
    Guarded<CString> asked;
    site.Get("/.*", [&](const httplib::Request& request, httplib::Response& response) {
        // The target includes what follows the question mark, which the path would leave out. The
        // expected values of x are found there.
        asked.Exchange(request.target);
        // The link carries a symbol and the name of a macro, as a stranger might write them. The
        // button follows it 300 ms later under another host name, which gives the test time to
        // move the focus away first.
        response.set_content(
            "<body bgcolor=#ff0000 style='margin:0'><a id=link href='/next?b=2317.TW&x=[PELM.INSTALLFOLDER]'"
            " style='display:block;height:99px'>next</a>"
            "<button style='height:99px' onclick='setTimeout(() => { link.hostname = \"localhost\"; link.click(); }, "
            "300)'>"
            "elsewhere, later",
            "text/html");
    });
    const CString address = fmt::format("http://127.0.0.1:{}/", site.bind_to_any_port("127.0.0.1"));
    const std::jthread serving([&] { site.listen_after_bind(); });
    const ScopeExit stop([&] { site.stop(); });

    // The return type is spelled out because a plain lambda would return the control by value
    // instead of by reference.
    const auto page = [&]() -> CVELHtmlCtrl& {
        return dynamic_cast<CHtmlViewWnd&>(*web.Doc().GetRootWindow()).GetHtmlCtrl();
    };
    const auto clicks = [&](int y) {
        web.Open(address);
        REQUIRE(PumpUntil([&] {
            return asked.Get() == "/" && !page().IsLoading() && GetShownColor(page(), {300, 200}) == RGB(255, 0, 0);
        }));
        Click(page(), {20, y});
    };
    const auto asks = [&](cstr address) {
        return PumpUntil([&] { return asked.Get() == "/next?b=2317.TW&x=" + address && !page().IsLoading(); });
    };
    clicks(20);
    // The site gets the macro's name exactly as it wrote it. When the client itself asks for the
    // address again, on a reload or on the way forward, the opening bracket arrives as %5B, so the
    // name is still not replaced by its value.
    CHECK(asks("[PELM.INSTALLFOLDER]"));
    CHECK(web.frame.GetWorkspaces().GetCurrentSymbol() != "2317.TW");
    REQUIRE(PumpUntil([&] { return web.Doc().GetPageUrl().GetUrl().Contains("/next"); }));
    web.Doc().GetRootWindow()->SendMessage(WM_REFRESH_PANE);
    CHECK(asks("%5BPELM.INSTALLFOLDER]"));
    web.client.Command(PageCommand::Back);
    REQUIRE(PumpUntil([&] { return asked.Get() == "/" && !page().IsLoading(); }));
    web.client.Command(PageCommand::Forward);
    CHECK(asks("%5BPELM.INSTALLFOLDER]"));

    clicks(120);
    // This window takes the focus within the 300 ms before the page moves on. It must still have
    // it when the new page has come.
    CTestWindow other;
    other.SetFocus();
    CHECK(asks("[PELM.INSTALLFOLDER]"));
    CHECK(other.HasFocus());
}

TEST_CASE_FIXTURE(WebClient, "a page that comes by itself after the one in which the user works gets the keys")
{
    Open("http://[PELM.HTMLSERVER]/test/rising");
    Doc().GetRootWindow()->SetFocus();
    // The page is opened as a change that comes by itself and not from the user. The focus was in
    // the page that it replaces, so the new one or a window inside it must take it over.
    REQUIRE(Doc().Open("module://5?1", CvelDoc::Recent::Record, SymbolChange::By::Itself));
    const CWnd& next = *Doc().GetRootWindow();
    CHECK((next.HasFocus() || next.IsChild(CWnd::GetFocus())));
}

TEST_CASE_FIXTURE(WebClient,
                  "the user's name and key go to the content server only, and a page opens no file or plug-in")
{
    const CString key = GetUserValue("NyDKEY");
    CHECK(MakeWebRequest("http://[PELM.HTMLSERVER]/a?[PELM.NyDKEY]").url.ends_with(key));
    // Cuts the port off the content server's address and puts port 1 in its place. The same host
    // on another port must count as another server.
    const CString otherPort = "http://" + GetSubstringBefore(ExpandUrlMacros("[PELM.HTMLSERVER]"), ":") + ":1/";
    // The addresses name the content server at places where it is not the host: as the beginning
    // of a longer host name, before an @, after a question mark and within a path.
    for (cstr address : std::vector<CString>{
             "http://evil.example/", "http://[PELM.HTMLSERVER].evil.example/", "http://[PELM.HTMLSERVER]@evil.example/",
             "http://evil.example/?http://[PELM.HTMLSERVER]/", "evil.example/://[PELM.HTMLSERVER]/", otherPort}) {
        INFO(address);
        const WebRequest request = MakeWebRequest(address + "[PELM.NyDKEY][VEL.UID]");
        // The headers are searched as well as the address, since the key could leave by either.
        // The user's name is looked for in lower case, so its spelling does not matter.
        CHECK_FALSE(CString(request.url + request.headers).Contains(key));
        CHECK_FALSE(ToLower(request.url).Contains("demo"));
    }
    // A page may open named resources, modules and map commands. It may not open a path that
    // climbs out of the resources with "..", a file in any of three spellings, or a plug-in.
    for (const auto& [command, isAllowed] : {std::pair{"page://[PELM.RCFILE]\\個股分析?2330.TW", true},
                                             {"module://5?1", true},
                                             {"command://sz_Map_SymbolMgr", true},
                                             {"page://[PELM.RCFILE]\\..\\x", false},
                                             {"page:///tmp/x.velp", false},
                                             {"/tmp/x.velp", false},
                                             {"command://sz_MAP_Plugin?X", false}})
        CHECK_MESSAGE(MayPageOpen(command) == isAllowed, command);
}

TEST_CASE_FIXTURE(WebClient, "web pages have titles and a history, and take a typed symbol")
{
    // The address is opened with its macro already replaced. The address to come back to must have
    // the macro again, so that it does not depend on where the server is at the moment.
    Open(ExpandUrlMacros("http://[PELM.HTMLSERVER]/pelmweb/velv3.aspx?b=2330.TW"));
    Choose("財報");
    CHECK(IsTitled("台積電(2330.TW) 財報"));
    client.Enter("2317");
    CHECK(IsTitled("鴻海(2317.TW) 財報"));
    CHECK(Doc().GetUrlToComeBack().starts_with("http://[PELM.HTMLSERVER]/"));
    // The visited pages are the first page, its report on 2330 and the same report on 2317. Two
    // steps back therefore end at the first page.
    client.Command(PageCommand::Back);
    client.Command(PageCommand::Back);
    CHECK(Shows("董事長"));
    // The symbol entered here is the one that replaces the menu macro in the next address, so the
    // title must name 0005.HK.
    client.Enter("0005");
    frame.GetCommandStrings().ExecuteFromMenu("http://[PELM.HTMLSERVER]/pelmweb/industry.aspx?b=[PELM.MENUSYMBOL]");
    CHECK(IsTitled("匯豐控股(0005.HK) 相關產業"));

    CHECK(Doc().Open("http://").error().textId == 35058);
    Open("http://127.0.0.1:1/");
    CHECK(Shows("重新整理"));
}

TEST_CASE_FIXTURE(WebClient, "without the script engine a page says why its fields are missing")
{
    Open("http://[PELM.HTMLSERVER]/test/form");
    CHECK(Shows("網頁引擎沒有啟動"));
    Open("http://[PELM.HTMLSERVER]/test/rising");
    REQUIRE(Shows("+9.87%"));
    // Looks once and does not wait, since the page's own text is already there. This page needs no
    // script and must not carry the message.
    CHECK_FALSE(ShowsText(frame, "網頁引擎沒有啟動"));
}

TEST_CASE_FIXTURE(WebClient, "web pages take the colours that the user has for a rise and a fall")
{
    Open("http://[PELM.HTMLSERVER]/test/rising");
    REQUIRE(Shows("+9.87%"));
    // The scheme is put back at the end of the test. With it a rise takes the colour that the
    // theme keeps for a fall, and the open page must be repainted without being loaded again.
    const ScopedValue scheme(GetSysParam().UpDownColors, SysParamValues::UpDownScheme::GreenUp);
    frame.SendMessageToDescendants(WM_COLOR_SET_CHANGED);
    CHECK(PumpUntil([&] { return FindPaintedText(frame, "+9.87%").value().color == GetTheme().down; }));
}

TEST_CASE_FIXTURE(WebClient, "every view of the menus shows its content")
{
    // Each address is paired with a text that must appear. Two of them have nothing to show, the
    // code 999 and the symbol TSE.TW, and the view must say so instead of staying empty.
    const std::pair<const char*, const char*> views[] = {
        {"module://5?1", "自選報價"},
        {"module://5?999", "無選擇項目"},
        {"module://4?1,G00020?11", "半導體"},
        {"module://7?;PG,2330.TW", "每股"},
        {"module://7?TSE.TW", "本商品不支援"},
        {"module://2?8001.HK", "恆生指數"},
        {"http-F10://[PELM.HTMLSERVER]/pelmweb/velv3.aspx?@sectionid=F10&@symbolid=2330.TW", "殖利率"},
        {"page://[PELM.RCFILE]\\公司資料", "董事長"},
        {"page://[PELM.RCFILE]\\權証搜尋", "剩餘天數"},
    };
    for (const auto& [url, text] : views) {
        Open(url);
        CHECK_MESSAGE(Shows(text), url);
    }
    Open("module://5?1");
    Choose("類股報價");
    CHECK(IsTitled("類股報價"));
}

TEST_CASE_FIXTURE(WebClient, "the menu of a symbol leads to its analysis")
{
    const struct {
        const char *page, *symbol, *entry, *content;
    } cases[] = {{"大盤綜合看盤", "鴻海", "基本分析", "每股"}, {"港股走勢", "中電控股", "港股分析", "買入經紀"}};
    for (const auto& [page, symbol, entry, content] : cases) {
        Open(CString("page://[PELM.RCFILE]\\") + page);
        REQUIRE(Shows(symbol));
        // The handler comes before the right click, because the menu is open and waiting by the
        // time the click returns.
        WhenModal([&](CWnd& menu) { REQUIRE(ClickText(menu, entry)); });
        RightClick(frame, FindPaintedText(frame, symbol)->rect.CenterPoint());
        CHECK_MESSAGE(Shows(content), entry);
    }
    Open("module://7?;PG,0005.HK");
    REQUIRE(Shows("每股"));
    // The typed code must lead to the same content as the entry in the menu of the second case
    // above.
    client.Enter("/999");
    CHECK(Shows("買入經紀"));
}

TEST_CASE("the warrant searcher hands what it finds to the table, and says when that is nothing")
{
    WebClient web(true);
    web.Open("page://[PELM.RCFILE]\\權証搜尋");
    // The frames are used by position: 0 is the searcher, 1 the table, 2 the chart of the warrant
    // and 3 the chart of its stock.
    auto& page = static_cast<CPageViewWnd&>(*web.Doc().GetRootWindow());
    CModeData& table = *page.GetPaneFrameAt(1)->GetActiveTabData()->GetActiveModeData();
    // The list comes from the searcher's script, so this also waits until the script has run.
    CHECK(PumpUntil([&] { return table.GetListID()->GetID().Contains("030002.TW"); }));

    // The warrant searcher finds another warrant: the charts follow each time.
    for (const auto& [warrant, stock] : {std::pair{"030005.TW", "2317.TW"}, {"030008.TW", "2454.TW"}}) {
        SendList(page, CListID(ListType::Symbols, ""), warrant);
        CString chart, chartOfStock;
        page.GetPaneFrameAt(2)->GetActivePaneWnd()->GetSymbol(chart);
        page.GetPaneFrameAt(3)->GetActivePaneWnd()->GetSymbol(chartOfStock);
        CHECK(std::pair(chart, chartOfStock) == std::pair<CString, CString>(warrant, stock));
    }

    // The warrant searcher chooses one of the warrants found: the table's cursor follows, too.
    REQUIRE(page.ActivateWindowFrame(page.GetPaneFrameAt(0)));
    SendList(page, CListID(ListType::Symbols, ""), "030005.TW,030008.TW");
    // The second warrant is sent before the first, so in the second round the cursor has to move
    // back up the list.
    for (const char* warrant : {"030008.TW", "030005.TW"}) {
        SendSymbol(page, warrant);
        CString chosen;
        page.GetPaneFrameAt(1)->GetActivePaneWnd()->GetSymbol(chosen);
        CHECK(chosen == warrant);
    }
    web.Choose("我的權證");
    CHECK(web.Shows("無符合條件權證商品"));
}

TEST_CASE("a web page with scripts is printed on white with the page around it")
{
    WebClient web(true);
    web.Open("page://[PELM.RCFILE]\\權証搜尋");
    auto& page = static_cast<CPageViewWnd&>(*web.Doc().GetRootWindow());
    CModeData& table = *page.GetPaneFrameAt(1)->GetActiveTabData()->GetActiveModeData();
    // the table shows the warrant that was found, so the page's script has run
    REQUIRE(PumpUntil([&] { return table.GetListID()->GetID().Contains("030002.TW"); }));

    CvelView& view = *page.FindAncestor<CvelView>();
    // The web views are told of the printing before it begins and before anything is drawn on the
    // white bitmap.
    view.SendMessageToDescendants(CWebViewHost::WM_PAPER);
    CPrintInfo info;
    info.m_rectDraw = view.GetClientRect();
    CBitmapDC paper(info.m_rectDraw.Size());
    paper.FillSolidRect(info.m_rectDraw, RGB(255, 255, 255));
    static_cast<IPrintable&>(view).OnBeginPrinting(&paper, &info);
    static_cast<IPrintable&>(view).OnPrint(&paper, &info);
    int black = 0;
    // Samples 400 points in a grid of 20 by 20, each in the middle of its cell: the first at 1/40
    // of the width and height, the last at 39/40. Fewer than 20 black ones, 5 percent, leaves room
    // for text but not for a dark background.
    for (int i = 0; i < 400; ++i)
        black += paper.GetBitmap().GetPixel(
                     {info.m_rectDraw.right * (i % 20 * 2 + 1) / 40, info.m_rectDraw.bottom * (i / 20 * 2 + 1) / 40})
                 == RGB(0, 0, 0);
    CHECK(black < 20);
}

TEST_CASE_FIXTURE(WebClient, "the content server has every page that the configurations name")
{
    const CString configurations =
        CString(LoadRawResource("PELMKORVAN.XML")) + CString(LoadRawResource("brokers/KORVAN.xml"));
    int count = 0;
    // Splitting at the quotation marks makes each attribute value a part of its own, so the
    // addresses can be found without reading the XML.
    for (cstr part : Split(configurations, '"')) {
        if (!part.Contains("[PELM.HTMLSERVER]/") || part.Contains("/download/"))
            continue;
        // What stands before the macro is dropped and replaced by plain http, so that addresses
        // with another scheme in front can be fetched too.
        CString address = "http://" + part.Mid(part.Find("[PELM"));
        for (const auto& [place, value] :
             {std::pair{"&amp;", "&"}, {"[PELM.MENUSYMBOL]", "2330.TW"}, {"%s", "2330.TW"}, {"%d", "3"}})
            address.Replace(place, value);
        INFO(address);
        // Accepts up to 1048576 bytes. A page also fails if it arrives but says that it has no
        // data.
        const Result<WebReply> reply = FetchFromWeb(MakeWebRequest(address, "2330.TW"), 1 << 20, {});
        CHECK((reply && !CString(reply->body).Contains("尚無資料")));
        ++count;
    }
    // Without this the test would pass if no address were found at all.
    CHECK(count > 30);
}

TEST_CASE_FIXTURE(WebClient, "the help pane finds a function and opens it")
{
    client.Command(6255);
    REQUIRE(Shows("快捷頁碼"));
    CHECK(Shows("網頁"));
    Open("http://[PELM.HTMLSERVER]/help");
    // The search field disappears: only the lists of functions and page numbers have one, not the help text.
    CHECK(PumpUntil([&] { return !ShowsText(frame, "搜尋功能或頁碼"); }));
    client.Command(PageCommand::Back);
    // Clicking the field's hint puts the cursor into it. Enter then opens the function that the
    // typed name has found.
    Choose("搜尋功能或頁碼");
    TypeText("期貨報價");
    PressKey(VK_RETURN);
    CHECK(IsTitled("期貨報價"));
}

TEST_CASE_FIXTURE(WebClient, "a notice that the user has had enough of stays away until there is another")
{
    CVelNoticeBar bar;
    bar.Create(&frame);
    frame.SetFocus();
    REQUIRE(bar.ShowNotice({"http://[PELM.HTMLSERVER]/product", "1"}));
    // the main window stays active, since the user may be typing a code there
    CHECK(CWnd::GetActiveWindow() == &frame);
    // The refusal is remembered for the notice with the mark "1". The same address with the mark
    // "2" counts as another notice and is shown.
    REQUIRE(ClickText(bar, "下次不再通知我"));
    bar.SendMessage(WM_CLOSE);
    CHECK_FALSE(bar.ShowNotice({"http://[PELM.HTMLSERVER]/product", "1"}));
    CHECK(bar.ShowNotice({"http://[PELM.HTMLSERVER]/product", "2"}));
}

TEST_CASE_FIXTURE(WebClient, "a web work-space has menus and links of its own, and goes with the login")
{
    constexpr int first = 4, last = 6;
    REQUIRE(frame.GetWorkspaces().Switch(last));
    CHECK(Shows("折合臺幣"));
    CHECK(Shows("配置"));  // a button on the bar of this work-space
    REQUIRE(frame.GetWorkspaces().Switch(first));
    CHECK(Shows("SIM0-0000001"));
    // The button belongs to the bar of the work-space just left, so it must disappear with the
    // switch.
    CHECK(PumpUntil([&] { return !ShowsText(frame, "配置"); }));
    Choose("公告");
    CHECK(IsTitled("公告"));
    // A link within the web work-space stays there, while the page of a symbol leads to work-space
    // 0.
    CHECK(frame.GetCurWorkspace() == first);
    frame.OpenSymbolPage("2330.TW", SymbolPage::Trend);
    CHECK(frame.GetCurWorkspace() == 0);
    frame.GetWorkspaces().Switch(first);
    // After this order to the simulator the web work-space must close, and it cannot be entered
    // again.
    CEmbeddedServices::Shared()->Do("duplicate");
    CHECK(PumpUntil([&] { return frame.GetCurWorkspace() == 0; }));
    CHECK_FALSE(frame.GetWorkspaces().Switch(first));
}

TEST_CASE("the broker's pages get their form filled once and can report a signing; a plain address gets no secret")
{
    WebClient web(true);
    const CString tsid = DealMgr()->GetActServiceTSID();
    REQUIRE(CMenuCustomHandler::Handle("CMenuDayReportHandler", {"http://[PELM.HTMLSERVER]/test/form", tsid}));
    CHECK(PumpUntil([] { return s_filledForms > 0; }));
    CHECK(CMenuCustomHandler::Handle("CTrustIE", {"http://[PELM.HTMLSERVER]/broker/home", tsid}));
    // This address does not lie on the content server, so the handler must refuse to open it with
    // the login.
    CHECK_FALSE(CMenuCustomHandler::Handle("CTrustIE", {"http://broker.invalid/", tsid}));

    // The listener is declared before the host that gets a pointer to it, so it is still there
    // while the host is destroyed.
    Signer signer;
    CTradeHostHtml host;
    host.CreateIn(web.frame, 6934);
    host.SetListener(&signer);
    host.Navigate(MakeWebRequest("http://[PELM.HTMLSERVER]/test/sign"));
    CHECK(PumpUntil([&] { return signer.heard == "SignUsPaper"; }));
    // The answer to a sent form contains the same empty form again. If that were filled in as
    // well, the count would have gone above 1 by now.
    CHECK(s_filledForms == 1);
}
