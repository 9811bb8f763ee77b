#pragma once

#include "panekit/tools/ToolPaneBase.h"
#include "panes/tick/TickModeData.h"
#include "ui/widgets/HyperlinkStatic.h"

class CStockKey;
class CTickChildWnd;
struct NyDNotify;

constexpr UINT IDS_NO_TRADES_YET = 23270;  // 尚無成交資料

// After these events, nothing that was read of a symbol holds any longer.
bool RestartsSymbol(int event);

// What a view needs of the window that it lies in. It is found among the view's ancestors.
class ITickHost {
public:
    virtual CStockKey* GetStockKey() const = 0;  // null: no symbol, or an unknown one. Ask at each use
    virtual CTickModeData& GetTickSettings() const = 0;
    virtual bool IsKindSupported(int /*kind*/) const { return true; }  // whether the symbol has content of this kind
    virtual void MarkPageModified(int /*level*/) {}                    // called by a view that has changed the settings
    virtual void LayoutRegions() {}                                    // called by a view that needs another height
    // The user has opened a symbol in a list. False: the page that the host lies in takes it.
    virtual bool OpenListedSymbol(cstr /*id*/) { return false; }
    // The inspector stands on trade number `trade` of the day; -1: it has gone.
    virtual void BroadcastCursorTick(int /*trade*/, const CTickChildWnd& /*sender*/) {}
    // called when a chart's menu has changed the settings
    virtual void BroadcastChartSettings(const CTickChildWnd& /*sender*/) {}

protected:
    ~ITickHost() = default;
};

// The base of every view of one symbol's day. A view has a window from its first showing on, and is told of changes
// only while it is shown. Context menu and wheel go on to the pane unless the view takes them; the pane keeps the
// focus and sends WM_KEYDOWN to the view that was clicked last.
class CTickChildWnd : public CToolPaneBase {
public:
    BOOL CreateChild(CWnd* parent, int kind);  // hidden; the kind is its control id
    int GetKind() const { return GetDlgCtrlID(); }

    // For the host: hands on every quote event, and lets the view read everything anew when the hour gives its content
    // or takes it away. `changed`: the event concerned the host's record, which has digested it.
    void TakeQuoteEvent(int event, const NyDNotify& notice, bool changed);

    // What the host calls. Each repaints unless it is overridden.
    // Read everything anew, and follow further series here. Also comes at each showing, at a new trading day, at a
    // refresh and after the settings sheet. The record may be another object than before, or null.
    virtual void OnSymbolChanged() { Invalidate(); }
    virtual void OnShowContent(bool shown);  // shown: calls OnSymbolChanged
    // Called by TakeQuoteEvent, or by the view that this one lies in.
    virtual void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed);
    virtual void OnFontChanged() { Invalidate(); }
    virtual void OnColorSetChanged() { Invalidate(); }
    virtual void OnChartSettingsChanged() {}

    virtual void SyncCursorTick(int /*trade*/) {}  // see ITickHost::BroadcastCursorTick
    // The height that a view below the chart asks for, within `room`. 0: no wish.
    virtual int GetNeededHeight(CSize /*room*/) const { return 0; }
    bool AcceptsTools() const { return GetPaneKind() != PaneKind::Plain; }
    // The view that takes drawing tools: this one, or one that lies in it. Null: none does.
    virtual CToolPaneBase* GetToolView() { return AcceptsTools() ? this : nullptr; }

    // true: data that the view has asked for are on their way, and the view says so
    virtual bool IsWaiting() const { return false; }

    // What the host answers, from WM_CREATE on
    ITickHost& GetHost() const { return *m_host; }
    CStockKey* GetStockKey() const { return m_host->GetStockKey(); }
    CTickModeData& GetModeData() const { return m_host->GetTickSettings(); }

protected:
    // Draws on a cleared ground, with transparent texts; only what meets the clip box need be drawn. Without a record,
    // or when the symbol or the user has no such content, a notice is drawn in its place.
    virtual void Draw(CDC& dc) = 0;
    bool HasContent() const;  // true: Draw would be called
    void DrawNotice(CDC& dc, cstr text) const;
    virtual CString GetUnsupportedNotice() const;  // the text for a symbol that has no such content
    virtual CString GetNotice() const;             // the text in place of the content; empty: the content is shown
    CString GetWithheldNotice(const CStockKey& symbol) const;  // empty: the user gets that symbol's day

    void PreSubclassWindow() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnPaint();

private:
    // The companion program has the day that the user does not get here.
    bool OffersCompanion() const;
    void ShowCompanionLink(bool show);
    void OnCompanionLink();

    std::unique_ptr<CHyperlinkStatic> m_companionLink;  // made when it is first needed
    ITickHost* m_host = nullptr;
    UINT m_withheldReason = 0;  // when it was last painted or told
};
