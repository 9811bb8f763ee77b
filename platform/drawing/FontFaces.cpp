#include "platform/drawing/FontFaces.h"

#include <QFontDatabase>
#include <QStringList>

std::vector<CString> ListFontFaces()
{
    std::vector<CString> faces;
    for (const QString& family : QFontDatabase::families())
        faces.push_back(family.toStdString());
    return faces;
}
