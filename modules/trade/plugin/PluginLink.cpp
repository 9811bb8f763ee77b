#include "modules/trade/plugin/PluginLink.h"

#include "modules/log/Log.h"
#include "modules/trade/plugin/PluginQuery.h"
#include "modules/trade/plugin/PluginRecords.h"
#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"

#include <unordered_map>

namespace {

namespace QueryCommand {
enum : int {
    Orders = 3,
    Fills = 4,
    Page = 5,
    Holdings = 6,
    Positions = 7,
    Contact = 51,
    OverseasFills = 5,
    OverseasPage = 6,
    OverseasHoldings = 7,
    OverseasOrders = 24
};
}

// The password in the encoding that the broker tries first: Big5 if possible, else UTF-8.
CSecret PasswordBytesOf(cstr password)
{
    const std::optional<std::string> big5 = ToBig5(password);
    return big5 && FromBig5(*big5) == password ? CSecret(*big5) : CSecret(password);
}

// The broker's error code as a number, or TradeError::Failed if it is none.
int CodeOf(cstr brokersCode)
{
    const int number = ToInt(brokersCode);
    return number != 0 ? number : TradeError::Failed;
}

BrokerError ErrorOf(const Ts::ResultHolder& holder)
{
    const int ownCode = holder.code != Ts::ResultCode::Success ? holder.code : TradeError::Failed;
    return {holder.isRefusal ? CodeOf(holder.errorCode) : ownCode, FromBig5(holder.errorCode),
            MessageOf(holder.errorText)};
}

// Returns the element `name` of a document in Big5, converted to UTF-8. The XML declaration is left out, because it
// names the old encoding.
CString ElementOf(cstr xml, std::string_view name)
{
    const std::size_t start = xml.find(fmt::format("<{}", name));
    const std::string closing = fmt::format("</{}>", name);
    return FromBig5(xml.substr(start, xml.rfind(closing) + closing.size() - start));
}

Ts::SignatureList SignatureListOf(const NyTP_CASIGNCHECK& signedText)
{
    return {signedText.signature,   signedText.initialSignText, {}, ToBig5Xml(signedText.signer), {},
            signedText.serialNumber};
}

// Checks that an answer belongs to this row. Answers are assigned by their position, so one that names another order
// proves nothing.
bool IsAbout(const Ts::CResultAnyOrder& answer, const NyTP_ORDER_ROW& row, OrderAction action)
{
    if (action != OrderAction::New)
        return answer.OID == row.oid;
    return (answer.CID.empty() || answer.CID == row.cid) && (answer.IsRefused() || !answer.OID.empty());
}

NyTP_ORDER_RESULT ResultOf(const Ts::ResultHolder& holder, std::size_t index, const NyTP_ORDER_ROW& row,
                           OrderAction action)
{
    const Ts::Delivery delivery = holder.DeliveryOf(index);
    const auto* order = holder.RecordAt<Ts::CResultAnyOrder>(index);
    if (delivery == Ts::Delivery::NotSent || (holder.isRefusal && !(order && order->isAnswered))) {
        // An error of the whole answer is no refusal: a server in front of the broker can have made it.
        const BrokerError error = ErrorOf(holder);
        return {holder.isRefusal ? SendState::Unknown : SendState::NotSent, error.code, error.message};
    }
    if (delivery == Ts::Delivery::Unknown || !IsAbout(*order, row, action))
        return {SendState::Unknown};
    if (delivery == Ts::Delivery::Accepted)
        return {.state = SendState::Accepted,
                .orderNo = FromBig5(order->OrderNo),
                .oid = FromBig5(order->OID),
                .order = ToRecord(*order, row, action)};
    cstr reason = order->CodeMsg.empty() ? order->StateMsg : order->CodeMsg;
    return {SendState::Refused, CodeOf(order->ErrCode.empty() ? order->Code : order->ErrCode),
            MessageOf(order->ErrMsg.empty() ? reason : order->ErrMsg), FromBig5(order->OrderNo), FromBig5(order->OID)};
}

bool LacksFills(const NyTP_QUERYORDER_RECORD& order)
{
    int rest = order.qtyMatched;
    for (const NyTP_ORDER_DETAIL& detail : order.details)
        rest -= detail.action == DetailAction::Fill ? detail.quantity : 0;
    return rest > 0;
}

// Gives the orders that lack fills those from the broker's list.
void AddFills(std::vector<NyTP_QUERYORDER_RECORD>& orders, std::vector<ListedFill> fills)
{
    std::unordered_map<CString, NyTP_QUERYORDER_RECORD*> lacking;
    for (NyTP_QUERYORDER_RECORD& order : orders | std::views::filter(LacksFills)) {
        std::erase_if(order.details, [](const auto& detail) { return detail.action == DetailAction::Fill; });
        for (cstr key : OrderKeysOf({}, order))
            lacking[key] = &order;
    }
    std::ranges::stable_sort(fills, {}, [](const ListedFill& fill) {
        return std::tuple(fill.detail.date, fill.detail.time, fill.detail.matchId);
    });
    for (const auto& [order, detail] : fills) {
        for (cstr key : OrderKeysOf({}, order) | std::views::reverse) {
            if (const auto found = lacking.find(key); found != lacking.end()) {
                found->second->details.push_back(detail);
                break;
            }
        }
    }
}

}  // namespace

