/*
 * Creates, loads, changes and saves pictures whose pixels lie in a CSurface. Copies of a CBitmap
 * share that surface, so functions that change pixels work on a separate QImage and wrap it in a
 * new surface through FromImage. An empty picture is one without a surface, which is also how a
 * failed load or conversion shows itself.
 */
#include "platform/drawing/Bitmap.h"

#include "platform/drawing/PictureFile.h"
#include "platform/drawing/Theme.h"
#include "platform/drawing/internal/Surface.h"
#include "platform/resources/PictureResource.h"

#include <QBuffer>

namespace {

CBitmap FromImage(const QImage& image)
{
    return image.isNull() ? CBitmap() : CBitmap(std::make_shared<CSurface>(image));
}

QImage CopyWithAlpha(CSurface& surface)
{
    // The copy keeps later writes away from the surface that other CBitmaps may share.
    return surface.GetImage().copy().convertToFormat(QImage::Format_ARGB32_Premultiplied);
}

}  // namespace

BOOL CBitmap::CreateCompatibleBitmap(const CDC*, int width, int height)
{
    m_surface = std::make_shared<CSurface>(CSize(std::max(width, 0), std::max(height, 0)), CSurface::Alpha::Opaque);
    return TRUE;
}

BOOL CBitmap::CreateTransparent(int width, int height)
{
    m_surface =
        std::make_shared<CSurface>(CSize(std::max(width, 0), std::max(height, 0)), CSurface::Alpha::Transparent);
    return TRUE;
}

BOOL CBitmap::LoadBitmap(UINT id)
{
    const std::optional<PictureResource> resource = LoadBitmapResource(id);
    // A missing resource passes no bytes, which decode to no picture. So `resource` is known to be
    // set after this check.
    if (!LoadFromMemory(resource ? resource->png : std::string_view()))
        return FALSE;
    // A mask takes the theme's label colour at the time of loading.
    if (resource->isMask)
        *this = Tinted(GetTheme().label);
    return TRUE;
}

BOOL CBitmap::LoadFromMemory(std::string_view fileBytes)
{
    EnsureQtApplication();
    *this = FromImage(QImage::fromData(QByteArrayView(fileBytes.data(), static_cast<qsizetype>(fileBytes.size()))));
    return !IsEmpty();
}

BOOL CBitmap::SaveToFile(cstr path) const
{
    return SavePictureFile(*this, path.c_str()).has_value();
}

Result<> SavePictureFile(const CBitmap& picture, const Path& file)
{
    QBuffer bytes;
    // The extension comes with its dot, so ".png" becomes "png".
    const CString format = CString(file.extension().string()).Mid(1);
    // The picture is encoded in memory first, so a failure here leaves an existing file untouched.
    if (picture.IsEmpty() || !picture.GetSurface()->GetImage().save(&bytes, format.c_str()))
        return Error{0, file.string()};
    return WriteFileAtomically(file, {bytes.data().data(), static_cast<std::size_t>(bytes.size())});
}

CSize CBitmap::GetSize() const
{
    return m_surface ? m_surface->GetSize() : CSize();
}

int CBitmap::GetBitmap(BITMAP* info) const
{
    *info = {GetSize().cx, GetSize().cy};
    return !IsEmpty();
}

COLORREF CBitmap::GetPixel(CPoint point) const
{
    const QPoint pixel = m_surface ? m_surface->ToPixels({ToQt(point), QSize(1, 1)}).topLeft() : QPoint();
    if (!m_surface || !m_surface->GetImage().valid(pixel))
        return CLR_NONE;
    const QColor color = m_surface->GetImage().pixelColor(pixel);
    return color.alpha() == 0 ? CLR_NONE : RGB(color.red(), color.green(), color.blue());
}

CBitmap CBitmap::Cropped(const CRect& part) const
{
    return m_surface && !part.IsRectEmpty() ? FromImage(m_surface->GetImage().copy(ToQt(part))) : CBitmap();
}

CBitmap CBitmap::Scaled(CSize size) const
{
    if (!m_surface)
        return {};
    return FromImage(m_surface->GetImage().scaled(ToQt(size), Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
}

CBitmap CBitmap::Masked(COLORREF transparentColor) const
{
    if (!m_surface)
        return {};
    QImage image = CopyWithAlpha(*m_surface);
    auto* const pixels = reinterpret_cast<QRgb*>(image.bits());
    // rgb() has full alpha, so only opaque pixels of exactly this colour become transparent. Rows
    // of 32-bit pixels have no padding, which lets the image be treated as one run.
    std::replace(pixels, pixels + image.width() * image.height(), ToQColor(transparentColor).rgb(), QRgb{0});
    return FromImage(image);
}

CBitmap CBitmap::Tinted(COLORREF color) const
{
    QImage image = m_surface ? CopyWithAlpha(*m_surface) : QImage();
    if (!image.isNull()) {
        QPainter painter(&image);
        // SourceIn keeps the alpha already in the image and takes only the colour from the fill.
        painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
        painter.fillRect(image.rect(), ToQColor(color));
    }
    return FromImage(image);
}

CBitmap CBitmap::TurnedFor(COLORREF ground) const
{
    const auto isDark = [](const QColor& color) { return color.lightness() < 128; };
    // Shrinking the picture to one pixel blends its colours into one, which stands for the whole
    // when dark is told from light.
    if (!m_surface || isDark(ToQColor(Scaled({1, 1}).GetPixel({0, 0}))) == isDark(ToQColor(ground)))
        return *this;
    QImage image = CopyWithAlpha(*m_surface);
    for (QRgb& pixel : std::span(reinterpret_cast<QRgb*>(image.bits()), image.sizeInBytes() / sizeof(QRgb))) {
        const auto [least, most] = std::minmax({qRed(pixel), qGreen(pixel), qBlue(pixel)});
        // The channels are premultiplied, so they lie between 0 and alpha. Adding the same number
        // to all three keeps their differences, and thus the hue, and keeps them in that range. An
        // opaque (20, 40, 60) gives 255 - 20 - 60 = 175 and becomes (195, 215, 235).
        const int turned = qAlpha(pixel) - least - most;
        pixel = qRgba(qRed(pixel) + turned, qGreen(pixel) + turned, qBlue(pixel) + turned, qAlpha(pixel));
    }
    return FromImage(image);
}

std::vector<PaintedText> GetPaintedTexts(const CBitmap& picture)
{
    return picture.IsEmpty() ? std::vector<PaintedText>() : picture.GetSurface()->GetTexts();
}
