/*
 * Guides the user through a wizard that ends in one suggested combination. All pages refer to one
 * Assistant: the trend and detail pages write the user's view of the market to its state, and the
 * suggestion pages turn their choices into a suggestion and store its pack. RunStrategyWizard adds
 * either three pages or the single quick-pick page, depending on the rule name, and returns the
 * pack if the user finishes. The detail page is skipped in both directions when a view has a
 * single sub-class.
 */
#include "trade/strategy/gallery/StrategyWizard.h"

#include "modules/common/Messages.h"
#include "platform/bars/FrameLayout.h"
#include "platform/controls/Edit.h"
#include "platform/controls/ListCtrl.h"
#include "platform/controls/Static.h"
#include "platform/dialogs/PropertySheet.h"
#include "platform/drawing/ImageList.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "trade/strategy/gallery/StrategyPane.h"
#include "ui/widgets/VELSpinBox.h"

namespace {

constexpr UINT IDD_QUICK_PICK = 26010, IDD_TREND = 26011, IDD_DETAIL = 26012, IDD_RESULT = 26013;
constexpr UINT IDB_REFRESH = 26026, IDB_CATEGORIES = 26027;
// Radio buttons have consecutive ids from ID_FIRST_CHOICE on. On the suggestion pages, the two for
// volatility follow directly after the page's own group.
constexpr int ID_FIRST_CHOICE = 1196, ID_REFRESH = 1101, ID_LIST = 26089;

constexpr UINT IDS_ADD_STRATEGY = 63564;      // 加入策略
constexpr UINT IDS_OK = 63565;                // 確定
constexpr UINT IDS_ENTER_VALUE = 63566;       // 請輸入參數
constexpr UINT IDS_RANGE_REVERSED = 63567;    // 請確保參數1小於參數2
constexpr UINT IDS_SUPPORT_TOO_HIGH = 63568;  // 支撐價位值大於加權指數值%d
constexpr UINT IDS_SUGGESTED = 63590;         // (建議)
constexpr UINT IDS_INPUTS_BASE = 63641;  // 請輸入行情滿足點%d, 盤整期間約%d天, 盤整區間%d~%d, 支撐價位%d, 壓力價位%d
constexpr UINT IDS_SUMMARIES_BASE = 63651;  // 滿足點 %d, 盤整 %d 天, 盤整區間 %d ~ %d, 支撐價 %d, 壓力價 %d
constexpr UINT IDS_RANGE_SUMMARY = 63653;       // 盤整區間 %d ~ %d
constexpr UINT IDS_PRODUCT = 63660;             // 商品名稱
constexpr UINT IDS_QUANTITY = 63661;            // 數量
constexpr UINT IDS_RESISTANCE_TOO_LOW = 63663;  // 壓力價位值小於加權指數值%d

// Results of OnWizardNext and OnWizardBack: 0 goes to the adjacent page, -1 stays, and any other
// value is the template id of the page to show.
constexpr LRESULT neighbourPage = 0, stayOnPage = -1;

// Returns the number of the text that asks the user for a value of this kind, counted from IDS_INPUTS_BASE. The texts
// from IDS_SUMMARIES_BASE on have the same order. DaysAndRange has two texts; this is the one about the days.
UINT TextOffsetOf(ParamKind kind)
{
    switch (kind) {
    case ParamKind::DaysAndRange: return 1;
    case ParamKind::Support: return 3;
    case ParamKind::Resistance: return 4;
    // Also reached for ParamKind::None, whose text the pages hide or leave empty.
    default: return 0;
    }
}

// Assistant: the data shared by all pages of the wizard.
struct Assistant {
    // References into the shared tables, looked up from the state at each call, so they follow the
    // user's latest choice. SubClass throws if the index doesn't belong to the current view.
    const TrendView& View() const { return GetTrendViews()[state.view]; }
    const TrendSubClass& SubClass() const { return View().subClasses.at(state.subClass); }

