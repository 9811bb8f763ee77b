#include "platform/system/Clipboard.h"

#include "platform/drawing/internal/Surface.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

namespace {

QClipboard& Clipboard()
{
    EnsureQtApplication();
    return *QGuiApplication::clipboard();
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
    return FromQt(Clipboard().text());
}

bool HasClipboardText()
{
    const QMimeData* const data = Clipboard().mimeData();
    return data && data->hasText();
}

void SetClipboardData(cstr format, std::string_view bytes)
{
    auto data = std::make_unique<QMimeData>();
    data->setData(MimeTypeOf(format), QByteArray(bytes.data(), std::ssize(bytes)));
    Clipboard().setMimeData(data.release());
}

std::optional<std::string> GetClipboardData(cstr format)
{
    const QMimeData* const data = Clipboard().mimeData();
    if (!data || !data->hasFormat(MimeTypeOf(format)))
        return std::nullopt;
    return data->data(MimeTypeOf(format)).toStdString();
}

bool HasClipboardData(cstr format)
{
    const QMimeData* const data = Clipboard().mimeData();
    return data && data->hasFormat(MimeTypeOf(format));
}
