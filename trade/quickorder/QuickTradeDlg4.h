#pragma once

#include "trade/quickorder/QuickTradeWnd4.h"
#include "ui/widgets/TopMostDlg.h"

// A floating quick order window, with buttons for settings, help and staying on top in its caption.
class CQuickTradeDlg4 : public CTopMostDlg {
public:
    static constexpr UINT ID_SETTINGS = 1101, ID_HELP_TEXT = 1102;

    struct Keeper {
        virtual void OnQuickTradeSettingsChanged(const CQTModeData4& settings) = 0;
        virtual void OnQuickTradeMoved() = 0;
        virtual void OnQuickTradeClosed() = 0;  // called when the window has been closed; the object still exists

    protected:
        ~Keeper() = default;
    };

    // Shows the broker's warning of the risks. False: the user has declined it.
    static bool ShowMsg(CWnd& parent, bool hasKeyOrders);

    CQuickTradeDlg4(int number, CQTModeData4& settings, CTaskMgr& touchOrders, Keeper& keeper);
    ~CQuickTradeDlg4() override { DestroyWindow(); }

    // Opens the window at its last place, or on the screen of `over` the first time.
    bool Open(CWnd* owner, const CRect& over, std::span<CQuickTradeDlg4* const> others);
    bool AcceptOrder(const COrder& order);  // takes over the order's symbol
    void ApplySharedSettings();
    std::chrono::steady_clock::time_point GetClosedAt() const { return m_closedAt; }

    BOOL PreTranslateMessage(MSG* message) override;
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    void OnOK() override {}
    void OnCancel() override {}
    void DrawTitleBarDetail(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    using Clock = std::chrono::steady_clock;

    // Messages
    void OnExitSizeMove();
    void OnSize(UINT type, int cx, int cy);
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    void OnActivate(UINT state, CWnd* other, BOOL isMinimized);
    int OnMouseActivate(CWnd* topLevel, UINT hitTest, UINT message);
    void OnNcLButtonDown(UINT hitTest, CPoint screen);
    void OnClose();
    void OnDestroy();
    void OnContextMenu(CWnd* clicked, CPoint screen);
    void OnBtFuncSet();
    void OnHelpText();

    void StoreState();                        // stores the window's state in the settings
    CRect GetCaptionButton(int index) const;  // button `index`, counted from the pin to the left; in window coordinates
    CRect FindPlace(const CRect& over, std::span<CQuickTradeDlg4* const> others) const;
    CSize GetUsualSize() const;
    // returns the window's width for a percentage of the usual one, but at least what the quick bar needs
    int GetWidth(int percentOfUsual) const;

    const int m_number;  // number of the window, from 1
    CQTModeData4& m_settings;
    Keeper& m_keeper;
    CString m_title;
    // If the window is active again before this time, the ladder still reacts to keys.
    Clock::time_point m_keysKeptUntil;
    Clock::time_point m_closedAt;
    CQuickTradeWnd4 m_body;
};
