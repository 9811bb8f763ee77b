/*
 * Tests the report cells and the report control through a real window, mostly with simulated mouse
 * and keyboard input. CSheet hosts a report whose rows have a cell for each Item, and the tests
 * click at points that Cell, Left and Right derive from the current layout. Results are read from
 * the cells, from the painted texts and from the notifications that the report sends to its
 * parent. Tests of stored column arrangements create a CFreshDataFolder before their sheets, so
 * that it outlives them.
 */
#include "app/settings/Config.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/WinApp.h"
#include "tests/support/Testing.h"
#include "ui/report/ButtonCells.h"
#include "ui/report/EntryCells.h"
#include "ui/report/ReportHeaders.h"
#include "ui/report/ValueCells.h"
#include "ui/report/VariantReport.h"
#include "ui/report/VeltReportCtrl.h"
#include "ui/report/VirtualCells.h"

namespace {

constexpr UINT IDS_QUANTITY = 37506, IDS_PRICE = 37507, IDS_ACTION = 37508, IDS_KIND = 37503, IDS_ORDER = 37255;
constexpr UINT ID_DELETE = 6905, ID_SEND = 6907;

// The order has to match both `columns` and the AddItem calls in Row. The values serve as item
// indexes and, in CSheet::Cell, as positions of the columns, so Cell finds the wrong column once
// columns have been moved.
enum Item { Tick, Buttons, Kind, Quantity, Amount };

constexpr PelmFieldReport columns[] = {
    {.item = Tick, .width = 36, .kind = ColumnKind::Ticks},
    {.item = Buttons, .captionId = IDS_ACTION, .width = 110},
    {.item = Kind, .captionId = IDS_KIND, .width = 90, .groupId = IDS_ORDER},
    {.item = Quantity,
     .captionId = IDS_QUANTITY,
     .width = 100,
     .alignment = DT_RIGHT,
     .editable = true,
     .groupId = IDS_ORDER},
    {.item = Amount, .captionId = IDS_PRICE, .width = 110, .alignment = DT_RIGHT},
};

// Members are initialized in the order of their declaration, which gives the items their indexes.
// The record owns the items; the pointers here are valid only as long as it exists.
struct Row : CXTPReportRecord {
    CVeltRecItemCheck* tick = AddItem<CVeltRecItemCheck>(false);
    CVeltRecItemButton* buttons = AddItem<CVeltRecItemButton>(CActionArgs{{ID_DELETE, "delete"}, {ID_SEND, "send"}});
    CVeltRecItemCombo* kind = AddItem<CVeltRecItemCombo>(0, std::vector<CellChoice>{{0, "cash"}, {5, "margin"}});
    CVeltRecItemComboSpin* quantity = AddItem<CVeltRecItemComboSpin>(1);
    CReportRecordItemNumber* amount = AddItem<CReportRecordItemHyperlink<CReportRecordItemNumber>>(1234567.5, 2);
};

class CSheet : public CTestWindow {
public:
    explicit CSheet(int rowCount = 1)
        : CTestWindow({480, 160})
    {
        m_report.Create(WS_VISIBLE, GetClientRect(), this, 1);
        CCustomReportHeader::InitHeader(m_report, columns);
        // The report owns the records, and m_rows merely points to them. After ResetContent these
        // pointers must not be used.
        while (std::ssize(m_rows) < rowCount)
            m_rows.push_back(m_report.AddRecord(std::make_unique<Row>()));
        m_report.Populate();
    }

    CRect Cell(Item item, int row = 0) const
    {
        return m_report.GetColumnSpans()[item].CellIn(m_report.GetRowRect(row));
    }
    // In the Buttons column, which has two buttons side by side, Left meets "delete" and Right
    // meets "send".
    CPoint Left(Item item, int row = 0) const { return Cell(item, row).TopLeft() + CSize(10, 10); }
    CPoint Right(Item item, int row = 0) const { return Cell(item, row).BottomRight() - CSize(10, 10); }
    // The 1 is the control id that the constructor gives to the report.
    auto CountNotices(int code) const { return std::ranges::count(m_notifications, Notice{1, code}); }

