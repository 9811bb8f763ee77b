// Helpers for the tests in this folder: a client that is logged in to the embedded broker, and a window that sends
// orders like the trade frame.
#pragma once

#include "modules/quotes/Directory.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "platform/controls/Button.h"
#include "platform/controls/ComboBox.h"
#include "platform/core/Encoding.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WinApp.h"
#include "tests/support/Testing.h"
#include "tests/trading/TradingClient.h"
#include "ui/trade/OrderGate.h"
#include "ui/trade/PriceEntry.h"
#include "ui/trade/bars/FormControls.h"
#include "ui/trade/bars/TradeBar.h"
#include "ui/trade/bars/TradeBarForm.h"

#include <json/json.h>

// Stands in for the trade frame: it sends the orders of a ticket while the message is being
// handled, so a test can examine `sent` as soon as the key press or click returns.
struct CSendingFrame : CTestWindow {
    using CTestWindow::CTestWindow;

    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message >= WM_USER)
            privateMessages.push_back({message, static_cast<int>(wParam)});
        if (message != WM_TRADE_FRAME || static_cast<int>(wParam) != TradeFrame::SendOrders)
            return CTestWindow::WindowProc(message, wParam, lParam);
        const COrderTicket ticket = std::move(*FromParam<COrderTicket>(lParam));
        std::vector<COrder> orders = ticket.GetOrders();
        // ArrayOf passes pointers to the elements of `orders`, so results such as the order number
        // are written there before the copy to `sent`. Only a successful send is noted in DealMgr,
        // but the ticket learns the outcome and `sent` receives the orders in either case.
        if (CTradingClient::SendFrom(*this, CTradeUtility::ArrayOf(orders), ticket.IsConfirmed()))
            DealMgr()->NoteSent(CTradeUtility::ArrayOf(orders));
        ticket.TellOutcomes(orders);
        std::ranges::copy(orders, std::back_inserter(sent));
        return 1;
    }

    std::vector<COrder> sent;
    std::vector<Notice> privateMessages;
};

struct BrokerFixture {
    static constexpr const char* tsmc = "2330.TW";

    // DealMgr outlives the fixture. Without this call, the account chosen in one test would be
    // preselected by EnableDeal in the next.
    ~BrokerFixture() { DealMgr()->ForgetLastChoices(); }

    // The orders as the broker has recorded them, not as the client reports them.
    Json::Value Journal(const char* account = CTradingClient::stocks)
    {
        // An account without an entry gives a null value, whose size() is 0, so SendAndFind can
        // also count the first order.
        Json::Value all;
        Json::Reader().parse(client.Do("orders"), all);
        return all[account]["orders"];
    }

    // The order of these members matters: the client needs the data folder when it is constructed,
    // and is destroyed before it.
    CFreshDataFolder folder;
    CTradingClient client{DataFolder()};
    CSendingFrame frame{{1400, 140}};
};

inline void KeepPictures(CWnd& window, cstr name)
{
    // The black theme is still applied when this function returns.
    for (const auto& [style, suffix] : {std::pair(ThemeStyle::White, "-white"), {ThemeStyle::Black, "-black"}}) {
        ApplyTheme(Theme::ForStyle(style));
        KeepPicture(window, name + suffix);
    }
}

// Chooses an entry of a drop-down list with the arrow keys.
inline void Choose(CWnd& form, int boxId, cstr word)
{
    auto& box = dynamic_cast<CComboBox&>(*form.GetDlgItem(boxId));
    const int wanted = box.FindStringExact(-1, word);
    REQUIRE_MESSAGE(wanted >= 0, word);
    box.SetFocus();
    // Without a selection, GetCurSel is -1, so the first key is Down. Even then the last of five
    // entries takes five steps, which is why GetCount is enough as a limit; it also ends the loop
    // if the box ignores the keys.
    for (int step = 0; step < box.GetCount() && box.GetCurSel() != wanted; ++step)
        PressKey(box.GetCurSel() < wanted ? VK_DOWN : VK_UP);
}

inline void TypeInto(CWnd& form, int fieldId, cstr text)
{
    Click(*form.GetDlgItem(fieldId));
    PressKey('A', WithControl);
    // Typing replaces the text selected with Ctrl+A. An empty text would type nothing and leave
    // the old contents, hence the Delete key.
    text.empty() ? PressKey(VK_DELETE) : TypeText(text);
}

// Sends another key-down message, as if the key were still held down.
inline void RepeatKey(UINT key, UINT message = WM_KEYDOWN)
{
    // KF_REPEAT in the high word says that the key was already down, which distinguishes this
    // message from a new key press.
    CWnd::GetFocus()->PostMessage(message, key, MAKELPARAM(1, KF_REPEAT));
    PumpMessages();
}

