/*
 * Shows headlines as a list, a list with text, a ticker or a text alone. All views draw on m_news.
 * Requery fills it anew and resets the views when the filter or the symbol list changes, while
 * quote events update it and end in OnNewsUpdate, which keeps the list's state. Changes of the
 * display go through ApplyDisplayType, which settles the focus and the text before the layout. The
 * pane itself holds the keyboard focus, and m_isDetailFocused tells whether keys are meant for the
 * text.
 */
#include "panes/news/NewsPaneWnd.h"

#include "app/StockMgrUtil.h"
#include "market/StockList.h"
#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "news/store/NewsCage.h"
#include "platform/drawing/DC.h"
#include "platform/printing/PrintedTable.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_ALL_NEWS = 43692;         // 全部新聞
constexpr UINT IDS_SYMBOL_FILTER = 43694;    // (商品新聞過濾)
constexpr UINT IDS_CATEGORY_FILTER = 43695;  // (新聞類別過濾)
constexpr UINT IDM_NEWS_PANE = 9051;
constexpr UINT ID_SHOW_TITLE = 7502, ID_FAST = 9052;
constexpr UINT ID_LIST = 9075, ID_DETAIL = 9081, ID_TICKER = 9082;
constexpr int SPLITTER_HEIGHT = 4;

constexpr UINT IDS_WINDOW_TYPE = 36012;  // 即時新聞
const WindowType<CNewsModeData, CNewsPaneWnd> windowType(IDS_WINDOW_TYPE);

}  // namespace

const MessageMap CNewsPaneWnd::s_messages{
    &CTickerPaneWnd::s_messages,
    {
        {WM_CREATE, &CNewsPaneWnd::OnCreate},
        {WM_QUOTE_EVENT, &CNewsPaneWnd::OnQuoteEvent},
        {WM_LOGIN_EVENT, &CNewsPaneWnd::OnListsChanged},
        {WM_REFRESH_PANE, &CNewsPaneWnd::OnRefresh},
        {WM_KEYDOWN, &CNewsPaneWnd::OnKeyDown},
        {WM_LBUTTONDOWN, &CNewsPaneWnd::OnLButtonDown},
        {WM_MOUSEMOVE, &CNewsPaneWnd::OnMouseMove},
        {WM_LBUTTONUP, &CNewsPaneWnd::OnLButtonUp},
        {WM_SETCURSOR, &CNewsPaneWnd::OnSetCursor},
        {Notification{CNewsGrid::HEADLINE_OPENED, ID_LIST}, &CNewsPaneWnd::OnHeadlineOpened},
        {Notification{CNewsGrid::SELECTION_CHANGED, ID_LIST}, &CNewsPaneWnd::OnSelectionChanged},
        {Notification{CNewsGrid::ROW_DBLCLK, ID_LIST}, &CNewsPaneWnd::OnRowDoubleClicked},
        {Command{CNewsDetailWnd::ID_CLOSE}, &CNewsPaneWnd::OnCloseDetail},
    }};

// m_news is declared before m_list, so it already exists when the list's constructor receives it.
// Keep that order in the class.
CNewsPaneWnd::CNewsPaneWnd()
    : CTickerPaneWnd({IDM_NEWS_PANE, ID_SHOW_TITLE, ID_FAST})
    , m_list(m_news, {.hasLatestButton = true, .selectionColor = Color::NewsFocus})
{
}

// Defined here, where CStockList is a complete type, because the unique_ptr needs that to delete
// the list.
CNewsPaneWnd::~CNewsPaneWnd() = default;

void CNewsPaneWnd::InitialUpdate()
{
    if (IsReady())
        return;
    CPaneWnd::InitialUpdate();
    OnFontChanged();
    Requery();
}

void CNewsPaneWnd::ApplyModeData(CModeData* edited)
{
    // A copy, not a reference: the base class call changes the settings in place, and the old
    // values are needed for the comparison.
    const CNewsModeData before = Settings();
    CPaneWnd::ApplyModeData(edited);
    const CNewsModeData& now = Settings();
    // Only a change of the filter, the symbol filter or the list costs a new query. A new type,
    // speed or font needs no more than OnFontChanged, which also applies the display type.
    if (static_cast<const NewsFilter&>(now) != before || now.m_filterSymbol != before.m_filterSymbol
        || now.m_listID.ToString() != before.m_listID.ToString())
        Requery();
    OnFontChanged();
    if (now.m_filterSymbol) {
        BroadcastSymbolList();
        RefreshActiveFrame();
    }
}

void CNewsPaneWnd::OnFontChanged()
{
    m_list.SetTextFont(Settings().GetFont(FontKind::Text));
    m_detail.SetFonts(Settings().m_font);
    ApplyDisplayType();
}

