/*
 * Gives fuzz input to what web pages and the command line can reach: script calls, HTML, web
 * addresses and program arguments. Results are not checked, so a fault shows only as a crash.
 * Script calls share one view in the client's main frame, so the client must be running and state
 * can pass from one input to the next.
 */
#include "frame/main/MainFrame.h"
#include "frame/manager/FrameMgr.h"
#include "platform/web/internal/TextPage.h"
#include "start/CommandLine.h"
#include "tests/fuzz/Readers.h"
#include "ui/html/HtmlExternal.h"
#include "web/HtmlDataCache.h"
#include "web/HtmlViewWnd.h"
#include "web/StrategyStore.h"
#include "web/WebAccess.h"

namespace {

CHtmlViewWnd& View()
{
    static CHtmlViewWnd view;
    // The object outlives its window; if the window is gone, it is created again.
    if (!view.GetSafeHwnd())
        view.CreateIn(static_cast<CMainFrame&>(*CFrameMgr::Get()->GetFrameAt(0)), 1);
    return view;
}

// Calls an operation as a web page would. The input is its name and its arguments, with zero bytes between them.
// Operations that would open something are not carried out.
void TryCall(cstr bytes)
{
    std::vector<CString> words = Split(bytes, '\0');
    if (words.empty())
        return;
    // A copy, because the erase below moves the other words forward.
    const CString name = words.front();
    words.erase(words.begin());
    if (name == "OpenUrl")
        MayPageOpen(words.empty() ? CString() : words.front());
    else if (name != "ShowSymbolMenu" && name != "AddHtmlData")
        View().Invoke(name, words);
}

void TryHtml(cstr bytes)
{
    const Result<CString> html = HtmlOf({.body = bytes});
    if (!html)
        return;
    CTextPage page({QString::fromStdString(WithoutStyleOfScripts(*html)), QUrl("http://127.0.0.1/a")});
    page.SetLook(CFont(), Theme(), "p { color: red }");
    page.SetWidth(300);
    page.GetTitle();
    page.LinkAt({10, 10});
}

void TryAddress(cstr text)
{
    GetSymbolOfAddress(text);
    WithSymbolInAddress(text, "2330.TW");
    MakeWebRequest(text, "2330.TW");
}

void TryCommandLine(cstr text)
{
    // Holds bare pointers into `parts`, which must stay unchanged until Read returns.
    std::vector<const char*> words;
    const std::vector<CString> parts = Split(text, ' ');
    for (cstr part : parts)
        words.push_back(part.c_str());
    (void)CommandLine::Read(words);
}

}  // namespace

std::vector<Reader> ScriptReaders()
{
    using namespace std::string_literals;
    // Zero bytes are written with three digits because digits follow: "\02330" would be read as
    // the character \023 and "30".
    return {
        {"script", TryCall, "GetQuote\0002330.TW\0001,2,48"s},
        {"script", TryCall, "SetQuoteList\0002330.TW,2317.TW\0001,2,48"s},
        {"script", TryCall, "GetSysValue\0CSSTYPE\0002330.TW"s},
        {"web page", TryHtml, "<html><head><title>a</title></head><body><p class=t10>b<a href='c'>d</a></body></html>"},
        {"web address", TryAddress, "http://[PELM.HTMLSERVER]/x.aspx?b=2330.TW&c=1"},
        {"command line", TryCommandLine, "--data x x tick 2330.TW"},
    };
}
