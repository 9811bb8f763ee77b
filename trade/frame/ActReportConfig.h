#pragma once

#include "ui/trade/ViewHost.h"

// The texts and rules of one broker. Asks the trade manager each time instead of keeping copies, so the answers are
// right before, during and after a login. Main thread only.
class CActReportConfig : public IActReportConfig {
public:
    enum class Extra { LoginDB, LoginConfirm, TradeBar, QueryOrder, MatchOrder, Logout, KeloUSDownload, WebLogin };

    explicit CActReportConfig(CString tsid)
        : m_tsid(std::move(tsid))
    {
    }

    // Sets the flags, text and link of `order.report` from the broker's table of report codes. False when the table
    // lacks the code.
    bool ApplyReportInfo(int reportKind, COrder& order) const;
    // returns a number above 0 if the user may see reports with this `code`
    int GetReportCodeShow(int reportKind, int code) const;
    std::optional<CString> GetExtraConfig(Extra kind) const;
    const std::map<CString, CString>& GetBrokerInfo() const;
    static CString FormatDecimal(double value, int decimals);  // formats a number; `decimals` below 0: six decimals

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

// Returns the same object for a service during the whole run. Null for an empty `tsid`.
const CActReportConfig* GetActReportConfig(cstr tsid);
