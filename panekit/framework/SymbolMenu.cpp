#include "panekit/framework/SymbolMenu.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/lists/editors/ListEditors.h"
#include "modules/records/StockKey.h"
#include "panekit/framework/PaneWnd.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_ADD_TO_LIST = 40031;  // 加入自選商品組合...

}  // namespace

bool AppendSymbolMenu(CMenu& menu, CPaneWnd& pane, cstr id, UINT addCommand)
{
    CStockKey symbol;
    const bool isKnown = !id.empty() && symbol.Setup(id);
    if (IMainFrame* mainFrame = GetMainFrame(&pane); mainFrame && isKnown)
        mainFrame->AppendSymbolMenu(menu, &symbol);
    menu.AppendMenu(MF_SEPARATOR);
    menu.AppendMenu(MF_STRING, addCommand, LoadString(IDS_ADD_TO_LIST));
    CPaneWnd::AppendAlertMenuItem(menu);
    return isKnown;
}

void AddSymbolsToList(CWnd& window, cstr symbols, cstr usualList)
{
    if (CSingleDBChecker guard; !symbols.empty() && guard.Check(&window))
        DoSymbolAddUI(GetStockMgr()->GetSymbolListMgr(), &window, CString(symbols), CString(usualList));
}

void SetUpAlert(CPaneWnd& pane, cstr id)
{
    if (CStockKey symbol; !id.empty() && symbol.Setup(id)) {
        symbol.LoadQuote();
        pane.HandleMenuCommand(PaneCommand::SetAlert, &symbol);
    }
}