// Returns the contents of an order form, in the format of ReadOrder: "買2330 940 2張".
inline CString ReadFields(const CWnd& form)
{
    using namespace FormControl;
    CString text;
    // A form for a single product has no symbol field for leg 1, so the loop ends after the first.
    for (int leg = 0; leg < 2 && form.GetDlgItem(OfLeg(Symbol, leg)); ++leg) {
        for (const auto& [id, word] : {std::pair(Buy, "買"), {Sell, "賣"}}) {
            const auto* side = dynamic_cast<const CButton*>(form.GetDlgItem(OfLeg(id, leg)));
            text += side && side->GetCheck() ? word : "";
        }
        text += form.GetDlgItem(OfLeg(Symbol, leg))->GetWindowText() + " ";
    }
    for (const int id : {Price, Quantity}) {
        // The number is parsed and formatted again so that "940.00" and "940" both become "940",
        // as in ReadOrder. A field without a readable number becomes "-".
        const auto number =
            ReadTypedNumber(form.GetDlgItem(id)->GetWindowText(), {.mostDecimals = 4, .canMinus = true});
        text += number ? fmt::format("{:g}", *number) : CString("-");
        text += id == Price ? " " : "";
    }
    return text + form.GetDlgItem(Unit)->GetWindowText();
}

// Must give the same text as ReadFields for the same order, because Do compares the two; change
// the formats together.
inline CString ReadOrder(const COrder& order)
{
    const auto wordOf = [](char side) { return side == NyT_BS::Buy ? "買" : side == NyT_BS::Sell ? "賣" : ""; };
    CString text = wordOf(order.bs) + NyDGetTradeID(order.prodId) + " ";
    // Only an option combination has a side of its own for the second leg; other orders with two
    // legs show just its code.
    if (order.HasTwoLegs())
        text += (order.dealType == NyT_DEAL::OptionCombination ? wordOf(order.bs2) : "") + NyDGetTradeID(order.prodId2)
                + " ";
    // Orders without a limit price show "-", whatever order.price contains, to match an empty or
    // unreadable price field.
    const bool hasPrice = order.priceType == NyT_PT::Limit && order.tradeType != NyT_TT::FixedPrice;
    text += hasPrice ? fmt::format("{:g} ", order.price) : std::string("- ");
    // The volume is converted to the unit that the form shows: with a unit of 1000, a volume of
    // 2000 becomes 2.
    return text + std::to_string(order.vol / order.GetVolUnit()) + CTradeFormatUtil::GetVolUnitTypeString(order);
}

// An order bar, and functions that work with it like a user.
struct Bar : BrokerFixture {
    Bar()
    {
        REQUIRE(SetupTradeBar({}, bar.get(), &frame, true));
        bar->EnableIndicator(true);
    }

    // Looks up the active form at each call, because Open can switch to another one; don't keep
    // the reference across a change of tab.
    CTradeBarForm& Form() { return static_cast<CTradeBarForm&>(*bar->GetActiveTradeDlgInterface()); }
    CWnd& Control(int id) { return *Form().GetDlgItem(id); }
    COrder Draft() { return Form().GetOrder(); }
    void Type(int id, cstr text) { TypeInto(Form(), id, text); }
    void Pick(int id, cstr word) { Choose(Form(), id, word); }
    void Open(cstr tab) { REQUIRE(ClickText(*bar, tab)); }
    static double Lowest(cstr id) { return CTradingClient::PriceOf(id, NyT_PT::LimitDown); }