    const CRuleBase market;
    StrategyWizardState state;
    // Replaced at each refresh of a suggestion page. It has no legs when nothing is suggested, and
    // then the wizard can't be finished.
    CStrategyPack pack;
};

// A radio button with a picture above its text.
class CPictureChoice : public CButton {
protected:
    Content PlaceContent(const CRect& face) const override
    {
        CRect picture = face.Deflated(Measure::cellPadding, Measure::cellPadding);
        // The text takes one row at the bottom of the face. Picture and text are each centred in
        // their own part.
        const CRect text = TakeStrip(picture, Side::Bottom, Measure::row);
        return {picture.Centered(GetBitmap().GetSize()),
                text.Centered({GetFont()->GetTextWidth(GetWindowText()), text.Height()})};
    }
};

class CAssistantPage : public CPropertyPage {
public:
    CAssistantPage(UINT templateId, Assistant& assistant)
        : CPropertyPage(templateId)
        , m_assistant(assistant)
    {
    }

protected:
    BOOL OnInitDialog() override
    {
        // Created first, because the pages add tools through SetPicture as soon as this method has
        // returned to them.
        m_tips.Create(this);
        return CPropertyPage::OnInitDialog();
    }

    void SetPicture(int id, StrategyPicture picture, cstr tip)
    {
        // The same id may belong to a button or to a static control, so both are tried.
        if (auto* button = GetDlgItemAs<CButton>(id))
            button->SetBitmap(GetStrategyPicture(picture));
        if (auto* frame = GetDlgItemAs<CStatic>(id)) {
            frame->SetBitmap(GetStrategyPicture(picture));
            // A static control without SS_NOTIFY lets mouse messages through to the dialog, and
            // its tooltip wouldn't appear.
            frame->ModifyStyle(0, SS_NOTIFY);
        }
        // The picture of a control can change several times, so its old tip is removed before the
        // new one is added.
        m_tips.DelTool(GetDlgItem(id));
        m_tips.AddTool(GetDlgItem(id), tip);
    }

    void SetPictureChoice(int id, StrategyPicture picture)
    {
        // The control is subclassed before its picture is set, so that the picture goes to the
        // CPictureChoice. The pointer in the vector keeps the object at a fixed address while
        // further choices are added.
        m_choices.emplace_back(std::make_unique<CPictureChoice>())->SubclassDlgItem(id, this);
        SetPicture(id, picture, GetDlgItemText(id));
    }

    // Returns which of `count` consecutive radio buttons is checked.
    template <class Choice>
    std::optional<Choice> GetChoice(int firstId, int count) const
    {
        // GetCheckedRadioButton returns 0 if none is checked. With 1196 as the first id, a checked
        // 1198 gives the choice with value 2, so the buttons must have the order of the
        // enumerators.
        const int checked = GetCheckedRadioButton(firstId, firstId + count - 1);
        return checked ? std::optional(static_cast<Choice>(checked - firstId)) : std::nullopt;
    }

    Assistant& m_assistant;

private:
    std::vector<std::unique_ptr<CPictureChoice>> m_choices;
    CToolTipCtrl m_tips;
};

// Base of the pages that suggest a strategy. The suggestion changes with each choice.
class CSuggestionPage : public CAssistantPage {
public:
    CSuggestionPage(UINT templateId, Assistant& assistant, int firstVolatilityId, UINT finishTextId)
        : CAssistantPage(templateId, assistant)
        , m_firstVolatilityId(firstVolatilityId)
        , m_finishTextId(finishTextId)
    {
    }

    // Runs each time the page is shown: earlier pages may have changed the state, and the
    // suggestion must be made again from it.
    BOOL OnSetActive() override
    {
        GetSheet()->SetDlgItemText(ID_WIZFINISH, LoadString(m_finishTextId));
        Refresh();
        return TRUE;
    }

protected:
    virtual StrategySuggestion Suggest(std::optional<VolatilityView> volatility) const = 0;
    virtual void Show(const StrategySuggestion& suggestion) = 0;