// Escape works in two steps: the first takes the focus from the text, the next closes the text.
// From TextAlone the second step leads to the list, as SetShowDetail switches the type.
BOOL CNewsPaneWnd::RunKeyCode(UINT key, BOOL& passOn)
{
    if (key != VK_ESCAPE || !Settings().ShowsText())
        return CPaneWnd::RunKeyCode(key, passOn);
    if (m_isDetailFocused)
        FocusDetail(false);
    else
        SetShowDetail(false);
    passOn = FALSE;
    return TRUE;
}

// Prints the headlines in view, then the open text.
std::unique_ptr<PrintedTable> CNewsPaneWnd::PreparePrint()
{
    constexpr int TICKER_ROWS = 10;
    auto table = std::make_unique<PrintedTable>();
    table->isWhole = false;
    table->title = Settings().m_showTitle ? GetHeaderText() : CString();
    table->columns.assign(2, {.align = PrintedTable::Align::Left});
    const auto addHeadline = [&](const CNewsItem& item) {
        table->rows.push_back({{item.GetDateText() + " " + item.GetTimeText()}, {item.title}});
    };
    const int rows = Settings().m_type == CNewsModeData::Ticker ? TICKER_ROWS : m_list.GetVisibleRowCount();
    // Stops at the last headline: with the top at 5, 12 rows in view and 9 headlines, it prints
    // those with index 5 to 8.
    for (int index = m_list.GetTop(); index < std::min(m_list.GetTop() + rows, m_news.GetCount()); ++index)
        addHeadline(*m_news.GetItem(index));
    if (const CNewsHtml& page = m_detail.GetPage(); Settings().ShowsText() && page.GetItem()) {
        // A row of two empty cells separates the open text from the headlines.
        table->rows.emplace_back(2);
        addHeadline(*page.GetItem());
        table->rows.push_back({{}, {PlainTextOf(page.GetText())}});
    }
    return table;
}

// Called when the pane has become the active one, or no longer is: the title of the text shows that.
void CNewsPaneWnd::ActivateDrawTools(BOOL active)
{
    CTickerPaneWnd::ActivateDrawTools(active);
    m_detail.Invalidate();
}

// Sees a click before the child window does, so the focus mark follows the click whichever child
// is hit. SetFocus then keeps the keyboard with the pane, and the message still goes on to its
// target.
BOOL CNewsPaneWnd::PreTranslateMessage(MSG* message)
{
    if (message->message == WM_LBUTTONDOWN) {
        FocusDetail(message->hwnd == m_detail.m_hWnd || message->hwnd == m_detail.GetPage().m_hWnd);
        SetFocus();
    }
    return CPaneWnd::PreTranslateMessage(message);
}

CTickerPaneWnd::TickerParts CNewsPaneWnd::GetTickerParts()
{
    return {m_ticker, Settings().m_type == CNewsModeData::Ticker, Settings().m_speed, Settings().m_showTitle};
}

void CNewsPaneWnd::PaintContent(CDC* dc)
{
    dc->FillSolidRect(m_splitter, GetColorSet().GetColor(Color::ChartBorder));
}

// FALSE means that the pane does not follow lists or not this type of list. A list that is already
// shown returns TRUE without a new query, so the text and the scroll position stay.
BOOL CNewsPaneWnd::OnListSync(const CListID& list, cstr)
{
    CNewsModeData& settings = Settings();
    if (!settings.m_filterSymbol || !settings.AcceptsListType(list.GetType()))
        return FALSE;
    if (list.ToString() != settings.m_listID.ToString()) {
        settings.SetListID(list);
        Requery();
        SetPageModified(Modified::View);
    }
    return TRUE;
}

// Returning -1 makes Windows give up creating the window.
int CNewsPaneWnd::OnCreate(CREATESTRUCT* cs)
{
    if (CPaneWnd::OnCreate(cs) == -1 || !m_list.Create(this, ID_LIST) || !m_detail.Create(this, ID_DETAIL)
        || !m_ticker.Create(this, ID_TICKER))
        return -1;
    m_detail.GetPage().m_onSymbolClicked = [this](cstr id) { SetPageSymbol(id, TRUE, TRUE); };
    return 0;
}

void CNewsPaneWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (!IsReady())
        return;
    if (event == NyDEvent::ExchChange || event == NyDEvent::GroupTypeChange || event == NyDEvent::GroupChange)
        OnListsChanged();
    else if (ReplacesNews(event) ? m_news.QueryNews(MakeCriteria())
                                 : event == NyDEvent::NewsTick && m_news.InsertNews(notice->As<NewsDetail>()))
        OnNewsUpdate();
}

