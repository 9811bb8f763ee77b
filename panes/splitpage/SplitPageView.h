#pragma once

#include "market/StockList.h"
#include "pages/view/PageViewWnd.h"
#include "panes/splitpage/SplitSettings.h"

struct NyDNotify;

// A page that shows the symbols of a list, two to nine at a time.
class CSplitPageView : public CPageViewWnd {
public:
    void InitialUpdate() override;
    BOOL CanTakeSymbol(cstr id) const override;
    PageState GetPageState() const override;
    BOOL ActivateWindowFrame(CWnd* window) override;

    BOOL PreTranslateMessage(MSG* message) override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate();
    void OnDestroy();
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnListsChanged();
    LRESULT OnSymbol(WPARAM symbol, LPARAM);
    LRESULT OnList(WPARAM list, LPARAM);

    // Commands
    void OnSymbolCount(UINT command);
    void OnUpdateSymbolCount(CCmdUI* item);
    void OnKind(UINT command);
    void OnUpdateKind(CCmdUI* item);
    void OnTurnPage(UINT command);
    void OnUpdateTurnPage(CCmdUI* item);
    void OnFont(UINT command);
    void OnDefaultFonts();
    void OnSettings();
    void OnUpdateAlways(CCmdUI* item) { item->Enable(); }
    void OnUpdateNever(CCmdUI* item) { item->Enable(FALSE); }

    void RefreshList();
    void PutPage();  // replaces the page by a new one that is made from the settings
    void Rebuild();
    void FillPanes(SymbolChange::By by = SymbolChange::By::User);
    // Panes that follow no list get the symbol of the active pane.
    void LeadOthers(SymbolChange::By by = SymbolChange::By::User);
    void FillOrderForm();
    void StoreSettings();
    void ShowFont();
    void ShowKind(int kind);
    void StepKind(int step);
    SplitRow GetActiveRow() const;
    std::vector<CPaneFrame*> GetFramesOf(SplitRow row) const;

    CSplitSettings m_settings;
    std::unique_ptr<CStockList> m_list;
};
