/*
 * Shows the trial matches as rows of a trade series, with the no-value text in place of a zero
 * volume; other cells come from the base class.
 */
#include "panes/tick/auction/TrialRows.h"

#include "modules/records/StockAttr.h"
#include "panes/tick/board/Board.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

QuoteCell CTrialRows::MakeCell(int row, int field, const CColorSet& colors) const
{
    if (field == Field::Volume && GetValue(row, field) == 0)
        return MakePlainCell(NO_VALUE_TEXT, colors.GetColor(Color::PriceNormal));
    return CSeriesRows::MakeCell(row, field, colors);
}

CString CTrialRows::GetEmptyText() const
{
    return LoadString(IDS_NO_TRIAL_MATCHES_YET);
}
