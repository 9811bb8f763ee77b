/*
 * Shows the queue of brokers on both sides of a Hong Kong stock. Compose loads the queue, builds
 * the rows of each side and spreads them over columns, starting at m_firstRow. A new symbol or a
 * new mode sets that row back to the top and composes again. Compose also fills m_names with the
 * places of the numbers, which OnToolHitTest later searches for a tip.
 */
#include "panes/hongkong/HKQueueRows.h"
#include "panes/hongkong/HKViews.h"
#include "panes/tick/board/TickScrollWnd.h"
#include "panes/tick/orders/TickHKBrokerData.h"
#include "platform/controls/ControlLook.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"
#include "ui/style/Colors.h"

namespace {

constexpr UINT IDS_BID_BROKERS = 42155;  // 買入經紀
constexpr UINT IDS_ASK_BROKERS = 42156;  // 賣出經紀
constexpr UINT IDS_CHOOSE_MODE = 42158;  // 選擇經紀代碼或名稱
constexpr UINT IDM_BROKER_MODES = 8900;
constexpr UINT IDB_MENU = 9564;

constexpr UINT ID_MENU_BUTTON = 8998;
constexpr UINT ID_NUMBERS = 8901;
constexpr UINT ID_NUMBERS_AND_NAMES = 8902;

constexpr int GAP = 3;
constexpr int MOST_COLUMNS = 4;

// The brokers that wait at each price, bids at the left. Each has a line with its name, or only a number in one of
// several columns.
class CTickHKBrokerWnd : public CTickScrollWnd {
public:
    void OnSymbolChanged() override
    {
        // The queue has to be followed for the new symbol before Recompose loads it. The scroll
        // position belonged to the former queue.
        CTickHKBrokerData::FollowQueue(GetStockKey());
        m_firstRow = 0;
        Recompose();
    }

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override
    {
        const auto found = std::ranges::find_if(m_names, [&](const auto& name) { return name.first.PtInRect(point); });
        // -1 tells the framework that there is no tip at this point. Otherwise the index in
        // m_names serves as the id, so that each number counts as a tool of its own.
        if (found == m_names.end())
            return -1;
        info->uId = found - m_names.begin();
        info->rect = found->first;
        info->lpszText = found->second;
        return static_cast<INT_PTR>(info->uId);
    }

protected:
    void Compose(CBoard& board, const CStockKey& symbol) override
    {
        CTickHKBrokerData queue;
        queue.Load(symbol);
        const std::array rows{BuildQueueRows(queue, CTickHKBrokerData::Bids),
                              BuildQueueRows(queue, CTickHKBrokerData::Asks)};
        // Both sides scroll together, so the longer one decides how far.
        const int rowCount = static_cast<int>(std::max(rows[0].size(), rows[1].size()));

        CRect area = GetContentRect();
        CRect head = area;
        // The first row is for the headings, and the queue gets what lies below.
        head.bottom = area.top = head.top + GetRowHeight();
        // Each side gives up one GAP, which leaves two of them in the middle: a width of 200 makes
        // two sides of 97 with 6 between them.
        const int sideWidth = area.Width() / 2 - GAP;
        const int columns = CountColumns(sideWidth);
        // At least one row, even when the window is lower than a row.
        const int rowsInView = std::max(area.Height() / GetRowHeight(), 1);
        // The stride is the distance in rows between the tops of neighbouring columns. Column n
        // starts at row n * stride + m_firstRow, so one scroll position moves all columns alike.
        const int stride = CalcQueueStride(rowCount, rowsInView, columns);
        m_firstRow = SetScrollState(stride, rowsInView, m_firstRow);
        // The places are those of the former layout, and AddColumn adds the new ones.
        m_names.clear();
        for (const int side : {CTickHKBrokerData::Bids, CTickHKBrokerData::Asks}) {
            const bool isBid = side == CTickHKBrokerData::Bids;
            const CRect heading = isBid ? TakeLeft(head, sideWidth) : TakeRight(head, sideWidth);
            board.AddBox(heading, GetColor(isBid ? Color::HKPageTitleLeft : Color::HKPageTitleRight));
            board.AddText(heading, LoadString(isBid ? IDS_BID_BROKERS : IDS_ASK_BROKERS), GetColor(Color::Text),
                          GetTextFont(), DT_CENTER);
            CRect half = isBid ? TakeLeft(area, sideWidth) : TakeRight(area, sideWidth);
            const int columnWidth = sideWidth / columns;
            for (int column = 0; column < columns; ++column)
                AddColumn(board, TakeLeft(half, columnWidth), rows[side], column * stride + m_firstRow, isBid);
        }
    }

