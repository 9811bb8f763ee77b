#pragma once

#include "platform/dialogs/XTResizeDialog.h"
#include "ui/html/HtmlMessageWnd.h"

// A dialog with an HTML message, which replaces control 235 and grows with the dialog. The other controls stay at the
// bottom right.
class CHtmlMessageDlg : public CXTResizeDialog {
public:
    using CXTResizeDialog::CXTResizeDialog;

    // Call these before the dialog is shown. If both a text and an address are set, the text is shown. If width or
    // height is 0, the template's size stays.
    void SetCaption(cstr caption) { m_caption = caption; }
    void SetHtmlText(cstr html) { m_html = html; }
    void SetHtmlUrl(cstr url) { m_url = url; }
    void SetSize(int width, int height) { m_size = {width, height}; }

protected:
    BOOL OnInitDialog() override;

private:
    CString m_caption;
    CString m_html;
    CString m_url;
    CSize m_size;
    CHtmlMessageWnd m_message;
};
