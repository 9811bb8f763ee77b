/*
 * Remembers for each window where alert marks were painted, and decides from the store's history
 * whether a mark shows. Painting code calls DrawAlertMark, which records the mark and draws it;
 * mouse handling then tests points against these records. When the store reports an alert or a
 * reset, the manager invalidates the recorded rectangles concerned and refreshes the inspectors
 * that a click has opened. The free functions work on one shared manager, which exists between
 * InitKeloSymbolAlertMgr and FiniKeloSymbolAlertMgr.
 */
#include "ui/alerts/AlertMarks.h"

#include "app/MainFrameInterface.h"
#include "modules/alerts/AlertData.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Icon.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

#include <ranges>
#include <utility>

namespace {

constexpr UINT IDI_ALERT_MARK = 7063;
constexpr UINT IDS_ALERTS_TODAY = 46129;  // 今日警示 %d 次

int ColorOf(AlertDirection direction)
{
    return direction == AlertDirection::Long    ? Color::PriceUp
           : direction == AlertDirection::Short ? Color::PriceDown
                                                : Color::HeadingText;
}

class CAlertMarkMgr final : public IKeloSymbolAlertMgr, private IKeloSymbolAlertDataEvent {
public:
    explicit CAlertMarkMgr(IKeloSymbolAlertData& store)
        : m_store(store)
    {
        m_store.RegisterSink(*this);
    }

    // Pairs with the registration in the constructor, so that the store doesn't report to a
    // manager that is gone.
    ~CAlertMarkMgr() override { m_store.UnregisterSink(*this); }

    void RegisterMarks(CWnd& window, std::span<const AlertIconItem> items) override
    {
        // Windows are painted often, so entries of destroyed windows are swept out only when a
        // window without an entry registers.
        if (!m_marks.contains(window.m_hWnd))
            std::erase_if(m_marks, [](const auto& entry) { return !IsWindow(entry.first); });
        std::vector<AlertIconItem>& marks = m_marks[window.m_hWnd];
        for (const AlertIconItem& item : items) {
            // The direction plays no part here: a window keeps one mark per symbol. If a list
            // scrolls and symbol A moves to the row where B was, A's old mark goes because of its
            // symbol, and B's because of its place.
            std::erase_if(marks, [&](const AlertIconItem& old) {
                return EqualsNoCase(old.symbol, item.symbol) || old.rect.Intersects(item.rect);
            });
            marks.push_back(item);
        }
    }

    void RemoveMarks(const CWnd& window, cstr symbol) override
    {
        // Uses find, not [], so that a window without marks doesn't get an empty entry.
        if (const auto found = m_marks.find(window.m_hWnd); found != m_marks.end())
            std::erase_if(found->second, [&](const AlertIconItem& mark) {
                return symbol.empty() || EqualsNoCase(mark.symbol, symbol);
            });
    }

    bool HasMarks(std::span<const AlertIconItem> items) const override
    {
        return std::ranges::any_of(items, [this](const AlertIconItem& item) { return FindLatest(item) != nullptr; });
    }

    void DrawMarks(CWnd& window, CDC& dc, std::span<const AlertIconItem> items) const override
    {
        for (const AlertIconItem& item : items) {
            // The colour follows the newest alert that fits the item's tab. With tab Any, a Long
            // alert followed by a Short one gives PriceDown; with tab Long, the same history still
            // gives PriceUp.
            if (const SharedAlert latest = FindLatest(item); latest && !item.rect.IsRectEmpty())
                DrawIconPicture(dc, IDI_ALERT_MARK, item.rect, std::min(item.rect.Width(), item.rect.Height()),
                                GetFrameColorSet(&window)->GetColor(ColorOf(latest->direction)));
        }
    }

    bool OnMarkMouse(MarkMouse action, CWnd& window, CPoint point) override
    {
        const std::optional<AlertIconItem> mark = FindShownMark(window, point);
        if (!mark) {
            // The tip goes away only when a mouse event off the marks gets here, so a window must
            // also pass on moves that miss them.
            WithdrawTip();
            return false;
        }
        SetCursor(LoadCursor(IDC_HAND));
        if (action == MarkMouse::Click)
            Inspect(window, *mark);
        else
            OfferTip(window, *mark);
        return true;
    }

