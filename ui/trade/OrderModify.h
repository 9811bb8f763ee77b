#pragma once

#include "platform/core/Result.h"
#include "platform/dialogs/Dialog.h"
#include "platform/windows/Seen.h"
#include "ui/trade/QuoteStrip.h"
#include "ui/widgets/FocusEdit.h"

struct NMUPDOWN;

// COrderModify asks for the new quantity or price of an order that is live at the broker. OK writes it into the order,
// but does not send it. Foreign orders use this class itself, others a derived one.
class COrderModify : public CDialog {
public:
    enum ModifyType : int { Price = 0, Quantity = 1 };

    COrderModify(COrder& order, CWnd* owner);

    int m_nModifyType = Quantity;

    // The press on OK. The gate must judge by this one: by the earlier press that has opened the dialog, the user would
    // not know of answers that have come meanwhile.
    const CSeenPicture::Times& GetPress() const { return m_press; }

protected:
    virtual CString DescribeTerms(const COrder& order) const;

    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnStep(NMUPDOWN* step, LRESULT* isHandled);
    void OnPricePicked(CQuoteStrip::Pick* pick, LRESULT*);
    void OnTyped();
    void OnTradeNotice();
    void OnDestroy();

    void ShowOrder();
    int GetUnitsLeft() const;
    bool IsOver() const { return m_order.curVol + m_order.cancelVol > 0 && m_order.curVol <= m_order.matchVol; }
    Result<COrder, CString> MakeChange() const;
    Result<COrder, CString> WithNewQuantity() const;
    Result<COrder, CString> WithNewPrice() const;

    COrder& m_order;
    CSeenPicture::Times m_press;
    CFocusEdit m_value;
    CQuoteStrip m_quote;
};

class COrderModifyStock : public COrderModify {
public:
    using COrderModify::COrderModify;

protected:
    CString DescribeTerms(const COrder& order) const override;
};

class COrderModifyFutOpt : public COrderModify {
public:
    using COrderModify::COrderModify;

protected:
    CString DescribeTerms(const COrder& order) const override;
};
