#pragma once

#include "platform/notices/PopupControl.h"
#include "trade/messages/ReportTexts.h"

#include <functional>

// Reports as slips among the popups. A success gives way when there are too many. Failures share one place: the newest
// says how many wait behind it, and closing it shows the next.
class CActPopups : public CWnd {
public:
    static constexpr std::size_t mostShown = 12;  // no screen has room for more

    explicit CActPopups(std::function<void(const COrder&)> showDetail);
    ~CActPopups() override;

    void Show(const COrder& report, bool closesItself);
    void CloseAll() { m_told.clear(); }
    std::vector<CXTPPopupControl*> GetShown() const;  // oldest first

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Told {
        std::unique_ptr<CXTPPopupControl> popup;
        COrder report;
        bool closesItself;

        bool IsWaiting() const { return !popup; }  // true: a failure that waits behind a newer one
    };

    void OnOrdersSettled(const OrderArray* orders);
    void OnActPopupNotify(WPARAM code, LPARAM subject);

    void ShowNewestFailure();
    void Open(Told& told);
    void CloseUp();  // moves the popups together after one has gone

    const std::function<void(const COrder&)> m_showDetail;
    std::vector<Told> m_told;  // oldest first
};
