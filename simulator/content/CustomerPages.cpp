// The pages of the embedded broker's site that concern one customer.
#include "platform/core/Guarded.h"
#include "protocol/envelope/PageTicket.h"
#include "simulator/broker/Broker.h"
#include "simulator/content/BrokerSite.h"
#include "simulator/login/LoginService.h"
#include "simulator/control/ServiceContext.h"
#include "simulator/login/Secrets.h"

namespace Content {
namespace {

constexpr int statusSeeOther = 303, statusUnauthorized = 401;
constexpr int longestCid = 12;
constexpr const char* formEnded = "本頁的登入已結束，委託沒有送出。請關閉本頁，再由程式重新開啟。";
constexpr const char* programEnded = "程式已結束。請關閉本頁，再由程式重新開啟。";

// formTicket: its signature opens the order form in the user's browser, for as long as his login lasts.
const Ts::PageTicket formTicket{.item = "form"};

// signatures of login addresses; each is valid once, since the browser's history keeps the address
Guarded<std::set<CString>> s_usedLogins;

// SignerOf returns the user who has signed the ticket. It tries the keys of all users who are logged in: a ticket need
// not name its user.
CString SignerOf(const Request& request, const Ts::PageTicket& ticket, cstr signature)
{
    const std::vector<std::string> users = request.sources.broker.Users();
    const auto signer = std::ranges::find_if(users, [&](const std::string& user) {
        const std::optional<std::string> tradeKey = request.sources.broker.TradeKeyOf(user);
        return tradeKey && SecretsMatch(signature, ticket.Sign(WebKeyOf(*tradeKey)));
    });
    return signer == users.end() ? CString() : CString(*signer);
}

// The user whose key has signed the ticket in the address of a trade window's page; empty: nobody.
CString TicketHolderOf(const Request& request)
{
    const Ts::PageTicket ticket{request.Get("a"), request.Get("b"), request.Get("c"), request.Get("d"),
                                request.Get("item")};
    const CTime now = request.sources.context.clock.Now();
    return ticket.IsCurrent(now.GetTime()) ? SignerOf(request, ticket, request.Get("e")) : CString();
}

// CustomerOf returns the customer who has sent the request, or an empty text if he is unknown. He is identified by a
// signed ticket or the key of his trade login, and without these by his quote login.
CString CustomerOf(const Request& request)
{
    if (!request.Get("e").empty())
        return TicketHolderOf(request);
    const bool isOwnForm = !request.Get("webkey").empty();  // true: a form has sent user and key, in fields
    const CString uid = isOwnForm ? request.Get("uid") : request.Header("X-Tarn-UID");
    const CString webKey = isOwnForm ? request.Get("webkey") : request.Header("X-Tarn-AUTHKEY");
    if (uid.empty())
        return request.Get("form").empty() ? request.user : SignerOf(request, formTicket, request.Get("form"));
    const std::optional<std::string> tradeKey = request.sources.broker.TradeKeyOf(uid);
    return tradeKey && SecretsMatch(webKey, WebKeyOf(*tradeKey)) ? uid : CString();
}

template <Reply (*page)(const Request&, cstr customer)>
Reply ForCustomer(const Request& request)
{
    const CString customer = CustomerOf(request);
    return customer.empty()
               ? Reply{.body = SitePage("尚未登入", Paragraph("請先登入。")).body, .status = statusUnauthorized}
               : page(request, customer);
}

auto AccountsOf(cstr customer)
{
    return Broker::accountTerms | std::views::filter([user = ToLower(customer)](const Broker::AccountTerms& terms) {
               return terms.IsOf(user);
           });
}

Html Title(const Broker::AccountTerms& terms)
{
    return Heading(fmt::format("{} {}", terms.title, terms.id));
}

CString Dollars(Broker::Money money, Broker::Currency currency)
{
    return Number(Broker::ToDollars(money, currency), currency == Broker::Currency::TWD ? 0 : 2);
}

// AddShares makes a row for own shares, for those on margin and for those sold short: each kind has costs of its own.
void AddShares(std::vector<Cells>& rows, const Broker::Holding& holding)
{
    using Broker::Holding;
    const Broker::Currency currency = holding.product.currency;
    for (const auto& [group, word] :
         {std::pair{Holding::Custody, ""}, {Holding::Margin, " 融資"}, {Holding::Short, " 融券"}}) {
        const Broker::Quantity shares =
            holding.groups[group].balance + (group == Holding::Custody ? holding.groups[Holding::Odd].balance : 0);
        if (shares == 0)
            continue;
        const Broker::Money cost = holding.groups[group].cost, value = holding.product.ValueOf(holding.price, shares);
        const double gain = Broker::ToDollars(group == Holding::Short ? cost - value : value - cost, currency);
        const double paid = Broker::ToDollars(cost, currency);
        rows.push_back({holding.product.name + word, Number(static_cast<double>(shares)),
                        Number(paid / static_cast<double>(shares), 2), Number(Broker::FromPrice(holding.price), 2),
                        Dollars(value, currency), Change(gain, currency == Broker::Currency::TWD ? 0 : 2),
                        Change(100 * gain / std::abs(paid), 2, "%")});
    }
}

Html Positions(const Broker::Statement& statement)
{
    std::vector<Cells> shares, contracts;
    for (const Broker::Holding& holding : statement.holdings)
        AddShares(shares, holding);
    for (const Broker::OpenInterest& open : statement.openInterest)
        contracts.push_back({open.product.name, open.side == Broker::Side::Buy ? "買" : "賣",
                             Number(static_cast<double>(open.quantity)),
                             Number(Broker::FromPrice(open.averagePrice), 2), Number(Broker::FromPrice(open.price), 2),
                             Change(static_cast<double>(open.gain))});
    return (shares.empty() ? Html() : Table({"商品", "股數", "均價", "市價", "市值", "損益", "損益%"}, shares))
           + (contracts.empty() ? Html() : Table({"商品", "買賣", "口數", "均價", "市價", "未平倉損益"}, contracts));
}

// Lists how expired contracts were settled, newest first. The positions no longer contain them.
Html Settlements(const Broker::Statement& statement)
{
    constexpr int mostShown = 10;
    std::vector<Cells> rows;
    for (const Broker::FinalSettlement& settled :
         statement.finalSettlements | std::views::reverse | std::views::take(mostShown))
        rows.push_back({fmt::format("{} {} {} 口", settled.leg.product.name,
                                    settled.leg.side == Broker::Side::Sell ? "買" : "賣", settled.closing.quantity),
                        fmt::to_string(settled.leg.product.lastTradingDate),
                        Number(Broker::FromPrice(settled.price), 2), Change(static_cast<double>(settled.closing.gain)),
                        Number(static_cast<double>(settled.fee + settled.tax))});
    return rows.empty() ? Html() : Table({"到期結算", "最後交易日", "結算價", "損益", "手續費及稅"}, rows);
}

Reply Funds(const Request& request, cstr customer)
{
    Html body;
    for (const Broker::AccountTerms& terms : AccountsOf(customer)) {
        const Broker::Statement statement = request.sources.broker.StatementOf(terms.id);
        std::vector<Cells> purses;
        for (const auto& [currency, purse] : statement.purses)
            purses.push_back({Broker::CodeOf(currency), Dollars(purse.cash, currency),
                              Dollars(purse.reserved, currency), Dollars(statement.Withdrawable(currency), currency)});
        body += Title(terms) + Table({"幣別", "餘額", "圈存", "可出金"}, purses) + Positions(statement)
                + Settlements(statement);
    }
    return SitePage("資產總覽", body + TimeOfFigures(request));
}

Html BarOf(double percent)
{
    constexpr int percentPerMark = 4;
    CString bar;
    for (int mark = 0; mark < static_cast<int>(percent) / percentPerMark; ++mark)
        bar += "█";
    return Html::Fill("<font color=#4080d0>{}</font>", bar);
}

// The customer's wealth, at today's prices and exchange rates.
Reply Wealth(const Request& request, cstr customer)
{
    enum Kind { Cash, Home, Abroad, Derivatives, Credit };
    constexpr const char* names[] = {"現金", "國內股票", "海外股票", "期貨與選擇權", "信用交易借貸"};
    std::array<double, std::size(names)> worth{};
    const auto frozen = request.sources.broker.Freeze();
    const auto add = [&](Kind kind, Broker::Money money, Broker::Currency currency) {
        worth[kind] +=
            Broker::ToDollars(money, currency) * Broker::FromPrice(request.sources.broker.Exchange().RateOf(currency));
    };
    for (const Broker::AccountTerms& terms : AccountsOf(customer)) {
        const Broker::Statement statement = request.sources.broker.StatementOf(terms.id);
        if (terms.kind == Broker::AccountKind::Futures) {
            add(Derivatives, statement.equity, Broker::Currency::TWD);
            continue;
        }
        for (const auto& [currency, purse] : statement.purses)
            add(Cash, purse.cash, currency);
        for (const Broker::Holding& holding : statement.holdings) {
            const Broker::Currency currency = holding.product.currency;
            add(currency == Broker::Currency::TWD ? Home : Abroad, holding.value, currency);
            // adds the money that the broker has lent as a negative amount, and what he keeps as a positive one
            add(Credit, holding.equity - holding.value, currency);
        }
    }
    const double sum = std::accumulate(worth.begin(), worth.end(), 0.0);
    std::vector<Cells> rows;
    for (std::size_t kind = 0; kind < worth.size(); ++kind) {
        const double share = sum > 0 ? 100 * worth[kind] / sum : 0;
        if (worth[kind] != 0)
            rows.push_back({names[kind], Number(worth[kind]), Percent(share), BarOf(share)});
    }
    rows.push_back({"合計", Number(sum), "", ""});
    return SitePage("財富管理", Table({"資產", "折合臺幣", "比重", ""}, rows) + TimeOfFigures(request));
}

CString ProductsOf(const Broker::Order& order)
{
    const Broker::OrderRequest& request = order.request;
    return request.product2.empty() ? request.product : request.product + "/" + request.product2;
}

const char* SideOf(const Broker::Order& order)
{
    return order.request.NetSide() == Broker::Side::Buy ? "買" : "賣";
}

// Loans for shares that the customer has bought on margin, and deposits for those that he has sold short.
Reply Credit(const Request& request, cstr customer)
{
    Html body;
    for (const Broker::AccountTerms& terms : AccountsOf(customer)) {
        std::vector<Cells> rows;
        for (const Broker::Holding& holding : request.sources.broker.StatementOf(terms.id).holdings) {
            const auto shares = [&](Broker::Holding::Group group) {
                return Number(static_cast<double>(holding.groups[group].balance));
            };
            if (holding.groups[Broker::Holding::Margin].balance != 0
                || holding.groups[Broker::Holding::Short].balance != 0)
                rows.push_back({holding.product.name, shares(Broker::Holding::Margin),
                                Dollars(holding.Loan(), holding.product.currency), shares(Broker::Holding::Short),
                                Dollars(holding.Pledge(), holding.product.currency)});
        }
        if (terms.kind == Broker::AccountKind::Securities)
            body += Title(terms)
                    + (rows.empty() ? Paragraph("沒有融資或融券餘額。")
                                    : Table({"商品", "融資股數", "融資金額", "融券股數", "融券保證金"}, rows));
    }
    return SitePage("資券餘額", body + TimeOfFigures(request));
}

Reply OrdersOfDay(const Request& request, cstr customer)
{
    Html body;
    for (const Broker::AccountTerms& terms : AccountsOf(customer)) {
        std::vector<Cells> rows;
        for (const Broker::Order& order : request.sources.broker.ListedOrdersOf(terms.id))
            rows.push_back({ProductsOf(order), SideOf(order), Number(static_cast<double>(order.request.quantity)),
                            Number(static_cast<double>(order.filled)), Number(static_cast<double>(order.cancelled)),
                            order.codeText});
        body += Title(terms)
                + (rows.empty() ? Paragraph("當日沒有委託。")
                                : Table({"商品", "買賣", "委託股(口)數", "成交", "取消", "說明"}, rows));
    }
    return SitePage("日報表", body + TimeOfFigures(request));
}

Reply FillsOfDay(const Request& request, cstr customer)
{
    Html body;
    for (const Broker::AccountTerms& terms : AccountsOf(customer)) {
        std::vector<Cells> rows;
        for (const Broker::Order& order : request.sources.broker.ListedOrdersOf(terms.id)) {
            for (const Broker::OrderStep& step : order.steps) {
                if (step.action == Broker::Action::Fill)
                    rows.push_back({ProductsOf(order), SideOf(order), Number(static_cast<double>(step.quantity)),
                                    Number(Broker::FromPrice(step.price), 2), order.OrderNo()});
            }
        }
        body += Title(terms)
                + (rows.empty() ? Paragraph("當日沒有成交。")
                                : Table({"商品", "買賣", "成交股(口)數", "成交價", "委託書號"}, rows));
    }
    return SitePage("成交回報", body + TimeOfFigures(request));
}

Reply Today(const Request& request, cstr customer)
{
    return request.Get("item") == "2" ? FillsOfDay(request, customer) : OrdersOfDay(request, customer);
}

// Shows a login form, then the day's orders. A client with scripts fills in the form and sends it by itself.
Reply DayReport(const Request& request)
{
    if (request.method == "POST"
        && request.sources.login.Check({request.Get("CustId"), request.Get("CustPwd")}).code == LoginCode::Accepted)
        return OrdersOfDay(request, request.Get("CustId"));
    return SitePage(
        "日報表登入",
        Html::Trusted("<form name=form1 method=post>帳號 <input name=CustId> 密碼 <input name=CustPwd type=password> "
                      "<input type=submit value=登入></form>"));
}

Reply Password(const Request& request)
{
    CLoginService& login = request.sources.login;
    const CString uid = request.Get("uid");
    CString complaint;
    if (request.method == "POST") {
        const LoginVerdict verdict = login.Check({uid, request.Get("old")});
        const Result<> changed = verdict.isLocked                      ? Error{0, verdict.text}
                                 : verdict.code != LoginCode::Accepted ? Error{0, "帳號或密碼錯誤"}
                                 : request.Get("new") != request.Get("again")
                                     ? Error{0, "兩次輸入的新密碼不同"}
                                     : login.ChangePassword(uid, request.Get("new"));
        if (changed)
            return SitePage("變更密碼", Paragraph("密碼已變更，請以新密碼登入。"));
        complaint = changed.error().detail;
    }
    return SitePage(
        "變更密碼",
        Paragraph(complaint)
            + Html::Fill("<form method=post action=/broker/password><p>帳號 <input name=uid value=\"{}\">"
                         "<p>原密碼 <input name=old type=password><p>新密碼 <input name=new type=password>"
                         "<p>再次輸入 <input name=again type=password><p><input type=submit value=確定></form>",
                         uid));
}

// Places the order that was entered in the form, and returns a text for the customer. The order gets the form's own
// CID, so that a form that is sent again places nothing new.
CString PlaceFromForm(const Request& request, const std::string& tradeKey, const char* account)
{
    const auto quantity = ParseNumber<int>(request.Get("shares"));
    const auto price = ParseNumber<double>(request.Get("price"));
    if (!quantity || *quantity <= 0 || !price || *price <= 0)
        return "股數或價格不正確，沒有送出委託。";
    const Broker::OrderRequest order{.account = account,
                                     .cid = request.Get("cid"),
                                     .source = "web",
                                     .product = request.Get("product"),
                                     .side = request.Get("side") == "S" ? Broker::Side::Sell : Broker::Side::Buy,
                                     .price = Broker::ToPrice(*price),
                                     .quantity = *quantity};
    const Broker::CBroker::Answers answers = request.sources.broker.Place(tradeKey, {&order, 1});
    if (!answers)
        return "沒有收到回覆，請先查詢委託回報。";
    return answers->front().code == 0 ? "委託成功 " + CString(answers->front().orderNo)
                                      : "委託失敗 " + CString(answers->front().text);
}

// ProofFor returns a text that only this process can know. With it an order form checks that the program still runs.
// Otherwise another user of the machine, who has taken the port since, would get the order.
CString ProofFor(cstr cid)
{
    static const CString secret = RandomKey();
    return Ts::PageTicket{.item = cid}.Sign(secret);
}

Reply Proof(const Request& request)
{
    return {.body = ProofFor(request.Get("cid")), .type = "text/plain"};
}

// SendingScript enables the form's button, which stays off without scripts. replaceState makes "reload" show the form
// again instead of sending the order again. setInterval checks whether the program still runs. Once it has ended, the
// page leaves its address, because "reload" would call whoever has taken the port. The first failed check is ignored:
// browsers cancel the requests of a page that the user leaves.
Html SendingScript(cstr cid)
{
    return Html::Trusted(fmt::format(R"(<script>
history.replaceState(null, '');
const form = document.forms[0];
form.send.disabled = false;
const askProgram = () => fetch('/broker/proof?cid=' + form.cid.value)
    .then(reply => reply.text())
    .then(proof => proof === '{}' || Promise.reject());
form.onsubmit = event => {{
    event.preventDefault();
    askProgram().then(() => form.submit()).catch(() => form.replaceWith({}));
}};
let misses = 0;
const leave = () => {{
    form.replaceWith({});
    location.replace(URL.createObjectURL(new Blob([document.body.innerText], {{type: 'text/plain;charset=utf-8'}})));
}};
setInterval(() => askProgram().then(() => misses = 0).catch(() => ++misses === 2 && leave()), 5000);
</script>)",
                                     ProofFor(cid), ScriptText(formEnded), ScriptText(programEnded)));
}

// OrderPage has no links to the site. The page may stay open in the user's browser after the program has ended, and
// links would then lead to whoever has taken the port.
Reply OrderPage(const Html& body)
{
    return Document("網頁下單", Heading("岳禾證券　網頁下單") + body);
}

Reply ShowOrderForm(const Request& request, cstr customer)
{
    const std::optional<std::string> tradeKey = request.sources.broker.TradeKeyOf(customer);
    const auto isStock = [](const Broker::AccountTerms& terms) {
        return terms.kind == Broker::AccountKind::Securities;
    };
    auto accounts = AccountsOf(customer) | std::views::filter(isStock);
    if (!tradeKey || accounts.begin() == accounts.end())
        return OrderPage(Paragraph("請先登入交易帳號。"));
    if (request.sources.login.NeedsCertificate(customer))
        return OrderPage(Paragraph("您的委託須以電子憑證簽章，請由程式下單。"));
    const Broker::AccountTerms& terms = *accounts.begin();
    // Takes an order only from a form (POST) with the customer's key. A mere link could have been made by anybody.
    const bool isFilled = request.method == "POST" && !request.Get("webkey").empty() && !request.Get("cid").empty();
    const CString cid = RandomKey().Left(longestCid);
    return OrderPage(
        Title(terms) + (isFilled ? Paragraph(PlaceFromForm(request, *tradeKey, terms.id)) : Html())
        + Html::Fill("<form method=post autocomplete=off><input type=hidden name=uid value=\"{}\">"
                     "<input type=hidden name=webkey value=\"{}\"><input type=hidden name=cid value=\"{}\">"
                     "<p>買賣 <select name=side><option value=B>買進<option value=S>賣出</select>"
                     "<p>股票代碼 <input name=product><p>股數 <input name=shares value=1000>"
                     "<p>價格 <input name=price><p><input type=submit name=send value=送出委託 disabled></form>",
                     customer, WebKeyOf(*tradeKey), cid)
        + SendingScript(cid));
}

Reply FillOrderForm(const Request& request, cstr customer)
{
    const bool hasTicket = !request.Get("e").empty();  // a ticket in the address only shows pages: it places no orders
    return ShowOrderForm(request, hasTicket ? CString() : customer);
}

// Shows the order form, and places the order that was entered in it. A form expires with the login under which it was
// opened. The customer is then told that nothing was sent.
Reply OrderForm(const Request& request)
{
    const bool isForm = !request.Get("cid").empty() || !request.Get("form").empty();
    return isForm && CustomerOf(request).empty() ? OrderPage(Paragraph(formEnded))
                                                 : ForCustomer<FillOrderForm>(request);
}

// WebLogin opens the order form in the user's own browser, at an address that "back" and "reload" can call again.
Reply WebLogin(const Request& request)
{
    const CString customer = TicketHolderOf(request);
    const bool isTaken = !customer.empty() && request.Get("item") == std::to_string(Ts::PageTicket::loginItem)
                         && s_usedLogins.With([&](auto& used) { return used.insert(request.Get("e")).second; });
    const std::optional<std::string> tradeKey = request.sources.broker.TradeKeyOf(customer);
    if (!isTaken || !tradeKey)
        return OrderPage(Paragraph("本頁只能開啟一次。請關閉本頁，再由程式重新開啟。"));
    return {.status = statusSeeOther,
            .headers = {{"Location", Address("/broker/order", {{"form", formTicket.Sign(WebKeyOf(*tradeKey))}})}}};
}

// The page about certificates. Only with the customer's key does it say whether he needs one.
Reply Certificate(const Request& request)
{
    const CString customer = CustomerOf(request);
    const bool isNeeded = request.sources.login.NeedsCertificate(customer);
    const CString own = customer + (isNeeded ? " 的委託須以電子憑證簽章。" : " 的委託不需要電子憑證。");
    return SitePage(
        "憑證中心",
        (customer.empty() ? Html() : Paragraph(own))
            + Paragraph("須以憑證簽章的客戶，登入時程式會檢查憑證；沒有憑證或憑證即將到期時，可在該視窗申請或更新。"));
}

Reply Signing(const Request&, cstr customer)
{
    return SitePage(
        "複委託風險預告書",
        Paragraph("立書人：" + customer) + Paragraph("買賣外國有價證券須承擔價格與匯率變動的風險。")
            + Html::Trusted("<button onclick=\"host.SetValue('SIGNUSPAPER', '1')\">我已閱讀並同意</button>"));
}

const Page pages[] = {
    {"/broker/funds", Access::Anyone, ForCustomer<Funds>},
    {"/broker/order", Access::Anyone, OrderForm},
    {"/broker/sign", Access::Anyone, ForCustomer<Signing>},
    {"/broker/today", Access::Anyone, ForCustomer<Today>},
    {"/broker/dayreport", Access::Anyone, DayReport},
    {"/broker/credit", Access::Anyone, ForCustomer<Credit>},
    {"/broker/password", Access::Anyone, Password},
    {"/broker/certificate", Access::Anyone, Certificate},
    {"/broker/wealth", Access::Anyone, ForCustomer<Wealth>},
    {"/broker/login", Access::Anyone, WebLogin},
    {"/broker/proof", Access::Anyone, Proof},
};

}  // namespace
}  // namespace Content
