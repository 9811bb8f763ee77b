/*
 * Tests drawing tools from the outside: strokes, keys, menus and dialogs go in, and stored
 * drawings, figures, selection and painted text are checked. Each test gets a new Fixture with its
 * own data folder and a pane of sixty bars. Pixels and values convert by the fixed scale of
 * CBareChart: unscrolled, x 105 is bar 9 and x 305 is bar 29, while y 100 is value 155 and y 200
 * is value 105. Handlers for modal windows are registered with WhenModal before the action that
 * opens the window.
 */
#include "modules/utility/Frequency.h"
#include "panekit/framework/PaneServices.h"
#include "panekit/tools/drawings/NoteText.h"
#include "panekit/tools/drawings/ShownDrawing.h"
#include "panekit/tools/editing/CorrelationCoefficient.h"
#include "platform/dialogs/DialogIds.h"
#include "tests/support/Testing.h"
#include "tests/tools/BareChart.h"
#include "ui/style/ColorSet.h"

namespace {

// Members are built in the order written: the data folder and the colours have to be there before
// the pane creates its windows. The flag hasColors exists so that loading happens at that point.
struct Fixture {
    Figure GetFigure(int index = 0)
    {
        // Takes the first place where the chart shows the drawing. Both at() calls throw when
        // nothing is stored or nothing is shown, which fails the test.
        return CShownDrawing::FindAll(chart, pane.GetDrawings().at(index)).at(0).GetFigure();
    }
    CPoint GetPoint(int point)
    {
        return CShownDrawing::FindAll(chart, pane.GetDrawings().at(0)).at(0).GetAnchors().points[point];
    }

    CFreshDataFolder folder;
    bool hasColors = LoadColorSets();
    CBareChartPane pane;
    CBareChart& chart = *pane.m_chart;
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "each drawing is hit on its figure only, by pointer and eraser")
{
    // The stroke rises 100 pixels over 200, so most hit points follow from a slope of one half.
    // The trend line reaches y 50 at x 605, while the segment ends at x 305 and misses (405, 150)
    // on the same line. The arcs lie below the release point only: (305, 311) and (305, 89) are
    // both 111 pixels away from it. The time section at x 425 is bar 41, which is 9 + 20 * 1.618
    // rounded. The circle's miss lies in a corner of its bounding box.
    const CPoint from(105, 300), to(305, 200);
    struct {
        const char* name;
        int tool;
        CPoint hit, miss;
    } cases[] = {
        {"trend line", Tool::Trend, {605, 50}, {605, 56}},
        {"segment", Tool::Segment, {205, 251}, {405, 150}},
        {"beside a segment", Tool::Segment, {205, 249}, {205, 252}},
        {"vertical", Tool::Vertical, {306, 500}, {309, 100}},
        {"horizontal", Tool::Horizontal, {650, 202}, {650, 203}},
        {"retracement", Tool::Retracement, {650, 262}, {650, 268}},
        {"gann", Tool::Gann, {505, 250}, {290, 222}},
        {"arcs", Tool::FibArc, {305, 311}, {305, 89}},
        {"fan", Tool::FibFan, {505, 200}, {505, 100}},
        {"time sections", Tool::FibSection, {425, 500}, {405, 500}},
        {"speed lines", Tool::RateBlock, {505, 233}, {505, 200}},
        {"regression", Tool::Regression, {305, 20}, {305, 500}},
        {"arrow up", Tool::ArrowUp, {305, 184}, {305, 216}},
        {"arrow down", Tool::ArrowDown, {305, 216}, {305, 184}},
        {"rectangle", Tool::Rectangle, {120, 210}, {320, 210}},
        {"circle", Tool::Circle, {180, 230}, {120, 210}},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.name));
        pane.Draw(c.tool, from, to);
        REQUIRE(pane.GetDrawings().size() == 1);
        // The miss comes first, while nothing may be selected yet. The hit must then select index
        // 0, which is a selection and not the lack of one, and must leave the stored text as it
        // was.
        Click(chart, c.miss);
        CHECK_FALSE(chart.GetDrawings().GetSelection());
        const CString stored = pane.GetPaneData()->GetToolDataCommand();
        Click(chart, c.hit);
        CHECK(chart.GetDrawings().GetSelection() == 0);
        CHECK(pane.GetPaneData()->GetToolDataCommand() == stored);
        KeepPicture(chart, CString("tool-") + c.name);

