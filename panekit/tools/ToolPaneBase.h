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
// Input: mouse, keys and WM_SETCURSOR go to the current tool before the chart's message map, which gets what the
// tool leaves. A pane that keeps the focus sends WM_KEYDOWN, WM_KEYUP and WM_CHAR on to its chart; the answer
// is TRUE when the tool took the key.
// Painting: tools never draw by themselves. They invalidate what changed, and the chart's paint calls the three
// Draw functions below. A chart that keeps a picture of itself leaves these out of it.
class CToolPaneBase : public CWnd {
public:
    static constexpr int MAIN_AREA = 0;
    static constexpr int NO_AREA = -1;

    CToolPaneBase();
    ~CToolPaneBase() override;

    // Questions to a chart. All are asked often and must be cheap; `area` always has a rectangle.
    virtual PaneKind GetPaneKind() const { return PaneKind::Plain; }
    virtual int GetPeriod() const { return 0; }  // frequency of the chart; drawings show in the one they were made in
    virtual bool AcceptsTool(int tool) const;    // the kind of pane decides; Tool::TimeSection only when overridden

    // Areas, in client pixels
    virtual int GetAreaCount() const { return 0; }
    virtual CRect GetAreaRect(int /*area*/) const { return {}; }  // empty: hidden, or not for tools
    // Key by which drawings remember an area: "2" for the main area, else "indicator,parameter,parameter,parameter".
    virtual CString GetAreaKey(int area) const;
    // The strips that the cross-hair shows value and time in; empty: it does not.
    virtual CRect GetValueAxisRect(int /*area*/) const { return {}; }
    virtual CRect GetTimeAxisRect() const { return {}; }
    // The numbers on the value axis; a tag that touches one hides it.
    virtual std::vector<CRect> GetValueLabelRects(int /*area*/) const { return {}; }
    // The highest place for labels of drawings.
    virtual int GetTopBelowTitle(int area) const { return GetAreaRect(area).top; }

    // Bars. Areas may count differently (trades above, minutes below).
    virtual int GetBarCount(int /*area*/) const { return 0; }
    virtual CToolLogicPoint GetBar(int /*area*/, int /*bar*/) const { return {}; }  // `value`: its close in that area
    virtual std::optional<int> FindBar(int area, int date, int time) const;  // the default bisects by date and time
    // middle of the bar; outside the area when scrolled off
    virtual int BarToX(int /*area*/, int /*bar*/) const { return 0; }
    virtual int XToBar(int /*area*/, int /*x*/) const { return 0; }  // the nearest; the caller keeps it in range
    virtual void ScrollToBar(int /*area*/, int /*bar*/) {}           // the keyboard has stepped out of the view
    virtual int GetBarPixelWidth() const { return 1; }
    virtual bool ShowsClosesOnly() const { return false; }

    // Values, in units of the chart's choice. Neither conversion is limited to the area.
    virtual int ValueToY(int /*area*/, double /*value*/) const { return 0; }
    virtual double YToValue(int /*area*/, int /*y*/) const { return 0; }
    virtual double StepValue(int area, double value, int stepsDown) const;  // arrow keys; the default steps by pixels

    // Texts
    virtual CString FormatValue(int /*area*/, double /*value*/) const { return {}; }
    virtual CString FormatBarTime(const ChartPlace& /*place*/) const { return {}; }  // the text for the time axis
    // the text for the status bar: time and value
    virtual CString FormatPointText(const ChartPlace& place) const;
    virtual const CFontRef& GetToolFont() const;  // the font of drawings' labels
    virtual const CFontRef& GetCrossHairFont() const;

    // The inspector: a cross-hair on one bar, and a floating window with that bar's values.
    virtual std::vector<InspectorRow> BuildToolTexts(const ChartPlace& /*place*/) { return {}; }
    virtual bool CanShowInspector() const { return true; }  // false: the chart shows the values itself
    virtual bool HasInfoBar() const { return false; }       // true: in cross-line pages it follows the bare mouse
    // The inspected place has moved, or gone. Tell other views or a value column from here.
    virtual void OnInspectPoint(const std::optional<ChartPlace>& /*place*/) {}

    // For the chart to call
    void SetToolSymbol(cstr id);  // shows the drawings of that symbol, and ends what the user was doing
    // call it after new data, scrolling or layout; an inspector on the newest bar moves along
    void OnBarsChanged();
    void InspectBar(int area, int bar);  // puts the inspector, if current, on that bar's close
    void InspectLastBar();               // the newest one in view
    std::optional<ChartPlace> GetInspectedPlace() const;
    void ReleaseTool();  // takes selection, cross-hair and unfinished drawing off this window
    bool IsToolAllowed(int tool = Tool::Current) const;  // the chart accepts the tool and lies in the active pane
    int GetCurrentToolID() const;
    bool GetTracking() const { return m_isTracking; }  // a tool holds the mouse

    // For the chart's paint: call these in this order
    void DrawShapeDrawings(CDC& dc);  // filled shapes: under the bars
    void DrawLineDrawings(CDC& dc);   // all others: over bars and axes
    void DrawToolFeedback(CDC& dc);   // handles, rubber band, cross-hair with its value and time: last

    // Where the chart lies
    CPaneWnd* GetHostPane() const;                // the nearest among its parents
    virtual CPaneData* GetToolDataOwner() const;  // the tab of that pane
    virtual CToolMgr* GetToolMgr() const;         // the tools of the main frame
    const CColorSet& GetColors() const;

    // For tools
    CRect GetPlotRect() const;  // around all areas
    std::vector<CRect> FindValueLabelsUnder(int area, const CRect& tag) const;
    int HitTestArea(CPoint point) const;
    int FindAreaByKey(cstr key) const;
    bool AreaHasKey(int area, cstr key) const;
    std::optional<ChartPlace> PointToLogical(int area, CPoint point) const;  // kept inside; none without bars
    CPoint LogicalToPoint(const ChartPlace& place) const;
    bool IsBarInView(int area, int bar) const;
    CDrawingList& GetDrawings();
    void SaveDrawings();  // call it after each change of the drawings

protected:
    // True where the chart needs the mouse itself whatever the tool: over a divider, a title ...
    virtual bool KeepsMouseAt(CPoint /*point*/) const { return false; }

    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    friend class CToolMgr;

    // True: the tool took the message.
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
    CToolMgr* m_activeIn = nullptr;  // kept by the manager for as long as this is its active pane
    bool m_isTracking = false;
    std::unique_ptr<CMessageHook> m_keysWhileTracking;
};
