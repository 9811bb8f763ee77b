#pragma once

#include "news/ticker/Marquee.h"

class CMatchReportRowList;

// The ticker of the latest match reports.
class CMarqMatchReport : public CMarquee {
public:
    explicit CMarqMatchReport(CMatchReportRowList& rows)
        : m_rows(rows)
    {
    }

protected:
    std::unique_ptr<CMarqueeItem> NextItem() override;

private:
    CMatchReportRowList& m_rows;
};
