// The dialog for order settings: what a click on a quote does, which order form it opens, and what the order bar does
// after an order. No choice can be invalid, so each is stored at once in the sheet's copy.
#include "modules/log/Log.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/controls/ComboBox.h"
#include "platform/resources/Resources.h"
#include "trade/settings/TradeSettingSheet.h"
#include "trade/settings/TradeSettings.h"

namespace {

constexpr UINT IDS_TRADE_SETTINGS = 62647;  // 下單設定
constexpr UINT IDS_DEFAULTS = 62896;        // 預設值
constexpr UINT IDS_SECURITIES = 62658;      // 證券/興櫃
constexpr UINT IDS_FUTURES = 62652;         // 期貨
constexpr UINT IDS_OPTIONS = 62654;         // 選擇權
constexpr UINT IDS_SUB_BROKERAGE = 62656;   // 複委託
constexpr UINT IDS_CLEAR_SHARES = 63026;    // 交易數量（股數）清除
constexpr UINT IDD_SIDE = 25165, IDD_SURFACE = 25167, IDD_AFTER_ORDER = 25168, IDD_SYNC = 25164, IDD_DEFAULTS = 25162,
               IDD_ODD_SURFACE = 35163;

// The pages share these control ids, so one range in a message map serves each kind of control.
// The radio buttons 1196, 1197 and 1198 stand for the stored values 0, 1 and 2.
constexpr UINT IDC_MARKET = 26139, IDC_FIRST_CHOICE = 1196, IDC_LAST_CHOICE = 1198;
constexpr UINT IDC_FIRST_CHECK = 1216, IDC_LAST_CHECK = 1222;

// One row for each market that a page can list. `afterOrder` points to the market's own word of
// flags, so the pages need no switch to read or write it, and `clearAll` is the bit in that word
// that clears everything. Futures and options have separate words but the same `clearAll` bit, by
// which CTradeAfterSettingTab::Has recognises derivatives.
struct Market {
    int dealType, supportBit;
    UINT nameId;
    int CTradePriceSetting::*afterOrder;
    int clearAll;
    int mostPieces, mostShares;  // the highest usual quantities of an order; 0: orders begin without a quantity
};

// NyT_DEAL::Emerging and NyT_DEAL::FuturesCombination have no row; CTradeSettingTab copies the
// click setting to them from Securities and Futures. The order of the rows matters: in
// CTradeAftDefSettingTab::OnOK, the first row for which the user has an account decides the side
// for all.
constexpr Market markets[] = {
    {NyT_DEAL::Securities, SupportTrade::Securities, IDS_SECURITIES, &CTradePriceSetting::afterSecurities,
     AfterOrder::ClearAllSecurities, 499, 999},
    {NyT_DEAL::Futures, SupportTrade::Futures, IDS_FUTURES, &CTradePriceSetting::afterFutures,
     AfterOrder::ClearAllDerivatives, 100, 0},
    {NyT_DEAL::Options, SupportTrade::Options, IDS_OPTIONS, &CTradePriceSetting::afterOptions,
     AfterOrder::ClearAllDerivatives, 200, 0},
    {NyT_DEAL::SubBrokerage, SupportTrade::SubBrokerage, IDS_SUB_BROKERAGE, &CTradePriceSetting::afterSubBrokerage,
     AfterOrder::ClearAllSubBrokerage, 0, 0},
};

// Returns the markets of the user's accounts. A futures account is for options, too.
int GetAccountMarkets()
{
    const int bits = DealMgr()->GetAccountSupportTrade();
    return bits & SupportTrade::Futures ? bits | SupportTrade::Options : bits;
}

// A page with a list of markets, which shows the settings of the chosen one.
class CMarketTab : public CTradeSettingTabBase {
public:
    using CTradeSettingTabBase::CTradeSettingTabBase;

