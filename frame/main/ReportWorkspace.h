#pragma once

#include "platform/menus/Menu.h"
#include "platform/windows/CmdTarget.h"

class CMainFrame;

// The work-space for a user of the order router, with the orders, holdings and accounts of his customers. In place of
// the menus it has a bar with the names of the reports, and it has colours of its own.
class CReportWorkspace : public CCmdTarget {
public:
    static constexpr int WORKSPACE = 2;

    explicit CReportWorkspace(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    void LoadState();
    void SaveState() const;

    void FillBar();           // fills the report bar for the user who is logged in now
    static CMenu MakeMenu();  // the reports as a menu, grouped under the headings of the configuration
    void OnShown(bool isShown);

    // Returns the page that shows the report `url`, which is "module://" and the report's kind. Empty for all other
    // addresses.
    static CString GetPageOf(cstr url);
    static CString GetFirstReport();
    bool OpenByNumber(int typed);  // opens the report with this number in its name, such as 981; false: there is none

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnShow();
    void OnReport(UINT command);
    void OnUpdateReport(CCmdUI* item);
    void OnColors(UINT command);
    void OnUpdateColors(CCmdUI* item);
    void OnNextReport();
    void OnNextTab();
    void OnUpdateKey(CCmdUI* item);
    void OnSymbolTrend();

    std::optional<int> GetShownStyle() const;

    CMainFrame& m_frame;
    bool m_isWhite = false;
    bool m_isShown = false;
    UINT m_lastReport = 0;
};
