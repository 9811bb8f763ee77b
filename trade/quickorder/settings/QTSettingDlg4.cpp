/*
 * Lets the user edit the settings of one quick order window in a property sheet with three pages.
 * The sheet works on its own copy, and the caller's settings change only when the user confirms
 * with OK. A page fills its controls from the copy when it becomes active and writes them back
 * when it is left, which is how a switch on the keys page reaches the general page. An invalid
 * quantity makes the general page refuse to be left. The defaults button changes just the controls
 * of its page, so the copy follows when that page is saved.
 */
#include "trade/quickorder/settings/QTSettingDlg4.h"

#include "modules/common/Messages.h"
#include "modules/common/WindowUtil.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/TypedNumber.h"
#include "platform/dialogs/PropertySheet.h"
#include "platform/drawing/SystemMetrics.h"
#include "trade/mit/TaskMgr.h"
#include "trade/quickorder/settings/QTModeData4.h"
#include "ui/colors/ColorListCtrl.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDD_GENERAL = 11055, IDD_KEYS = 11056, IDD_COLORS = 11057;

constexpr UINT IDS_TITLE = 59700;                // 功能設定
constexpr UINT IDS_NO_QUANTITY = 37460;          // 請填入委託數量
constexpr UINT IDS_BAD_QUANTITY = 59590;         // 委託數量輸入錯誤
constexpr UINT IDS_QUANTITY_TOO_HIGH = 63109;    // 委託數量超過上限499張
constexpr UINT IDS_ASK_NO_CONFIRMATION = 63110;  // 確定關閉交易確認視窗?
constexpr UINT IDS_ASK_TOUCH_ORDERS = 59775;     // 啟動MIT下單?
constexpr UINT IDS_DELETE_TOUCH_ORDERS = 59783;  // 請務必確認觸價條件單均已刪除，再關閉此選項。
constexpr UINT IDS_BETTER_TICKS = 59777;         // Better價%d檔價
// Offsets 0 and 1 are buy and sell, and adding 2 gives the texts with a range: 59779 + 1 + 2 =
// 59782 is the simulated sell price with a range.
constexpr UINT IDS_SIMULATED_PRICE_BASE = 59779, IDS_MARKET_PRICE_BASE = 59784;  // buy, sell; with a range: buy, sell
// The texts lie close together: three columns take 59740 to 59742, and the 14 colours 59743 to
// 59756. A fourth column would show the first colour's text.
constexpr UINT IDS_COLUMN_BASE = 59740, IDS_COLOR_BASE = 59743, IDS_FONT_SIZE_BASE = 59760;
constexpr UINT IDS_TOUCH_EXAMPLE = 22610;

constexpr int IDC_DEFAULTS = 1101;

// Base of the pages. All pages edit the same copy of the settings, so each shows what the others have changed.
class CQTModePage : public CPropertyPage {
protected:
    // Keeps a reference, so the settings must outlive the page.
    CQTModePage(UINT templateId, CQTModeData4& settings)
        : CPropertyPage(templateId)
        , m_settings(settings)
    {
    }

    virtual void LoadFromSettings(const CQTModeData4& settings) = 0;
    virtual bool SaveToSettings() = 0;  // copies the page's entries to the settings; false: one of them is invalid
    // The empty braces build default settings. They go to the controls and not to m_settings, so
    // cancelling the sheet still discards them.
    virtual void SetDefaultSetting() { LoadFromSettings({}); }

    CComboBox& Combo(int id) const { return *GetDlgItemAs<CComboBox>(id); }

    BOOL OnSetActive() override
    {
        // Loads at every activation, not just the first, because another page may have changed the
        // shared copy in between.
        LoadFromSettings(m_settings);
        return TRUE;
    }
    // Returning false keeps the page active, so the user can correct the entry.
    BOOL OnKillActive() override { return SaveToSettings(); }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    CQTModeData4& m_settings;
};