    void CreateButtons() override { AddButton(ID_MENU_BUTTON, IDB_MENU, 0, IDS_CHOOSE_MODE); }
    void ScrollTo(int position) override { m_firstRow = position; }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnMenuButton()
    {
        CMenu menu = CMenu::LoadPopup(IDM_BROKER_MODES);
        // The mode is kept as the id of its menu command, so it names the item to check and OnMode
        // can store the command as it comes.
        menu.CheckMenuItem(m_mode, MF_CHECKED);
        const CRect button = GetDlgItem(ID_MENU_BUTTON)->GetWindowRect();
        menu.TrackPopupMenu(TPM_NONOTIFY, button.left, button.top, this);
    }

    void OnMode(UINT command)
    {
        m_mode = command;
        // The other mode may have another number of columns, so the former row would no longer
        // mean the same place.
        m_firstRow = 0;
        Recompose();
    }

    int CountColumns(int width) const
    {
        // A column holds four digits with a GAP on either side. With digits 7 wide this is 34, so
        // a width of 120 has three columns, and 200 would have five but stays at MOST_COLUMNS. The
        // result is at least 1, since Compose divides by it.
        const int columnWidth = 4 * GetDigitFont().GetDigitWidth() + 2 * GAP;
        return m_mode == ID_NUMBERS ? std::clamp(width / columnWidth, 1, MOST_COLUMNS) : 1;
    }

    void AddColumn(CBoard& board, const CRect& column, const std::vector<HKQueueRow>& rows, int first, bool isBid)
    {
        CRect line(column.left, column.top, column.right, column.top + GetRowHeight());
        // A column that starts behind the last row has its end at or before its start and stays
        // empty.
        const int end = std::min(first + std::max(column.Height() / line.Height(), 1), static_cast<int>(rows.size()));
        for (int row = first; row < end; ++row, line.OffsetRect(0, line.Height())) {
            const auto& [text, name, isMark] = rows[row];
            const int markColor = isBid ? Color::HKPageTitleLeft : Color::HKPageTitleRight;
            CRect rest = line;
            // With names, the number takes the left third, and TakeLeft leaves the other two in
            // `rest` for the name. Without them, it has the whole line.
            const CRect number = m_mode == ID_NUMBERS ? line : TakeLeft(rest, line.Width() / 3);
            board.AddText(number, text, GetColor(isMark ? markColor : Color::Text), GetDigitFont());
            if (m_mode != ID_NUMBERS)
                board.AddText(rest, name, GetColor(Color::Text), GetTextFont());
            else if (!name.empty())
                m_names.emplace_back(line, name);
        }
    }

    UINT m_mode = ID_NUMBERS_AND_NAMES;
    int m_firstRow = 0;
    std::vector<std::pair<CRect, CString>> m_names;  // the brokers' names for tips, where only numbers are shown
};

const MessageMap CTickHKBrokerWnd::s_messages{
    &CTickScrollWnd::s_messages,
    {
        {Command{ID_MENU_BUTTON}, &CTickHKBrokerWnd::OnMenuButton},
        {Command{ID_NUMBERS, ID_NUMBERS_AND_NAMES}, &CTickHKBrokerWnd::OnMode},
    }};

}  // namespace

std::unique_ptr<CTickChildWnd> MakeHKBrokerQueue()
{
    return std::make_unique<CTickHKBrokerWnd>();
}
