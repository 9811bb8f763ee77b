/*
 * Tests what is sent and what the user is told when answers are slow, lost or refused, or when
 * another order comes in between. Commands in client.Do steer the simulated broker. Confirmations
 * are answered by client.prompts->answer or, in real dialogs, by a function given to WhenModal.
 * Both run before the call that sends has returned, so a test can type, send again or even destroy
 * the bar in the middle of an order. Journal() is compared with frame.sent to tell what has
 * arrived from what the form gave out.
 */
#include "modules/trade/logic/OrderConfirmDlg.h"
#include "ui/trade/PriceEntry.h"
#include "ui/trade/bars/BarTesting.h"
#include "ui/trade/bars/FormControls.h"

using namespace FormControl;

TEST_CASE_FIXTURE(OrderBar, "one order is sent once")
{
    EnterWaitingPurchase();
    // The subcases share the check at the end that one order has arrived. The last one sends more
    // and returns before it.
    SUBCASE("a double click")
    {
        DoubleClick(Control(Send), {5, 5});
        CHECK(PumpUntil([&] { return Form().CanSend(); }));
    }
    SUBCASE("clicks on and on after a slow answer, without a confirmation")
    {
        DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
        client.Do("delay order 1200");
        for (int click = 0; click < 4; ++click) {
            const auto now = std::chrono::steady_clock::now();
            const CSeenPicture press(now, now);
            Click(Control(Send));
            // Pumps messages for at least 300 ms after the start of each click, so that the clicks
            // are spread over the delay and beyond it.
            CHECK(PumpUntil([&] { return std::chrono::steady_clock::now() > now + std::chrono::milliseconds(300); }));
        }
        client.Do("delay order 0");
    }
    SUBCASE("three quick clicks, without a confirmation")
    {
        DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
        // The presses are planned for 0, 150 and 300 ms. If the first click takes longer, the
        // later ones still carry their planned times.
        const auto first = std::chrono::steady_clock::now();
        for (int click = 0; click < 3; ++click) {
            const auto now = first + click * std::chrono::milliseconds(150);
            CHECK(PumpUntil([&] { return std::chrono::steady_clock::now() > now; }));
            const CSeenPicture press(now, now);
            Click(Control(Send));
        }
        CHECK(Control(Symbol).HasFocus());  // so that Enter does not order again
    }
    SUBCASE("while it waits the bar says so")
    {
        DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
        client.Do("delay order 1200");
        bool isTold = false;
        // Posted before the order is sent, so that it runs while the form waits for the answer.
        PostCall(bar->m_hWnd, [&] { isTold = PumpUntil([&] { return ShowsText(*bar, "委託處理中"); }); });
        Form().SendMessage(WM_COMMAND, Send);
        CHECK(isTold);
    }
    SUBCASE("while it is confirmed it is pressed again, or entered again with other figures")
    {
        client.prompts->answer = [&] {
            // The form must not say "being sent" while the user is still being asked.
            CHECK_FALSE(ShowsText(*bar, "委託處理中"));
            // Each round tries the button, empties the form and enters another price and quantity,
            // 2 to 4 lots. None of these may be sent, nor change the order being confirmed.
            for (int lots = 2; lots < 5; ++lots) {
                CHECK_FALSE(Form().CanSend());
                Form().SendMessage(WM_COMMAND, Send);
                PressKey(VK_ESCAPE);
                EnterWaitingPurchase();
                Type(Price, PriceText(Lowest(tsmc) + lots));
                Type(Quantity, std::to_string(lots));
            }
            return true;
        };
        Click(Control(Send));
    }
    SUBCASE("the bar goes meanwhile")
    {
        // Destroys the bar and then answers yes. The order was confirmed, so it must still arrive.
        client.prompts->answer = [&] { return bar.reset(), true; };
        Click(Control(Send));
    }
    SUBCASE("its answer is lost: another one is asked about until the look-up finds it")
    {
        client.Do("order drop");
        Form().SendMessage(WM_COMMAND, Send);
        CHECK(Form().GetNotice().text.Contains("尚未回覆"));
        bool isAsked = false;
        // Has to be set up before the click, which doesn't return until the question is closed.
        WhenModal([&](CWnd& question) {
            isAsked = ShowsText(question, "券商已收到前一筆委託");
            // Declines the second order, so the journal keeps its single entry.
            PressKey(VK_ESCAPE);
        });
        Click(Control(Send));
        CHECK(isAsked);
        CHECK(PumpUntil([&] { return Form().GetNotice().text.Contains("委託成功"); }));
    }
    SUBCASE("it comes while the next one is asked about: yes sends nothing")
    {
        client.Do("habit late-orders 1500");
        Click(Control(Send));
        // Switched off after the first click, so that just the first order is late.
        client.Do("habit off");
        WhenModal([&](CWnd& question) {
            CHECK(ShowsText(question, "可能已經成立"));
            // Keeps the question open until the first order has its answer. The yes that follows
            // then rests on a doubt that is already resolved.
            CHECK(PumpUntil([&] { return Form().GetNotice().text.Contains("委託成功"); }));
            question.PostMessage(WM_COMMAND, IDYES);
        });
        Click(Control(Send));
        CHECK(ShowsText(*bar, "前一筆委託剛有回覆"));
    }
    SUBCASE("it is lost itself: the next one is asked about once")
    {
        client.Do("order lose");
        Click(Control(Send));
        WaitForLookUp();
        // Covers one question. The refused order leaves no doubt behind, so the click after it
        // must go through without another.
        AgreeToNext("可能已經成立");
        client.Do("order refuse 77 closed 1");
        Click(Control(Send));
        Click(Control(Send));
        CHECK(frame.sent.size() == 3);
        // Three orders left the form, but the lost one never arrived.
        CHECK(Journal().size() == 2);
        return;
    }
    CHECK(Journal().size() == 1);
}