// The entry names the base function, but a call through a pointer to a virtual member reaches the
// override, so the general page's warning also runs.
const MessageMap CQTModePage::s_messages{&CPropertyPage::s_messages,
                                         {
                                             {Command{IDC_DEFAULTS}, &CQTModePage::SetDefaultSetting},
                                         }};

class CQTModePP4_1 : public CQTModePage {
public:
    explicit CQTModePP4_1(CQTModeData4& settings)
        : CQTModePage(IDD_GENERAL, settings)
    {
    }

private:
    // Quantities use the ids 1121 to 1128. An id needs to be unique only within its page: 26139 is
    // also the font size box of the colours page.
    enum Control : int {
        FirstQuantity = 1121,
        Example = 1160,
        SingleClick = 1196,
        DoubleClick = 1197,
        RightButton = 1216,
        NoConfirmation = 1217,
        Spread = 1218,
        TouchOrders = 1219,
        SpreadStep = 26139,
        SpreadCount = 26140,
        TouchBuyPrice = 26141,
        TouchSellPrice = 26142,
    };
    static constexpr int quantityCount = 8, mostQuantity = 499;

    BOOL OnInitDialog() override
    {
        // The choices are added in rising order from 1, so index and value differ by one.
        // LoadFromSettings and SaveToSettings rely on this when they subtract and add 1.
        for (int step = 1; step <= CQTModeData4::mostSpreadPt; ++step)
            Combo(SpreadStep).AddString(std::to_string(step));
        for (int count = 1; count <= CQTModeData4::mostSpreadNum; ++count)
            Combo(SpreadCount).AddString(std::to_string(count));
        FillTouchPrices(Combo(TouchBuyPrice), 0);
        FillTouchPrices(Combo(TouchSellPrice), 1);
        return CQTModePage::OnInitDialog();
    }

    // Stores the price code as item data, because the texts differ between simulated and real
    // trading while the codes don't. From 0 upwards, a code is simply the number of ticks.
    static void FillTouchPrices(CComboBox& box, int sideOffset)
    {
        const bool isSimulated = DealMgr()->IsTradeSimType(CDealMgr::SimQuestion::IsSimulated);
        const UINT first = (isSimulated ? IDS_SIMULATED_PRICE_BASE : IDS_MARKET_PRICE_BASE) + sideOffset;
        box.AddString(LoadString(first), static_cast<DWORD_PTR>(MITPriceCode::Market));
        box.AddString(LoadString(first + 2), static_cast<DWORD_PTR>(MITPriceCode::MarketWithRange));
        for (int ticks = 0; ticks <= MITPriceCode::MostTicks; ++ticks)
            box.AddString(Format(LoadString(IDS_BETTER_TICKS), ticks), ticks);
    }

    void LoadFromSettings(const CQTModeData4& settings) override
    {
        // Boxes beyond the end of a short list are emptied, and the user has to fill them before
        // the page can be saved.
        for (int index = 0; index < quantityCount; ++index)
            SetDlgItemText(FirstQuantity + index,
                           index < std::ssize(settings.volList) ? std::to_string(settings.volList[index]) : "");
        CheckRadioButton(SingleClick, DoubleClick, settings.dblClk ? DoubleClick : SingleClick);
        CheckDlgButton(RightButton, settings.rBtnDel);
        CheckDlgButton(NoConfirmation, settings.noConfirmation);
        // Shows the effective value, so the box is clear while the keys are enabled. Saving the
        // page in that state also clears the stored spreadOrder.
        CheckDlgButton(Spread, settings.GetSpreadOrder());
        Combo(SpreadStep).SetCurSel(settings.spreadPt - 1);
        Combo(SpreadCount).SetCurSel(settings.spreadNum - 1);
        CheckDlgButton(TouchOrders, settings.mitEnable);
        Combo(TouchBuyPrice).SetCurSel(Combo(TouchBuyPrice).FindItemData(settings.mitBuyPrice));
        Combo(TouchSellPrice).SetCurSel(Combo(TouchSellPrice).FindItemData(settings.mitSellPrice));
        // Must come last, since it reads the check boxes set above.
        EnableControls();
    }

