#pragma once

#include "ui/html/HtmlMessageDlg.h"

// A warning or an announcement. IDOK: the user has chosen "yes", or the only button.
class CAnnounceDlg : public CHtmlMessageDlg {
public:
    enum class Buttons { Close, YesNo };

    explicit CAnnounceDlg(CWnd* parent = nullptr, int width = 0, int height = 0);

    // Settings of the dialog, to be made before it is shown.
    void SetTitle(cstr title) { SetCaption(title); }
    void SetButtonMode(Buttons buttons) { m_buttons = buttons; }
    void SetCloseTextId(UINT id) { m_closeTextId = id; }
    void SetBringToTop(bool on) { m_comesToTop = on; }

protected:
    BOOL OnInitDialog() override;

private:
    Buttons m_buttons = Buttons::YesNo;
    UINT m_closeTextId;
    bool m_comesToTop = false;
};
