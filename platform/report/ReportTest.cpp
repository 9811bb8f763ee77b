#include "platform/core/ScopeExit.h"
#include "platform/report/ReportControl.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/SeenPicture.h"
#include "tests/support/Testing.h"

namespace {

constexpr UINT reportId = 6947;

class CHoldingRecord : public CXTPReportRecord {
public:
    CHoldingRecord(cstr name, double price)
    {
        AddItem<CXTPReportRecordItemText>(name);
        AddItem<CXTPReportRecordItemNumber>(price, "%.2f");
    }
};

class CCountingRecord : public CXTPReportRecord {
public:
    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override
    {
        metrics->strText = fmt::format("row {}", args->pRow->GetIndex());
        ++m_asked;
    }

    int m_asked = 0;
};

struct Table {
    Table()
    {
        report.Create(WS_VISIBLE, host.GetClientRect(), &host, reportId);
        report.AddColumn(0, "name", 100)->SetTreeColumn(true);
        report.AddColumn(1, "price", 100, DT_RIGHT);
    }

    CHoldingRecord* Add(cstr name, double price)
    {
        return report.AddRecord(std::make_unique<CHoldingRecord>(name, price));
    }
    int CountNotices(int code) const
    {
        return static_cast<int>(std::ranges::count(host.m_notifications, CTestWindow::Notice{reportId, code}));
    }

    CString GetNames() const
    {
        CString names;
        for (int index = 0; index < report.GetRowCount(); ++index)
            names += report.GetRow(index)->GetRecord()->GetItem(0)->GetCaption();
        return names;
    }

    CTestWindow host{{400, 300}};
    CXTPReportControl report;
};

}  // namespace

TEST_CASE("a click on a title sorts by value, children under their parent, and the choice stays with its record")
{
    Table table;
    CHoldingRecord* parent = table.Add("a", 100);
    parent->GetChilds()->Add(std::make_unique<CHoldingRecord>("y", 70));
    parent->GetChilds()->Add(std::make_unique<CHoldingRecord>("x", 8));
    table.Add("b", 9.5);
    table.Add("c", 20);
    table.report.Populate();
    ClickText(table.report, "a");
    PressKey(VK_RIGHT);
    CHECK(table.GetNames() == "ayxbc");

    ClickText(table.report, "price");
    CHECK(table.GetNames() == "bcaxy");
    CHECK(table.report.GetFocusedRow()->GetRecord() == parent);
    ClickText(table.report, "price");
    CHECK(table.GetNames() == "ayxcb");
    CHECK(table.CountNotices(XTP_NM_REPORT_SORTORDERCHANGED) == 2);
}

TEST_CASE("cells are ticked, followed and edited")
{
    Table table;
    CXTPReportRecordItem* name = table.Add("details of a", 10)->GetItem(0);
    auto* price = static_cast<CXTPReportRecordItemNumber*>(table.report.GetRecords()->GetAt(0)->GetItem(1));
    name->HasCheckbox(true);
    name->AddHyperlink({0, 7});
    price->SetEditable(true);
    table.report.Populate();

    const CRect cell = table.report.CellAt({50, 35}).rcItem;
    Click(table.report, cell.TopLeft() + CSize(10, 10));
    CHECK(name->IsChecked());
    Click(table.report, cell.TopLeft() + CSize(40, 10));
    Click(table.report, cell.TopLeft() + CSize(110, 10));
    CHECK(table.CountNotices(XTP_NM_REPORT_HYPERLINK) == 1);

    for (const auto& [typed, value] : {std::pair{"abc", 10.0}, {"10.5", 10.5}}) {
        Click(table.report, {300, 35});
        TypeText(typed);
        PressKey(VK_RETURN);
        CHECK(price->GetValue() == value);
    }
    DoubleClick(table.report, {300, 35});
    TypeText("7");
    PressKey(VK_RETURN);
    CHECK(price->GetValue() == 7);
    CHECK(table.CountNotices(XTP_NM_REPORT_VALUECHANGED) == 2);
}

