#include "simulator/host/EmbeddedSession.h"

#include "protocol/feed/QuoteFeed.h"
#include "simulator/clock/TradingDays.h"
#include "simulator/host/BrokerHost.h"
#include "simulator/host/BrokerRecords.h"
#include "simulator/host/EmbeddedLogin.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/host/LoginHost.h"
#include "simulator/login/Secrets.h"
#include "simulator/pages/PageServer.h"

namespace {

int DateKindOf(Broker::AccountKind kind)
{
    if (kind == Broker::AccountKind::Securities)
        return TDateKind::Securities;
    return kind == Broker::AccountKind::Futures ? TDateKind::Derivatives : TDateKind::SubBrokerage;
}

// The user who logs in. In place of his name he may type one of his accounts, as branch and number.
CString UserOf(cstr loginName, cstr demoUser)
{
    for (const Broker::AccountTerms& terms : Broker::accountTerms) {
        if (CString id = terms.id; id.Remove('-') > 0 && EqualsNoCase(id, loginName))
            return terms.owner.empty() ? demoUser : CString(terms.owner);
    }
    return loginName;
}

CAInfo CertificateOf(const NyTP_ACCOUNT_INFO& account)
{
    return {.accountKind = account.kind,
            .uid = account.uid,
            .isRequired = true,
            .pluginId = "KorVanVACapiATL",
            .signer = account.uid,
            .initialSignText = RandomKey()};
}

ITSResultLogin RefusedLogin(int code, cstr description)
{
    ITSResultLogin login;
    login.loginCode = code;
    login.errorCode = std::to_string(code);
    login.description = description;
    return login;
}

// Changes a reported order as the tester's habits have it.
void WriteAsOthers(NyTP_QUERYORDER_RECORD& order, const CHabits& habits)
{
    if (habits.Has(Habit::NoCids))
        order.cid.clear();
    if (habits.Has(Habit::RefusedState) && order.state == OrderState::Refused)
        order.state = habits.Get(Habit::RefusedState);
    if (habits.Has(Habit::NoFillNumbers)) {
        for (NyTP_ORDER_DETAIL& detail : order.details)
            detail.matchId.clear();
    }
}

}  // namespace

CEmbeddedSession::CEmbeddedSession(std::shared_ptr<CEmbeddedServices> services, CString applicationId)
    : m_services(std::move(services))
    , m_applicationId(std::move(applicationId))
    , m_broker(m_services->Trading().Core())
    , m_line(m_services->Login().Line())
{
}

CEmbeddedSession::~CEmbeddedSession()
{
    m_line.Unwatch(this);
    m_broker.RemoveListener(*this);
    for (const auto& [uid, tradeKey] : m_tradeKeysByUid)
        m_broker.LogOut(tradeKey);
}

ITSConfig CEmbeddedSession::Config() const
{
    using namespace SupportTrade;
    ITSConfig config{"KORVAN", "岳禾證券", "127.0.0.1", "ts"};
    config.homePage = "http://[PELM.HTMLSERVER]/broker/home";
    config.supportTrade = Securities | Futures | Options | OptionCombination | SubBrokerage | Emerging;
    config.tradeBarType = m_services->Context().settings.Integer("WebOrderBar", 0, 0, 1);
    config.branches = {{"SIM0", "模擬", AccountKind::Securities}, {"SIM0", "模擬", AccountKind::Futures}};
    for (const std::string& message : m_services->Context().settings.All("Message")) {
        const CCommandArguments words(message);
        config.messages[ToInt(words.Word(0))] = words.Rest(1);
    }
    config.shortestPassword = CLoginService::shortestPassword;
    config.longestPassword = CLoginService::longestPassword;
    const Broker::Tariff& tariff = m_broker.GetTariff();
    config.marginFuture = static_cast<int>(tariff.marginFuture);
    config.marginMini = static_cast<int>(tariff.marginMini);
    config.marginOptionA = static_cast<int>(tariff.marginOptionA);
    config.marginOptionB = static_cast<int>(tariff.marginOptionB);
    const auto fractionOf = [](Broker::Rate rate) {
        return static_cast<double>(rate) / (100 * Broker::ratePerPercent);
    };
    config.ownShareOfMarginPurchase = fractionOf(Broker::ownShareOfMarginPurchase);
    config.depositOfShortSale = fractionOf(Broker::depositOfShortSale);
    for (const ExchangeInfo& exchange : m_services->Feed().Exchanges())
        config.markets.push_back(exchange.suffix);
    return config;
}