        // Erasing needs the same precision as selecting. The last stroke also empties the chart,
        // so that the next case again finds exactly one drawing.
        pane.Draw(Tool::Eraser, c.miss, c.miss);
        CHECK(pane.GetDrawings().size() == 1);
        pane.Draw(Tool::Eraser, c.hit, c.hit);
        REQUIRE(pane.GetPaneData()->GetToolDataCommand() == "");
    }
}

TEST_CASE_FIXTURE(Fixture, "a drawing stays with its symbol, period and bars")
{
    pane.Draw(Tool::Segment, chart.At(10, 50), chart.At(30, 100));
    // The points are stored with date, value and bar index: bar 10 is 20240111 and bar 30 is
    // 20240211.
    CHECK(pane.GetPaneData()->GetToolDataCommand()
          == "[2330.TW]12:2:8:0:20240111#0#50.000000#10;20240211#0#100.000000#30;0#0#0.000000#0:-1:0#1#-1#-1");

    chart.SetToolSymbol("2317.TW");
    CHECK(pane.GetDrawings().empty());
    CHECK_FALSE(pane.GetState(ID_TOOL_CLEAR_ALL).IsEnabled());
    pane.Draw(Tool::Trend, chart.At(1, 50), chart.At(3, 100));
    // The question is answered by a handler set beforehand, because the command does not return
    // while the question is open. Clearing here must not touch the drawings of the first symbol,
    // which are needed again below.
    WhenModal([](CWnd& question) { question.SendMessage(WM_COMMAND, IDYES); });
    pane.Run(ID_TOOL_CLEAR_ALL);
    CHECK(pane.GetDrawings().empty());
    chart.SetToolSymbol("2330.TW");

    // Four bars vanish at the front, so the stored indexes 10 and 30 are out of date. The dates
    // now belong to bars 6 and 26, and the figure has to follow the dates. Erasing alone tells the
    // chart nothing; ScrollTo does.
    chart.m_bars.erase(chart.m_bars.begin(), chart.m_bars.begin() + 4);
    chart.ScrollTo(2);
    CHECK(GetFigure().lines == std::vector<Figure::Line>{{chart.At(6, 50), chart.At(26, 100)}});

    chart.m_period = FREQ_WEEK;
    // The segment is still stored, but it does not show in another period.
    CHECK(CShownDrawing::FindAll(chart, pane.GetDrawings()[0]).empty());
}

TEST_CASE_FIXTURE(Fixture, "what gives no figure, is there already or is broken off is not stored")
{
    // Each stroke fails for its own reason: both ends on bar 9 at one value, no height for the
    // levels, no width, a regression in the lower area, and a start on the value axis, which
    // begins at x 710.
    pane.Draw(Tool::Trend, {105, 100}, {107, 100});
    pane.Draw(Tool::Retracement, {105, 100}, {305, 100});
    pane.Draw(Tool::Rectangle, {105, 100}, {105, 200});
    pane.Draw(Tool::Regression, {105, 450}, {305, 500});
    pane.Draw(Tool::Trend, {750, 100}, {305, 200});
    CHECK(pane.GetDrawings().empty());

    // A horizontal line is the same at any bar, and a vertical one the same in either area, so the
    // second of each pair is a duplicate. The labels are value (410 - 100) / 2 = 155 and bar 19,
    // dated 20240120.
    pane.Draw(Tool::Horizontal, {105, 100}, {105, 100});
    pane.Draw(Tool::Horizontal, {405, 100}, {405, 100});
    pane.Draw(Tool::Vertical, {205, 200}, {205, 200});
    pane.Draw(Tool::Vertical, {205, 500}, {205, 500});
    CHECK(pane.GetDrawings().size() == 2);
    CHECK(ShowsText(chart, "155.00"));
    CHECK(ShowsText(chart, "01/20"));

    pane.Choose(Tool::Gann);
    PressMouse(chart, {105, 300});
    MoveMouse(chart, {305, 200});
    KeepPicture(chart, "placing");
    // Escape has to give up the mouse capture at once, and the button released afterwards must not
    // complete the drawing.
    PressKey(VK_ESCAPE);
    CHECK_FALSE(chart.HasCapture());
    ReleaseMouse(chart, {305, 200});
    CHECK(pane.GetDrawings().size() == 2);
}

