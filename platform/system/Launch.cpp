#include "platform/system/Launch.h"

#include "platform/drawing/internal/QtBridge.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QProcess>
#include <QUrl>

namespace {

bool OpenOnDesktop(const QUrl& url)
{
    EnsureQtApplication();
    return !IsOffscreen() && QDesktopServices::openUrl(url);
}

}  // namespace

bool StartProgram(const Path& program, const std::vector<CString>& arguments)
{
    QStringList words;
    for (cstr argument : arguments)
        words << ToQt(argument);
    return QProcess::startDetached(ToQt(program.string()), words);
}

bool IsExternalUrl(cstr url)
{
    const QUrl parsed(ToQt(url));
    const bool isWeb = (parsed.scheme() == "http" || parsed.scheme() == "https") && !parsed.host().isEmpty();
    return parsed.isValid() && (isWeb || parsed.scheme() == "mailto");
}

bool OpenDefaultBrowser(cstr url)
{
    return IsExternalUrl(url) && OpenOnDesktop(QUrl(ToQt(url)));
}

bool OpenDocument(const Path& file)
{
    const QFileInfo info(ToQt(file.string()));
    const bool isPlainFile = info.isFile() && !info.isExecutable() && info.suffix() != "desktop";
    return (info.isDir() || isPlainFile) && OpenOnDesktop(QUrl::fromLocalFile(info.absoluteFilePath()));
}
