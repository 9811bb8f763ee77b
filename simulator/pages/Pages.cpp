#include "simulator/pages/Pages.h"

#include "platform/core/Encoding.h"
#include "simulator/login/Line.h"
#include "simulator/login/LoginService.h"
#include "simulator/login/Secrets.h"
#include "simulator/pages/Markup.h"
#include "tsplugin/protocol/EncryptEngine.h"

namespace Pages {
namespace {

constexpr int mostSkewSecs = 5 * 60;

const PageError badToken{"SIM401", "要求的驗證碼或時間不正確"};
const PageError badPassword{"SIM403", "密碼錯誤"};

// "yyyymmddhhmm-ss"
bool IsNear(cstr timestamp, CTime now)
{
    const int date = ToInt(timestamp.Left(8)), time = ToInt(timestamp.Mid(8, 4)) * 100 + ToInt(timestamp.Mid(13, 2));
    return IsValidDate(date) && std::abs(CTime(date, time) - now) <= mostSkewSecs;
}

}  // namespace

std::string Visit::Account(cstr id) const
{
    if (const Broker::Refusal refusal = broker.Authorize(tradeKey, id); refusal != Broker::Refusal::None)
        throw PageError::Of(refusal);
    return id;
}

std::string Visit::Account(Broker::AccountKind kind) const
{
    return Account(std::ranges::find(Broker::accountTerms, kind, &Broker::AccountTerms::kind)->id);
}

std::optional<CString> CPages::Answer(cstr name, const CForm& form, std::stop_token stop)
{
    // A slow order is carried out at once and answered late; a slow query shows the state at its end.
    const CLine& line = m_sources.line;
    const bool isOrder = FindOrderPage(name) != nullptr;
    if (!isOrder && !line.AwaitAnswer(CLine::Traffic::Query, stop))
        return std::nullopt;
    const bool arrives = line.GetState() == CLine::State::On;
    const std::optional<CString> content = arrives ? Content(name, form) : std::nullopt;
    if ((isOrder && !line.AwaitAnswer(CLine::Traffic::Order, stop)) || !content)
        return std::nullopt;
    return R"(<?xml version="1.0" encoding="big5"?>)"
           + Element("Result", {{"ServerTime", m_sources.now().Format("%Y%m%d %H%M%S")}}, *content);
}

std::optional<CString> CPages::Content(cstr name, const CForm& form)
try {
    if (name == "check")
        return CString();
    if (form.HasZeroByte())
        throw PageError::Malformed();
    CheckSender(form);
    const Visit visit{m_sources.broker, form, form["u3"]};
    if (const Page page = FindOrderPage(name)) {
        CheckPassword(form);
        return page(visit);
    }
    const Page page = FindQueryPage(name);
    return page ? page(visit) : throw PageError::NotOffered();
} catch (const PageError& error) {
    return Element("Error", {{"Code", error.code}, {"Msg", error.text}});
}

void CPages::CheckSender(const CForm& form) const
{
    // The market's clock can stand still or race, so a client may go by the machine's instead.
    const CString timestamp = form["t0"];
    const bool isFresh = IsNear(timestamp, m_sources.now()) || IsNear(timestamp, CTime::GetCurrentTime());
    if (!isFresh
        || !SecretsMatch(form["t1"], Ts::CEncryptEngine::Get().MakeRequestToken(ToBig5Xml(form["u0"]), timestamp)))
        throw badToken;

    const std::optional<std::string> user = m_sources.broker.UserOf(form["u3"]);
    const std::vector<CString> named = Split(form["u0"], ',');
    if (!user || named.empty() || std::ranges::count(named, *user) != std::ssize(named))
        throw PageError::Of(Broker::Refusal::NotLoggedIn);
}

void CPages::CheckPassword(const CForm& form)
{
    const Ts::CEncryptEngine& engine = Ts::CEncryptEngine::Get();
    const CString user = Split(form["u0"], ',').front(), proof = engine.Sha1Base64(form["u3"] + form["u4"]);
    if (m_proofs.With([&](auto& proofs) { return SecretsMatch(proofs[user], proof); }))
        return;
    if (!m_sources.logins.IsPasswordRight({user, FromBig5(engine.DecipherWithSalt(form["u4"]))}))
        throw badPassword;
    m_proofs.With([&](auto& proofs) { proofs[user] = proof; });
}

}  // namespace Pages
