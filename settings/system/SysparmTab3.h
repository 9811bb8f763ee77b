#pragma once

#include "app/settings/SysParam.h"
#include "platform/controls/CheckListBox.h"
#include "platform/dialogs/PropertyPage.h"

// The markets page: for which exchanges a symbol needs no suffix, and in which order they are searched.
class CSysparmTab3 : public CPropertyPage {
public:
    explicit CSysparmTab3(SysParamValues& values);

    BOOL OnApply() override;

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void FillExchanges();
    void OnMove(UINT button);
    void EnableMoveButtons();

    bool IsUsersChoice() const;
    void InsertExchange(int index, cstr name, int number, bool isDefault);

    SysParamValues& m_values;
    CCheckListBox m_exchanges;  // the data of each item are the exchange's number
};