TEST_CASE_FIXTURE(OrderBar, "the bar no longer calls an order accepted once it is cancelled")
{
    EnterWaitingPurchase();
    COrder order = SendAndFind(client.stocks);
    order.serviceId = frame.sent.back().serviceId;
    // The cancellation goes through the client and not through the bar, which has to notice it by
    // itself.
    REQUIRE(client.Send(order, AUTH_OPTION::Cancel));
    CHECK(PumpUntil([&] { return Form().GetNotice().text.empty(); }));
}

TEST_CASE_FIXTURE(OrderBar, "an order that is under way holds up no other, and its outcome touches none")
{
    DealMgr()->GetTradeSetting()->afterSecurities = AfterOrder::ClearAllSecurities;
    // Delays the broker's answers, so that the third question opens before the first answer arrives.
    client.Do("delay order 500");
    int questions = 0;
    client.prompts->answer = [&] {
        // Question 1 belongs to the purchase. Inside it the sale is sent, which brings question 2,
        // and a third order is posted. That one runs while the purchase waits for its answer and
        // brings question 3.
        if (const int question = ++questions; question == 1) {
            Click(Control(Sell));  // enters a sale while the purchase of the same stock is still being confirmed
            Type(Price, PriceText(client.PriceOf(tsmc, NyT_PT::LimitUp)));
            SendAndFind(client.stocks);
            PostCall([&] {
                Type(Symbol, "2317");
                Click(Control(Buy));
                Click(Control(Send));
            });
        } else if (question == 3) {
            EnterWaitingPurchase();
            // The first order has its answer, although the call that sends it has not returned yet.
            CHECK(PumpUntil([&] { return Form().CanSend(); }));
            // This is the sale, whose call has returned. The purchase and the third order are
            // still inside theirs.
            CHECK(frame.sent.size() == 1);
        }
        return true;
    };
    EnterWaitingPurchase();
    Click(Control(Send));
    CHECK(Journal().size() == 3);
    // The settings clear the form after an accepted order, but what was typed during question 3
    // must stay, whichever answer comes later.
    CHECK(Draft().prodId == tsmc);
}

