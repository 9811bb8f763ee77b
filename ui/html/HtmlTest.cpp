/*
 * Tests the HTML control, the browser window, the page titles and the message dialog against real
 * web servers on this computer. The fixture Page is a window that holds the control and two
 * servers, so that a test can tell a page's own server from a foreign one. A test starts a load,
 * lets Loaded pump messages until it has ended, and then looks at painted texts, pixel colours or
 * the headers that a server received. Callbacks and messages of the control are collected in the
 * fixture.
 */
#include "app/settings/SysParam.h"
#include "modules/utility/NetUtil.h"
#include "platform/core/Encoding.h"
#include "platform/core/Guarded.h"
#include "platform/core/ScopeExit.h"
#include "platform/drawing/DC.h"
#include "platform/system/Clipboard.h"
#include "platform/testing/WindowTesting.h"
#include "platform/web/WebEngine.h"
#include "platform/windows/WinApp.h"
#include "tests/support/folder/FreshDataFolder.h"
#include "ui/html/AnnounceDlg.h"
#include "ui/html/Browser.h"
#include "ui/html/PageTitle.h"

#include <doctest/doctest.h>
#include <httplib.h>

namespace {

constexpr COLORREF RED = RGB(255, 0, 0), WHITE = RGB(255, 255, 255);
// The length is given because the data contain zero bytes, at which a plain literal would end.
// Tests look for RED where this picture is drawn.
const std::string redDot("BM\x3a\0\0\0\0\0\0\0\x36\0\0\0\x28\0\0\0\1\0\0\0\1\0\0\0\1\0\x18\0\0\0\0\0\4\0\0\0"
                         "\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\xff\0",
                         58);

CString Repeated(cstr text, int count)
{
    CString all;
    while (count-- > 0)
        all += text;
    return all;
}

// Much higher than the test window, with a link at the top that leads to the anchor at the end.
CString ManyLines()
{
    CString text = "<a href='#end'>down</a>";
    for (int line = 1; line <= 100; ++line)
        text += fmt::format("<p>第 {} 行</p>", line);
    return text + "<a name=end>last</a>";
}

// A web server: "/to?url=" redirects, "/show?html=" returns that text, "/cell?html=" returns it 300 times within a
// table. Remembers the header "Key" of each request, by path.
struct Server {
    Server()
    {
        // Runs on the server's threads while the test reads the keys on its own, hence the Guarded
        // map.
        http.Get("/.*", [this](const httplib::Request& request, httplib::Response& response) {
            // Noted before the answer is chosen, so that paths answered with 404 count as asked
            // too. The path has no query, and a later request to the same path replaces the key.
            keys.With([&](auto& all) { all[request.path] = request.get_header_value("Key"); });
            if (request.path == "/to")
                response.set_redirect(request.get_param_value("url"));
            else if (request.path == "/show")
                response.set_content(request.get_param_value("html"), "text/html");
            else if (request.path == "/cell")
                response.set_content("<table><tr><td>" + Repeated(request.get_param_value("html"), 300), "text/html");
            else if (request.path == "/big5")
                response.set_content(*ToBig5("<title>公告</title>台積電"), "text/html; charset=Big5");
            else if (request.path == "/dot")
                response.set_content(redDot, "image/bmp");
            else if (request.path == "/style")
                response.set_content(
                    ".up { color: #ff0000; } .vast { font-size: 2000px; background: rgba(9, 9, 9, 9); }", "text/css");
            else if (request.path == "/lines")
                response.set_content(ManyLines(), "text/html");
            else if (request.path == "/huge")
                response.set_content(std::string(CWebViewHost::MAX_PAGE_BYTES + 1, 'x'), "text/html");
            else if (request.path == "/loop")
                response.set_redirect("/loop");
            else
                response.status = 404;
        });
        http.Post("/echo",
                  [](const auto& request, auto& response) { response.set_content(request.body, "text/plain"); });
        // The system picks a free port, so the address is known only after binding.
        url = fmt::format("http://127.0.0.1:{}", http.bind_to_any_port("127.0.0.1"));
        serving = std::jthread([this] { http.listen_after_bind(); });
        // Without this wait a test could end before the server runs, and stop() would come too
        // early to end the thread.
        while (!http.is_running())
            std::this_thread::yield();
    }
    ~Server() { http.stop(); }

    // An empty text means that the path was asked for without the header, "not asked" that no
    // request came.
    CString KeyOf(cstr path)
    {
        return keys.With([&](auto& all) { return all.contains(path) ? all[path] : CString("not asked"); });
    }

