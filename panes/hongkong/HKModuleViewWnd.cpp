// The page with the analysis of a Hong Kong stock: "module://16?0005.HK|list".
#include "app/MainFrameInterface.h"
#include "app/symbols/SymbolText.h"
#include "modules/utility/TextUtil.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneServices.h"
#include "panes/hongkong/HKPageWnd.h"

namespace {

constexpr UINT IDS_HONG_KONG_ANALYSIS = 39088;  // 港股分析
constexpr UINT ID_PAGE = 9676;
constexpr std::string_view SYMBOL_MARK = ";PG,";

class CHKModuleViewWnd : public CChildViewWnd {
public:
    void InitialUpdate() override
    {
        m_page.m_onSymbolChanged = [this] { RecordSymbol(); };
        ShowNextAddress();
    }

    BOOL ShowNextAddress() override
    {
        const CPageUrl& url = GetViewDocument()->GetPageUrl();
        const CString marked = GetSubstringAfter(url.GetUrl(), SYMBOL_MARK);
        const CString symbolAndList = GetSubstringBefore(marked.empty() ? url.GetQuery() : marked, ";");
        CListID list(ListType::Symbols, "");
        list.FromString(GetSubstringAfter(symbolAndList, "|"));
        m_page.ShowStock(GetSubstringBefore(symbolAndList, "|"), list);
        return TRUE;
    }

    void OnViewShown(BOOL shown) override { m_page.SetTabActive(shown); }
    BOOL GetCurrentSymbol(CString& id) const override { return m_page.GetSymbol(id) && !id.empty(); }
    BOOL GetCurrentListText(CString& list) const override { return m_page.GetListName(list); }
    BOOL CanTakeSymbol(cstr id) const override { return SymbolExists(GetSubstringBefore(id, "|")); }
    CString GetPlace() const override { return m_page.GetTabState(); }
    void ReturnToPlace(cstr place) override { m_page.ApplyTabState(place); }
    BOOL PreviewKey(UINT key) override { return m_page.OnSyncCommand(static_cast<int>(key)); }
    BOOL HandleTypedCode(CString& code) override { return m_page.RunKeyText(code); }

    BOOL HandleKey(UINT key) override
    {
        BOOL passOn = TRUE;
        return m_page.RunKeyCode(key, passOn) || (passOn && TranslateFunctionKey(key));
    }

    BOOL PreTranslateMessage(MSG* message) override
    {
        const bool isForTool =
            message->message == WM_CHAR && IsOwnKeyMessage(*message) && m_page.WantsToolKeys(message);
        return !isForTool && CChildViewWnd::PreTranslateMessage(message);
    }

    // The drawing tools get each command before the page does, as in a page of panes.
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override
    {
        IPaneTools* tools = GetPaneServices().tools;
        return (tools && tools->OnToolCommand(m_page, id, code, extra, handlerInfo))
               || m_page.OnCmdMsg(id, code, extra, handlerInfo)
               || CChildViewWnd::OnCmdMsg(id, code, extra, handlerInfo);
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    int OnCreate(CREATESTRUCT* cs)
    {
        return CChildViewWnd::OnCreate(cs) == -1 || !m_page.Create(this, ID_PAGE) ? -1 : 0;
    }
    void OnSize() { m_page.MoveWindow(GetClientRect()); }
    void OnSetFocus() { m_page.SetFocus(); }
    LRESULT OnShowSymbol(WPARAM symbol, LPARAM) { return m_page.SendMessage(WM_SHOW_SYMBOL, symbol); }

    // Writes the symbol into the page's address, so that the history can return to it.
    void RecordSymbol()
    {
        CvelDoc& document = *GetViewDocument();
        CString symbol, list;
        if (!GetCurrentSymbol(symbol))
            return;
        if (GetCurrentListText(list))
            symbol += "|" + list;
        const CPageUrl url(UrlKind::Module, document.GetPageUrl().GetPath(), symbol);
        if (url == document.GetPageUrl())
            return;
        document.SetPageUrl(url);
        document.RecordVisit();
    }

    CHKPageWnd m_page;
};

const MessageMap CHKModuleViewWnd::s_messages{&CChildViewWnd::s_messages,
                                              {
                                                  {WM_CREATE, &CHKModuleViewWnd::OnCreate},
                                                  {WM_SIZE, &CHKModuleViewWnd::OnSize},
                                                  {WM_SETFOCUS, &CHKModuleViewWnd::OnSetFocus},
                                                  {WM_SHOW_SYMBOL, &CHKModuleViewWnd::OnShowSymbol},
                                              }};

const ModuleView<CHKModuleViewWnd> moduleView{16, IDS_HONG_KONG_ANALYSIS};

}  // namespace
