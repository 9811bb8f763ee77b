#pragma once

#include "panekit/tools/ToolTypes.h"
#include "platform/windows/Wnd.h"
#include "ui/marks/InspectorRow.h"

class CColorSet;
class CDrawingList;
class CFontRef;
class CMessageHook;
class CPaneData;
class CPaneWnd;
class CToolMgr;
enum class Route;

// The base of every chart window. A chart says where its bars and values lie; the tools do the rest.
//
// Input: mouse, keys and WM_SETCURSOR go to the current tool first. The chart's message map gets only what the tool
// does not handle. If the pane has the focus, it must send WM_KEYDOWN, WM_KEYUP and WM_CHAR on to its chart. The result
// is TRUE if the tool has handled the key. Painting: a tool only invalidates what has changed. The chart's paint then
// calls the three Draw functions below. If a chart keeps a picture of itself, the picture must not contain what these
// functions draw.
class CToolPaneBase : public CWnd {
public:
    static constexpr int MAIN_AREA = 0;
    static constexpr int NO_AREA = -1;

    CToolPaneBase();
    ~CToolPaneBase() override;

    // Overridden by each chart. These functions are called often and must be fast. Except in GetAreaRect, `area` is
    // never hidden.
    virtual PaneKind GetPaneKind() const { return PaneKind::Plain; }
    // Returns the chart's frequency; a drawing is only shown at the frequency at which it was made.
    virtual int GetPeriod() const { return 0; }
    // true: the tool works in this chart; the base decides by GetPaneKind, and never accepts Tool::TimeSection
    virtual bool AcceptsTool(int tool) const;

    // The chart's areas, one below the other, in client pixels.
    virtual int GetAreaCount() const { return 0; }
    // rectangle of an area; empty: it is hidden, or accepts no tools
    virtual CRect GetAreaRect(int /*area*/) const { return {}; }
    // Returns the text by which a drawing finds its area again: "2" for the main area, otherwise
    // "indicator,parameter,parameter,parameter".
    virtual CString GetAreaKey(int area) const;
    // The rectangles in which the cross-hair shows its value and its time; empty: it shows none.
    virtual CRect GetValueAxisRect(int /*area*/) const { return {}; }
    virtual CRect GetTimeAxisRect() const { return {}; }
    // Returns the rectangles of the numbers on the value axis. A number that the cross-hair's value touches is hidden.
    virtual std::vector<CRect> GetValueLabelRects(int /*area*/) const { return {}; }
    // Returns the lower edge of the area's title. Drawings put no labels above it.
    virtual int GetTopBelowTitle(int area) const { return GetAreaRect(area).top; }

    // Returns how many bars an area has. Areas may differ: the upper one may show trades, the lower one minutes.
    virtual int GetBarCount(int /*area*/) const { return 0; }
    // Returns date, time and prices of a bar. `value` is its closing price.
    virtual CToolLogicPoint GetBar(int /*area*/, int /*bar*/) const { return {}; }
    // returns the bar with this date and time; nullopt: there is none
    virtual std::optional<int> FindBar(int area, int date, int time) const;
    // x of the bar's middle; outside the area if the bar is not in view
    virtual int BarToX(int /*area*/, int /*bar*/) const { return 0; }
    virtual int XToBar(int /*area*/, int /*x*/) const { return 0; }  // the nearest bar; the result may be out of range
    // Called when the user has stepped to a bar out of view with the keyboard.
    virtual void ScrollToBar(int /*area*/, int /*bar*/) {}
    virtual int GetBarPixelWidth() const { return 1; }
    virtual bool ShowsClosesOnly() const { return false; }

    // Values are in a unit that the chart chooses. The results may lie outside the area.
    virtual int ValueToY(int /*area*/, double /*value*/) const { return 0; }
    virtual double YToValue(int /*area*/, int /*y*/) const { return 0; }
    // Returns the value after a step with an arrow key. The base steps by pixels.
    virtual double StepValue(int area, double value, int stepsDown) const;

    // Texts
    virtual CString FormatValue(int /*area*/, double /*value*/) const { return {}; }
    virtual CString FormatBarTime(const ChartPlace& /*place*/) const { return {}; }  // text for the time axis
    // text for the status bar: time and value
    virtual CString FormatPointText(const ChartPlace& place) const;
    virtual const CFontRef& GetToolFont() const;  // the font for labels of drawings
    virtual const CFontRef& GetCrossHairFont() const;