    httplib::Server http;
    Guarded<std::map<CString, CString>> keys;
    CString url;
    // Declared last and so destroyed first: the thread is joined while the server and the map that
    // it uses still exist.
    std::jthread serving;
};

struct Page : CTestWindow {
    Page()
        : CTestWindow({480, 320})
    {
        AllowWebEngine(false);
        html.Create(WS_CHILD | WS_VISIBLE, GetClientRect(), this, 1);
        html.m_onLoaded = [this](bool succeeded) { results.push_back(succeeded); };
    }
    // Some tests change the theme, which would otherwise stay for the next ones.
    ~Page() override { SetTheme(Theme::ForStyle(ThemeStyle::Black)); }

    // Needs a load that was started before, or results could be empty. Gives the outcome of the
    // latest one.
    bool Loaded()
    {
        REQUIRE(PumpUntil([&] { return !html.IsLoading(); }));
        return results.back();
    }

    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        // The text behind wParam is copied at once. The message number is noted without WM_USER,
        // which gives the 303 to 305 that a test expects.
        if (message >= CVELHtmlCtrl::WM_HTML_EVENT_CLICKED && message <= CVELHtmlCtrl::WM_HTML_LINK_CLICKED)
            told.push_back(fmt::format("{} {}", message - WM_USER, reinterpret_cast<const char*>(wParam)));
        return CTestWindow::WindowProc(message, wParam, lParam);
    }

    // The servers are declared before the control, so they are still there when it is destroyed.
    Server home, other;
    CVELHtmlCtrl html;
    std::vector<bool> results;
    std::vector<CString> told;
};

}  // namespace

TEST_CASE_FIXTURE(Page, "pages come in Big5 and by post, and only the last one asked for is shown")
{
    // Replaced by the next call before it can end. The single result below shows that a dropped
    // load reports nothing.
    html.Navigate(home.url + "/missing");
    html.Navigate(home.url + "/big5");
    CHECK(Loaded());
    CHECK(results.size() == 1);
    CHECK(html.GetTitle() == "公告");
    CHECK(ShowsText(html, "台積電"));

    // The third member is the data to post; the server sends them back as plain text, so "<b>"
    // must appear as it is and not as a tag.
    html.Load({home.url + "/echo", "", "a=<b>"});
    CHECK(Loaded());
    CHECK(ShowsText(html, "a=<b>"));

    // The title is never closed and takes in all 5000 letters, of which the control keeps 1000.
    html.Navigate(home.url + "/show?html=<title>" + std::string(5000, 'x'));
    CHECK(Loaded());
    CHECK(html.GetTitle() == std::string(1000, 'x'));
}

TEST_CASE_FIXTURE(Page, "a page stays until a link's target is there, but not while it is asked about something else")
{
    html.Navigate(home.url + "/show?html=first");
    REQUIRE(Loaded());
    html.Navigate(home.url + "/show?html=second");
    // The two addresses differ only in their query, and the old page gives way to the loading text
    // at once. Further down, "/big5" has another path, and there the old page stays.
    CHECK(ShowsText(html, "資料讀取中"));
    html.Navigate(html.GetUrl());  // loads the address again while its page has not arrived yet
    CHECK(Loaded());
    CHECK(ShowsText(html, "second"));
    html.Navigate(home.url + "/big5");
    CHECK(ShowsText(html, "second"));
}

TEST_CASE_FIXTURE(Page, "a page that is asked for anew stays until it comes, and is read on where it was")
{
    const CString address = home.url + "/lines?ticket=";
    html.Navigate(address + "1");
    REQUIRE(Loaded());
    html.ScrollTo({0, 500});
    // Also differs only in the query, but Renew keeps the old page, unlike Navigate.
    html.Renew({address + "2"});
    CHECK(ShowsText(html, "行"));
    // Scrolled while the new page is under way: the position at its arrival counts, not the 500
    // from the time of the call.
    html.ScrollTo({0, 700});
    CHECK(Loaded());
    CHECK(html.GetUrl() == address + "2");
    CHECK(html.GetScrollPosition() == CPoint(0, 700));
}

TEST_CASE_FIXTURE(Page, "what cannot or may not be loaded gives a short text")
{
    for (cstr url :
         std::vector<CString>{home.url + "/missing", home.url + "/huge", home.url + "/loop", "file:///etc/passwd",
                              home.url + "/to?url=file:///etc/passwd", "http:///" + home.url.Mid(7) + "/big5"}) {
        INFO(url);
        html.Navigate(url);
        CHECK(!Loaded());
        CHECK(ShowsText(html, "無法顯示網頁"));
    }
}

