#include "platform/system/Clipboard.h"

#include "platform/drawing/internal/Surface.h"
#include "platform/windows/internal/DesktopLink.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <poll.h>

namespace {

QClipboard& Clipboard()
{
    EnsureQtApplication();
    return *QGuiApplication::clipboard();
}

// DoesOwnerAnswer is false if the program that holds the clipboard, or the marked text, hangs. Qt would wait up to 15
// seconds for it, and the window would stand still as long.
bool DoesOwnerAnswer(QClipboard::Mode mode)
{
    constexpr int longestWaitMs = 500;
    const bool isMarked = mode == QClipboard::Selection;
    if (QGuiApplication::platformName() != "xcb"
        || (isMarked ? Clipboard().ownsSelection() : Clipboard().ownsClipboard()))
        return true;
    // The connection and its window stay: a program that goes on later may end when the window that asked it has gone.
    static xcb_connection_t* const link = xcb_connect(nullptr, nullptr);
    if (xcb_connection_has_error(link))
        return true;
    const auto atomOf = [](std::string_view name) {
        const auto question = xcb_intern_atom(link, false, static_cast<std::uint16_t>(name.size()), name.data());
        const auto answer = Owned(xcb_intern_atom_reply(link, question, nullptr));
        return answer ? answer->atom : XCB_ATOM_NONE;
    };
    static const xcb_atom_t clipboard = atomOf("CLIPBOARD"), formats = atomOf("TARGETS");
    static const xcb_window_t window = [] {
        const xcb_window_t id = xcb_generate_id(link);
        xcb_create_window(link, 0, id, DesktopRoot(), 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY, 0, 0, nullptr);
        return id;
    }();
    while (Owned(xcb_poll_for_event(link)))
        ;  // forgets late answers to earlier questions
    xcb_convert_selection(link, window, isMarked ? XCB_ATOM_PRIMARY : clipboard, formats, formats, XCB_CURRENT_TIME);
    xcb_flush(link);
    pollfd answer{xcb_get_file_descriptor(link), POLLIN, 0};
    return poll(&answer, 1, longestWaitMs) != 0;
}

// What the clipboard holds; null: nothing, or nothing that can be had.
const QMimeData* Held()
{
    return DoesOwnerAnswer(QClipboard::Clipboard) ? Clipboard().mimeData() : nullptr;
}

QString MimeTypeOf(cstr format)
{
    return "application/x-pelmkorvan-" + ToQt(format).toUtf8().toPercentEncoding();
}

}  // namespace

void SetClipboardText(cstr text)
{
    Clipboard().setText(ToQt(text));
}

CString GetClipboardText()
{
    return Held() ? FromQt(Clipboard().text()) : CString();
}

bool HasClipboardText()
{
    const QMimeData* const data = Held();
    return data && data->hasText();
}

void SetMarkedText(cstr text)
{
    if (Clipboard().supportsSelection())
        Clipboard().setText(ToQt(text), QClipboard::Selection);
}

CString GetMarkedText()
{
    const bool canAsk = Clipboard().supportsSelection() && DoesOwnerAnswer(QClipboard::Selection);
    return canAsk ? FromQt(Clipboard().text(QClipboard::Selection)) : CString();
}

void SetClipboardData(cstr format, std::string_view bytes)
{
    auto data = std::make_unique<QMimeData>();
    data->setData(MimeTypeOf(format), QByteArray(bytes.data(), std::ssize(bytes)));
    Clipboard().setMimeData(data.release());
}

std::optional<std::string> GetClipboardData(cstr format)
{
    const QMimeData* const data = Held();
    if (!data || !data->hasFormat(MimeTypeOf(format)))
        return std::nullopt;
    return data->data(MimeTypeOf(format)).toStdString();
}

bool HasClipboardData(cstr format)
{
    const QMimeData* const data = Held();
    return data && data->hasFormat(MimeTypeOf(format));
}