CString CEmbeddedSession::PagesUrl() const
{
    return m_services->Pages() ? m_services->Pages()->BaseUrl() : CString();
}

void CEmbeddedSession::Start(IBrokerEvents& events)
{
    m_events = &events;
    m_line.Watch(this, [this](CLine::State state) {
        using enum CLine::State;
        OnLineChanged(state == On ? BrokerLine::Up : state == Off ? BrokerLine::Lost : BrokerLine::Silent);
    });
}

BrokerReply<ITSResultLogin> CEmbeddedSession::LogIn(const NyTP_LOGIN_INFO& info, std::stop_token stop)
{
    const CString user = UserOf(info.loginName, m_services->Login().Service().DemoUser());
    const LoginVerdict verdict = m_services->Login().LogIn({user, info.password}, stop);
    if (verdict.code != LoginCode::Accepted)
        return RefusedLogin(verdict.code, verdict.text.empty() ? "登入失敗" : verdict.text);
    const auto tradeKey = OpenSession(verdict.user.name);
    if (!tradeKey)
        return RefusedLogin(LoginCode::ServerError, Broker::RefusalText(tradeKey.error()));
    ITSResultLogin login = LoginResultOf(verdict.user, *tradeKey);
    if (CPageServer* pages = m_services->Pages())
        pages->ExpectClock(login.serverTime);
    return login;
}

void CEmbeddedSession::LogOut(const NyTP_LOGOUT_INFO& info)
{
    const std::scoped_lock lock(m_services->Context().mutex);
    if (const auto session = m_tradeKeysByUid.extract(info.uid.empty() ? info.loginName : info.uid))
        m_broker.LogOut(session.mapped());
    if (m_tradeKeysByUid.empty())
        m_broker.RemoveListener(*this);
}

BrokerReply<ITSResultChangePwd> CEmbeddedSession::ChangePassword(const NyTP_CHANGEPWD_INFO& info, std::stop_token stop)
{
    const LoginVerdict verdict = m_services->Login().LogIn({info.uid, info.oldPassword}, stop);
    if (verdict.code != LoginCode::Accepted)
        return ITSResultChangePwd{true, std::to_string(verdict.code), verdict.text};
    const Result<> changed = m_services->Login().Service().ChangePassword(info.uid, info.newPassword);
    return changed ? ITSResultChangePwd() : ITSResultChangePwd{true, {}, changed.error().detail};
}

BrokerReply<ITSResultTDate> CEmbeddedSession::QueryDates(std::stop_token stop)
{
    if (!m_line.AwaitAnswer(CLine::Traffic::Query, stop))
        return BrokerError{TradeError::NoConnection};
    return Dates();
}

BrokerReply<CString> CEmbeddedSession::IssueCertificate(cstr uid, cstr request, std::stop_token stop)
{
    if (!m_line.AwaitAnswer(CLine::Traffic::Query, stop))
        return BrokerError{TradeError::NoConnection};
    const std::scoped_lock lock(m_services->Context().mutex);
    CAuthority& authority = m_services->Login().Service().Authority();
    if (!m_tradeKeysByUid.contains(uid))
        return BrokerError{.message = Broker::RefusalText(Broker::Refusal::NotLoggedIn)};
    if (CString certificate = authority.Issue(request, uid, m_services->Context().clock.Now()); !certificate.empty())
        return certificate;
    return BrokerError{.message = "無法簽發憑證"};
}

bool CEmbeddedSession::IsLineOff() const
{
    return m_line.GetState() == CLine::State::Off;
}

void CEmbeddedSession::RepeatWholeDay()
{
    const std::scoped_lock lock(m_services->Context().mutex);
    if (!m_tradeKeysByUid.empty())
        m_broker.AddListener(*this);
}

void CEmbeddedSession::OnAccountNews(const Broker::AccountNews& news)
{
    const CHabits& habits = m_services->Context().habits;
    const auto isOwner = [&](const auto& session) { return news.account->IsOf(session.first); };
    if (m_line.GetState() != CLine::State::On || std::ranges::none_of(m_tradeKeysByUid, isOwner)
        || (habits.Has(Habit::NoReports) && !news.isWholeDay))
        return;
    AccountUpdate update = ToRecord(news);
    for (auto& [order, firstNewDetail] : update.orders)
        WriteAsOthers(order, habits);
    m_events->OnAccountUpdate(update);
    if (!habits.Has(Habit::LateAcceptance) || news.isWholeDay)
        return;
    for (std::size_t i = 0; i < news.reports.size(); ++i) {
        update.orders[i] = {ToRecord(news.reports[i].order.AsAccepted())};
        WriteAsOthers(update.orders[i].order, habits);
    }
    m_events->OnAccountUpdate(update);
}

