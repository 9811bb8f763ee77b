#pragma once

#include "platform/drawing/Theme.h"
#include "platform/web/WebViewHost.h"

#include <QImage>
#include <QTextCursor>
#include <QTextDocument>
#include <map>

// CTextPage: a page as rich text. It reads no file and asks no server: pictures and style sheets are handed to it.
class CTextPage : private QTextDocument {
public:
    CTextPage(cstr html, cstr url);

    // The page is empty until it has a look.
    void SetLook(const CFont& font, const Theme& theme, cstr styleSheet);
    bool HasLook() const { return m_theme.has_value(); }
    void SetWidth(int width);

    // The addresses of the parts that were not asked for yet, and their bytes.
    std::vector<CString> TakeMissingParts() { return std::exchange(m_missing, {}); }
    void AddParts(const std::map<CString, std::string>& parts);

    bool FollowsStyle() const { return m_followsStyle; }  // the page says that it can be light and dark

    // Points count from the page's top left corner.
    CString GetTitle() const;
    CSize GetSize() const;
    std::optional<WebLink> LinkAt(CPoint point) const;
    int FindPlace(cstr name) const;    // 0 for an unknown one
    int TopOfLineAcross(int y) const;  // y itself where it cuts no line
    void Draw(CDC& dc, const CRect& target, CPoint from) const;

    void Select(CPoint from, CPoint to);  // nothing between equal points
    void SelectAll() { m_selection.select(QTextCursor::Document); }
    CString GetSelectedText() const;

private:
    struct Part {
        std::string bytes;
        std::optional<QImage> picture;  // decoded at the first use
    };

    QVariant loadResource(int type, const QUrl& name) override;
    Part* FindPart(const QUrl& name);
    QImage PictureOf(Part& part);

    void Parse();
    void MakeTextsReadable();
    void FitWidePictures();
    double GetWidthBeside(int position) const;
    COLORREF GetGround() const;
    COLORREF GroundOf(const QTextBlock& block) const;
    void RecordTexts(CDC& dc, const CRect& target, CPoint from) const;

    QString m_html;
    CString m_url;
    bool m_followsStyle;
    std::optional<Theme> m_theme;
    QTextCursor m_selection;
    std::map<CString, Part> m_parts;  // by address
    std::vector<CString> m_missing;
    std::vector<int> m_widePictures;  // the positions of those that take the whole width
    qint64 m_pixelsLeft;
};

// The whole address, percent-encoded.
CString ResolveUrl(cstr base, cstr reference);
// Laying such a text out would hold the program up for minutes.
bool IsNestedTooDeeply(cstr html);
// Rich text has no fields to fill in. Puts the notice before the first one.
CString WithNoticeAboutFields(cstr html, cstr notice);
// Removes the client's colours, which a page's script has put in.
CString WithoutStyleOfScripts(cstr html);
CString EscapeHtml(cstr text);
// Makes an HTML text of an answer: HTML in any of our encodings, a plain text or a picture.
Result<CString> HtmlOf(const WebReply& reply);
