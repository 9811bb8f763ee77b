#pragma once

#include "platform/web/WebViewHost.h"
#include "platform/web/engine/ScriptEngine.h"

// Calls `use` with the script engine, once it is loaded; with null when there is none.
void WithScriptEngine(std::function<void(IScriptEngine*)> use);

// CScriptView connects a page of the script engine with a CWebViewHost: the page gets the window's input, and the
// window shows the page's picture. Reports of the page are posted to the window; only OnCall is answered at once.
class CScriptView final : private IScriptPageListener {
public:
    CScriptView(IScriptEngine& engine, CWebViewHost& host, cstr url, PageKind kind);

    IScriptPage& Page() const { return *m_page; }
    bool IsTrusted() const { return m_isTrusted; }

    void Load(const WebRequest& request);
    void Arrange();
    void Draw(CDC& dc);
    void FollowStyle();  // sets the page's colours; to be called when the page is there, and when the theme changes

    void PassMouseOrFocus(const MSG& message);  // hands mouse and focus messages to the page; ignores others
    bool PassKey(UINT key);                     // passes a key to the page; false: the page has no use for it
    void PassCharacter(char32_t character);
    void PassWheel(int delta);
    void Scroll(int bar, UINT code);
    UINT GetCursorId() const;

private:
    void OnPictureChanged() override;
    void OnLoadEnded(const QString& failure, int number) override;
    QString OnCall(const QString& name, const QString& argumentsJson) override;
    void OnLink(const QUrl& url) override;
    void OnDownload(const QUrl& url) override;
    void OnSentElsewhere(const QUrl& url) override;

    void FollowHost();
    void SendKey(int qtKey, const QString& text);

    CWebViewHost& m_host;
    const bool m_isTrusted;
    const std::unique_ptr<IScriptPage> m_page;
};

CString JsonOf(const std::vector<CString>& texts);  // returns the texts as a JSON array
