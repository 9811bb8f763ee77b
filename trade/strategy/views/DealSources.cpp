// CViewStrategyDeal: adds legs from files, from the user's positions, and from the galleries behind its buttons.
#include "trade/strategy/views/ViewStrategyDeal.h"

#include "app/settings/Config.h"
#include "modules/common/Messages.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/xml/AttrSet.h"
#include "modules/xml/XmlDoc.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/resources/Resources.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/strategy/StrategyMgr.h"
#include "ui/trade/layout/VeltAppProp.h"

namespace {

constexpr UINT IDS_NOT_WRITTEN = 25708;  // 無法寫入檔案：%s
constexpr UINT IDS_FILE_FILTER = 25709;  // Orders Data(*.xml)|*.xml||
constexpr UINT IDS_INCOMPLETE = 25718;  // 下列商品已到期或無法交易，含有它們的策略未匯入：\n\n%s
constexpr UINT IDS_BAD_FORMAT = 51688;  // 匯入格式不合

constexpr const char *fileRoot = "QrnOrdersFile", *ordersName = "Orders";
constexpr int galleryColumns = 3, galleryRows = 2, scrollBarRoom = 20;

// Lets the user choose a file. Empty when he cancels.
Path AskForFile(CWnd& owner, BOOL opens)
{
    const Path folder = GetConfig().GetUserRoot() / "Strategy";
    if (!MakeFolders(folder))
        return {};
    const HWND window = owner.m_hWnd;
    CFileDialog dialog(opens, "xml", "", OFN_OVERWRITEPROMPT, LoadString(IDS_FILE_FILTER), &owner);
    dialog.SetInitialDir(folder);
    return dialog.DoModal() == IDOK && IsWindow(window) ? Path(std::string(dialog.GetPathName())) : Path();
}

// True if all orders can be read, and their kind of position is known. Without one of its legs, a strategy would be a
// different one.
bool AreAllReadable(pugi::xml_node orders)
{
    return std::ranges::all_of(orders.children("Order"), [](pugi::xml_node element) {
        COrder order;
        return order.Load(*CXmlAttrSet::Create(element, CXmlAttrSet::Access::Read)) && order.offset >= NyT_OFFSET::Open
               && order.offset <= NyT_OFFSET::DayTrade;
    });
}

// Makes a new order with the terms of a stored one. The contract's other data come from the market.
COrder AsNewOrder(const COrder& stored)
{
    COrder order = MakeLegOrder(*FindStrategyContract(stored.prodId), stored.bs, stored.vol);
    const bool isMarket = stored.priceType == NyT_PT::Market;
    order.priceType = isMarket ? NyT_PT::Market : NyT_PT::Limit;
    order.price = isMarket ? 0 : stored.price;
    order.cond = stored.cond;
    order.offset = stored.offset;
    return order;
}

}  // namespace

void CViewStrategyDeal::OnImport()
{
    const Path file = AskForFile(*this, TRUE);
    if (file.empty())
        return;
    constexpr int mostLegs = 500;
    constexpr std::size_t mostBytes = 1 << 20;
    CXmlDoc document;
    const bool isRead = document.LoadFile(file, mostBytes) && document.GetRootNodeName() == fileRoot;
    const pugi::xml_node orders = document.GetRoot().child(ordersName);
    if (isRead && std::ranges::distance(orders.children()) <= mostLegs && AreAllReadable(orders))
        AddStoredLegs(ReadLegs(orders));
    else
        ShowMessageBoxById(this, IDS_BAD_FORMAT);
}

void CViewStrategyDeal::OnExport()
{
    const Path file = AskForFile(*this, FALSE);
    if (file.empty())
        return;
    const CXmlDoc document(fileRoot);
    AppendLegs(document.GetRoot().append_child(ordersName), m_rows.GetLegs());
    if (!document.SaveFile(file))
        ShowMessageBox(this, Format(LoadString(IDS_NOT_WRITTEN), file.string()), MB_ICONERROR);
}

