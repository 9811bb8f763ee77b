#include "simulator/host/EmbeddedLogin.h"

#include "platform/core/Guarded.h"
#include "protocol/feed/QuoteFeed.h"
#include "simulator/content/ContentServer.h"
#include "simulator/content/downloads/DownloadShelf.h"
#include "simulator/history/LateDay.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/host/LoginHost.h"
#include "simulator/login/Secrets.h"

namespace {

constexpr const char* localHost = "127.0.0.1";
constexpr const char* groupName = "模擬";
constexpr const char* secondGroupName =
    "模擬備援";  // name of the second group of servers, to which the client can switch

LoginGrant GrantForEveryone(CEmbeddedServices& services)
{
    LoginGrant grant;
    grant.servers = {localHost, localHost, localHost, localHost, 1};
    grant.servers.html = services.ContentServer().Host();
    if (services.Context().habits.Has(Habit::ContentElsewhere))
        grant.servers.html = "content.invalid";
    grant.groupServers = {{"1", grant.servers}, {"2", grant.servers}};
    grant.groupServers["2"].push = grant.groupServers["2"].pull = SECOND_GROUP_HOST;
    grant.values = {{"DataSet", "TarnC"}, {"RTVer", "0"},    {"Features", "HVM02"},
                    {"UIFunc", "RTSORT"}, {"MultiUID", "5"}, {"MsgWebUrl", "http://[PELM.HTMLSERVER]/messages"}};
    grant.values["NewsEmbedAPI"] =
        R"({"NewsEmbed":"http://[PELM.HTMLSERVER]/news","TokenAPI":"[PELM.NEWSEMBED]/token?ap=%s",)"
        R"("TranferWeb":"[PELM.NEWSEMBED]/today?t=%s"})";
    grant.items = {
        {{LoginItem::DetectSeconds, ""}, "30"},
        {{LoginItem::ServerGroupId, ""}, "1"},
        {{LoginItem::AllServerGroupIds, ""}, "1,2"},
        {{LoginItem::ServerGroupName, ""}, groupName},
        {{LoginItem::AllServerGroupNames, ""}, CString(groupName) + "," + secondGroupName},
    };
    return grant;
}

LoginRight RightTo(cstr id)
{
    return {id, "20240102", "20991231", true};
}

CString IdsOf(const std::vector<LoginRight>& rights)
{
    std::vector<CString> ids;
    for (const LoginRight& right : rights)
        ids.push_back(right.id);
    return Join(ids, ",");
}

// Gives the user rights that the client has to announce: one exchange ends in two hours, the other ended two hours ago.
void AddNotices(LoginGrant& grant, CTime now)
{
    constexpr int soon = 2 * 3600;
    const std::pair<int, CTime> ends[] = {{Exchange::HongKong, now + soon}, {Exchange::UnitedStates, now + -soon}};
    for (const auto& [exchange, end] : ends) {
        for (LoginRight& right : grant.rights[RightKind::Exchange]) {
            if (right.id == std::to_string(exchange)) {
                right.endDate = end.Format("%Y%m%d%H%M");
                right.exchangeTitle = end > now ? "試用至" + end.Format("%H:%M") : "試用已到期";
            }
        }
    }
    grant.items[{LoginItem::Products, ""}] = fmt::format(
        R"(<ECCenter><Exch><Item ID="HK" IDList="{}" Display="港股即時報價" Cost="300;900" SubDisplay="月租;季租"/>)"
        R"(<Item ID="US" IDList="{}" Display="美股報價" Cost="200"/></Exch></ECCenter>)",
        static_cast<int>(Exchange::HongKong), static_cast<int>(Exchange::UnitedStates));
    grant.values["Notice"] = "http://[PELM.HTMLSERVER]/notices";
    grant.values["NoticeCookie"] = "1";
    grant.values["Birthday"] = "Y";
    grant.values.erase("MsgWebUrl");
}

void DelayHongKong(LoginGrant& grant)
{
    const CString exchange = std::to_string(Exchange::HongKong);
    const CString lateFeed = "67";
    for (LoginRight& right : grant.rights[RightKind::Exchange]) {
        if (right.id == exchange) {
            right.substitute = lateFeed;
            right.exchangeTitle = fmt::format("延遲{}分鐘", LATE_MINUTES);
        }
    }
    grant.items[{LoginItem::SubstituteExchange, exchange}] = lateFeed;
}

// Leaves out what the broker's record has, too.
void LeaveOutItems(LoginGrant& grant)
{
    using namespace LoginItem;
    for (const int item : {Exchanges, NewsProviders, Applications, DefaultExchanges, PushExchanges, RightsChangedAt,
                           MessageSequence, FullUserId})
        grant.items.erase({item, ""});
    grant.rights.clear();
    grant.servers = {};
}

class CEmbeddedLoginServer : public ILoginServer {
public:
    explicit CEmbeddedLoginServer(std::shared_ptr<CEmbeddedServices> services)
        : m_services(std::move(services))
    {
    }

    ~CEmbeddedLoginServer() override { CEmbeddedLoginServer::LogOut(); }

    LoginServerEntry Describe() const override { return {groupName, localHost, "velssvr"}; }
    LoginGrant GrantBeforeLogin() const override { return GrantForEveryone(*m_services); }
    CTime Now() const override { return m_services->Context().clock.Now(); }

