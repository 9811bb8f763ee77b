#pragma once

#include "platform/windows/Seen.h"
#include "platform/windows/Wnd.h"

class CStockKey;
struct NyDNotify;

// The price under the mouse pointer. GetAimed returns the price that the user saw when he aimed, even if it has changed
// since. The class is a window so that it receives quote events.
class CAimedPrice : public CWnd {
public:
    ~CAimedPrice() override;

    void PointAt(const CStockKey& symbol, int field);
    double GetAimed() const { return m_price.GetAimed(); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnQuoteEvent(int event, const NyDNotify* notice);

    CString m_symbol;
    int m_field = 0;
    CSeen<double> m_price;
};