    // Fills the list anew, because OnDefaults calls this again for a page that is already open.
    // The item data is the index in `markets`, which can differ from the row in the list: with
    // accounts for securities and sub-brokerage only, row 1 has the item data 3.
    void LoadFromSetting() override
    {
        Box().ResetContent();
        for (const Market& market : markets) {
            if (GetListedMarkets() & market.supportBit)
                Box().AddString(LoadString(market.nameId), &market - markets);
        }
        // A selection made by code sends no CBN_SELCHANGE, so the market is shown by a direct
        // call. If the list is empty, nothing is selected and OnMarketChosen does nothing.
        Box().SetCurSel(0);
        OnMarketChosen();
    }

protected:
    virtual int GetListedMarkets() const { return GetAccountMarkets(); }
    virtual void ShowMarket(const Market& market) = 0;
    virtual void StoreMarket(const Market& market) = 0;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    CComboBox& Box() const { return *GetDlgItemAs<CComboBox>(IDC_MARKET); }

    void OnMarketChosen()
    {
        if (Box().GetCurSel() >= 0)
            ShowMarket(markets[Box().GetItemData(Box().GetCurSel())]);
    }

    // Stores first and shows the market again afterwards, because one click can change other
    // controls: "clear all" unticks and disables the remaining boxes. In the opposite order,
    // ShowMarket would overwrite the click with the old value.
    void OnClicked()
    {
        if (Box().GetCurSel() >= 0)
            StoreMarket(markets[Box().GetItemData(Box().GetCurSel())]);
        OnMarketChosen();
    }
};

const MessageMap CMarketTab::s_messages{&CTradeSettingTabBase::s_messages,
                                        {
                                            {ControlEvent{CBN_SELCHANGE, IDC_MARKET}, &CMarketTab::OnMarketChosen},
                                            {Command{IDC_FIRST_CHOICE, IDC_LAST_CHOICE}, &CMarketTab::OnClicked},
                                            {Command{IDC_FIRST_CHECK, IDC_LAST_CHECK}, &CMarketTab::OnClicked},
                                        }};

class CTradeSettingTab : public CMarketTab {
public:
    CTradeSettingTab()
        : CMarketTab(IDD_SIDE)
    {
    }

private:
    // A market must be in both bit sets. The Options bit that GetAccountMarkets adds for a futures
    // account therefore counts only if GetSupportTrade contains it, too.
    int GetListedMarkets() const override { return GetAccountMarkets() & DealMgr()->GetSupportTrade(); }

    void ShowMarket(const Market& market) override
    {
        CheckRadioButton(IDC_FIRST_CHOICE, IDC_LAST_CHOICE,
                         IDC_FIRST_CHOICE + GetSetting().markets[market.dealType].clickDirection);
    }

    void StoreMarket(const Market& market) override
    {
        auto& stored = GetSetting().markets;
        stored[market.dealType].clickDirection =
            GetCheckedRadioButton(IDC_FIRST_CHOICE, IDC_LAST_CHOICE) - IDC_FIRST_CHOICE;
        // These two deal types can't be chosen in the list, so they follow Securities and Futures
        // after each click, whichever market it was for.
        stored[NyT_DEAL::Emerging].clickDirection = stored[NyT_DEAL::Securities].clickDirection;
        stored[NyT_DEAL::FuturesCombination].clickDirection = stored[NyT_DEAL::Futures].clickDirection;
    }
};

class CTradeAfterSettingTab : public CMarketTab {
public:
    CTradeAfterSettingTab()
        : CMarketTab(IDD_AFTER_ORDER)
    {
    }

    // Logs the four words of flags, even for markets in which the user has no account. It changes
    // no setting.
    void OnOK() override
    {
        const CTradePriceSetting& setting = GetSetting();
        for (const auto& [name, word] : {std::pair("STOCK", setting.afterSecurities),
                                         {"FUTURE", setting.afterFutures},
                                         {"OPTION", setting.afterOptions},
                                         {"HK", setting.afterSubBrokerage}})
            MainLog().Info("CTradeAfterSettingTab {}={}", name, word);
    }

private:
    // A check box and its bit in the after-order word of a market. Boxes with `isOfDerivatives`
    // appear for futures and options only.
    struct Box {
        int id, bit;
        bool isOfDerivatives;
    };
    static constexpr int clearAllId = 1216, quantityId = 1218;
    // When a word is read, any of these bits counts as "clear all", and turning it off removes all
    // three. Turning it on sets only the bit of the market itself.
    static constexpr int anyClearAll =
        AfterOrder::ClearAllSecurities | AfterOrder::ClearAllDerivatives | AfterOrder::ClearAllSubBrokerage;
    static constexpr Box boxes[] = {
        {1222, AfterOrder::ClearSide, false},     {quantityId, AfterOrder::ClearQuantity, false},
        {1219, AfterOrder::ClearPrice, false},    {1220, AfterOrder::ResetOffset, true},
        {1221, AfterOrder::ResetCondition, true},
    };