TEST_CASE_FIXTURE(OrderBar, "the answer to an order does not hide that the next one was not sent")
{
    CString problem = "本次並未送出";
    std::function<void()> tryNext;
    SUBCASE("by Enter")
    {
        tryNext = [&] {
            Type(Quantity, "2");
            // The first Enter leads from the quantity to the button, the second one presses it.
            PressKey(VK_RETURN);
            PressKey(VK_RETURN);
        };
    }
    SUBCASE("by a click on the grey button")
    {
        tryNext = [&] {
            Type(Quantity, "2");
            Click(Control(Send));
        };
    }
    SUBCASE("for a fault of its own")
    {
        // Here the second order has a fault that would stop it at any time, so its own message is
        // expected.
        problem = "請填入委託數量";
        tryNext = [&] {
            Type(Symbol, "2317");
            Type(Quantity, "");
            Click(Control(Send));
        };
    }
    client.prompts->answer = [&] {
        // Runs while the first order is being confirmed, so the second attempt can't be sent.
        tryNext();
        CHECK(ShowsText(*bar, problem));
        return true;
    };
    EnterWaitingPurchase();
    Click(Control(Send));
    REQUIRE(frame.sent.size() == 1);
    // Both messages must be visible together: why the second order stayed behind, and that the
    // first was accepted.
    CHECK(ShowsText(*bar, problem));
    CHECK(ShowsText(*bar, "委託成功 " + frame.sent[0].orderNo));
    Type(Quantity, "3");
    CHECK(Form().GetNotice().text.empty());
}

TEST_CASE_FIXTURE(OrderBar, "an order that expires at once is not told as accepted")
{
    EnterWaitingPurchase();
    // What an IOC order can't trade at once is cancelled. This purchase is one that waits, so it
    // is accepted and expires without a trade.
    Pick(Condition, "IOC");
    Click(Control(Send));
    REQUIRE(frame.sent.size() == 1);
    CHECK(PumpUntil([&] { return COrderUtil::HasBeenChanged(frame.sent[0]); }));
    CHECK(PumpUntil([&] { return !Form().GetNotice().text.Contains("委託成功"); }));
}

TEST_CASE_FIXTURE(OrderBar, "a refusal stays told while the next order is typed, and names its own")
{
    EnterWaitingPurchase();
    client.Do("order refuse 77 closed 1");
    Click(Control(Send));
    // The form still contains the refused order, so the message doesn't name it. Once another
    // order is typed below, it has to.
    REQUIRE(Form().GetNotice().text == "委託失敗：closed");
    Do("1504⏎b54");
    CHECK(Form().GetNotice().text.Contains("台積電"));
    CHECK(Form().GetNotice().text.Contains("closed"));
    SUBCASE("until that one is sent")
    {
        Do("⏎1⏎⏎");
        CHECK(Form().GetNotice().text.starts_with("委託成功"));
    }
    SUBCASE("until the form is emptied")
    {
        Do("⎋");
        CHECK(Form().GetNotice().text.empty());
    }
}

