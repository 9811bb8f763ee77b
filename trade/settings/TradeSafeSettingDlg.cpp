// The dialog for the limits that the user sets for his own orders, and for the confirmation before they are sent.
#include "app/symbols/SymbolText.h"
#include "modules/common/Messages.h"
#include "modules/login/LoginInfo.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/controls/TypedNumber.h"
#include "trade/settings/TradeSafeProdDlg.h"
#include "trade/settings/TradeSettingSheet.h"
#include "trade/settings/TradeSettings.h"

namespace {

constexpr UINT IDS_SAFETY_SETTINGS = 62650;   // 下單保險設定
constexpr UINT IDS_RESTORE_DEFAULTS = 62892;  // 還原系統預設值
constexpr UINT IDS_TOO_MANY_UNITS = 62703;    // 股票張數超過上限
constexpr UINT IDS_TOO_MUCH_MONEY = 62704;    // 股票金額超過上限
constexpr UINT IDS_NO_UNITS = 62706;          // 股票張數不得為0
constexpr UINT IDS_NO_MONEY = 62707;          // 股票金額不得為0
constexpr UINT IDS_NO_PRICE_CHOSEN = 62893;   // 尚未勾選任一價位條件，請至少勾選一項
constexpr UINT IDS_NO_CREDIT_CHOSEN = 62894;  // 尚未勾選任一委託別條件，請至少勾選一項
constexpr UINT IDS_EMPTY_LIST = 62895;        // 過濾商品為空
constexpr UINT IDD_STOCK_SAFETY = 25180, IDD_SHARED_SAFETY = 25185;

using Safe = CTradeSafeSetting;

constexpr int IDC_UNITS = 1121, IDC_AMOUNT = 1122, IDC_EXCLUDED = 1123, IDC_ONLY = 1124;
constexpr UINT IDC_EDIT_EXCLUDED = 1101, IDC_EDIT_ONLY = 1102, IDC_FIRST_RULE = 1216, IDC_LAST_RULE = 1221;
constexpr int IDC_MARGIN = 1750, IDC_SHORT = 1751, IDC_LIMIT_UP = 1752, IDC_LIMIT_DOWN = 1753;
constexpr int IDC_UNUSED_SWITCH = 1222, IDC_NO_CONFIRMATION = 1216;

constexpr int mostUnits = 499, mostAmount = 999;

// Ties a check box to its bit in stockMask. A rule with a single field leaves the second id at 0,
// and EnableRules skips it.
struct Rule {
    int checkId, bit;
    std::array<int, 2> controls;  // ids of the fields that the rule's check box enables
};

// The rules, in the order in which they are checked.
constexpr Rule rules[] = {
    {1216, Safe::MaxUnits, {IDC_UNITS}},
    {1217, Safe::MaxAmount, {IDC_AMOUNT}},
    {1219, Safe::CreditBan, {IDC_MARGIN, IDC_SHORT}},
    {1218, Safe::PriceBan, {IDC_LIMIT_UP, IDC_LIMIT_DOWN}},
    {1220, Safe::ExcludedList, {IDC_EDIT_EXCLUDED}},
    {1221, Safe::OnlyList, {IDC_EDIT_ONLY}},
};

// Loading and reading both go through this table, so a check box cannot be shown for one ban and
// stored as another.
constexpr std::pair<int, int> banOfCheck[] = {{IDC_LIMIT_UP, Safe::LimitUp},
                                              {IDC_LIMIT_DOWN, Safe::LimitDown},
                                              {IDC_MARGIN, Safe::MarginPurchase},
                                              {IDC_SHORT, Safe::ShortSale}};

// Returns the id of the text that tells what is wrong with a rule's value; 0 if nothing is.
UINT FindProblem(int rule, const Safe& safety)
{
    // The limit itself is still allowed. For units, 0 gives IDS_NO_UNITS, 499 gives 0, and 500
    // gives IDS_TOO_MANY_UNITS.
    const auto judge = [](int limit, int most, UINT noneId, UINT tooMuchId) {
        return limit <= 0 ? noneId : limit > most ? tooMuchId : 0;
    };
    // Expects one bit from the table of rules, so what is left for the default is OnlyList.
    switch (rule) {
    case Safe::MaxUnits: return judge(safety.maxUnits, mostUnits, IDS_NO_UNITS, IDS_TOO_MANY_UNITS);
    case Safe::MaxAmount: return judge(safety.maxAmount, mostAmount, IDS_NO_MONEY, IDS_TOO_MUCH_MONEY);
    // A ban that is switched on but names nothing to ban would have no effect, so at least one of
    // its two boxes must be ticked.
    case Safe::CreditBan: return safety.bans & (Safe::MarginPurchase | Safe::ShortSale) ? 0 : IDS_NO_CREDIT_CHOSEN;
    case Safe::PriceBan: return safety.bans & (Safe::LimitUp | Safe::LimitDown) ? 0 : IDS_NO_PRICE_CHOSEN;
    case Safe::ExcludedList: return safety.excludedProducts.empty() ? IDS_EMPTY_LIST : 0;
    default: return safety.onlyProducts.empty() ? IDS_EMPTY_LIST : 0;
    }
}

CString NamesOf(const std::vector<CString>& ids)
{
    CString names;
    for (cstr id : ids)
        names += (names.empty() ? "" : " ") + GetSymbolDisplayText(id);
    return names;
}

// The tab with the rules for stocks. Check boxes and numbers reach the setting only in OnApply,
// after all the active rules have passed. The two lists are different: OnEditLists writes them to
// the setting as soon as their dialog is closed with OK.
class CTradeSafeStockTab : public CTradeSettingTabBase {
public:
    CTradeSafeStockTab()
        : CTradeSettingTabBase(IDD_STOCK_SAFETY)
    {
    }

