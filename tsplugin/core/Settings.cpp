#include "tsplugin/core/Settings.h"

#include <pugixml.hpp>

namespace Ts {
namespace {

template <class Value>
struct Element {
    const char* name;
    Value Settings::*member;
    // the setting that is copied if the element is missing, as StockServer is for StockServerForTrade; null: the old
    // value stays
    Value Settings::*whenAbsent = nullptr;
};

constexpr Element<CString> texts[] = {
    {"StockServer", &Settings::StockServer},
    {"StockServerForTrade", &Settings::StockServerForTrade, &Settings::StockServer},
    {"StockServerSim", &Settings::StockServerSim},
    {"StockServerSimForTrade", &Settings::StockServerSimForTrade, &Settings::StockServerSim},
    {"HKStockServer", &Settings::HKStockServer},
    {"HKStockServerForTrade", &Settings::HKStockServerForTrade, &Settings::HKStockServer},
    {"EncryptMethod", &Settings::EncryptMethod},
    {"VELSEncryptMethod", &Settings::VELSEncryptMethod},
    {"LogFolder", &Settings::LogFolder},
};

constexpr Element<int> numbers[] = {
    {"StockTradeCheckPeriod", &Settings::StockTradeCheckPeriod},
    {"HKStockTradeCheckPeriod", &Settings::HKStockTradeCheckPeriod},
    {"StockPwdLevel", &Settings::StockPwdLevel},
    {"FuturePwdLevel", &Settings::FuturePwdLevel},
    {"HKPwdLevel", &Settings::HKPwdLevel},
    {"Encrypt", &Settings::Encrypt},
    {"SocketEncrypt", &Settings::SocketEncrypt},
    {"VELSEncrypt", &Settings::VELSEncrypt},
    {"SocketOrder", &Settings::SocketOrder},
    {"LogLevel", &Settings::LogLevel},
    {"StockOrderExpireTime", &Settings::StockOrderExpireTime},
    {"FutureOrderExpireTime", &Settings::FutureOrderExpireTime},
    {"StockResetTime", &Settings::StockResetTime},
    {"FutureResetTime", &Settings::FutureResetTime},
    {"HttpTimeout", &Settings::HttpTimeout},
    {"TradeHttpTimeout", &Settings::TradeHttpTimeout, &Settings::HttpTimeout},
    {"MultiTradeHttpTimeout", &Settings::MultiTradeHttpTimeout, &Settings::HttpTimeout},
    {"SocketTimeout", &Settings::SocketTimeout},
    {"TradeSocketTimeout", &Settings::TradeSocketTimeout, &Settings::SocketTimeout},
    {"MultiTradeSocketTimeout", &Settings::MultiTradeSocketTimeout, &Settings::SocketTimeout},
};

void Take(cstr text, CString& value)
{
    value = text;
}

// Reads a number without a sign. An empty text counts as 0; after any other text `value` stays as it is.
void Take(cstr text, int& value)
{
    if (!text.starts_with('-'))
        value = text.empty() ? 0 : ParseNumber<int>(text).value_or(value);
}

void ReadElements(Settings& settings, pugi::xml_node root, const auto& elements)
{
    for (const auto& [name, member, whenAbsent] : elements) {
        if (const pugi::xml_node element = root.child(name))
            Take(Trimmed(element.text().get()), settings.*member);
        else if (whenAbsent)
            settings.*member = settings.*whenAbsent;
    }
}

bool IsClockTime(int hhmm)
{
    return hhmm / 100 < 24 && hhmm % 100 < 60;
}

}  // namespace

void CServerClock::Learn(cstr serverTime, Moment asked)
{
    CString digits = serverTime;
    std::erase_if(digits, [](unsigned char letter) { return !std::isdigit(letter); });
    const int date = ToInt(digits.Left(8)), time = ToInt(digits.Mid(8, 6));
    if (digits.size() < 14 || !IsValidDate(date))
        return;
    constexpr int rounding = 1;
    const std::int64_t made = CTime(date, time).GetTime();
    m_lead = std::clamp(m_lead, made - SecondsOf(Uptime()) - rounding, made - SecondsOf(asked) + rounding);
}

bool Settings::Read(cstr initData)
{
    pugi::xml_document document;
    if (!document.load_string(initData.c_str()))
        return false;
    Settings read = *this;
    ReadElements(read, document.child("TSInitData"), texts);
    ReadElements(read, document.child("TSInitData"), numbers);
    if (!IsClockTime(read.StockResetTime) || !IsClockTime(read.FutureResetTime))
        return false;
    *this = std::move(read);
    return true;
}

cstr Settings::ServerOf(bool isSubBrokerage, bool isTrade) const
{
    if (isSubBrokerage)
        return isTrade ? HKStockServerForTrade : HKStockServer;
    if (isSimulation)
        return isTrade ? StockServerSimForTrade : StockServerSim;
    return isTrade ? StockServerForTrade : StockServer;
}

}  // namespace Ts
