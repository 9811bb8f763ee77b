#pragma once

#include "platform/controls/ListBox.h"
#include "platform/dialogs/Dialog.h"

// The dialog that chooses the real-time indicator below the tick chart, and whether it is shown.
class CIndicatorDlg : public CDialog {
public:
    CIndicatorDlg(bool shows, std::vector<int> offered, int indicatorId, CWnd* parent);

    bool GetShowFlag() const { return m_shows; }
    int GetIndicatorId() const { return m_indicatorId; }

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    BOOL OnInitDialog() override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnShowClicked();

    bool m_shows;
    std::vector<int> m_offered;
    int m_indicatorId;
    CListBox m_list;
};
