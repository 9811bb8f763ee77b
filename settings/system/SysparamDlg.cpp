/*
 * Lets three pages edit one copy of the parameters, so that GetSysParam() stays unchanged until
 * the base class's ApplyPages() has succeeded. The copy then replaces the stored values and is
 * saved, and AnnounceChanges() compares old and new and sends a code for each group that differs.
 * The choice of settings folder takes its own way, through a question to the user and
 * KeepSettingsByAccount().
 */
#include "settings/system/SysparamDlg.h"

#include "app/UserValues.h"
#include "modules/common/Messages.h"
#include "modules/login/Login.h"
#include "settings/system/UserFolders.h"

namespace {

constexpr UINT IDS_SYSTEM_PARAMETERS = 60090;  // 系統參數
constexpr UINT IDS_NEEDS_RESTART = 62900;      // 變更個人化資料儲存，本系統需重新開啟才會生效
constexpr UINT IDS_BOTH_ARE_KEPT = 20521;  // 共用與個人的頁面、書籤、報價欄位等設定分別保存 ...

void AnnounceChanges(const SysParamValues& before, const SysParamValues& after)
{
    using Values = SysParamValues;
    // True if at least one of the given members differs. A new text font and a new digit font
    // together thus send a single FontsChanged.
    const auto differ = [&](auto... members) { return ((before.*members != after.*members) || ...); };
    const std::pair<int, bool> changes[] = {
        {VelsCall::FontsChanged, differ(&Values::DefaultFont, &Values::TextFont, &Values::DigitFont)},
        {VelsCall::DefaultExchangesChanged, differ(&Values::DefExchMode, &Values::UserDefExch)},
        {VelsCall::DockingChanged, differ(&Values::SingleFrameDockingInspect)},
        {VelsCall::GridLinesChanged, differ(&Values::GridLineType)},
        {VelsCall::UpdateBackgroundChanged, differ(&Values::ShowDataUpdateBkClr)},
        {VelsCall::IndexKDataChanged, differ(&Values::ShowTSEKData)},
        {VelsCall::SimulatedQuotesChanged, differ(&Values::ShowSimQuote)},
    };
    for (const auto& [code, hasChanged] : changes) {
        if (hasChanged)
            VELSCall("", -1, code, "");
    }
}

}  // namespace

CSysparamDlg::CSysparamDlg(CWnd* owner, CSysparmTab2::PageSource currentPage)
    : CPropertySheet(IDS_SYSTEM_PARAMETERS, owner)
    , m_advanced(m_values, std::move(currentPage))
{
    AddPage(&m_general);
    AddPage(&m_advanced);
    AddPage(&m_markets);
}

bool CSysparamDlg::ApplyPages()
{
    if (!CPropertySheet::ApplyPages())
        return false;
    m_general.TakeHotkeys();
    CSysParam& parameters = GetSysParam();
    const SysParamValues before = parameters;
    const bool switchesFolder = m_values.SaveSettingByAcc != before.SaveSettingByAcc && ConfirmFolderSwitch();

    static_cast<SysParamValues&>(parameters) = m_values;
    // The folder choice is put back before saving, since the user may decline the switch and still
    // keep his other changes. KeepSettingsByAccount() stores the new choice if he agrees.
    parameters.SaveSettingByAcc = before.SaveSettingByAcc;
    parameters.Save();
    if (switchesFolder)
        KeepSettingsByAccount(m_values.SaveSettingByAcc, GetUserValue("USERIDFULL"));
    // Comes after the copy, so that a receiver that reads GetSysParam() finds the new values.
    AnnounceChanges(before, parameters);
    return true;
}

bool CSysparamDlg::ConfirmFolderSwitch()
{
    return AskUser(this, LoadString(IDS_NEEDS_RESTART) + "\n\n" + LoadString(IDS_BOTH_ARE_KEPT));
}