TEST_CASE_FIXTURE(Fixture, "the keyboard steps from close to close and snaps to high and low")
{
    pane.Choose(Tool::Trend);
    // The mouse only sets the start, bar 5; no button is pressed. The keys put the first point on
    // bar 8 and the second on bar 27. Expected are the low of bar 8, 99, and the high of bar 27,
    // 82; both differ from the closes, 103 and 78, so a missing snap shows up.
    MoveMouse(chart, chart.At(5, 20));
    PressKey(VK_RIGHT, WithShift);
    PressKey(VK_SPACE);
    PressKey('A');
    PressKey(VK_RIGHT, WithControl);
    PressKey(VK_LEFT);
    TypeText("]");
    PressKey(VK_RETURN);

    REQUIRE(pane.GetDrawings().size() == 1);
    CHECK(GetPoint(0) == chart.At(8, chart.m_bars[8].low));
    CHECK(GetPoint(1) == chart.At(27, chart.m_bars[27].high));
    CHECK_FALSE(chart.HasCapture());

    pane.Choose(Tool::Eraser);
    // There are just two areas, so this takes the eraser to the lower one, away from the line, and
    // Space removes nothing. One step up and a snap bring it back onto the end of the line.
    PressKey(VK_DOWN, WithControl);
    PressKey(VK_DOWN, WithControl);
    PressKey(VK_SPACE);
    CHECK(pane.GetDrawings().size() == 1);
    PressKey(VK_UP, WithControl);
    PressKey(VK_UP);
    PressKey(VK_SPACE);
    CHECK(pane.GetDrawings().empty());
}

TEST_CASE_FIXTURE(Fixture, "parallels fill the area at the distance of a third click")
{
    pane.Choose(Tool::Parallels);
    Drag(chart, {105, 200}, {305, 200});
    // Two pixels from the first line are too little for a distance, so the whole drawing is
    // dropped. The tool stays chosen, and the next drag starts afresh.
    Click(chart, {405, 202});
    CHECK(pane.GetDrawings().empty());

    Drag(chart, {105, 200}, {305, 200});
    Click(chart, {405, 300});
    std::vector<int> levels;
    for (const Figure::Line& line : GetFigure().lines)
        levels.push_back(line.from.y);
    // The distance is 300 - 200 = 100, repeated both ways. The next lines, at 0 and 500, would lie
    // outside the area, which runs from 10 to 410.
    CHECK(levels == std::vector{100, 200, 300, 400});

    Drag(chart, {105, 500}, {205, 440});
    Click(chart, {255, 460});
    KeepPicture(chart, "tool-parallels");
}

TEST_CASE_FIXTURE(Fixture, "the regression channel runs through the middle and touches the extreme bars")
{
    // Closes on an exact straight line make the regression equal to 50 + bar, which is 100 at bar
    // 50. One high stands out by 20 and one low by 10; both bars, 15 and 12, lie within the stroke
    // from bar 30 back to 10.
    for (int i = 0; CToolLogicPoint & bar : chart.m_bars) {
        bar.close = 50 + i++;
        bar.high = bar.close + (i == 15 ? 20 : 5);
        bar.low = bar.close - (i == 12 ? 10 : 5);
    }
    pane.Draw(Tool::Regression, chart.At(30, 180), chart.At(10, 20));
    const Figure figure = GetFigure();
    for (const int above : {0, 20, -10})
        CHECK(figure.HitTest(chart.At(50, 100 + above)));
    // The ordinary highs are 5 above the line, and no edge may run there. Bar 50 lies beyond the
    // stroke, so the hits also show that the channel extends to the right.
    CHECK_FALSE(figure.HitTest(chart.At(50, 105)));
}