void CEmbeddedSession::OnLineChanged(BrokerLine line)
{
    const std::scoped_lock lock(m_services->Context().mutex);
    m_events->OnLineChanged(line);
    if (line == BrokerLine::Up) {
        TellOfEarlierDays();
        RepeatWholeDay();
    } else if (!m_lostSince) {
        const auto frozen = m_broker.Freeze();
        m_lostSince = m_broker.Exchange().Now();
    }
}

// Reports how orders of earlier days ended while the connection was lost. The reports of the present day leave them
// out.
void CEmbeddedSession::TellOfEarlierDays()
{
    const auto isNew = [since = std::exchange(m_lostSince, {})](const Broker::OrderStep& step) {
        return since && step.when > *since;
    };
    for (const Broker::AccountTerms& terms : Broker::accountTerms) {
        Broker::AccountNews news{&terms};
        for (const Broker::Order& order : m_broker.PastOrdersOf(terms.id)) {
            if (const auto step = std::ranges::find_if(order.steps, isNew); step != order.steps.end())
                news.reports.push_back({order, static_cast<std::size_t>(step - order.steps.begin())});
        }
        if (terms.kind == Broker::AccountKind::Futures)
            news.openInterest = m_broker.StatementOf(terms.id).listedInterest;
        if (!news.reports.empty())
            OnAccountNews(news);
    }
}

// Logs the user in to the broker, and returns his trade key. If he logs in again the key stays the same, so that
// requests under way stay valid.
Result<CString, Broker::Refusal> CEmbeddedSession::OpenSession(cstr uid)
{
    const std::scoped_lock lock(m_services->Context().mutex);
    if (!m_tradeKeysByUid.contains(uid)) {
        const auto tradeKey = m_broker.LogIn(uid);
        if (!tradeKey)
            return tradeKey.error();
        m_tradeKeysByUid[uid] = *tradeKey;
    }
    m_broker.AddListener(*this);
    return m_tradeKeysByUid[uid];
}

ITSResultLogin CEmbeddedSession::LoginResultOf(const LoginUser& user, cstr tradeKey) const
{
    ITSResultLogin login{Dates()};
    login.tradeUid = user.name;
    login.authKey = WebKeyOf(tradeKey);
    for (const Broker::AccountTerms& terms : Broker::accountTerms) {
        if (!terms.IsOf(user.name))
            continue;
        NyTP_ACCOUNT_INFO& account = login.accounts.emplace_back(ToRecord(terms));
        account.tradeKey = tradeKey;
        account.uid = account.displayUid = account.ownerUid = user.name;
        account.mustChangePassword = user.mustChangePassword;
        if (user.needsCertificate)
            login.certificates.push_back(CertificateOf(account));
    }

    LoginGrant grant = EmbeddedGrantOf(*m_services, user, m_applicationId);
    for (const auto& [name, value] : grant.values)
        (name == "MultiUID" ? login.tradeExtra : login.userExtra) += fmt::format("<{0}>{1}</{0}>", name, value);
    const auto item = [&](int number) { return grant.items[{number, ""}]; };
    login.quoteAccount = {user.name,
                          item(LoginItem::Exchanges),
                          item(LoginItem::NewsProviders),
                          item(LoginItem::Applications),
                          item(LoginItem::DataKey),
                          RandomKey(),
                          grant.servers,
                          grant.rights};
    login.quoteAccount.defaultExchanges = item(LoginItem::DefaultExchanges);
    login.quoteAccount.pushExchanges = item(LoginItem::PushExchanges);
    login.quoteAccount.rightsChangedAt = item(LoginItem::RightsChangedAt);
    login.quoteAccount.messageSequence = item(LoginItem::MessageSequence);
    login.quoteAccount.fullUserId = item(LoginItem::FullUserId);
    return login;
}

ITSResultTDate CEmbeddedSession::Dates() const
{
    const std::scoped_lock lock(m_services->Context().mutex);
    ITSResultTDate result{m_services->Context().clock.Now()};
    for (const Broker::AccountTerms& terms : Broker::accountTerms) {
        if (!terms.owner.empty())
            continue;  // leaves out accounts of single users: all accounts of a kind have the same trading dates
        const int date = m_broker.TradeDateOf(terms);
        result.dates.push_back({DateKindOf(terms.kind), 0, date, NextTradingDay(date), PreviousTradingDay(date),
                                CTime(date, terms.rollOverTime), static_cast<int>(terms.kind)});
    }
    return result;
}
