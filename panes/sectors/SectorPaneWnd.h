#pragma once

#include "panekit/framework/SymbolMenu.h"
#include "panes/breadth/MarketPaneWnd.h"
#include "panes/sectors/SectorChart.h"
#include "panes/sectors/SectorDynamic.h"
#include "panes/sectors/SectorGrid.h"
#include "panes/sectors/SectorIdxInfo.h"

// The money-flow pane: a market's sectors as table and bars; at their right the members of the chosen sector, the
// peers of the chosen member, and bubbles. It keeps the focus, and sends keys to the part that was clicked last.
class CSectorPaneWnd : public CMarketPaneWnd {
public:
    static constexpr UINT ID_MEMBERS = 8029, ID_PEERS = 8030, ID_BUBBLES = 8031;
    static constexpr UINT ID_CHART = 8420, ID_SECTORS = 8421, ID_TABS = 8426;
    static constexpr UINT ID_SHOW_HEADER = 7503, ID_SHOW_TRIANGLES = 7505, ID_SHOW_SUTTLE = 7506;

    CSectorPaneWnd();

    // Called by the parts of the pane
    CSectorModeData& Settings() const { return GetSettings<CSectorModeData>(); }
    CSectorGrid& GetGrid() { return m_grid; }
    CString GetRowDisplayName(int row) const;
    const CStockKey* GetReferenceKey() const;
    // true if there are values for `field`; shares need the market's index, which may arrive late
    bool CanShow(int field) const;
    std::optional<double> GetChartValue(const CStockKey* sector) const;
    double GetLargestChartValue() const;  // the largest value in the chart, without its sign

    void StepChart(int step);
    void OnActiveSymbolChanged(SectorView view);
    void OnRowsReordered();
    bool IsWaitingForMembers() const { return m_members.IsWaiting(); }
    void OnDynamicSymbolClick(cstr id) { m_members.SelectSymbol(id); }

    // Overrides of CPaneWnd
    void ApplyModeData(CModeData* edited) override;
    void OnFontChanged() override { Resubscribe(); }
    // GetSymbol returns the symbol of the last context menu. Once the user has chosen another row, it returns the
    // chosen sector.
    BOOL GetSymbol(CString& id) const override;
    void GetDefaultTitle(CString& title, BOOL longForm) const override;
    std::unique_ptr<PrintedTable> PreparePrint() override;
    BOOL WantsToolKeys(MSG* message) override;
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void CreateChildren() override;
    void Subscribe() override;
    void Unsubscribe() override;
    void OnMarketEvent(int event, const NyDNotify& notice, bool isMine) override;
    void LayOut() override;
    void PaintContent(CDC* dc) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT_PTR ROTATION_TIMER = 4;

    enum class Bar { None, Upright, Upper };

    // Messages
    void OnTimer(UINT_PTR id);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp();
    void OnCaptureChanged();
    void OnTabChanged();
    void OnRotationToggled();
    void OnSwitch(UINT command);
    void OnUpdateSwitch(CCmdUI* item);
    void OnAddToList() { AddSymbolsToList(*this, m_menuSymbol); }
    void OnSetAlert();

    void ResolveGroup();
    void LoadMembers();
    void LoadPeers();
    void ShowChartType();
    bool& GetSwitch(UINT command) const;
    Bar HitTestBar(CPoint point) const;
    void PlaceSectors(CRect room);
    void PlaceMembers(CRect room);

    SectorGroup m_group;
    std::vector<CString> m_referenceIDs;
    CString m_menuSymbol;

    CSectorGrid m_grid{*this};
    CSectorChart m_chart{*this};
    CDurezuTabCtrl m_tabs;
    CSectorIdxInfo m_members{*this, SectorView::Members};
    CSectorIdxInfo m_peers{*this, SectorView::Peers};
    CSectorDynamic m_bubbles{*this};
    const CWnd* m_clickedPart = nullptr;

    CRect m_uprightBar, m_upperBar, m_lowerBar;  // the bars between the parts that the user can drag; empty: not shown
    CRect m_membersRoom;                         // where the tables of members and of peers are
    Bar m_draggedBar = Bar::None;
};