    bool IsOverMark(const CWnd& window, CPoint point) const override
    {
        return FindShownMark(window, point).has_value();
    }

    std::vector<SharedAlert> FetchInspectorAlerts(const IKeloSymbolAlertInspector& inspector, int first,
                                                  int count) const override
    {
        // The history runs from oldest to newest, so it is read backwards. With 10 alerts, `first`
        // 3 and `count` 4, the result is the alerts with index 6, 5, 4 and 3. A `first` beyond the
        // end gives an empty page; neither number may be negative.
        const std::span<const SharedAlert> all = m_store.GetSymbolHistory(inspector.GetSymbol());
        const auto page = all | std::views::reverse | std::views::drop(first) | std::views::take(count);
        return {page.begin(), page.end()};
    }

    int GetInspectorAlertCount(const IKeloSymbolAlertInspector& inspector) const override
    {
        return m_store.GetTriggerCount(inspector.GetSymbol(), AlertDirection::Any);
    }

    // Does nothing for an inspector that isn't in the set, so it can be called more than once.
    void DetachInspector(IKeloSymbolAlertInspector& inspector) override { m_inspectors.erase(&inspector); }

private:
    void OnAlert(const SharedAlert& alert) override { Repaint(alert->symbol); }
    void OnReset() override { Repaint({}); }

    // Repaints the alert marks of a symbol; without a symbol, all marks.
    void Repaint(cstr symbol)
    {
        const auto isMeant = [&](cstr shown) { return symbol.empty() || EqualsNoCase(shown, symbol); };
        // InvalidateRect only asks for painting later, so DrawAlertMark doesn't change m_marks
        // during this loop. A handle can still be in the map after its window is gone, hence the
        // test for null.
        for (const auto& [handle, marks] : m_marks) {
            for (const AlertIconItem& mark : marks) {
                if (CWnd* window = isMeant(mark.symbol) ? CWnd::FromHandle(handle) : nullptr)
                    window->InvalidateRect(mark.rect);
            }
        }
        // The loop runs over the set itself, so RefreshAndRedraw must not detach its inspector.
        for (IKeloSymbolAlertInspector* inspector : m_inspectors) {
            if (isMeant(inspector->GetSymbol()))
                inspector->RefreshAndRedraw();
        }
    }

    // Searches from the newest alert back to the first one that fits the tab; null means that the
    // mark is hidden.
    SharedAlert FindLatest(const AlertIconItem& item) const
    {
        for (const SharedAlert& alert : m_store.GetSymbolHistory(item.symbol) | std::views::reverse) {
            if (item.tab == AlertDirection::Any || alert->direction == item.tab)
                return alert;
        }
        return nullptr;
    }

    // Hidden marks are registered too, so being inside the rectangle isn't enough: the symbol must
    // also have a fitting alert. The result is a copy and doesn't depend on m_marks afterwards.
    std::optional<AlertIconItem> FindShownMark(const CWnd& window, CPoint point) const
    {
        if (const auto found = m_marks.find(window.m_hWnd); found != m_marks.end()) {
            for (const AlertIconItem& mark : found->second) {
                if (mark.rect.PtInRect(point) && FindLatest(mark))
                    return mark;
            }
        }
        return std::nullopt;
    }

    void OfferTip(CWnd& window, const AlertIconItem& mark)
    {
        // One tip control serves all windows. It is created again when the mouse gets to a mark
        // under another top-level window.
        if (m_tip.GetParent() != window.GetTopLevelWindow()) {
            m_tip.DestroyWindow();
            m_tip.Create(window.GetTopLevelWindow());
        }
        // Not null, because OnMarkMouse passes only marks for which FindShownMark has just found
        // an alert.
        const SharedAlert latest = FindLatest(mark);
        const CString count = Format(LoadString(IDS_ALERTS_TODAY), m_store.GetTriggerCount(mark.symbol, mark.tab));
        const CString text = FormatAlertTime(latest->triggerClock) + " " + latest->sensorName + "\n" + count;
        // Each mouse move over a mark comes here. An unchanged offer leaves the tip alone; a new
        // alert changes the text and so replaces the tip.
        if (m_tipOffer == std::tuple(window.m_hWnd, mark.rect, text))
            return;
        WithdrawTip();
        m_tipOffer = {window.m_hWnd, mark.rect, text};
        m_tip.AddTool(&window, text, &mark.rect);
    }

