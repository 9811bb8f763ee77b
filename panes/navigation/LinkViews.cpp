// The root windows that are a grid of links.
#include "app/MainFrameInterface.h"
#include "app/PageFunctions.h"
#include "app/StockMgrUtil.h"
#include "app/UserValues.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/login/LoginInfo.h"
#include "modules/quotes/Connection.h"
#include "modules/records/StockKey.h"
#include "modules/utility/TextUtil.h"
#include "pages/config/MenuConfig.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panes/navigation/VELLinkGridWnd.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_NOTHING_FOUND = 47262;  // 找不到相關資料
constexpr UINT IDS_NO_CHOICES = 47263;     // 無選擇項目
constexpr UINT IDC_GRID = 9570;

using Items = std::vector<CVELLinkGridWnd::Item>;

// Cuts everything from the first ";" off a query and returns it: each link adds it to the address that it opens.
CString TakeSuffix(CString& query)
{
    // A ";" at the very start does not count, and the query then stays whole. "5,2;A" becomes
    // "5,2" and returns ";A".
    const int start = query.Find(';');
    const CString suffix = start > 0 ? query.Mid(start) : CString();
    query.resize(query.size() - suffix.size());
    return suffix;
}

// The frame shared by the views below: it owns the grid, keeps it as large as the window and
// passes on keys. A derived class reads the page's query in Rebuild, hands its links to Show and
// opens a chosen one in Open. Rebuild runs again whenever the groups, the news providers or the
// connection change, so it must work from the query each time.
class CGridViewWnd : public CChildViewWnd {
public:
    explicit CGridViewWnd(std::unique_ptr<CVELLinkGridWnd> grid)
        : m_grid(std::move(grid))
    {
    }

    void InitialUpdate() override
    {
        // The grid must exist before Rebuild fills it, and before the quote manager can send
        // events that lead there.
        m_grid->Create(nullptr, "", WS_CHILD | WS_VISIBLE, GetClientRect(), this, IDC_GRID);
        // The callback may hold `this`, because the view owns the grid. Without a main frame a
        // choice does nothing.
        m_grid->m_onChosen = [this](const CVELLinkGridWnd::Item& item) {
            if (IMainFrame* frame = GetMainFrame(this))
                Open(*frame, item.value);
        };
        GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
        Rebuild();
    }

    // The place is the index of the highlighted link as text. On the way back SetHotItem ignores
    // an index that the grid no longer has.
    CString GetPlace() const override { return std::to_string(m_grid->GetHotItem()); }
    void ReturnToPlace(cstr place) override { m_grid->SetHotItem(ToInt(place)); }

protected:
    virtual void Rebuild() = 0;
    virtual void Open(IMainFrame& frame, cstr value) = 0;

    CString GetQuery() const { return GetViewDocument()->GetPageUrl().GetQuery(); }

    // Returns whether the grid took new contents. Callers set the highlighted link only then, so
    // that a rebuild with the same links leaves the user's choice alone.
    bool Show(cstr title, Items items, int columns, cstr message = {})
    {
        const CString shown = title.empty() ? LoadString(IDS_NOTHING_FOUND) : title;
        // The first title stays: a later rebuild does not rename the document.
        if (GetViewDocument()->GetTitle().empty())
            GetViewDocument()->SetTitle(shown);
        return m_grid->SetItems(shown, std::move(items), columns, message);
    }

    const std::unique_ptr<CVELLinkGridWnd> m_grid;

private:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnSize() { m_grid->MoveWindow(GetClientRect()); }
    void OnKeyDown(UINT key) { m_grid->OnKey(key); }

    void OnDestroy()
    {
        // The manager may be gone by now. If it is still there, it must forget the handle of this
        // window, which is about to become invalid.
        if (GetStockMgr())
            GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
        Default();
    }

    void OnQuoteEvent(int event, const NyDNotify*)
    {
        if (event == NyDEvent::GroupTypeChange || event == NyDEvent::GroupChange
            || event == NyDEvent::NewsProviderChange)
            Rebuild();
    }

    // Fills the grid anew after a login, because the user may have other rights.
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice)
    {
        // The kind is tested first, so that `notice` is read only for a call.
        if (kind == VelsNotify::Call && notice->code == VelsCall::ConnectionState)
            Rebuild();
    }
};

const MessageMap CGridViewWnd::s_messages{&CWnd::s_messages,
                                          {
                                              {WM_SIZE, &CGridViewWnd::OnSize},
                                              {WM_KEYDOWN, &CGridViewWnd::OnKeyDown},
                                              {WM_DESTROY, &CGridViewWnd::OnDestroy},
                                              {WM_QUOTE_EVENT, &CGridViewWnd::OnQuoteEvent},
                                              {WM_LOGIN_EVENT, &CGridViewWnd::OnLoginEvent},
                                          }};

// Returns one bit for the user's order router, to compare with a node's orderRouterKinds: 4 for
// kind 1, 2 for kind 3, 1 for the others. Without a broker it is 0, which matches no restricted
// node.
int GetOrderRouterKindMask()
{
    const TORInfo router = VELSGetTORInfo();
    if (router.brokerId.empty())
        return 0;
    return router.kind == 1 ? 4 : router.kind == 3 ? 2 : 1;
}

