#pragma once

#include "modules/alerts/AlertItem.h"
#include "platform/core/Geometry.h"

#include <span>

class CDC;
class CWnd;
class IKeloSymbolAlertData;

// Symbol and position of an alert mark: a square about as high as the text, in client coordinates.
struct AlertIconItem {
    CString symbol;
    CRect rect;
    AlertDirection tab = AlertDirection::Any;  // the mark appears only if the symbol has an alert of this direction
};

// A window that lists the alerts of one symbol.
class IKeloSymbolAlertInspector {
public:
    virtual void RefreshAndRedraw() = 0;
    virtual void MoveTo(CPoint screenPoint) = 0;
    virtual void Show(bool show) = 0;
    virtual void SetSymbol(cstr id) = 0;
    virtual CString GetSymbol() const = 0;

protected:
    ~IKeloSymbolAlertInspector() = default;
};

// A window with an alert inspector, which opens when the user clicks an alert mark in one of its child windows.
class IAlertInspectorHost {
public:
    virtual IKeloSymbolAlertInspector& GetAlertInspector() = 0;

protected:
    ~IAlertInspectorHost() = default;
};

enum class MarkMouse { Move = 0, Click = 1 };

// Knows the alert marks in all windows. A mark is visible only while its symbol has an alert, and is repainted for each
// new one. Destroying a window removes its marks.
class IKeloSymbolAlertMgr {
public:
    // Adds marks to a window. A new mark replaces the window's earlier mark of the same symbol, and any mark at the
    // same position.
    virtual void RegisterMarks(CWnd& window, std::span<const AlertIconItem> items) = 0;
    // Removes the window's mark of `symbol`; without a symbol, all marks of the window.
    virtual void RemoveMarks(const CWnd& window, cstr symbol = {}) = 0;
    // True: at least one of the marks is visible.
    virtual bool HasMarks(std::span<const AlertIconItem> items) const = 0;
    virtual void DrawMarks(CWnd& window, CDC& dc, std::span<const AlertIconItem> items) const = 0;

    // Shows the tip and the hand cursor when the mouse is over a visible mark, and opens the inspector after a click on
    // one. True: the mouse is over a mark.
    virtual bool OnMarkMouse(MarkMouse action, CWnd& window, CPoint point) = 0;
    virtual bool IsOverMark(const CWnd& window, CPoint point) const = 0;

    // Returns up to `count` alerts of the inspector's symbol, newest first. Leaves out the newest `first` ones.
    virtual std::vector<SharedAlert> FetchInspectorAlerts(const IKeloSymbolAlertInspector& inspector, int first,
                                                          int count) const = 0;
    virtual int GetInspectorAlertCount(const IKeloSymbolAlertInspector& inspector) const = 0;
    // Stops updating the inspector when alerts come. Call this when the inspector is hidden or destroyed.
    virtual void DetachInspector(IKeloSymbolAlertInspector& inspector) = 0;

protected:
    ~IKeloSymbolAlertMgr() = default;
};

// Creates the manager, unless there is one already. Call this after each login. `store` must outlive the manager.
void InitKeloSymbolAlertMgr(IKeloSymbolAlertData& store);
void FiniKeloSymbolAlertMgr();
IKeloSymbolAlertMgr* GetIKeloSymbolAlertMgr();  // null before InitKeloSymbolAlertMgr

// DrawAlertMark draws a mark and registers it, so that it can be clicked. In full screen without bars, it removes the
// window's mark instead. Without a manager, this function and the next three do nothing.
void DrawAlertMark(CWnd& window, CDC& dc, const AlertIconItem& item);
// Removes all marks of a window. Call this when they have moved, or belong to other symbols.
void RemoveAlertMarks(const CWnd& window);
bool PassMouseToAlertMarks(MarkMouse action, CWnd& window, CPoint point);
bool IsOverAlertMark(const CWnd& window, CPoint point);

CString FormatAlertTime(int hhmmss);
