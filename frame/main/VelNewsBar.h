/*
 * Declares the news window, a page under a row of buttons that share one numbering.
 */
#pragma once

#include "frame/main/VelDockBarBase.h"
#include "news/text/NewsHtml.h"
#include "platform/controls/XTButton.h"

// The floating window in which the text of a headline is read, saved, printed or mailed.
class CVelNewsBar : public CVelDockBarBase {
public:
    BOOL Create(CWnd* frame);
    void SetNewsItem(NewsItemPtr item);

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // The order counts: captions and icons are found by the offset from Save, and one handler
    // takes LargerFont to DefaultFont as a range.
    enum : UINT { Save = 9590, Print, Mail, LargerFont, SmallerFont, DefaultFont, Close };

    // Messages
    BOOL OnEraseBkgnd(CDC* dc);
    void OnSave();
    void OnPrint();
    void OnMail() { m_page.Mail(); }
    void OnFontSize(UINT command);
    void OnCloseButton() { SendMessage(WM_CLOSE); }

    void Arrange(const CRect& client) override;
    int GetButtonWidth() const;
    void ApplyLook();

    CNewsHtml m_page;
    // Sized by the enum: 9596 - 9590 + 1 = 7.
    std::array<CXTButton, Close - Save + 1> m_buttons;
};