    BOOL OnInitDialog() override
    {
        CAssistantPage::OnInitDialog();
        SetPicture(ID_REFRESH, {IDB_REFRESH}, GetDlgItemText(ID_REFRESH));
        // Preselects the suggested volatility. Without one, neither button is checked, and Suggest
        // gets an empty optional until the user decides.
        if (const int suggested = GetSuggestedId())
            CheckDlgButton(suggested, BST_CHECKED);
        return TRUE;
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Returns the id of the radio button for the suggested volatility, or 0 if there is no
    // suggestion. On the quick-pick page, whose first volatility button is 1201, a view with value
    // 1 gives 1202.
    int GetSuggestedId() const
    {
        const auto view = CRuleBase::GetSuggestedVolatility();
        return view ? m_firstVolatilityId + static_cast<int>(*view) : 0;
    }

    void Refresh()
    {
        const CString mark = LoadString(IDS_SUGGESTED);
        for (int id = m_firstVolatilityId; GetSuggestedId() && id <= m_firstVolatilityId + 1; ++id) {
            CString text = GetDlgItemText(id);
            // The old mark is removed first, or it would be appended again at each refresh.
            text.Replace(mark, "");
            SetDlgItemText(id, id == GetSuggestedId() ? CString(text + mark) : text);
        }
        const StrategySuggestion suggestion = Suggest(GetChoice<VolatilityView>(m_firstVolatilityId, 2));
        // Stored at each refresh and not when the wizard ends, so the pack matches what the page
        // shows when the user presses Finish.
        m_assistant.pack = suggestion.pack;
        Show(suggestion);
        // Back makes sense only with several pages, and Finish is enabled only when the suggestion
        // has legs.
        GetSheet()->SetWizardButtons((GetSheet()->GetPageCount() > 1 ? PSWIZB_BACK : 0)
                                     | (suggestion.pack.legs.empty() ? PSWIZB_DISABLEDFINISH : PSWIZB_FINISH));
    }

    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind)
    {
        // The base class goes first, so that a text colour it sets can't replace the one for the
        // suggested choice.
        const HBRUSH ground = CAssistantPage::OnCtlColor(dc, control, kind);
        if (GetSuggestedId() && control->GetDlgCtrlID() == GetSuggestedId())
            dc->SetTextColor(GetTheme().up);
        return ground;
    }

    const int m_firstVolatilityId;
    const UINT m_finishTextId;
};

// Seven ids, 1196 to 1202, cover the largest page: five categories and two volatilities. A larger
// group would need a wider range here, or its last buttons wouldn't refresh the suggestion.
const MessageMap CSuggestionPage::s_messages{
    &CPropertyPage::s_messages,
    {
        {Command{ID_REFRESH}, &CSuggestionPage::Refresh},
        {Command{ID_FIRST_CHOICE, ID_FIRST_CHOICE + 6}, &CSuggestionPage::Refresh},
        {WM_CTLCOLOR, &CSuggestionPage::OnCtlColor},
    }};

class C3VStrategySetting : public CSuggestionPage {
public:
    explicit C3VStrategySetting(Assistant& assistant)
        : CSuggestionPage(IDD_QUICK_PICK, assistant, ID_FIRST_CHOICE + categoryCount, IDS_OK)
    {
    }

private:
    static constexpr int categoryCount = 5;
    static constexpr int ID_PICTURE = 1151, ID_NO_STRATEGY = 1152, ID_NAME = 1153;

    BOOL OnInitDialog() override
    {
        CSuggestionPage::OnInitDialog();
        for (int category = 0; category < categoryCount; ++category)
            SetPictureChoice(ID_FIRST_CHOICE + category, {IDB_CATEGORIES, category});
        GetDlgItemAs<CListCtrl>(ID_LIST)->InsertColumn(0, LoadString(IDS_PRODUCT), LVCFMT_LEFT, 180);
        GetDlgItemAs<CListCtrl>(ID_LIST)->InsertColumn(1, LoadString(IDS_QUANTITY), LVCFMT_RIGHT, 50);
        GetSheet()->ShowDlgItem(ID_WIZBACK, false);
        return TRUE;
    }