TEST_CASE_FIXTURE(Fixture, "retracement levels count back from the later point")
{
    pane.Draw(Tool::Retracement, chart.At(10, 80), chart.At(30, 180));
    // Level r stands at 180 - r * 100, so 0.382 gives 141.80. Level 2.618 would be -81.80, below
    // the area, and gets no label.
    for (const char* label : {"180.00 ( 0)", "141.80 ( 0.382)", "80.00 ( 1.000)", "18.20 ( 1.618)"})
        CHECK(ShowsText(chart, label));
    CHECK_FALSE(ShowsText(chart, "2.618"));
}

TEST_CASE_FIXTURE(Fixture, "the pointer drags a drawing by its handles or as a whole")
{
    pane.Draw(Tool::Rectangle, {105, 100}, {305, 200});
    // The handle in the middle of the top edge moves only that edge, so the 50 pixels sideways are
    // ignored. The corner then moves two edges, and a grip inside moves the box by (20, 30).
    Drag(chart, {205, 100}, {255, 60});
    CHECK(GetFigure().box == CRect(105, 60, 305, 200));
    CHECK(GetCursor() == LoadCursor(IDC_SIZENS));
    Drag(chart, {305, 60}, {405, 80});
    CHECK(GetFigure().box == CRect(105, 80, 405, 200));
    Drag(chart, {150, 120}, {170, 150});
    CHECK(GetFigure().box == CRect(125, 110, 425, 230));

    SUBCASE("it stops at the last bar and keeps its size")
    {
        // The right edge is on bar 41 and the last bar is 59, so of the 55 bars asked for only 18
        // are granted, and both edges move by 180 pixels.
        Drag(chart, {150, 130}, {700, 130});
        CHECK(GetFigure().box == CRect(305, 110, 605, 230));
    }
    SUBCASE("it cannot shrink to nothing")
    {
        Drag(chart, {125, 170}, {425, 170});
        CHECK(GetFigure().box.Width() > 0);
    }
    SUBCASE("a change of symbol in the middle of a drag changes neither symbol's drawings")
    {
        const CString stored = pane.GetPaneData()->GetToolDataCommand();
        PressMouse(chart, {150, 130});
        MoveMouse(chart, {200, 200});
        // The drag is under way when the symbol changes, so the release must not write the moved
        // box to either symbol.
        chart.SetToolSymbol("2317.TW");
        ReleaseMouse(chart, {200, 200});
        CHECK(pane.GetPaneData()->GetToolDataCommand() == stored);
    }
    SUBCASE("the newest of two is taken, and Delete removes only that")
    {
        pane.Draw(Tool::Circle, {105, 100}, {305, 200});
        // This point is inside both the circle and the rectangle. After the first Delete nothing
        // is selected, so the second one must not fall through to the rectangle.
        Click(chart, {180, 140});
        PressKey(VK_DELETE);
        PressKey(VK_DELETE);
        REQUIRE(pane.GetDrawings().size() == 1);
        CHECK(pane.GetDrawings()[0].ToolID == Tool::Rectangle);
    }
    // Shared by all subcases: presses that a drawing takes never reach the chart's own handler,
    // while one on empty ground does.
    CHECK(chart.m_ownClicks == 0);
    Click(chart, {650, 380});
    CHECK(chart.m_ownClicks == 1);
}

