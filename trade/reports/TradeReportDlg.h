#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "trade/reports/TradeReportPane.h"
#include "ui/widgets/OwnerDrawCaptionDlg.h"

// The floating report bar. The user can pin it above all other windows. It never closes itself, but calls m_onClose.
class CTradeReportDlg : public COwnerDrawCaptionDlg {
public:
    explicit CTradeReportDlg(CTradeReportModeData& settings);

    BOOL Create(CWnd* owner);  // creates the window hidden
    CTradeReportPane& GetPane() { return m_pane; }

    // Loads the two sizes of the window: one for the wide layouts, and one for the tall layout.
    void LoadSize(const CRegConfig& config);
    void SaveSize(const CRegConfig& config);
    void Show();
    void Hide();

    std::function<void()> m_onClose;  // called at Esc, and for the close or minimise button
    // items for the menu of the title bar, set by the owner, who also gets their commands
    CMenu m_captionMenu;

protected:
    BOOL OnInitDialog() override;
    void OnOK() override {}
    void OnCancel() override { m_onClose(); }
    void OnPinClicked() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize(UINT type, int cx, int cy);
    void OnSysCommand(UINT id, LPARAM);
    void OnNcMouseMove(UINT hitTest, CPoint screen);
    void OnNcRButtonUp(UINT hitTest, CPoint screen);

    void SetTopmost(bool isTopmost);
    void RememberSize();
    void PlaceOnDesktop();
    CSize& GetSizeOfLayout();

    CTradeReportModeData& m_settings;
    CTradeReportPane m_pane;
    CToolTipCtrl m_pinTip;
    CSize m_wideSize;
    CSize m_tallSize;
};
