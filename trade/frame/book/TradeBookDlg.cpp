// The trade book: the account views in a window of their own, which can be pinned above all others.
#include "app/FrameMgrInterface.h"
#include "app/MainFrameInterface.h"
#include "modules/common/WindowUtil.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Monitors.h"
#include "trade/frame/TradeWindows.h"
#include "trade/frame/book/TradeBookWnd.h"
#include "ui/widgets/OwnerDrawCaptionDlg.h"

namespace {

constexpr UINT IDD_TRADE_BOOK = 11080;
constexpr UINT IDS_PIN = 62721;    // 設置最上層
constexpr UINT IDS_UNPIN = 62722;  // 取消最上層

constexpr UINT bookId = 9988;
constexpr int widthPercent = 90, heightPercent = 60;

class CTradeBookDlg : public COwnerDrawCaptionDlg, public ITradeWindow {
public:
    void Open(IMainFrame& frame) override
    {
        if (!m_hWnd && !CreateOver(frame.GetFrameWindow()))
            return;
        if (IsWindowVisible() && !IsIconic())
            return void(ShowWindow(SW_HIDE));
        m_book.Load();
        ShowWindow(IsIconic() ? SW_RESTORE : SW_SHOW);
    }

    void OnTradeLoginChanged(cstr tsid, bool isLoggedIn) override
    {
        ShowWindow(SW_HIDE);
        m_book.SetDealState(tsid, isLoggedIn);
    }

    CWnd* GetWindow() override { return m_hWnd ? this : nullptr; }

protected:
    void OnPinClicked() override { Pin(!IsPinned()); }
    void OnOK() override {}

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override
    {
        CRect pin = GetPinRect() + GetWindowRect().TopLeft();
        ScreenToClient(&pin);
        if (!pin.PtInRect(point))
            return -1;
        *info = {m_hWnd, 0, pin, LoadString(IsPinned() ? IDS_UNPIN : IDS_PIN)};
        return 0;
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSysCommand(UINT command, LPARAM value)
    {
        command == SC_MINIMIZE ? void(ShowWindow(SW_HIDE)) : COwnerDrawCaptionDlg::OnSysCommand(command, value);
    }

    bool CreateOver(CWnd& frame)
    {
        if (!Create(IDD_TRADE_BOOK, &GetFrameMgr()->GetManagerWindow()) || !m_book.Create(*this, bookId))
            return false;
        SetResize(&m_book, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
        const CRect screen = MonitorFromRect(frame.GetWindowRect()).workArea;
        MoveWindow(screen.Deflated(screen.Width() * (100 - widthPercent) / 200,
                                   screen.Height() * (100 - heightPercent) / 200));
        m_tips.Create(this);
        m_tips.AddHitTestTool(this);
        Pin(true);
        velSetFilterHwnd({m_hWnd});
        return true;
    }

    void Pin(bool isOnTop)
    {
        SetPinned(isOnTop);
        SetWindowPos(isOnTop ? &wndTopMost : &wndNoTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    }

    CTradeBookWnd m_book;
    CToolTipCtrl m_tips;
};

const MessageMap CTradeBookDlg::s_messages{&COwnerDrawCaptionDlg::s_messages,
                                           {
                                               {WM_SYSCOMMAND, &CTradeBookDlg::OnSysCommand},
                                           }};

const CTradeWindows::Registration<CTradeBookDlg> registration{TradeWindowKind::Book};

}  // namespace
