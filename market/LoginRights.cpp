#include "market/LoginRights.h"

#include "modules/lists/SymbolTableMgr.h"
#include "modules/login/LoginInfo.h"
#include "modules/xml/XmlDoc.h"

namespace {

CLoginRights::SourceNames ReadSources(pugi::xml_node market)
{
    CLoginRights::SourceNames names;
    for (const pugi::xml_node source : market.children()) {
        if (source.attribute("TradeID") && source.attribute("TradeName"))
            names[source.attribute("TradeID").value()] = source.attribute("TradeName").value();
    }
    return names;
}

}  // namespace

void CLoginRights::Load()
{
    const std::vector<int> granted = ParseExchangeList(VELSGetUserInfo(LoginItem::Exchanges));
    m_exchanges = {granted.begin(), granted.end()};
    for (const LoginRight& right : VELSGetLoginInfoAuth(RightKind::Exchange)) {
        if (!right.isInForce)
            m_exchanges.erase(ToInt(right.id));
    }

    CXmlDoc document;
    m_sources = {};
    if (document.LoadString(VELSGetUserInfo(LoginItem::BrokerValue, "Source")))
        m_sources = {ReadSources(document.GetRoot().child("Stock")), ReadSources(document.GetRoot().child("Future"))};
}

bool CLoginRights::IsAnyExchAuthorized(cstr suffixes) const
{
    return std::ranges::any_of(Split(suffixes, ','),
                               [&](cstr suffix) { return IsExchAuthorized(CSymbolTableMgr::FindExchNumber(suffix)); });
}

std::optional<CString> CLoginRights::GetSourceName(Market market, cstr tradeId) const
{
    const SourceNames& names = GetSourceEntries(market);
    const auto found = names.find(tradeId);
    return found == names.end() ? std::nullopt : std::optional(found->second);
}