    static bool Has(const Market& market, const Box& box)
    {
        return !box.isOfDerivatives || market.clearAll == AfterOrder::ClearAllDerivatives;
    }

    // While "clear all" is on, the other boxes are shown empty and disabled, even if their bits
    // are set in the word. StoreMarket relies on this when "clear all" is turned off.
    void ShowMarket(const Market& market) override
    {
        const int word = GetSetting().*market.afterOrder;
        const bool clearsAll = word & anyClearAll;
        CheckDlgButton(clearAllId, clearsAll);
        for (const Box& box : boxes) {
            CheckDlgButton(box.id, !clearsAll && (word & box.bit));
            EnableDlgItem(box.id, !clearsAll && Has(market, box));
            ShowDlgItem(box.id, Has(market, box));
        }
        // The caption from the template has to be read before it is replaced for the first time.
        // Otherwise the text for sub-brokerage would be kept for the other markets, too.
        if (m_quantityCaption.empty())
            m_quantityCaption = GetDlgItemText(quantityId);
        SetDlgItemText(quantityId,
                       market.dealType == NyT_DEAL::SubBrokerage ? LoadString(IDS_CLEAR_SHARES) : m_quantityCaption);
    }

    // Changes only the clear-all bits and the bits of boxes that the market has; all others in the
    // word stay. Turning "clear all" on also sets the bits of these boxes. Turning it off clears
    // them, because ShowMarket has unticked the boxes in the meantime, so the user starts again
    // with none.
    void StoreMarket(const Market& market) override
    {
        int& word = GetSetting().*market.afterOrder;
        const bool clearsAll = IsDlgButtonChecked(clearAllId);
        word = clearsAll ? word | market.clearAll : word & ~anyClearAll;
        for (const Box& box : boxes) {
            if (Has(market, box))
                word = clearsAll || IsDlgButtonChecked(box.id) ? word | box.bit : word & ~box.bit;
        }
    }

    CString m_quantityCaption;
};

// CChoiceTab: a page with three radio buttons. If the stored value is none of them, the first is shown, but the value
// stays until the user chooses.
class CChoiceTab : public CTradeSettingTabBase {
public:
    CChoiceTab(UINT templateId, int CTradePriceSetting::*value)
        : CTradeSettingTabBase(templateId)
        , m_value(value)
    {
    }

    void LoadFromSetting() override
    {
        const UINT id = IDC_FIRST_CHOICE + GetSetting().*m_value;
        // A stored 3 gives the id 1199, which is above 1198, so button 1196 is checked. That sends
        // no click, so OnChosen doesn't run and the 3 is kept.
        CheckRadioButton(IDC_FIRST_CHOICE, IDC_LAST_CHOICE, id <= IDC_LAST_CHOICE ? id : IDC_FIRST_CHOICE);
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnChosen(UINT id) { GetSetting().*m_value = static_cast<int>(id - IDC_FIRST_CHOICE); }

    int CTradePriceSetting::*const m_value;
};

const MessageMap CChoiceTab::s_messages{&CTradeSettingTabBase::s_messages,
                                        {
                                            {Command{IDC_FIRST_CHOICE, IDC_LAST_CHOICE}, &CChoiceTab::OnChosen},
                                        }};

// A page of check boxes, one for each setting.
class CSwitchesTab : public CTradeSettingTabBase {
public:
    // The setting that each check box changes; key: id of the check box.
    using Switches = std::map<UINT, bool CTradePriceSetting::*>;

    CSwitchesTab(UINT templateId, Switches switches)
        : CTradeSettingTabBase(templateId)
        , m_switches(std::move(switches))
    {
    }

