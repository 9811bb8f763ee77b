/*
 * Declares the pane's window with the state its handlers share: the open list, the buffer of new
 * trades, three flags for their timing, and the three views. The settings decide through
 * ShowsMatches and ShowsTicker which view is in use, and the handlers ask these two instead of
 * keeping the answer.
 */
#pragma once

#include "market/StockList.h"
#include "news/ticker/TickerPaneWnd.h"
#include "panekit/framework/SymbolMenu.h"
#include "panes/monitor/DUZModeData.h"
#include "panes/monitor/alerts/AlertPanel.h"
#include "panes/monitor/matches/DUZMatchGrids.h"
#include "panes/monitor/matches/MarqueeMatch.h"

// The monitor pane: the day's alerts, or the trades of a symbol list as they come, in grids or as a ticker.
class DUZPaneWnd : public CTickerPaneWnd {
public:
    DUZPaneWnd();

    void InitialUpdate() override;
    void ApplyModeData(CModeData* edited) override;
    // Goes through ShowSettings because the font is part of the settings that the views take over.
    void OnFontChanged() override { ShowSettings(); }
    CStockList* GetStockList() const override { return m_list.get(); }
    BOOL GetSymbol(CString& id) const override;                // the symbol that the last context menu was opened for
    BOOL AcceptsSymbol(cstr) const override { return FALSE; }  // a symbol that the user enters opens a page of its own
    void GetDefaultTitle(CString& title, BOOL longForm) const override;
    std::unique_ptr<PrintedTable> PreparePrint() override;
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    TickerParts GetTickerParts() override;
    CString GetHeaderText() const override;
    void LayoutChildren() override;
    BOOL OnListSync(const CListID& list, cstr extra) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT_PTR TAKE_TIMER = 1;
    static constexpr UINT ID_TICKER = 9031, ID_MATCHES = 9038, ID_ALERTS = 9039;
    // The five numbers must stay consecutive and match DUZModeData::MAX_GRIDS, since the count is
    // calculated from the command.
    static constexpr UINT ID_ONE_GRID = 9003, ID_FIVE_GRIDS = 9007;
    static constexpr UINT ID_FIT_COLUMNS = 8007, ID_ADD_SHOWN_SYMBOLS = 9294;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnLoginEvent();
    void OnRefresh();
    void OnKeyDown(UINT key);
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void OnGridCount(UINT command);
    void OnFitColumns() { m_alerts.ForgetColumnWidths(); }
    void OnAddShownSymbols() { AddSymbolsToList(*this, Join(GetShownSymbols(), ",")); }
    void OnAddMenuSymbol() { AddSymbolsToList(*this, m_menuSymbol); }
    void OnSetAlert() { SetUpAlert(*this, m_menuSymbol); }
    void OnUpdateCommand(CCmdUI* item);

    // Gives write access even in const methods, so a change made through it must be followed by
    // SetPageModified where the page has to notice.
    DUZModeData& Settings() const { return GetSettings<DUZModeData>(); }
    bool ShowsMatches() const;
    bool ShowsTicker() const { return ShowsMatches() && Settings().m_matchForm != DUZModeData::Grids; }
    CString GetKindText() const;
    CString GetSymbolAt(CPoint screenPoint) const;
    std::vector<CString> GetShownSymbols() const;

    void OpenList();
    void ReopenListIfChanged();
    void ShowSettings();
    void FollowMatches(bool isWanted);
    void TakeMatches();

    // Must stay above m_incoming: members are destroyed from the last to the first, so the buffer
    // goes before the list it points to.
    std::unique_ptr<CStockList> m_list;
    CMatchGridNotifyBuffer m_incoming;
    bool m_isFollowing = false;
    // True from the first new trade until TakeMatches runs.
    bool m_isTakeDue = false;
    bool m_isMenuOpen = false;  // while a menu is open, new trades wait
    CString m_menuSymbol;

    CMarqueeMatch m_ticker;
    DUZMatchGrids m_matches;
    CAlertPanel m_alerts;
};
