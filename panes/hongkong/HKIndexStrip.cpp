/*
 * Shows one index in a strip beside a menu button: its name, price and change. The index lives in
 * m_index, apart from the stock of the page, and ShowIndex sets it. OnSymbolChanged chooses one to
 * suit the stock, OnMenuButton lets the user take another, and m_isChosen records which of the two
 * came last. Notifications for the index compose the strip again.
 */
#include "modules/quotes/Directory.h"
#include "modules/records/StockKey.h"
#include "panes/hongkong/HKViews.h"
#include "panes/tick/board/Tables.h"
#include "panes/tick/board/TickBoardWnd.h"
#include "panes/tick/board/TickButton.h"
#include "platform/controls/ControlLook.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"
#include "ui/grid/QuoteCell.h"
#include "ui/style/Colors.h"

namespace {

constexpr UINT IDS_NEAR_MONTH = 42157;  // 近月
constexpr UINT IDB_MENU = 9564;
constexpr UINT ID_MENU_BUTTON = 8998;
constexpr UINT ID_FIRST_INDEX = 10861;
constexpr int BUTTON_SIZE = 16;

const CString INDICES = "G13010010";
const CString FUTURES = "G13010015";

// The sector index that the quote service names for a stock; empty: none.
CString SectorIndexOf(const CStockKey& symbol)
{
    // The service may name several, and the first one counts.
    const std::vector<CString> ids = NyDGetSymbolRelationID(symbol.GetBaseAttr().handle, Relation::SectorIndex);
    return ids.empty() ? CString() : ids.front();
}

class CTickIndexWnd : public CTickBoardWnd {
public:
    explicit CTickIndexWnd(FirstIndex first)
        : m_first(first)
    {
    }

    // Chooses the index for a new stock. An index that the user chose stays, unless it was the sector index of the
    // former stock.
    void OnSymbolChanged() override
    {
        const CStockKey* symbol = GetStockKey();
        const CString sector = symbol ? SectorIndexOf(*symbol) : CString();
        // m_sector is still that of the former stock here. If the user had picked just that index,
        // the strip goes back to choosing by itself, since the index would not suit the new stock.
        if (!m_isChosen || EqualsNoCase(m_index.GetID(), m_sector)) {
            const std::vector<SymbolInfo> choices = ListChoices();
            // The sector index comes first only if the strip was made for it and the stock has
            // one. Otherwise it is the first of the choices, or an empty id if there are none.
            ShowIndex(m_first == FirstIndex::OfSector && !sector.empty() ? sector
                      : choices.empty()                                  ? CString()
                                                                         : choices.front().id);
            m_isChosen = false;
        } else {
            m_index.UpdateQuote();  // m_index got no events while the page was hidden
        }
        // Has to come after the comparison above, which needs the former sector.
        m_sector = sector;
        Recompose();
    }

    void OnNyDDataNotify(int event, const NyDNotify& notice, bool /*changed*/) override
    {
        // Notices that do not concern the shown index change nothing in the strip.
        if (!m_index.OnNyDSDataNotify(event, &notice))
            return;
        // After such an event the index is set up again under its own id before it is drawn.
        if (RestartsSymbol(event))
            ShowIndex(CString(m_index.GetID()));
        Recompose();
    }

protected:
    // The stock is not used, because the strip draws m_index.
    void Compose(CBoard& board, const CStockKey&) override
    {
        CRect line = GetClientRect().Deflated(SIDE_MARGIN, 1);
        // Keeps the text clear of the menu button, which OnSize places at the left margin.
        line.left += BUTTON_SIZE + SIDE_MARGIN;
        AddWords(board, line, m_index.GetName(), GetColor(Color::Text), GetTextFont());
        std::vector<HeadlineItem> figures;
        for (const int field : {Field::Last, Field::Change, Field::ChangePercent})
            figures.push_back(
                {MakeQuoteCell(m_index.GetID(), &m_index, field, GetColors()), static_cast<int>(figures.size())});
        AddHeadline(board, line, std::move(figures), {GetColors(), GetTextFont(), GetDigitFont()});
    }