    // Types `keys`: ⏎ Enter, ⇥ Tab, ⇤ Shift+Tab, ⎋ Esc, ␣ the space bar, ↑ ↓ →, … the last key as if still held down,
    // +B Alt+B, [買進] a click on the control with that name. Blanks only separate. Checks that every order sent is
    // what the fields showed before the key.
    void Do(cstr keys)
    {
        static const std::map<char32_t, std::pair<UINT, HeldKeys>> named = {
            {U'⏎', {VK_RETURN, NoKey}}, {U'⇥', {VK_TAB, NoKey}},   {U'⇤', {VK_TAB, WithShift}},
            {U'⎋', {VK_ESCAPE, NoKey}}, {U'␣', {VK_SPACE, NoKey}}, {U'↑', {VK_UP, NoKey}},
            {U'↓', {VK_DOWN, NoKey}},   {U'→', {VK_RIGHT, NoKey}}};
        // In UTF-32 each key symbol and Chinese character is one element, so the loop can advance
        // by single letters.
        const std::u32string letters = ToUtf32(keys);
        // Set only by the named keys, so … repeats the last of those, even if text was typed in
        // between.
        UINT held = 0;
        for (std::size_t at = 0; at < letters.size(); ++at) {
            // Read before the key is pressed, since sending an order may change the fields.
            const CString stood = ReadFields(Form());
            const std::size_t before = frame.sent.size();
            if (letters[at] == ' ')
                continue;
            if (letters[at] == '[') {
                // For "[買進]" at position 0, `end` is 3: the loop collects positions 1 and 2 and
                // stops at the bracket, which the outer loop then skips.
                const std::size_t end = letters.find(U']', at);
                CString text;
                while (++at < end)
                    text += ToUtf8(letters[at]);
                ClickNamed(text);
            } else if (letters[at] == '+') {
                // The letter serves directly as a virtual-key code, which works for capital
                // letters and digits.
                PressKey(static_cast<UINT>(letters[++at]), WithAlt);
            } else if (const auto key = named.find(letters[at]); key != named.end()) {
                held = key->second.first;
                PressKey(held, key->second.second);
            } else if (letters[at] == U'…') {
                RepeatKey(held);
            } else {
                TypeText(ToUtf8(letters[at]));
            }
            // A key may send no order, one or several; each new one is compared with the fields as
            // they stood.
            for (std::size_t index = before; index < frame.sent.size(); ++index)
                CHECK(ReadOrder(frame.sent[index]) == stood);
        }
    }

    void ClickNamed(cstr name)
    {
        static const std::map<CString, int> fields = {{"商品", FormControl::Symbol},   {"買進", FormControl::Buy},
                                                      {"賣出", FormControl::Sell},     {"價格", FormControl::Price},
                                                      {"數量", FormControl::Quantity}, {"下單", FormControl::Send},
                                                      {"清除", FormControl::ClearAll}};
        // This is an entry of the credit list, not a control, so it is chosen there. A name that
        // is not in the table is taken for a tab.
        if (name == "融資")
            return Pick(FormControl::Credit, name);
        const auto field = fields.find(name);
        field == fields.end() ? Open(name) : Click(Control(field->second));
    }

    // As a member of the derived class, the bar is destroyed before the frame that it was set up
    // with, and before the last choices are forgotten.
    std::unique_ptr<CTradeBar> bar = std::make_unique<CTradeBar>();
};

// Type hides the function in Bar, which is not virtual: a call through a Bar reference doesn't
// press Enter.
struct OrderBar : Bar {
    // Types a text; after a symbol code also Enter.
    void Type(int id, cstr text)
    {
        Bar::Type(id, text);
        if (id == FormControl::Symbol || id == FormControl::OfLeg(FormControl::Symbol, 1))
            PressKey(VK_RETURN);
    }

    void EnterWaitingPurchase()
    {
        Type(FormControl::Symbol, "2330");
        Click(Control(FormControl::Buy));
        // At the lowest price allowed for the day, a purchase normally waits instead of being
        // filled at once.
        Type(FormControl::Price, PriceText(Lowest(tsmc)));
    }

    // Waits until the broker has been asked about an order that never came to him.
    void WaitForLookUp()
    {
        // Call this after an order was sent: at(0) throws if `sent` is empty. The search is
        // repeated while messages are pumped, until the first order sent is marked as missing.
        REQUIRE(PumpUntil([&] {
            const auto lost = OrdersUnderWay().FindUnanswered(
                frame.sent.at(0), OrderAction::New, COrdersUnderWay::Same::Side, std::chrono::steady_clock::now());
            return !lost.empty() && lost.front()->sendState == SendState::Missing;
        }));
    }

    // Agrees to the question that the next act opens.
    static void AgreeToNext(cstr words)
    {
        // Must be called before the act, because the modal question keeps control until it is
        // answered. The answer is posted, so this function returns before the dialog handles it.
        WhenModal([words](CWnd& question) {
            CHECK(ShowsText(question, words));
            question.PostMessage(WM_COMMAND, IDYES);
        });
    }

    COrder SendAndFind(const char* account)
    {
        // The broker's journal must grow by exactly one, which excludes both a lost order and a
        // double one. If a check fails, INFO adds the form's notice to the report.
        const auto before = Journal(account).size();
        Click(Control(FormControl::Send));
        INFO(Form().GetNotice().text);
        REQUIRE(Journal(account).size() == before + 1);
        CHECK(ShowsText(*bar, "委託成功 " + frame.sent.back().orderNo));
        return client.Orders(account).back();
    }
};
