// The root windows that show a page about one symbol under its quote. Their address ends in ";PG,symbol|list".
#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "app/UrlMacros.h"
#include "app/commands/PaneCommands.h"
#include "app/symbols/SymbolText.h"
#include "market/StockList.h"
#include "modules/common/Messages.h"
#include "modules/quotes/Connection.h"
#include "modules/utility/TextUtil.h"
#include "pages/config/MenuConfig.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/SymbolMenu.h"
#include "panes/company/BaseAttrWnd.h"
#include "panes/tick/TickChildWnd.h"
#include "panes/tick/TickKinds.h"
#include "web/HtmlViewWnd.h"
#include "web/WebAccess.h"

namespace {

constexpr UINT IDS_NOT_FOR_SYMBOL = 35082;  // 此商品不適用這項內容
constexpr UINT IDS_LOADING = 40000;         // 資料讀取中..
constexpr UINT IDS_BASE_ATTR = 42067;       // 基本分析頁面
constexpr UINT IDC_QUOTE_STRIP = 9655;
constexpr std::string_view symbolMark = ";PG,";

// A web page with a quote strip above it. LoadPage reads symbol and list from the document's
// address, and ChangeSymbol writes them back. Both call SetSymbol before ShowContent, so the
// symbol is in place when the content is chosen. A derived class replaces the content by
// overriding ShowContent.
class CF10ProfileView : public CHtmlViewWnd {
public:
    BOOL GetCurrentSymbol(CString& id) const override
    {
        id = m_symbol ? m_symbol->GetID() : CString();
        return !id.empty();
    }

    BOOL GetCurrentListText(CString& list) const override { return !(list = m_list).empty(); }
    BOOL CanTakeSymbol(cstr id) const override { return SymbolExists(GetSubstringBefore(id, "|")); }
    BOOL HandleTypedCode(CString& code) override;

protected:
    virtual void ShowContent(bool isFirst);
    // Called when a data block of m_symbol has changed. It does nothing here, because the web page
    // does not come from that block.
    virtual void OnOverviewChanged() {}

    std::unique_ptr<CStockKey> m_symbol;

private:
    void LoadPage() override;
    void ChangeSymbol(cstr symbol) override;
    void Refresh() override;
    void MoveHtmlCtrl(int cx, int cy) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnNeighbour(UINT command) { ChangeSymbol(GetAdjacentSymbol(command)); }
    void OnUpdateNeighbour(CCmdUI* item) { item->Enable(!GetAdjacentSymbol(item->m_nID).empty()); }
    void OnSymbolPage(UINT command);
    void OnAddToList();

    void SetSymbol(cstr symbolAndList);
    CString GetAdjacentSymbol(UINT command) const;