    bool SaveToSettings() override
    {
        // The quantities are read before anything is assigned, so a refused entry leaves the
        // settings wholly unchanged.
        const std::optional<std::vector<int>> quantities = ReadQuantities();
        if (!quantities)
            return false;
        // The cast to int restores negative codes, which were widened to DWORD_PTR when the list
        // was filled.
        const auto codeOf = [&](int id) { return static_cast<int>(Combo(id).GetItemData(Combo(id).GetCurSel())); };
        m_settings.volList = *quantities;
        m_settings.dblClk = IsDlgButtonChecked(DoubleClick);
        m_settings.rBtnDel = IsDlgButtonChecked(RightButton);
        m_settings.noConfirmation = IsDlgButtonChecked(NoConfirmation);
        m_settings.spreadOrder = IsDlgButtonChecked(Spread);
        m_settings.spreadPt = Combo(SpreadStep).GetCurSel() + 1;
        m_settings.spreadNum = Combo(SpreadCount).GetCurSel() + 1;
        m_settings.mitEnable = IsDlgButtonChecked(TouchOrders);
        m_settings.mitBuyPrice = codeOf(TouchBuyPrice);
        m_settings.mitSellPrice = codeOf(TouchSellPrice);
        return true;
    }

    void SetDefaultSetting() override
    {
        MainLog().Info("CQTModePP4_1::SetDefaultSetting()--User UnCheck the ConfirmCheck Setting");
        // The question has to be put before the defaults are loaded, because they clear this check
        // box. The message is a reminder and doesn't stop the reset.
        if (IsDlgButtonChecked(TouchOrders) && AreTouchOrdersWaiting())
            ShowMessageBoxById(this, IDS_DELETE_TOUCH_ORDERS);
        LoadFromSettings({});
    }

    // Stops at the first invalid box, so the user gets one message, and puts the focus there. The
    // result is either a list of eight quantities or nothing.
    std::optional<std::vector<int>> ReadQuantities()
    {
        std::vector<int> quantities;
        for (int id = FirstQuantity; id < FirstQuantity + quantityCount; ++id) {
            const auto quantity = ReadTypedNumber(GetDlgItemText(id), {.most = mostQuantity});
            if (!quantity) {
                const EntryFault fault = quantity.error();
                ShowMessageBoxById(this, fault == EntryFault::Empty      ? IDS_NO_QUANTITY
                                         : fault == EntryFault::TooLarge ? IDS_QUANTITY_TOO_HIGH
                                                                         : IDS_BAD_QUANTITY);
                GotoDlgCtrl(GetDlgItem(id));
                return std::nullopt;
            }
            // The cast loses nothing, since larger values than 499 have been refused above.
            quantities.push_back(static_cast<int>(*quantity));
        }
        return quantities;
    }

    void EnableControls()
    {
        // The key switch belongs to another page, so its saved value is used. The price and step
        // boxes follow the check boxes on the screen, which may not have been saved yet.
        EnableDlgItem(Spread, !m_settings.keyEnable);
        for (const int id : {SpreadStep, SpreadCount})
            EnableDlgItem(id, IsDlgButtonChecked(Spread));
        for (const int id : {TouchBuyPrice, TouchSellPrice})
            EnableDlgItem(id, IsDlgButtonChecked(TouchOrders));
    }

    void OnCheckWindowConfirmCheck()
    {
        // The box has already changed when its click is reported, so refusing means clearing it
        // again. Doing that by CheckDlgButton sends no new click, and the question doesn't repeat.
        if (IsDlgButtonChecked(NoConfirmation)
            && ShowMessageBoxById(this, IDS_ASK_NO_CONFIRMATION, MB_OKCANCEL) != IDOK)
            CheckDlgButton(NoConfirmation, false);
        // Logged after the question, so the entry tells the final state and not the first click.
        MainLog().Info("CQTModePP4_1::OnCheckWindowConfirmCheck()--User {} the ConfirmCheck Setting",
                       IsDlgButtonChecked(NoConfirmation) ? "Check" : "UnCheck");
    }

