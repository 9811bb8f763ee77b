#pragma once

#include "platform/dialogs/XTResizeDialog.h"
#include "ui/html/HtmlMessageWnd.h"

// A dialog around a message. The message takes the place of control 235 and the spare room; the other controls keep
// to the bottom right corner.
class CHtmlMessageDlg : public CXTResizeDialog {
public:
    using CXTResizeDialog::CXTResizeDialog;

    // Call before the dialog is shown. The text wins over the address; a size with a 0 leaves the template's.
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