TEST_CASE("the keys go on from where the focused row has gone")
{
    Table table;
    for (const char* name : {"a", "b", "c", "d"})
        table.Add(name, 1);
    table.report.Populate();
    const auto remove = [&](int index) {
        table.report.GetRecords()->RemoveAt(index);
        table.report.Populate();
    };
    const auto press = [&](UINT key) {
        PressKey(key);
        const CXTPReportRow* row = table.report.GetFocusedRow();
        return row ? row->GetRecord()->GetItem(0)->GetCaption() : CString();
    };
    ClickText(table.report, "b");
    remove(1);
    table.report.Populate();
    CHECK(table.report.GetFocusedRow() == nullptr);
    CHECK(press(VK_DOWN) == "c");
    remove(1);
    CHECK(press(VK_UP) == "a");
    CHECK(press(VK_DOWN) == "d");
    remove(1);
    CHECK(press(VK_DOWN).empty());
    CHECK(press(VK_UP) == "a");
}

TEST_CASE("a press that ends on another row is no click")
{
    Table table;
    table.Add("a", 1);
    table.Add("b", 2);
    table.report.Populate();
    Drag(table.report, table.report.GetRowRect(0).CenterPoint(), table.report.GetRowRect(1).CenterPoint());
    CHECK(table.CountNotices(NM_CLICK) == 0);
}

TEST_CASE("rows wait with every change until the button is let go, and the click is for the one that was pressed")
{
    Table table;
    table.Add("b", 2);
    table.Add("c", 3);
    table.report.Populate();
    ClickText(table.report, "name");
    const CPoint first = table.report.GetRowRect(0).CenterPoint();
    PressMouse(table.report, first);
    SUBCASE("others come")
    {
        table.Add("a", 1);
        table.report.Populate();
        CHECK(table.GetNames() == "bc");
        ReleaseMouse(table.report, first);
        CHECK(table.GetNames() == "bca");
        MoveMouse(table.report, {10, 10});
        CHECK(table.GetNames() == "abc");
        CHECK(table.report.GetFocusedRow()->GetRecord()->GetItem(0)->GetCaption() == "b");
        CHECK(table.CountNotices(NM_CLICK) == 1);
    }
    SUBCASE("it goes itself")
    {
        table.report.GetRecords()->RemoveAt(0);
        table.report.Populate();
        ReleaseMouse(table.report, first);
        CHECK(table.GetNames() == "c");
        CHECK(table.CountNotices(NM_CLICK) == 0);
    }
    SUBCASE("the button comes up over another window")
    {
        table.Add("a", 1);
        table.report.Populate();
        table.report.MoveWindow({0, 0, 400, 200});
        ReleaseMouse(table.host, {10, 290});
        CHECK(PumpUntil([&] { return table.GetNames() == "abc"; }));
    }
}

TEST_CASE("a press that follows a move of the rows within half a second is none")
{
    Table table;
    table.Add("b", 2);
    table.report.Populate();
    REQUIRE(ShowsText(table.report, "b"));
    ClickText(table.report, "name");
    const auto shown = std::chrono::steady_clock::now();
    table.Add("a", 1);
    table.report.Populate();
    REQUIRE(ShowsText(table.report, "a"));

    const CPoint first = table.report.GetRowRect(0).CenterPoint();
    // Row 1 is selected. A missed press on row 0 must end that, or the next key would act on row 1.
    table.report.SetFocusedRow(table.report.GetRow(1));
    for (const auto& [wait, clicks] : {std::pair{100, 0}, {5000, 1}}) {
        const auto pressed = shown + std::chrono::milliseconds(wait);
        const CSeenPicture picture(pressed, pressed);
        Click(table.report, first);
        CHECK(table.CountNotices(NM_CLICK) == clicks);
        // after a missed press no row is selected
        CHECK((table.report.GetFocusedRow() != nullptr) == (clicks > 0));
    }
}

TEST_CASE("a press counts soon after its user has moved the rows, but not before he could see that")
{
    Table table;
    for (int number = 0; number < 50; ++number)
        table.Add(fmt::format("row {}", number), number);
    table.report.Populate();
    REQUIRE(ShowsText(table.report, "row 0"));
    const auto now = [] { return std::chrono::steady_clock::now(); };
    const auto before = now();
    const CPoint first = table.report.GetRowRect(0).CenterPoint();
    TurnWheel(table.report, first, -1);
    REQUIRE(!ShowsText(table.report, "row 0"));
    for (const auto& [seen, clicks] : {std::pair{before, 0}, {now(), 1}}) {
        const CSeenPicture picture(seen, seen + std::chrono::milliseconds(600));
        Click(table.report, first);
        CHECK(table.CountNotices(NM_CLICK) == clicks);
    }
}

