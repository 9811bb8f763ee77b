#include "platform/drawing/FontFaces.h"

#include "platform/drawing/Font.h"

#include <QFontDatabase>
#include <QFontInfo>
#include <QStringList>

std::vector<CString> ListFontFaces()
{
    std::vector<CString> faces;
    for (const QString& family : QFontDatabase::families())
        faces.push_back(family.toStdString());
    return faces;
}

CString GetDrawnFace(cstr face)
{
    static const std::vector<CString> installed = ListFontFaces();
    const auto found = std::ranges::find_if(installed, [&](cstr each) { return EqualsNoCase(each, face); });
    if (found != installed.end())
        return *found;
    // The list has each face once, by its name in the user's language. Settings and this program also use others.
    if (const QString name = QString::fromStdString(face); QFontDatabase::hasFamily(name))
        return QFontInfo(QFont(name)).family().toStdString();
    return face == FACE_INTERFACE || face == FACE_FIGURES ? face : GetDrawnFace(FACE_FIGURES);
}
