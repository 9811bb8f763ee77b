// The trade book: the account views in a window of their own, which can be pinned above all others.
#include "app/MainFrameInterface.h"
#include "trade/frame/PinnedDlg.h"
#include "trade/frame/TradeWindows.h"
#include "trade/frame/book/TradeBookWnd.h"

namespace {

constexpr UINT IDD_TRADE_BOOK = 11080;
constexpr UINT bookId = 9988;

class CTradeBookDlg : public CPinnedDlg, public ITradeWindow {
public:
    void Open(IMainFrame& frame) override
    {
        if (!m_hWnd) {
            if (!CreateOver(frame.GetFrameWindow(), IDD_TRADE_BOOK) || !m_book.Create(*this, bookId))
                return;
            SetResize(&m_book, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
        }
        if (IsWindowVisible() && !IsIconic())
            return void(ShowWindow(SW_HIDE));
        m_book.Load();
        ShowWindow(IsIconic() ? SW_RESTORE : SW_SHOW);
        m_book.GiveKeysToView();
    }

    void OnTradeAccounts(cstr tsid, TradeAccounts news) override { m_book.FollowAccounts(tsid, news); }

    CWnd* GetWindow() override { return m_hWnd ? this : nullptr; }

private:
    CTradeBookWnd m_book;
};

const CTradeWindows::Registration<CTradeBookDlg> registration{TradeWindowKind::Book};

}  // namespace
