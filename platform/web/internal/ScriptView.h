#pragma once

#include "platform/dialogs/Dialog.h"
#include "platform/web/WebViewHost.h"
#include "platform/web/internal/RemotePage.h"

// Trusted pages have the session's cookies and "window.external". They and the user's, such as those of his broker,
// keep what they store until he logs out. What a stranger's page stores goes with it.
enum class PageKind { Trusted, OfUser, Strange };

// Calls `use` with a process for pages of this kind, once it can show them; with null when the script engine can't run.
void WithScriptEngine(PageKind kind, std::function<void(std::shared_ptr<CEngineProcess>)> use);

// CScriptView connects a page of the script engine with a CWebViewHost: the page gets the window's input, and the
// window shows the page's picture. Reports of the page are posted to the window; only OnCall is answered at once.
class CScriptView final : private IScriptPageListener {
public:
    CScriptView(std::shared_ptr<CEngineProcess> engine, CWebViewHost& host, cstr url, bool isTrusted);

    CRemotePage& Page() { return m_page; }
    bool IsTrusted() const { return m_isTrusted; }

    void Load(const WebRequest& request);
    void Arrange();
    void Draw(CDC& dc);
    void FollowStyle();  // sets the page's colours; to be called when the page is there, and when the theme changes

    void PassMouseOrFocus(const MSG& message);  // hands mouse and focus messages to the page; ignores others
    bool PassKey(UINT key);                     // passes a key to the page; false: the page has no use for it
    void PassCharacter(char32_t character);
    void PassWheel(int delta);
    void Copy() { SendKey(Qt::Key_C, {}, Qt::ControlModifier); }
    void Scroll(int bar, UINT code);
    void CloseMessage(bool isYes = false);  // ends the message that the page shows, if any
    UINT GetCursorId() const;

private:
    void OnChanged() override;
    void OnBegun() override;
    void OnLoadEnded(const QString& failure, int number) override;
    QString OnCall(const QString& name, const QString& argumentsJson) override;
    void OnMessage(const QUrl& origin, const QString& text, bool isQuestion) override;
    void OnLink(const QUrl& url) override;
    void OnDownload(const PageFile& file) override;
    void OnSentElsewhere(const QUrl& url) override;

    void Report(std::function<void()> step);
    void SendKey(int qtKey, const QString& text, Qt::KeyboardModifiers held);

    CWebViewHost& m_host;
    const bool m_isTrusted;
    CRemotePage m_page;
    std::unique_ptr<CDialog> m_message;  // for whose answer the page waits
};

CString JsonOf(const std::vector<CString>& texts);  // returns the texts as a JSON array
