// The Qt application, and conversions between our plain types and Qt's. Only for sources of platform/.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <QColor>
#include <QRegion>
#include <QStringList>
#include <QUrl>

// Makes the application object unless it exists. It lasts until the process ends.
void EnsureQtApplication(bool offscreen = true);
bool IsOffscreen();

struct RegionData : QRegion {};

inline QPoint ToQt(CPoint point)
{
    return {point.x, point.y};
}
inline QSize ToQt(CSize size)
{
    return {size.cx, size.cy};
}
inline QRect ToQt(const CRect& rect)
{
    return {rect.left, rect.top, std::max(rect.Width(), 0), std::max(rect.Height(), 0)};
}
inline QString ToQt(std::string_view text)
{
    return QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size()));
}
inline QStringList ToQt(const std::vector<CString>& texts)
{
    QStringList list;
    for (cstr text : texts)
        list << ToQt(text);
    return list;
}
inline QColor ToQColor(COLORREF color)
{
    return {GetRValue(color), GetGValue(color), GetBValue(color)};
}

inline CPoint FromQt(QPoint point)
{
    return {point.x(), point.y()};
}
inline CSize FromQt(QSize size)
{
    return {size.width(), size.height()};
}
inline CRect FromQt(const QRect& rect)
{
    return {FromQt(rect.topLeft()), FromQt(rect.size())};
}
inline CString FromQt(const QString& text)
{
    return text.toStdString();
}
inline CString FromQt(const QUrl& url)
{
    return url.toEncoded().toStdString();
}

int RegionKind(const QRegion& region);
QRegion CombineRegions(const QRegion& first, const QRegion& second, int mode);