    CString m_list;
    // Refers to the pointer m_symbol, not to the key behind it, and so sees each new key that
    // SetSymbol puts there. Being declared after m_symbol, it is destroyed first.
    CBaseAttrWnd m_strip{m_symbol, GetFontSize()};
};

const MessageMap CF10ProfileView::s_messages{
    &CHtmlViewWnd::s_messages,
    {
        {WM_QUOTE_EVENT, &CF10ProfileView::OnQuoteEvent},
        {Command{PaneCommand::PreviousSymbol, PaneCommand::NextSymbol}, &CF10ProfileView::OnNeighbour},
        {UpdateCommand{PaneCommand::PreviousSymbol, PaneCommand::NextSymbol}, &CF10ProfileView::OnUpdateNeighbour},
        {Command{PaneCommand::OpenTrendPage, PaneCommand::OpenTechnicalPage}, &CF10ProfileView::OnSymbolPage},
        {Command{PaneCommand::AddToList}, &CF10ProfileView::OnAddToList},
    }};

// Opens the analysis page of the symbol. Whether the user types "*999" or "/999" depends on the keyboard type.
BOOL CF10ProfileView::HandleTypedCode(CString& code)
{
    if (code != "*999" && code != "/999")
        return FALSE;
    if (m_symbol && IsSpecialSubType16(m_symbol->GetSymbolType(), m_symbol->GetSubType()))
        GetMainFrame(this)->ExecuteCommandString(
            "module://16?" + m_symbol->GetID() + (m_list.empty() ? "" : "|") + m_list, 0);
    else
        ShowMessageBoxById(this, IDS_NOT_FOR_SYMBOL);
    return TRUE;
}

// ShowContent loads the web page about m_symbol. With `isFirst`, the page's address is the document's own; otherwise it
// comes from the menu configuration.
void CF10ProfileView::ShowContent(bool isFirst)
{
    const CString given = GetOwnDocument()->GetPageUrl().GetUrl();
    if (!m_symbol)
        ShowHtml("");
    else if (isFirst)
        NavigateUrl(WithSymbolInAddress(given, m_symbol->GetID()), m_symbol->GetID());
    else
        NavigateUrl(Format(GetMenuConfig().GetUrlByType(PROFILE_URL_TYPE), m_symbol->GetID(), m_symbol->GetSymbolType(),
                           m_symbol->GetSubType()));
}

void CF10ProfileView::LoadPage()
{
    m_strip.Create(nullptr, "", WS_CHILD | WS_VISIBLE, {}, this, IDC_QUOTE_STRIP);
    OnSize();
    const CPageUrl& url = GetOwnDocument()->GetPageUrl();
    // Three sources are tried in turn: the text after the mark, then a module's query or the
    // symbol found in a web address, and at last the default symbol. From ";PG,A|L;x" the part
    // "A|L" remains.
    CString symbol = GetSubstringAfter(url.GetUrl(), symbolMark);
    if (symbol.empty())
        symbol = url.GetKind() == UrlKind::Module ? url.GetQuery() : GetSymbolOfAddress(url.GetUrl());
    symbol = GetSubstringBefore(symbol, ";");
    SetSymbol(symbol.empty() ? ExpandUrlMacros("[PELM.DEFSYMBOL0]") : symbol);
    ShowContent(true);
}

void CF10ProfileView::ChangeSymbol(cstr symbol)
{
    if (!CanTakeSymbol(symbol))
        return;
    // A symbol that arrives without a list keeps the present one: with list L, "B" becomes "B|L".
    // Stepping to a neighbour therefore stays within the list.
    SetSymbol(symbol.Contains("|") || m_list.empty() ? symbol : CString(symbol + '|' + m_list));
    CvelDoc& document = *GetOwnDocument();
    const bool isModule = document.GetPageUrl().GetKind() == UrlKind::Module;
    // Cuts off the old mark and symbol, so that repeated changes do not pile up marks in the
    // address. A module's address is built anew from its path.
    const CString start = isModule ? CString(ComposePageUrl(UrlKind::Module, document.GetPageUrl().GetPath()) + '?')
                                   : GetSubstringBefore(document.GetPageUrl().GetUrl(), symbolMark);
    if (CPageUrl url;
        url.Parse(fmt::format("{}{}{}{}{}", start, symbolMark, m_symbol->GetID(), m_list.empty() ? "" : "|", m_list))) {
        document.SetPageUrl(url);
        if (isModule)  // web pages enter the history later, when they have loaded and their titles are known
            document.RecordVisit();
    }
    ShowContent(false);
}

void CF10ProfileView::Refresh()
{
    if (m_symbol) {
        // The buffered values and the overview are dropped first, so that the update and
        // ShowContent do not work with the old ones.
        m_symbol->ClearBuffer();
        m_symbol->ReleaseDBData(DBBlock::Overview);
        m_symbol->UpdateQuote();
    }
    m_strip.Invalidate();
    ShowContent(true);
}

void CF10ProfileView::MoveHtmlCtrl(int cx, int cy)
{
    // The strip takes its height first and the page gets the rest. In a window lower than the
    // strip, the page's height is 0 instead of negative.
    const int height = CBaseAttrWnd::GetHeight(GetFontSize());
    m_strip.MoveWindow(0, 0, cx, height);
    GetHtmlCtrl().MoveWindow(0, height, cx, std::max(cy - height, 0));
}

void CF10ProfileView::OnQuoteEvent(int event, const NyDNotify* notice)
{
    CHtmlViewWnd::OnQuoteEvent(event, notice);
    if (!m_symbol || !m_symbol->OnNyDSDataNotify(event, notice))
        return;
    m_strip.Invalidate();
    // A restart reloads the whole content, which covers a changed overview too, hence the else.
    if (RestartsSymbol(event))
        ShowContent(true);
    else if (event == NyDEvent::DBDataChange)
        OnOverviewChanged();
}

void CF10ProfileView::OnSymbolPage(UINT command)
{
    if (CString id; GetCurrentSymbol(id))
        GetMainFrame(this)->OpenSymbolPage(id, command == PaneCommand::OpenTrendPage ? SymbolPage::Trend
                                                                                     : SymbolPage::Technical);
}

void CF10ProfileView::OnAddToList()
{
    CListID list;
    list.FromString(m_list);
    if (m_symbol)
        AddSymbolsToList(*this, m_symbol->GetID(), list.GetID());
}

void CF10ProfileView::SetSymbol(cstr symbolAndList)
{
    m_list = GetSubstringAfter(symbolAndList, "|");
    // The new key replaces and destroys the old one, so no pointer to the old key may be kept
    // across this call.
    m_symbol = GetStockMgr()->CreateStockKey(GetSubstringBefore(symbolAndList, "|"));
    if (m_symbol)
        m_symbol->UpdateQuote();
    m_strip.Invalidate();
}

// The next or previous symbol of the list; empty at its ends. A symbol that is not in the list counts as its first.
CString CF10ProfileView::GetAdjacentSymbol(UINT command) const
{
    CListID id;
    // Without a symbol, or with an empty or unreadable list, no list is made. The empty result
    // then disables the commands in OnUpdateNeighbour.
    const std::unique_ptr<CStockList> list =
        m_symbol && !m_list.empty() && id.FromString(m_list) ? GetStockMgr()->CreateStockList(id) : nullptr;
    if (!list)
        return {};
    // From index 2 this asks for 3 or 1. A symbol that is not found counts as index 0, so the next
    // one is at 1, while the previous one would be at -1, outside the list.
    return list->GetSymbolID(std::max(list->FindSymbol(m_symbol->GetID()), 0)
                             + (command == PaneCommand::NextSymbol ? 1 : -1));
}

// Shows the quote service's own overview in place of the web page.
class CBaseAttrViewWnd : public CF10ProfileView {
    // Ignores the flag, since the overview depends on the symbol and not on an address. If only
    // the loading notice can be shown, OnOverviewChanged calls this again when the data arrives.
    void ShowContent(bool) override { ShowBaseAttrHtml(*this, m_symbol.get()); }
    void OnOverviewChanged() override { ShowContent(false); }
    BOOL CanPrint(UINT) const override { return TRUE; }
    BOOL PrintItself(UINT) override { return FALSE; }
};

const UrlView<CF10ProfileView> profileView{UrlKind::Profile, IDS_LOADING, CHtmlViewWnd::CheckAddress};
const ModuleView<CBaseAttrViewWnd> baseAttrView{7, IDS_BASE_ATTR};

}  // namespace