TEST_CASE_FIXTURE(OrderBar, "of odd shares that were split, those that were not accepted stay to be sent")
{
    DealMgr()->GetTradeSetting()->splitsOddLots = true;
    Open("零股");
    EnterWaitingPurchase();
    Type(Quantity, "2500");
    SUBCASE("one piece is refused")
    {
        client.Do("order refuse 77 closed 1");
        Click(Control(Send));
        // Just the refused piece of 999 shares is left in the form, and the click at the end sends
        // it.
        CHECK(Form().GetDlgItemText(Quantity) == "999");
        CHECK(ShowsText(*bar, "委託失敗：closed"));
    }
    SUBCASE("all are lost: the form speaks of the whole")
    {
        DealMgr()->SetLookUpPauses({});
        client.Do("order lose");
        Click(Control(Send));
        // Three pieces are lost, but the message speaks of one order, as the user entered it.
        CHECK(PumpUntil([&] { return Form().GetNotice().text == "券商尚未回覆這筆委託"; }));
        AgreeToNext("可能已經成立");
    }
    SUBCASE("none is answered: the form says so until the last of them has been found")
    {
        DealMgr()->SetLookUpPauses({std::chrono::milliseconds(50), {}, {}});
        client.Do("order drop");
        Click(Control(Send));
        // No piece has an answer yet, so the whole quantity stays.
        CHECK(Form().GetDlgItemText(Quantity) == "2500");
        CHECK(Form().GetNotice().text.Contains("尚未回覆"));
        CHECK(PumpUntil([&] { return Form().GetNotice().text.Contains("委託成功"); }));
        CHECK(Journal().size() == 3);
        // All three pieces were found, so there is nothing left to send again.
        return;
    }
    CHECK(PumpUntil([&] { return Form().CanSend(); }));
    Click(Control(Send));
    int shares = 0;
    // Counts working orders alone, so that refused ones don't add to the sum. With one refusal,
    // 1501 shares come from the first click and 999 from the second.
    for (const COrder& order : client.Orders())
        shares += order.state == OrderState::Working ? order.vol : 0;
    CHECK(shares == 2500);
}

TEST_CASE_FIXTURE(OrderBar, "the settings say what is cleared, and only after an order that was accepted")
{
    using namespace AfterOrder;
    DealMgr()->GetTradeSetting()->afterSecurities = ClearSide | ClearQuantity | ClearPrice;
    EnterWaitingPurchase();
    // The ampersand matters: Windows controls can take it for the mark of an access key and not
    // show it.
    client.Do("order refuse 77 B&Q 1");
    Click(Control(Send));
    CHECK(ShowsText(*bar, "委託失敗：B&Q"));
    // Works without new entries just because the refusal has cleared nothing.
    Click(Control(Send));
    // The symbol is not among the flags set above, so it stays while side, price and quantity go.
    CHECK(std::tuple(Draft().prodId, Draft().bs) == std::tuple(tsmc, 'N'));
    CHECK(Form().GetDlgItemText(Price) + Form().GetDlgItemText(Quantity) == "");

    DealMgr()->GetTradeSetting()->afterSecurities = ClearAllSecurities;
    EnterWaitingPurchase();
    Type(Quantity, "2");
    SendAndFind(client.stocks);
    CHECK(Form().GetDlgItemText(Symbol).empty());
}

TEST_CASE_FIXTURE(OrderBar, "an order that was sent gives way to the next share chosen, unless it is being corrected")
{
    const COrder next{.prodId = "2317.TW"};
    EnterWaitingPurchase();
    Type(Quantity, "400");
    // Not sent yet: what the user is typing must not be replaced.
    CHECK_FALSE(Form().TryGiveWayTo(next));

    SUBCASE("refused")
    {
        // The broker got no command to refuse; the quantity of 400 alone brings this about.
        Click(Control(Send));
        REQUIRE(ShowsText(*bar, "委託失敗"));
    }
    SUBCASE("under way")
    {
        client.Do("delay order 500");
        bool gaveWay = false;
        client.prompts->answer = [&] {
            // Posted, so that it runs after the yes, during the 500 ms in which the order waits
            // for its answer.
            PostCall([&] { gaveWay = Form().TryGiveWayTo(next); });
            return true;
        };
        Click(Control(Send));
        CHECK(gaveWay);
    }
    SUBCASE("not confirmed")
    {
        // Real dialogs take the place of the prepared answers, so that Esc can decline the
        // confirmation.
        DealMgr()->SetPrompts(std::make_shared<COrderDialogs>());
        WhenModal([](CWnd&) { PressKey(VK_ESCAPE); });
        Click(Control(Send));
    }
    CHECK_FALSE(Form().TryGiveWayTo(next));
}

