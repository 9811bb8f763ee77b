#pragma once

#include "platform/controls/Control.h"
#include "platform/web/WebFetch.h"
#include "platform/web/WebFile.h"

#include <thread>

class CScriptView;
class CTextPage;
struct PageSource;
struct Theme;
class QByteArray;

struct WebLink {
    enum class Kind { Address, Place, Event };

    Kind kind = Kind::Address;
    // for Address a whole address, for Place the name of a place in this page, for Event the text of a "KeloEvent" link
    CString target;

    bool operator==(const WebLink&) const = default;
};

// Shows a web page in the window's font and, where the page has no colours of its own, in the theme's.
class CWebViewHost : public CControl {
public:
    static constexpr std::size_t MAX_PAGE_BYTES = 2 << 20;

    static constexpr UINT WM_PAPER = WM_APP + 103;  // tells a web page that its window will be printed

    CWebViewHost();
    ~CWebViewHost() override;

    // After AllowScripts, pages that Load fetches run their scripts. Those of the trusted server may call OnPageCall.
    void AllowScripts(cstr trustedServerUrl) { m_trustedServer = trustedServerUrl; }
    void SetStyleSheet(cstr css);  // CSS for pages that name no style sheet themselves

    // These functions load a page, and stop one that is still loading. m_onLoaded is called last. Failures show a text.
    void Load(WebRequest request) { Load(std::move(request), false); }  // http, https or "about:blank"
    // Loads the shown page again, from a new address. The old content stays until then, and the place in it is kept.
    void Renew(WebRequest request) { Load(std::move(request), true); }
    // Shows the program's own HTML, and lays it out at once, however long that takes. `base`: for links and pictures.
    void LoadHtml(cstr html, WebRequest base);
    void LoadSentHtml(cstr html);  // shows HTML that a server has sent, unless it takes long to lay out
    void Reload();                 // loads the page's address again, without posted data
    // Goes to an address as if the user had clicked a link to it.
    void Follow(cstr url) { Load(GetRequest().LeadingTo(url)); }
    // Returns from what the page has led to by itself, such as the answer to a form. False: there is no such step.
    bool CanGoBack() const;
    void GoBack();
    // Calls `leave`, which leaves the page. If a form's answer would be lost, the user must agree: he may have paid.
    void AskToLeave(std::function<void()> leave, bool isReload = false);
    bool IsLoading() const { return m_isLoading; }  // true while the page or its pictures are loading

    const CString& GetUrl() const { return GetRequest().url; }  // of the page that is being loaded, if any
    CString GetTitle() const;
    CSize GetContentSize() const;  // of rich text: a page with scripts that is made higher is painted only later
    // These functions print the page at its present width. CutIntoSheets returns strips of at most `height`, cut
    // between lines, or the sheets of a page with scripts; PrintPart draws one of them on white. PrepareForPaper must
    // be called first, and waits for a page with scripts. False: the page is too wide or too long, or did not answer.
    bool PrepareForPaper();
    CSize GetPaperSize() const;  // of the whole page or, if it has scripts, of a sheet
    std::vector<CRect> CutIntoSheets(int height) const;
    void PrintPart(CDC& dc, const CRect& part, CPoint target) const;

    // These call functions in a trusted page. CallScript returns false for any other, and ignores a missing function.
    bool CallScript(cstr function, const std::vector<CString>& arguments);
    // `function` is the source text of a JavaScript function. It can use the document, unseen by the page's scripts.
    void RunScriptApart(cstr function, const std::vector<CString>& arguments);

    bool RunsScripts() const { return GetScript() != nullptr; }
    bool IsEditing() const;  // true while the user can type into a field of the page

    void SetScroll(bool on);  // false: no scroll bars
    void ScrollTo(CPoint position);
    CPoint GetScrollPosition() const { return m_scroll; }

    bool HasSelection() const;
    void Copy();   // copies the selected text
    void Paste();  // puts the clipboard's text into the field in which the user types
    // SelectAll selects the page's text, as with the mouse. A page with scripts handles its own selection.
    void SelectAll();
    CString GetSelectedText() const;

    // m_onBegun is called when another page, or a text that it is loading, has come. The page's title may follow later.
    std::function<void()> m_onBegun = [] {};
    // m_onMoved is called before m_onBegun when the page has led to another by itself. `visits` is 1 after a link, -N
    // after a step back over N links, and 0 after a form: its answer is no visit, but leaves no step forward.
    std::function<void(cstr from, int visits)> m_onMoved = [](cstr, int) {};
    // m_onLoaded is called when the page is complete or has failed. It may destroy this window.
    std::function<void(bool succeeded)> m_onLoaded = [](bool) {};
    std::function<void(std::shared_ptr<CWebFile>)> m_onFile = [](const auto&) {};  // called when the page offers a file

protected:
    // FindAgain is called by Reload, in case `url` is out of date. Returns the page's present address.
    virtual CString FindAgain(cstr url) const { return url; }
    // Called for a click on a link. By default loads web addresses, opens mail addresses, and scrolls to places.
    virtual void OnLinkClicked(const WebLink& link);
    // Called after a click or key, when the page wants to be printed, or files: their paths, with '\0' between.
    virtual void OnPrintAsked() {}
    virtual std::optional<CString> AskForFile(bool /*allowsMany*/) { return {}; }