// A map of the menu configuration: "module://5?map[,chosen item][;suffix]"
class CNavigationViewWnd : public CGridViewWnd {
public:
    CNavigationViewWnd()
        : CGridViewWnd(std::make_unique<CVELNavigateGridWnd>())
    {
    }

private:
    void Rebuild() override
    {
        // The suffix is cut off first, so that it can't get into the index read at the end.
        // "7,3;A" means map 7, chosen item 3, and ";A" for each link.
        CString query = GetQuery();
        m_suffix = TakeSuffix(query);
        // An unknown map is treated as an empty one and not as an error.
        const CVELMap map = GetMenuConfig().GetMap(ToInt(query)).value_or(CVELMap());
        Items items;
        for (CNode node : map.nodes) {
            // A node without router kinds is for everybody; otherwise one common bit is enough. A
            // node with 5 is for the masks 4 and 1, but not for 2.
            const bool isForUser =
                node.orderRouterKinds == 0 || (node.orderRouterKinds & GetOrderRouterKindMask()) != 0;
            // The user's rights are asked for only if the address contains the marker.
            if (isForUser && (!node.url.Contains(";EXCHAUTH:") || IsUIFuncAllowed(node.url)))
                items.push_back({node.name, node.url});
        }
        // The index counts the links that are shown, after the nodes not meant for this user have
        // been left out.
        if (Show(map.name, std::move(items), map.columns, LoadString(IDS_NO_CHOICES)))
            m_grid->SetHotItem(ToInt(GetSubstringAfter(query, ",")));
    }

    void Open(IMainFrame& frame, cstr url) override { frame.ExecuteFunction(PageFunction::Address, url + m_suffix); }

    CString m_suffix;
};

// Links in a work-space of their own, which stays open when the user types a symbol.
class CNavigationWnd : public CNavigationViewWnd {
    BOOL CanTakeSymbol(cstr) const override { return TRUE; }
};

// The sub-groups of a symbol group: "module://4?class,group?function[,columns][;suffix]"
class CLinkViewWnd : public CGridViewWnd {
public:
    CLinkViewWnd()
        : CGridViewWnd(std::make_unique<CVELLinkGridWnd>())
    {
    }

private:
    static constexpr int futuresClass = 3, optionsClass = 5, usualColumns = 4;

    // Looks up the product row under the group's symbols, joined by commas. A missing row, or one
    // too short for the column, counts as not hidden.
    static bool IsHiddenOptionProduct(const SymbolGroup& group)
    {
        constexpr int productTable = 17;
        constexpr std::size_t hiddenColumn = 5;
        const TextRow* product = CStockKey::GetInfoStringArray(productTable, Join(group.symbols, ","));
        return product && product->size() > hiddenColumn && ToInt((*product)[hiddenColumn]) == 1;
    }

    void Rebuild() override
    {
        // "3,AB?12,5;X" gives class 3, group AB, function 12, five columns and the suffix ";X".
        // The suffix must be gone before the number of columns is read from the rest.
        const CString group = GetSubstringBefore(GetQuery(), "?");
        CString action = GetSubstringAfter(GetQuery(), "?");
        m_suffix = TakeSuffix(action);
        m_groupClass = ToInt(group);
        m_groupId = GetSubstringAfter(group, ",");
        m_function = ToInt(action);

        // Without a function the links could open nothing, so no group is looked up and the page
        // says that nothing was found.
        const SymbolGroup* found =
            action.empty() ? nullptr : GetStockMgr()->GetSymbolListMgr().FindGroup(m_groupClass, m_groupId);
        Items items;
        for (const SymbolGroup& part : found ? std::span(found->groups) : std::span<const SymbolGroup>()) {
            if (m_groupClass != optionsClass || !IsHiddenOptionProduct(part))
                items.push_back({part.name, part.id});
        }
        // Taken before `items` is moved away below. If there are items, `found` can't be null.
        const CString title = items.empty() ? CString() : found->name;
        if (Show(title, std::move(items), action.Contains(",") ? ToInt(GetSubstringAfter(action, ",")) : usualColumns))
            m_grid->SetHotItem(0);
    }

    void Open(IMainFrame& frame, cstr id) override
    {
        // Futures and options keep their class number as list type, the other classes are one
        // higher: class 1, group AB, link 7 and suffix ";X" give "2,AB,7;X".
        const int listType =
            m_groupClass == futuresClass || m_groupClass == optionsClass ? m_groupClass : m_groupClass + 1;
        frame.ExecuteFunction(m_function, fmt::format("{},{},{}{}", listType, m_groupId, id, m_suffix));
    }

    int m_groupClass = 1;
    CString m_groupId;
    int m_function = 0;
    CString m_suffix;
};

const ModuleView<CLinkViewWnd> linkView{4};
const ModuleView<CNavigationViewWnd> navigationView{5};
const ModuleView<CNavigationWnd> workspaceNavigationView{15};

}  // namespace
