// Helpers for the tests in this folder: a price ladder in the whole client.
#pragma once

#include "platform/notices/BalloonHelp.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"
#include "trade/quickorder/testing/QuickTradeDesk.h"

using Lines = std::vector<CString>;

struct LadderDesk : CFreshDataFolder, CQuickTradeDesk {
    explicit LadderDesk(const std::function<void(CQTModeData4&)>& change = [](CQTModeData4&) {})
        : CQuickTradeDesk([&] {
            CQTModeData4 settings = OneClickSettings();
            change(settings);
            return settings;
        }())
    {
    }

    void ClickCell(int ticks, int column) { Click(Grid(), Cell(ticks, column)); }
    void AwaitJournal(const Lines& lines)
    {
        const bool isReached = PumpUntil([&] { return Journal() == lines; });
        REQUIRE_MESSAGE(isReached, Join(Journal(), "; "));
    }
    void AwaitCell(int ticks, int column, cstr text)
    {
        REQUIRE_MESSAGE(PumpUntil([&] { return CellText(ticks, column) == text; }), text);
    }

    // Waits until the side bar shows these figures for the open position: contracts bought, contracts sold.
    void AwaitPosition(cstr figures)
    {
        REQUIRE_MESSAGE(PumpUntil([&] {
                            CString all;
                            for (const PaintedText& painted : GetPaintedTexts(Item(CQuickTradeWnd4::FuturesSideBar)))
                                all += painted.text + " ";
                            return all.Contains("未平倉 " + figures + " ");
                        }),
                        figures);
    }

    // Expects that `act` shows these words beside the button, without a message box.
    static void ExpectSlip(cstr words, const std::function<void()>& act)
    {
        act();
        CHECK_MESSAGE(std::ranges::any_of(CWnd::GetTopLevelWindows(),
                                          [&](HWND window) {
                                              auto* slip = CWnd::FromHandleAs<CBalloonHelp>(window);
                                              return slip && ShowsText(*slip, words);
                                          }),
                      words);
    }

    // Expects that `act` leads to a notice with these words.
    static void ExpectNotice(cstr words, const std::function<void()>& act)
    {
        act();
        REQUIRE_MESSAGE(PumpUntil([&] { return ShowsNotice(words); }), words);
    }

    // Expects that `act` leads to a message with these words.
    static void ExpectWord(cstr words, const std::function<void()>& act, int answer = IDOK)
    {
        std::optional<bool> isSaid;
        WhenModal([&](CWnd& box) {
            isSaid = ShowsText(box, words);
            box.PostMessage(WM_COMMAND, answer);
        });
        act();
        REQUIRE_MESSAGE(PumpUntil([&] { return isSaid && !CWnd::GetInnermostModal(); }), words);
        CHECK_MESSAGE(*isSaid, words);
    }
};