    CVeltReportCtrl m_report;
    std::vector<Row*> m_rows;
    std::vector<UINT> m_buttonCommands;
    // Has to be set before a report sends VELT_NM_ITEM_PREDRAW, because calling an empty
    // std::function throws.
    std::function<void(XTP_NM_REPORTRECORDITEM&)> m_beforeDraw;

private:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        // For other messages lParam is no such pointer, so it is read only after the test for
        // WM_NOTIFY. The cast to ReportButtonNotice likewise holds only for VELT_NM_BUTTON.
        auto* notice = reinterpret_cast<XTP_NM_REPORTRECORDITEM*>(lParam);
        if (message == WM_NOTIFY && notice->hdr.code == VELT_NM_BUTTON)
            m_buttonCommands.push_back(static_cast<ReportButtonNotice*>(notice)->command);
        if (message == WM_NOTIFY && notice->hdr.code == VELT_NM_ITEM_PREDRAW)
            m_beforeDraw(*notice);
        return CTestWindow::WindowProc(message, wParam, lParam);
    }
};

}  // namespace

TEST_CASE("a button acts once, and only when it is enabled and the press began on it")
{
    CSheet sheet;
    // Pressed on "delete" and released on "send", so neither may act. The double click that
    // follows must count once, and the click on the disabled button not at all, which leaves a
    // single ID_SEND.
    Drag(sheet.m_report, sheet.Left(Buttons), sheet.Right(Buttons));
    CHECK(sheet.m_buttonCommands.empty());
    DoubleClick(sheet.m_report, sheet.Right(Buttons));
    sheet.m_rows[0]->buttons->GetActions()[0].enabled = false;
    Click(sheet.m_report, sheet.Left(Buttons));
    CHECK(sheet.m_buttonCommands == std::vector{ID_SEND});
}

TEST_CASE("the texts of a row, which no other window may hide from who sends it, end above its edge and its notice")
{
    CSheet sheet;
    constexpr int quantity[] = {Quantity};
    const auto place = [&] { return sheet.m_report.GetPlaces(sheet, 0, quantity).at(0); };
    const CRect text = place();
    // A negative lfHeight is the height of the characters in pixels, hence the minus sign.
    CHECK(text.Height() >= -GetThemeFont(ThemeFont::Figures).GetLogFont().lfHeight);
    CHECK(text.bottom + 2 <= sheet.Cell(Quantity).bottom);
    sheet.m_rows[0]->SetPreviewText("not sent");
    sheet.m_report.Populate();
    // The notice below the texts makes the row higher, but the text has to keep its place.
    CHECK(place() == text);
}

TEST_CASE("in virtual mode a click meets the buttons of its own row, not those painted last")
{
    CSheet sheet(0);
    // A single Row serves all three rows, so its buttons have the state of the row handled last.
    // The handler enables them for row 0 only.
    sheet.m_beforeDraw = [](XTP_NM_REPORTRECORDITEM& notice) {
        static_cast<Row*>(notice.pRow->GetRecord())->buttons->Enable(notice.pRow->GetIndex() == 0);
    };
    sheet.m_report.SetVirtualMode(std::make_unique<Row>(), 3);
    // Row 0 is neither first nor last here, so a state left over from another row would show up.
    // Of the three clicks only the one in row 0 may give ID_DELETE.
    for (const int row : {2, 0, 1}) {
        REQUIRE(ShowsText(sheet.m_report, "send"));
        Click(sheet.m_report, sheet.Left(Buttons, row));
    }
    CHECK(sheet.m_buttonCommands == std::vector{ID_DELETE});
}

