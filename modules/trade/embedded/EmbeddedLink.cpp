#include "modules/trade/embedded/EmbeddedLink.h"

#include "modules/log/Log.h"
#include "modules/login/EmbeddedLogin.h"
#include "modules/trade/embedded/Conversions.h"
#include "modules/trade/plugin/PluginLoader.h"
#include "platform/core/Encoding.h"
#include "protocol/feed/QuoteFeed.h"
#include "simulator/clock/TradingDays.h"
#include "simulator/host/BrokerHost.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/host/LoginHost.h"
#include "simulator/login/Secrets.h"

namespace {

const BrokerError noConnection{TradeError::NoConnection};
const BrokerError noSuchPage{404, "SIM404", "模擬券商未提供此功能"};

BrokerError ErrorOf(Broker::Refusal refusal)
{
    const int code = static_cast<int>(refusal);
    return {code, std::to_string(code), Broker::RefusalText(refusal)};
}

int DateKindOf(Broker::AccountKind kind)
{
    if (kind == Broker::AccountKind::Securities)
        return TDateKind::Securities;
    return kind == Broker::AccountKind::Futures ? TDateKind::Derivatives : TDateKind::SubBrokerage;
}

ITSResultLogin RefusedLogin(int code, cstr description)
{
    ITSResultLogin login;
    login.loginCode = code;
    login.errorCode = std::to_string(code);
    login.description = description;
    return login;
}

// The layout of the trade windows is the plug-in's, whichever way the orders go.
void AddPluginResources(ITSConfig& config)
{
    const Result<Ts::ITSObj*> plugin = OpenTradePlugin();
    if (!plugin || !(*plugin)->LoadResources())
        return TradeLog().Error("The trade windows have no layout: the trade plug-in is missing");
    for (unsigned index = 0; index < config.resourceXml.size(); ++index)
        config.resourceXml[index] = FromBig5(CString((*plugin)->GetResourceXml(index)));
    config.logo = (*plugin)->GetLogo();
}

CString CreditPage(const Broker::Statement& statement)
{
    Broker::Money loans = 0, pledges = 0;
    for (const Broker::Holding& holding : statement.holdings) {
        loans += holding.Loan();
        pledges += holding.Pledge();
    }
    return fmt::format(R"(<Info><Data><Row Info0="{}" Info1="{}"/></Data></Info>)", loans, pledges);
}

CString SettlementPage(const Broker::Statement& statement)
{
    CString rows;
    for (const Broker::Settlement& day : statement.settlements) {
        rows += fmt::format(R"(<Row Type="1" TDate="{}" PayDate="{}" Net="{}" Net2="{}"/>)", day.tradeDate, day.payDate,
                            std::max<Broker::Money>(day.net, 0), std::max<Broker::Money>(-day.net, 0));
    }
    return "<Info><Data>" + rows + "</Data></Info>";
}

}  // namespace

CEmbeddedLink::CEmbeddedLink(CString applicationId)
    : m_services(CEmbeddedServices::Shared())
    , m_applicationId(std::move(applicationId))
    , m_broker(m_services->Trading().Core())
    , m_line(m_services->Login().Line())
{
}

CEmbeddedLink::~CEmbeddedLink()
{
    m_line.Unwatch(this);
    m_broker.RemoveListener(*this);
    for (const auto& [uid, tradeKey] : m_tradeKeysByUid)
        m_broker.LogOut(tradeKey);
}

ITSConfig CEmbeddedLink::Config() const
{
    using namespace SupportTrade;
    ITSConfig config{"KORVAN", "岳禾證券", "127.0.0.1", "ts"};
    config.supportTrade = Securities | Futures | Options | OptionCombination | Emerging;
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
    config.feeRate = fractionOf(tariff.feeRate);
    config.feeMin = static_cast<double>(tariff.feeMin);
    config.taxRate = fractionOf(tariff.taxRate);
    config.fundTaxRate = fractionOf(tariff.fundTaxRate);
    for (const ExchangeInfo& exchange : m_services->Feed().Exchanges())
        config.markets.push_back(exchange.suffix);
    AddPluginResources(config);
    return config;
}

