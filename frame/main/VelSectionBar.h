#pragma once

#include "ui/html/VELHtmlCtrl.h"

// Floats over a main frame with the content server's page on what brokers bought and sold in a span of days.
class CVelSectionBar : public CWnd {
public:
    static CString MakeSectionUrl(cstr symbol, cstr firstDate, cstr lastDate);

    BOOL Create(CWnd* frame);                                      // hidden
    void OpenSection(cstr symbol, cstr firstDate, cstr lastDate);  // yyyy-mm-dd
    void ApplyCss();                                               // takes the frame's colour style

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize();
    void OnClose();

    void ShowOverFrame();
    void ShowTitleOfPage();

    CVELHtmlCtrl m_page;
};
