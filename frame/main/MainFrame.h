#pragma once

#include "app/OrderEntryInterface.h"
#include "frame/help/KeloPaneManager.h"
#include "frame/main/AutoPlayer.h"
#include "frame/main/BookmarkBar.h"
#include "frame/main/CommandStrings.h"
#include "frame/main/FrameBars.h"
#include "frame/main/FrameMenus.h"
#include "frame/main/FrameSession.h"
#include "frame/main/FrameSettings.h"
#include "frame/main/NewsBars.h"
#include "frame/main/PageCommands.h"
#include "frame/main/PageGate.h"
#include "frame/main/ReportWorkspace.h"
#include "frame/main/SettingsCommands.h"
#include "frame/main/SymbolEntry.h"
#include "frame/main/TransferCommands.h"
#include "frame/main/VelSectionBar.h"
#include "frame/main/Workspaces.h"
#include "frame/manager/ManagedFrame.h"
#include "news/text/NewsHost.h"
#include "panekit/tools/ToolMgr.h"
#include "platform/frames/MDIFrameWnd.h"
#include "platform/windows/MessageLoop.h"
#include "ui/alerts/AlertInspector.h"
#include "ui/style/ColorSet.h"

class CTradeDesk;
struct NyDNotify;
struct VELS_NOTIFY;
enum class TradeAccounts;

