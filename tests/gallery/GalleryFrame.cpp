/*
 * Builds the gallery's main window and fills it with sample data. Open creates the frame first,
 * because the trades table, the bars and the panes all take it as their parent, and it lays them
 * out before the window is shown. The bars and panes come from AddBars and AddPanes, and the
 * latter has FillHoldings fill the holdings table before docking it.
 */
#include "tests/gallery/GalleryFrame.h"

#include "platform/bars/CommandBars.h"

#include <set>

namespace {

constexpr UINT IDM_MAIN = 2, IDBAR_GENERAL = 6993, IDBAR_TOOLS = 6994;
constexpr UINT firstProgramCommand = 5000, lastProgramCommand = 9999;
constexpr UINT controlsPane = 1, holdingsPane = 2, clockPane = 3;
constexpr CSize frameSize(1600, 900);

class CHoldingRecord : public CXTPReportRecord {
public:
    // The items are added in the order of the columns in FillHoldings, so item 0 is the name and
    // item 4 the link. A loss starts out checked; a gain of 0 would stay unchecked but take the
    // colour of a loss.
    CHoldingRecord(cstr name, double shares, double gain)
    {
        AddItem<CXTPReportRecordItemText>(name)->SetTextColor(GetTheme().name);
        AddItem<CXTPReportRecordItemNumber>(shares)->SetEditable(true);
        AddItem<CXTPReportRecordItemNumber>(gain, "%+.0f")->SetTextColor(gain > 0 ? GetTheme().up : GetTheme().down);
        auto* chosen = AddItem<CXTPReportRecordItem>();
        chosen->HasCheckbox(true);
        chosen->SetChecked(gain < 0);
        auto* details = AddItem<CXTPReportRecordItemText>("明細");
        details->AddHyperlink({0, details->GetValue().GetLength()});
    }
};

// Returns the main menu, with one entry for each access key. Entries without a key are left out: they only mark places
// that the program fills at run time.
CMenu FixedMenus()
{
    CMenu menu;
    menu.LoadMenu(IDM_MAIN);
    // With 0 in the set from the start, an entry without a key counts as seen already and is
    // erased, just like a second entry with a used key.
    std::set<char> seenKeys{0};
    std::erase_if(menu.Items(), [&](const MenuItem& item) { return !seenKeys.insert(AccessKeyOf(item.text)).second; });
    return menu;
}

}  // namespace

const MessageMap CGalleryFrame::s_messages{
    &CFrameWnd::s_messages,
    {
        {UpdateCommand{firstProgramCommand, lastProgramCommand}, &CGalleryFrame::OnUpdateAnyCommand},
    }};

void CGalleryFrame::Open()
{
    CreateEx(0, nullptr, "Gallery", WS_OVERLAPPEDWINDOW, {CPoint(), frameSize}, nullptr);
    m_trades.Create(WS_VISIBLE, {}, this, AFX_IDW_PANE_FIRST);
    AddBars();
    AddPanes();
    RecalcLayout();
    ShowWindow(SW_SHOW);

    // Row 61804 is the fifth from the top, so the focused row is in view. Both indexes must stay
    // below the table's row count.
    m_trades.SetTopRow(61800);
    m_trades.SetFocusedRow(m_trades.GetRow(61804));
    m_controls.GetDlgItem(CControlsPage::symbolFieldId)->SetFocus();
}

void CGalleryFrame::AddBars()
{
    m_statusBar.Create(this);
    // The texts below go by position, not by id: position 1 is the pane whose id is clockPane, 3.
    m_statusBar.SetIndicators(std::array{0U, clockPane});
    m_statusBar.SetPaneText(0, fmt::format("共 {} 筆成交", m_trades.GetRowCount()));
    m_statusBar.SetPaneText(1, "13:24:51");

    InitCommandBars();
    CXTPCommandBars& bars = *GetCommandBars();
    bars.SetMenu("", IDM_MAIN)->SetMenu(FixedMenus());
    CXTPToolBar* general = bars.Add(IDBAR_GENERAL, "一般");
    CXTPToolBar* tools = bars.Add(IDBAR_TOOLS, "分析工具");
    general->LoadToolBar(IDBAR_GENERAL);
    tools->LoadToolBar(IDBAR_TOOLS);
    bars.DockRightOf(tools, general);
}

void CGalleryFrame::AddPanes()
{
    m_panes.InstallDockingPanes(this);
    m_controls.Create(*this);
    CXTPDockingPane* controls = m_panes.CreatePane(controlsPane, {CPoint(), CControlsPage::size}, xtpPaneDockLeft);
    controls->SetTitle("控制項");
    controls->Attach(&m_controls);

    m_holdings.Create(WS_CHILD, {}, this, holdingsPane);
    FillHoldings();
    CXTPDockingPane* holdings = m_panes.CreatePane(holdingsPane, {0, 0, 0, 190}, xtpPaneDockBottom);
    holdings->SetTitle("庫存");
    holdings->Attach(&m_holdings);
}

void CGalleryFrame::FillHoldings()
{
    m_holdings.AddColumn(0, "商品", 160)->SetTreeColumn(true);
    m_holdings.AddColumn(1, "股數", 90, DT_RIGHT);
    // Passing false sorts from the largest gain down: 135000, 28000, -1500, -37500, whatever the
    // order of the calls below.
    m_holdings.GetColumns()->SetSortColumn(m_holdings.AddColumn(2, "損益", 90, DT_RIGHT), false);
    m_holdings.AddColumn(3, "選取", 60, DT_CENTER);
    m_holdings.AddColumn(4, "查詢", 60);

    CHoldingRecord* parent = m_holdings.AddRecord(std::make_unique<CHoldingRecord>("台積電(2330)", 3000, 135000));
    // The children add up to their parent: 2000 + 1000 = 3000 shares and 104000 + 31000 = 135000
    // gain.
    parent->GetChilds()->Add(std::make_unique<CHoldingRecord>("現股", 2000, 104000));
    parent->GetChilds()->Add(std::make_unique<CHoldingRecord>("融資", 1000, 31000));
    parent->SetExpanded(true);
    m_holdings.AddRecord(std::make_unique<CHoldingRecord>("陽明(2609)", 5000, -37500));
    m_holdings.AddRecord(std::make_unique<CHoldingRecord>("鴻海(2317)", 8000, 28000));
    m_holdings.AddRecord(std::make_unique<CHoldingRecord>("中華電(2412)", 2000, -1500));
    // Rows are built from the records here, so this has to follow the last AddRecord.
    m_holdings.Populate();
}
