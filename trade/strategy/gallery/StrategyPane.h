#pragma once

#include "platform/controls/Button.h"
#include "platform/controls/RowView.h"
#include "platform/controls/ToolTipCtrl.h"
#include "trade/strategy/rules/RuleBase.h"

class IAttrSet;

// Returns the picture in the colours of the current style; empty if `picture` names no bitmap.
CBitmap GetStrategyPicture(StrategyPicture picture);

// CStrategyPane is one tile of a strategy gallery: a strategy's name, description and picture, and the rule or wizard
// that finds its combinations.
struct CStrategyPane {
    static constexpr CSize size{232, 243};
    enum class Action { QuickSelect, Compare };

    // Reads the "Strategy" elements of a gallery. The section's "ViewData" is the id of a bitmap with all their
    // pictures.
    static std::vector<CStrategyPane> Load(IAttrSet& section);

    // Lets the user choose combinations. A wizard ignores `action`. Empty if the user cancelled, or was told that
    // nothing fits.
    CStrategyPackVector Choose(Action action, CWnd& owner) const;
    void Draw(CDC& dc, const CRect& cell) const;

    CString name, description;
    CBitmap picture;
    bool isWizard = false;
    CString ruleName;
};

// Tiles with strategies, in as many rows as needed.
class CStrategyTiles : public CRowView {
public:
    static constexpr UINT ID_FIRST_BUTTON = 740;  // two for each tile
    // None: the tiles have no buttons, and a click on a tile, or Enter, compares combinations or starts the wizard.
    enum class Buttons { None, Shown };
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
    int m_selected = -1;  // tile selected by the keyboard; -1: none yet
    std::vector<std::unique_ptr<CButton>> m_buttons;
    CToolTipCtrl m_tips;
    Chosen m_whenChosen;
};