    StrategySuggestion Suggest(std::optional<VolatilityView> volatility) const override
    {
        // This page doesn't ask for a month; the market rules choose it. An unchecked category is
        // passed on as an empty optional.
        const CRuleBase& market = m_assistant.market;
        return market.Suggest(market.ChooseQuickPickMonth(), GetChoice<MarketCategory>(ID_FIRST_CHOICE, categoryCount),
                              volatility);
    }

    void Show(const StrategySuggestion& suggestion) override
    {
        SetDlgItemText(ID_NAME, LoadString(suggestion.nameId));
        SetPicture(ID_PICTURE, suggestion.picture, LoadString(suggestion.nameId));
        CListCtrl& list = *GetDlgItemAs<CListCtrl>(ID_LIST);
        list.DeleteAllItems();
        // One row for each leg, with quantity 1 for a bought and -1 for a sold one.
        for (const auto& [contract, side] : suggestion.pack.legs)
            list.SetItemText(list.InsertItem(list.GetItemCount(), contract.name), 1, side == NyT_BS::Buy ? "1" : "-1");
        // The list and the note that there is no strategy take turns: exactly one of them is
        // visible.
        ShowDlgItem(ID_LIST, list.GetItemCount() > 0);
        ShowDlgItem(ID_NO_STRATEGY, list.GetItemCount() == 0);
    }
};

class CTrendPropertyPage : public CAssistantPage {
public:
    explicit CTrendPropertyPage(Assistant& assistant)
        : CAssistantPage(IDD_TREND, assistant)
    {
    }

    BOOL OnSetActive() override
    {
        // This is the first page, so Back is hidden. OnWizardNext shows it again for the pages
        // that follow.
        GetSheet()->ShowDlgItem(ID_WIZBACK, false);
        return TRUE;
    }

    LRESULT OnWizardNext() override
    {
        GetSheet()->ShowDlgItem(ID_WIZBACK, true);
        // Replaces the whole state, so a sub-class or price from an earlier pass through the
        // wizard can't remain with the new view.
        m_assistant.state = {.view =
                                 GetChoice<int>(ID_FIRST_CHOICE, static_cast<int>(GetTrendViews().size())).value_or(0)};
        // With one sub-class there is nothing to choose on the detail page, so the wizard goes
        // straight to the result.
        return m_assistant.View().subClasses.size() == 1 ? IDD_RESULT : neighbourPage;
    }

private:
    BOOL OnInitDialog() override
    {
        CAssistantPage::OnInitDialog();
        // The buttons are in the order of the views, so the number of the checked button is the
        // index of the view.
        for (int id = ID_FIRST_CHOICE; const TrendView& view : GetTrendViews())
            SetPictureChoice(id++, view.picture);
        CheckDlgButton(ID_FIRST_CHOICE, BST_CHECKED);
        return TRUE;
    }
};

// The page for details of the user's view of the market, with the prices or days that it needs.
class CTDetailPropertyPage : public CAssistantPage {
public:
    explicit CTDetailPropertyPage(Assistant& assistant)
        : CAssistantPage(IDD_DETAIL, assistant)
    {
    }

    BOOL OnSetActive() override
    {
        // Fills the page only if the view differs from the one last shown. Coming back from the
        // result with the same view thus keeps what the user typed. m_shownView starts at -1, so
        // the first visit always fills it.
        if (std::exchange(m_shownView, m_assistant.state.view) != m_assistant.state.view)
            FillList();
        return TRUE;
    }

    LRESULT OnWizardBack() override { return CheckFields() ? neighbourPage : stayOnPage; }

