#pragma once

#include "pages/model/PageUrl.h"
#include "pages/view/ChildViewWnd.h"
#include "platform/settings/CrashNote.h"
#include "ui/html/HtmlExternal.h"
#include "ui/html/VELHtmlCtrl.h"
#include "ui/style/FontSize.h"
#include "web/PageQuotes.h"

#include <deque>

struct VELS_NOTIFY;

// A web page in the frame's colours, which answers calls of the page's script. As the root window of a work-space it
// shows the document's address, and updates the document's title and history. Elsewhere its owner decides what it
// shows.
class CHtmlViewWnd : public CChildViewWnd, public CHtmlExternal {
public:
    ~CHtmlViewWnd() override { DestroyWindow(); }

    // Fails if the address is invalid, or if nobody is logged in and the current work-space is not for web pages.
    static Result<> CheckAddress(const CPageUrl& url, CWnd* view);

    BOOL CreateIn(CWnd& parent, UINT id);  // makes a visible view over all of `parent`

    void NavigateUrl(cstr address, cstr symbol = {});  // `address` may contain macros such as "[PELM.SYMBOL]"
    void ShowHtml(cstr body);                          // shows `body` as a web page without scripts
    void ShowNotice(UINT textId);
    void FireEvent(cstr name, const std::vector<CString>& arguments = {}) { m_html.FireEvent(name, arguments); }
    void StopAllData();

    // Look
    CVELHtmlCtrl& GetHtmlCtrl() { return m_html; }
    const CVELHtmlCtrl& GetHtmlCtrl() const { return m_html; }
    const CFontSize& GetFontSize() const { return m_font; }
    void SetFontSize(const CFontSize& font);
    void UpdateCSS();
    // True once the user has pressed something in the page: there, or in one to which it has led, a payment may be
    // under way.
    bool IsUsed() const { return m_isUsed; }

    // Overrides of CChildViewWnd
    void InitialUpdate() override { LoadPage(); }
    BOOL ShowNextAddress() override;
    bool IsAtWork() const override;
    void GoOutOfSight() override;
    void ReturnTo(CWnd& parent) override;
    void OnViewShown(BOOL shown) override { m_quotes.SetPaused(!shown); }
    BOOL GetCurrentSymbol(CString& id) const override;
    BOOL CanTakeSymbol(cstr id) const override;
    BOOL AcceptsTypedText() const override { return !m_html.IsEditing(); }
    BOOL PreviewKey(UINT key) override;
    BOOL CanGoBack() const override { return m_html.CanGoBack(); }
    void GoBack() override;
    BOOL CanPrint(UINT command) const override;
    BOOL PrintItself(UINT command) override;
    BOOL PreTranslateMessage(MSG* message) override;

    // Overrides of CHtmlExternal
    void SetPageUrl(cstr url, cstr title) override;
    CString GetViewSize() override;
    void OnWriteLog(cstr text) override;
    CString GetSysValue(cstr key, cstr symbol) override;
    void OpenUrl(cstr url) override;
    void ShowSymbolMenu(cstr symbol) override;
    CString GetPageJSON() override;
    CString GetPageUrl(cstr id) override;
    void SetQuoteList(cstr symbols, cstr fields) override { m_quotes.Follow(symbols, fields); }
    void RemoveQuoteList() override { m_quotes.Follow("", ""); }
    CString GetQuote(cstr symbol, cstr fields) override { return CPageQuotes::GetQuote(symbol, fields); }
    void AddHtmlData(cstr id) override;
    void SetValue(cstr name, cstr value) override;
    CString GetValue(cstr name) override;

protected:
    virtual void LoadPage();  // loads the document's address
    virtual void MoveHtmlCtrl(int cx, int cy) { m_html.MoveWindow(0, 0, cx, cy); }
    virtual void OnPageMoved(cstr from, int visits);
    virtual void OnPageBegun();  // names the page's site at once, since the page may never be complete
    virtual void OnDocumentComplete(bool succeeded);
    void OnFileOffered(const std::shared_ptr<CWebFile>& file);
    // `symbol`: an ID such as "2330.TW", which may be followed by "|" and a symbol list
    virtual void ChangeSymbol(cstr symbol);
    virtual void FollowLink(cstr url);  // `url`: a web address
    virtual void Refresh();
    virtual void BeginAnew();  // shows the address that was opened, after a login has ended the page
    void LoadAgain(cstr url);  // `url`: the address of a page that was shown before

    CvelDoc* GetOwnDocument() const;  // the document of the work-space whose root window this view is; else null

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnDestroy();
    void OnSize();
    void OnQuoteEvent(int event, const NyDNotify* notice) { m_quotes.OnQuoteEvent(event, notice); }
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);

private:
    void OnPaint();
    void OnSetFocus() { m_html.SetFocusToDocument(); }
    void OnFontsChanged() { SetFontSize(m_font); }
    LRESULT OnShowSymbol(WPARAM symbol, LPARAM);
    void OnSymbolClicked(const char* symbol, LPARAM);
    void OnSymbolRightClicked(const char* symbol, LPARAM);
    void OnLinkClicked(const char* url, LPARAM);
    void OnCopy() { m_html.Copy(); }
    void OnUpdateCopy(CCmdUI* item) { item->Enable(m_html.HasFocus()); }
    void OnFontSize(UINT command);
    void OnUpdateFontSize(CCmdUI* item) { m_font.OnUpdateFontSizeCmd(item); }

    void OfferFiles();
    void FetchHtmlData(cstr id);
    CString* FindWorkspaceText(cstr name);
    bool TakesLetter(const MSG& message);

    CVELHtmlCtrl m_html;
    CFontSize m_font;
    CPageQuotes m_quotes{[this](cstr symbol, cstr quote) { FireEvent("OnQuote", {symbol, quote}); }};
    int m_navigations = 0;
    bool m_showsGivenText = false;
    bool m_hasFailed = false;
    struct Unseen {
        CString login;                                // the session's key at that time
        std::vector<std::pair<CPageUrl, int>> moves;  // what CvelDoc::FollowView must still be told
    };
    std::optional<Unseen> m_unseen;  // set while the view is out of sight
    bool m_isUsed = false;
    std::deque<std::shared_ptr<CWebFile>> m_waitingFiles;  // offered at the next click in the page
    std::optional<CPageUrl> m_loadedPage;
    std::optional<CPageUrl> m_openedPage;  // the document's address before links of another site have changed it
    CCrashNote m_risk;                     // while a page from outside is shown
    // The threads that fetch texts, by the text's id. The last member, so that they stop before the others are
    // destroyed.
    std::map<CString, std::jthread> m_dataItems;
};

// Opens the menu of a symbol at a point of the screen. The chosen command is sent to the main frame.
void TrackSymbolMenu(CWnd& window, cstr id, CPoint screenPoint, UINT furtherCommand = 0, cstr furtherText = {});
