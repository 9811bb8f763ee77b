#pragma once

#include "platform/controls/Control.h"
#include "platform/web/WebFetch.h"

#include <thread>

class CTextPage;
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
    enum class ScrollBars { Never, WhenNeeded, Always };

    static constexpr std::size_t MAX_PAGE_BYTES = 2 << 20;

    CWebViewHost();
    ~CWebViewHost() override;

    // Each ends the loading before it, and is answered by OnPageLoaded. A failure shows a short text.
    void Load(WebRequest request);                  // http, https or "about:blank"
    void LoadHtml(cstr html, WebRequest base);      // its links and pictures count from `base`, and get its headers
    void Follow(cstr url);                          // as a link of the page does
    bool IsLoading() const { return m_isLoading; }  // the page or its pictures

    const CString& GetUrl() const { return m_request.url; }
    CString GetTitle() const;
    CSize GetContentSize() const;
    // For paper, at the page's present width: strips of at most that height, cut between lines; one of them on white.
    std::vector<CRect> CutIntoSheets(int height) const;
    void PrintPart(CDC& dc, const CRect& part, CPoint target) const;

    // Whether the page's function could be called. Rich text runs no scripts, so none is available.
    bool CallScript(cstr /*function*/, const std::vector<CString>& /*arguments*/) { return false; }

    void SetScrollBars(ScrollBars horizontal, ScrollBars vertical);
    void ScrollTo(CPoint position);
    CPoint GetScrollPosition() const { return m_scroll; }

protected:
    // These may destroy the window.
    virtual void OnPageLoaded(bool /*succeeded*/) {}
    virtual void OnLinkClicked(const WebLink& link);  // follows web addresses, goes to places

    virtual Theme GetPageTheme() const;  // call Restyle when it changes
    void Restyle();
    std::optional<WebLink> LinkAt(CPoint point) const;

    void Paint(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnDestroy();
    void OnSize();
    void OnLookChanged();
    UINT OnGetDlgCode() { return DLGC_WANTARROWS; }
    void OnKeyDown(UINT key);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    BOOL OnSetCursor(CWnd* under, UINT hitTest);
    BOOL OnMouseWheel(UINT flags, short delta);
    void OnHScroll(UINT code, UINT position);
    void OnVScroll(UINT code, UINT position);

private:
    // Loading, in this order
    void StopLoading();
    void OnPageFetched(const Result<WebReply>& reply);
    void ShowFailure(const Error& error);
    void Show(cstr html, bool succeeded);
    void FetchMissingParts();
    // For the worker: what it hands to the answer runs on the main thread, unless that loading was stopped.
    std::function<void(std::function<void()>)> MakeReporter() const;

    void Arrange();
    void UpdateScrollBar(int bar, ScrollBars when, int content, int room, int position);
    CPoint GetLastScroll() const;

    std::unique_ptr<CTextPage> m_page;  // never null
    WebRequest m_request;
    std::shared_ptr<bool> m_loadToken;  // replaced to make what is under way void
    bool m_isLoading = false;
    bool m_succeeded = false;

    ScrollBars m_horizontalBar = ScrollBars::WhenNeeded;
    ScrollBars m_verticalBar = ScrollBars::WhenNeeded;
    CPoint m_scroll{0, 0};
    bool m_isArranging = false;
    std::optional<WebLink> m_pressedLink;
    std::jthread m_worker;
};