    LRESULT OnWizardNext() override
    {
        // Going on also checks the level and needs a selected sub-class; going back checks only
        // the fields.
        if (!CheckFields() || !CheckLevel() || List().GetSelectedCount() == 0)
            return stayOnPage;
        // The first field is stored both as days and as price. What the sub-class asks for decides
        // which of them is read later.
        m_assistant.state = {m_shownView, m_shownSubClass, Value(First), Value(First), Value(Low), Value(High)};
        return neighbourPage;
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // The values are offsets from the first id of the fields and of the spin boxes. Low, for
    // example, has field 1122 and spin box 26110.
    enum Field { First, Low, High, FieldCount };
    static constexpr int ID_FIRST_FIELD = 1121, ID_FIRST_SPIN = 26109;
    static constexpr int ID_PICTURE = 1151, ID_FIRST_GROUP = 1153, ID_RANGE_GROUP = 1154, ID_FIRST_LABEL = 1155,
                         ID_UNIT = 1156, ID_RANGE_LABEL = 1157, ID_RANGE_SEPARATOR = 1158;
    static constexpr int mostValue = 99999, usualDays = 5, usualHalfRange = 100;

    CListCtrl& List() const { return *GetDlgItemAs<CListCtrl>(ID_LIST); }
    // Uses what this page shows and not the shared state, which gets the sub-class only when the
    // user goes on.
    ParamKind Asks() const { return GetTrendViews()[m_shownView].subClasses[m_shownSubClass].asks; }
    int Value(Field field) const { return m_spins[field].GetValue(); }
    // The price without its decimals, or 1, the smallest value of the spin boxes, if there is no
    // price.
    int GetLevel() const { return static_cast<int>(m_assistant.market.GetSeriesLastPrice().value_or(1)); }

    BOOL OnInitDialog() override
    {
        CAssistantPage::OnInitDialog();
        for (int field = 0; field < FieldCount; ++field) {
            m_spins[field].SubclassDlgItem(ID_FIRST_SPIN + field, this);
            m_spins[field].SetBuddy(GetDlgItem(ID_FIRST_FIELD + field));
            m_spins[field].SetRange(1, mostValue);
        }
        List().ModifyStyle(0, LVS_NOCOLUMNHEADER | LVS_SINGLESEL);
        List().InsertColumn(0, "", LVCFMT_LEFT, List().GetClientRect().Width());
        return TRUE;
    }

    void DoDataExchange(CDataExchange* exchange) override
    {
        for (CVELSpinBox& spin : m_spins) {
            // Nothing is written to the controls when data are loaded, so the defaults from
            // ShowFields stay. On saving, the value read is dropped, because Value asks the spin
            // boxes directly.
            if (int value = 0; exchange->m_bSaveAndValidate)
                DDX_SpinBox(exchange, spin, value);
        }
    }

    void FillList()
    {
        const TrendView& view = m_assistant.View();
        SetPicture(ID_PICTURE, view.picture, LoadString(view.nameId));
        m_pictures.Create(view.subClassStrip, Measure::largeIcon, 0, CLR_NONE);
        // The list view refers to the image list without copying it, so the pictures are a member
        // and not a local variable.
        List().SetImageList(&m_pictures, LVSIL_SMALL);
        List().DeleteAllItems();
        for (int row = 0; row < std::ssize(view.subClasses); ++row)
            List().InsertItem(row, LoadString(view.subClasses[row].nameId), row);
        // Called before the selection, because m_shownSubClass may still be an index of the
        // previous view. OnItemChanged then finds sub-class 0 already shown and doesn't set the
        // fields a second time.
        ShowFields(0);
        List().SelectItem(0);
    }

    void OnItemChanged(NMLISTVIEW* change)
    {
        // The notification also comes when a row loses its selection or the focus moves. Choosing
        // the current row again must not reset values that the user has typed.
        if ((change->uNewState & LVIS_SELECTED) && change->iItem != m_shownSubClass)
            ShowFields(change->iItem);
    }

    void ShowFields(int subClass)
    {
        m_shownSubClass = subClass;
        const bool asksRange = Asks() == ParamKind::DaysAndRange;
        for (const int id : {ID_FIRST_GROUP, ID_FIRST_LABEL, ID_FIRST_FIELD, ID_FIRST_SPIN})
            ShowDlgItem(id, Asks() != ParamKind::None);
        // The range and the unit are visible only for DaysAndRange; the first field is visible for
        // every kind but None.
        for (const int id : {ID_UNIT, ID_RANGE_GROUP, ID_RANGE_LABEL, ID_RANGE_SEPARATOR, ID_FIRST_FIELD + Low,
                             ID_FIRST_SPIN + Low, ID_FIRST_FIELD + High, ID_FIRST_SPIN + High})
            ShowDlgItem(id, asksRange);
        const CString label = LoadString(IDS_INPUTS_BASE + TextOffsetOf(Asks()));
        // The label is the part before the placeholder: "盤整期間約%d天" becomes "盤整期間約".
        SetDlgItemText(ID_FIRST_LABEL, label.Left(label.Find('%')));

        const auto strike = m_assistant.market.GetAtTheMoneyStrike(OptionMonth::Near);
        m_spins[First].SetValue(asksRange ? usualDays : GetLevel());
        // At a strike of 18000 the range starts as 17900 to 18100. Without a strike it covers all
        // permitted values, 1 to 99999.
        m_spins[Low].SetValue(strike ? *strike - usualHalfRange : 1);
        m_spins[High].SetValue(strike ? *strike + usualHalfRange : mostValue);
    }

    bool Refuse(Field field, cstr why)
    {
        // The handle is taken before the message box, which handles messages while it is open. The
        // page may be gone when it returns, so the handle is checked before the focus is set.
        const HWND input = HandleOf(GetDlgItem(ID_FIRST_FIELD + field));
        ShowMessageBox(this, why);
        if (IsWindow(input))
            GotoDlgCtrl(FromHandle(input));
        return false;
    }

    bool CheckFields()
    {
        // Low and High are checked even while hidden; they then hold the defaults from ShowFields.
        for (const Field field : {First, Low, High}) {
            if (Trimmed(GetDlgItemText(ID_FIRST_FIELD + field)).empty())
                return Refuse(field, LoadString(IDS_ENTER_VALUE));
        }
        // Equal limits are accepted. Refuse returns false, so the whole expression is the result.
        return Value(Low) <= Value(High) || Refuse(Low, LoadString(IDS_RANGE_REVERSED));
    }

    bool CheckLevel()
    {
        // At a level of 18000, a support of 18100 is refused, while 18000 passes. The level itself
        // is thus valid for both kinds, and it is what ShowFields suggests.
        if (Asks() == ParamKind::Support && Value(First) > GetLevel())
            return Refuse(First, Format(LoadString(IDS_SUPPORT_TOO_HIGH), GetLevel()));
        if (Asks() == ParamKind::Resistance && Value(First) < GetLevel())
            return Refuse(First, Format(LoadString(IDS_RESISTANCE_TOO_LOW), GetLevel()));
        return true;
    }

    CImageList m_pictures;
    CVELSpinBox m_spins[FieldCount];
    int m_shownView = -1, m_shownSubClass = 0;
};

const MessageMap CTDetailPropertyPage::s_messages{
    &CPropertyPage::s_messages,
    {
        {Notification{LVN_ITEMCHANGED, ID_LIST}, &CTDetailPropertyPage::OnItemChanged},
    }};

class C3VResultPropertyPage : public CSuggestionPage {
public:
    explicit C3VResultPropertyPage(Assistant& assistant)
        : CSuggestionPage(IDD_RESULT, assistant, ID_FIRST_CHOICE + monthCount, IDS_ADD_STRATEGY)
    {
    }

