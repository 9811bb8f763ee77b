#pragma once

#include "news/text/NewsHtml.h"
#include "ui/style/FontSize.h"
#include "ui/widgets/Buttons.h"
#include "ui/widgets/PlainControls.h"

// The text of a headline in a news pane, below a title bar with buttons to mail, pin and close it.
class CNewsDetailWnd : public CWnd {
public:
    static constexpr UINT ID_CLOSE = 9077;  // comes to the parent as a command

    BOOL Create(CWnd* parent, UINT id);
    void SetFonts(const CFontSize& fonts);
    void SetFocusMark(bool hasFocus);

    void ShowNews(NewsItemPtr item);
    // a pinned text stays while the user moves through the list
    bool IsPinned() const { return m_pin.GetCheck() == BST_CHECKED; }
    CNewsHtml& GetPage() { return m_page; }
    int GetMinHeight() const;  // the height of the title bar
    bool CopySelection();      // copies the selected text; false: nothing is selected

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnPaint();
    void OnSize();
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void OnClose() { GetParent()->SendMessage(WM_COMMAND, ID_CLOSE); }
    void OnPin() { m_pin.SetCheck(!IsPinned()); }
    void OnMail() { m_page.Mail(); }
    void OnCopy();
    void OnSelectAll() { m_page.SelectAll(); }
    void ApplyLook();

    CRect GetTitleRect() const;

    CFontSize m_fonts;
    bool m_hasFocusMark = false;
    CNewsHtml m_page;
    CVELIconButton m_mail;
    CVELIconButton m_pin;
    CVELIconButton m_close;
    CVELToolTip m_tips;
};
