// The interface between the client and the library of the script engine. Main thread only.
#pragma once

#include <QImage>
#include <QUrl>
#include <functional>
#include <memory>
#include <optional>

class QEvent;

// Called from inside Qt's events.
class IScriptPageListener {
public:
    virtual void OnPictureChanged() = 0;
    virtual void OnLoadEnded(const QString& failure, int number) = 0;               // empty: it is shown
    virtual QString OnCall(const QString& name, const QString& argumentsJson) = 0;  // of trusted pages only

    // Addresses that the page wants to go to; the engine follows none of them. Links and downloads come only after a
    // click or a key of the user.
    virtual void OnLink(const QUrl& url) = 0;
    virtual void OnDownload(const QUrl& url) = 0;
    virtual void OnSentElsewhere(const QUrl& url) = 0;  // to another server

protected:
    ~IScriptPageListener() = default;
};

struct ScriptPageRequest {
    QUrl url;
    QList<std::pair<QByteArray, QByteArray>> headers;
    std::optional<QByteArray> postData;
};

// A page that is drawn off the screen. It stays on the server it was made for.
class IScriptPage {
public:
    virtual ~IScriptPage() = default;  // may run while a call of the page is being answered

    virtual void Load(const ScriptPageRequest& request) = 0;
    virtual bool IsOfPastSession() const = 0;  // true: whatever it loads is asked for without the user's key
    virtual QUrl GetUrl() const = 0;
    virtual QString GetTitle() const = 0;
    virtual QSize GetContentSize() const = 0;
    virtual void AskHtml(std::function<void(const QString&)> answer) = 0;

    enum class World { OfPage, Apart };  // apart: the same document, but none of the page's scripts
    virtual void Run(const QString& script, World world) = 0;

    virtual void SetLook(QColor ground, bool hasScrollBars) = 0;
    virtual void SetPlace(const QRect& onScreen) = 0;
    virtual QImage TakePicture() = 0;
    virtual void SendInput(QEvent& event) = 0;
    virtual Qt::CursorShape GetCursor() const = 0;
    virtual std::optional<QRect> GetCaret() const = 0;  // while a field that takes text has the focus
};

class IScriptEngine {
public:
    // Trusted pages have the session's cookies and "window.external".
    virtual std::unique_ptr<IScriptPage> MakePage(const QUrl& server, bool isTrusted,
                                                  IScriptPageListener& listener) = 0;
    virtual void SetSessionCookie(const QUrl& server, const QByteArray& name, const QByteArray& value) = 0;
    virtual void ForgetAll() = 0;

protected:
    ~IScriptEngine() = default;
};

extern "C" [[gnu::visibility("default")]] IScriptEngine* GetScriptEngineOfLibrary();
