#pragma once

#include "frame/main/VelDockBarBase.h"

class CHtmlViewWnd;

// Shows the content server's page on what each broker bought and sold during some days.
class CVelSectionBar : public CVelDockBarBase {
public:
    static CString MakeSectionUrl(cstr symbol, cstr firstDate, cstr lastDate);

    CVelSectionBar();
    ~CVelSectionBar() override;

    BOOL Create(CWnd* frame);
    // Shows the page for the symbol and the days from firstDate to lastDate, written yyyy-mm-dd.
    void OpenSection(cstr symbol, cstr firstDate, cstr lastDate);
    void ApplyCss();  // takes the frame's colour style

private:
    void Arrange(const CRect& client) override;
    void OnDockFrameClose() override;

    const std::unique_ptr<CHtmlViewWnd> m_page;
};