    BOOL OnSetActive() override
    {
        ShowSummary();
        return CSuggestionPage::OnSetActive();
    }

    // The counterpart of the jump in CTrendPropertyPage::OnWizardNext: both must test the same
    // condition, or Back would lead to a detail page that the user never saw.
    LRESULT OnWizardBack() override { return m_assistant.View().subClasses.size() == 1 ? IDD_TREND : neighbourPage; }

private:
    static constexpr int monthCount = 3;
    static constexpr int ID_VIEW_PICTURE = 1151, ID_SUB_CLASS_PICTURE = 1152, ID_VALUE = 1153, ID_RANGE = 1154,
                         ID_NAME = 1155, ID_PICTURE = 1156, ID_SUB_CLASS = 1157;

    BOOL OnInitDialog() override
    {
        // The first month is checked from the start, so the first suggestion already has one.
        CheckDlgButton(ID_FIRST_CHOICE, BST_CHECKED);
        return CSuggestionPage::OnInitDialog();
    }

    void ShowSummary()
    {
        const StrategyWizardState& state = m_assistant.state;
        const TrendView& view = m_assistant.View();
        const ParamKind asks = m_assistant.SubClass().asks;
        const CString subClass = LoadString(m_assistant.SubClass().nameId);
        SetPicture(ID_VIEW_PICTURE, view.picture, LoadString(view.nameId));
        SetPicture(ID_SUB_CLASS_PICTURE, {view.subClassStrip, state.subClass}, subClass);
        SetDlgItemText(ID_SUB_CLASS, subClass);

        const bool asksRange = asks == ParamKind::DaysAndRange;
        // For DaysAndRange, 5 days give "盤整 5 天" here, and the range follows in its own control.
        // The other kinds show the price. For None the text is formatted but not shown.
        const CString value =
            Format(LoadString(IDS_SUMMARIES_BASE + TextOffsetOf(asks)), asksRange ? state.days : state.price);
        SetDlgItemText(ID_VALUE, asks != ParamKind::None ? value : CString());
        SetDlgItemText(ID_RANGE,
                       asksRange ? Format(LoadString(IDS_RANGE_SUMMARY), state.rangeLow, state.rangeHigh) : CString());
    }

