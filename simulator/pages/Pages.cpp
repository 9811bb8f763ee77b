/*
 * Turns a request for a named page into the XML text of its answer. Answer decides whether and
 * when a reply leaves, and reshapes it by the tester's habits; in between, Content makes the
 * checks that the page needs and runs it. A refusal is thrown as PageError at any depth and
 * becomes an Error element in Content. The clock leads, the password proofs and the earlier
 * answers outlast a request and are shared by its threads, hence the atomics and the Guarded
 * members.
 */
#include "simulator/pages/Pages.h"

#include "platform/core/Encoding.h"
#include "protocol/envelope/EncryptEngine.h"
#include "simulator/login/Line.h"
#include "simulator/login/LoginService.h"
#include "simulator/login/Secrets.h"
#include "simulator/pages/Markup.h"
#include "simulator/settings/Habits.h"

namespace Pages {
namespace {

constexpr int mostSkewSecs = 5 * 60;

const PageError badToken{"SIM401", "要求的驗證碼或時間不正確"};
const PageError badPassword{"SIM403", "密碼錯誤"};

// True when `timestamp`, written "yyyymmddhhmm-ss", is at most mostSkewSecs away from `now`.
bool IsNear(cstr timestamp, CTime now)
{
    // Position 12 is the dash and is skipped: "202403150905-30" gives the date 20240315 and the
    // time 905 * 100 + 30 = 90530. The date is tested before a CTime is built from it.
    const int date = ToInt(timestamp.Left(8)), time = ToInt(timestamp.Mid(8, 4)) * 100 + ToInt(timestamp.Mid(13, 2));
    return IsValidDate(date) && std::abs(CTime(date, time) - now) <= mostSkewSecs;
}

std::int64_t UptimeSecs()
{
    // A steady clock does not jump when the machine's time is set. Its starting point doesn't
    // matter, since a lead is always added to a later reading of the same clock.
    const auto uptime = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::seconds>(uptime).count();
}

// Cuts out each part that begins and ends with these texts.
void CutEach(CString& text, std::string_view begin, std::string_view end)
{
    // The search goes on at the same place, because the erasure has moved the following text
    // there.
    for (std::size_t at = 0; (at = text.find(begin, at)) != text.npos;)
        text.erase(at, text.find(end, at + begin.size()) + end.size() - at);
}

}  // namespace

std::string Visit::Account(cstr id) const
{
    if (const Broker::Refusal refusal = broker.Authorize(tradeKey, id); refusal != Broker::Refusal::None)
        throw PageError::Of(refusal);
    return id;
}

std::vector<std::string> Visit::Accounts(Broker::AccountKind kind) const
{
    const std::string user = broker.UserOf(tradeKey).value_or("");
    std::vector<std::string> own;
    for (const Broker::AccountTerms& terms : Broker::accountTerms) {
        if (terms.kind == kind && terms.IsOf(user))
            own.push_back(Account(terms.id));
    }
    return own;
}

std::string Visit::Account(Broker::AccountKind kind) const
{
    const std::vector<std::string> own = Accounts(kind);
    // Without an account of this kind, the empty id goes through the same check, so the broker's
    // refusal is what the client gets to see.
    return own.empty() ? Account("") : own.front();
}

std::optional<CString> CPages::Answer(cstr name, const CForm& form, std::stop_token stop)
{
    // Over a slow connection an order is carried out at once and answered late. A query waits first, and shows the
    // state at the end of its wait.
    const CLine& line = m_sources.line;
    const bool isOrder = FindOrderPage(name) != nullptr;
    if (!isOrder && !line.AwaitAnswer(CLine::Traffic::Query, stop))
        return std::nullopt;
    const bool arrives = line.GetState() == CLine::State::On;
    const CHabits& habits = m_sources.habits;
    // The connection is cut at once, yet the order is still carried out after the delay, so the
    // client can't tell its fate from the answer.
    if (isOrder && arrives && habits.Has(Habit::LateOrders)) {
        CarryOutLater(name, form, std::chrono::milliseconds(habits.Get(Habit::LateOrders)));
        return std::nullopt;
    }
    std::optional<CString> content = arrives ? Content(name, form) : std::nullopt;
    // Content has already run here: the client reads "busy" although the order may stand.
    if (isOrder && content && habits.Has(Habit::Busy))
        content = Element("Error", {{"Code", 9}, {"Msg", "system busy"}});
    if ((isOrder && !line.AwaitAnswer(CLine::Traffic::Order, stop)) || !content)
        return std::nullopt;
    const CTime now = m_sources.now();
    // The lead is stored without the OtherClock offset, which IsFresh adds itself. Storing `told`
    // would count the offset twice.
    ExpectClock(now);
    const CTime told = now + habits.Get(Habit::OtherClock);
    return R"(<?xml version="1.0" encoding="big5"?>)"
           + Element("Result", {{"ServerTime", told.Format("%Y%m%d %H%M%S")}}, AsOthersWrite(*std::move(content)));
}

void CPages::ExpectClock(CTime serverTime)
{
    const std::int64_t lead = serverTime.GetTime() - UptimeSecs(), former = m_toldLead.exchange(lead);
    // Small shifts leave m_formerLead alone. If the market's clock is set from 09:00 to 13:00, the
    // lead grows by 14400 seconds, more than 300, and a request stamped 09:00 still fits the
    // former lead.
    if (std::abs(lead - former) > mostSkewSecs)
        m_formerLead = former;
}

std::optional<CString> CPages::Content(cstr name, const CForm& form)
try {
    if (name == "check")
        return CString();
    if (form.HasZeroByte())
        throw PageError::Malformed();
    if (CTickets::Serves(name, form))
        return m_tickets.Answer(m_sources.broker, form);
    if (name == "eCASignCheck") {
        CheckSignature(form["p0"], form["p1"], form["p2"]);
        return Element("Data", {});
    }
    const CString user = CheckSender(form);
    if (name == "eCAStatusCheck")
        return CertificateStatus(user, form);
    Visit visit{m_sources.broker, form, form["u3"]};
    if (const Page page = FindOrderPage(name)) {
        CheckPassword(user, form);
        // signedText is set only after the signature has been checked, so a page that finds it may
        // rely on it.
        if (m_sources.logins.NeedsCertificate(user)) {
            CheckSignature(user, form["ca1"], form["ca2"]);
            visit.signedText = form["ca2"];
        }
        return page(visit);
    }
    const Page page = FindQueryPage(name);
    if (!page)
        throw PageError::NotOffered();
    std::optional<CString> content = page(visit);
    return content ? std::optional(AsSomeTimeAgo(name, form, std::move(*content))) : std::nullopt;
} catch (const PageError& error) {
    return Element("Error", {{"Code", error.code}, {"Msg", error.text}});
}

void CPages::CarryOutLater(cstr name, const CForm& form, std::chrono::milliseconds delay)
{
    m_late.With([&](auto& threads) {
        // The form is captured by value, since the request ends long before the delay does.
        // Content makes its checks only then, and its answer is dropped.
        threads.emplace_back([this, name, form, delay](std::stop_token stop) {
            std::mutex mutex;
            std::unique_lock lock(mutex);
            const auto isOver = [&] { return stop.stop_requested(); };
            // Nothing notifies this condition; the wait ends by the delay or by a stop request.
            // The mutex guards no data and is there only because wait_for needs a lock. When
            // m_late is destroyed, orders that still wait are dropped.
            if (!std::condition_variable_any().wait_for(lock, stop, delay, isOver))
                Content(name, form);
        });
    });
}

CString CPages::AsOthersWrite(CString content) const
{
    const CHabits& habits = m_sources.habits;
    // The blank before the name keeps the cut from hitting a longer name that ends in the same
    // letters.
    if (habits.Has(Habit::NoCids))
        CutEach(content, " CID=\"", "\"");
    if (habits.Has(Habit::NoFillNumbers))
        CutEach(content, " OMID=\"", "\"");
    if (habits.Has(Habit::NoSteps))
        CutEach(content, "<Detail>", "</Detail>");
    if (habits.Has(Habit::BareRows)) {
        for (const char* name : {"AID", "Source", "StateMsg", "UpdateTime"})
            CutEach(content, fmt::format(" {}=\"", name), "\"");
    }
    // Must come before the Blanks habit, which can put blanks between the number and its closing
    // quote, so that this text would no longer be found.
    if (const int state = habits.Get(Habit::RefusedState))
        content.Replace(fmt::format(" State=\"{}\"", static_cast<int>(Broker::OrderState::Refused)),
                        fmt::format(" State=\"{}\"", state));
    if (habits.Has(Habit::Blanks)) {
        for (std::size_t at = content.find("\" "); at != content.npos; at = content.find("\" ", at + 3)) {
            // Puts two blanks at the end of a value: A="1" B="2" becomes A="1  " B="2". The search
            // then resumes behind the moved quote.
            if (content[at - 1] != '=')  // else the quote opens a text that begins with a blank
                content.insert(at, 2, ' ');
        }
    }
    return content;
}

// Answers a list of orders, fills or holdings as it was some time ago, if a habit asks for that.
CString CPages::AsSomeTimeAgo(cstr name, const CForm& form, CString content)
{
    const bool isOfHoldings = name.Contains("Position"),
               isOfOrders = name.Contains("QueryAll") || name.Contains("Match");
    if (!isOfHoldings && !isOfOrders)
        return content;
    const int secs = m_sources.habits.Get(isOfHoldings ? Habit::LateHoldings : Habit::LateLists);
    return m_earlierAnswers.With([&](auto& earlier) {
        auto& answers = earlier[Join({name, form["u3"], form["p0"]}, " ")];
        answers.emplace_back(m_sources.now(), std::move(content));
        // Drops the front while the next answer is old enough as well. With secs = 10 and answers
        // of seconds 0, 5, 12 and 16, a query at 16 drops 0 and returns that of 5. With none old
        // enough, the oldest one is returned; with secs = 0, the newest.
        while (answers.size() > 1 && answers[1].first + secs <= m_sources.now())
            answers.pop_front();
        return answers.front().second;
    });
}

bool CPages::IsFresh(cstr timestamp) const
{
    const auto fits = [&](std::int64_t lead) {
        // Uptime plus lead is what the client's own clock shows by now, as it was told the time
        // with the same offset.
        return IsNear(timestamp, CTime(UptimeSecs() + lead + m_sources.habits.Get(Habit::OtherClock)));
    };
    return fits(m_toldLead) || fits(m_formerLead);
}

// Returns the user who has sent the request, or throws PageError. Names are compared in the encoding in which they were
// sent, since not every name can be decoded again.
CString CPages::CheckSender(const CForm& form) const
{
    const CString names = ToBig5Xml(form["u0"]), timestamp = form["t0"];
    if (!IsFresh(timestamp) || !SecretsMatch(form["t1"], Ts::CEncryptEngine::Get().MakeRequestToken(names, timestamp)))
        throw badToken;

    const std::optional<std::string> user = m_sources.broker.UserOf(form["u3"]);
    const std::vector<CString> named = Split(names, ',');
    // A request may repeat the name, parted by commas, but each one must be the user that the
    // trade key belongs to. An empty list needs its own test, as its count of 0 would equal its
    // size.
    if (!user || named.empty() || std::ranges::count(named, ToBig5Xml(*user)) != std::ssize(named))
        throw PageError::Of(Broker::Refusal::NotLoggedIn);
    return *user;
}

void CPages::CheckSignature(cstr user, cstr signature, cstr text) const
{
    if (const CString complaint = m_sources.logins.Authority().Check(user, signature, text, m_sources.now());
        !complaint.empty())
        throw PageError::BadSignature(complaint);
}

// Returns whether the user's valid certificate has signed the text in the request.
CString CPages::CertificateStatus(cstr user, const CForm& form) const
{
    const CString complaint = m_sources.logins.Authority().Check(user, form["ca1"], form["ca2"], m_sources.now());
    return Element("Data", {}, Element("CA", {{"Type", "PKCS7"}, {"Valid", complaint.empty()}, {"Msg", complaint}}));
}

// Throws badPassword if the password is wrong. The client sends it in Big5, or in UTF-8 if Big5 lacks one of its
// characters.
void CPages::CheckPassword(cstr user, const CForm& form)
{
    const Ts::CEncryptEngine& engine = Ts::CEncryptEngine::Get();
    const CLoginService& logins = m_sources.logins;
    // The count of password changes is part of the digest, so a proof from before a change no
    // longer matches.
    const CString proof =
        engine.Sha1Base64(fmt::format("{} {} {}", logins.PasswordChangeCount(), form["u3"], form["u4"]));
    if (m_proofs.With([&](auto& proofs) { return SecretsMatch(proofs[user], proof); }))
        return;

    const CString bytes = engine.DecipherWithSalt(form["u4"]), asBig5 = FromBig5(bytes);
    // If both readings are the same text, as for plain ASCII, the slow check is not made twice. It
    // runs outside the lock on m_proofs, so other users needn't wait for it.
    if (!logins.IsPasswordRight({user, asBig5}) && (bytes == asBig5 || !logins.IsPasswordRight({user, bytes})))
        throw badPassword;
    m_proofs.With([&](auto& proofs) { proofs[user] = proof; });
}

}  // namespace Pages
