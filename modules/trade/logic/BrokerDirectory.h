#pragma once

#include "modules/trade/TradeProxy.h"
#include "modules/trade/logic/BrokerConfig.h"

// The brokers' trade services, their accounts and their configuration. The derived class CDealMgr adds settings and the
// sending of orders. For the main thread only. An empty `tsid` means the active service. For an unknown service all
// results are empty.
class CBrokerDirectory {
public:
    // The active trade service, and the accounts that are logged in to a service
    BOOL SetActService(int index);
    CString GetActServiceTSID() const { return m_activeTsid; }
    static CString Index2TSID(int index);
    ITSObject* GetTSObject(cstr tsid = {}) const;  // null: unknown service
    int TradeConnState(cstr tsid = {}) const;
    int TradeConnState(int index) const;
    std::vector<AccInfo> GetAccounts(cstr tsid = {}) const;

    // Copies the account with this ID into `account`. `kind` must match, unless it is AccountKind::Any. An empty
    // `source` means an order by hand.
    static BOOL BuildRequestAccInfo(ITSObject* service, NyTP_ACCOUNT_INFO& account, cstr accountId, cstr source = {},
                                    int kind = AccountKind::Any);

    // Facts about a service that are known before any login
    const ITSConfig& GetConfigObject(cstr tsid = {}) const;
    int GetSupportTrade(cstr tsid = {}) const { return GetConfigObject(tsid).supportTrade; }
    int GetAccountSupportTrade(cstr tsid = {}) const;  // what the logged-in accounts can trade
    std::vector<CMarketInfo> GetSupportMarket(cstr tsid = {}) const;
    std::pair<int, int> GetPwdSetting(cstr tsid = {}) const;  // shortest and longest length of a password

    // Settings from the broker's configuration file "brokers/<service id>.xml"
    enum class SimQuestion { IsSimulated = 0, StockPricesCanChange = 1, LogsInAsSimulated = 2 };
    BOOL IsTradeSimType(SimQuestion question) const;
    BOOL IsSupportedTradeSymbolType(cstr tsid, int symbolType) const;
    int GetCreditType() const { return FileOf({}).creditType; }
    const TradeDefaultSetting& GetTradeDefaultSetting(cstr tsid = {}) const { return FileOf(tsid).defaults; }
    TradeBarSetting GetTradeBarSetting(cstr tsid, int dealType) const;
    std::vector<int> GetTradeBarSeq(cstr tsid = {}) const;  // which order bars the mini window offers, in this order
    std::optional<CTradeUnitConverter> GetTradeUnitConverter(cstr product) const;
    // Returns the notice about a stock whose trading is restricted; nullopt for all others.
    std::optional<CString> CheckDisposalStock2(cstr product) const;
    int GetCASetting(cstr tsid = {}) const { return FileOf(tsid).certificateWarningDays; }

    // The broker's names for report codes, programs, currencies and exchanges
    const auto& GetActReportInfoList(cstr tsid = {}) const { return FileOf(tsid).reports; }
    const auto& GetSourceList(cstr tsid = {}) const { return FileOf(tsid).sources; }
    const auto& GetSupportCurrency(cstr tsid = {}) const { return FileOf(tsid).currencies; }
    const auto& GetSupportExchange(cstr tsid = {}) const { return FileOf(tsid).exchanges; }
    const auto& GetBrokerInfo(cstr tsid = {}) const { return FileOf(tsid).info; }
    std::vector<CString> GetMarketMakersOf(cstr product) const;  // codes of the market makers
    CString GetBrokerName(cstr code) const;                      // name of a market maker of emerging stocks

    // Web pages, programs and message channels of the broker
    int GetTradeBarType(cstr tsid = {}) const
    {
        return std::max(FileOf(tsid).tradeBarType, GetConfigObject(tsid).tradeBarType);
    }
    CString GetTradeExe() const { return FileOf({}).tradeExe; }
    CString GetHomeLayout(cstr tsid = {}) const { return FileOf(tsid).homeLayout; }
    std::optional<BrokerMessage> GetHtmlTextMessage(cstr tsid, int number) const;
    std::optional<BrokerMessage> GetFooter(cstr tsid, int number) const;
    CString GetFooterInfo(cstr tsid, int number) const;  // text of the footer
    const auto& GetViewSetting(cstr tsid = {}) const { return FileOf(tsid).views; }
    const auto& GetExtraConfig(cstr tsid = {}) const { return FileOf(tsid).extras; }
    CString GetConfigExtraXml(cstr tsid, cstr key) const;
    const auto& GetMsgSpecialRefSetting(cstr tsid = {}) const { return FileOf(tsid).specialMessages; }
    int GetVersion(int addIn) const;
    BOOL GetForceUpdate(int addIn) const;

private:
    const BrokerConfig& FileOf(cstr tsid) const;

    CString m_activeTsid;
    mutable std::map<CString, BrokerConfig> m_files;  // configuration of each service, read when first needed
};
