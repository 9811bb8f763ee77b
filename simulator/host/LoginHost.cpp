#include "simulator/host/LoginHost.h"

#include "simulator/control/ServiceContext.h"

#include <json/value.h>

namespace {

constexpr int mostCases = 1'000'000;
constexpr int mostCertificateDays = 3650;
constexpr int longestDelayMs = 600'000;

Credentials DemoUserOf(CEmbeddedSettings& settings)
{
    return {settings.Text("DemoUser", "demo"), settings.Text("DemoPassword", "demo1234")};
}

}  // namespace

CLoginHost::CLoginHost(ServiceContext& context)
    : m_context(context)
    , m_service(context.folder / "users", DemoUserOf(context.settings))
{
    AddLoginCommands();
    AddLineCommands();
}

LoginVerdict CLoginHost::LogIn(const Credentials& credentials, std::stop_token stop)
{
    if (!m_line.AwaitAnswer(CLine::Traffic::Login, stop))
        return {LoginCode::NetworkError, "網路錯誤"};
    LoginVerdict verdict = m_service.Check(credentials);
    if (verdict.code == LoginCode::Accepted)
        m_context.clock.ForbidRewind();
    else if (verdict.code == LoginCode::UpdateRequired)
        m_hasDemandedUpdate = true;
    return verdict;
}

void CLoginHost::AddLoginCommands()
{
    CCommands& commands = m_context.commands;
    commands.Add("login", [this](const CCommandArguments& arguments) {
        const auto code = arguments.Integer(0, 0, 998);
        const auto count = arguments.Count() == 1 ? 1 : arguments.Integer(1, 0, mostCases);
        if (!code || !count || arguments.Count() > 2)
            return CommandAnswer::Error("usage: login CODE [N]");
        m_service.ForceResult(*code, *count);
        return CommandAnswer::Ok();
    });
    commands.AddPlain("duplicate", [this] {
        return m_service.LogInElsewhere() > 0 ? CommandAnswer::Ok() : CommandAnswer::Error("nobody is logged in");
    });
    commands.Add("maintenance", [this](const CCommandArguments& arguments) {
        const auto on = arguments.Integer(0, 0, 1);
        if (!on || (*on == 0 && arguments.Count() > 1))
            return CommandAnswer::Error("usage: maintenance 1 TEXT, maintenance 0");
        m_service.SetMaintenance(*on ? std::optional<CString>(arguments.Rest(1)) : std::nullopt);
        return CommandAnswer::Ok();
    });
    commands.Add("cert days", [this](const CCommandArguments& arguments) {
        const auto days = arguments.Integer(0, -mostCertificateDays, mostCertificateDays);
        if (!days || arguments.Count() > 1)
            return CommandAnswer::Error("usage: cert days N");
        m_service.Authority().SetLifeOfNext(*days);
        return CommandAnswer::Ok();
    });
    commands.AddState([this](Json::Value& state) {
        Json::Value& users = state["users"] = Json::arrayValue;
        for (cstr user : m_service.Users())
            users.append(user);
    });
}

void CLoginHost::AddLineCommands()
{
    using enum CLine::State;
    using enum CLine::Traffic;
    static constexpr std::pair<CLine::State, const char*> states[] = {{On, "on"}, {Off, "off"}, {Silent, "silent"}};
    static constexpr std::pair<CLine::Traffic, const char*> traffics[] = {
        {Login, "login"}, {Query, "query"}, {Order, "order"}};

    for (const auto& [state, word] : states) {
        m_context.commands.AddPlain(std::string("line ") + word, [this, state] {
            m_line.SetState(state);
            return CommandAnswer::Ok();
        });
    }
    for (const auto& [traffic, word] : traffics) {
        m_context.commands.Add(std::string("delay ") + word, [this, traffic](const CCommandArguments& arguments) {
            const auto milliseconds = arguments.Integer(0, 0, longestDelayMs);
            if (!milliseconds || arguments.Count() > 1)
                return CommandAnswer::Error("usage: delay login/query/order MS");
            m_line.SetDelay(traffic, std::chrono::milliseconds(*milliseconds));
            return CommandAnswer::Ok();
        });
    }
    m_context.commands.AddState(
        [this](Json::Value& state) { state["tradeLine"] = states[static_cast<int>(m_line.GetState())].second; });
}