    CString GetNotice() const override { return {}; }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    int OnCreate(CREATESTRUCT* cs)
    {
        // The button needs the finished window as its parent. -1 makes Windows give up the
        // creation.
        if (CTickBoardWnd::OnCreate(cs) == -1)
            return -1;
        m_button.Create(this, ID_MENU_BUTTON, IDB_MENU, BUTTON_SIZE);
        m_button.ShowWindow(SW_SHOWNA);
        return 0;
    }

    void OnSize(UINT type, int cx, int cy)
    {
        CTickBoardWnd::OnSize(type, cx, cy);
        // Centers the button vertically: a strip 24 high leaves (24 - 16) / 2 = 4 above it.
        m_button.MoveWindow({CPoint(SIDE_MARGIN, (cy - BUTTON_SIZE) / 2), CSize(BUTTON_SIZE, BUTTON_SIZE)});
    }

    void OnMenuButton()
    {
        // The same list fills the menu and resolves the answer, so a notice that arrives while the
        // menu is open cannot shift the entries.
        const std::vector<SymbolInfo> choices = ListChoices();
        CMenu menu;
        // The commands count up from ID_FIRST_INDEX in the order of the list. An ampersand in a
        // name has to be escaped, or the menu would take it for a mnemonic.
        for (UINT command = ID_FIRST_INDEX; const SymbolInfo& choice : choices)
            menu.AppendMenu(EqualsNoCase(choice.id, m_index.GetID()) ? MF_CHECKED : 0, command++,
                            EscapeMnemonics(choice.name));
        const CRect button = m_button.GetWindowRect();
        // TPM_RETURNCMD returns the command instead of sending it, so these ids need no entry in
        // the message map. 0 means that the user chose nothing.
        const UINT chosen = menu.TrackPopupMenu(TPM_NONOTIFY | TPM_RETURNCMD, button.left, button.bottom, this);
        if (chosen == 0)
            return;
        // The third entry has command 10863, which leads back to index 2.
        ShowIndex(choices[chosen - ID_FIRST_INDEX].id);
        m_isChosen = true;
        Recompose();
    }

    // The market's indices, the nearest futures on them, and the index of the stock's sector unless it is among them.
    std::vector<SymbolInfo> ListChoices() const
    {
        std::vector<SymbolInfo> choices = NyDGetGroupSymbol(GroupClass::Sectors, INDICES);
        for (const SymbolInfo& futures : NyDGetGroupSymbol(GroupClass::Sectors, FUTURES)) {
            // The group has futures of several months, and only the name tells which are the
            // nearest.
            if (futures.name.Contains(LoadString(IDS_NEAR_MONTH)))
                choices.push_back(futures);
        }
        // While OnSymbolChanged runs, this is still the sector of the former stock. It is added at
        // the end, behind the indices and futures.
        if (!m_sector.empty() && std::ranges::count(choices, m_sector, &SymbolInfo::id) == 0)
            std::ranges::copy(NyDGetSymbolInfos(m_sector), std::back_inserter(choices));
        return choices;
    }

    void ShowIndex(cstr id)
    {
        // The quote is fetched only if the setup succeeds.
        if (m_index.Setup(CString(id)))
            m_index.UpdateQuote();
    }

    FirstIndex m_first;
    bool m_isChosen = false;  // true: the user has chosen the index; false: it was chosen to suit the stock
    // The sector index of the current stock, whether or not it is shown. ListChoices offers it,
    // and the next OnSymbolChanged compares the shown index with it.
    CString m_sector;
    CStockKey m_index;
    CTickButton m_button;
};

const MessageMap CTickIndexWnd::s_messages{&CTickBoardWnd::s_messages,
                                           {
                                               {WM_CREATE, &CTickIndexWnd::OnCreate},
                                               {WM_SIZE, &CTickIndexWnd::OnSize},
                                               {Command{ID_MENU_BUTTON}, &CTickIndexWnd::OnMenuButton},
                                           }};

}  // namespace

std::unique_ptr<CTickChildWnd> MakeHKIndexStrip(FirstIndex first)
{
    return std::make_unique<CTickIndexWnd>(first);
}
