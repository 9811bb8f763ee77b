#include "trade/frame/TradeViewSpec.h"

#include "tests/support/Testing.h"

TEST_CASE("a specification names a group and a kind of view")
{
    using enum TradeViewSpec::Form;
    const struct {
        const char* text;
        TradeViewSpec::Form form;
        int groupKind;
        TradeViewKind viewKind;
        bool fallsBack = false;
    } cases[] = {
        {"Q:X:0:1", Query, GroupKind::OddShares, TradeViewKind::Query, true},
        {"q:X:0", Query, GroupKind::Securities, TradeViewKind::Query},
        {"F:X:2:3", Order, GroupKind::Derivatives, TradeViewKind::Order},
        {"Q:X:5:9:A:6", Query, GroupKind::Emerging, TradeViewKind::PreOrder},
        {"Q::6:10:A:5", Query, GroupKind::Derivatives, TradeViewKind::Match},
        {"Q:X", None, GroupKind::Securities, TradeViewKind::Order},
        {"Z:X:1", None, GroupKind::Securities, TradeViewKind::Order},
    };
    for (const auto& c : cases) {
        INFO(c.text);
        const TradeViewSpec spec = TradeViewSpec::Parse(c.text);
        CHECK(spec.form == c.form);
        CHECK(spec.groupKind == c.groupKind);
        CHECK(spec.viewKind == c.viewKind);
        CHECK(spec.fallbackKind.has_value() == c.fallsBack);
    }
    CHECK(TradeViewSpec::Parse("M:X:503,2").location.viewIndex == 2);
}