// Asks for the user's positions. When they arrive they replace the legs shown now; legs added until then stay.
void CViewStrategyDeal::OnHoldings()
{
    m_replacedLegs = m_rows.GetLegs();
    OnQuery();
}

void CViewStrategyDeal::ChooseRefStrategy(UINT command)
{
    RefButton& reference = *m_refButtons.at(command - ID_FIRST_GALLERY);
    if (!m_gallery.m_hWnd)
        CDropDown::CreatePopup(m_gallery, *this);
    m_gallery.SetPanes(reference.panes, CStrategyTiles::Buttons::None,
                       [this](const CStrategyPane& pane, CStrategyPane::Action action) {
                           m_galleryDropDown.Close();
                           const HWND self = m_hWnd;
                           if (const CStrategyPackVector packs = pane.Choose(action, *this);
                               IsWindow(self) && !packs.empty())
                               AddStrategyLegs(LegsOf(packs));
                       });
    const int count = static_cast<int>(reference.panes.size());
    const CSize size(std::min(count, galleryColumns) * CStrategyPane::size.cx + scrollBarRoom,
                     (count > galleryColumns ? galleryRows : 1) * CStrategyPane::size.cy + 2);
    m_galleryDropDown.Open(m_gallery, size, reference.button, [this] { m_galleryDropDown.Close(); });
}

// Creates the buttons that open a gallery. "RefView" is the number of its view in the strategy group; the view itself
// need not exist.
void CViewStrategyDeal::CreateRefButtons(IAttrSet& section)
{
    const CVeltAppProp* layout = GetVeltViewFace() ? GetVeltViewFace()->FindTradePaneView(this) : nullptr;
    const auto group = layout ? layout->FindGroup(GroupKind::FirstId + GroupKind::Strategies) : nullptr;
    const auto buttons = section.GetChild("StrategyButtons");
    if (!group || !buttons)
        return;
    const CRect place = GetDlgItemRect(ID_HOLDINGS);
    for (const auto& entry : buttons->GetChildren("StrategyButton")) {
        const auto galleries = group->GetChildren(fmt::format("View-{}", entry->Get<int>("RefView").value_or(-1)));
        const UINT id = ID_FIRST_GALLERY + static_cast<UINT>(m_refButtons.size());
        if (galleries.empty() || id > ID_LAST_GALLERY)
            continue;
        RefButton& reference = *m_refButtons.emplace_back(std::make_unique<RefButton>());
        reference.panes = CStrategyPane::Load(*galleries[0]);
        reference.button.Create(galleries[0]->GetText("Description").value_or("") + " ▼",
                                WS_CHILD | WS_VISIBLE | WS_TABSTOP, place, this, id);
    }
    RecalcLayout();
}

// Adds legs from a file. Each strategy in it becomes a new one, and is left out if one of its legs can't be traded.
void CViewStrategyDeal::AddStoredLegs(const std::vector<StrategyLeg>& stored)
{
    std::set<CString> incomplete;
    std::vector<CString> missing;
    for (const auto& [order, strategyKey] : stored) {
        if (!IsStrategyTradable(order.prodId)) {
            if (!strategyKey.empty())  // an empty key means that the leg belongs to no strategy
                incomplete.insert(strategyKey);
            missing.push_back(CTradeFormatUtil::Describe(order));
        }
    }
    std::map<CString, CString> newKeys = {{"", ""}};
    for (const auto& [order, strategyKey] : stored) {
        if (IsStrategyTradable(order.prodId) && !incomplete.contains(strategyKey))
            AddOrderRow({AsNewOrder(order), newKeys.try_emplace(strategyKey, NewKey()).first->second});
    }
    OnLegsChanged();
    if (!missing.empty())
        ShowMessageBox(this, Format(LoadString(IDS_INCOMPLETE), Join(missing, "\n")));
}