    void LoadFromSetting() override
    {
        const Safe& safety = GetSetting().safety;
        for (const Rule& rule : rules)
            CheckDlgButton(rule.checkId, (safety.stockMask & rule.bit) != 0);
        for (const auto& [id, ban] : banOfCheck)
            CheckDlgButton(id, (safety.bans & ban) != 0);
        SetDlgItemInt(IDC_UNITS, safety.maxUnits);
        SetDlgItemInt(IDC_AMOUNT, safety.maxAmount);
        ShowDlgItem(IDC_UNUSED_SWITCH, false);
        // Reads the check boxes, so it must come after they have been set.
        EnableRules();
        ShowLists();
    }

    BOOL OnApply() override
    {
        // Works on a copy. If a rule is refused, the stored setting remains as it was.
        const Safe safety = ReadControls();
        for (const Rule& rule : rules) {
            // The values of a rule that is switched off are not checked, so an empty list or a bad
            // number there does not hold the user up.
            if (!(safety.stockMask & rule.bit))
                continue;
            const int id = rule.controls[0];
            // Numbers are first checked as text, because ReadLimit turns unreadable text into 0
            // and the user would be told that the limit is zero. A typed 0 passes here, so that
            // FindProblem can refuse it with its own message.
            const bool isNumber = id == IDC_UNITS || id == IDC_AMOUNT;
            const CString unread = isNumber ? FindEntryProblem(GetDlgItemText(id), {.canZero = true}) : CString();
            if (!unread.empty())
                return Refuse(id, GetDlgItemText(rule.checkId) + "：" + unread);
            if (const UINT problem = FindProblem(rule.bit, safety))
                return Refuse(id, LoadString(problem));
        }
        GetSetting().safety = safety;
        return TRUE;
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Runs for a click on any rule and refreshes them all, so it does not need to know which box
    // was clicked.
    void EnableRules()
    {
        for (const Rule& rule : rules) {
            // The identity filter drops the id 0 that fills the second place of a rule with one
            // field.
            for (const int id : rule.controls | std::views::filter(std::identity()))
                EnableDlgItem(id, IsDlgButtonChecked(rule.checkId));
        }
    }

    // Both edit buttons come here, since one dialog edits both lists. It gets copies, and after
    // Cancel the setting is untouched.
    void OnEditLists()
    {
        Safe& safety = GetSetting().safety;
        CTradeSafeProdDlg dialog(*this, {safety.excludedProducts, safety.onlyProducts});
        if (dialog.DoModal() != IDOK)
            return;
        // Stored at once, without waiting for OnApply. ReadControls starts from the setting and so
        // picks up the new lists.
        safety.excludedProducts = dialog.GetLists()[CTradeSafeProdDlg::Excluded];
        safety.onlyProducts = dialog.GetLists()[CTradeSafeProdDlg::Only];
        ShowLists();
    }

    void ShowLists()
    {
        SetDlgItemText(IDC_EXCLUDED, NamesOf(GetSetting().safety.excludedProducts));
        SetDlgItemText(IDC_ONLY, NamesOf(GetSetting().safety.onlyProducts));
    }

    // Text without a readable number counts as 0, which FindProblem refuses while the rule is
    // active.
    int ReadLimit(int id) const { return static_cast<int>(ReadTypedNumber(GetDlgItemText(id)).value_or(0)); }

    Safe ReadControls() const
    {
        // Starts from the stored setting, so that what has no control on this tab is kept, such as
        // subBrokerageMask and the two lists.
        Safe safety = GetSetting().safety;
        // The loops below only add bits. Without this reset, a box that the user has cleared would
        // keep its old bit.
        safety.stockMask = safety.bans = 0;
        for (const Rule& rule : rules)
            safety.stockMask |= IsDlgButtonChecked(rule.checkId) ? rule.bit : 0;
        // Bans are read even when their rule is off, so the ticks are still there when the user
        // switches it on again.
        for (const auto& [id, ban] : banOfCheck)
            safety.bans |= IsDlgButtonChecked(id) ? ban : 0;
        // A limit is read only while its rule is on. If 50 is stored and the rule is switched off,
        // 50 stays, whatever the disabled field contains.
        if (safety.stockMask & Safe::MaxUnits)
            safety.maxUnits = ReadLimit(IDC_UNITS);
        if (safety.stockMask & Safe::MaxAmount)
            safety.maxAmount = ReadLimit(IDC_AMOUNT);
        return safety;
    }
};

const MessageMap CTradeSafeStockTab::s_messages{
    &CTradeSettingTabBase::s_messages,
    {
        {Command{IDC_FIRST_RULE, IDC_LAST_RULE}, &CTradeSafeStockTab::EnableRules},
        {Command{IDC_EDIT_EXCLUDED, IDC_EDIT_ONLY}, &CTradeSafeStockTab::OnEditLists},
    }};

// One check box stands for the confirmation in four markets. It is shown ticked if even one of
// them skips the confirmation, and OnOK stores its state with a single call that names no market.
class CTradeSafeShareTab : public CTradeSettingTabBase {
public:
    CTradeSafeShareTab()
        : CTradeSettingTabBase(IDD_SHARED_SAFETY)
    {
    }

