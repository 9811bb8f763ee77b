#pragma once

#include "platform/drawing/Theme.h"
#include "platform/drawing/internal/QtBridge.h"
#include "platform/web/WebViewHost.h"

#include <QTextCursor>
#include <QTextDocument>
#include <QTextDocumentFragment>

// PageSource: all that a web page is made from.
struct PageSource {
    QString html;
    QUrl url = {};
    QMap<QUrl, QByteArray> parts = {};  // pictures and style sheets, by their addresses; null: not fetched yet
};

// CTextPage: a web page as rich text. It reads no file and asks no server: pictures and style sheets are handed to it.
// Qt can take forever to read, lay out or paint a page, so velPageTrial tries first whatever comes from other servers.
class CTextPage : private QTextDocument {
public:
    explicit CTextPage(PageSource source = {});
    const PageSource& GetSource() const { return m_source; }
    void AddParts(const QMap<QUrl, QByteArray>& parts) { m_source.parts.insert(parts); }

    // Sets font and colours, and lays the page out with all its parts. Until then the page is empty.
    void SetLook(const CFont& font, const Theme& theme, cstr styleSheet);
    void SetWidth(int width);
    int CutIntoSheets(int height);  // lays the page out on sheets of this height, and returns how many there are

    bool FollowsStyle() const;  // true: the page has a light and a dark version

    // All positions below are pixels from the page's top left corner.
    CString GetTitle() const { return FromQt(metaInformation(DocumentTitle).simplified()); }
    CSize GetSize() const;
    std::optional<WebLink> LinkAt(CPoint point) const;
    int FindPlace(cstr name) const;  // returns how far down a named place of the page is; 0: there is no such place
    using QTextDocument::characterCount;
    void Draw(CDC& dc, const CRect& target, CPoint from) const;

    void Select(CPoint point, QTextCursor::MoveMode mode);  // MoveAnchor: marks text from there; KeepAnchor: to there
    void SelectAll() { m_selection.select(QTextCursor::Document); }
    CString GetSelectedText() const { return FromQt(m_selection.selection().toPlainText()); }

private:
    QVariant loadResource(int type, const QUrl& url) override;

    void Parse();
    void MakeTextsReadable();
    void FitWidePictures();
    COLORREF GroundOf(const QTextBlock& block) const;
    void RecordTexts(CDC& dc, CSize offset) const;  // for tests; of a text that is wrapped, the first line

    PageSource m_source;
    Theme m_theme = GetTheme();
    QTextCursor m_selection{this};
    std::vector<int> m_widePictures;  // positions of the pictures that take the whole width
};

// Begins a page that has entry fields with a notice, because rich text can't show fields.
CString WithNoticeAboutFields(cstr html, cstr notice);
// Makes HTML of a server's answer: HTML in any of our encodings, a plain text or a picture.
Result<CString> HtmlOf(const WebReply& reply);