TEST_CASE_FIXTURE(Fixture, "the menu of a drawing changes its line and colour")
{
    const auto edit = [&](const char* item, std::function<void(CWnd&)> act) {
        // Handlers are nested in the order the windows open: the one for the dialog is set before
        // the menu item is clicked, and the one for the menu before the right click.
        WhenModal([&](CWnd& menu) {
            WhenModal(act);
            ClickText(menu, item);
        });
        RightClick(chart, {505, 100});
    };
    pane.Draw(Tool::Horizontal, {105, 100}, {105, 100});

    edit("線條樣式", [](CWnd& dialog) {
        PressKey(VK_DOWN);
        PressKey(VK_DOWN);
        KeepPicture(dialog, "line-dialog");
        PressKey(VK_RETURN);
    });
    edit("顏色", [](CWnd& dialog) {
        KeepPicture(dialog, "color-dialog");
        CHECK_FALSE(dialog.GetDlgItem(1102)->IsWindowEnabled());
        for (const UINT key : {VK_SPACE, VK_DOWN, VK_DOWN, VK_RIGHT, VK_RETURN, VK_RETURN})
            PressKey(key);
    });
    const COLORREF chosen = CColorSet::GetPalette(0)[9];
    CHECK(pane.GetDrawings()[0].Style == StyleInfo{.LineWidth = 3, .LineColor = chosen});
    // One pixel below the line's own y of 100, so this also shows that the greater width is
    // painted.
    CHECK(GetShownColor(chart, {505, 101}) == chosen);
}

TEST_CASE_FIXTURE(Fixture, "a note shows while it is typed, and is kept only after OK")
{
    WhenModal([](CWnd&) { PressKey(VK_ESCAPE); });
    pane.Draw(Tool::Note, {105, 50}, {305, 150});
    CHECK(pane.GetDrawings().empty());

    WhenModal([&](CWnd& dialog) {
        // Return with no text brings up a message instead of closing the dialog, so its handler
        // must be ready before the key is pressed. Typing then goes on in the same dialog.
        WhenModal([](CWnd& message) {
            CHECK(ShowsText(message, "註解內容不能為空"));
            PressKey(VK_RETURN);
        });
        PressKey(VK_RETURN);
        // The colon also separates fields in the stored text of a drawing, so the note has to keep
        // it intact. Control with Return starts a new line, whereas Return alone confirms.
        TypeText("突破:a|b");
        PressKey(VK_RETURN, WithControl);
        TypeText("second");
        Click(*dialog.GetDlgItem(25006));
        Click(*dialog.GetDlgItem(25011));
        CHECK(ShowsText(chart, "突破:a|b"));
        KeepPicture(dialog, "note-dialog");
        PressKey(VK_RETURN);
    });
    pane.Draw(Tool::Note, {105, 50}, {305, 150});
    const NoteInfo note{.FontStyle = NoteInfo::Bold, .Align = NoteInfo::Center, .Text = "突破:a|b\nsecond"};
    REQUIRE(pane.GetDrawings().size() == 1);
    CHECK(pane.GetDrawings()[0].Note == note);

    SUBCASE("cancelled")
    {
        WhenModal([&](CWnd&) {
            TypeText("!");
            // The chart already shows the edit while the dialog is open; after Escape it must show
            // the old text again.
            CHECK(ShowsText(chart, "second!"));
            PressKey(VK_ESCAPE);
        });
        DoubleClick(chart, {150, 70});
        CHECK_FALSE(ShowsText(chart, "second!"));
        KeepPicture(chart, "tool-note");
    }
    SUBCASE("the chart turns to another symbol behind the dialog")
    {
        const CString stored = pane.GetPaneData()->GetToolDataCommand();
        WhenModal([&](CWnd&) {
            // The note being edited belongs to the symbol just left, so confirming must not change
            // what is stored.
            chart.SetToolSymbol("2317.TW");
            TypeText("!");
            PressKey(VK_RETURN);
        });
        DoubleClick(chart, {150, 70});
        CHECK(pane.GetPaneData()->GetToolDataCommand() == stored);
    }
    SUBCASE("another window draws behind the dialog")
    {
        CPaneData& data = *pane.GetPaneData();
        const CString old = data.GetToolDataCommand();
        pane.Draw(Tool::Trend, {105, 200}, {305, 250});
        const CString both = data.GetToolDataCommand();
        // The store gains a trend line while the dialog is open, once for an existing note and
        // once for a new one. Confirming must add to the store as it is now; writing back the list
        // from before the dialog would lose the line.
        for (const bool isNew : {false, true}) {
            data.SetToolDataCommand(old);
            WhenModal([&](CWnd&) {
                data.SetToolDataCommand(both);
                TypeText("!");
                PressKey(VK_RETURN);
            });
            isNew ? pane.Draw(Tool::Note, {405, 50}, {605, 150}) : DoubleClick(chart, {150, 70});
            REQUIRE(pane.GetDrawings().size() == (isNew ? 3 : 2));
            CHECK(pane.GetDrawings()[isNew ? 2 : 0].Note.Text.ends_with("!"));
        }
    }
    const CFont font = MakeNoteFont(note);
    // There is room for two characters and a little more, so the third wraps. The empty line
    // between the paragraphs is kept.
    CHECK(LayoutNoteText("一二三\n\n四", font, font.GetTextWidth("一二") + 3)
          == std::vector<CString>{"一二", "三", "", "四"});
}