TEST_CASE_FIXTURE(Page,
                  "what takes minutes to lay out or paint is refused, but elements may be left open as old pages do")
{
    // The server repeats each piece 300 times in a table cell. That gives tables nested 300 deep,
    // rows of enormous span, or huge letters piled up because their lines have almost no height.
    // The fourth piece gets those letters from a style sheet, so the limit must hold for loaded
    // styles too. The last two are merely left open and must be shown.
    for (const auto& [piece, isShown] : {std::pair{CString("<table><tr><td>x"), false},
                                         {"<tr><td colspan=99999>x", false},
                                         {"<p style='line-height: 0.01%'><b style='font-size: 2000px; "
                                          "background: rgba(9, 9, 9, 9)'>xxxxxxxxxxxxxxxxxxxxxxxxxxxxxx",
                                          false},
                                         {"<link rel=stylesheet href=style><p style='line-height: 0.01%'>"
                                          "<b class=vast>xxxxxxxxxxxxxxxxxxxxxxxxxxxxxx",
                                          false},
                                         {"<tr><td><font color=red>x<br>", true},
                                         {"<p>x", true}}) {
        INFO(piece);
        // The pieces contain characters such as "=" and "%", which would break the query if they
        // were not encoded.
        html.Navigate(home.url + "/cell?html=" + UrlEncode(piece));
        CHECK(Loaded() == isShown);
    }
    // A control without any area must refuse such a page as well.
    html.MoveWindow({0, 0, 0, 0});
    html.Navigate(home.url + "/cell?html=<table><tr><td>x");
    CHECK(!Loaded());
}

TEST_CASE_FIXTURE(Page, "extra headers go to their own server only")
{
    const CString headers = "Key: secret\r\n";
    // The relative addresses belong to the home server, the second picture and the link to the
    // other one.
    html.LoadHtml("<link rel=stylesheet href=style><img src=dot width=40 height=40><img src='" + other.url
                      + "/dot'><b class=up>漲</b> <a href='" + other.url + "/big5'>away</a>",
                  {home.url + "/", headers});
    CHECK(Loaded());
    // The point lies within the first picture, which is 40 pixels wide and high.
    CHECK(GetShownColor(html, {20, 20}) == RED);
    // Red comes from the class "up" in the style sheet, so this shows that the sheet was loaded as
    // well.
    CHECK(FindPaintedText(html, "漲").value().color == RED);
    CHECK(home.KeyOf("/dot") == "secret");
    // Empty, not "not asked": the request did arrive, but without the key.
    CHECK(other.KeyOf("/dot") == "");

    REQUIRE(ClickText(html, "away"));
    CHECK(Loaded());
    CHECK(other.KeyOf("/big5") == "");

    // Encoded twice, because two servers decode it. The home server redirects to
    // "/show?html=%3Cimg%20src%3D…%3E" on the other one, which then sends an img tag that points
    // back to "/back" at home.
    html.Load({home.url + "/to?url=" + other.url + "/show%3Fhtml%3D%253Cimg%2520src%253D" + home.url + "/back%253E",
               headers});
    Loaded();
    CHECK(home.KeyOf("/to") == "secret");
    CHECK(other.KeyOf("/show") == "");
    // The home server gets no key here either, because the page that names the picture came from
    // elsewhere.
    CHECK(home.KeyOf("/back") == "");
}

TEST_CASE_FIXTURE(Page, "a page cannot show a local file")
{
    const CFreshDataFolder folder;
    const CString file = (folder.GetPath() / "dot.bmp").string();
    CBitmap dot;
    // The second pair of parentheses is needed because doctest can't take an expression with &&
    // apart.
    REQUIRE((dot.LoadFromMemory(redDot) && dot.SaveToFile(file)));
    for (cstr source : std::vector<CString>{file, "file://" + file}) {
        // The picture is asked for both as background and as image, and the point checked lies in
        // both. The colour of the theme's ground there means that neither was drawn.
        html.SetHTML("<body background='" + source + "'><img width=40 height=40 src='" + source + "'>");
        Loaded();
        CHECK(GetShownColor(html, {20, 20}) == GetTheme().ground);
    }
}

