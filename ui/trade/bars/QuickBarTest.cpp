/*
 * Drives the quick page as a price ladder would: the ladder's order holds only side, price and
 * perhaps a symbol, and FillOrder must add the rest or refuse. The first test goes through the
 * reasons for a refusal one by one, on a single page whose state carries over from step to step.
 * The second moves saved choices from a futures page to an options page.
 */
#include "ui/trade/bars/QuickBar.h"

#include "ui/trade/bars/BarTesting.h"
#include "ui/trade/bars/FormControls.h"

using namespace FormControl;

namespace {

// The page needs its width before ChangeFontAndShowHide, which gives a percentage of the client
// area to the quotes.
std::unique_ptr<CQuickBarBase4> MakePage(int dealType, CWnd& parent, int fontSize = CQuickBarBase4::Medium)
{
    UINT contextId = 0;
    auto page = QTBarCtxHelper::GetQTBarCtx4(dealType, contextId)->CreateObject<CQuickBarBase4>();
    REQUIRE(page->CtxCreate(contextId, &parent));
    page->MoveWindow(0, 0, page->GetShowReportWidth(fontSize, false), 123);
    page->SetVolArray({1, 2, 3, 5, 10, 15, 20, 50});
    page->ChangeFontAndShowHide(true, fontSize, false);
    page->ShowWindow(SW_SHOW);
    return page;
}

}  // namespace

TEST_CASE_FIXTURE(BrokerFixture, "a quick page completes the ladder's order, but not one for another symbol")
{
    const auto page = MakePage(NyT_DEAL::Securities, frame);
    page->SetSymbol(tsmc);
    // The button for 5 means five lots, so the journal below shows 5000 shares.
    REQUIRE(ClickText(*page, "5"));
    Choose(*page, Credit, "融資");
    KeepPictures(*page, "quick-shares");
    const COrder clicked{.bs = NyT_BS::Buy, .price = client.PriceOf(tsmc, NyT_PT::LimitDown), .prodId = tsmc};
    COrder order = clicked;
    REQUIRE(page->FillOrder(&order));
    REQUIRE(client.Send(order));
    CHECK(Journal()[0]["quantity"] == 5000);
    CHECK(client.Orders().at(0).orderType == NyT_OT::Margin);

    for (const char* unread : {"2.5", "1,01", ""}) {
        TypeInto(*page, Quantity, unread);
        CHECK_FALSE(page->FillOrder(&(order = clicked)));
    }
    // "1,0" is unreadable too, but the field must leave it alone, because more digits can still
    // make it 1,000.
    TypeInto(*page, Quantity, "1,0");
    TypeText("00");
    CHECK(page->GetDlgItemText(Quantity) == "1,000");
    TypeInto(*page, Quantity, "5");

    // Until the user presses Enter, the ladder shows the prices of the previous symbol.
    TypeInto(*page, Symbol, "2317");
    // This order names no product, so FillOrder compares the page's symbol with itself. Only the
    // code still being typed can cause the refusal.
    CHECK_FALSE(page->FillOrder(&(order = {.bs = NyT_BS::Buy, .priceType = NyT_PT::Market})));
    PressKey(VK_RETURN);
    CHECK(page->FillOrder(&order));

    TypeInto(*page, Symbol, "台指近月");
    // Enter doesn't bring a future onto this page for shares, but the parent is still told, and
    // GetSymbol reports the other kind.
    CHECK_FALSE(page->FillOrder(&(order = clicked)));
    PressKey(VK_RETURN);
    CHECK(frame.privateMessages.back().id == CQuickBarBase4::WM_QUICK_CHOICE);
    int dealType = NyT_DEAL::Securities;
    CHECK(page->GetSymbol(dealType) == NyDGetBaseAttr("FITXN*1.TF")->readId);
    CHECK(dealType == NyT_DEAL::Futures);

    page->SetSymbol(tsmc);
    client.TradeLogout();
    CHECK_FALSE(page->FillOrder(&(order = clicked)));
}

TEST_CASE_FIXTURE(BrokerFixture, "the last choices of a quick page come back, as far as they fit it")
{
    auto page = MakePage(NyT_DEAL::Futures, frame, CQuickBarBase4::Large);
    page->SetSymbol("FITXN*1.TF");
    page->OnDigitKey(3);
    Choose(*page, Offset, "當沖");
    Choose(*page, Condition, "FOK");
    KeepPictures(*page, "quick-futures");
    const CQuickBarBase4::Choices saved = page->SaveChoices();

    page = MakePage(NyT_DEAL::Options, frame, CQuickBarBase4::Tiny);
    page->RestoreChoices(saved);
    KeepPictures(*page, "quick-options");
    const CQuickBarBase4::Choices restored = page->SaveChoices();
    // The day-trade offset doesn't fit options, so it falls back to Automatic, while quantity and
    // condition are kept.
    CHECK(std::tuple(restored.volume, restored.condition, restored.offset)
          == std::tuple(3, 'F', NyT_OFFSET::Automatic));
}
