#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "panekit/tools/ToolPaneBase.h"

class CInspectWnd;
class CKChartModeData;
class CStockKey;
class CVELSymbolEditToolBar;
struct NyDNotify;

// What a K-line pane does for its chart window. The chart window also sends its parent frequency commands (WM_COMMAND)
// and symbols typed into the title (WM_SHOW_SYMBOL), and tells the page of its changes through GetHostPane().
class IKChartHost {
public:
    virtual CKChartModeData& GetKChartModeData() const = 0;
    virtual CStockKey* GetStockKey() const = 0;  // may be null; OnSymbolChanged is called when the record is replaced
    // the inspector, to which the chart gives areas and rows; null while it is hidden
    virtual CInspectWnd* GetInspectWnd() = 0;
    virtual void UpdateScrollBar(int slots, int visible, int first) = 0;
    virtual void UpdateVertScrollBar(int rows, int visible, int top) = 0;
    virtual void EditFocusedIndicators() = 0;  // called when a title row was double-clicked; m_focusIndex is its area

protected:
    ~IKChartHost() = default;
};

namespace ChartCommand {
enum : UINT { MoreBars = 8552, FewerBars, DefaultBarWidth, ChooseComparedSymbol = 8641 };
}

// The frequency that a chart really shows. Days replace ticks if the chart's type or the symbol has no ticks.
// Unadjusted prices replace adjusted ones if the symbol has only those.
int GetEffectiveFreq(const CStockKey* symbol, const CKChartModeData& settings);

// The base of the chart windows that a K-line pane can hold. The pane owns it, keeps the focus, and owns the symbol's
// record; the chart asks that record for the history, trades and data series it needs.
class CTABaseWnd : public CToolPaneBase {
public:
    explicit CTABaseWnd(IKChartHost& host);
    ~CTABaseWnd() override;

    BOOL Create(CWnd* parent, UINT id);  // makes a visible child window of size 0

    // Initialize and the functions up to OnSettingsChanged load the present symbol with the present settings.
    virtual void Initialize() = 0;
    virtual void OnSymbolChanged() = 0;  // called also when the tab is shown again, and when the symbol is gone
    virtual void ReloadSymbol() = 0;     // reads all data of the symbol again, after its record's buffers were cleared
    virtual void RefreshData() {}        // called when the user has chosen another kind of history; keeps the view
    virtual void OnFrequencyChanged() = 0;
    // called after a change of any setting, also of fonts, colours and the inspector column; keeps the view
    virtual void OnSettingsChanged() = 0;
    // Called for every quote event, after the symbol's record has taken it; `changed`: the record has changed.
    virtual void OnDataNotify(int event, const NyDNotify* notice, bool changed) = 0;

    // Keys and commands
    virtual void OnScroll(UINT code, int trackPosition) = 0;  // `code`: SB_LINELEFT ...
    virtual bool WantsVertScrollBar() const { return false; }
    virtual void OnVScroll(UINT /*code*/, int /*trackPosition*/) {}
    virtual void ScrollBars(int /*count*/) {}  // scrolls by `count` bars; a negative number leads to older ones
    // `key`: an arrow, Page Up or Down, Home, End, Enter or space
    virtual bool OnChartKey(UINT /*key*/) { return false; }
    virtual void OnPaneCommand(UINT command) = 0;  // `command`: a ChartCommand
    virtual void OnSubChartsChanged() {}           // maximizes the focused area, or restores all
    virtual void MoveFocusArea(bool /*forward*/) {}
    virtual TextTable ExportData() const { return {}; }  // the bars in view, for a spreadsheet

    int GetChartFrequency() const;
    bool IsDataAvailable() const;  // false for minutes of a symbol that the user may see only after the close
    CRect GetTitleHotRect() const { return m_titleHotRect; }  // the symbol's name, which has its own context menu
    virtual CRect GetSecondTitleRect() const { return {}; }   // where the title of a compared symbol is
    virtual CStockKey* GetSecondStockKey() const { return nullptr; }
    void HideSymbolBar();

    PaneKind GetPaneKind() const override { return PaneKind::Bars; }
    int GetPeriod() const override { return GetChartFrequency(); }
    bool AcceptsTool(int tool) const override;

protected:
    IKChartHost& GetHost() const { return m_host; }
    CKChartModeData& GetKChartModeData() const { return m_host.GetKChartModeData(); }
    CStockKey* GetStockKey() const { return m_host.GetStockKey(); }

    virtual CString GetNotice() const;  // shown in place of the chart; empty: the chart is shown
    void DrawNotice(CDC& dc, const CRect& rect, cstr text) const;

    // `rect` is the symbol's name in the title. The name is underlined under the mouse, and turns into a symbol box
    // when the mouse stays there.
    void SetTitleHotRect(const CRect& rect) { m_titleHotRect = rect; }
    void OnTitleHover(CPoint point);
    // Selects the symbol for the whole page if `point` is on its name. Returns false if it is not.
    bool OnTitleClick(UINT message, CPoint point);
    // opens the trend page of `symbol`, but not from a page that has no other pane
    void OpenTrendPage(cstr symbol) const;
    bool IsTitleHovered() const { return m_isTitleHovered; }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;
    bool IsPaneActive() const;

private:
    // Messages
    void OnTimer(UINT_PTR id);
    void OnSymbolEntered(NMHDR* notice, LRESULT* result);

    void StartSymbolEntry();
    void CreateSymbolBar();

    IKChartHost& m_host;
    std::unique_ptr<CVELSymbolEditToolBar> m_symbolBar;  // made when first needed
    CRect m_titleHotRect;
    bool m_isTitleHovered = false;
};