    void LoadFromSetting() override
    {
        constexpr int markets[] = {NyT_DEAL::Securities, NyT_DEAL::Futures, NyT_DEAL::Options, NyT_DEAL::SubBrokerage};
        CheckDlgButton(IDC_NO_CONFIRMATION, std::ranges::any_of(markets, [&](int market) {
                           return GetSetting().SkipsConfirmation(market);
                       }));
    }

    void OnOK() override { GetSetting().SetSkipsConfirmation(IsDlgButtonChecked(IDC_NO_CONFIRMATION)); }
};

class CTradeSafeSettingDlg : public CTradeSettingSheet {
public:
    explicit CTradeSafeSettingDlg(CWnd& owner)
        : CTradeSettingSheet(IDS_SAFETY_SETTINGS, IDS_RESTORE_DEFAULTS, owner)
    {
        // The tab for stocks appears only if the active service supports securities. The shared
        // tab is always there.
        if (NyTGetTSServiceType(DealMgr()->GetActServiceTSID()) & SupportTrade::Securities)
            Add(std::make_unique<CTradeSafeStockTab>());
        Add(std::make_unique<CTradeSafeShareTab>());
    }

private:
    void RestoreDefaults() override
    {
        Safe& safety = GetSetting().safety;
        // Fields that are not named here return to the defaults of their type. The two named ones
        // are carried over, because no control of this dialog edits them. The new value is
        // complete before it is assigned, so reading the old one inside it works.
        safety = {.subBrokerageMask = safety.subBrokerageMask, .settlementCurrency = safety.settlementCurrency};
        GetSetting().SetSkipsConfirmation(false);
        // This value is not part of the trade setting, so it has to be reset by a call of its own.
        VELSSetUserInfo(LoginItem::AutoTrade, "0");
    }
};

}  // namespace

void EditTradeSafetySettings(CWnd& owner)
{
    // The temporary sheet, with the tabs added to it, exists until Run has returned.
    CTradeSafeSettingDlg(owner).Run();
}