CPluginLink::CPluginLink(std::unique_ptr<IBrokerSession> session, Ts::ITSObj& plugin)
    : m_session(std::move(session))
    , m_plugin(plugin)
    , m_timer(plugin, {[this] { return !m_secretsByUid.Get().empty(); }, [this] { m_session->RepeatWholeDay(); }})
{
    m_plugin.SetLotUnitSource(this);
}

CPluginLink::~CPluginLink()
{
    m_plugin.SetLotUnitSource(nullptr);
    m_plugin.Release();
}

// The broker's settings, together with the layouts, colours and logo from the plug-in.
ITSConfig CPluginLink::Config() const
{
    ITSConfig config = m_session->Config();
    for (unsigned index = 0; index < config.resourceXml.size(); ++index)
        config.resourceXml[index] = TranslateText(FromBig5(CString(m_plugin.GetResourceXml(index))));
    config.logo = m_plugin.GetLogo();
    return config;
}

BrokerReply<ITSResultLogin> CPluginLink::LogIn(const NyTP_LOGIN_INFO& info, std::stop_token stop)
{
    TradeLog().Info("Trade login of kind {} from {} {}", info.loginKind, info.client.programId, info.client.version);
    BrokerReply<ITSResultLogin> login = m_session->LogIn(info, stop);
    if (login && login->loginCode == VelsResult::Accepted) {
        m_secretsByUid.With([&](auto& secrets) {
            if (!info.isTradeOnly)
                secrets.erase(login->tradeUid);
            Secrets& own = secrets[login->tradeUid];
            own.authKey = login->authKey;
            own.certificates = login->certificates;
            for (const NyTP_ACCOUNT_INFO& account : login->accounts)
                own.passwords.try_emplace(account.accountId, info.password);
        });
        TellPlugin(info, *login);
    }
    return login;
}

// Logs the user out. The plug-in has room for only one session key, and now gets that of another user who is still
// logged in.
void CPluginLink::LogOut(const NyTP_LOGOUT_INFO& info)
{
    m_session->LogOut(info);
    m_secretsByUid.With([&](auto& secrets) {
        secrets.erase(info.uid.empty() ? info.loginName : info.uid);
        m_plugin.SetSessionText(secrets.empty() ? CString() : secrets.begin()->second.authKey);
    });
}

BrokerReply<ITSResultChangePwd> CPluginLink::ChangePassword(const NyTP_CHANGEPWD_INFO& info, std::stop_token stop)
{
    BrokerReply<ITSResultChangePwd> change = m_session->ChangePassword(info, stop);
    m_secretsByUid.With([&](auto& secrets) {
        if (!change || change->hasFailed || !secrets.contains(info.uid))
            return;
        for (auto& [accountId, password] : secrets.at(info.uid).passwords) {
            if (password == info.oldPassword)
                password = info.newPassword;
        }
    });
    return change;
}

std::vector<NyTP_ORDER_RESULT> CPluginLink::TransmitOrders(const NyTP_ORDER_INFO& info, std::stop_token stop)
{
    if (info.rows.empty() || info.action == OrderAction::New || info.action == OrderAction::Cancel)
        return PostOrders(info.action, info.rows, stop);

    // Sends changes one by one, because the broker has no page that changes several orders.
    std::vector<NyTP_ORDER_RESULT> results;
    for (const NyTP_ORDER_ROW& row : info.rows)
        results.push_back(PostOrders(info.action, {&row, 1}, stop).front());
    return results;
}