TEST_CASE_FIXTURE(Fixture, "a time section hands over its dates in order and stores nothing")
{
    // The chart accepts this tool, but it stays disabled until a viewer is set to receive the
    // dates.
    CHECK_FALSE(pane.GetState(ID_TOOL_FIRST + Tool::TimeSection).IsEnabled());
    CString asked;
    pane.m_tools.SetSectionViewer([&](cstr symbol, cstr first, cstr last) {
        asked = Join({symbol, first, last}, " ");
    });
    // Drawn from right to left, yet the dates arrive in ascending order: bar 4 is 2024-01-05 and
    // bar 25 is 2024-02-06.
    pane.Draw(Tool::TimeSection, chart.At(25, 50), chart.At(4, 90));
    CHECK(asked == "2330.TW 2024-01-05 2024-02-06");
    CHECK(pane.GetDrawings().empty());
}

TEST_CASE_FIXTURE(Fixture, "the correlation tool collects the bars it spans, and leaves nothing to see")
{
    CCorrelationCoefficient tool(pane.m_tools);
    // Messages go straight to the tool, without the chart's own mouse handling. Both end bars
    // count, in either direction, and a span within one bar gives that bar. A span in the lower
    // area gives none.
    const auto span = [&](CPoint from, CPoint to) {
        tool.OnMouseMessage(chart, WM_LBUTTONDOWN, from);
        tool.OnMouseMessage(chart, WM_LBUTTONUP, to);
        return tool.GetBars();
    };
    CHECK(span({105, 450}, {305, 450}).empty());
    const std::vector bars{chart.GetBar(0, 7), chart.GetBar(0, 8), chart.GetBar(0, 9)};
    CHECK(span(chart.At(9, 50), chart.At(7, 90)) == bars);
    CHECK(span(chart.At(7, 50), chart.At(9, 90)) == bars);
    CHECK(span(chart.At(7, 50), chart.At(7, 90)) == std::vector{bars[0]});
    // GetFigure needs a stored drawing that is shown, so the tool does leave an entry; its figure
    // is just empty.
    CHECK(GetFigure().IsEmpty());
}

TEST_CASE_FIXTURE(Fixture, "commands follow the kind of chart, and a tool chosen twice is put away")
{
    pane.Choose(Tool::Segment);
    CHECK(pane.GetState(ID_TOOL_FIRST + Tool::Segment).GetCheck());
    // The cursor is set as the mouse moves, so a move is needed before it can be checked.
    MoveMouse(chart, {100, 100});
    CHECK(GetCursor().GetId() == chart.GetColors().GetCursorBaseID() + Tool::Segment - 1);
    pane.Choose(Tool::Segment);
    CHECK(pane.m_tools.GetCurrentToolID() == Tool::Pointer);
    CHECK(GetCursor() == LoadCursor(IDC_ARROW));

    chart.m_kind = PaneKind::Ticks;
    CHECK_FALSE(pane.GetState(ID_TOOL_FIRST + Tool::Trend).IsEnabled());
    CHECK_FALSE(pane.GetState(ID_TOOL_LAST).IsEnabled());
    CHECK(pane.GetState(ID_TOOL_FIRST + Tool::Inspector).IsEnabled());

    // With a handler info passed in, the call names the window that takes the command: the chart,
    // although the command went to the pane.
    CmdHandlerInfo handler;
    GetPaneServices().tools->OnToolCommand(pane, ID_TOOL_CLEAR_ALL, CN_COMMAND, nullptr, &handler);
    CHECK(handler.target == &chart);
}
