#include "market/SalesAuth.h"

#include "modules/login/LoginInfo.h"
#include "modules/router/Router.h"

namespace {

constexpr int ID_DIGITS = 7;

CString KeyOf(cstr id)
{
    const int number = id.GetLength() < ID_DIGITS ? ParseNumber<int>(id).value_or(0) : 0;
    return number == 0 ? id : CString(fmt::format("{:0{}}", number, ID_DIGITS));
}

}  // namespace

void CSalesAuth::LoadFromLogin()
{
    Load(Split(VELSGetTORInfo().salesIds, ',', EmptyParts::Skip));
}

void CSalesAuth::LoadFromRouter()
{
    Load(TORGetSalesAuth());
}

void CSalesAuth::Load(const std::optional<std::vector<CString>>& ids)
{
    m_isRefused = !ids;
    m_ids.clear();
    for (cstr id : ids.value_or(std::vector<CString>()))
        m_ids.insert(KeyOf(id));
}

bool CSalesAuth::IsSalesAuthorized(cstr id) const
{
    return !m_isRefused && (m_ids.empty() || m_ids.contains(KeyOf(id)));
}

CString CSalesAuth::GetSalesAuthText() const
{
    return Join({m_ids.begin(), m_ids.end()}, ",");
}

CString GetTORBrokerInfo(int code)
{
    const TORInfo router = VELSGetTORInfo();
    if (code == 0)
        return router.brokerId;
    const auto entry = std::ranges::find(router.entries, code, &TORInfo::Entry::code);
    return entry == router.entries.end() ? CString() : entry->name;
}