std::vector<NyTP_ORDER_RESULT> CPluginLink::PostOrders(OrderAction action, std::span<const NyTP_ORDER_ROW> rows,
                                                       std::stop_token stop)
{
    // Checks the connection first: the broker's pages would accept orders even while it counts as lost.
    if (rows.empty() || m_session->IsLineOff())
        return {rows.size(), {SendState::NotSent, TradeError::NoConnection}};
    const std::optional<PluginOrders> orders = ToPluginOrders(action, rows);
    if (!orders)
        return {rows.size(), {SendState::NotSent, TradeError::BadRequest}};
    const Result<Ts::SignatureList> signatures = Sign(action, rows);
    if (!signatures)
        return {rows.size(), {SendState::NotSent, TradeError::Failed, LoadString(signatures.error().textId)}};

    Ts::ResultHolder holder{stop};
    CString xml;
    m_plugin.RequestUrl(orders->marketType, orders->command, {EntryOf(rows.front().account)}, *signatures, orders->rows,
                        &orders->tags, xml, &holder);

    std::vector<NyTP_ORDER_RESULT> results;
    for (std::size_t i = 0; i < rows.size(); ++i)
        results.push_back(ResultOf(holder, i, rows[i], action));
    return results;
}

Result<Ts::SignatureList> CPluginLink::Sign(OrderAction action, std::span<const NyTP_ORDER_ROW> rows)
{
    Account account = rows.front().account;
    const std::vector<CAInfo> certificates = m_secretsByUid.With([&](const auto& secrets) {
        return secrets.contains(account.uid) ? secrets.at(account.uid).certificates : std::vector<CAInfo>();
    });
    const auto certificate = std::ranges::find(certificates, account.kind, &CAInfo::accountKind);
    if (certificate == certificates.end() || !certificate->isRequired)
        return Ts::SignatureList();

    const CString text = SignedTextOf(action, rows);
    const Result<CString> signature = m_certificates.Sign(*certificate, text);
    if (!signature)
        return signature.error();
    return SignatureListOf(
        {certificate->signer, text, *signature, m_certificates.QueryStatus(*certificate, 0).serialNumber});
}

template <class Given>
auto CPluginLink::Query(Account account, int marketType, int command, Ts::Row row, std::stop_token stop)
{
    using Records = std::vector<decltype(ToRecord(Given()))>;
    Ts::ResultHolder holder{stop};
    CString xml;
    if (!QueryPlugin(m_plugin, EntryOf(account), {marketType, command, std::move(row)}, xml, holder))
        return BrokerReply<Records>(ErrorOf(holder));

    Records records;
    for (const auto& record : holder.records) {
        // Some brokers also return orders and holdings of the user's other accounts.
        if (!record->AccountId.empty() && !EqualsNoCase(FromBig5(record->AccountId), account.accountId))
            continue;
        records.push_back(ToRecord(dynamic_cast<const Given&>(*record)));
        if constexpr (requires { records.back().accountId; })
            records.back().accountId = account.accountId;  // brokers may leave it out
    }
    return BrokerReply<Records>(std::move(records));
}

// Asks for an account's orders, and also for the list of its fills if the orders don't tell all of theirs. The orders
// come first, so that no fill counted in them is missing.
template <class GivenOrder, class GivenFill>
auto CPluginLink::QueryWithFills(Account account, int marketType, int command, Ts::Row row, int fillCommand,
                                 std::stop_token stop)
{
    auto orders = Query<GivenOrder>(account, marketType, command, std::move(row), stop);
    if (!orders || std::ranges::none_of(*orders, LacksFills))
        return orders;
    if (auto fills = Query<GivenFill>(account, marketType, fillCommand, {account.accountId}, stop))
        AddFills(*orders, std::move(*fills));
    return orders;
}

BrokerReply<std::vector<NyTP_QUERYORDER_RECORD>> CPluginLink::QueryOrders(Account account, std::stop_token stop)
{
    using namespace QueryCommand;
    if (account.kind == AccountKind::SubBrokerage)
        return QueryWithFills<Ts::CResultHKOrder, Ts::CResultHKMatch>(account, Ts::Market::SubBrokerage, OverseasOrders,
                                                                      {account.accountId}, OverseasFills, stop);
    if (account.kind == AccountKind::Futures)
        return QueryWithFills<Ts::CResultTfxOrder, Ts::CResultTfxMatch>(account, Ts::Market::Futures, Orders,
                                                                        {account.accountId}, Fills, stop);
    return QueryWithFills<Ts::CResultOrder, Ts::CResultMatch>(account, Ts::Market::Securities, Orders, {""}, Fills,
                                                              stop);
}

BrokerReply<std::vector<NyTP_HOLDING>> CPluginLink::QueryHoldings(Account account, std::stop_token stop)
{
    if (account.kind == AccountKind::SubBrokerage)
        return Query<Ts::CResultHKHolding>(account, Ts::Market::SubBrokerage, QueryCommand::OverseasHoldings,
                                           {account.accountId}, stop);
    return Query<Ts::CResultHolding>(account, Ts::Market::Securities, QueryCommand::Holdings, {account.accountId},
                                     stop);
}

