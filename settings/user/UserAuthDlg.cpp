#include "settings/user/UserAuthDlg.h"

#include "modules/login/LoginInfo.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/News.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/ScopeExit.h"
#include "platform/resources/Resources.h"

namespace {

constexpr int IDC_LIST = 6640, IDC_CATEGORIES = 6641, IDC_CHANGED_AT = 6642, IDC_TITLE = 6643;
constexpr int IDC_CHANGED_AT_LABEL = 651;

constexpr UINT IDS_EXCHANGES = 37098;  // 交易所
constexpr UINT IDS_NEWS = 37099;       // 新聞
constexpr UINT IDI_EXCHANGES = 6507, IDI_NEWS = 6508;

}  // namespace

CString ReadableRightDate(cstr stored)
{
    const int date = ToInt(stored.Left(8));
    if (stored.GetLength() < 8 || !IsValidDate(date))
        return {};
    const int time = stored.GetLength() == 12 ? ToInt(stored.Mid(8, 4)) * 100 : 0;
    return CTime(date, time).Format("%Y/%m/%d %H:%M");
}

const MessageMap CUserAuthDlg::s_messages{&CXTResizeDialog::s_messages,
                                          {
                                              {ControlEvent{LBN_SELCHANGE, IDC_CATEGORIES}, &CUserAuthDlg::Refresh},
                                              {Notification{LVN_ITEMCHANGING, IDC_LIST}, &CUserAuthDlg::OnItemChanging},
                                          }};

BOOL CUserAuthDlg::OnInitDialog()
{
    m_categories.SubclassDlgItem(IDC_CATEGORIES, this);
    m_list.SubclassDlgItem(IDC_LIST, this);
    CXTResizeDialog::OnInitDialog();
    SetResize(IDC_LIST, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDC_CATEGORIES, SZ_TOP_LEFT, SZ_BOTTOM_LEFT);
    SetResize(IDC_CHANGED_AT_LABEL, SZ_BOTTOM_LEFT, SZ_BOTTOM_LEFT);
    SetResize(IDC_CHANGED_AT, SZ_BOTTOM_LEFT, SZ_BOTTOM_RIGHT);
    m_title = GetDlgItem(IDC_TITLE)->GetWindowText();

    m_categories.SetTextLines(1);
    m_categories.AddItem(IDI_EXCHANGES, LoadString(IDS_EXCHANGES));
    m_categories.AddItem(IDI_NEWS, LoadString(IDS_NEWS));
    m_categories.SetCurSel(0);
    m_list.SetColumns({{37101, 50}, {37102, 100}, {37103, 160}, {37104, 160}, {38966, 80}});  // 授權 ... 備註
    m_list.SetExtendedStyle(LVS_EX_GRIDLINES | LVS_EX_CHECKBOXES);
    Refresh();
    return TRUE;
}

void CUserAuthDlg::Refresh()
{
    const ScopedValue filling(m_isFilling, true);
    SetDlgItemText(IDC_TITLE, Format(m_title, m_categories.GetText(m_categories.GetCurSel())));
    SetDlgItemText(IDC_CHANGED_AT, VELSGetLoginInfo(LoginItem::RightsChangedAt));
    m_list.DeleteAllItems();

    const RightKind kind = m_categories.GetCurSel() == 0 ? RightKind::Exchange : RightKind::News;
    const std::vector<LoginRight> rights = VELSGetLoginInfoAuth(kind);
    const auto add = [&](cstr name, const auto& isTheirs) {
        const auto right = std::ranges::find_if(rights, isTheirs, &LoginRight::id);
        AddRow(name, right == rights.end() ? nullptr : &*right);
    };
    if (kind == RightKind::Exchange) {
        for (const ExchangeInfo& exchange : NyDGetExch())
            add(exchange.name, [&](cstr id) { return ToInt(id) == exchange.number; });
    } else {
        for (const NewsProviderInfo& provider : NyDGetNewsProviderInfos())
            add(provider.name, [&](cstr id) { return id.CompareNoCase(provider.id) == 0; });
    }
    m_list.SortAgain();
}

void CUserAuthDlg::AddRow(cstr name, const LoginRight* right)
{
    const int row = m_list.InsertItem(m_list.GetItemCount(), "");
    m_list.SetItemText(row, 1, name);
    if (!right)
        return;
    m_list.SetCheck(row, right->isInForce);
    m_list.SetItemText(row, 2, ReadableRightDate(right->startDate));
    m_list.SetItemText(row, 3, ReadableRightDate(right->endDate));
    m_list.SetItemText(row, 4, right->exchangeTitle);
}

void CUserAuthDlg::OnItemChanging(NMLISTVIEW* change, LRESULT* result)
{
    *result = !m_isFilling && ((change->uNewState ^ change->uOldState) & LVIS_CHECKED) != 0;
}
