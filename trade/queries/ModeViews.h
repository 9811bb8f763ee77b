// The account queries whose answer is a table.
#pragma once

#include "trade/queries/AccountQueryDlg.h"
#include "trade/queries/Holdings.h"

struct NyDNotify;

// Stocks held at home or abroad.
class CModeViewStockHolding : public CGridQueryDlg {
public:
    explicit CModeViewStockHolding(int firstAccountKind = AccountKind::Securities);

protected:
    CModeViewStockHolding(UINT templateId, std::vector<int> accountKinds);

    virtual bool IsListed(const COrder& /*holding*/) const { return true; }

    TSRequestPtr MakeRequest(ITSObject* service) override;
    bool AddRecords(const ITSResult& result) override;
    void PrepareCloseOrder(int item, COrder& order) const override;
    UINT GetNothingToCloseText() const override;
    void InstallColumns() override;
    void OnAccountChanged() override;

private:
    bool IsAbroad() const;
    HoldingLayout GetLayout() const;
    void NameChoice(const std::set<CString>& hidden);

    int m_firstAccountKind;
};

// CModeViewHKStockHolding: holdings abroad, with all columns.
class CModeViewHKStockHolding : public CModeViewStockHolding {
public:
    CModeViewHKStockHolding();

protected:
    bool IsListed(const COrder& holding) const override;
    void OnAccountChanged() override { InstallColumns(); }
};

// Open positions in futures and options. Their profit follows the market's price.
class CModeViewFutOptTFXQueryOI : public CGridQueryDlg {
public:
    CModeViewFutOptTFXQueryOI();

protected:
    TSRequestPtr MakeRequest(ITSObject* service) override;
    bool AddRecords(const ITSResult& result) override;
    void PrepareCloseOrder(int item, COrder& order) const override;
    void InstallColumns() override;
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnQuoteNotify(WPARAM event, const NyDNotify* notice);
};

// The broker's contact persons for an account.
class CModeViewContact : public CGridQueryDlg {
public:
    CModeViewContact();

protected:
    TSRequestPtr MakeRequest(ITSObject* service) override;
    bool AddRecords(const ITSResult& result) override;
    void InstallColumns() override;
};

// The day's fills of stocks, a row for each symbol.
class CModeViewStockMatchSum : public CGridQueryDlg {
public:
    CModeViewStockMatchSum();

protected:
    TSRequestPtr MakeRequest(ITSObject* service) override;
    bool AddRecords(const ITSResult& result) override;
    void InstallColumns() override;
    void OnAccountChanged() override;
};
