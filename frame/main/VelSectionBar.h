#pragma once

#include "frame/main/VelDockBarBase.h"

class CHtmlViewWnd;

// The content server's page on what brokers bought and sold in a span of days.
class CVelSectionBar : public CVelDockBarBase {
public:
    static CString MakeSectionUrl(cstr symbol, cstr firstDate, cstr lastDate);

    CVelSectionBar();
    ~CVelSectionBar() override;

    BOOL Create(CWnd* frame);
    void OpenSection(cstr symbol, cstr firstDate, cstr lastDate);  // yyyy-mm-dd
    void ApplyCss();                                               // takes the frame's colour style

private:
    void Arrange(const CRect& client) override;
    void OnDockFrameClose() override;

    const std::unique_ptr<CHtmlViewWnd> m_page;
};