TEST_CASE("a number cell counts every quick click, and has no number while what was typed can't be read")
{
    CSheet sheet;
    const CVeltRecItemComboSpin& quantity = *sheet.m_rows[0]->quantity;
    // The list takes the right 16 pixels and the arrows the next 16, so 24 from the edge is on the
    // arrows, and 3 above the bottom is on the lower one. It would lead from 1 to 0, which is not
    // allowed, so the number stays.
    Click(sheet.m_report, sheet.Cell(Quantity).BottomRight() - CSize(24, 3));
    CHECK(quantity.GetValue() == 1);
    // Both clicks of the double click have to count on the upper arrow: 1, 2, 3.
    DoubleClick(sheet.m_report, sheet.Cell(Quantity).BottomRight() - CSize(24, 20));
    CHECK(quantity.GetValue() == 3);
    // The number is still selected after a click into the field, so typing replaces it.
    Click(*CWnd::GetFocus());
    TypeText("70");
    PressKey(VK_RETURN);
    CHECK(quantity.GetValue() == 70);
    Click(sheet.m_report, sheet.Left(Quantity));
    // A second click near the left edge of the field puts the cursor before the 7 and ends the
    // selection, so the typed 1 makes 170.
    Click(*CWnd::GetFocus(), {1, 5});
    TypeText("1");
    PressKey(VK_RETURN);
    CHECK(quantity.GetValue() == 170);

    const auto enter = [&](cstr text, UINT lastKey = VK_RETURN) {
        Click(sheet.m_report, sheet.Left(Quantity));
        TypeText(text);
        PressKey(lastKey);
    };
    // Each of these has to be refused: the cell takes no decimals, zero or negative numbers by
    // default, and a comma is accepted in "1,200" but not in "1,01". Every round first enters a
    // good number, to prove that the refusal removes it.
    for (const char* typed : {"2.5", "0", "-4", "1e12", "nan", "1,01"}) {
        INFO(typed);
        enter("1,200");
        CHECK(quantity.GetValue() == 1200);
        CHECK(quantity.GetProblem() == "");
        enter("7", VK_ESCAPE);
        CHECK(quantity.GetValue() == 1200);
        enter(typed);
        CHECK(quantity.GetValue() == CVeltRecItemComboSpin::none);
        CHECK(quantity.GetProblem().Contains(typed));
        CHECK(ShowsText(sheet.m_report, typed));
    }
    // The first four are the two steps up, 70 and 170. Each of the six rounds adds two, for 1,200
    // and for the refused text; the step to 0 and the entry ended with Escape add none.
    CHECK(sheet.CountNotices(XTP_NM_REPORT_VALUECHANGED) == 4 + 2 * 6);

    // A row that counts shares instead of lots allows what was too much before, and the same text can be typed again.
    sheet.m_rows[0]->quantity->SetMost(499);
    enter("600");
    CHECK(quantity.GetValue() == CVeltRecItemComboSpin::none);
    sheet.m_rows[0]->quantity->SetMost(999);
    // As 0 is no number here, SetValue checks the refused "600" again. It is valid up to 999, so
    // the text is cleared.
    sheet.m_rows[0]->quantity->SetValue(0);
    enter("600");
    CHECK(quantity.GetValue() == 600);
}

TEST_CASE("a choice from a list counts unless its row went while the list was open")
{
    CSheet sheet(2);
    // Has to be prepared before the click, which doesn't return until the list is closed.
    WhenModal([](CWnd& list) { CHECK(ClickText(list, "margin")); });
    Click(sheet.m_report, sheet.Left(Kind));
    CHECK(sheet.m_rows[0]->kind->GetValue() == 5);

    WhenModal([&](CWnd& list) {
        sheet.m_report.ResetContent();
        CHECK(ClickText(list, "margin"));
    });
    Click(sheet.m_report, sheet.Left(Kind, 1));
    // The one notice comes from the first choice. The cells can't be asked any more, since
    // ResetContent has removed their rows.
    CHECK(sheet.CountNotices(XTP_NM_REPORT_VALUECHANGED) == 1);
}

TEST_CASE("a click outside an open list only closes it, but a number or text field gets the cursor")
{
    CSheet sheet(2);
    // Makes room for the text field, which takes the lowest 30 pixels of the sheet.
    sheet.m_report.MoveWindow({0, 0, 480, 130});
    CEdit field;
    field.Create(WS_VISIBLE, {0, 130, 100, 160}, &sheet, 2);
    // Opens the list in row 1, clicks at `point` while it is open, and then types. The 7 shows
    // which window or cell has the focus afterwards.
    const auto typeAfterClick = [&](CWnd& window, CPoint point) {
        WhenModal([&](CWnd&) { Click(window, point); });
        Click(sheet.m_report, sheet.Left(Kind, 1));
        TypeText("7");
        PressKey(VK_RETURN);
    };
    typeAfterClick(sheet.m_report, sheet.Right(Buttons));
    CHECK(sheet.m_buttonCommands.empty());
    // The second point is 10 pixels from the right edge, on the strip of the list button. Typing
    // has to work from there too.
    for (const CPoint point : {sheet.Left(Quantity), sheet.Right(Quantity)}) {
        // Back to 1, so that the 7 of the previous round can't pass for a new one.
        sheet.m_rows[0]->quantity->SetValue(1);
        typeAfterClick(sheet.m_report, point);
        CHECK(sheet.m_rows[0]->quantity->GetValue() == 7);
        CHECK(sheet.m_report.GetFocusedRow() == sheet.m_report.GetRow(0));
    }
    typeAfterClick(field, {5, 5});
    CHECK(field.GetWindowText() == "7");
}