TEST_CASE_FIXTURE(OrderBar, "an order that came too late for today isn't told like one of today")
{
    EnterWaitingPurchase();
    SUBCASE("sent after the close")
    {
        // One second after the close at 13:30.
        client.Do("time 20250303-133001");
        Click(Control(Send));
    }
    SUBCASE("on its way at the close")
    {
        client.Do("habit late-orders 1000");
        Click(Control(Send));
        // The order was sent before the close but is still on its way when the clock moves on, so
        // the time of arrival counts.
        client.Do("time 20250303-133001");
    }
    CHECK(PumpUntil([&] { return Form().GetNotice().text.Contains(" A"); }));
    CHECK(Form().GetNotice().text.starts_with("預約單"));
}

TEST_CASE_FIXTURE(OrderBar, "a lost order is not mixed up with the next one")
{
    EnterWaitingPurchase();
    client.Do("order lose");
    Form().SendMessage(WM_COMMAND, Send);
    COrder lost = frame.sent.at(0);

    SUBCASE("it gives way to the next share chosen")
    {
        CHECK(Form().GetNotice().text.Contains("尚未回覆"));
        CHECK(Form().TryGiveWayTo({.prodId = "2317.TW"}));
    }
    SUBCASE("behind an order at another price its form says which one has no answer")
    {
        CHECK(Form().GetNotice().text == "券商尚未回覆這筆委託");
        // A change of the price is enough to make it another order, so the message now has to name
        // the lost one.
        Type(Price, PriceText(lost.price + 1));
        CHECK(Form().GetNotice().text == CTradeFormatUtil::Describe(lost) + "　券商尚未回覆這筆委託");
    }
    SUBCASE("the end of its look-up says which order it means")
    {
        // Puts another share into the form before the look-up ends, so the message can't rely on
        // what the form shows.
        Form().SetOrder(client.NewOrder("2317.TW", NyT_BS::Buy, Lowest("2317.TW"), 1000));
        WaitForLookUp();
        CHECK(Form().GetNotice().text.Contains("尚未回覆"));
        CHECK(Form().GetNotice().text.Contains("台積電"));
        KeepPictures(*bar, "bar-lost");
    }
    SUBCASE("it is sent again: what is typed while the broker is asked about it stays")
    {
        DealMgr()->GetTradeSetting()->afterSecurities = AfterOrder::ClearAllSecurities;
        WaitForLookUp();
        client.Do("delay query 100");
        // Runs during the delayed query, after the click has already fixed which order is to be
        // sent.
        PostCall([&] { Type(Symbol, "2317"); });
        AgreeToNext("可能已經成立");
        Form().SendMessage(WM_COMMAND, Send);
        // The second order is the one that was in the form at the click, not what was typed since.
        CHECK(frame.sent.at(1).prodId == tsmc);
        CHECK(Draft().prodId == "2317.TW");
        // The settings clear the form after an accepted order, but the new entry must survive that
        // and still count as typed by the user.
        CHECK(Form().IsTyped());
    }
    SUBCASE("the end of its look-up does not take the place of what became of the next one")
    {
        Form().SetOrder(client.NewOrder("2317.TW", NyT_BS::Buy, Lowest("2317.TW"), 1000));
        Click(Control(Send));
        REQUIRE(Form().GetNotice().text.Contains("委託成功"));
        WaitForLookUp();
        // The look-up of the lost order has ended without a result by now, but the answer to the
        // later order stays in view.
        CHECK(Form().GetNotice().text.Contains("委託成功"));
    }
}

TEST_CASE_FIXTURE(OrderBar, "the bar may go while a symbol is searched or an order confirmed")
{
    // Needs real dialogs, because the bar is to be destroyed while a modal window is open.
    DealMgr()->SetPrompts(std::make_shared<COrderDialogs>());
    EnterWaitingPurchase();
    WhenModal([&](CWnd&) {
        // The bar goes first and the dialog is closed afterwards, so the code that opened it
        // returns when its form no longer exists.
        bar.reset();
        PressKey(VK_ESCAPE);
    });
    SUBCASE("searched")
    {
        Click(Control(Search));
    }
    SUBCASE("confirmed")
    {
        Click(Control(Send));
    }
    CHECK(Journal().empty());
}