TEST_CASE("a row that has moved up is expected only where the press before has sent the one above it")
{
    using namespace std::chrono_literals;
    for (const bool isSent : {true, false}) {
        Table table;
        table.Add("first", 1);
        table.Add("second", 2);
        table.report.Populate();
        REQUIRE(ShowsText(table.report, "first"));
        const CPoint place = table.report.GetRowRect(0).CenterPoint();
        const auto press = [&](std::chrono::milliseconds after) {
            const auto pressed = std::chrono::steady_clock::now() + after;
            const CSeenPicture picture(pressed, pressed);
            Click(table.report, place);
            if (isSent)
                NotePressSent();
            return CSeenPicture::s_hitCameAt > CSeenPicture::GetLookUpTime();
        };
        CHECK_FALSE(press(0s));
        {
            const ScopedValue byItself(s_isSetOffByUser, false);
            table.report.GetRecords()->RemoveAt(0);
            table.report.Populate();
        }
        REQUIRE(!ShowsText(table.report, "first"));
        CHECK(press(1s) == !isSent);
    }
}

TEST_CASE("an entry stays open while rows come, and its row keeps its place as long as the mouse is over the rows")
{
    Table table;
    CXTPReportRecord* small = table.Add("small", 1);
    table.Add("large", 5);
    small->GetItem(1)->SetEditable(true);
    table.report.Populate();
    ClickText(table.report, "price");
    ClickText(table.report, "1.00");
    TypeText("9");
    table.Add("new", 3);
    table.report.Populate();
    PressKey(VK_RETURN);
    CHECK(table.GetNames() == "smalllargenew");
    MoveMouse(table.report, {10, 10});
    CHECK(table.GetNames() == "newlargesmall");
}

TEST_CASE("a list keeps its place when rows come")
{
    Table table;
    for (int number = 0; number < 50; ++number)
        table.Add(fmt::to_string(number), number);
    table.report.Populate();
    table.report.SetFocus();
    PressKey(VK_END);
    const CXTPReportRecord* top = table.report.GetRow(table.report.GetTopIndex())->GetRecord();
    ClickText(table.report, "price");
    ClickText(table.report, "price");
    table.report.EnsureVisible(table.report.FindRow(top));
    const int place = table.report.GetRowRect(table.report.FindRow(top)->GetIndex()).top;
    table.Add("new", 1000);
    table.report.Populate();
    CHECK(table.report.GetRowRect(table.report.FindRow(top)->GetIndex()).top == place);
}

TEST_CASE("columns are sized and moved by dragging, and fit their texts after a double click")
{
    Table table;
    const int edge = table.report.GetColumnSpans()[0].right;
    Drag(table.report, {edge, 10}, {120, 10});
    CHECK(table.report.GetColumnSpans()[0].right == 120);
    CHECK(table.report.GetColumnSpans()[1].right == 400);
    Drag(table.report, {50, 10}, {300, 10});
    CHECK(table.report.GetColumns()->GetAt(0)->GetCaption() == "price");
    CHECK(table.report.GetColumns()->GetSortColumn() == nullptr);

    Drag(table.report, {table.report.GetColumnSpans()[0].right, 10}, {200, 10});
    DoubleClick(table.report, {200, 10});
    CHECK(table.report.GetColumnSpans()[0].right < 60);
}

TEST_CASE("removed records are shown until the next Populate")
{
    Table table;
    table.report.GetPaintManager()->m_strNoItems = "nothing";
    table.Add("a", 12);
    table.report.Populate();
    table.report.GetRecords()->RemoveAll();
    CHECK(ShowsText(table.report, "12.00"));
    table.report.Populate();
    CHECK(ShowsText(table.report, "nothing"));
}

TEST_CASE("virtual mode asks only for the cells in sight")
{
    Table table;
    auto prototype = std::make_unique<CCountingRecord>();
    const CCountingRecord& record = *prototype;
    table.report.SetVirtualMode(std::move(prototype), 100000);
    table.report.SetFocus();
    PressKey(VK_END);
    CHECK(ShowsText(table.report, "row 99999"));
    CHECK(record.m_asked < 200);

    table.report.SetVirtualCount(3);
    CHECK(ShowsText(table.report, "row 0"));
    CHECK(table.report.GetSelection().GetCount() == 0);
}
