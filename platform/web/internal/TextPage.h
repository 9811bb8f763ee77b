#pragma once

#include "platform/drawing/Theme.h"
#include "platform/web/WebViewHost.h"

#include <QImage>
#include <QTextCursor>
#include <QTextDocument>
#include <map>

// CTextPage: a web page as rich text. It reads no file and asks no server: pictures and style sheets are handed to it.
class CTextPage : private QTextDocument {
public:
    CTextPage(cstr html, cstr url);
    std::unique_ptr<CTextPage> Copy() const;  // the copy has no look yet

    // Sets font and colours, and lays the page out. Until then the page is empty.
    void SetLook(const CFont& font, const Theme& theme, cstr styleSheet);
    bool IsTooHardToLayOut() const { return m_isTooHardToLayOut; }  // true: this would take minutes; the page is empty
    bool HasLook() const { return m_theme.has_value(); }
    void SetWidth(int width);

    // TakeMissingParts returns the addresses of pictures and style sheets that the page still needs; AddParts hands
    // their bytes to it.
    std::vector<CString> TakeMissingParts() { return std::exchange(m_missing, {}); }
    void AddParts(const std::map<CString, std::string>& parts);

    bool FollowsStyle() const { return m_followsStyle; }  // true: the page has a light and a dark version

    // All positions below are pixels from the page's top left corner.
    CString GetTitle() const;
    CSize GetSize() const;
    std::optional<WebLink> LinkAt(CPoint point) const;
    int FindPlace(cstr name) const;  // returns how far down a named place of the page is; 0: there is no such place
    struct Line {
        int top, bottom;
    };
    std::vector<Line> GetLines() const;  // all lines of text, by their top
    bool IsTooLongForPaper() const;      // true: laying the page out would hold up the program
    void Draw(CDC& dc, const CRect& target, CPoint from) const;

    void Select(CPoint from, CPoint to);  // selects the text between two points; nothing if they are equal
    void SelectAll() { m_selection.select(QTextCursor::Document); }
    CString GetSelectedText() const;

private:
    struct Part {
        std::string bytes;
        std::optional<QImage> picture;  // the picture that `bytes` contain, decoded when it is first needed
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
    bool m_isTooHardToLayOut = false;
    std::optional<Theme> m_theme;
    QTextCursor m_selection;
    std::map<CString, Part> m_parts;  // pictures and style sheets; the key is their address
    std::vector<CString> m_missing;
    std::vector<int> m_widePictures;  // positions of the pictures that take the whole width
    qint64 m_pixelsLeft;
};

// The whole address of a link in the page `base`, percent-encoded.
CString ResolveUrl(cstr base, cstr reference);
// True for HTML with so many nested tags, or such wide cells, that Qt would take minutes to read it.
bool IsTooHardToRead(cstr html);
// Puts a notice before the first entry field of a page, because rich text can't show fields.
CString WithNoticeAboutFields(cstr html, cstr notice);
// Removes the style element with the client's colours, which a script has put into the page.
CString WithoutStyleOfScripts(cstr html);
CString EscapeHtml(cstr text);
// Makes HTML of a server's answer: HTML in any of our encodings, a plain text or a picture.
Result<CString> HtmlOf(const WebReply& reply);
