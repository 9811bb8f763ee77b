/*
 * Declares a pane that owns one store of signals, m_signals, and three views on it: a table, a
 * ticker and a row of tabs. The views hold references to the store instead of copies, so a change
 * in the store is there for each of them to read at their next access. Window messages come in
 * through s_messages, and small handlers pass them on to the store, to the grid or to shared
 * helpers for symbols. The symbol of the last context menu stays in m_menuSymbol, from where the
 * menu commands take it.
 */
#pragma once

#include "news/ticker/TickerPaneWnd.h"
#include "panekit/framework/SymbolMenu.h"
#include "panes/signals/MarqSignal.h"
#include "panes/signals/SignalScrollGrid.h"
#include "panes/signals/SignalTab.h"
#include "ui/widgets/Buttons.h"
#include "ui/widgets/PlainControls.h"

// An arrow button that scrolls hidden columns into view.
class CSignalShiftButton : public CXTButton {
public:
    void DrawItem(DRAWITEMSTRUCT* item) override;
};

// The screening pane: symbols that meet the conditions of chosen alert lists, as a table with a tab for each list, or
// as a ticker. It keeps the focus, and passes keys on to the table.
class CSignalPaneWnd : public CTickerPaneWnd {
public:
    static constexpr UINT ID_GRID = 9180, ID_TICKER = 9181, ID_TABS = 9182, ID_SCROLL_BAR = 9183, ID_LATEST = 9184;
    static constexpr UINT ID_SHIFT_LEFT = 1101, ID_SHIFT_RIGHT = 1102;
    static constexpr UINT ID_AUTO_WIDTHS = 9174, ID_SIGNAL_SETTINGS = 7108;

    CSignalPaneWnd();

    const CSignalUIDataManager& GetSignals() const { return m_signals; }

    void InitialUpdate() override;
    void SetTabActive(BOOL active) override;
    void ApplyModeData(CModeData* edited) override;
    void OnFontChanged() override;
    void OnColorSetChanged() override;
    // Both conditions must hold: with m_showDB off, the settings stay closed even if the caller
    // says that there are some.
    BOOL CanOpenSettings(BOOL hasSettings) const override { return hasSettings && Settings().m_showDB; }
    BOOL GetSymbol(CString& id) const override;  // the symbol that the last context menu was opened for
    BOOL WantsToolKeys(MSG* message) override;
    std::unique_ptr<PrintedTable> PreparePrint() override;

protected:
    TickerParts GetTickerParts() override;
    CString GetHeaderText() const override;
    void LayoutChildren() override;
    BOOL OnListSync(const CListID& list, cstr extra) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT_PTR ROTATION_TIMER = 4;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnDestroy();
    void OnTimer(UINT_PTR id);
    void OnKeyDown(UINT key);
    void OnVScroll(UINT code, UINT position);
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void OnQuoteEvent(int event);
    // The request goes on to the adapter that the managers share, and it names no pane or list, so
    // it is not limited to the lists of this pane.
    void OnRefresh() { m_signals.RequestResubscribe(); }
    void OnListsChanged();
    void OnTabChanged();
    void OnRotationToggled();
    void OnScrolled();
    void OnRowClicked(NMHDR* notice, LRESULT* result);
    void OnColumnSized(NMHDR* notice, LRESULT* result);
    void OnBorderDoubleClicked(NMHDR* notice, LRESULT* result);
    // The grid counts its items from the newest, so item 0 is the latest signal.
    void OnLatest() { m_grid.ScrollTo(0); }
    void OnShiftColumns(UINT command);
    void OnSignalSettings();
    void OnUpdateSignalSettings(CCmdUI* item);
    void OnAutoWidths();
    void OnAddToList() { AddSymbolsToList(*this, m_menuSymbol); }
    void OnSetAlert() { SetUpAlert(*this, m_menuSymbol); }

    CSignalModeData& Settings() const { return GetSettings<CSignalModeData>(); }
    void ReloadSignals();
    void OnSignalsChanged();
    void ShowTab();
    void StoreWidths();
    void ApplyRotation();
    bool IsBare() const;

    // This must stay above the grid, the ticker and the tabs. Members are constructed in the order
    // of their declaration and destroyed in reverse, so the references that the views take here
    // stay valid for the whole life of the views.
    CSignalUIDataManager m_signals;
    CSignalScrollGrid m_grid{m_signals};
    CMarqSignal m_ticker{m_signals};
    CSignalTab m_tabs{m_signals};
    CFlatScrollbar m_scrollBar;
    CVELIconButton m_latestButton;
    CSignalShiftButton m_shiftLeft;
    CSignalShiftButton m_shiftRight;
    CVELToolTip m_tips;
    CString m_menuSymbol;
    bool m_hasTitle = false;
};
