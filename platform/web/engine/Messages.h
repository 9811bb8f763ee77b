// What the client and an engine process write to each other, on the standard streams of the process.
#pragma once

#include <QDataStream>
#include <QEvent>
#include <QIODevice>
#include <QPoint>
#include <QUrl>

constexpr const char* PDF_LINK = "PDF_LINK";  // the environment variable with the text of the link to a PDF's file
constexpr const char* TRUSTED = "trusted";    // the argument of the process that shows the trusted pages

constexpr int DOTS = 2;  // that a printed sheet's picture has across and down for each pixel of the page

// The client's calls. The last three are for the whole process, the others for one page.
enum class EngineCall : quint8 {
    // Load gives the page another number, so that no report passes for one of another load. No address: a step back.
    Load,
    ClosePage,
    AskPaper,  // asks for the page as it is printed
    Ask,       // asks for a sign of life
    Run,       // runs a script in the page
    RunApart,  // runs a script that can use the document, but that the page's own scripts can't see
    Arrange,
    SendInput,
    TakePicture,    // the client has taken the last picture, and can take another one
    AnswerCall,     // what the program returns to a page that has called it
    AnswerMessage,  // is it yes, and what was wanted
    SetClipboard,   // the text that the user is about to paste
    DropFile,
    SetCookie,  // the session's: their server, and a line for each as in the header "Set-Cookie"
};

enum class EngineReport : quint8 {
    Copied,  // a text for the clipboard: the process may end before the user pastes it
    State,
    Picture,
    Answer,
    Begun,      // a page, not a file, has come: is it the client's, how many steps lead back, did a link lead to it?
    LoadEnded,  // a page was loaded or, if there is a failure, could not be
    Moved,      // the page has given itself another address; a page that was covered tells this last
    WayFailed,  // the page has led to an address that can't be shown, and stays
    Paper,      // the sheets, as JPG pictures, for AskPaper or because the page wants to be printed
    Message,    // the page waits for the user's answer: the DialogType, who asks, what, and a proposal or a file's mode
    SentElsewhere,  // the page wants to go to another server
    TabbedOut,      // Tab leads out of the page
    FileGrows,      // carries the number of a file in place of a page's
    Link,           // the user has clicked a link that the client follows
    File,           // the user has asked for a file, which comes into the client's folder; its name there is a number
    Call,           // a trusted page has called the program, and waits for what that returns
};

// As the engine numbers them, but for the last two. SendAgain: a form's answer loads itself again.
enum DialogType { Alert, Confirm, Prompt, BeforeUnload, ChooseFile, SendAgain };

// An event of the mouse, the keyboard or the focus. Each type sets the members that it needs.
struct PageInput {
    QEvent::Type type = QEvent::None;
    Qt::KeyboardModifiers modifiers;
    QPoint point;
    int number = 0;  // Qt's number of a key, the way of the wheel, or the caret's place in `text`
    Qt::MouseButton button = Qt::NoButton;
    Qt::MouseButtons held;
    QString text;          // what a key types, or what the input method composes
    quint64 time = 0;      // in ms: the engine counts clicks by it
    bool isClick = false;  // allows the page one link, window, menu or print, and some files
};

inline QDataStream& operator<<(QDataStream& stream, const PageInput& input)
{
    return stream << input.type << input.modifiers << input.point << input.button << input.held << input.number
                  << input.text << input.time << input.isClick;
}

inline QDataStream& operator>>(QDataStream& stream, PageInput& input)
{
    return stream >> input.type >> input.modifiers >> input.point >> input.button >> input.held >> input.number
           >> input.text >> input.time >> input.isClick;
}

// Writes a message: its length, the number of its page, its kind and its values.
template <class Kind, class... Values>
void WriteMessage(QIODevice& device, int page, Kind kind, const Values&... value)
{
    QByteArray message;
    QDataStream values(&message, QIODevice::WriteOnly);
    ((values << page << kind) << ... << value);
    QDataStream(&device).writeBytes(message, message.size());
}

// Reads the next values of a message.
template <class... Values>
std::tuple<Values...> Read(QDataStream& message)
{
    std::tuple<Values...> values;
    std::apply([&](auto&... value) { (message >> ... >> value); }, values);
    return values;
}
