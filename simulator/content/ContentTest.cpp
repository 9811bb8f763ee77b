/*
 * Tests the content server from outside, through HTTP requests to a simulator that runs inside the
 * test program. Each case gets a Site of its own, with fresh services and a session for the user
 * "demo", so closed sessions, locked logins and placed orders don't reach the next case. Most
 * checks look at the status or search the page for a piece of text. Where a case needs a trade
 * login or a price, it sets this up directly in the services and then looks at the result through
 * the site.
 */
#include "protocol/envelope/PageTicket.h"
#include "simulator/content/Company.h"
#include "simulator/content/ContentServer.h"
#include "simulator/host/BrokerHost.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/host/LoginHost.h"
#include "simulator/login/Secrets.h"
#include "tests/support/Testing.h"

#include <httplib.h>

#include <regex>

namespace {

// Shows the user as its title and the parameter "text" as a paragraph. Anyone may open it, so in
// the test of large bodies only the size limit can refuse a request.
const Content::Page echo{"/test/*", Content::Access::Anyone, [](const Content::Request& request) {
                             return Content::Document(request.user, Content::Paragraph(request.Get("text")));
                         }};

// The key is declared after the services because opening the session needs them. Get sends this
// key unless the caller passes headers of his own.
struct Site {
    httplib::Response Get(cstr path) { return Get(path, {{"NyD-COOKIE", key}}); }
    httplib::Response Get(cstr path, const httplib::Headers& headers)
    {
        // The client doesn't follow redirects, which lets a test read the "Location" header.
        return httplib::Client("http://" + services.ContentServer().Host()).Get(path.c_str(), headers).value();
    }
    // Looks at the body only, so a missing text says nothing about the status.
    bool Shows(cstr path, cstr text) { return CString(Get(path).body).Contains(text); }

    CEmbeddedServices services{{.settings = "Speed = 0"}};
    CString key = services.Login().Service().OpenSession("demo", [](SessionEnd, cstr) {});
};

}  // namespace

TEST_CASE_FIXTURE(Site, "market data need the key of a live login, and the server answers to its own name only")
{
    const CString page = "/pelmweb/velv3.aspx?b=2330.TW";
    // The login cookie stands second, after a blank, so this also tests how the server splits and
    // trims cookies.
    CHECK(Get(page, {{"Cookie", "a=b; NyD_COOKIE=" + key}}).status == 200);
    CHECK(Get(page, {}).status == 401);
    // The key is valid here; the foreign host name alone must lead to the refusal.
    CHECK(Get(page, {{"NyD-COOKIE", key}, {"Host", "evil.example"}}).status == 400);
    services.Login().Service().CloseSession(key);
    CHECK(Get(page).status == 401);
    // The key is closed by now, but the help page needs none.
    CHECK(Get("/help").status == 200);
}

TEST_CASE_FIXTURE(Site, "each start has an address of its own, for which nobody can have left a browser anything")
{
    // The address is drawn by chance from 254 * 254 * 254, about 16 million, so two equal ones are
    // possible but very unlikely.
    CEmbeddedServices next{{.settings = "Speed = 0"}};
    const CString address = Split(services.ContentServer().Host(), ':').front();
    CHECK_FALSE(next.ContentServer().Host().starts_with(address + ':'));
}

TEST_CASE_FIXTURE(Site, "only a user who is logged in may send more than a form")
{
    // Sends 1 MiB, which lies between the 64 KiB for strangers and the 16 MiB for users who are
    // logged in. The server may break off before the client has sent everything, so having no
    // answer counts as a refusal too.
    const auto isTaken = [&](const httplib::Headers& headers) {
        httplib::Client client("http://" + services.ContentServer().Host());
        const httplib::Result answer = client.Post("/test/echo", headers, std::string(1 << 20, 'x'), "text/plain");
        return answer && answer->status == 200;
    };
    CHECK(isTaken({{"NyD-COOKIE", key}}));
    CHECK_FALSE(isTaken({}));
}

