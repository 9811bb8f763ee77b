#include "frame/main/SymbolEntry.h"

#include "app/RecentSymbols.h"
#include "app/StockMgrUtil.h"
#include "app/UrlMacros.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "app/settings/SysParam.h"
#include "app/symbols/SymbolText.h"
#include "frame/main/MainFrame.h"
#include "frame/main/TypedText.h"
#include "market/StockList.h"
#include "market/choosers/SearchSymbol.h"
#include "market/symbolbox/SymbolEditComboBox.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/lists/ListID.h"
#include "modules/utility/TextUtil.h"
#include "pages/config/PageNoTable.h"
#include "platform/system/Sound.h"
#include "services/Session.h"

using namespace FrameCommand;

namespace {

// Returns only the symbol of "symbol|list" if the list does not contain it: the page could not step to the next symbol
// of such a list.
CString WithoutForeignList(cstr symbolAndList)
{
    const CString symbol = GetSubstringBefore(symbolAndList, "|");
    CListID list;
    const auto members =
        list.FromString(GetSubstringAfter(symbolAndList, "|")) ? GetStockMgr()->CreateStockList(list) : nullptr;
    return members && std::ranges::count(Split(members->GetSymbolListIDs(), ','), symbol) > 0 ? symbolAndList : symbol;
}

}  // namespace

const MessageMap CSymbolEntry::s_messages{
    &CCmdTarget::s_messages,
    {
        {Notification{CBN_XTP_EXECUTE, SymbolBox, ShowSymbolTechnical}, &CSymbolEntry::OnBoxOrButton},
        {UpdateCommand{SymbolBox, ShowSymbolTechnical}, &CSymbolEntry::OnUpdateBoxOrButton},
        {Command{PageCommand::SubmitSymbol}, &CSymbolEntry::OnSubmit},
    }};

CString CSymbolEntry::GetText() const
{
    const CVELSymbolEditComboBox* box = m_frame.GetBars().GetSymbolBox(false);
    return box ? Trimmed(box->GetEditText()) : CString();
}

// Writes `text` into the symbol box. With `focus`, `text` is the first character that the user types on the page: then
// the box gets the focus and shows suggestions.
void CSymbolEntry::SetText(cstr text, bool focus, bool summonBox)
{
    CVELSymbolEditComboBox* box = m_frame.GetBars().GetSymbolBox(summonBox && IsLoggedIn());
    if (!focus)
        return m_frame.GetBars().ShowSymbol(text);
    if (!box || !box->GetEnabled())  // nobody is logged in
        return;
    // selects the old text only for the first character: an input method sends several, and each would replace the one
    // before
    if (!box->HasFocus())
        box->FocusAndSelectAll();
    box->GetEditCtrl()->ReplaceSel(text);
}

std::optional<CString> CSymbolEntry::Lookup(cstr typed)
{
    const bool mustAsk = std::exchange(m_searchRequested, false);
    if (const std::optional<CString> id = mustAsk ? std::nullopt : ResolveSymbolText(Trimmed(typed)))
        return id;
    CSingleDBChecker guard;
    if (!guard.Check(&m_frame))
        return std::nullopt;
    return mustAsk ? AskForSymbol(&m_frame, Trimmed(typed)) : ::SearchSymbol(&m_frame, Trimmed(typed));
}

bool CSymbolEntry::IsCodeTyped() const
{
    const CVELSymbolEditComboBox* box = m_frame.GetBars().GetSymbolBox(false);
    const bool isTyping = box && box->IsBeingTypedIn() && !GetText().empty();
    return isTyping && ClassifyTypedText(GetText(), GetSysParam().KeyBoardType).kind == TypedText::Kind::Symbol;
}

bool CSymbolEntry::EnterTyped()
{
    CVELSymbolEditComboBox& box = *m_frame.GetBars().GetSymbolBox(false);
    box.OnHookKeyDown(VK_RETURN);
    return !box.HasFocus();
}

bool CSymbolEntry::OpenInActiveView(cstr id, bool later)
{
    using Action = SysParamValues::InvalidSymbolAction;
    if (m_frame.GetWorkspaces().ShowSymbol(id))
        return true;
    if (GetSysParam().InvalidIDType == Action::Beep) {
        Beep();
        return false;
    }
    const SymbolPage page =
        GetSysParam().InvalidIDType == Action::OpenTrendPage ? SymbolPage::Trend : SymbolPage::Technical;
    if (!later)
        return m_frame.GetCommandStrings().OpenSymbolPage(id, page);
    PostCall(m_frame.GetSafeHwnd(), [this, id, page] { m_frame.OpenSymbolPage(id, page); });
    return true;
}

