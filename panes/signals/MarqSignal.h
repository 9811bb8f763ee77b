#pragma once

#include "news/ticker/Marquee.h"

class CSignalUIDataManager;

// The ticker of the latest signals.
class CMarqSignal : public CMarquee {
public:
    explicit CMarqSignal(CSignalUIDataManager& signals)
        : m_signals(signals)
    {
    }

    CString GetSymbolAt(CPoint screenPoint) const;  // the symbol whose signal is there; empty: none

protected:
    std::unique_ptr<CMarqueeItem> NextItem() override;

private:
    CSignalUIDataManager& m_signals;
};
