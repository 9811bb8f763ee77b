#pragma once

#include "frame/main/VelDockBarBase.h"

class CButton;
class CHtmlMessageWnd;

struct NoticeInfo {
    CString url;
    CString cookie;  // identifies this notice, as the next one may have the same address
    int height = 0;  // pixels of the notice; 0: the bar's own height
    int width = 0;
};

// The broker's notice after a login. The user can tick a box so as not to see the same notice again.
class CVelNoticeBar : public CVelDockBarBase {
public:
    CVelNoticeBar();
    ~CVelNoticeBar() override;

    BOOL Create(CWnd* frame);
    BOOL ShowNotice(const NoticeInfo& notice);  // shows the notice; FALSE: it is incomplete, or not wanted

private:
    void Arrange(const CRect& client) override;
    void OnDockFrameClose() override;

    NoticeInfo m_shown;
    const std::unique_ptr<CHtmlMessageWnd> m_page;
    const std::unique_ptr<CButton> m_notAgain;
};
