// The news of the tick pane's symbol in the last month.

#include "modules/records/StockKey.h"
#include "news/list/SymbolNewsWnd.h"
#include "news/store/NewsCage.h"
#include "panes/tick/TickChildWnd.h"
#include "panes/tick/TickKinds.h"
#include "ui/style/Colors.h"

namespace {

constexpr UINT ID_LIST = 9100;
// Counted back from the last date given to the list in UpdateSource.
constexpr int DAYS_LISTED = 31;

// A frame around a news list that fills it. It chooses the list's source and passes on
// notifications, font and keys. Draw is empty because the list covers the client area.
class CTickNewsWnd : public CTickChildWnd {
    void OnSymbolChanged() override
    {
        // The source must be set first, or the list would reload the news of the previous symbol.
        UpdateSource();
        m_list.ReloadNews();
        OnFontChanged();
    }

    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override
    {
        // Other events leave the source as it is. A new source is in place before the list gets
        // the notice.
        if (ReplacesNews(event) || (changed && RestartsSymbol(event)))
            UpdateSource();
        m_list.OnNewsNotify(event, notice);
    }

    void OnFontChanged() override { m_list.SetTextFont(GetModeData().GetFont(FontKind::Text)); }
    void Draw(CDC&) override {}
    CString GetWithheldNotice(const CStockKey&) const override { return {}; }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    int OnCreate(CREATESTRUCT* cs)
    {
        // The list is a child window, so its parent must be created first. A result of -1 makes
        // Windows abandon the creation.
        return CTickChildWnd::OnCreate(cs) == -1 || !m_list.Create(this, ID_LIST) ? -1 : 0;
    }
    void OnSize() { m_list.MoveWindow(GetClientRect()); }
    void OnKeyDown(UINT key)
    {
        // Keys that the list does not use keep their default handling.
        if (!m_list.OnKey(key))
            Default();
    }

    void UpdateSource()
    {
        const CStockKey* symbol = GetStockKey();
        // SW_SHOWNA shows the list without activating it, so the user's focus stays where it is.
        m_list.ShowWindow(HasContent() ? SW_SHOWNA : SW_HIDE);
        if (!symbol)
            return m_list.SetNewsSource({});
        // News can be later than the last trading day. With trading on Friday and news on Sunday,
        // the period ends on Sunday and includes both.
        const int lastDate = std::max(symbol->GetTradingDate(), GetNewsCage().GetLastNewsDate());
        m_list.SetNewsSource({symbol->GetID(), lastDate, DAYS_LISTED, true});
    }

    CSymbolNewsWnd m_list{{.selectionColor = Color::NewsFocus}};
};

const MessageMap CTickNewsWnd::s_messages{&CTickChildWnd::s_messages,
                                          {
                                              {WM_CREATE, &CTickNewsWnd::OnCreate},
                                              {WM_SIZE, &CTickNewsWnd::OnSize},
                                              {WM_KEYDOWN, &CTickNewsWnd::OnKeyDown},
                                          }};

const TickView<CTickNewsWnd> view{TickKind::News};

}  // namespace
