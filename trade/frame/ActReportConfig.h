#pragma once

#include "ui/trade/ViewHost.h"

// The words and rules of one broker. It keeps no copy of them but asks the trade manager each time, so it is right
// before, during and after any login. Main thread only.
class CActReportConfig : public IActReportConfig {
public:
    enum class Extra { LoginDB, LoginConfirm, TradeBar, QueryOrder, MatchOrder, Logout, KeloUSDownload, WebLogin };

    explicit CActReportConfig(CString tsid)
        : m_tsid(std::move(tsid))
    {
    }

    // Gives a report the flags, word and link of its code. False: the broker has no such code of that ReportKind.
    bool ApplyReportInfo(int reportKind, COrder& order) const;
    int GetReportCodeShow(int reportKind, int code) const;  // above 0: a report with this code may be shown
    std::optional<CString> GetExtraConfig(Extra kind) const;
    const std::map<CString, CString>& GetBrokerInfo() const;
    static CString FormatDecimal(double value, int decimals);  // `decimals` below 0: six decimals

    int GetTradeDefaultValue() const override;
    int GetViewSettingValue(int key, ViewField field) const override;
    CString GetViewSettingText(int key, ViewField field) const override;
    int GetReportCodeFlags(int reportKind, int code) const override;
    std::optional<CMarketInfo> GetMarketInfo(cstr code) const override;
    CString GetCurrencyName(cstr code) const override;
    std::optional<CString> GetSourceText(int kind, cstr code) const override;
    std::optional<CExchangeInfo> GetExchangeCodeName(cstr code) const override;
    bool ResolveExchange(COrder& order, bool setsTradeType) const override;
    bool ResolveExchangeName(COrder& order) const override;
    void ResolveCurrencyName(COrder& order) const override;

private:
    const CActReportInfo* FindReportInfo(int reportKind, int code) const;
    const ViewSetting* FindViewSetting(int key) const;

    const CString m_tsid;
};

// Answers the same object for the whole run. Null for an empty id.
const CActReportConfig* GetActReportConfig(cstr tsid);
