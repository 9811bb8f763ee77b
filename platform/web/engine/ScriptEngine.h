// What a page of the script engine tells the client, where a CRemotePage hears it. Main thread only.
#pragma once

#include <QDataStream>
#include <QEvent>
#include <QImage>
#include <QUrl>
#include <functional>
#include <memory>
#include <optional>

// IScriptPageListener is told what happens in a page. Its functions are called inside Qt's events.
class IScriptPageListener {
public:
    virtual void OnChanged() = 0;               // the picture, the cursor or IsLeaving
    virtual void OnBegun(const QUrl& url) = 0;  // what was loaded is a page, not a file
    // a page was loaded or, if `failure` is not empty, could not be
    virtual void OnLoadEnded(const QUrl& url, const QString& failure, int number) = 0;
    // Only trusted pages can call this.
    virtual QString OnCall(const QString& name, const QString& argumentsJson) = 0;
    // The page shows a message or asks a question, and waits for IScriptPage::Answer. Without text it asks whether the
    // user wants to leave it.
    virtual void OnMessage(const QUrl& origin, const QString& text, bool isQuestion) = 0;

    virtual void OnPrint() = 0;                         // the page wants to be printed
    virtual void OnSentElsewhere(const QUrl& url) = 0;  // the page wants to go to another server
    // The page waits for the answers of these functions. The client knows whether the user has clicked or pressed a key
    // in the page: a script could do so as often as it likes.
    // False: he hasn't, so the page goes there by itself if it may.
    virtual bool OnLink(const QUrl& url) = 0;
    // Returns the name under which the file comes into the client's folder, a number; 0: nobody has asked for it.
    // isPageItself: it is the answer to the address or form that the page was to load.
    virtual int OnFile(const QUrl& url, const QString& name, bool isPageItself) = 0;

protected:
    ~IScriptPageListener() = default;
};

using PageHeaders = QList<std::pair<QByteArray, QByteArray>>;

struct ScriptPageRequest {
    QUrl url;
    PageHeaders headers;
    QByteArray postData;  // null: nothing is posted
};

// An event of the mouse, the keyboard or the focus. Each type sets the members that it needs.
struct PageInput {
    QEvent::Type type = QEvent::None;
    Qt::KeyboardModifiers modifiers;
    QPoint point;
    Qt::MouseButton button = Qt::NoButton;
    Qt::MouseButtons held;
    int number = 0;  // Qt's number of a key, or the way of the wheel
    QString text;
    quint64 time = 0;  // in ms: the engine counts clicks by it
};