    void OnTouchOrders()
    {
        // Switching off brings a reminder but goes ahead; switching on needs a Yes, and any other
        // answer clears the box.
        if (!IsDlgButtonChecked(TouchOrders))
            ShowMessageBoxById(this, IDS_DELETE_TOUCH_ORDERS);
        else if (ShowMessageBoxById(this, IDS_ASK_TOUCH_ORDERS, MB_YESNO) != IDYES)
            CheckDlgButton(TouchOrders, false);
        // Runs after a possible refusal, so the price boxes match the state that remains.
        EnableControls();
    }

    void OnExample() { ShowMessageBoxById(this, IDS_TOUCH_EXAMPLE, MB_ICONINFORMATION); }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;
};

const MessageMap CQTModePP4_1::s_messages{&CQTModePage::s_messages,
                                          {
                                              {Command{Spread}, &CQTModePP4_1::EnableControls},
                                              {Command{NoConfirmation}, &CQTModePP4_1::OnCheckWindowConfirmCheck},
                                              {Command{TouchOrders}, &CQTModePP4_1::OnTouchOrders},
                                              {Command{Example}, &CQTModePP4_1::OnExample},
                                          }};

class CQTModePP4_2 : public CQTModePage {
public:
    explicit CQTModePP4_2(CQTModeData4& settings)
        : CQTModePage(IDD_KEYS, settings)
    {
    }

private:
    // The box of a function is FirstFunction plus its KeyFunction number, so the nine boxes need
    // the consecutive ids 1220 to 1228.
    enum Control : int { Enable = 1216, FirstFunction = 1220 };

    void LoadFromSettings(const CQTModeData4& settings) override
    {
        CheckDlgButton(Enable, settings.keyEnable);
        for (int function = 0; function < KeyFunction::Count; ++function)
            CheckDlgButton(FirstFunction + function, std::ranges::count(settings.keyList, function) > 0);
        EnableControls();
    }

    // Rebuilds the list in rising order, which drops duplicates and unknown numbers. Disabled
    // boxes are read too, so the choice of functions survives while the keys are switched off.
    bool SaveToSettings() override
    {
        m_settings.keyEnable = IsDlgButtonChecked(Enable);
        m_settings.keyList.clear();
        for (int function = 0; function < KeyFunction::Count; ++function) {
            if (IsDlgButtonChecked(FirstFunction + function))
                m_settings.keyList.push_back(function);
        }
        return true;
    }

    void EnableControls()
    {
        for (int function = 0; function < KeyFunction::Count; ++function)
            EnableDlgItem(FirstFunction + function, IsDlgButtonChecked(Enable));
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;
};

const MessageMap CQTModePP4_2::s_messages{&CQTModePage::s_messages,
                                          {
                                              {Command{Enable}, &CQTModePP4_2::EnableControls},
                                          }};

// A colour list whose rows are the LadderColor values in order. It also carries the special values
// that aren't RGB colours, so that editing one colour doesn't lose the others.
class CSelectFieldColorListCtrl4 : public CColorListCtrl {
public:
    enum Column : int { Name, Ground, Text, ColumnCount };

    // The cell's text is the source of the value, so TextToColor must be able to reverse what
    // ColorToText writes.
    COLORREF GetValue(int row, int column) const { return TextToColor(GetItemText(row, column)); }

private:
    std::optional<COLORREF> GetDefaultColor(int row, int column) const override
    {
        const LadderInk usual = GetDefaultInk(LadderColor{row});
        return column == Ground ? usual.ground : usual.text;
    }

    CString ColorToText(COLORREF color) const override
    {
        // The conversion to a signed number gives these values the leading minus sign by which
        // TextToColor recognises them. A value below 0x80000000 would get none.
        return color >= GREEN_OR_RED ? CString(std::to_string(static_cast<int>(color)))
                                     : CColorListCtrl::ColorToText(color);
    }