void CEmbeddedLink::Start(IBrokerEvents& events)
{
    m_events = &events;
    m_line.Watch(this, [this](CLine::State state) { OnLineChanged(state == CLine::State::On); });
}

BrokerReply<ITSResultLogin> CEmbeddedLink::LogIn(const NyTP_LOGIN_INFO& info, std::stop_token stop)
{
    TradeLog().Info("Trade login of kind {} from {} {}", info.loginKind, info.client.programId, info.client.version);
    const LoginVerdict verdict = m_services->Login().LogIn({info.loginName, info.password}, stop);
    if (verdict.code != LoginCode::Accepted)
        return RefusedLogin(verdict.code, verdict.text.empty() ? "登入失敗" : verdict.text);
    const auto tradeKey = OpenSession(verdict.user.name);
    if (!tradeKey)
        return RefusedLogin(LoginCode::ServerError, Broker::RefusalText(tradeKey.error()));
    return LoginResultOf(verdict.user, *tradeKey);
}

void CEmbeddedLink::LogOut(const NyTP_LOGOUT_INFO& info)
{
    const std::scoped_lock lock(m_services->Context().mutex);
    if (const auto session = m_tradeKeysByUid.extract(info.uid.empty() ? info.loginName : info.uid))
        m_broker.LogOut(session.mapped());
    if (m_tradeKeysByUid.empty())
        m_broker.RemoveListener(*this);
}

BrokerReply<ITSResultChangePwd> CEmbeddedLink::ChangePassword(const NyTP_CHANGEPWD_INFO& info, std::stop_token stop)
{
    const LoginVerdict verdict = m_services->Login().LogIn({info.uid, info.oldPassword}, stop);
    if (verdict.code != LoginCode::Accepted)
        return ITSResultChangePwd{true, std::to_string(verdict.code), verdict.text};
    const Result<> changed = m_services->Login().Service().ChangePassword(info.uid, info.newPassword);
    return changed ? ITSResultChangePwd() : ITSResultChangePwd{true, {}, changed.error().detail};
}

BrokerReply<ITSResultTDate> CEmbeddedLink::QueryDates(std::stop_token stop)
{
    if (!m_line.AwaitAnswer(CLine::Traffic::Query, stop))
        return noConnection;
    return Dates();
}

std::vector<NyTP_ORDER_RESULT> CEmbeddedLink::SendOrders(const NyTP_ORDER_INFO& info, std::stop_token stop)
{
    const auto all = [&](const NyTP_ORDER_RESULT& result) { return std::vector(info.rows.size(), result); };
    const CLine::State line = m_line.GetState();
    if (line == CLine::State::Off || info.rows.empty())
        return all({SendState::NotSent, TradeError::NoConnection});

    const Broker::CBroker::Answers answers = line == CLine::State::On ? Deliver(info) : std::nullopt;
    const bool isInTime = m_line.AwaitAnswer(CLine::Traffic::Order, stop);
    return answers && isInTime ? ToRecords(*answers) : all({SendState::Unknown});
}

BrokerReply<std::vector<NyTP_QUERYORDER_RECORD>> CEmbeddedLink::QueryOrders(Account account, std::stop_token stop)
{
    if (const auto error = Admit(account, stop))
        return *error;
    return ToRecords(m_broker.OrdersOf(account.accountId));
}

BrokerReply<std::vector<NyTP_HOLDING>> CEmbeddedLink::QueryHoldings(Account account, std::stop_token stop)
{
    if (const auto error = Admit(account, stop))
        return *error;
    return ToRecords(m_broker.StatementOf(account.accountId).holdings);
}

BrokerReply<std::vector<NyTP_TFX_QUERYOI_REC>> CEmbeddedLink::QueryPositions(Account account, std::stop_token stop)
{
    if (const auto error = Admit(account, stop))
        return *error;
    return ToRecords(m_broker.StatementOf(account.accountId).openInterest);
}

