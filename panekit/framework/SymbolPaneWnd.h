#pragma once

#include "market/StockList.h"
#include "panekit/framework/PaneWnd.h"

// The base of window types that show one symbol out of a list, with CSymbolModeData as settings. It keeps the list and,
// while its tab is active, the symbol's quote record, and repaints whenever the record changes. It follows its symbol
// group, and handles the commands that step through the list or add the symbol to one.
class CSymbolPaneWnd : public CPaneWnd {
public:
    ~CSymbolPaneWnd() override;

    void ShowSymbolMenu(CPoint screenPoint);

    void InitialUpdate() override;
    void SetTabActive(BOOL active) override;
    void ApplyModeData(CModeData* edited) override;
    CStockList* GetStockList() const override { return m_list.get(); }
    void GetDefaultTitle(CString& title, BOOL longForm) const override;
    BOOL RunKeyCode(UINT key, BOOL& passOn) override;  // Page Up and Page Down step through the list

protected:
    static constexpr UINT_PTR SYMBOL_ROTATION = 2;  // timer that turns to the next symbol

    // Reads list and symbol from the settings. Without a symbol, takes the first of the list.
    virtual void SetupPane();
    // Shows the symbol of the settings. Overrides begin with OpenSymbol.
    virtual void SetupSymbol();
    // Seconds until the pane turns to the next symbol of its list; 0: never.
    virtual int GetRotationSeconds() const { return 0; }
    void RestartRotation();
    // Loads the quotes of the symbol in the settings into m_symbol, and returns the previous record. Delete that only
    // when no child window uses it any more.
    [[nodiscard]] std::unique_ptr<CStockKey> OpenSymbol();

    bool IsLive() const { return IsReady() && IsVisibleTab(); }
    bool HasListedSymbols() const { return m_list && m_list->GetCount() > 0; }
    bool MayRotate() const;
    void OnTimer(UINT_PTR id);
    void OnRefresh();
    void LoadSymbolList();
    void OnListsChanged();
    // returns the symbol `step` places further in the list, which wraps around; empty: no other one, or the symbol is
    // locked
    CString FindNeighbour(int step);
    bool StepSymbol(int step);  // shows the symbol `step` places further in the list; false: the pane keeps its symbol
    void OnUpdateStepSymbol(CCmdUI* item);

    BOOL OnSymbolSync(cstr text) override;
    BOOL OnListSync(const CListID& list, cstr extra) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    std::unique_ptr<CStockKey> m_symbol;  // quote record of the symbol; null: the symbol is unknown, or the tab hidden

private:
    // Messages
    void OnQuoteEvent(int event, const NyDNotify* notice);
    LRESULT OnForceSymbol(WPARAM symbol, LPARAM);
    LRESULT OnTradeSymbol(WPARAM symbol, LPARAM);
    void OnStepSymbol(UINT command);
    void OnAddToList();
    void OnSetAlert(UINT command) { HandleMenuCommand(command, m_symbol.get()); }
    void OnUpdateNeedsSymbol(CCmdUI* item);

    CSymbolModeData& GetSymbolSettings() const { return static_cast<CSymbolModeData&>(*GetActiveModeData()); }
    bool ChangeSymbol(cstr text);

    std::unique_ptr<CStockList> m_list;
};