TEST_CASE("the head ticks all rows that can be ticked, and names groups once")
{
    CSheet sheet(3);
    sheet.m_rows[1]->tick->Enable(false);
    sheet.m_rows[1]->amount->SetValue(CReportRecordItemNumber::INVALID);
    sheet.m_rows[2]->amount->SetTrimValue(true);
    // The point is in the head, above the 36 pixels wide column of the ticks.
    Click(sheet.m_report, {20, 40});
    CHECK(sheet.m_rows[2]->tick->IsChecked());
    CHECK_FALSE(sheet.m_rows[1]->tick->IsChecked());
    CHECK(std::ranges::count(GetPaintedTexts(sheet.m_report), "委託", &PaintedText::text) == 1);
    // The amounts of rows 0, 1 and 2 in this order: two decimals, an invalid number, and one whose
    // last zero is trimmed.
    for (const char* amount : {"1,234,567.50", "--", "1,234,567.5"})
        CHECK_MESSAGE(FindPaintedText(sheet.m_report, amount), amount);
    KeepPicture(sheet, "report-cells");

    Click(sheet.m_report, {20, 40});
    CHECK_FALSE(sheet.m_rows[0]->tick->IsChecked());
}

TEST_CASE("the owner ticks rows and fits columns to their texts")
{
    CSheet sheet(2);
    CVeltReportCtrl& report = sheet.m_report;
    sheet.m_rows[1]->tick->Enable(false);
    CHECK(report.ToggleCheckItem(report.GetRow(0), Tick));
    CHECK_FALSE(report.ToggleCheckItem(report.GetRow(1), Tick));
    // Row 1 is not ticked, but as it is disabled it doesn't count.
    CHECK(report.AreAllChecked(Tick));

    sheet.m_rows[1]->amount->SetValue(123456789012345);
    report.AdjustColWidth(Amount, 10);
    const CString text = sheet.m_rows[1]->amount->GetCaption();
    CHECK(sheet.Cell(Amount).Width() >= GetThemeFont(ThemeFont::Figures).GetTextWidth(text) + 10);
    CHECK(sheet.Cell(Kind).Width() == 90);
}

TEST_CASE("a column that an update brings leaves the others as the user arranged them")
{
    const CFreshDataFolder folder;
    // Lists item and chosen width of each column from left to right. A width of 0 means that the
    // user has not chosen one.
    const auto arrangementOf = [](const CSheet& sheet) {
        CString itemsAndWidths;
        for (const ColumnSpan& span : sheet.m_report.GetColumnSpans())
            itemsAndWidths += fmt::format("{}:{} ", span.column->GetItemIndex(), span.column->GetChosenWidth());
        return itemsAndWidths;
    };
    std::vector<PelmFieldReport> present(std::begin(columns), std::end(columns));
    for (PelmFieldReport& column : present)
        column.groupId = 0;
    std::vector<PelmFieldReport> former = present;
    std::erase_if(former, [](const PelmFieldReport& column) { return column.item == Kind; });

    CSheet before;
    CCustomReportHeader::InitHeader(before.m_report, former);
    before.m_report.KeepColumns();
    const auto spans = before.m_report.GetColumnSpans();
    // Without Kind, position 3 is Amount. Dropped on Buttons at position 1, it moves in front of
    // it.
    Drag(before.m_report, {spans[3].left + 20, 10}, {spans[1].left + 20, 10});
    // The spans are fetched again because the drag has moved the columns. Widening Amount by 25
    // turns its 110 into 135.
    const int edge = before.m_report.GetColumnSpans()[1].right;
    Drag(before.m_report, {edge, 10}, {edge + 25, 10});
    REQUIRE(arrangementOf(before) == "0:0 4:135 1:0 3:0 ");

    // The second round widens Amount further in the old set of columns. The new set still has to
    // show 135, as it has had an arrangement of its own since the first round. Kind appears behind
    // Buttons, its neighbour in `present`.
    for (const int widerBy : {0, 30}) {
        Drag(before.m_report, {edge + 25, 10}, {edge + 25 + widerBy, 10});
        CSheet after;
        CCustomReportHeader::InitHeader(after.m_report, present);
        after.m_report.KeepColumns();
        CHECK(arrangementOf(after) == "0:0 4:135 1:0 2:0 3:0 ");
    }
}

