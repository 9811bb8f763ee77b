#pragma once

#include "platform/dialogs/XTResizeDialog.h"
#include "trade/messages/ActReportControl.h"
#include "ui/widgets/Buttons.h"

// The message centre. Closing only hides it.
class CWinActReportDlg : public CXTResizeDialog {
public:
    static constexpr int IDC_ALL = 1101, IDC_ORDERS = 1102, IDC_FILLS = 1103, IDC_OPTIONS = 1104, IDC_DELETE_ALL = 1105;

    explicit CWinActReportDlg(std::function<void(const COrder&)> showDetail);  // creates the window hidden

    void AddMessage(const COrder& report) { m_cards.AddMessage(report); }
    void ClearAll() { m_cards.ClearAll(); }
    // Shows the message centre without taking the focus. At the first call, places it so that it covers no order window
    // on the screen of `over`.
    void Show(const CWnd* over = nullptr);
    ActReportControl& GetCards() { return m_cards; }

protected:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    void OnOK() override { ShowWindow(SW_HIDE); }
    void OnCancel() override { ShowWindow(SW_HIDE); }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    void OnFilter(UINT button);
    void OnOptions();
    void OnDeleteAll();
    void ToggleReportKind(UINT command);
    void OnUpdateReportKind(CCmdUI* item);

    void UpdateCounts();

    ActReportControl m_cards;
    std::array<CXTButton, 3> m_filterButtons;
    CVELIconButton m_btnOption, m_btnDeleteAll;
    int m_width = 0;  // the dialog's fixed width
    bool m_isPositioned = false;
};
