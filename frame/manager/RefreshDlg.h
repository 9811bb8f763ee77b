#pragma once

#include "platform/controls/TabCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "services/SystemData.h"

#include <array>

// A tab of the refresh dialog, with items to tick.
class CRefreshSymbolDlg : public CDialog {
public:
    void Fill(SystemDataKind kind);
    std::vector<SystemDataItem> CollectChecked() const;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnCheckAll();

    std::vector<SystemDataItem> m_items;
};

// Lets the user choose which system data to load again.
class CRefreshDlg : public CDialog {
public:
    explicit CRefreshDlg(CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void ShowChosenPage();
    void OnUpdate();

    CTabCtrl& Tabs() const;

    std::array<CRefreshSymbolDlg, 3> m_pages;  // a tab for each SystemDataKind
};