    StrategySuggestion Suggest(std::optional<VolatilityView> volatility) const override
    {
        const CRuleBase& market = m_assistant.market;
        const OptionMonth month = GetChoice<OptionMonth>(ID_FIRST_CHOICE, monthCount).value_or(OptionMonth::Near);
        // The days to expiry are those of the chosen month, so another month can change how the
        // same view is classified, not just which contracts are used.
        const MarketFacts facts{market.GetSeriesLastPrice(), market.GetDaysToExpiry(month)};
        return market.Suggest(month, ClassifyMarketView(m_assistant.state, facts), volatility);
    }

    void Show(const StrategySuggestion& suggestion) override
    {
        SetDlgItemText(ID_NAME, LoadString(suggestion.nameId));
        SetPicture(ID_PICTURE, suggestion.picture, LoadString(suggestion.nameId));
    }
};

}  // namespace

CStrategyPackVector RunStrategyWizard(cstr ruleName, cstr caption, CWnd& owner)
{
    // Declared before the pages, which keep a reference to it, and so destroyed after them. The
    // pages in turn outlive the sheet that points to them.
    Assistant assistant;
    CTrendPropertyPage trend(assistant);
    CTDetailPropertyPage detail(assistant);
    C3VResultPropertyPage result(assistant);
    C3VStrategySetting quickPick(assistant);

    CPropertySheet sheet(caption, &owner);
    sheet.SetWizardMode();
    if (ruleName == "CRule33") {
        // The order matters, since the pages move to their neighbours: view, details, result.
        sheet.AddPage(&trend);
        sheet.AddPage(&detail);
        sheet.AddPage(&result);
    } else if (ruleName == "CRule34") {
        sheet.AddPage(&quickPick);
    }
    // An unknown rule name leaves the sheet without pages, and it isn't opened. Cancelling also
    // gives an empty result, even though a pack may already have been stored.
    if (sheet.GetPageCount() == 0 || sheet.DoModal() != ID_WIZFINISH || assistant.pack.legs.empty())
        return {};
    return {assistant.pack};
}