TEST_CASE_FIXTURE(Page, "a picture that fills its place leaves room for the text beside it")
{
    // The width is written once without and once with quotes, and in another order, since both
    // must be understood.
    for (const CString picture : {"<img width=100% height=40 src=dot>", "<img src=dot height=40 width='100%'>"}) {
        html.LoadHtml("<table width=100%><tr><td width=100%>" + picture + "<td width=80>99.5</table>", {home.url});
        Loaded();
        // The window is 480 wide and the second cell takes about 80, so x = 300 is still inside
        // the picture.
        CHECK(GetShownColor(html, {300, 20}) == RED);
        CHECK(FindPaintedText(html, "99.5").value().rect.right < html.GetClientRect().right);
    }
}

TEST_CASE_FIXTURE(Page, "the parent hears of links, and the control stays on its page")
{
    // From here on, clicked links become messages to the parent, which WindowProc collects.
    html.SetNoticeParent(true);
    // The first two links differ in case, quotes and inner tags. The parent should get the plain
    // text, so "AT&amp;T" in bold becomes "AT&T". The address "next" is completed from the page's
    // own, and the link to a file should tell nothing.
    html.LoadHtml("<a href=KeloEvent>2330</a><A class=x HREF=\"KeloEvent\"><b>AT&amp;T</b></A> <a href=next>more</a> "
                  "<a href='file:///etc/passwd'>file</a>",
                  {home.url + "/news/"});
    Loaded();
    for (const char* text : {"2330", "AT&T", "more", "file"})
        REQUIRE(ClickText(html, text));
    RightClick(html, FindPaintedText(html, "2330")->rect.CenterPoint());
    // Four clicks and one right click give four entries, as the file link is missing. 303 is a
    // click on a KeloEvent link, 304 a right click on one, 305 another link with its full address.
    CHECK(told == std::vector<CString>{"303 2330", "303 AT&T", "305 " + home.url + "/news/next", "304 2330"});
    CHECK(!html.IsLoading());
}

TEST_CASE_FIXTURE(Page, "a long page scrolls, grows with its font, and is printed on several sheets")
{
    html.SetHTML(ManyLines());
    Loaded();
    // A link to an anchor scrolls within the page and loads nothing.
    REQUIRE(ClickText(html, "down"));
    CHECK(ShowsText(html, "第 100 行"));
    PressKey(VK_HOME);
    CHECK(ShowsText(html, "down"));
    TurnWheel(html, {50, 50}, -1);
    CHECK(html.GetScrollPos(SB_VERT) > 0);

    const int height = html.GetContentSize().cy;
    const CFont large(FACE_INTERFACE, 24);
    // A new font lays the loaded page out again, without another load.
    html.SetFont(&large);
    CHECK(html.GetContentSize().cy > height);

    // The layout for paper must exist before the page is cut into sheets or printed.
    REQUIRE(html.PrepareForPaper());
    // A sheet as high as the whole content holds everything; 1000 pixels do not.
    CHECK(html.CutIntoSheets(html.GetContentSize().cy).size() == 1);
    CHECK(html.CutIntoSheets(1000).size() > 1);
    CBitmapDC paper({100, 100});
    html.PrintPart(paper, {0, 0, 100, 100}, {0, 0});
    // Paper is white whatever the theme, and printing leaves the page on the screen as it was.
    CHECK(paper.GetBitmap().GetPixel({2, 2}) == WHITE);
    CHECK(GetShownColor(html, {2, 2}) == GetTheme().ground);
    // Set up beforehand, because the call that opens the preview does not return until Esc has
    // closed it.
    WhenModal([](CWnd& preview) {
        KeepPicture(preview, "html-preview");
        PressKey(VK_ESCAPE);
    });
    html.IEDefaultPrintPreview("公告");

    // Enormous sizes in the tags must not make a page unprintable.
    html.SetHTML(Repeated("<img width=99999 height=99999>", 300));
    CHECK(html.PrepareForPaper());
}