    void WithdrawTip()
    {
        // Clears the offer and tests the old one in a single step, so moves away from the marks
        // cost nothing when no tip is offered.
        if (std::exchange(m_tipOffer, std::nullopt))
            m_tip.DelAllTools();
    }

    void Inspect(const CWnd& window, const AlertIconItem& mark)
    {
        // Without a host among the ancestors the click opens nothing, though OnMarkMouse still
        // returns true.
        IAlertInspectorHost* const host = window.FindAncestor<IAlertInspectorHost>();
        if (!host)
            return;
        CPoint below(mark.rect.left, mark.rect.bottom);
        window.ClientToScreen(&below);
        IKeloSymbolAlertInspector& inspector = host->GetAlertInspector();
        // A host can return the same inspector for several marks; the set then holds it once, and
        // only its symbol and place change. The symbol is set before Show because
        // FetchInspectorAlerts asks the inspector for it.
        m_inspectors.insert(&inspector);
        inspector.SetSymbol(mark.symbol);
        inspector.MoveTo(below);
        inspector.Show(true);
    }

    IKeloSymbolAlertData& m_store;
    // Rectangles in client coordinates, including those of marks that are hidden now.
    std::map<HWND, std::vector<AlertIconItem>> m_marks;
    std::set<IKeloSymbolAlertInspector*> m_inspectors;  // inspectors that a click on a mark has opened
    CToolTipCtrl m_tip;
    // The tip that is shown now: its window, the area that it belongs to, and its text.
    std::optional<std::tuple<HWND, CRect, CString>> m_tipOffer;
};

std::unique_ptr<CAlertMarkMgr> s_manager;

}  // namespace

void InitKeloSymbolAlertMgr(IKeloSymbolAlertData& store)
{
    // A later call keeps the existing manager with its marks and its store, and ignores the new
    // argument.
    if (!s_manager)
        s_manager = std::make_unique<CAlertMarkMgr>(store);
}

void FiniKeloSymbolAlertMgr()
{
    s_manager.reset();
}

IKeloSymbolAlertMgr* GetIKeloSymbolAlertMgr()
{
    return s_manager.get();
}

void DrawAlertMark(CWnd& window, CDC& dc, const AlertIconItem& item)
{
    if (!s_manager)
        return;
    // The record is removed as well, so that a mark that isn't painted can't be clicked.
    if (const IMainFrame* frame = GetMainFrame(&window); frame && frame->IsPlainFullScreen())
        return s_manager->RemoveMarks(window, item.symbol);
    // Registers the mark even if the symbol has no alert yet. Otherwise Repaint would have no
    // rectangle to invalidate when the first alert comes.
    s_manager->RegisterMarks(window, {&item, 1});
    s_manager->DrawMarks(window, dc, {&item, 1});
}

void RemoveAlertMarks(const CWnd& window)
{
    if (s_manager)
        s_manager->RemoveMarks(window, {});
}

bool PassMouseToAlertMarks(MarkMouse action, CWnd& window, CPoint point)
{
    return s_manager && s_manager->OnMarkMouse(action, window, point);
}

bool IsOverAlertMark(const CWnd& window, CPoint point)
{
    return s_manager && s_manager->IsOverMark(window, point);
}

CString FormatAlertTime(int hhmmss)
{
    // 93005 gives 9, 930 % 100 = 30 and 5, so "09:30:05".
    return fmt::format("{:02}:{:02}:{:02}", hhmmss / 10000, hhmmss / 100 % 100, hhmmss % 100);
}