TEST_CASE_FIXTURE(Site, "guessing at a password ends after a few tries, as at the login")
{
    // The two new passwords differ on purpose: the password never changes, and the complaint about
    // them appears only if the old one was accepted.
    const auto finds = [&](const char* password) {
        const httplib::Params form{{"uid", "demo2"}, {"old", password}, {"new", "one"}, {"again", "other"}};
        httplib::Client client("http://" + services.ContentServer().Host());
        return CString(client.Post("/broker/password", form)->body).Contains("兩次輸入的新密碼不同");
    };
    CHECK(finds("demo1234"));
    for (int tries = 0; tries < CLoginService::triesBeforeLock; ++tries)
        CHECK_FALSE(finds("guess"));
    // Even the right password fails now, which tells a lock from a mere refusal of wrong guesses.
    CHECK_FALSE(finds("demo1234"));
}

TEST_CASE_FIXTURE(Site, "the broker's site shows accounts to their owner, for as long as he is logged in")
{
    Broker::CBroker& broker = services.Trading().Core();
    // The broker's login gives a trade key. The site wants the web key derived from it and refuses
    // the trade key itself, as a check below shows.
    const CString tradeKey = *broker.LogIn("demo2");
    const auto funds = [&](cstr uid, cstr webKey) {
        return Get("/broker/funds", {{"X-Tarn-UID", uid}, {"X-Tarn-AUTHKEY", webKey}});
    };
    CHECK(funds("demo2", WebKeyOf(tradeKey)).status == 200);
    // The account belongs to "demo", so "demo2" must not see it although his own request succeeds.
    CHECK_FALSE(CString(funds("demo2", WebKeyOf(tradeKey)).body).Contains("SIM0-0000001"));
    CHECK(Shows("/broker/funds", "SIM0-0000001"));
    CHECK(Shows("/broker/funds", "3,250"));  // the holding in shares, not in lots, with its odd shares
    // A valid key of one user doesn't open the pages of another.
    CHECK(funds("demo", WebKeyOf(tradeKey)).status == 401);
    CHECK(funds("demo2", tradeKey).status == 401);
    CHECK(Get("/broker/funds", {}).status == 401);
    // The web key ends with the trade login from which it comes.
    broker.LogOut(tradeKey);
    CHECK(funds("demo2", WebKeyOf(tradeKey)).status == 401);
}

TEST_CASE_FIXTURE(Site, "a browser reads the news with a token in place of the key")
{
    CHECK(Get("/news/token", {}).status == 401);
    const CString answer = Get("/news/token").body;
    // Returns the text between `start` and the next quotation mark. `start` must occur in the
    // text.
    const auto quotedAfter = [](cstr text, std::string_view start) {
        const std::size_t at = text.find(start) + start.size();
        return CString(text.substr(at, text.find('"', at) - at));
    };
    const CString page = "/news/today?t=" + quotedAfter(answer, R"("data" : ")");
    const CString headlines = Get(page, {}).body;
    CString text = quotedAfter(headlines, "<a href=\"");
    // Inside HTML the link has "&#38;" for "&". A browser turns it back before it follows the
    // link, so the test must do so as well.
    text.Replace("&#38;", "&");
    CHECK(text.starts_with("/news/text?"));
    // The link from the headlines works without a key in the headers, as the browser needs it.
    CHECK(Get(text, {}).status == 200);
    CHECK(Get("/news/today?t=x", {}).status == 401);
}

TEST_CASE_FIXTURE(Site, "a signed address shows its one page to its one user, and not for long")
{
    const CString key = WebKeyOf(*services.Trading().Core().LogIn("demo2"));
    // The time comes from the simulator's clock, not the computer's, because the age of a ticket
    // is judged by it.
    const Ts::PageTicket valid{"demo2", "demo2", "KORVAN", std::to_string(services.Context().clock.Now().GetTime()),
                               "1"};
    // Takes the ticket and its signature apart, so that a check can send changed fields with a
    // signature made for the unchanged ones.
    const auto status = [&](const Ts::PageTicket& shown, cstr signature) {
        return Get(fmt::format("/broker/today?a={}&b={}&c={}&d={}&e={}&item={}", shown.user, shown.mainUser,
                               shown.service, shown.time, signature, shown.item),
                   {})
            .status;
    };
    // Each copy differs from the valid ticket in one field, so a refusal can be traced to that
    // field.
    Ts::PageTicket otherPage = valid, otherUser = valid, old = valid;
    otherPage.item = "2";
    otherUser.user = "demo";
    old.time = std::to_string(services.Context().clock.Now().GetTime() - 2 * Ts::PageTicket::lifetimeSecs);
    CHECK(status(valid, valid.Sign(key)) == 200);
    CHECK(status(valid, valid.Sign("guess")) == 401);
    CHECK(status(otherPage, valid.Sign(key)) == 401);
    CHECK(status(otherUser, valid.Sign(key)) == 401);
    // The old ticket carries its own correct signature; only its age, twice the lifetime, can be
    // the reason for the refusal.
    CHECK(status(old, old.Sign(key)) == 401);
}