// A main window. Several may be open; each keeps its settings under its number. It deletes itself with its window.
class CMainFrame : public CXTPMDIFrameWnd,
                   public IManagedFrame,
                   public IColorSetHost,
                   public IAlertInspectorHost,
                   public INewsHost,
                   public IOrderEntryHost {
public:
    // Makes a frame that is still hidden; null when that fails.
    static IManagedFrame* Open(int frameNumber);
    static std::vector<CMainFrame*> GetAllFrames();

    // Parts of the frame
    CWorkspaces& GetWorkspaces() { return m_workspaces; }
    CPageGate& GetPageGate() { return m_pageGate; }
    CPageCommands& GetPageCommands() { return m_pageCommands; }
    CFrameBars& GetBars() { return m_bars; }
    CFrameMenus& GetMenus() { return m_menus; }
    CKeloPaneManager& GetHelpPane() { return m_helpPane; }
    CNewsBars& GetNewsBars() { return m_newsBars; }
    CBookmarkBar& GetBookmarkBar() { return m_bookmarkBar; }
    CAutoPlayer& GetAutoPlayer() { return m_autoPlayer; }
    CSymbolEntry& GetSymbolEntry() { return m_symbolEntry; }
    CCommandStrings& GetCommandStrings() { return m_commandStrings; }
    CReportWorkspace& GetReports() { return m_reports; }
    // The trade side of this frame; null in the quote edition.
    CTradeDesk* GetTradeDesk() const { return m_tradeDesk.get(); }

    CFrameSettings& GetSettings() { return m_settings; }
    const CRegConfig& GetReg() const { return m_settings.GetReg(); }
    cstr GetSettingsSection() const { return m_settings.GetSection(); }
    bool IsCommandEnabled(UINT command);
    void SetColorStyle(int style);
    // Shows the frame in the colours of `style`. Without `style`, returns to the colours that the user has chosen.
    void OverrideColorStyle(std::optional<int> style);
    void OnPageShown();  // updates the frame when another page or work-space is shown
    // Updates the frame when the page has another symbol, name or modified mark, and when it was saved.
    void OnPageChanged();
    // writes the page's symbol into the symbol box, unless the user is typing there
    void ShowPageSymbol();
    void ShowListInActiveView(const CListID& list);
    void LoadKeys();  // loads the keys of the keyboard that the user has chosen

    // Overrides of IManagedFrame
    void InitialShow(FrameKind kind, const CWnd* placement) override;
    void OnConnStateChanged(int state) override { m_session.OnLoginState(state); }
    void OnLineStateChanged(QuoteLine line) override { m_session.OnQuoteLine(line); }
    void OnServerTime(CTime now) override;
    void SetWarning(int kind, bool on) override { m_bars.SetWarning(kind, on); }
    bool ShowsPage() const override;
    void RunLinkCommand(cstr arguments) override;
    void SaveSettings() override { m_settings.Save(); }
    bool SaveModified() override { return m_workspaces.SaveModified(); }
    std::vector<CString> SaveBeside() override { return m_workspaces.SaveBeside(); }
    void CloseForGood() override;

    // Overrides of IMainFrame
    CWnd& GetFrameWindow() override { return *this; }
    int GetFrameNo() const override { return m_number; }
    CToolMgr* GetToolMgr() override;
    CView* GetActiveWorkView() override;
    int GetCurWorkspace() const override;
    BOOL IsPlainFullScreen() const override;
    BOOL ExecuteCommandString(cstr command, int flags) override;
    void ExecuteFunction(int function, cstr argument) override;
    BOOL ActWhenFree(std::function<bool()> act) override;
    BOOL IsChangingSession() const override { return m_session.IsChanging(); }
    BOOL LookupSymbol(cstr typed, CString& id) override;
    void RequestSymbolSearch() override;
    BOOL OpenSymbolInActiveView(cstr id, BOOL queue) override;
    BOOL OpenSymbolPage(cstr id, SymbolPage page) override;
    BOOL GetSymbolPageUrl(cstr id, CString& url) override;
    void SetSymbolBoxText(cstr text, BOOL focus, BOOL show, int handOn) override;
    void AppendSymbolMenu(CMenu& menu, CStockKey* symbol) override;
    void SetDockGridsList(int mode, const CListID* list) override;

    IOrderEntry* GetOrderEntry() override;
    CColorSet* GetColorSet() override { return &m_colors; }
    CAlertInspector& GetAlertInspector() override { return m_alertInspector; }
    void ShowNewsItem(NewsItemPtr item) override { m_newsBars.ShowText(std::move(item)); }
    BOOL PreTranslateMessage(MSG* message) override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;
    void GetMessageString(UINT id, CString& message) const override;
    void OnUpdateFrameTitle(BOOL addToTitle) override;

protected:
    BOOL PreCreateWindow(CREATESTRUCT& create) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    explicit CMainFrame(int number);
    ~CMainFrame() override;

    // Messages
    int OnCreate(CREATESTRUCT* create);
    void OnClose();
    void OnDestroy();
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);
    void OnTradeAccounts(TradeAccounts news, const char* tsid);
    void OnTradeMessage(int kind);
    void OnInitCommandsPopup(CXTPControlPopup* popup);
    void OnInitMenuPopup(WPARAM menu, LPARAM);
    // hides the text of a headline, which must not come back together with the main frames
    void OnViewModeChanged() { m_newsBars.HideText(); }
    LRESULT PassToTradeDesk(WPARAM wParam, LPARAM lParam);
    void OnExit();
    void OnNewFrame(UINT command);
    void OnEscape();

    bool EnterTypedCode(MSG& message);
    bool IsPressBesideBars(const MSG& message) const;
    void ShowColors();
    void CreateTradePanes();

    const int m_number;
    CFrameSettings m_settings;
    CFrameSession m_session{*this};
    CColorSet m_colors;
    CToolMgr m_tools;
    CAlertInspector m_alertInspector;
    CVelSectionBar m_sectionBar;
    CKeloPaneManager m_helpPane;
    // m_pageOpenedBy: the user, the program or a timer. Kept until the trade windows have been told of the page.
    SymbolChange::By m_pageOpenedBy = SymbolChange::By::Itself;

    CFrameBars m_bars{*this};
    CNewsBars m_newsBars{*this};
    CFrameMenus m_menus{*this};
    CBookmarkBar m_bookmarkBar{*this};
    CWorkspaces m_workspaces{*this};
    CPageGate m_pageGate{*this};
    CPageCommands m_pageCommands{*this};
    CAutoPlayer m_autoPlayer{*this};
    CCommandStrings m_commandStrings{*this};
    CSymbolEntry m_symbolEntry{*this};
    CReportWorkspace m_reports{*this};
    CSettingsCommands m_settingsCommands{*this};
    CTransferCommands m_transferCommands{*this};
    std::unique_ptr<CTradeDesk> m_tradeDesk;

    // EnterTypedCode must get a mouse press before the pressed window takes the focus away from the symbol box.
    const CMessageHook m_beforeInput{[this](MSG& message) { return EnterTypedCode(message); }};
};
