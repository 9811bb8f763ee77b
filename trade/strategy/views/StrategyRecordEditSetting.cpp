/*
 * Shows a one-page wizard in which a copy of a strategy record is edited, and returns the copy if
 * the user finishes. The page works directly on that copy: opening it fills two spin boxes and a
 * grid, and the data exchange writes their contents back. The grid gets one row for each unit, in
 * the same order, and the two are matched by position alone.
 */
#include "trade/strategy/views/StrategyRecordEditSetting.h"

#include "modules/trade/logic/OrderUtil.h"
#include "platform/dialogs/PropertySheet.h"
#include "platform/resources/Resources.h"
#include "ui/report/EntryCells.h"
#include "ui/report/ReportHeaders.h"
#include "ui/report/ValueCells.h"
#include "ui/report/VeltReportCtrl.h"
#include "ui/widgets/VELSpinBox.h"

namespace {

constexpr UINT IDD_EDIT_RECORD = 26014;
constexpr UINT ID_LEGS_PLACE = 1151, ID_LEGS = 6948, ID_FIRST_LEVEL = 1121, ID_FIRST_SPIN = 26109;
constexpr UINT IDS_EDIT_RECORD = 25715;  // 策略記錄修改
constexpr UINT IDS_OK = 63565;           // 確定

constexpr int mostLevel = 100'000'000, levelStep = 100;
constexpr int costDecimals = 2;

// The values are also cell indexes, so AddRow must add its cells in this order.
enum Column { Product, Cost, Quantity };
constexpr PelmFieldReport columns[] = {
    {.item = Product, .captionId = 63695, .width = 200, .sortable = false},
    {.item = Cost, .captionId = 63696, .width = 130, .alignment = DT_RIGHT, .sortable = false, .editable = true},
    {.item = Quantity, .captionId = 63697, .width = 130, .alignment = DT_RIGHT, .sortable = false, .editable = true},
};

class CStrategyRecordEditSetting : public CPropertyPage {
public:
    explicit CStrategyRecordEditSetting(CStrategyHistoryRec& record)
        : CPropertyPage(IDD_EDIT_RECORD)
        , m_record(record)
    {
    }

    BOOL OnSetActive() override
    {
        GetSheet()->ShowDlgItem(ID_WIZBACK, false);
        GetSheet()->SetDlgItemText(ID_WIZFINISH, LoadString(IDS_OK));
        return TRUE;
    }

protected:
    // The base class comes last because, as in MFC, it starts the first data exchange, which
    // already needs the spin boxes and a grid row for each unit.
    BOOL OnInitDialog() override
    {
        for (UINT level = 0; level < std::size(m_levels); ++level) {
            m_levels[level].SubclassDlgItem(ID_FIRST_SPIN + level, this);
            m_levels[level].SetBuddy(GetDlgItem(ID_FIRST_LEVEL + level));
            m_levels[level].SetRange(0, mostLevel);
        }
        m_legs.Create(WS_CHILD | WS_VISIBLE | WS_BORDER | WS_TABSTOP, GetDlgItemRect(ID_LEGS_PLACE), this, ID_LEGS);
        ShowDlgItem(ID_LEGS_PLACE, false);
        CCustomReportHeader::InitHeader(m_legs, columns);
        for (const CStrategyUnit& unit : m_record.units)
            AddRow(unit);
        m_legs.Populate();
        return CPropertyPage::OnInitDialog();
    }

    // Runs in both directions. Even on loading, the levels in the record are cut to whole amounts
    // from 0 to mostLevel: 2500.6 becomes 2500, and -3 becomes 0.
    void DoDataExchange(CDataExchange* exchange) override
    {
        for (int index = 0; double* level : {&m_record.profit, &m_record.loss}) {
            int amount = static_cast<int>(std::clamp<double>(*level, 0, mostLevel));
            DDX_SpinBox(exchange, m_levels[index++], amount);
            *level = amount;
        }
        // Closes an open cell editor first, so that a number still being typed is counted.
        m_legs.EndEdit();
        exchange->PrepareCtrl(ID_LEGS);  // Fail marks the control prepared last
        for (int row = 0; CStrategyUnit & unit : m_record.units) {
            const CXTPReportRecord& cells = *m_legs.GetRecords()->GetAt(row++);
            const auto& cost = *static_cast<CVeltRecItemComboSpin*>(cells.GetItem(Cost));
            const auto& quantity = *static_cast<CVeltRecItemComboSpin*>(cells.GetItem(Quantity));
            // A cell without a usable number stops the exchange with its own message, or with the
            // one for an empty entry. Units before it have been written to the record by then, but
            // the caller sees them only if the user finishes later.
            for (const auto* cell : {&cost, &quantity}) {
                if (cell->GetValue() == CVeltRecItemComboSpin::none)
                    return exchange->Fail(cell->GetProblem().empty() ? DescribeFault(EntryFault::Empty)
                                                                     : cell->GetProblem());
            }
            unit.price = cost.GetValue();
            // The sign is the side: a negative quantity is a sold leg.
            unit.vol = static_cast<int>(quantity.GetValue());
        }
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Runs before the control moves, so a change of 1 becomes 100.
    void OnStep(NMUPDOWN* step) { step->iDelta *= levelStep; }

    void AddRow(const CStrategyUnit& unit)
    {
        CXTPReportRecord& row = *m_legs.AddRecord(std::make_unique<CXTPReportRecord>());
        row.AddItem<CReportRecordItemProdID>(COrderUtil::FormatSymbolString(unit.prodId, {}), unit.prodId);
        auto* cost = row.AddItem<CVeltRecItemComboSpin>(unit.price, costDecimals);
        cost->EnableCombo(false);
        cost->SetCanZero(true);
        auto* quantity = row.AddItem<CVeltRecItemComboSpin>(unit.vol);
        quantity->EnableCombo(false);
        quantity->SetCanZero(true);
        quantity->CanMinus(true);
    }

    CStrategyHistoryRec& m_record;
    CVeltReportCtrl m_legs;
    CDeltaSpinBox m_levels[2];  // the profit and the loss, in NT$, at which the user wants a warning
};

const MessageMap CStrategyRecordEditSetting::s_messages{
    &CPropertyPage::s_messages,
    {
        {Notification{UDN_DELTAPOS, ID_FIRST_SPIN, ID_FIRST_SPIN + 1}, &CStrategyRecordEditSetting::OnStep},
    }};

}  // namespace

// The page changes the parameter in place. As it is passed by value, the caller's own record stays
// as it was until he stores the result.
std::optional<CStrategyHistoryRec> EditStrategyRecord(CStrategyHistoryRec record, CWnd& owner)
{
    CStrategyRecordEditSetting page(record);
    CPropertySheet sheet(IDS_EDIT_RECORD, &owner);
    sheet.SetWizardMode();
    sheet.AddPage(&page);
    return sheet.DoModal() == ID_WIZFINISH ? std::optional(record) : std::nullopt;
}
