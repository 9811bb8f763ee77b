// The interface between the client and the library with the script engine. Main thread only.
#pragma once

#include <QImage>
#include <QUrl>
#include <functional>
#include <memory>
#include <optional>

class QEvent;

// IScriptPageListener is told what happens in a page. Its functions are called inside Qt's events.
class IScriptPageListener {
public:
    virtual void OnPictureChanged() = 0;
    // a page was loaded or, if `failure` is not empty, could not be
    virtual void OnLoadEnded(const QString& failure, int number) = 0;
    // Only trusted pages can call this.
    virtual QString OnCall(const QString& name, const QString& argumentsJson) = 0;

    // These functions are called when the page wants to open an address, which the engine itself does not do. OnLink
    // and OnDownload are called only after a click or key of the user.
    virtual void OnLink(const QUrl& url) = 0;
    virtual void OnDownload(const QUrl& url) = 0;
    virtual void OnSentElsewhere(const QUrl& url) = 0;  // the page wants to go to another server

protected:
    ~IScriptPageListener() = default;
};

struct ScriptPageRequest {
    QUrl url;
    QList<std::pair<QByteArray, QByteArray>> headers;
    std::optional<QByteArray> postData;
};

// A page that is drawn off the screen. It never leaves the server that it was made for.
class IScriptPage {
public:
    // the page may be destroyed while it waits for the answer of IScriptPageListener::OnCall
    virtual ~IScriptPage() = default;

    virtual void Load(const ScriptPageRequest& request) = 0;
    // IsOfPastSession is true if the user has logged out since the page was made. The page's requests then no longer
    // carry his key.
    virtual bool IsOfPastSession() const = 0;
    virtual QUrl GetUrl() const = 0;
    virtual QString GetTitle() const = 0;
    virtual QSize GetContentSize() const = 0;
    virtual void AskHtml(std::function<void(const QString&)> answer) = 0;

    enum class World { OfPage, Apart };  // Apart: the script can use the document, but not the page's own scripts
    virtual void Run(const QString& script, World world) = 0;

    virtual void SetLook(QColor ground, bool hasScrollBars) = 0;
    virtual void SetPlace(const QRect& onScreen) = 0;
    virtual QImage TakePicture() = 0;
    virtual void SendInput(QEvent& event) = 0;
    virtual Qt::CursorShape GetCursor() const = 0;
    // where the text cursor is; nullopt unless a text field of the page has the focus
    virtual std::optional<QRect> GetCaret() const = 0;
};

// Trusted pages have the session's cookies and "window.external". They and the user's, such as those of his broker,
// keep what they store until he logs out. What strangers store goes with the last of their open pages.
enum class PageKind { Trusted, OfUser, Strange };

class IScriptEngine {
public:
    // Makes an empty page for one server.
    virtual std::unique_ptr<IScriptPage> MakePage(const QUrl& server, PageKind kind, IScriptPageListener& listener) = 0;
    virtual void SetSessionCookie(const QUrl& server, const QByteArray& name, const QByteArray& value) = 0;
    virtual void ForgetAll() = 0;

protected:
    ~IScriptEngine() = default;
};

extern "C" [[gnu::visibility("default")]] IScriptEngine* GetScriptEngineOfLibrary();
