#pragma once

#include "panekit/framework/PageView.h"
#include "panekit/framework/PaneData.h"
#include "panekit/framework/PaneMessages.h"
#include "platform/windows/Wnd.h"

class CColorSet;
class CMenu;
class CStockKey;
class CStockList;
class CToolMgr;
class CToolPaneBase;
struct PrintedTable;

// The window of one window type in one tab. It gets the events of the stock manager (WM_QUOTE_EVENT ...) from
// WM_CREATE to WM_DESTROY. The base runs the font commands and the settings sheet.
// Whatever needs a frame, a page or a main frame does nothing without one.
class CPaneWnd : public CWnd {
public:
    enum class DefaultButtons { Hidden, Shown };

    // Hidden, as the window of the tab's mode. A pane inside another pane gets a tab of its own making.
    BOOL Create(CWnd* parent, const CRect& rect, std::shared_ptr<CPaneData> tab);

    // Life, as the frame and the page drive it
    virtual void InitialUpdate();  // when first shown: fill the window, then call the base, which makes it ready
    virtual void SetTabActive(BOOL /*active*/) {}  // once it is ready: it has been shown or hidden
    virtual void OnViewVisible(BOOL /*shown*/) {}  // called only once the pane is ready
    virtual BOOL PrepareClose();
    bool IsReady() const { return m_isReady && !m_isClosing; }
    bool IsVisibleTab() const { return (GetStyle() & WS_VISIBLE) != 0; }

    // Settings. Every window but an unassigned one has them from before WM_CREATE.
    int GetMode() const { return m_mode; }
    CPaneData* GetPaneData() const { return m_tab.get(); }
    CModeData* GetModeData(int mode) const { return m_tab ? m_tab->GetModeData(mode) : nullptr; }
    CModeData* GetActiveModeData() const { return GetModeData(m_mode); }
    template <class Data>
    Data& GetSettings() const
    {
        return static_cast<Data&>(*GetModeData(Data::MODE));
    }
    virtual BOOL CanOpenSettings(BOOL hasSettings) const { return hasSettings; }
    // Runs the sheet on a copy; after OK hands that to ApplyModeData and marks the page. The window may be gone then.
    void EditSettings(int firstPage = 0, DefaultButtons buttons = DefaultButtons::Shown);
    virtual void ApplyModeData(CModeData* edited);  // copies it in and repaints; overrides compare, call it, rebuild
    virtual void OnFontChanged() { Invalidate(); }
    virtual void OnColorSetChanged() { Invalidate(); }
    CColorSet& GetColorSet() const;

    // Symbol and list
    virtual BOOL GetSymbol(CString& id) const;  // the symbol in the settings
    virtual CStockList* GetStockList() const { return nullptr; }
    virtual BOOL GetListName(CString& text) const;  // the ID of its list, as ToString writes it
    // FALSE: the settings have no symbol, refuse this one or lock another
    virtual BOOL AcceptsSymbol(cstr id) const;
    BOOL GetSymbolTitle(CString& title) const;  // "symbol|list"

    // Titles
    virtual void GetDefaultTitle(CString& title, BOOL longForm) const;  // the name of its type
    CString GetTabTitle(BOOL longForm) const;                           // the user's name for the tab comes first

    // Keys and commands that the page offers first; TRUE: taken.
    virtual int OnSyncCommand(int /*key*/) { return 0; }
    virtual BOOL RunKeyText(CString& /*code*/) { return FALSE; }
    virtual BOOL RunKeyCode(UINT key, BOOL& passOn);
    virtual BOOL CopyToClipboard() { return FALSE; }

    // Printing. Alone on paper a pane is its picture, unless it has rows to list: those take as many sheets as they
    // need. Asked while the colours are those of paper.
    virtual std::unique_ptr<PrintedTable> PreparePrint();

    // Drawing tools
    virtual CToolPaneBase* GetToolChild() const { return nullptr; }
    virtual void ActivateDrawTools(BOOL active);
    virtual BOOL WantsToolKeys(MSG* /*message*/) { return FALSE; }  // FALSE: the character begins a code
    CToolMgr* GetToolMgr();

    // Where the pane lies
    CPaneFrame* GetPaneFrame() const;
    virtual IPageView* GetPageViewWnd() const;
    PageState GetPageState() const;
    CPaneWnd* GetActivePaneWnd() const;  // the active pane of the page
    bool IsPageLocked() const { return GetPageState().isLocked; }
    bool IsMultiPane() const { return GetPageState().paneCount > 1; }

    // Telling frame and page
    void ActivateFrame();
    void RefreshActiveFrame();  // call it after the pane's list changed: the other tabs of a MultiSync pane follow
    void RefreshFrameTabs();    // call it after the pane's title changed
    void SetPageModified(int level, BOOL updateTitles = TRUE, BOOL force = FALSE);
    void BroadcastSymbol(cstr id = {});  // hands the symbol to the pane's group; empty: that of its settings
    void BroadcastSymbolList();
    void SetPageSymbol(cstr id, BOOL openLinked, BOOL broadcast, cstr sendText = {}, int editFlag = -1);
    void OpenLink(int function, cstr symbol);

    // Menus
    // Adds what system pages need, lets AdjustContextMenu change it, and shows it. The choice comes as a command.
    void ShowContextMenu(CMenu& menu, CPoint screenPoint);
    virtual void AdjustContextMenu(CMenu* /*menu*/) {}
    static void AppendAlertMenuItem(CMenu& menu);
    void HandleMenuCommand(UINT command, CStockKey* symbol);  // runs a command chosen from a symbol's menu

    BOOL PreTranslateMessage(MSG* message) override;
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    // Painting, in this order, at first with the font of the settings and the colours of the style
    virtual void PaintBackground(CDC* dc);  // fills the window, or what was painted before would stay
    virtual void PaintContent(CDC*) {}
    virtual void PaintOverlay(CDC*) {}

    // WM_SHOW_SYMBOL and WM_SHOW_LIST; TRUE: taken.
    virtual BOOL OnSymbolSync(cstr /*symbol*/) { return FALSE; }
    virtual BOOL OnListSync(const CListID& /*list*/, cstr /*extra*/) { return FALSE; }

    BOOL PreCreateWindow(CREATESTRUCT& cs) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnDestroy();
    void OnPaint();
    void OnCancelMode();
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);  // the menu entries that all panes have

private:
    LRESULT OnShowSymbol(WPARAM symbol, LPARAM);
    LRESULT OnShowList(WPARAM list, LPARAM extra);
    void OnFontsChanged();
    void OnFontSize(UINT command);
    void OnUpdateFontSize(CCmdUI* item);
    void OnSettings() { EditSettings(); }
    void OnUpdateSettings(CCmdUI* item);
    void OnSystemPageSettings();
    void OnDefaultFonts();
    void OnOpenSymbolPage(UINT command);
    void OnUpdateOpenSymbolPage(CCmdUI* item);

    bool IsRotating() const;  // the pane's frame or its page rotates

    std::shared_ptr<CPaneData> m_tab;
    int m_mode = PaneMode::Unassigned;
    bool m_isReady = false;
    bool m_isClosing = false;
};
