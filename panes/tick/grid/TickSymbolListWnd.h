#pragma once

#include "panes/tick/TickChildWnd.h"
#include "panes/tick/board/TickScrollBar.h"
#include "panes/tick/grid/TickGrid.h"

// Live quotes of products that the quote service relates to the pane's symbol.
class CTickSymbolListWnd : public CTickChildWnd {
public:
    CTickGrid& GetGrid() { return m_grid; }

    void OnSymbolChanged() override;
    void OnShowContent(bool shown) override;
    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override;
    void OnFontChanged() override { m_grid.OnFontChanged(); }
    void OnColorSetChanged() override;
    bool IsWaiting() const override;

protected:
    struct Columns {
        std::vector<int> fields;
        std::vector<int> hidingOrder;
    };

    virtual std::vector<CString> ReadSymbols(const CStockKey& symbol) const = 0;
    virtual int GetBlock() const { return DBBlock::RelatedProducts; }  // the data block that ReadSymbols reads
    virtual Columns GetColumns() const;
    virtual UINT GetFirstTitleId() const = 0;  // title of the first column; the next ids are the titles of the others

    void Draw(CDC&) override {}  // does nothing, because grid and scroll bar cover the whole view
    CString GetWithheldNotice(const CStockKey&) const override { return {}; }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnKeyDown(UINT key);
    void OnVScroll(UINT code, UINT position, CScrollBar* bar);
    BOOL OnMouseWheel(UINT flags, short delta, CPoint screen);
    void LayoutChildren();

    void LoadSymbolList();

    CTickGrid m_grid;
    CTickScrollBar m_scrollBar;
};

// Products based on the symbol: warrants, futures, options.
class CTickDerivedWnd : public CTickSymbolListWnd {
protected:
    std::vector<CString> ReadSymbols(const CStockKey& symbol) const override;
    UINT GetFirstTitleId() const override;
};

// Symbols to compare with: the symbol's indices and its peers.
class CTickCompareWnd : public CTickSymbolListWnd {
protected:
    std::vector<CString> ReadSymbols(const CStockKey& symbol) const override;
    UINT GetFirstTitleId() const override;
};

// The futures on the symbol, with their best bids and asks and their open interest.
class CTickRelatedFuture : public CTickSymbolListWnd {
protected:
    std::vector<CString> ReadSymbols(const CStockKey& symbol) const override;
    int GetBlock() const override { return DBBlock::RelatedFutures; }
    Columns GetColumns() const override;
    UINT GetFirstTitleId() const override;
    CString GetNotice() const override;
};