BrokerReply<CString> CEmbeddedLink::QueryPage(Account account, cstr page, const std::vector<CString>&,
                                              std::stop_token stop)
{
    if (const auto error = Admit(account, stop))
        return *error;
    if (page == "eCredit")
        return CreditPage(m_broker.StatementOf(account.accountId));
    if (page != "eTransMoney")
        return noSuchPage;
    return SettlementPage(m_broker.StatementOf(account.accountId));
}

bool CEmbeddedLink::IsLineOff() const
{
    return m_line.GetState() == CLine::State::Off;
}

bool CEmbeddedLink::HasSession() const
{
    const std::scoped_lock lock(m_services->Context().mutex);
    return !m_tradeKeysByUid.empty();
}

void CEmbeddedLink::RepeatWholeDay()
{
    const std::scoped_lock lock(m_services->Context().mutex);
    if (HasSession())
        m_broker.AddListener(*this);
}

void CEmbeddedLink::OnAccountNews(const Broker::AccountNews& news)
{
    if (m_line.GetState() == CLine::State::On)
        m_events->OnAccountUpdate(ToRecord(news));
}

void CEmbeddedLink::OnLineChanged(bool isUp)
{
    const std::scoped_lock lock(m_services->Context().mutex);
    m_events->OnLineChanged(isUp);
    if (isUp)
        RepeatWholeDay();
}

// A user who logs in again keeps the key, so that requests under way stay valid.
Result<CString, Broker::Refusal> CEmbeddedLink::OpenSession(cstr uid)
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

ITSResultLogin CEmbeddedLink::LoginResultOf(const LoginUser& user, cstr tradeKey) const
{
    ITSResultLogin login{Dates()};
    login.tradeUid = user.name;
    login.authKey = RandomKey();
    for (const Broker::AccountTerms& terms : Broker::accountTerms) {
        NyTP_ACCOUNT_INFO& account = login.accounts.emplace_back(ToRecord(terms));
        account.tradeKey = tradeKey;
        account.uid = account.displayUid = account.ownerUid = user.name;
        account.mustChangePassword = user.mustChangePassword;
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
    return login;
}

ITSResultTDate CEmbeddedLink::Dates() const
{
    const std::scoped_lock lock(m_services->Context().mutex);
    ITSResultTDate result{m_services->Context().clock.Now()};
    for (const Broker::AccountTerms& terms : Broker::accountTerms) {
        const int date = m_broker.TradeDateOf(terms);
        result.dates.push_back({DateKindOf(terms.kind), 0, date, NextTradingDay(date), PreviousTradingDay(date),
                                CTime(date, terms.rollOverTime), static_cast<int>(terms.kind)});
    }
    return result;
}

Broker::CBroker::Answers CEmbeddedLink::Deliver(const NyTP_ORDER_INFO& info)
{
    cstr tradeKey = info.rows.front().account.tradeKey;
    if (info.action == OrderAction::New) {
        std::vector<Broker::OrderRequest> orders;
        std::ranges::transform(info.rows, std::back_inserter(orders), ToOrderRequest);
        return m_broker.Place(tradeKey, orders);
    }
    std::vector<Broker::ChangeRequest> changes;
    for (const NyTP_ORDER_ROW& row : info.rows)
        changes.push_back(ToChangeRequest(row, info.action));
    return m_broker.Change(tradeKey, changes);
}

std::optional<BrokerError> CEmbeddedLink::Admit(Account account, std::stop_token stop) const
{
    if (!m_line.AwaitAnswer(CLine::Traffic::Query, stop))
        return noConnection;
    if (const Broker::Refusal refusal = m_broker.Authorize(account.tradeKey, account.accountId);
        refusal != Broker::Refusal::None)
        return ErrorOf(refusal);
    return account.kind == AccountKind::SubBrokerage ? std::optional(noSuchPage) : std::nullopt;
}