void CSymbolEntry::OnBoxOrButton(UINT id, NMXTPCONTROL* notice, LRESULT* result)
{
    *result = TRUE;
    Run(*static_cast<CVELToolBar*>(notice->pControl->GetParent())->GetSymbolBox(), id == SymbolBox ? ShowSymbol : id);
}

void CSymbolEntry::OnUpdateBoxOrButton(CCmdUI* item)
{
    item->Enable(m_frame.GetActiveWorkView() != nullptr);
}

void CSymbolEntry::OnSubmit()
{
    if (CVELSymbolEditComboBox* shown = m_frame.GetBars().GetSymbolBox(false))
        Run(*shown, ShowSymbol);
    else
        LetType("");
}

void CSymbolEntry::LetType(cstr text)
{
    if (CVELSymbolEditComboBox* box = m_frame.GetBars().GetSymbolBox(true)) {
        box->SetEditText(text);
        box->FocusAndSelectAll();
    }
}

// Runs `command` with the text in the symbol box. If the box is empty or hidden, commands that open a page use the
// symbol of the present page.
bool CSymbolEntry::Run(CVELSymbolEditComboBox& box, UINT command)
{
    const bool opensPage = command == ShowSymbolTrend || command == ShowSymbolTechnical;
    CString text = box.IsVisible() ? Trimmed(box.GetEditText()) : CString();
    if (opensPage && text.empty())
        text = m_frame.GetWorkspaces().GetCurrentSymbol();
    if (command == FrameCommand::SearchSymbol || (opensPage && text.empty()))
        RequestSearch();
    const bool isDone = (m_searchRequested || !text.empty()) && Submit(text, command);
    if (isDone)
        m_frame.SetFocus();
    else
        LetType(text);
    return isDone;
}

bool CSymbolEntry::Submit(cstr text, UINT command)
{
    CString symbolText = text;
    if (command == ShowSymbol && !m_searchRequested && RunAsCommand(text, symbolText))
        return true;
    const std::optional<CString> id = Lookup(symbolText);
    if (!id)
        return false;
    if (GetSysParam().RemRecentSymbol)
        GetRecentSymbolMgr().AddRecentSymbol(*id);
    m_frame.GetBars().ShowSymbol(GetStockMgr()->HandleDefaultExchangeSymbol(*id));

    if (IOrderEntry* orders = m_frame.GetOrderEntry())
        orders->PriceToOrder(*id);

    CWorkspaces& workspaces = m_frame.GetWorkspaces();
    if (command == ShowSymbolTrend || command == ShowSymbolTechnical)
        return m_frame.GetCommandStrings().OpenSymbolPage(WithoutForeignList(workspaces.WithActiveList(*id)),
                                                          command == ShowSymbolTrend ? SymbolPage::Trend
                                                                                     : SymbolPage::Technical);
    if (command == ShowSymbol && workspaces.IsQuoteTableActive())
        return m_frame.GetCommandStrings().OpenSymbolPage(*id, SymbolPage::Trend);
    return OpenInActiveView(*id, false);
}

// Carries out the text if it is a command. False: it is none, and `symbolText` must be looked up as a symbol.
bool CSymbolEntry::RunAsCommand(cstr text, CString& symbolText)
{
    const TypedText typed = ClassifyTypedText(text, GetSysParam().KeyBoardType);
    symbolText = typed.text;
    switch (typed.kind) {
    case TypedText::Kind::PageNumber:
        return m_frame.GetReports().OpenByNumber(ToInt(typed.text)) || OpenPageByNumber(ToInt(typed.text));
    case TypedText::Kind::PaneCommand: return m_frame.GetWorkspaces().RunTypedCommand(typed.text);
    case TypedText::Kind::WorkspaceCommand: return m_frame.GetWorkspaces().Switch(typed.text[1] - '1');
    case TypedText::Kind::Symbol: break;
    }
    return false;
}

bool CSymbolEntry::OpenPageByNumber(int number)
{
    const std::optional<CPageNoTable::Entry> page = GetPageNoTable().GetEntry(number);
    if (!page)
        return false;
    const CString url = ExpandUrlMacros(page->url);
    m_frame.ExecuteCommandString(CPageNoTable::IsUserNumber(number) ? url : m_frame.GetWorkspaces().WithPageSymbol(url),
                                 0);
    return true;
}
