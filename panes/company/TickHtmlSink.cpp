// The views of the tick pane that show a web page about its symbol.
#include "app/StockMgrUtil.h"
#include "modules/records/StockKey.h"
#include "pages/config/MenuConfig.h"
#include "panekit/framework/PageView.h"
#include "panes/company/BaseAttrWnd.h"
#include "panes/tick/TickChildWnd.h"
#include "panes/tick/TickKinds.h"
#include "platform/resources/Resources.h"
#include "protocol/feed/Events.h"
#include "web/HtmlViewWnd.h"

namespace {

constexpr UINT IDS_NO_BASE_ATTR = 42068;         // 本商品不支援基本分析頁面！
constexpr UINT IDS_SYMBOL_WITHOUT_TYPE = 60085;  // TPFI.TW
constexpr UINT IDC_VIEW = 7544;

// Number of the company pages' address in the menu configuration. The address takes page number, type and sub-type.
constexpr int companyDataUrlType = 7;
constexpr int basicInfoKind = 22;

// For each kind of view, the number of its page on the content server.
const std::map<int, int> pageOfKind{
    {10, 3},  {11, 4},  {14, 41}, {15, 5},  {16, 7},  {17, 8},  {20, 10}, {basicInfoKind, 11},
    {23, 12}, {24, 13}, {25, 14}, {29, 39}, {32, 19}, {33, 20}, {34, 18}, {35, 21},
    {36, 40}, {41, 45}, {44, 46}, {48, 55}};

// A web page in a tick pane. Its scripts can store one text in the pane's settings.
class CTickHtmlSink : public CHtmlViewWnd {
    void SetPaneValue(cstr name, cstr value) override
    {
        auto* view = FindAncestor<CTickChildWnd>();
        if (name == "TickSubMode" && std::exchange(view->GetModeData().m_htmlSetting, value) != value)
            view->GetHost().MarkPageModified(Modified::View);
    }

    CString GetPaneValue(cstr name) override
    {
        return name == "TickSubMode" ? FindAncestor<CTickChildWnd>()->GetModeData().m_htmlSetting : CString();
    }
};

// A page about a company inside a tick pane, loaded only while it is shown. The pane keeps the focus, and so the keys.
class CTickHtmlSinkBaseWnd : public CTickChildWnd {
public:
    void OnSymbolChanged() override
    {
        if (!m_view.GetSafeHwnd()) {
            m_view.CreateIn(*this, IDC_VIEW);
            m_view.GetHtmlCtrl().SetNoFocus(true);
        }
        m_view.SetFontSize(GetModeData().m_font);
        if (CStockKey* symbol = GetStockKey(); symbol && GetStockMgr()->IsSymbolExchAuthorized(symbol->GetID()))
            LoadPage(*symbol);
        else
            m_view.ShowNotice(IDS_NO_BASE_ATTR);
    }

    void OnShowContent(bool shown) override
    {
        if (shown)
            OnSymbolChanged();
        else if (m_view.GetSafeHwnd())
            m_view.NavigateUrl("about:blank");
    }

    // does nothing, because m_view gets the quote events itself
    void OnNyDDataNotify(int, const NyDNotify&, bool) override {}
    void OnFontChanged() override { m_view.SetFontSize(GetModeData().m_font); }

protected:
    virtual void LoadPage(CStockKey& symbol)
    {
        const CString id = IdOf(symbol);
        const bool hasType = id != LoadString(IDS_SYMBOL_WITHOUT_TYPE);
        CString url = Format(GetMenuConfig().GetUrlByType(companyDataUrlType), pageOfKind.at(GetKind()),
                             hasType ? symbol.GetSymbolType() : -1, hasType ? symbol.GetSubType() : -1);
        if (!GetModeData().m_selectRotatePaneID.empty())
            url += GetHost().IsKindSupported(GetKind()) ? "&support=1" : "&support=0";
        m_view.NavigateUrl(url, id);
    }

    static CString IdOf(const CStockKey& symbol)
    {
        return symbol.GetReadID().empty() ? symbol.GetID() : symbol.GetReadID();
    }

    CTickHtmlSink m_view;

private:
    void Draw(CDC&) override {}
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnSize() { m_view.MoveWindow(GetClientRect()); }
    void PassToPage() { m_view.GetHtmlCtrl().SendMessage(GetCurrentMessage()->message, GetCurrentMessage()->wParam); }
};

const MessageMap CTickHtmlSinkBaseWnd::s_messages{&CTickChildWnd::s_messages,
                                                  {
                                                      {WM_SIZE, &CTickHtmlSinkBaseWnd::OnSize},
                                                      {WM_KEYDOWN, &CTickHtmlSinkBaseWnd::PassToPage},
                                                      {WM_VSCROLL, &CTickHtmlSinkBaseWnd::PassToPage},
                                                  }};

// The profile of a company, as a view of the tick pane.
class CF10QuickWatchWnd : public CTickHtmlSinkBaseWnd {
    void LoadPage(CStockKey& symbol) override
    {
        m_view.NavigateUrl(Format(GetMenuConfig().GetUrlByType(PROFILE_URL_TYPE), IdOf(symbol), symbol.GetSymbolType(),
                                  symbol.GetSubType()));
    }
};

// The quote service's own overview, as a view of the tick pane. No TickKind stands for it: page files name the class.
class CQuickWatchWnd : public CTickHtmlSinkBaseWnd {
    void LoadPage(CStockKey& symbol) override { ShowBaseAttrHtml(m_view, &symbol); }

    void OnNyDDataNotify(int event, const NyDNotify&, bool changed) override
    {
        if (changed && event == NyDEvent::DBDataChange)
            OnSymbolChanged();
    }
};

bool HasBasicInfo(const CStockAttr& symbol)
{
    constexpr int subTypesWithout[] = {102, 201, 203};
    return symbol.GetSymbolType() != SymbolType::ForeignStock
           || std::ranges::count(subTypesWithout, symbol.GetSubType()) == 0;
}

const bool areKindsRegistered = [] {
    for (const int kind : pageOfKind | std::views::keys)
        TickView<CTickHtmlSinkBaseWnd>{kind, kind == basicInfoKind ? HasBasicInfo : nullptr};
    return true;
}();

const TickView<CF10QuickWatchWnd> profileView{QUICK_WATCH_KIND};
const MadeByName<CQuickWatchWnd> overviewByName{"CQuickWatchWnd"};

}  // namespace