    COLORREF TextToColor(cstr text) const override
    {
        // For example, "-2" gives 0xFFFFFFFE, the same bits as the signed number.
        return text.starts_with('-') ? static_cast<COLORREF>(ToInt(text)) : CColorListCtrl::TextToColor(text);
    }
};

class CQTModePP4_3 : public CQTModePage {
public:
    explicit CQTModePP4_3(CQTModeData4& settings)
        : CQTModePage(IDD_COLORS, settings)
    {
    }

private:
    using List = CSelectFieldColorListCtrl4;
    enum Control : int { Colors = 26089, FontSize = 26139 };

    // Ties m_colors to the list control of the dialog; before this has run, the member has no
    // window to work on.
    void DoDataExchange(CDataExchange* exchange) override { DDX_Control(exchange, Colors, m_colors); }

    BOOL OnInitDialog() override
    {
        // Called first here, unlike on the general page, because it runs the data exchange that
        // attaches m_colors, which the lines below use.
        CQTModePage::OnInitDialog();
        for (int size = 0; size < CQTModeData4::fontSizeCount; ++size)
            Combo(FontSize).AddString(LoadString(IDS_FONT_SIZE_BASE + size));
        // Leaves room for the vertical scroll bar. A client width of 320 with a bar of 17 gives
        // three columns of 101.
        const int width = (m_colors.GetClientRect().Width() - GetSystemMetrics(SM_CXVSCROLL)) / List::ColumnCount;
        for (int column = 0; column < List::ColumnCount; ++column)
            m_colors.InsertColumn(column, LoadString(IDS_COLUMN_BASE + column), LVCFMT_LEFT, width);
        m_colors.SetExtendedStyle(m_colors.GetExtendedStyle() | LVS_EX_GRIDLINES);
        m_colors.SetPalette(CColorSet::GetPalette(0));
        m_colors.SetColorColumn(List::Ground);
        m_colors.SetColorColumn(List::Text);
        // The rows must exist before LoadFromSettings colours their cells, and their order must be
        // that of LadderColor.
        for (int row = 0; row < std::ssize(m_settings.colors); ++row)
            m_colors.InsertItem(row, LoadString(IDS_COLOR_BASE + row));
        return TRUE;
    }

    void LoadFromSettings(const CQTModeData4& settings) override
    {
        Combo(FontSize).SetCurSel(settings.fontSize);
        for (int row = 0; row < std::ssize(settings.colors); ++row) {
            // Shows the stored colours and not those of GetItemColor, which would replace special
            // values by defaults and so lose them at the next save.
            m_colors.SetCellColor(row, List::Ground, settings.colors[row].ground);
            m_colors.SetCellColor(row, List::Text, settings.colors[row].text);
        }
    }

    bool SaveToSettings() override
    {
        m_settings.fontSize = Combo(FontSize).GetCurSel();
        for (int row = 0; row < std::ssize(m_settings.colors); ++row)
            m_settings.colors[row] = {m_colors.GetValue(row, List::Ground), m_colors.GetValue(row, List::Text)};
        return true;
    }

    List m_colors;
};

class CQTSettingDlg4 : public CPropertySheet {
public:
    CQTSettingDlg4(CWnd& owner, const CQTModeData4& settings)
        : CPropertySheet(IDS_TITLE, &owner)
        , m_settings(settings)
    {
        AddPage(&m_general);
        AddPage(&m_keys);
        AddPage(&m_colors);
    }

    const CQTModeData4& GetSettings() const { return m_settings; }

private:
    // Declared before the pages, which refer to it, so it is built before them and destroyed after
    // them.
    CQTModeData4 m_settings;
    CQTModePP4_1 m_general{m_settings};
    CQTModePP4_2 m_keys{m_settings};
    CQTModePP4_3 m_colors{m_settings};
};

}  // namespace

// Returns true if the user confirmed, and false if he cancelled; then `settings` is untouched.
// Pages he never opened haven't written anything, so their values come back as they were passed
// in.
bool EditQuickTradeSettings(CWnd& owner, CQTModeData4& settings)
{
    CQTSettingDlg4 sheet(owner, settings);
    if (velDoModal(sheet) != IDOK)
        return false;
    settings = sheet.GetSettings();
    return true;
}
