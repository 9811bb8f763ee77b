#pragma once

#include "panekit/framework/PaneWnd.h"

class CPageViewWnd;
class CQuickReportModeData;

// The trade query pane. It contains one trade view, which its layout names.
class CQuickReportPaneWnd : public CPaneWnd {
public:
    static constexpr UINT WM_MAIN_FRAME_KNOWN = WM_USER + 480;  // sent to the view; wParam: the frame's window handle
    // Sent by the order form to store its kind of trade; wParam: a TRADE_TYPE.
    static constexpr UINT WM_DEAL_TYPE_CHOSEN = WM_USER + 482;

    CWnd* GetView() const { return m_view.get(); }  // null if there is no view

    void InitialUpdate() override;
    void SetTabActive(BOOL active) override;
    void OnViewVisible(BOOL shown) override;
    void ApplyModeData(CModeData* edited) override;
    void GetDefaultTitle(CString& title, BOOL longForm) const override;
    void AdjustContextMenu(CMenu* menu) override;
    std::unique_ptr<PrintedTable> PreparePrint() override;

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void PaintBackground(CDC* dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize(UINT type, int cx, int cy);
    void OnSetFocus();
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void OnLoginEvent(WPARAM kind, LPARAM record);
    LRESULT OnTradeFrame(WPARAM code, LPARAM record);
    void OnDealTypeChosen(WPARAM dealType, LPARAM);
    LRESULT OnSymbolToFollow(WPARAM symbol, LPARAM by);
    void OnSafetySettings();
    void OnSyncType(UINT command);
    void OnUpdateSyncType(CCmdUI* item);

    CQuickReportModeData& Settings() const;
    bool ShowsOrderEntry() const;
    void RebuildViews();
    void AskViewToQuery();
    LRESULT TellMainFrame(int code, LPARAM record);

    std::unique_ptr<CWnd> m_view;
    bool m_knowsAccounts = false;
};

// Returns the page's first pane that contains an order form; null if there is none.
CQuickReportPaneWnd* FindQuickReportPane(CPageViewWnd& page, bool bringsUpItsTab);