void CNewsPaneWnd::OnListsChanged()
{
    // A missing m_symbols also leads to a query, so a list that could not be made earlier gets
    // another try.
    if (IsReady() && Settings().m_filterSymbol && (!m_symbols || !m_symbols->IsCurrent()))
        Requery();
}

// Requests new headlines, and the open text again in case it never arrived.
void CNewsPaneWnd::OnRefresh()
{
    if (!IsReady())
        return;
    GetNewsCage().UpdateNews(Settings().m_providers);
    m_detail.ShowNews(m_detail.GetPage().GetItem());
}

// The order of the cases matters: Space is tested first so that it can also lead back from the
// text. While the text has the focus, only the four scrolling keys are passed on, and others are
// dropped. The ticker case is tested before m_list.OnKey, so a hidden list gets no keys.
void CNewsPaneWnd::OnKeyDown(UINT key)
{
    const CNewsModeData& settings = Settings();
    if (key == VK_SPACE && settings.ShowsText()) {
        FocusDetail(!m_isDetailFocused);
    } else if (m_isDetailFocused || settings.m_type == CNewsModeData::TextAlone) {
        if (key == VK_UP || key == VK_DOWN || key == VK_PRIOR || key == VK_NEXT)
            m_detail.GetPage().SendMessage(WM_KEYDOWN, key);
    } else if (key == VK_RETURN && settings.m_type == CNewsModeData::ListAndText) {
        // Return closes the text if it belongs to the selected headline; otherwise it opens the
        // selected one.
        if (settings.ShowsText() && m_news.FindNews(m_detail.GetPage().GetItem()) == m_list.GetSelected())
            SetShowDetail(false);
        else
            OpenSelectedInDetail();
    } else if (settings.m_type == CNewsModeData::Ticker || !m_list.OnKey(key)) {
        Default();
    }
}

void CNewsPaneWnd::OnLButtonDown(UINT, CPoint point)
{
    if (m_splitter.PtInRect(point))
        SetCapture([this, top = Settings().m_topSize, down = Settings().m_downSize] {
            Settings().m_topSize = top;
            Settings().m_downSize = down;
            LayoutChildren();
        });
}

void CNewsPaneWnd::OnMouseMove(UINT, CPoint point)
{
    const int room = GetClientRect().Height() - SPLITTER_HEIGHT;
    const int highest = GetBodyRect().top + m_list.GetRowHeight(), lowest = room - m_detail.GetMinHeight();
    // When the window is too low for one row and the text's title bar, there is no valid position,
    // and std::clamp must not be called with crossed limits.
    if (!HasCapture() || highest > lowest)
        return;
    // The two sizes become heights whose sum is the room, so LayoutChildren gets the same position
    // back. In a client 404 high with the pointer at 152, they are 150 and 250, and 400 * 150 /
    // 400 is 150 again.
    Settings().m_topSize = std::clamp(point.y - SPLITTER_HEIGHT / 2, highest, lowest);
    Settings().m_downSize = room - Settings().m_topSize;
    LayoutChildren();
    SetPageModified(Modified::View);
}

void CNewsPaneWnd::OnLButtonUp()
{
    if (HasCapture())
        ReleaseCapture();
}

BOOL CNewsPaneWnd::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    // An empty splitter contains no point, so the usual cursor stays when only one of the two
    // parts is shown.
    if (!m_splitter.PtInRect(point))
        return CPaneWnd::OnSetCursor(under, hitTest, message);
    SetCursor(LoadCursor(IDC_SIZENS));
    return TRUE;
}

void CNewsPaneWnd::OnHeadlineOpened(NMHDR*, LRESULT* result)
{
    // Must be noted before the text is opened below, or it would be true after every click in this
    // mode.
    m_wasOpen = Settings().ShowsText() && m_news.FindNews(m_detail.GetPage().GetItem()) == m_list.GetSelected();
    *result = Settings().m_type == CNewsModeData::ListAndText;
    if (*result)
        OpenSelectedInDetail();
}

// A double click closes a text, unless its first click has just opened it.
void CNewsPaneWnd::OnRowDoubleClicked()
{
    if (m_wasOpen)
        OnCloseDetail();
}

void CNewsPaneWnd::OnSelectionChanged()
{
    // A pin only stops the text from following the selection; opening a headline or a new query
    // replaces it all the same.
    if (Settings().ShowsText() && !m_detail.IsPinned())
        m_detail.ShowNews(m_list.GetSelectedItem());
}

// The order matters: MakeCriteria reads m_symbols, the list is reset on the new headlines, and the
// text takes the item that is selected after that.
void CNewsPaneWnd::Requery()
{
    m_symbols = Settings().m_filterSymbol ? GetStockMgr()->CreateStockList(Settings().m_listID) : nullptr;
    m_news.QueryNews(MakeCriteria());
    m_list.Reset();
    m_ticker.ReplaceNews(m_news);
    m_detail.ShowNews(Settings().ShowsText() ? m_list.GetSelectedItem() : nullptr);
    Invalidate();
}

