/*
 * Shows a text page as preformatted HTML in a child window. CTextViewWnd obtains the page and
 * calls Redisplay; printing is left to the HTML view.
 */
#include "app/commands/PageCommands.h"
#include "panes/textpages/TextViewWnd.h"
#include "platform/core/Encoding.h"
#include "platform/drawing/Font.h"
#include "web/HtmlViewWnd.h"

namespace {

constexpr UINT IDC_PAGE = 6501;

class CFixViewWnd : public CTextViewWnd {
    BOOL CanPrint(UINT command) const override { return m_page.CanPrint(command); }
    BOOL PrintItself(UINT command) override { return m_page.PrintItself(command); }
    // InitialUpdate calls this before it subscribes, so m_page exists by the first Redisplay.
    void CreateContent() override { m_page.CreateIn(*this, IDC_PAGE); }

    void Redisplay() override
    {
        const std::optional<FixPage> page = GetPage();
        if (!page)
            return m_page.ShowNotice(IDS_NO_TEXT_PAGE);
        // Read before ShowHtml replaces the content and restored afterwards, so that an update
        // from the quote service does not move the text under the reader.
        const CPoint scrolled = m_page.GetHtmlCtrl().GetScrollPosition();
        // The columns line up only in a font whose Chinese characters are exactly twice as wide as others.
        m_page.ShowHtml(fmt::format("<pre style=\"font-family: '{}'\">{}</pre>", FACE_FIGURES,
                                    EscapeHtml(Join(page->lines, "\n"))));
        m_page.GetHtmlCtrl().ScrollTo(scrolled);
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnSize() { m_page.MoveWindow(GetClientRect()); }

    CHtmlViewWnd m_page;
};

const MessageMap CFixViewWnd::s_messages{&CTextViewWnd::s_messages, {{WM_SIZE, &CFixViewWnd::OnSize}}};

using CFixViewExWnd = CFixViewWnd;

// Both entries use the same class, since CFixViewExWnd is just another name for it; they differ
// only in their number.
const ModuleView<CFixViewWnd> fixView{2};
const ModuleView<CFixViewExWnd> secondFixView{22};

}  // namespace