    // Called for "window.external.NAME(...)" in a trusted page, which waits: post whatever opens or closes a window.
    virtual CString OnPageCall(cstr /*name*/, const std::vector<CString>& /*arguments*/) { return {}; }

    // Returns the colours for a page; `followsStyle`: it has a light and a dark version. Call Restyle when they change.
    virtual Theme GetPageTheme(bool followsStyle) const = 0;
    void Restyle();
    std::optional<WebLink> LinkAt(CPoint point) const;

    void Paint(CDC& dc) override;
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnDestroy();
    void OnLookChanged();
    UINT OnGetDlgCode();
    void OnKeyDown(UINT key);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    BOOL OnSetCursor(CWnd* under, UINT hitTest);
    BOOL OnMouseWheel(UINT flags, short delta);
    void OnScroll(UINT code, UINT position);

private:
    friend class CScriptView;

    void Load(WebRequest request, bool keepsPlace, int redirects = 0);
    std::shared_ptr<CScriptView> ChooseView(cstr url);  // for a page; null: it is shown as rich text
    CScriptView* GetScript() const { return m_hiddenPage ? nullptr : m_script.get(); }  // null: the window shows a text
    const WebRequest& GetRequest() const { return m_next ? *m_next : m_request; }
    bool IsPageLeaving() const;  // true while the shown page waits for the one that takes its place
    void DrawWaiting(CDC& dc) const;
    void TakePlace(std::shared_ptr<CScriptView> view, PageSource text);  // shows a page that has come, one of the two

    // These functions are called for a page of the script engine, as long as this window hears its view.
    const std::shared_ptr<CScriptView>& GetHeard() const { return m_next ? m_nextView : m_script; }
    void OnScriptPageBegun(cstr url, bool isAwaited, std::optional<int> visits = {});
    void OnScriptPageLoaded(const Error& failure, int reason);
    void OnSentElsewhere(cstr url);
    void OfferFile(std::shared_ptr<CWebFile> file);

    // These functions load a page as rich text. They are called in this order.
    void StopLoading(std::shared_ptr<CScriptView> nextView = nullptr);  // nextView: where another page comes
    void Fetch(std::optional<WebReply> given = {});  // given: what to show in place of the server's answer
    void ShowFailure(const Error& error);
    void Show(cstr html, bool succeeded);
    void FetchMissingParts();
    void EndLoading();
    // Makes a function for worker threads: another process lays out and paints a page. False: it did not end in time.
    std::function<bool(const PageSource&, std::stop_token)> MakeTrial() const;
    // Makes a function for whoever loads a page. It runs a step on the main thread, unless another page was chosen.
    std::function<void(std::function<void()>)> MakeReporter() const;

    void Arrange();

    // The views for pages of strangers, and of the trusted server. Each stays as long as its process; null: not needed.
    std::array<std::shared_ptr<CScriptView>, 2> m_views;
    std::shared_ptr<CScriptView> m_script;    // the view with the page in the window, in place of m_page; null: m_page
    std::unique_ptr<CTextPage> m_page;        // the page as rich text; never null, but empty if there is an m_script
    WebRequest m_request;                     // of the page in the window
    std::optional<WebRequest> m_next;         // the page that is being loaded
    std::shared_ptr<CScriptView> m_nextView;  // where that page comes; null: as rich text
    // m_hiddenPage: what was in m_page, while a text says that the next page is loading. It returns if that is a file.
    std::unique_ptr<CTextPage> m_hiddenPage;
    std::unique_ptr<CTextPage> m_paper;  // the page as it is printed; null: it can't be, or has m_sheets
    std::vector<QByteArray> m_sheets;    // pictures of a page with scripts as it is printed
    std::optional<CString> m_trustedServer;
    CString m_styleSheet;
    int m_redirects = 0;                // redirections from one server to another since the last Load
    std::shared_ptr<bool> m_loadToken;  // replaced when another page is chosen, so that late answers are dropped
    bool m_isLoading = false;
    bool m_succeeded = false;
    bool m_mustBeRead = false;  // true: the page's failure may have cost money, and no login may load it again
    bool m_keepsPlace = false;
    bool m_awaitsPaper = false;

    static constexpr int LINE_PIXELS = 24;  // how far an arrow key scrolls
    bool m_hasScrollBars = true;
    CPoint m_scroll{0, 0};
    bool m_isArranging = false;
    std::optional<WebLink> m_pressedLink;
    std::jthread m_worker;
};
