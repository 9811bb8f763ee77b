#include "services/trade/TradeDates.h"

#include "modules/log/Log.h"
#include "modules/trade/TradeObject.h"

#include <random>

namespace {

constexpr int LONGEST_RETRY_SECS = 60;

VELS_TDATE ToModuleDate(const NyTP_TDATE_RECORD& record)
{
    return {CTime(record.date, 0),    0, CTime(record.dateLast, 0), record.subKey, record.timeNext,
            CTime(record.dateNext, 0)};
}

// Returns how many seconds to wait before the broker is asked again. The number is random, so that not all clients ask
// at the same time.
int SecondsUntilRetry()
{
    return 1 + static_cast<int>(std::random_device()() % LONGEST_RETRY_SECS);
}

template <class Record>
Record WithEnd(Record record, CTime now)
{
    if (record.timeNext == CTime())
        record.timeNext = now + SecondsUntilRetry();
    return record;
}

}  // namespace

void CTradeDates::Take(const ITSResultTDate& answer, CTime now)
{
    for (const NyTP_ACCTDATE_RECORD& record : answer.accountDates) {
        if (IsValidDate(record.date))
            m_accountDates[record.accountKind] = WithEnd(record, now);
        else
            MainLog().Error("CTradeSvcVelc2::SetAccTDate() date is invalid.date={}", record.date);
    }
    for (const NyTP_TDATE_RECORD& record : answer.dates) {
        if (!IsValidDate(record.date) || !IsValidDate(record.dateNext) || !IsValidDate(record.dateLast)) {
            MainLog().Error("CTradeSvcVelc2::SetTDate() date/dateNext/dateLast is invalid.date={} dateNext={} "
                            "dateLast={}",
                            record.date, record.dateNext, record.dateLast);
            continue;
        }
        const NyTP_TDATE_RECORD& kept = m_dates[{record.kind, record.subKey}] = WithEnd(record, now);
        NyTSetTDate(m_tsid, kept.kind, ToModuleDate(kept));
    }
    Publish();
}

void CTradeDates::Clear()
{
    m_dates.clear();
    m_accountDates.clear();
}

std::set<int> CTradeDates::RollOver(CTime now)
{
    std::set<int> accountKinds;
    const auto hasEnded = [&](auto& record) {
        if (record.timeNext > now)
            return false;
        accountKinds.insert(record.accountKind);
        record.timeNext = now + SecondsUntilRetry();
        return true;
    };
    for (auto& [key, record] : m_dates) {
        if (!hasEnded(record))
            continue;
        MainLog().Info("CTradeSvcVelc2::CheckNextTDate(): NextAdjust Expire: Type={}", record.kind);
        record.date = std::max(record.date, record.dateNext);
        VELS_TDATE begun = ToModuleDate(record);
        begun.timeNext = {};  // unknown until the broker sends it
        NyTSetTDate(m_tsid, record.kind, begun);
    }
    for (auto& [accountKind, record] : m_accountDates) {
        if (hasEnded(record))
            MainLog().Info("CTradeSvcVelc2::CheckNextAccTDate(): NextAdjust Expire: AccType={}", accountKind);
    }
    return accountKinds;
}

// Passes the trading dates of all kinds of account to the trade module, which forgets those that it had before.
void CTradeDates::Publish() const
{
    NyTTDateClearSubTTMap(m_tsid);
    for (const auto& [key, record] : m_dates) {
        for (cstr id : record.ids)
            NyTSetID2SubTT(m_tsid, id, record.kind, record.subKey);
    }
    for (const auto& [accountKind, record] : m_accountDates) {
        for (const int subKey : record.subKeys)
            NyTSetSubTT2Session(m_tsid, subKey, record.session);
    }
}
