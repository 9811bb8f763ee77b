#pragma once

#include "platform/controls/Control.h"
#include "platform/web/WebFetch.h"

#include <thread>

class CScriptView;
class CTextPage;
class IScriptEngine;
struct Theme;

struct WebLink {
    enum class Kind { Address, Place, Event };

    Kind kind = Kind::Address;
    CString target;  // a whole address; the name of a place in this page; the text of a "KeloEvent" link

    bool operator==(const WebLink&) const = default;
};

// Shows a web page in the window's font and, where the page has no colours of its own, in the theme's.
class CWebViewHost : public CControl {
public:
    static constexpr std::size_t MAX_PAGE_BYTES = 2 << 20;

    // For a picture of a window with web pages in it: a page with scripts does not change its colours at once, so its
    // text stands in for it on paper. Send `Prepare` to all descendants first; it waits a moment.
    static constexpr UINT WM_PAPER = WM_APP + 103;
    enum PaperStep : WPARAM { Prepare, Begin, End };

    CWebViewHost();
    ~CWebViewHost() override;

    // From now on pages that come by address run their scripts, where there is an engine for that.
    // Those of the trusted server may call OnPageCall.
    void AllowScripts(cstr trustedServerUrl) { m_trustedServer = trustedServerUrl; }
    void SetStyleSheet(cstr css);  // for pages that cannot ask for it

    // Loading. A call ends the loading before it, and is answered by OnPageLoaded. A failure shows a short text.
    void Load(WebRequest request);              // http, https or "about:blank"
    void Renew(WebRequest request);             // the page in sight by a new address; it stays, and where it was read
    void LoadHtml(cstr html, WebRequest base);  // links and pictures count from `base`, and get its headers
    void Follow(cstr url);                      // loads the address as a link of the page does
    void Reload();
    bool IsLoading() const { return m_isLoading; }  // the page or its pictures

    const CString& GetUrl() const { return m_request.url; }
    CString GetTitle() const;
    CSize GetContentSize() const;
    // For paper, at the page's present width: strips of at most that height, cut between lines; one of them on white.
    void PrepareForPaper();  // call it first; it waits a moment for a page with scripts
    int GetPaperWidth() const;
    std::vector<CRect> CutIntoSheets(int height) const;
    void PrintPart(CDC& dc, const CRect& part, CPoint target) const;

    // Calls into the page. False: the page is not trusted, and was not reached.
    bool CallScript(cstr function, const std::vector<CString>& arguments);  // if the page has it
    // `function` is the source of one. It sees the document, but the page's scripts do not see it.
    bool RunScriptApart(cstr function, const std::vector<CString>& arguments);

    bool RunsScripts() const { return m_script != nullptr; }
    bool IsEditing() const;  // a field of the page takes the typed text

    void SetScroll(bool on);  // false: no scroll bars
    void ScrollTo(CPoint position);
    CPoint GetScrollPosition() const { return m_scroll; }

    // The mouse marks a text, and Ctrl+C copies it. Pages with scripts keep theirs to themselves.
    void SelectAll();
    CString GetSelectedText() const;

protected:
    // Overrides may destroy the window.
    virtual void OnPageLoaded(bool /*succeeded*/) {}
    virtual CString FindAgain(cstr url) const { return url; }  // where a page that is loaded again is by now
    virtual void OnLinkClicked(const WebLink& link);           // follows web addresses, goes to places
    virtual void OnDownloadOffered(const WebRequest& /*file*/) {}

    // "window.external.NAME(...)". The page waits, inside an event of the engine: post all that opens or closes
    // anything.
    virtual CString OnPageCall(cstr /*name*/, const std::vector<CString>& /*arguments*/) { return {}; }

    // Of a page that says whether it can be light and dark. Call Restyle when the answer changes.
    virtual Theme GetPageTheme(bool followsStyle) const;
    void Restyle();
    std::optional<WebLink> LinkAt(CPoint point) const;

    void Paint(CDC& dc) override;
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnDestroy();
    void OnPaper(WPARAM step, LPARAM);
    void OnSize();
    void OnLookChanged();
    UINT OnGetDlgCode();
    void OnKeyDown(UINT key);
    void OnChar(UINT character);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    BOOL OnSetCursor(CWnd* under, UINT hitTest);
    BOOL OnMouseWheel(UINT flags, short delta);
    void OnHScroll(UINT code, UINT position);
    void OnVScroll(UINT code, UINT position);

private:
    friend class CScriptView;

    // Loading with scripts
    void LoadWithScripts(IScriptEngine& engine, const WebRequest& request);
    void OnScriptPageLoaded(const Error& failure);
    void OnSentElsewhere(cstr url);
    void OfferDownload(cstr url);

    // Loading as rich text, in this order
    void StopLoading();
    void Fetch(const WebRequest& request);
    void OnPageFetched(const Result<WebReply>& reply);
    void ShowFailure(const Error& error);
    void ShowWaiting();
    void Show(cstr html, bool succeeded);
    void FetchMissingParts();
    // For the worker: what it hands to the answer runs on the main thread, unless that loading was stopped.
    std::function<void(std::function<void()>)> MakeReporter() const;

    Theme GetShownTheme() const;
    void Arrange();
    void UpdateScrollBar(int bar, int content, int room, int position);
    CPoint GetLastScroll() const;

    std::unique_ptr<CTextPage> m_page;      // never null
    std::unique_ptr<CScriptView> m_script;  // shown in its place
    std::optional<CString> m_trustedServer;
    CString m_styleSheet;
    int m_redirects = 0;  // from server to server, since the last Load
    WebRequest m_request;
    std::shared_ptr<bool> m_loadToken;  // replaced to make what is under way void
    bool m_isLoading = false;
    bool m_succeeded = false;
    bool m_keepsPlace = false;
    bool m_hasPaperText = false, m_isOnPaper = false;

    bool m_hasScrollBars = true;
    CPoint m_scroll{0, 0};
    bool m_isArranging = false;
    std::optional<WebLink> m_pressedLink;
    CPoint m_pressedAt;  // in the page
    std::jthread m_worker;
};