TEST_CASE_FIXTURE(Page, "a server's text is shown even with a very long word, but not if it takes minutes")
{
    html.SetHTML("<p>" + CString(100'000, 'W') + "</p>");
    CHECK(Loaded());
    // The word is broken into lines, so the page does not become wider than the control.
    CHECK(html.GetContentSize().cx <= html.GetClientRect().Width());
    // The tags are never closed and so nest 200,000 deep.
    html.SetHTML(Repeated("<b><i>x", 100'000));
    CHECK_FALSE(Loaded());
}

TEST_CASE_FIXTURE(Page, "a page that no paper can hold is refused, with a message")
{
    // The first page is too wide, the second too long: 220,000 words of five characters make 1.1
    // million.
    for (const CString& text : {CString("<table width=400000><tr><td>x</table>"), Repeated("word ", 220'000)}) {
        html.LoadHtml(text, {});
        Loaded();
        // Stays false if no message appears, so the check below also notices a missing message.
        bool isTold = false;
        WhenModal([&](CWnd& message) {
            isTold = ShowsText(message, "無法列印");
            PressKey(VK_ESCAPE);
        });
        html.IEDefaultPrintPreview();
        CHECK(isTold);
    }
}

TEST_CASE_FIXTURE(Page, "the mouse marks a text, Ctrl+C copies it, and a link that it is dragged over is not followed")
{
    html.SetHTML("<p>first line</p><p><a href='http://127.0.0.1:1/'>second</a> line</p>");
    // If the link were followed, the control would be loading, which is checked after the drag.
    Loaded();
    const CRect first = FindPaintedText(html, "first line").value().rect;
    const CRect second = FindPaintedText(html, "second").value().rect;
    // Starts and ends one pixel inside the word, so that neither its neighbour nor the space is
    // marked.
    Drag(html, {second.left + 1, second.CenterPoint().y}, {second.right - 1, second.CenterPoint().y});
    CHECK(html.GetSelectedText() == "second");
    CHECK_FALSE(html.IsLoading());
    Drag(html, {first.left, first.CenterPoint().y}, {second.right, second.CenterPoint().y});
    PressKey('C', WithControl);
    // The paragraphs are separated by a line break, and " line" is missing because the drag ended
    // before it.
    CHECK(GetClipboardText() == "first line\nsecond");
    // A click without a drag removes the mark.
    Click(html, first.CenterPoint());
    CHECK(html.GetSelectedText().empty());
}

TEST_CASE_FIXTURE(Page, "texts can be read in every style, whatever colours the page names")
{
    html.LoadHtml("<h2>系統公告</h2><p>plain</p><p><font color=black>black</font> <font color=white>white</font> "
                  "<a href=KeloEvent>台積電</a> <img src=dot width=16 height=16></p><hr>"
                  "<table border=1 cellspacing=0 cellpadding=4 width=100%><tr bgcolor=#ffffcc><th>cell<th>成交"
                  "<tr><td>鴻海<td align=right><font color=red>105.5</font></table><ul><li>盤後交易時間調整</ul>"
                      + ManyLines(),
                  {home.url});
    Loaded();
    for (const ThemeStyle style : {ThemeStyle::Black, ThemeStyle::White}) {
        // The page is not loaded again: its colours must follow the theme while it is shown.
        ApplyTheme(Theme::ForStyle(style));
        // Black on the black ground and white on the white one would be invisible, so the control
        // has to change the colours that the page names.
        for (const char* text : {"plain", "black", "white"})
            CHECK(ContrastRatio(FindPaintedText(html, text).value().color, GetTheme().ground) > 7);
        // The row has a light ground of its own, so its text must be black in both styles.
        CHECK(FindPaintedText(html, "cell").value().color == RGB(0, 0, 0));
        KeepPicture(*this, fmt::format("html-{}", static_cast<int>(style)));
    }
}

TEST_CASE_FIXTURE(Page, "a rise and a fall have the colours that the user chose")
{
    html.LoadHtml("<p class=up>+1</p><p class=down>-1</p>", {home.url});
    Loaded();
    // Set back at the end of the test, as other tests read the same setting.
    const ScopedValue scheme(GetSysParam().UpDownColors, SysParamValues::UpDownScheme::GreenUp);
    // The theme is the same, but applying it makes the control take up the new setting.
    ApplyTheme(GetTheme());
    // With the scheme GreenUp the two colours of the theme change places.
    CHECK(FindPaintedText(html, "+1").value().color == GetTheme().down);
    CHECK(FindPaintedText(html, "-1").value().color == GetTheme().up);
}

TEST_CASE_FIXTURE(Page, "where pages count on paper, one that can be dark follows the program's colours")
{
    html.CountOnPaper();
    ApplyTheme(Theme::ForStyle(ThemeStyle::Black));
    // The program is dark in both rounds. A page that names only "light" keeps a white ground, one
    // that also names "dark" gets the black one.
    for (const auto& [scheme, style] : {std::pair("light", ThemeStyle::White), {"light dark", ThemeStyle::Black}}) {
        html.LoadHtml(fmt::format("<meta name=\"color-scheme\" content=\"{}\"><p>text", scheme), {home.url});
        Loaded();
        // The point is far from the short text and so shows the ground.
        CHECK(GetShownColor(html, {300, 200}) == Theme::ForStyle(style).ground);
    }
}

TEST_CASE_FIXTURE(Page, "the browser window opens web addresses only, and says whose page it shows")
{
    CHECK(!IEBrowser("file:///etc/passwd"));
    REQUIRE(IEBrowser(home.url + "/big5", "Key: secret"));
    CWnd& browser = *TopmostShownWindow();
    // The title has the host without its port, followed by the title that was decoded from Big5.
    CHECK(PumpUntil([&] { return browser.GetWindowText() == "127.0.0.1 - 公告"; }));
    CHECK(home.KeyOf("/big5") == "secret");
    // Forgets the first request, so that the next check can only be met by the one from F5.
    home.keys.Exchange({});
    PressKey(VK_F5);
    // Reloading sends the extra header again.
    CHECK(PumpUntil([&] { return home.KeyOf("/big5") == "secret"; }));
    browser.SendMessage(WM_CLOSE);
    CHECK(TopmostShownWindow() == this);
    // Characters that change the direction of writing could turn the shown text around, so they
    // are dropped, as is the line break.
    CHECK(TitleOfPage(home.url, "\u202E公\u2067告\u200F\n") == "127.0.0.1 - 公告");
}

TEST_CASE("the title of a foreign page shows the end of a long host, which tells whose it is")
{
    // A long host is cut at its front and between two names, because its end tells who owns it.
    // "…evil-bank.com.tw" keeps three names, since "com.tw" alone would tell nothing. The 24
    // characters of "not-the-bank-example.com" stay whole, the 26 of "bank.example.com.evil.net."
    // do not.
    for (const auto& [host, shown] : {std::pair{"www.example.com", "www.example.com"},
                                      {"online.bank.example.com.aaa.evil.localhost", "…evil.localhost"},
                                      {"bank.example.com.evil.net.", "…evil.net."},
                                      {"online.bank.evil-bank.com.tw", "…evil-bank.com.tw"},
                                      {"not-the-bank-example.com", "not-the-bank-example.com"},
                                      {"255.255.255.254", "255.255.255.254"}})
        CHECK(TitleOfPage(CString("https://") + host + "/", "x") == CString(shown) + " - x");
    CHECK(TitleOfPage("http://www.example.com/", "x") == "www.example.com 不安全 - x");  // anybody may have sent it
}

TEST_CASE_FIXTURE(Page, "a notice that is opened again takes the place of its window, and Esc closes it")
{
    // The second round must close the first window. If both were open, a single Esc would not
    // bring the test window back to the top.
    for (int time = 0; time < 2; ++time)
        REQUIRE(OpenBrowser({.request = {home.url + "/big5"}, .title = "公告", .isNotice = true}));
    CHECK(TopmostShownWindow() != this);
    PressKey(VK_ESCAPE);
    CHECK(TopmostShownWindow() == this);
}

TEST_CASE_FIXTURE(Page, "a message dialog prefers the text, and keeps its buttons below it at any size")
{
    constexpr UINT IDD_CONFIRM_EXIT = 229;
    // Zeros keep the template's size, and 10 by 10 is far too small for the controls, which must
    // still find room.
    for (const CSize size : {CSize(0, 0), CSize(640, 400), CSize(10, 10)}) {
        CAnnounceDlg dialog(this, size.cx, size.cy, IDD_CONFIRM_EXIT);
        // Both are set, so the text must win; the server confirms at the end that the address was
        // never asked for.
        dialog.SetHtmlUrl(home.url + "/big5");
        dialog.SetHtmlText("<h3>感謝使用</h3>尚有委託未成交");
        // Must be set up before DoModal, which returns only after the Enter key sent in here.
        WhenModal([&](CWnd&) {
            CHECK(PumpUntil([&] { return ShowsText(dialog, "尚有委託未成交"); }));
            // 235 is the control that the message replaces. It has to end above the buttons, and
            // these have to lie within the dialog.
            CHECK(dialog.GetDlgItemRect(235).bottom < dialog.GetDlgItemRect(IDCANCEL).top);
            CHECK(dialog.GetClientRect().PtInRect(dialog.GetDlgItemRect(IDCANCEL).BottomRight()));
            KeepPicture(dialog, fmt::format("html-dialog-{}", size.cx));
            PressKey(VK_RETURN);
        });
        CHECK(dialog.DoModal() == IDOK);
    }
    CHECK(home.KeyOf("/big5") == "not asked");
}