BrokerReply<std::vector<NyTP_TFX_QUERYOI_REC>> CPluginLink::QueryPositions(Account account, std::stop_token stop)
{
    return Query<Ts::CResultTfxPosition>(account, Ts::Market::Futures, QueryCommand::Positions, {account.accountId},
                                         stop);
}

BrokerReply<CString> CPluginLink::QueryPage(Account account, cstr page, const std::vector<CString>& parameters,
                                            std::stop_token stop)
{
    Ts::Row row{account.accountId};
    std::ranges::transform(parameters, std::back_inserter(row), ToBig5Xml);
    Ts::ResultHolder holder{stop};
    CString xml;
    const int command = account.kind == AccountKind::SubBrokerage ? QueryCommand::OverseasPage : QueryCommand::Page;
    if (m_plugin.RequestUrl2(Ts::Market::Mixed, command, page, {EntryOf(account)}, {row}, {}, xml, &holder)
        != Ts::Outcome::Done)
        return ErrorOf(holder);

    return ElementOf(xml, "Info");
}

BrokerReply<CString> CPluginLink::QueryContact(Account account, std::stop_token stop)
{
    Ts::ResultHolder holder{stop};
    CString xml;
    if (!QueryPlugin(m_plugin, EntryOf(account), {Ts::Market::Securities, QueryCommand::Contact, {account.accountId}},
                     xml, holder))
        return ErrorOf(holder);
    return ElementOf(xml, "Result");
}

// Returns the program's own certificate store; null if the broker names another plug-in. Compares the name only: a
// broker must not be able to make the program load a file.
ICAPlugin* CPluginLink::GetCAObject(cstr pluginId)
{
    return pluginId == CCertificateStore::PLUGIN_ID ? &m_certificates : nullptr;
}

BrokerReply<CertificateState> CPluginLink::FetchCertificate(const CAInfo& certificate, std::stop_token stop)
{
    std::optional<CCredential> key = CCredential::MakeKey();
    if (!key)
        return BrokerError();
    const BrokerReply<CString> issued =
        m_session->IssueCertificate(certificate.uid, key->MakeRequest(certificate.signer), stop);
    if (!issued || !key->TakeCertificate(*issued))
        return issued ? BrokerError() : issued.error();
    if (const Result<> installed = m_certificates.Install(certificate.signer, *key); !installed)
        return BrokerError{.message = LoadString(installed.error().textId)};
    return m_certificates.QueryStatus(certificate, 0);
}

BrokerReply<CString> CPluginLink::CheckSignature(const NyTP_CASIGNCHECK& check, std::stop_token stop)
{
    constexpr int signCheckCommand = 8;
    Ts::ResultHolder holder{stop};
    CString xml;
    if (m_plugin.RequestUrl(Ts::Market::Account, signCheckCommand, {}, SignatureListOf(check), {}, nullptr, xml,
                            &holder)
        == Ts::Outcome::Done)
        return CString();
    return holder.isRefusal ? BrokerReply<CString>(ErrorOf(holder).message) : ErrorOf(holder);
}

int CPluginLink::GetLotUnits(cstr symbol)
{
    return LotSizeOf(symbol).value_or(1);
}

// Gives the plug-in what it sends with each request from now on, such as the session key and the user's accounts.
void CPluginLink::TellPlugin(const NyTP_LOGIN_INFO& info, const ITSResultLogin& login)
{
    m_plugin.SetTimeOffset(static_cast<int>(CTime::GetCurrentTime() - login.serverTime));
    m_plugin.SetSessionText(login.authKey);

    Ts::Row accountIds;
    std::ranges::transform(login.accounts, std::back_inserter(accountIds), &NyTP_ACCOUNT_INFO::accountId);
    m_plugin.AddUniqueIDs({ToBig5Xml(login.tradeUid)}, accountIds, ToBig5Xml(info.loginName));
    m_plugin.SetSimulation(info.isSimulation);
}

Ts::AccountEntry CPluginLink::EntryOf(Account account) const
{
    const CSecret password = m_secretsByUid.With([&](const auto& secrets) {
        const auto own = secrets.find(account.uid);
        const bool isKnown = own != secrets.end() && own->second.passwords.contains(account.accountId);
        return isKnown ? own->second.passwords.at(account.accountId) : CSecret();
    });
    const CString branch = account.accountId.Left(account.accountId.Find('-'));
    return {account.accountId, ToBig5Xml(account.uid),   account.tradeKey, PasswordBytesOf(password), branch,
            account.kind,      ToBig5Xml(account.source)};
}