TEST_CASE_FIXTURE(Site, "a signed address leads the user's browser once to his form, and no other ticket does")
{
    const CString tradeKey = *services.Trading().Core().LogIn("demo"), key = WebKeyOf(tradeKey);
    // Signs one ticket and returns a function that sends the same address at each call. That way a
    // second use can be told from a new ticket.
    const auto open = [&](int item) {
        const Ts::PageTicket ticket{"", "", "KORVAN", std::to_string(services.Context().clock.Now().GetTime()),
                                    std::to_string(item)};
        return [this, address = fmt::format("/broker/login?a=&b=&c=KORVAN&d={}&e={}&item={}", ticket.time,
                                            ticket.Sign(key), item)] {
            return CString(Get(address, {}).get_header_value("Location"));
        };
    };
    const auto login = open(Ts::PageTicket::loginItem);
    // The first use leads to the form. The second gets no "Location", and neither does a correctly
    // signed ticket for another item.
    const CString form = login();
    CHECK(login().empty());
    CHECK(open(1)().empty());

    // `form` is an address that stays in the browser's history. So it must not contain the user or his key, and must
    // open the page again for "reload" and "back".
    CHECK_FALSE(form.Contains("demo"));
    CHECK_FALSE(form.Contains(key));
    // Unlike the ticket, the form's address works more than once.
    for (int visit = 0; visit < 2; ++visit)
        CHECK(CString(Get(form, {}).body).Contains("送出委託"));
    // the page may stay open after the program has ended, and links would then lead nowhere safe
    CHECK_FALSE(CString(Get(form, {}).body).Contains("href"));
    // After the logout the same address still answers, but with a request to open the page again
    // from the program.
    services.Trading().Core().LogOut(tradeKey);
    CHECK(CString(Get(form, {}).body).Contains("再由程式重新開啟"));
}

TEST_CASE_FIXTURE(Site, "a web order needs its form's own key, and a form that is sent twice places one order")
{
    Broker::CBroker& broker = services.Trading().Core();
    const CString tradeKey = *broker.LogIn("demo");
    // Each call sends the same order with the same "cid"; only the web key varies.
    const auto send = [&](cstr webKey) {
        const httplib::Params form{{"uid", "demo"},     {"webkey", webKey}, {"cid", "one"},  {"side", "B"},
                                   {"product", "2317"}, {"shares", "1000"}, {"price", "180"}};
        return CString(httplib::Client("http://" + services.ContentServer().Host())
                           .Post("/broker/order", httplib::Headers{{"NyD-COOKIE", key}}, form)
                           .value()
                           .body);
    };
    // Opening the form with all fields filled in must not place an order. Nor must sending it with
    // an empty or a wrong key, so the list is still empty after three attempts.
    std::ignore = Get("/broker/order?cid=one&side=B&product=2317&shares=1000&price=190");
    std::ignore = send("");
    CHECK(send("guess").Contains("委託沒有送出"));
    CHECK(broker.OrdersOf("SIM0-0000001").empty());
    const CString first = send(WebKeyOf(tradeKey));
    CHECK(first.Contains("委託成功"));
    // The "cid" is the same as before, so this must not add a second order.
    std::ignore = send(WebKeyOf(tradeKey));
    CHECK(broker.OrdersOf("SIM0-0000001").size() == 1);
}

