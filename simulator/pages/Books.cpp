#include "simulator/pages/Books.h"

namespace Pages {

using namespace Broker;

const AccountTerms& Books::Terms() const
{
    return *std::ranges::find(accountTerms, account, &AccountTerms::id);
}

Books BooksOf(const Visit& visit, const std::string& account, Days days)
{
    Books books{visit, visit.form.OneRow(), account};
    const auto frozen = visit.broker.Freeze();
    books.statement = visit.broker.StatementOf(account);
    if (days == Days::All) {
        books.orders = visit.broker.PastOrdersOf(account);
        books.past = visit.broker.PastOf(account);
    }
    std::ranges::move(days == Days::Listed ? visit.broker.ListedOrdersOf(account) : visit.broker.OrdersOf(account),
                      std::back_inserter(books.orders));
    return books;
}

// Returns the element Data of an answer, with the rows in it. Its attribute ResetTime tells when the trade date ends.
CString Data(const Books& books, cstr rows, Attributes more)
{
    constexpr int century = 1'000'000;
    const int time = books.Terms().rollOverTime;
    more.emplace_back("ResetTime", fmt::format("{:06}-{:06}", books.statement.tradeDate % century, time));
    return Element("Data", more, rows);
}

void ForEachFill(const Orders& orders, const FillUser& use)
{
    for (const Order& order : orders) {
        for (std::size_t i = 0; i < order.steps.size(); ++i) {
            if (order.steps[i].action == Action::Fill)
                use(order, order.steps[i], i);
        }
    }
}

}  // namespace Pages