    // Returns the values of a bar, for the inspector's floating window. Bar -1: PaneKind::Ticks, before the first
    // trade.
    virtual std::vector<InspectorRow> BuildToolTexts(const ChartPlace& /*place*/) { return {}; }
    // False: the chart itself shows the values, so no inspector window opens.
    virtual bool CanShowInspector() const { return true; }
    // True: on pages with a cross line, the inspector follows the mouse without a click.
    virtual bool HasInfoBar() const { return false; }
    // Called when the user points at another bar with the inspector, so that the chart can show the bar's values.
    // nullopt: he no longer points at any.
    virtual void OnInspectPoint(const std::optional<ChartPlace>& /*place*/) {}

    void SetToolSymbol(cstr id);  // shows the drawings of that symbol, and cancels what the user was doing
    // updates the tool after new data, scrolling or a new layout; an inspector on the newest bar moves along
    void OnBarsChanged();
    void InspectBar(int area, int bar);  // moves the inspector to the close of that bar, if it is the current tool
    void InspectLastBar();               // moves the inspector to the newest bar in view
    std::optional<ChartPlace> GetInspectedPlace() const;
    void ReleaseTool();  // removes selection, cross-hair and unfinished drawing from this window
    bool IsToolAllowed(int tool = Tool::Current) const;  // true: the chart accepts the tool and lies in the active pane
    int GetCurrentToolID() const;
    bool GetTracking() const { return m_isTracking; }  // true: a tool has captured the mouse

    // The chart's paint calls these three in this order
    void DrawShapeDrawings(CDC& dc);  // filled shapes; call before drawing the bars
    void DrawLineDrawings(CDC& dc);   // all other drawings; call after drawing bars and axes
    void DrawToolFeedback(CDC& dc);   // handles, unfinished drawing and cross-hair; call last

    CPaneWnd* GetHostPane() const;                // the nearest pane among the parent windows
    virtual CPaneData* GetToolDataOwner() const;  // the tab that stores this chart's drawings
    virtual CToolMgr* GetToolMgr() const;         // null if the chart is in no main frame
    const CColorSet& GetColors() const;

    CRect GetPlotRect() const;  // the rectangle around all areas
    std::vector<CRect> FindValueLabelsUnder(int area, const CRect& tag) const;
    int HitTestArea(CPoint point) const;
    int FindAreaByKey(cstr key) const;
    bool AreaHasKey(int area, cstr key) const;
    // Returns the bar and the value at `point`; nullopt: no bars. A point outside the area counts as the nearest one
    // inside.
    std::optional<ChartPlace> PointToLogical(int area, CPoint point) const;
    CPoint LogicalToPoint(const ChartPlace& place) const;
    bool IsBarInView(int area, int bar) const;
    CDrawingList& GetDrawings();
    void SaveDrawings();  // stores changed drawings in the tab, and repaints the charts that show them

protected:
    // True where a click is for the chart itself and not for a drawing tool, as on a title or a divider.
    virtual bool KeepsMouseAt(CPoint /*point*/) const { return false; }

    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    friend class CToolMgr;

    // Gives a message to the current tool. True: the tool has handled it.
    bool OfferToTool(UINT message, WPARAM wParam, LPARAM lParam);
    bool RouteMouse(UINT message, CPoint point);
    void HandOnPress(UINT message, CPoint point);
    bool RouteKey(UINT message, UINT key);
    bool RouteCursor();
    bool ApplyRouteCode(Route route);

    void OnDrawingsChangedElsewhere(const char* symbol, const CWnd* sender);
    void StartTracking();
    void StopTracking();
    void CancelTracking();
    bool IsInActivePage() const;
    void DrawDrawings(CDC& dc, bool filledShapes);

    std::unique_ptr<CDrawingList> m_drawings;
    CToolMgr* m_activeIn = nullptr;  // the manager whose active pane is this chart; null: none
    bool m_isTracking = false;
    std::unique_ptr<CMessageHook> m_keysWhileTracking;
};
