// Rows of the deal view from its saved layout, from files, and from the galleries behind its buttons.
#include "trade/strategy/views/ViewStrategyDeal.h"

#include "app/settings/Config.h"
#include "modules/common/Messages.h"
#include "modules/trade/logic/OrderUtil.h"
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
constexpr UINT IDS_BAD_FORMAT = 51688;   // 匯入格式不合

constexpr const char* fileRoot = "QrnOrdersFile";
constexpr int madeByDealView = 0x400;  // in an order's "Flags"
constexpr int galleryColumns = 3, galleryRows = 2, scrollBarRoom = 20;

// Empty when the user gives up.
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

// Of a file only the terms count; what kind of contract it is, the market knows.
std::optional<COrder> ReadLeg(const IAttrSet& element, bool isOwn)
{
    COrder stored;
    const bool isOurs = stored.Load(element) && (element.Get<int>("Flags").value_or(0) & madeByDealView);
    const CSymbolInfoFutOpt* contract = isOurs ? FindStrategyContract(stored.prodId) : nullptr;
    if (!contract)
        return std::nullopt;
    if (stored.sendState == SendState::Unknown)
        stored.resultText = COrderUtil::OrderCheckErrorString(ORDER_UNANSWERED);
    if (isOwn)
        return stored;
    COrder order = MakeLegOrder(*contract, stored.bs, stored.vol);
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
    CXmlDoc document;
    if (document.LoadFile(file) && document.GetRootNodeName() == fileRoot
        && std::ranges::distance(document.GetRoot().child("Orders").children()) <= mostLegs)
        LoadOrders(*CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read), false);
    else
        ShowMessageBoxById(this, IDS_BAD_FORMAT);
}

void CViewStrategyDeal::OnExport()
{
    const Path file = AskForFile(*this, FALSE);
    if (file.empty())
        return;
    const CXmlDoc document(fileRoot);
    StoreOrders(*CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write));
    if (!document.SaveFile(file))
        ShowMessageBox(this, Format(LoadString(IDS_NOT_WRITTEN), file.string()), MB_ICONERROR);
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

// "RefView" counts the views of the strategy group, which need not have been made.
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

// A strategy from a file is a new one each time.
void CViewStrategyDeal::LoadOrders(IAttrSet& parent, bool areOwn)
{
    const auto orders = parent.GetChild("Orders");
    if (!orders)
        return;
    std::map<CString, CString> newKeys = {{"", ""}};
    for (const auto& element : orders->GetChildren("Order")) {
        const CString key = element->GetText("Strategy").value_or("");
        if (auto order = ReadLeg(*element, areOwn)) {
            const bool isTicked = !areOwn || order->isTicked;
            auto row = std::make_unique<CDealRow>(
                StrategyLeg{std::move(*order), areOwn ? key : newKeys.try_emplace(key, NewKey()).first->second});
            GetReport().CheckItem(*GetReport().AddRecord(std::move(row)), TICK_COLUMN, isTicked);
        }
    }
    OnLegsChanged();
}

void CViewStrategyDeal::StoreOrders(IAttrSet& parent)
{
    const CXmlDoc orders("Orders");
    for (const CDealRow* row : GetRows<CDealRow>()) {
        auto [order, strategyKey] = row->GetLeg();
        order.isTicked = row->GetItem(TICK_COLUMN)->IsChecked();
        if (!row->IsLocked())
            order.accountId.clear();  // the view's is taken at each sending
        const auto element = CXmlAttrSet::Create(orders.GetRoot().append_child("Order"), CXmlAttrSet::Access::Write);
        order.Save(*element);
        element->Set("Flags", madeByDealView);
        element->SetText("Strategy", strategyKey);
    }
    parent.GetChild("Orders")->SetXml(XmlTextOf(orders.GetRoot()));
}