// Makes the filter for the headlines. If none of the chosen providers is on offer, news of all others are shown until
// one of them is back.
CNewsCriteria CNewsPaneWnd::MakeCriteria() const
{
    CNewsCriteria criteria = Settings().MakeCriteria();
    if (std::ranges::none_of(Settings().m_providers, [](cstr id) { return GetNewsCage().HasProvider(id); }))
        criteria.providers.reset();
    // An empty set is not the same as no set: with an empty or missing list the symbol filter
    // stays on, though no symbol is added.
    if (Settings().m_filterSymbol)
        criteria.symbols.emplace();
    for (int position = 0; m_symbols && position < m_symbols->GetCount(); ++position)
        criteria.AddSymbolNewsIDs(m_symbols->GetSymbolID(position));
    return criteria;
}

void CNewsPaneWnd::OnNewsUpdate()
{
    m_ticker.AddNews(m_news);
    // The flag tells the list that the user has selected something in the visible text.
    m_list.Resync(Settings().ShowsText() && !m_detail.GetPage().GetSelectedText().empty());
    Invalidate();
}

// Without a visible text the focus must go back to the list, or OnKeyDown would keep sending keys
// to a hidden page. A text that is already visible is kept, but a hidden one is loaded again,
// since OnSelectionChanged does not update it while it is hidden.
void CNewsPaneWnd::ApplyDisplayType()
{
    if (!Settings().ShowsText())
        FocusDetail(false);
    else if (!m_detail.GetPage().GetItem() || (m_detail.GetStyle() & WS_VISIBLE) == 0)
        m_detail.ShowNews(m_list.GetSelectedItem());
    ApplyDisplay();
}

void CNewsPaneWnd::LayoutChildren()
{
    const CNewsModeData& settings = Settings();
    const CRect client = GetClientRect();
    const bool showsList = settings.m_type == CNewsModeData::List || settings.m_type == CNewsModeData::ListAndText;
    CRect list = GetBodyRect(), detail = client;
    m_splitter = {};
    if (showsList && settings.ShowsText()) {
        const int room = client.Height() - SPLITTER_HEIGHT;
        // With a room of 300 and sizes of 1 and 2 the list gets 300 * 1 / 3 = 100.
        const int share = room * settings.m_topSize / (settings.m_topSize + settings.m_downSize);
        // The minimum leaves room for the text's title bar. The maximum is applied last, so in a
        // very low window the one row of the list wins.
        list.bottom = std::max(std::min(share, room - m_detail.GetMinHeight()), list.top + m_list.GetRowHeight());
        m_splitter = {0, list.bottom, client.right, list.bottom + SPLITTER_HEIGHT};
        detail.top = m_splitter.bottom;
    }
    Place(m_list, showsList, list);
    Place(m_detail, settings.ShowsText(), detail);
    Invalidate();
}

void CNewsPaneWnd::SetShowDetail(bool show)
{
    CNewsModeData& settings = Settings();
    if (settings.ShowsText() == show)
        return;
    // Also leaves TextAlone and Ticker, since only ListAndText can show or hide the text beside
    // the list.
    settings.m_type = CNewsModeData::ListAndText;
    settings.m_showDetailWnd = show;
    ApplyDisplayType();
    SetPageModified(Modified::Settings);
}

void CNewsPaneWnd::OpenSelectedInDetail()
{
    SetShowDetail(true);
    // Needed even after SetShowDetail, which returns early if the text is open and then leaves the
    // former item in it.
    m_detail.ShowNews(m_list.GetSelectedItem());
}

void CNewsPaneWnd::FocusDetail(bool isOn)
{
    m_isDetailFocused = isOn;
    m_detail.SetFocusMark(isOn);
    m_list.SetFocused(!isOn);
}

// Names the chosen providers that are on offer. If there are none, the header says that all news
// are shown, which matches what MakeCriteria does in that case.
CString CNewsPaneWnd::GetHeaderText() const
{
    const CNewsModeData& settings = Settings();
    CString text;
    for (const NewsProviderInfo& provider : GetNewsCage().GetProviders()) {
        if (settings.m_filterProvider && std::ranges::count(settings.m_providers, provider.id) > 0)
            text += provider.name + "  ";
    }
    if (text.empty())
        text = LoadString(IDS_ALL_NEWS);
    if (settings.m_filterCat)
        text += LoadString(IDS_CATEGORY_FILTER);
    if (settings.m_filterSymbol)
        text += LoadString(IDS_SYMBOL_FILTER);
    return text;
}
