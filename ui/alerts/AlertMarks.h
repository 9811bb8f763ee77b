#pragma once

#include "modules/alerts/AlertItem.h"
#include "platform/core/Geometry.h"

#include <span>

class CDC;
class CWnd;
class IKeloSymbolAlertData;

// The place of a symbol's mark in a window's client area: a square of about the text's height.
struct AlertIconItem {
    CString symbol;
    CRect rect;
    AlertDirection tab = AlertDirection::Any;  // only alerts of this direction count
};

// Lists the alerts of one symbol.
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

// A window whose inspector serves the marks of its descendants.
class IAlertInspectorHost {
public:
    virtual IKeloSymbolAlertInspector& GetAlertInspector() = 0;

protected:
    ~IAlertInspectorHost() = default;
};

enum class MarkMouse { Move = 0, Click = 1 };

// Keeps the marks of all windows. A mark shows only while its symbol has an alert, and is repainted when one comes.
// The marks of a window go with it.
class IKeloSymbolAlertMgr {
public:
    // A mark replaces the window's other mark of that symbol, and those whose place it takes.
    virtual void RegisterMarks(CWnd& window, std::span<const AlertIconItem> items) = 0;
    virtual void RemoveMarks(const CWnd& window, cstr symbol = {}) = 0;     // empty: all
    virtual bool HasMarks(std::span<const AlertIconItem> items) const = 0;  // true: one of them would show
    virtual void DrawMarks(CWnd& window, CDC& dc, std::span<const AlertIconItem> items) const = 0;

    // A mark that shows has a tip and a hand cursor, and a click on it opens the inspector. True: it took the event.
    virtual bool OnMarkMouse(MarkMouse action, CWnd& window, CPoint point) = 0;
    virtual bool IsOverMark(const CWnd& window, CPoint point) const = 0;

    // For inspectors. Newest first, fewer near the end.
    virtual std::vector<SharedAlert> FetchInspectorAlerts(const IKeloSymbolAlertInspector& inspector, int first,
                                                          int count) const = 0;
    virtual int GetInspectorAlertCount(const IKeloSymbolAlertInspector& inspector) const = 0;
    virtual void DetachInspector(IKeloSymbolAlertInspector& inspector) = 0;  // call when the inspector hides or goes

protected:
    ~IKeloSymbolAlertMgr() = default;
};

// Call after each login; repeating it keeps the marks. The store must outlive the manager.
void InitKeloSymbolAlertMgr(IKeloSymbolAlertData& store);
void FiniKeloSymbolAlertMgr();
IKeloSymbolAlertMgr* GetIKeloSymbolAlertMgr();  // null unless InitKeloSymbolAlertMgr was called

// All that most windows need. Without a manager, these functions do nothing.
// DrawAlertMark also registers the mark; in the bare full screen it does nothing.
void DrawAlertMark(CWnd& window, CDC& dc, const AlertIconItem& item);
// call when the marks have moved, or mean other symbols
void RemoveAlertMarks(const CWnd& window);
bool PassMouseToAlertMarks(MarkMouse action, CWnd& window, CPoint point);
bool IsOverAlertMark(const CWnd& window, CPoint point);

CString FormatAlertTime(int hhmmss);
