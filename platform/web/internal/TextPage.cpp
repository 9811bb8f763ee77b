#include "platform/web/internal/TextPage.h"

#include "platform/core/Encoding.h"
#include "platform/drawing/internal/Canvas.h"
#include "platform/drawing/internal/Typeface.h"

#include <QAbstractTextDocumentLayout>
#include <QBuffer>
#include <QImageReader>
#include <QRegularExpression>
#include <QTextBlock>
#include <QTextTable>

namespace {

constexpr qsizetype MAX_PARTS = 64;
constexpr int MARGIN = 8;
constexpr double LEAST_CONTRAST = 2.5;

// Writes a page as Qt can read it: with the type of a link to a style sheet, links closed, and pictures without "px".
QString ForQt(QString html)
{
    static const QRegularExpression styleLink(R"((?i)<link\s(?=[^<>]{0,500}stylesheet))");
    static const QRegularExpression anyLink(R"((?i)(<link\s[^<>]{0,600}>))");
    static const QRegularExpression widthInPixels(R"((?i)(<img\s[^<>]{0,500}\bwidth\s*=\s*["']?\d+)px)");
    return html.replace(styleLink, "<link type='text/css' ")
        .replace(anyLink, "\\1</link>")
        .replace(widthInPixels, "\\1");
}

std::optional<COLORREF> ColorOf(const QBrush& brush)
{
    const QColor color = brush.color();
    if (brush.style() != Qt::SolidPattern || color.alpha() == 0)
        return std::nullopt;
    return RGB(color.red(), color.green(), color.blue());
}

CString DecodeText(const WebReply& reply)
{
    constexpr std::size_t headBytes = 1024;
    static const QRegularExpression charset(R"(charset\s*=\s*["']?([\w-]+))");
    const QString head = QString::fromLatin1((reply.contentType + ' ' + reply.body.substr(0, headBytes)).c_str());
    const QString name = charset.match(head.toLower()).captured(1);
    if (name.startsWith("gb"))
        return FromGb2312(reply.body);
    return name == "utf-8" ? CString(reply.body) : FromUtf8OrBig5(reply.body);
}

// ReadPicture reads only safe formats: an SVG picture could name files, which would then be read. The picture is no
// QImage, which would be converted each time that it is drawn: minutes where a page shows a large one often.
QPixmap ReadPicture(QByteArray bytes)
{
    static const QByteArrayList formats{"png", "jpeg", "gif", "bmp"};
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer);
    return formats.contains(reader.format()) ? QPixmap::fromImageReader(&reader) : QPixmap();
}

}  // namespace

CTextPage::CTextPage(PageSource source)
    : m_source(std::move(source))
{
    setUndoRedoEnabled(false);
    setDocumentMargin(MARGIN);
    setPageSize(QSizeF(-1, 0));  // no sheets: with any other height, Qt can look forever for the next one
    setBaseUrl(m_source.url);
}

void CTextPage::SetLook(const CFont& font, const Theme& theme, cstr styleSheet)
{
    setDefaultFont(font.WithWeight(FW_NORMAL).GetTypeface().GetQtFont());
    const auto ink = [](const char* selector, COLORREF color) {
        return QString("%1 { color: %2; } ").arg(selector, ToQColor(color).name());
    };
    setDefaultStyleSheet(ink("a", theme.accent) + ink(".up", theme.up) + ink(".down", theme.down) + ToQt(styleSheet));
    m_theme = theme;
    Parse();
}

void CTextPage::SetWidth(int width)
{
    if (textWidth() == width)
        return;
    setPageSize(QSizeF(width, pageSize().height()));
    FitWidePictures();
}

int CTextPage::CutIntoSheets(int height)
{
    setPageSize(QSizeF(textWidth(), height));
    return pageCount();
}

bool CTextPage::FollowsStyle() const
{
    static const QRegularExpression scheme(R"((?i)<meta\s+name=["']?color-scheme["']?\s+content=["']?[\w ]*\bdark\b)");
    return scheme.match(m_source.html).hasMatch();
}

CSize CTextPage::GetSize() const
{
    // Leaves out the right margin: a table as wide as the page reaches into it, and that needs no scroll bar.
    const CSize size = FromQt(this->size().toSize());
    return {std::max(size.cx - MARGIN, static_cast<int>(textWidth())), size.cy};
}

std::optional<WebLink> CTextPage::LinkAt(CPoint point) const
{
    const QString address = documentLayout()->anchorAt(ToQt(point)).trimmed();
    if (address.isEmpty())
        return std::nullopt;
    if (address.compare("KeloEvent", Qt::CaseInsensitive) == 0) {
        const int place = documentLayout()->hitTest(ToQt(point), Qt::ExactHit);
        auto run = findBlock(place).begin();
        while (!run.fragment().contains(place))
            ++run;
        return WebLink{WebLink::Kind::Event, FromQt(run.fragment().text().simplified())};
    }
    if (address.startsWith('#'))
        return WebLink{WebLink::Kind::Place, FromQt(QUrl::fromPercentEncoding(address.mid(1).toUtf8()))};
    return WebLink{WebLink::Kind::Address, FromQt(baseUrl().resolved(QUrl(address)))};
}

int CTextPage::FindPlace(cstr name) const
{
    for (QTextBlock block = begin(); block.isValid(); block = block.next())
        for (const QTextLayout::FormatRange& run : block.textFormats())
            if (run.format.anchorNames().contains(ToQt(name)))
                return qRound(documentLayout()->blockBoundingRect(block).top());
    return 0;
}

void CTextPage::RecordTexts(CDC& dc, CSize offset) const
{
    CCanvas& canvas = CanvasAccess::Of(dc);
    for (QTextBlock block = begin(); block.isValid(); block = block.next())
        for (const auto& [start, length, format] : block.textFormats()) {
            const QPointF corner = documentLayout()->blockBoundingRect(block).topLeft();
            const QTextLine line = block.layout()->lineForTextPosition(start);
            const double left = line.cursorToX(start), right = line.cursorToX(start + length);
            const QRectF place(corner + QPointF(left, line.y()), QSizeF(right - left, line.height()));
            canvas.AddText({FromQt(block.text().mid(start, length)),
                            canvas.ToSurface(FromQt(place.toAlignedRect()) + offset),
                            ColorOf(format.foreground()).value_or(m_theme.ink)});
        }
}

void CTextPage::Draw(CDC& dc, const CRect& target, CPoint from) const
{
    dc.FillSolidRect(target, ColorOf(rootFrame()->frameFormat().background()).value_or(m_theme.ground));
    QPainter* const painter = CanvasAccess::Of(dc).BeginWithin(target);
    if (!painter)
        return;
    QAbstractTextDocumentLayout::PaintContext context;
    context.clip = ToQt(CRect(from, target.Size()));
    context.palette.setColor(QPalette::Text, ToQColor(m_theme.ink));
    context.palette.setColor(QPalette::WindowText, ToQColor(m_theme.line));  // of horizontal rules
    QTextCharFormat marked;
    marked.setBackground(ToQColor(m_theme.select));
    marked.setForeground(ToQColor(BlackOrWhiteOn(m_theme.select)));
    context.selections.append({m_selection, marked});
    painter->save();
    painter->setClipRect(ToQt(target), Qt::IntersectClip);
    painter->translate(target.left - from.x, target.top - from.y);
    painter->setRenderHint(QPainter::SmoothPixmapTransform);
    documentLayout()->draw(painter, context);
    painter->restore();
    if (CSurface::RecordsTexts())
        RecordTexts(dc, target.TopLeft() - from);
}

void CTextPage::Select(CPoint point, QTextCursor::MoveMode mode)
{
    m_selection.setPosition(documentLayout()->hitTest(ToQt(point), Qt::FuzzyHit), mode);
}

// Gives Qt a picture or style sheet of the page. Always returns something, or Qt would look for a file of that name.
QVariant CTextPage::loadResource(int type, const QUrl& url)
{
    if (m_source.parts.size() < MAX_PARTS && url.scheme().startsWith("http"))
        m_source.parts[url];  // null until it has been fetched
    const QByteArray part = url.scheme() == "data" ? QTextDocument().resource(UnknownResource, url).toByteArray()
                                                   : m_source.parts.value(url);
    if (type == StyleSheetResource)
        return ToQt(FromUtf8OrBig5(part.toStdString()));
    QPixmap picture = ReadPicture(part);
    if (picture.isNull()) {
        picture = QPixmap(1, 1);
        picture.fill(Qt::transparent);
    }
    if (!part.isEmpty())
        addResource(type, url, picture);  // otherwise Qt asks again each time that it draws the picture
    return picture;
}

void CTextPage::Parse()
{
    const auto [anchor, end] = std::pair(m_selection.anchor(), m_selection.position());
    setLayoutEnabled(false);
    setHtml(ForQt(m_source.html));
    m_selection.setPosition(std::min(anchor, characterCount() - 1));
    m_selection.setPosition(std::min(end, characterCount() - 1), QTextCursor::KeepAnchor);
    MakeTextsReadable();
    m_widePictures.clear();
    for (QTextBlock block = begin(); block.isValid(); block = block.next())
        for (const QTextLayout::FormatRange& run : block.textFormats()) {
            const QTextImageFormat picture = run.format.toImageFormat();
            if (picture.isValid())  // Qt itself asks for a picture with a given size only when it draws it
                resource(ImageResource, QUrl(picture.name()));
            if (picture.width() < 0)  // as Qt marks a width in per cent
                m_widePictures.push_back(block.position() + run.start);
        }
    // Qt measures all the rest of a word for each of its lines: minutes for a million letters. Chinese breaks anywhere.
    static const QRegularExpression endlessWord(R"((?<![^\s\x{4E00}-\x{9FFF}])[^\s\x{4E00}-\x{9FFF}]{5000})");
    if (toPlainText().contains(endlessWord)) {
        QTextOption option = defaultTextOption();
        option.setWrapMode(QTextOption::WrapAnywhere);
        setDefaultTextOption(option);
    }
    setLayoutEnabled(true);
    FitWidePictures();
}

// Gives the pictures a quarter of the page first: only then does the layout tell how much room the texts leave them.
void CTextPage::FitWidePictures()
{
    QTextCursor cursor(this);
    for (const bool isNarrow : {true, false}) {
        cursor.beginEditBlock();
        for (const int position : m_widePictures) {
            cursor.setPosition(position);
            cursor.setPosition(position + 1, QTextCursor::KeepAnchor);
            const QRectF room = documentLayout()->blockBoundingRect(cursor.block());
            QTextImageFormat format;
            format.setWidth(isNarrow ? std::max(textWidth() / 4, 1.0) : room.width());
            cursor.mergeCharFormat(format);
        }
        cursor.endEditBlock();
    }
}

// Changes text colours that can't be read on their background: many pages set only one of the two.
void CTextPage::MakeTextsReadable()
{
    QTextCursor cursor(this);
    cursor.beginEditBlock();
    for (QTextBlock block = begin(); block.isValid(); block = block.next())
        for (auto [start, length, format] : block.textFormats()) {
            const COLORREF ground = ColorOf(format.background()).value_or(GroundOf(block));
            if (ContrastRatio(ground, ColorOf(format.foreground()).value_or(m_theme.ink)) >= LEAST_CONTRAST)
                continue;
            format.setForeground(ToQColor(BlackOrWhiteOn(ground)));
            cursor.setPosition(block.position() + start);
            cursor.setPosition(block.position() + start + length, QTextCursor::KeepAnchor);
            cursor.setCharFormat(format);
        }
    cursor.endEditBlock();
}

COLORREF CTextPage::GroundOf(const QTextBlock& block) const
{
    std::optional<COLORREF> ground = ColorOf(block.blockFormat().background());
    for (const QTextFrame* frame = frameAt(block.position()); frame && !ground; frame = frame->parentFrame()) {
        if (const auto* table = qobject_cast<const QTextTable*>(frame))
            ground = ColorOf(table->cellAt(block.position()).format().background());
        if (!ground)
            ground = ColorOf(frame->frameFormat().background());
    }
    return ground.value_or(m_theme.ground);
}

CString WithNoticeAboutFields(cstr html, cstr notice)
{
    static const QRegularExpression field(R"((?i)<(select|textarea|input(?![^<>]{0,500}type\s*=\s*["']?hidden))\b)");
    return (ToQt(html).contains(field) ? "<p><b>" + EscapeHtml(notice) + "</b></p>" : "") + html;
}

Result<CString> HtmlOf(const WebReply& reply)
{
    const CString type = CString(reply.contentType).MakeLower();
    if (type.empty() || type.Contains("html"))
        return DecodeText(reply);
    if (type.starts_with("text/"))
        return CString("<p style='white-space: pre-wrap'>" + EscapeHtml(DecodeText(reply)) + "</p>");
    if (type.starts_with("image/"))
        return FromQt("<img src='data:;base64," + QByteArray::fromStdString(reply.body).toBase64() + "'>");
    return Error{0, reply.contentType};
}