TEST_CASE("an arrangement that an earlier version has stored comes back")
{
    std::vector<PelmFieldReport> fields(std::begin(columns), std::end(columns));
    std::ranges::reverse(fields);
    // A name consists of pairs of item and caption id, such as 1:37508 for Buttons. The first name
    // lists them by item, the second in the order of the reversed fields; the arrangement has to
    // be found under either.
    for (const char* name : {"0:0 1:37508 2:37503 3:37506 4:37507", "4:37507 3:37506 2:37503 1:37508 0:0"}) {
        const CFreshDataFolder folder;
        GetUserReg().Save("ReportColumns", "4:37507 3:37506 2:37503 1:37508 0:0", "");
        // Each group begins with an item and its width, so Kind comes first and Amount second with
        // a width of 135.
        GetUserReg().Save("ReportColumns", name, "2,0,0 4,135,0 1,0,0 3,0,0 0,0,0");
        CSheet sheet;
        CCustomReportHeader::InitHeader(sheet.m_report, fields);
        sheet.m_report.KeepColumns();
        CHECK(sheet.m_report.GetColumnSpans()[0].column->GetItemIndex() == Kind);
        CHECK(sheet.m_report.GetColumnSpans()[1].column->GetChosenWidth() == 135);
    }
}

TEST_CASE("two lists with the same columns in another order keep an arrangement each")
{
    const CFreshDataFolder folder;
    std::vector<PelmFieldReport> fields(std::begin(columns), std::end(columns));
    CSheet first, second;
    CCustomReportHeader::InitHeader(first.m_report, fields);
    first.m_report.KeepColumns();
    const auto spans = first.m_report.GetColumnSpans();
    // Moves Kind to the front of the first list.
    Drag(first.m_report, {spans[2].left + 20, 10}, {spans[0].left + 20, 10});

    std::ranges::reverse(fields);
    const auto firstItem = [](const CSheet& sheet) {
        return sheet.m_report.GetColumnSpans()[0].column->GetItemIndex();
    };
    CCustomReportHeader::InitHeader(second.m_report, fields);
    // Read before KeepColumns, which would bring Kind to the front if the second list took over
    // the arrangement of the first.
    const int usual = firstItem(second);
    second.m_report.KeepColumns();
    CHECK(firstItem(second) == usual);
}

TEST_CASE("a report without columns leaves the settings readable")
{
    const CFreshDataFolder folder;
    CSheet sheet;
    CCustomReportHeader::InitHeader(sheet.m_report, {});
    sheet.m_report.KeepColumns();
    CHECK(GetUserReg().GetNames("ReportColumns").empty());
}

TEST_CASE("a cell with several values shows one below the other, and its row grows and is sorted before the others")
{
    CTestWindow host({300, 200});
    CPelmVariantReportCtrl report;
    report.Create(WS_VISIBLE, host.GetClientRect(), &host, 1);
    CXTPReportColumn* column = report.AddColumn(0, "legs", 200);
    for (const auto& values : {std::vector<const char*>{"single"}, {"first leg", "second leg", "third leg"}}) {
        auto* cell = report.AddRecord(std::make_unique<CXTPReportRecord>())->AddItem<CPelmReportRecordItemVariant>();
        for (const char* value : values)
            cell->AddSubItem(std::make_unique<CXTPReportRecordItemText>(value));
    }
    for (const bool increasing : {true, false}) {
        report.GetColumns()->SetSortColumn(column, increasing);
        report.Populate();
        // "first leg" sorts before "single", so the cell with three values is on top when
        // increasing and below when decreasing.
        const int manyRow = increasing ? 0 : 1;
        const CRect row = report.GetRowRect(manyRow);
        CHECK(row.Height() > report.GetRowRect(1 - manyRow).Height());
        // One pixel above the row, so that the first value may begin exactly at its top and still
        // pass the strict comparison.
        int top = row.top - 1;
        for (const char* value : {"first leg", "second leg", "third leg"}) {
            const std::optional<PaintedText> shown = FindPaintedText(report, value);
            REQUIRE(shown);
            CHECK(shown->rect.top > top);
            top = shown->rect.top;
        }
        CHECK(top < row.bottom);
    }
}
