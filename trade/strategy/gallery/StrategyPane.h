#pragma once

#include "platform/controls/Button.h"
#include "platform/controls/RowView.h"
#include "platform/controls/ToolTipCtrl.h"
#include "trade/strategy/rules/RuleBase.h"

class IAttrSet;

CBitmap GetStrategyPicture(StrategyPicture picture);  // in the colour of the current style; empty: none

// CStrategyPane: a strategy of a gallery, by its name in the broker's layout.
struct CStrategyPane {
    static constexpr CSize size{232, 243};
    enum class Action { QuickSelect, Compare };

    // The "Strategy" elements of a gallery's section, whose "ViewData" is the strip of their pictures.
    static std::vector<CStrategyPane> Load(IAttrSet& section);

    // For a wizard, `action` makes no difference. Empty when the user gives up, or has been told that nothing fits.
    CStrategyPackVector Choose(Action action, CWnd& owner) const;
    void Draw(CDC& dc, const CRect& cell) const;

    CString name, description;
    CBitmap picture;
    bool isWizard = false;
    CString ruleName;
};

// Strategies side by side, in as many rows as they need.
class CStrategyTiles : public CRowView {
public:
    static constexpr UINT ID_FIRST_BUTTON = 740;  // two for each tile
    enum class Buttons { None, Shown };           // None: a click on a tile, or Enter, compares it or runs its wizard
    using Chosen = std::function<void(CStrategyPane, CStrategyPane::Action)>;

    void SetPanes(std::vector<CStrategyPane> panes, Buttons buttons, Chosen whenChosen);

protected:
    int CountRows() const override;
    int MeasureRow(int) const override { return CStrategyPane::size.cy; }
    void DrawRow(CDC& dc, int row, const CRect& rect) override;
    void OnScrolled() override { PlaceButtons(); }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    UINT OnGetDlgCode(WPARAM key, LPARAM) { return key == VK_RETURN ? DLGC_WANTALLKEYS : CRowView::OnGetDlgCode(); }
    void OnSize();
    void OnKeyDown(UINT key);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnButton(UINT id);

    int CountColumns() const;
    CRect GetCell(int pane) const;
    void PlaceButtons();

    std::vector<CStrategyPane> m_panes;
    int m_selected = -1;  // the tile chosen by keys; -1: no key was used yet
    std::vector<std::unique_ptr<CButton>> m_buttons;
    CToolTipCtrl m_tips;
    Chosen m_whenChosen;
};