    std::optional<DemoLogin> Demo() const override
    {
        const auto hint = Service().DemoHint();
        return hint ? std::optional(DemoLogin{hint->user, hint->password.c_str()}) : std::nullopt;
    }

    LoginAnswer LogIn(cstr user, cstr password, cstr applicationId, EndHandler onEnd, std::stop_token stop) override
    {
        const LoginVerdict verdict = m_services->Login().LogIn({user, password}, stop);
        if (verdict.code == LoginCode::WrongUserOrPassword && !verdict.isLocked)
            return {verdict.code};  // sends no text, because the client has its own for a wrong password
        if (verdict.code != LoginCode::Accepted)
            return {verdict.code, verdict.text};

        const CString key = Service().OpenSession(user, [onEnd](SessionEnd why, cstr text) {
            if (why == SessionEnd::Duplicate)
                onEnd(VelsNotify::DuplicateUser, 0, text);
            else if (why == SessionEnd::KeyWrong)
                onEnd(VelsNotify::KeyWrong, 0, text);
            else
                onEnd(VelsNotify::Connection, VelsResult::Maintenance, text);
        });
        m_session.Exchange({user, key});
        m_services->Downloads().SetListener([onEnd](int type) { onEnd(type, 0, {}); });
        LoginGrant grant = EmbeddedGrantOf(*m_services, verdict.user, applicationId);
        if (m_services->Context().habits.Has(Habit::FewItems))
            LeaveOutItems(grant);
        grant.items[{LoginItem::DataKey, ""}] = key;  // the quote service admits only clients with this key
        return {VelsResult::Accepted, {}, std::move(grant), verdict.user.mustChangePassword};
    }

    void LogOut() override
    {
        m_services->Downloads().SetListener({});
        Service().CloseSession(m_session.Exchange({}).key);
    }

    Result<> ChangePassword(cstr newPassword) override
    {
        const Session session = m_session.Get();
        return Service().HasSession(session.key) ? Service().ChangePassword(session.user, newPassword) : Error();
    }

    std::vector<UpdateGroup> Versions() const override
    {
        if (m_services->Login().HasDemandedUpdate())
            m_services->Downloads().OfferForcedUpdate();
        return m_services->Downloads().Versions(ContentHost());
    }

    std::vector<UpdateGroup> Configurations() const override
    {
        return m_services->Downloads().Configurations(ContentHost());
    }

    std::string FileKey() const override { return m_services->Downloads().PublicKey(); }

    std::vector<UpdateGroup> SystemMessages(int afterSequence) const override
    {
        return m_services->Downloads().SystemMessages(ContentHost(), afterSequence);
    }

private:
    struct Session {
        CString user, key;
    };

    CString ContentHost() const { return m_services->ContentServer().Host(); }
    CLoginService& Service() const { return m_services->Login().Service(); }

    const std::shared_ptr<CEmbeddedServices> m_services;
    Guarded<Session> m_session;
};

}  // namespace

std::shared_ptr<ILoginServer> MakeEmbeddedLoginServer(std::shared_ptr<CEmbeddedServices> services)
{
    return std::make_shared<CEmbeddedLoginServer>(std::move(services));
}

LoginGrant EmbeddedGrantOf(CEmbeddedServices& services, const LoginUser& user, cstr applicationId)
{
    LoginGrant grant = GrantForEveryone(services);
    for (const ExchangeInfo& exchange : services.Feed().Exchanges()) {
        LoginRight& right = grant.rights[RightKind::Exchange].emplace_back(RightTo(std::to_string(exchange.number)));
        // The right to US data makes the client offer to install a program, so only some users get it.
        if (exchange.number != Exchange::UnitedStates || user.HasUSRight())
            right.realExchange = right.id;
    }
    for (const NewsProviderInfo& provider : services.Feed().NewsProviders())
        grant.rights[RightKind::News].push_back(RightTo(provider.id));
    grant.rights[RightKind::Application] = {RightTo(applicationId)};

    const CString exchanges = IdsOf(grant.rights[RightKind::Exchange]);
    grant.items.insert({
        {{LoginItem::Exchanges, ""}, exchanges},
        {{LoginItem::DefaultExchanges, ""}, exchanges},
        {{LoginItem::PushExchanges, ""}, exchanges},
        {{LoginItem::NewsProviders, ""}, IdsOf(grant.rights[RightKind::News])},
        {{LoginItem::Applications, ""}, applicationId},
        {{LoginItem::HelpAddress, applicationId}, "http://[PELM.HTMLSERVER]/help"},
        {{LoginItem::RightsChangedAt, ""}, "20240102-080000"},
        {{LoginItem::DataKey, ""}, RandomKey()},
        {{LoginItem::MessageSequence, ""}, "0"},
        {{LoginItem::FullUserId, ""}, user.name},
        {{LoginItem::UserName, ""}, user.name},
        {{LoginItem::BrokerValue, "Source"},
         R"(<Source><Stock><Item TradeID="SIM0" TradeName="模擬"/></Stock><Future/></Source>)"},
    });
    if (user.HasNotices())
        AddNotices(grant, services.Context().clock.Now());
    if (user.LacksLiveHongKong())
        DelayHongKong(grant);
    if (user.hasOrderRouter) {
        grant.router = {
            "SIM0", user.name, 3, "0000001,1000001", localHost, {{"R1", 1, localHost, 1}, {"R2", 2, localHost, 1}}};
        grant.values["UIFunc"] += ";TOR";
    }
    return grant;
}
