// The pages of the rates of five tenors: the newest (module 20), and the day's average (module 21).
#include "modules/records/StockKey.h"
#include "panes/bills/ModuleViews.h"
#include "panes/bills/RadioBar.h"
#include "panes/bills/RateChart.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_UNITS_AND_DATE = 60202;                  // 單位：%，百萬元。資料日期：
constexpr UINT IDS_TENOR = 60203, IDS_FIRST_TENOR = 60204;  // 指標利率天期： 1個月 ...
constexpr UINT IDC_HEAD = 10009, IDC_TENORS = 3203;

constexpr int TENOR_MONTHS[] = {1, 3, 6, 9, 12};

// The head of a rate page: title, units, date, and the buttons that choose the tenor.
class CCtrlWnd : public CWnd {
public:
    explicit CCtrlWnd(UINT titleId)
        : m_titleId(titleId)
    {
    }

    BOOL Create(CWnd* parent)
    {
        return CWnd::Create("RateHead", {}, WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, {}, parent, IDC_HEAD)
               && m_tenors.Create(this, IDC_TENORS);
    }

    void SetFont(const CFontSize& font)
    {
        m_font = font;
        m_tenors.SetFont(font);
    }

    void SetDataDate(cstr date)
    {
        m_date = date;
        Invalidate();
    }

    int GetNeededHeight(int width) { return GetTextHeight() + m_tenors.GetNeededHeight(width); }

    CRadioBar m_tenors{{{IDS_TENOR, IDS_FIRST_TENOR, std::size(TENOR_MONTHS)}}};

private:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    int GetTitleHeight() const { return m_font.GetLargerFont(FontKind::Text).GetHeight() + 2 * Measure::cellPadding; }
    int GetTextHeight() const { return GetTitleHeight() + m_font.GetFont(FontKind::Text).GetHeight(); }

    void OnSize()
    {
        const CRect client = GetClientRect();
        m_tenors.MoveWindow({0, GetTextHeight(), client.right, client.bottom});
        Invalidate();
    }

    void OnPaint()
    {
        CPaintDC dc(this);
        const CColorSet& colors = *GetFrameColorSet(this);
        const CRect client = GetClientRect();
        dc.FillSolidRect(client, colors.GetColor(Color::BG));
        dc.SetBkMode(TRANSPARENT);
        dc.SetTextColor(colors.GetColor(Color::Title));
        const auto draw = [&](cstr text, const CFontRef& font, int top, int bottom, UINT alignment) {
            const ScopedFont scoped(dc, font.GetFont());
            dc.DrawText(text, {Measure::cellPadding, top, client.right - Measure::cellPadding, bottom},
                        alignment | DT_VCENTER | DT_SINGLELINE | DT_END_ELLIPSIS);
        };
        draw(LoadString(m_titleId), m_font.GetLargerFont(FontKind::Text), 0, GetTitleHeight(), DT_CENTER);
        draw(LoadString(IDS_UNITS_AND_DATE) + m_date, m_font.GetFont(FontKind::Text), GetTitleHeight(), GetTextHeight(),
             DT_RIGHT);
    }

    UINT m_titleId;
    CFontSize m_font;
    CString m_date = FormatBillDate(nullptr);
};

const MessageMap CCtrlWnd::s_messages{&CWnd::s_messages,
                                      {{WM_SIZE, &CCtrlWnd::OnSize}, {WM_PAINT, &CCtrlWnd::OnPaint}}};

class CRateModuleWnd : public CTickChartBaseModuleWnd {
public:
    CString GetPlace() const override { return GetSymbol(); }
    void ReturnToPlace(cstr place) override { ShowTenor(FindTenor(place)); }

protected:
    CRateModuleWnd(UINT titleId, const char* prefix)
        : CTickChartBaseModuleWnd(std::make_unique<CTickChartModuleWnd>())
        , m_prefix(prefix)
        , m_head(titleId)
    {
    }

private:
    CString IdOf(int tenor) const { return fmt::format("{}{:02}.TW", m_prefix, TENOR_MONTHS[tenor]); }

    int FindTenor(cstr id) const
    {
        for (int tenor = 0; tenor < std::ssize(TENOR_MONTHS); ++tenor) {
            if (EqualsNoCase(IdOf(tenor), id))
                return tenor;
        }
        return 0;
    }

    void ShowTenor(int tenor)
    {
        m_head.m_tenors.Choose(0, tenor);
        ShowSymbol(IdOf(tenor));
    }

    void CreateHead() override
    {
        m_head.Create(this);
        m_head.SetFont(GetFontSize());
        m_head.m_tenors.m_onChosen = [this](int, int tenor) { ShowTenor(tenor); };
    }

    int PlaceHead(int width) override
    {
        const int height = m_head.GetNeededHeight(width);
        m_head.MoveWindow({0, 0, width, height});
        return height;
    }

    void SetHeadFont(const CFontSize& font) override { m_head.SetFont(font); }
    void OnDateChanged(cstr date) override { m_head.SetDataDate(date); }

    void ShowAsked(cstr symbol) override { ShowTenor(FindTenor(symbol)); }

    const char* m_prefix;
    CCtrlWnd m_head;
};

class CTickChartChequeSymbolRateBaseModuleWnd : public CRateModuleWnd {
public:
    CTickChartChequeSymbolRateBaseModuleWnd()
        : CRateModuleWnd(60201, "RIT")  // 成交分盤利率走勢圖
    {
    }
};

class CTickChartChequeAccRateBaseModuleWnd : public CRateModuleWnd {
public:
    CTickChartChequeAccRateBaseModuleWnd()
        : CRateModuleWnd(60324, "RI")  // 成交累計利率走勢圖
    {
    }
};

constexpr UINT IDS_RATES_PAGE = 42181, IDS_AVERAGES_PAGE = 42182;

const ModuleView<CTickChartChequeSymbolRateBaseModuleWnd> rates{20, IDS_RATES_PAGE};
const ModuleView<CTickChartChequeAccRateBaseModuleWnd> averages{21, IDS_AVERAGES_PAGE};

}  // namespace
