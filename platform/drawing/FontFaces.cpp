#include "platform/drawing/FontFaces.h"

#include "platform/drawing/Font.h"

#include <QFontDatabase>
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
    return found != installed.end() ? *found : face == FACE_INTERFACE ? face : FACE_FIGURES;
}