    void LoadFromSetting() override
    {
        for (const auto& [id, value] : m_switches)
            CheckDlgButton(id, GetSetting().*value);
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // The message map sends the whole range from 1216 to 1222 here, and at() throws for an unknown
    // id. Each check box of the page in that range therefore needs an entry in `m_switches`.
    void OnClicked(UINT id) { GetSetting().*m_switches.at(id) = IsDlgButtonChecked(id); }

    const Switches m_switches;
};

const MessageMap CSwitchesTab::s_messages{&CTradeSettingTabBase::s_messages,
                                          {
                                              {Command{IDC_FIRST_CHECK, IDC_LAST_CHECK}, &CSwitchesTab::OnClicked},
                                          }};

// CTradeAftDefSettingTab also puts the usual quantities and side in order. No page shows them: they come from the
// broker or from an older settings file.
class CTradeAftDefSettingTab : public CSwitchesTab {
public:
    CTradeAftDefSettingTab()
        : CSwitchesTab(IDD_DEFAULTS, {{1217, &CTradePriceSetting::splitsOddLots}})
    {
    }

    // Corrects the sheet's copy, which Run stores after DoModal has returned. A quantity above the
    // limit of its market becomes 0, not the limit: for securities, 499 pieces stay but 500 become
    // 0. Where the limit is 0, as for the shares of futures, no positive quantity remains.
    void OnOK() override
    {
        auto& stored = GetSetting().markets;
        std::optional<int> side;
        for (const Market& market : markets) {
            if (!(GetAccountMarkets() & market.supportBit))
                continue;
            CTPSettingType& setting = stored[market.dealType];
            setting.defaultPieces = setting.defaultPieces <= market.mostPieces ? setting.defaultPieces : 0;
            setting.defaultShares = setting.defaultShares <= market.mostShares ? setting.defaultShares : 0;
            // The first market with an account sets `side`; in later rounds value_or returns the
            // same side again.
            side = side.value_or(setting.defaultSide);
        }
        stored[NyT_DEAL::Emerging].defaultPieces = stored[NyT_DEAL::Securities].defaultPieces;
        stored[NyT_DEAL::Emerging].defaultShares = stored[NyT_DEAL::Securities].defaultShares;
        // One side applies to all stored deal types, including those without a row in `markets`.
        // If the user has no account in any listed market, `side` is empty and each keeps its own.
        for (auto& [dealType, setting] : stored)
            setting.defaultSide = side.value_or(setting.defaultSide);
    }
};

class CTradeSettingDlg : public CTradeSettingSheet {
public:
    explicit CTradeSettingDlg(CWnd& owner)
        : CTradeSettingSheet(IDS_TRADE_SETTINGS, IDS_DEFAULTS, owner)
    {
        using Setting = CTradePriceSetting;
        // The pages are added in the order of their tabs. CChoiceTab and CSwitchesTab need no
        // derived class for a new setting, because the pointer to the member tells them what to
        // edit.
        Add(std::make_unique<CTradeSettingTab>());
        Add(std::make_unique<CChoiceTab>(IDD_SURFACE, &Setting::entrySurface));
        Add(std::make_unique<CTradeAfterSettingTab>());
        Add(std::make_unique<CSwitchesTab>(IDD_SYNC, CSwitchesTab::Switches{{1216, &Setting::priceToOrder}}));
        Add(std::make_unique<CTradeAftDefSettingTab>());
        Add(std::make_unique<CChoiceTab>(IDD_ODD_SURFACE, &Setting::oddSurface));
    }

private:
    // Restores all defaults, except for the settings that are edited in the safety dialog.
    void RestoreDefaults() override
    {
        // The whole copy is replaced, so whatever must survive is taken back from `before`:
        // `safety`, and the AnyNoConfirmation bits in the after-order word of each market. These
        // are added by |=, which leaves the default bits in place.
        const CTradePriceSetting before = std::exchange(GetSetting(), {});
        GetSetting().safety = before.safety;
        for (const Market& market : markets)
            GetSetting().*market.afterOrder |= before.*market.afterOrder & AfterOrder::AnyNoConfirmation;
    }
};

}  // namespace

void EditTradeSettings(CWnd& owner)
{
    CTradeSettingDlg(owner).Run();
}
