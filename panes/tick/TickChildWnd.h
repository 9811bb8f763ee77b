#pragma once

#include "panekit/tools/ToolPaneBase.h"
#include "panes/tick/TickModeData.h"
#include "ui/widgets/HyperlinkStatic.h"

class CStockKey;
class CTickChildWnd;
struct NyDNotify;

constexpr UINT IDS_NO_TRADES_YET = 23270;  // 尚無成交資料

// True if everything that was read of a symbol must be read again after this event.
bool RestartsSymbol(int event);

// What a view needs of the window around it. The view looks for it among its parent windows.
class ITickHost {
public:
    // The symbol's record; null without a known symbol. Ask again at each use, because the record may be replaced.
    virtual CStockKey* GetStockKey() const = 0;
    virtual CTickModeData& GetTickSettings() const = 0;
    virtual bool IsKindSupported(int /*kind*/) const { return true; }  // whether the symbol has content of this kind
    // marks the page as modified; called by a view that has changed the settings
    virtual void MarkPageModified(int /*level*/) {}
    virtual void LayoutRegions() {}  // places all views anew; called by a view that needs another height
    // Opens a symbol that the user has chosen in a list. False: the page around the host opens it.
    virtual bool OpenListedSymbol(cstr /*id*/) { return false; }
    // Tells other views that the inspector is on trade number `trade` of the day; -1: the inspector was closed.
    virtual void BroadcastCursorTick(int /*trade*/, const CTickChildWnd& /*sender*/) {}
    // tells the other views that a chart's menu has changed the settings
    virtual void BroadcastChartSettings(const CTickChildWnd& /*sender*/) {}

protected:
    ~ITickHost() = default;
};

// The base of every view of one symbol's day. Its window is created when it is first shown, and it gets events only
// while it is shown. Context menu and wheel messages go on to the pane unless the view handles them; the pane keeps
// the focus and sends WM_KEYDOWN to the view that was clicked last.
class CTickChildWnd : public CToolPaneBase {
public:
    BOOL CreateChild(CWnd* parent, int kind);  // creates a hidden window; `kind` becomes its control id
    int GetKind() const { return GetDlgCtrlID(); }

    // The host calls TakeQuoteEvent for each quote event. `changed`: the event concerned the host's record, which is
    // already updated. If the user has got or lost the right to the symbol's day, OnSymbolChanged is called first.
    void TakeQuoteEvent(int event, const NyDNotify& notice, bool changed);

    // The host calls the following functions. OnSymbolChanged subscribes and reads all data of the host's symbol again,
    // which may be another one than before, or null. It is also called when the view is shown, when a new trading day
    // begins, and after a refresh or a change of settings.
    virtual void OnSymbolChanged() { Invalidate(); }
    // Called when the view is shown or hidden. When it is shown, this calls OnSymbolChanged, because the symbol may
    // have changed.
    virtual void OnShowContent(bool shown);
    // Called by TakeQuoteEvent, or by the view around this one.
    virtual void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed);
    virtual void OnFontChanged() { Invalidate(); }
    virtual void OnColorSetChanged() { Invalidate(); }
    virtual void OnChartSettingsChanged() {}

    virtual void SyncCursorTick(int /*trade*/) {}  // the inspector is on trade number `trade` of the day; -1: closed
    // The height that a view below the chart would like to have, within `room`; 0: any.
    virtual int GetNeededHeight(CSize /*room*/) const { return 0; }
    bool AcceptsTools() const { return GetPaneKind() != PaneKind::Plain; }
    // The view for the drawing tools: this one, or one inside it. Null: none takes them.
    virtual CToolPaneBase* GetToolView() { return AcceptsTools() ? this : nullptr; }

    // true: the data that the view needs have not arrived yet
    virtual bool IsWaiting() const { return false; }

    // The host and what it provides, for use from WM_CREATE on
    ITickHost& GetHost() const { return *m_host; }
    CStockKey* GetStockKey() const { return m_host->GetStockKey(); }
    CTickModeData& GetModeData() const { return m_host->GetTickSettings(); }

protected:
    // Draws the content on a cleared background, with transparent texts. Only what lies in the clip box must be drawn.
    // Not called while there is no symbol, or GetNotice has a text to show instead.
    virtual void Draw(CDC& dc) = 0;
    bool HasContent() const;  // false: the view shows a notice, or nothing, in place of its content
    void DrawNotice(CDC& dc, cstr text) const;
    virtual CString GetUnsupportedNotice() const;  // the text shown if the symbol has no content of this kind
    virtual CString GetNotice() const;             // the text shown instead of the content; empty: the content is shown
    // why the user may not see this symbol's day; empty: he may, or the view shows nothing of it
    virtual CString GetWithheldNotice(const CStockKey& symbol) const;

    void PreSubclassWindow() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnPaint();

private:
    // Whether the companion program can show the day that the user may not see here.
    bool OffersCompanion() const;
    void ShowCompanionLink(bool show);
    void OnCompanionLink();

    std::unique_ptr<CHyperlinkStatic> m_companionLink;  // made when it is first needed
    ITickHost* m_host = nullptr;
    UINT m_withheldReason = 0;  // the WithheldReason when the view was last painted or got an event
};
