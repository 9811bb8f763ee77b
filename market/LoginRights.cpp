#include "market/LoginRights.h"

#include "modules/lists/SymbolTableMgr.h"
#include "modules/login/LoginInfo.h"

void CLoginRights::Load()
{
    const std::vector<int> granted = ParseExchangeList(VELSGetUserInfo(LoginItem::Exchanges));
    m_exchanges = {granted.begin(), granted.end()};
    for (const LoginRight& right : VELSGetLoginInfoAuth(RightKind::Exchange)) {
        if (!right.isInForce)
            m_exchanges.erase(ToInt(right.id));
    }
}

bool CLoginRights::IsAnyExchAuthorized(cstr suffixes) const
{
    return std::ranges::any_of(Split(suffixes, ','),
                               [&](cstr suffix) { return IsExchAuthorized(CSymbolTableMgr::FindExchNumber(suffix)); });
}
