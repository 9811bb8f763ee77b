#pragma once

#include "modules/lists/ListID.h"
#include "trade/minitrade/MiniTradeBaseWnd.h"

class CQuotePaneWnd;

// The quote page of a watch list or of the holdings: a box to choose the list, and a quote table below it.
class CMiniTradeUDQuoteWnd : public CMiniTradeBaseWnd {
public:
    static constexpr UINT ID_EDIT_SYMBOLS = 25278, ID_EDIT_COLUMNS = 25279, ID_LISTS = 25284, ID_FIT_COLUMNS = 25285;

    // `type`: User for the user's watch lists, Holdings for the stocks that he holds
    explicit CMiniTradeUDQuoteWnd(ListType type);
    ~CMiniTradeUDQuoteWnd() override;

    // Creates the page hidden; without `list` it shows the system's list.
    bool Create(CWnd& parent, const std::optional<CListID>& list = {});
    CQuotePaneWnd& GetTable() const { return *m_table; }
    CListID GetList() const;
    void ShowList(const CListID& list);

    void SetActive(bool isShown) override;
    void SetFontSize(int size) override;

    std::function<void(const CStockKey&)> m_onRowSelected;
    std::function<void(const CStockKey&)> m_onRowOpened;  // called at a double click or Enter

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnListChosen();
    void OnEditSymbols();
    void OnEditColumns();
    void OnFitColumns();
    void OnListsChanged();

    void FillLists();
    void RecalcLayout();

    const ListType m_type;
    std::vector<CString> m_listIds;  // ids of the lists in the box, in its order
    std::unique_ptr<CQuotePaneWnd> m_table;
};
