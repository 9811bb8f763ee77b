#include "modules/trade/TradeObject.h"

#include "platform/core/Guarded.h"

#include <utility>

namespace {

struct ServiceDates {
    std::map<std::pair<int, int>, VELS_TDATE> dates;            // trading dates, by TDateKind and sub-key
    std::map<int, std::map<CString, int, LessNoCase>> subKeys;  // products with own dates: their sub-keys, by TDateKind
    std::map<int, int> sessions;                                // the number of the trading session for each sub-key
};

struct TradeObject {
    NyT_CLIENT_INFO client;
    CTime serverTime;
    std::map<CString, ServiceDates> services;
    std::optional<NyT_LAST_ERROR> lastError;
};

Guarded<TradeObject>& TheObject()
{
    static Guarded<TradeObject> object;
    return object;
}

template <class Map>
int NumberIn(const Map& numbers, const typename Map::key_type& key)
{
    const auto found = numbers.find(key);
    return found != numbers.end() ? found->second : 0;
}

}  // namespace

BOOL NyTInit(cstr programId)
{
    TheObject().With([&](TradeObject& object) { object = {{programId}}; });
    return !programId.empty();
}

void NyTSetVersionNum(cstr version)
{
    TheObject().With([&](TradeObject& object) { object.client.version = version; });
}

BOOL NyTInitData(cstr applicationId)
{
    return TheObject().With([&](TradeObject& object) {
        object.client.applicationId = applicationId;
        return !object.client.programId.empty();
    });
}

void NyTSetExecOrderType(int type)
{
    TheObject().With([&](TradeObject& object) { object.client.execOrderType = type; });
}

void NyTSetAuth(cstr dataKey)
{
    TheObject().With([&](TradeObject& object) { object.client.dataKey = dataKey; });
}

NyT_CLIENT_INFO NyTGetClientInfo()
{
    return TheObject().With([](const TradeObject& object) { return object.client; });
}

void NyTFini()
{
    TheObject().With([](TradeObject& object) { object = {}; });
}

void NyTSetServerTime(int date, int hhmmss)
{
    TheObject().With(
        [&](TradeObject& object) { object.serverTime = IsValidDate(date) ? CTime(date, hhmmss) : CTime(); });
}

BOOL NyTSetTDate(cstr tsid, int dateKind, const VELS_TDATE& date)
{
    if (date.date == CTime())
        return FALSE;
    TheObject().With([&](TradeObject& object) { object.services[tsid].dates[{dateKind, date.subKey}] = date; });
    return TRUE;
}

void NyTSetID2SubTT(cstr tsid, cstr id, int dateKind, int subKey)
{
    TheObject().With([&](TradeObject& object) { object.services[tsid].subKeys[dateKind][id] = subKey; });
}

void NyTSetSubTT2Session(cstr tsid, int subKey, int session)
{
    TheObject().With([&](TradeObject& object) { object.services[tsid].sessions[subKey] = session; });
}

void NyTTDateClearSubTTMap(cstr tsid)
{
    TheObject().With([&](TradeObject& object) {
        object.services[tsid].subKeys.clear();
        object.services[tsid].sessions.clear();
    });
}

std::optional<NyT_TDATE> NyTGetTDate(cstr tsid, int dateKind, cstr id)
{
    return TheObject().With([&](TradeObject& object) -> std::optional<NyT_TDATE> {
        ServiceDates& service = object.services[tsid];
        const int subKey = NumberIn(service.subKeys[dateKind], id);
        const auto found = service.dates.find({dateKind, subKey});
        if (found == service.dates.end())
            return std::nullopt;
        const VELS_TDATE& known = found->second;
        return NyT_TDATE{known.date.GetDate(), known.dateNext.GetDate(), NumberIn(service.sessions, subKey),
                         known.timeNext != CTime() && object.serverTime >= known.timeNext};
    });
}

std::optional<NyT_LAST_ERROR> NyTGetLastError()
{
    return TheObject().With([](const TradeObject& object) { return object.lastError; });
}

void NyTSetLastError(std::optional<NyT_LAST_ERROR> error)
{
    TheObject().With([&](TradeObject& object) { object.lastError = std::move(error); });
}
