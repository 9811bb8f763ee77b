#pragma once

#include "platform/notices/PopupControl.h"
#include "trade/messages/ReportTexts.h"

#include <functional>

// Shows pushed reports as popups. Successes are closed when there are too many popups. Failures share one popup: it
// shows the newest and the number of others, and closing it shows the next one.
class CActPopups : public CWnd {
public:
    static constexpr std::size_t mostShown = 12;  // the most popups that can be open; no screen has room for more

    explicit CActPopups(std::function<void(const COrder&)> showDetail);
    ~CActPopups() override;

    void Show(const COrder& report, bool closesItself);
    void CloseAll() { m_told.clear(); }
    std::vector<CXTPPopupControl*> GetShown() const;  // returns the open popups, oldest first

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Told {
        std::unique_ptr<CXTPPopupControl> popup;
        COrder report;
        bool closesItself;

        // true: the report has no popup now, because that of a newer failure is open
        bool IsWaiting() const { return !popup; }
    };

    void OnOrdersSettled(const OrderArray* orders);
    void OnActPopupNotify(WPARAM code, LPARAM subject);

    void ShowNewestFailure();
    void Open(Told& told);
    void CloseUp();  // shows the newest failure that waits for a popup, unless another failure is shown

    const std::function<void(const COrder&)> m_showDetail;
    // reports that the user has not closed yet, oldest first; older failures wait without a popup
    std::vector<Told> m_told;
};
