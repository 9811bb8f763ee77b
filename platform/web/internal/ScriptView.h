#pragma once

#include "platform/dialogs/Dialog.h"
#include "platform/web/WebViewHost.h"
#include "platform/web/internal/RemotePage.h"

// Returns the process of the trusted pages or that of all others, which may still be starting; null: all pages are
// shown as rich text.
std::shared_ptr<CEngineProcess> GetWebEngine(bool isTrusted);

// CScriptView connects a page of the script engine with a CWebViewHost: the page gets the window's input, and the
// window shows the page's picture. Reports of the page are posted to the window; only its calls are answered at once.
class CScriptView {
public:
    CScriptView(std::shared_ptr<CEngineProcess> engine, CWebViewHost& host);

    void Load(const WebRequest& request);
    void Leave() { Load({.url = "about:blank"}); }  // ends the page

    CRemotePage& Page() { return m_page; }
    bool IsTrusted() const { return m_page.Engine()->IsTrusted(); }

    void Arrange();
    void Draw(CDC& dc);
    void FollowStyle();  // sets the page's colours; to be called when the page is there, and when the theme changes

    // True while the keys belong to the page: the user is in a field of it, or may have gone into one with a press that
    // the page has not answered yet.
    bool TakesKeys() const { return !m_page.HasAnswered(m_press) || m_page.GetCaret(); }
    void PassMouseOrFocus(const MSG& message);  // hands mouse and focus messages to the page; ignores others
    bool PassKey(UINT key);                     // passes a key to the page; false: the page has no use for it
    void PassCharacter(char32_t character);
    void PassComposition();  // shows in the page what the input method composes
    void PassWheel(int delta);
    void Copy() { SendKey(Qt::Key_C, {}, Qt::ControlModifier); }
    void Paste() { SendKey(Qt::Key_V, {}, Qt::ControlModifier); }
    void ScrollDown(int pixels) { m_page.Call(EngineCall::RunApart, QString("scrollBy(0, %1)").arg(pixels)); }
    bool CanGoBack() const { return m_clicks > 0 && m_page.CanGoBack(); }
    void GoBack();
    void CloseMessage(bool isYes = false);  // ends the message that the page shows, if any
    UINT GetCursorId() const;

    // What the page reports: see EngineReport.
    void OnChanged() { m_host.Invalidate(); }
    void OnBegun(const QUrl& url, bool isAwaited, int step, bool isLink);
    void OnLoadEnded(const QUrl& url, const QString& failure, int number);
    void OnCall(const QString& name, const QString& argumentsJson);
    void OnMessage(const QUrl& origin, const QString& text, bool isQuestion);
    void OnPrint()
    {
        Report([&host = m_host] { host.OnPrintAsked(); });
    }
    void OnTabbedOut() { m_host.GetParent()->PostMessage(WM_KEYDOWN, VK_TAB); }
    void OnSentElsewhere(const QUrl& url);
    void OnLink(const QUrl& url);
    void OnFile(int number, const QUrl& url, const QString& name);

private:
    void Report(std::function<void()> step);
    void SendInput(const PageInput& input) { m_page.Call(EngineCall::SendInput, input); }
    void NoteClick()
    {
        ++m_clicks;
        m_page.Engine()->AllowCopy(true);
    }
    void SendKey(int qtKey, const QString& text, Qt::KeyboardModifiers held);

    CWebViewHost& m_host;
    CRemotePage m_page;
    std::unique_ptr<CDialog> m_message;  // for whose answer the page waits
    int m_step = 0;                      // how many steps lead back to the page that the window has loaded
    std::vector<int> m_links;            // the steps that were links
    int m_clicks = 0;  // less the steps back; without a limit a page that keeps adding steps would hold the user
    int m_press = 0;   // the question that the page was asked after the last press
};

CString JsonOf(const std::vector<CString>& texts);  // returns the texts as a JSON array
