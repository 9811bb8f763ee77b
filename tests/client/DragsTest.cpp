// What the user drags, and what ends that before he lets go.
#include "panes/kline/KChartPaneWnd.h"
#include "platform/windows/WindowPicture.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/ChartPane.h"
#include "tests/client/TradeDeskTesting.h"

#include <typeindex>

namespace {

using Places = std::vector<CPoint>;  // in the frame's client area

// Finds in each new kind of window a place where the pointer says that something can be dragged: a border of a column,
// a splitter, the line between two areas of a chart.
void FindPlaces(const CWnd& frame, const CWnd& window, std::set<std::pair<std::type_index, UINT>>& known, Places& found)
{
    // Three lines are tried, at every third pixel: near the top, across the middle and down the
    // middle. Children lower than 60 pixels are skipped with all that they contain.
    constexpr int heading = 6, step = 3, leastHeight = 60;
    const CRect rect = window.GetClientRect();
    const auto look = [&](CPoint point) {
        window.MapWindowPoints(&frame, &point);
        CPoint screen = point;
        frame.ClientToScreen(&screen);
        SetCursorPos(screen.x, screen.y);
        // This can be a child of the window being searched, so its own class is the one
        // remembered.
        const CWnd* const under = CWnd::WindowFromPoint(screen);
        // Sent rather than posted, so the cursor has been chosen by the time it is read back.
        under->SendMessage(WM_SETCURSOR, WPARAM(under->m_hWnd), MAKELPARAM(HTCLIENT, WM_MOUSEMOVE));
        const UINT cursor = GetCursor().GetId();
        // A pair of class and cursor counts once: ten column borders of one table give one place,
        // while a class that shows both cursors gives two.
        if ((cursor == IDC_SIZEWE || cursor == IDC_SIZENS) && known.emplace(typeid(*under), cursor).second)
            found.push_back(point);
    };
    for (int x = 0; x < rect.right; x += step) {
        look({x, heading});
        look({x, rect.CenterPoint().y});
    }
    for (int y = 0; y < rect.bottom; y += step)
        look({rect.CenterPoint().x, y});
    for (const HWND child : window.GetChildren())
        if (const CWnd* const inner = CWnd::FromHandle(child);
            inner && inner->IsWindowVisible() && inner->GetClientRect().Height() >= leastHeight)
            FindPlaces(frame, *inner, known, found);
}

}  // namespace

TEST_CASE("a drag ends with what it began with, and never ends the program")
{
    const CFreshDataFolder folder;
    const Desk desk;
    CMainFrame& frame = desk.client->Frame();
    const auto toFrame = [&](const CWnd& window, CPoint point) {
        window.MapWindowPoints(&frame, &point);
        return point;
    };
    const auto open = [&](cstr page) {
        REQUIRE(frame.ExecuteCommandString("page://[PELM.RCFILE]\\" + page, 0));
        PumpMessages();
    };
    const auto openOptions = [&] {
        open("台指選擇權報價");
        COptionPaneWnd& pane = *FindPane<COptionPaneWnd>(frame);
        COptionModeData settings = pane.Settings();
        settings.m_showArbitrage = true;
        pane.ApplyModeData(&settings);
        PumpMessages();
    };
    const auto openChart = [&] { open("個股分析?2330.TW;PaneTab,1"); };

    struct Scene {
        CString name;
        std::function<void()> open;
        std::function<Places()> find;
    };
    // Shared by the scenes that search, so a later one adds only classes or cursors that no
    // earlier one had. Their order matters, since a scene that finds nothing new fails the check
    // below.
    std::set<std::pair<std::type_index, UINT>> known;
    const auto anywhere = [&] {
        Places places;
        FindPlaces(frame, frame, known, places);
        return places;
    };
    std::vector<Scene> scenes{
        {"option table", openOptions, anywhere},
        {"K chart", openChart, anywhere},
        {"drawing in a sub-chart",
         [&] {
             openChart();
             ClickChartPane(*desk.client);
             desk.client->Enter("/83");
         },
         [&] {
             // This place is calculated, since the search notices only the two sizing cursors.
             const CTABaseWnd& chart = FindChartPane(frame)->GetChartWnd();
             return Places{toFrame(chart, chart.GetAreaRect(1).CenterPoint())};
         }},
        {"strategies",
         [&] {
             desk.Get().OpenTradeView({502, 5});
         },
         anywhere},
    };
    for (const char* page : {"即時新聞", "即時選股", "委買委賣分析", "資金流向"})
        scenes.push_back({page, [=, &open] { open(page); }, anywhere});

    // A modal dialog would hold the test up. Its loop sends WM_KICKIDLE when it has nothing else
    // to do, and the dialog is then cancelled.
    const CMessageObserver dialogs(WM_KICKIDLE, [](const MSG&) {
        if (CWnd* const dialog = CWnd::GetInnermostModal())
            dialog->EndModalLoop(IDCANCEL);
    });
    int day = 20250303;
    // Taken before the first ending, because one of them shrinks the window and each round has to
    // put it back.
    const CRect usual = frame.GetWindowRect();
    const std::pair<const char*, std::function<void()>> endings[] = {
        {"Esc", [] { PressKey(VK_ESCAPE); }},
        {"F8", [] { PressKey(VK_F8); }},
        {"Ctrl+Up", [] { PressKey(VK_UP, WithControl); }},
        {"a new day", [&] { CEmbeddedServices::Shared()->Do(fmt::format("time {}-100000", ++day)); }},
        {"a small window", [&] { frame.MoveWindow(0, 0, 700, 420); }},
    };
    for (const Scene& scene : scenes) {
        scene.open();
        const Places places = scene.find();
        CHECK_MESSAGE(!places.empty(), scene.name);
        for (const CPoint place : places) {
            for (const auto& [ending, end] : endings) {
                INFO(scene.name, ", ", CString(ending), " at ", place.x, ", ", place.y);
                const CPoint away = place + CSize(40, 30);
                scene.open();
                // The click and the way out and back come before the picture, so that what they
                // change by themselves is not taken for a trace of the drag.
                Click(frame, place);
                MoveMouse(frame, away);
                MoveMouse(frame, place);
                // Data that arrives after the picture was taken would make the two pictures
                // differ.
                REQUIRE(PumpUntil([&] { return !ShowsText(frame, "資料讀取中"); }));
                const CBitmap before = TakeClientPicture(frame);
                PressMouse(frame, place);
                MoveMouse(frame, place + CSize(25, 25));
                end();
                PumpMessages();
                MoveMouse(frame, away);
                // This compares addresses, which works because `ending` refers to an element of
                // the same array.
                const bool isEsc = ending == endings[0].first;
                // After Esc the button is released 40 by 30 pixels away, where a drag that is
                // still going on would leave something moved. After the other endings it is
                // released where it began.
                MoveMouse(frame, isEsc ? away : place);
                ReleaseMouse(frame, isEsc ? away : place);
                CHECK(!CWnd::GetCapture());
                MoveMouse(frame, place);
                // A new day or another window size can change the picture without any drag, so
                // only Esc has to bring the old one back.
                if (isEsc)
                    CHECK(LookAlike(TakeClientPicture(frame), before));
                frame.MoveWindow(usual);
            }
        }
    }
}