TEST_CASE_FIXTURE(Site, "a value never becomes markup")
{
    // The name is written TEXT here but read as "text", so this also shows that the case of
    // parameter names doesn't matter.
    CHECK(Shows("/test/a?TEXT=%3Cscript%3E", "<p>&#60;script&#62;</p>"));
    // Decoded, the value starts with a quotation mark and ">", which would end an attribute and
    // start a new tag if the page copied it unchanged.
    CHECK_FALSE(Shows("/pelmweb/velv3.aspx?b=2330.TW&x=%22%3E%3Cimg%20src%3Dx%3E", "<img src=x"));
}

TEST_CASE_FIXTURE(Site, "every topic has a table for a company, and none fails for other symbols")
{
    // Has to be raised with each new topic.
    CHECK(Content::Topic::All().size() == 20);
    for (const auto& [mode, topic] : Content::Topic::All()) {
        INFO(topic->name);
        const CString page = fmt::format("/pelmweb/velv3.aspx?@sectionid=ZF10&modeid={}&@symbolid=", mode);
        CHECK(Shows(page + "2330.TW", "<table"));
        // Includes a symbol that doesn't exist. Only the status counts here, as a page without
        // data is a proper answer.
        for (const char* other : {"0050.TW", "TSE.TW", "030001.TW", "TXO.TF", "NONE"})
            CHECK(Get(page + other).status == 200);
    }
}

TEST_CASE_FIXTURE(Site, "pages agree with the market and heed their conditions")
{
    // Without this price the next check would mean nothing, so a failure ends the case.
    REQUIRE(services.Do("price 2317.TW 200").starts_with("ok"));
    CHECK(Shows("/pelmweb/industry.aspx?b=2317.TW", ">200.00<"));
    // The same list is asked for twice with only "kind" changed, so the warrant's absence from the
    // second must come from that condition.
    CHECK(Shows("/pelmweb/velv1.aspx?A=R&C=10&kind=call", "030001.TW"));
    CHECK_FALSE(Shows("/pelmweb/velv1.aspx?A=R&C=10&kind=put", "030001.TW"));
    // The path and the parameter names differ in case from those with which the page is
    // registered.
    CHECK(Shows("/pelmweb/Velv3.aspx?A=A-TW&b=2330.TW&C=310&sD=2020-01-01&ed=2099-01-01", "買賣超"));
    CHECK(Shows("/no/such/page", "尚無資料"));
}

TEST_CASE_FIXTURE(Site, "the pages on a company agree with each other")
{
    const auto page = [&](int mode) {
        return CString(Get(fmt::format("/pelmweb/velv3.aspx?modeid={}&@symbolid=2454.TW", mode)).body);
    };
    // byYear: for each year on the page, the first figure of its row, or the sum over its quarters.
    const auto byYear = [&](int mode) {
        std::map<CString, double> sums;
        // Matches a cell with a year, alone or with a quarter, and the figure in the cell after
        // it. "2023" and "2023Q1" both count towards 2023, so quarters of 1.0, 1.2, 1.1 and 1.3
        // add up to 4.6.
        const std::regex row(R"(<td[^>]*>(\d{4})(?:Q\d)?</td><td[^>]*>([\d.]+)</td>)");
        const CString html = page(mode);
        for (std::sregex_iterator match(html.begin(), html.end(), row), end; match != end; ++match)
            sums[CString((*match)[1].str())] += std::stod((*match)[2]);
        return sums;
    };
    constexpr int statements = 7, facts = 11, dividends = 12, forecast = 20;
    const auto reported = byYear(statements), years = byYear(forecast);
    REQUIRE(years.size() == 2);
    // The pages round their figures, so a sum of quarters may differ slightly from the year's
    // figure; 0.1% is allowed. A year that the statements lack makes at() throw, which fails the
    // case.
    for (const auto& [year, earnings] : years)
        CHECK(earnings == doctest::Approx(reported.at(year)).epsilon(0.001));

    std::smatch paid;
    // Kept in a variable because the matches in `paid` point into this text.
    const CString payments = page(dividends);
    REQUIRE(std::regex_search(payments.begin(), payments.end(), paid, std::regex("現金股利 ([\\d.]+)")));
    // The brackets make sure that the whole cell is equal: 5.0 would otherwise be found in 15.0 as
    // well.
    CHECK(page(facts).Contains(">" + paid[1].str() + "<"));
}
