#pragma once

#include "platform/dialogs/XTResizeDialog.h"
#include "ui/html/HtmlMessageWnd.h"

// A warning or an announcement: an HTML message, which replaces control 235 of the template and grows with the dialog.
// The other controls stay at the bottom right. IDOK: the user has chosen "yes", or the only button.
class CAnnounceDlg : public CXTResizeDialog {
public:
    static constexpr UINT IDD_ANNOUNCE = 242;
    enum class Buttons { Close, YesNo };

    // If width or height is 0, the template's size stays.
    explicit CAnnounceDlg(CWnd* parent = nullptr, int width = 0, int height = 0, UINT templateId = IDD_ANNOUNCE);

    // Settings of the dialog, to be made before it is shown. If both a text and an address are set, the text is shown.
    void SetTitle(cstr title) { m_title = title; }
    void SetHtmlText(cstr html) { m_html = html; }
    void SetHtmlUrl(cstr url) { m_url = url; }
    void SetButtonMode(Buttons buttons) { m_buttons = buttons; }
    void SetCloseTextId(UINT id) { m_closeTextId = id; }
    void SetBringToTop(bool on) { m_comesToTop = on; }

protected:
    BOOL OnInitDialog() override;

private:
    const CSize m_size;
    CString m_title, m_html, m_url;
    Buttons m_buttons = Buttons::YesNo;
    UINT m_closeTextId = 43704;  // 關閉(&C)
    bool m_comesToTop = false;
    CHtmlMessageWnd m_message;
};
