/*
 * Builds a tool bar of the main frame from a list of command ids. SetCommands stores the text
 * option and sets the buttons, and OnCreateControl then decides for an id which control and style
 * it gets. Some ids stand for a whole group: they get no control themselves, but the boxes and
 * buttons of the group are added in their place. The symbol box also reacts to losing the focus,
 * by restoring the page's symbol or closing the command window.
 */
#include "frame/main/VELToolBar.h"

#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "frame/main/MainFrame.h"
#include "market/choosers/SymbolGroupSelector.h"
#include "market/symbolbox/SymbolEditComboBox.h"
#include "panekit/framework/WindowTypes.h"
#include "platform/bars/PaintManager.h"
#include "platform/resources/Resources.h"

using namespace FrameCommand;

namespace {

constexpr int listCharacters = 8, symbolCharacters = 9, contentCharacters = 6;

struct PopupKind {
    UINT first, last;
    CXTPControlPopup::Kind kind;
    XTPButtonStyle style;
};

// Each range includes both ends, and the first one that contains the id counts. xtpButtonAutomatic
// here means that OnCreateControl leaves the button style alone.
constexpr PopupKind popupKinds[] = {
    {PageCommand::Back, PageCommand::Forward, CXTPControlPopup::Kind::SplitButton, xtpButtonAutomatic},
    {FirstTopMenuButton, LastTopMenuButton, CXTPControlPopup::Kind::Menu, xtpButtonCaption},
    {ColorStylesPopup, ColorStylesPopup, CXTPControlPopup::Kind::Menu, xtpButtonAutomatic},
    {ReportColorsPopup, ReportColorsPopup, CXTPControlPopup::Kind::Menu, xtpButtonCaption},
    {ReportsPopup, ReportsPopup, CXTPControlPopup::Kind::Menu, xtpButtonCaption},
    {LineToolsPopup, NoteToolsPopup, CXTPControlPopup::Kind::SplitButton, xtpButtonAutomatic},
    {FavoritesPopup, FullMenuPopup, CXTPControlPopup::Kind::Menu, xtpButtonAutomatic},
    {CommonPagesPopup, WebFunctionsPopup, CXTPControlPopup::Kind::Menu, xtpButtonCaption},
    {FirstWebMenu, LastWebMenu, CXTPControlPopup::Kind::Menu, xtpButtonCaption},
    {BookmarkBarMenu, BookmarkBarMenu, CXTPControlPopup::Kind::Menu, xtpButtonIcon},
};

// CLyingOnly: a control that is hidden while its tool bar is vertical, as at the left edge of the window.
template <class Control>
class CLyingOnly : public Control {
    void OnCalcDynamicSize(bool upright) override { this->SetHideFlag(xtpHideDockingPosition, upright); }
};

// When the focus returns to the page, a code that was typed but not entered is replaced by the page's symbol. While a
// dialog has the focus, the code stays. The command window closes when its box loses the focus.
class CSymbolBox : public CVELSymbolEditComboBox {
    void OnKillFocus(CWnd* next) override
    {
        CVELSymbolEditComboBox::OnKillFocus(next);
        // The test fails if the focus goes to no window or to one outside the frame. The call is
        // posted, so that the symbol is shown only after the change of focus has finished.
        if (auto* frame = dynamic_cast<CMainFrame*>(GetMainFrame(GetParent())); frame && frame->IsChild(next))
            PostCall(frame->GetSafeHwnd(), [frame] { frame->ShowPageSymbol(); });
        if (GetParent()->GetDockingFlags() == xtpFlagFloating)
            GetParent()->SetVisible(FALSE);
    }
};

}  // namespace

// Defined here, where CSymbolGroupSelector is a complete type, as m_selector needs that to delete
// it.
CVELToolBar::CVELToolBar() = default;
CVELToolBar::~CVELToolBar() = default;

void CVELToolBar::SetCommands(std::span<const UINT> ids, TextOption text)
{
    // The selector refers to two boxes of the old buttons, so it goes before they are replaced.
    // OnCreateControl also adds the list group only while there is no selector.
    m_selector.reset();
    m_textOption = text;
    ShowTextBelowIcons(text == TextOption::Below);
    SetButtons(ids);
}

// Null if the bar has no symbol box; OnCreateControl relies on this to add the symbol group just
// once.
CVELSymbolEditComboBox* CVELToolBar::GetSymbolBox() const
{
    return GetControls()->Find<CVELSymbolEditComboBox>(SymbolBox);
}

void CVELToolBar::ShowPaneContent(int windowType)
{
    if (auto* box = GetControls()->Find<CXTPControlComboBox>(ContentBox))
        box->SetCurSel(box->FindStringExact(GetModeName(windowType)));
}

void CVELToolBar::OnCreateControl(CREATECONTROLSTRUCT& create)
{
    const UINT id = create.nID;
    // Set even if the group is there already, so that a repeated group id doesn't produce a plain
    // button.
    create.skip = id == ListGroup || id == FrameCommand::SymbolGroup || id == ContentGroup || id == BookmarkBarGroup;
    if (id == ListGroup && !m_selector)
        AddListGroup();
    else if (id == FrameCommand::SymbolGroup && !GetSymbolBox())
        AddSymbolGroup();
    else if (id == ContentGroup && !GetControls()->FindControl(ContentBox))
        AddContentGroup();
    else if (id == BookmarkBarGroup)
        GetControls()
            ->Add(std::make_unique<CXTPControlComboBox>(), BookmarkBarBox)
            ->SetWidth(WidthOfCharacters(listCharacters));

    if (m_textOption == TextOption::Beside)
        create.buttonStyle = xtpButtonIconAndCaption;
    else if (id >= FirstReport && id <= LastReport)
        create.buttonStyle = xtpButtonCaption;
    const auto popup =
        std::ranges::find_if(popupKinds, [&](const PopupKind& kind) { return id >= kind.first && id <= kind.last; });
    // Comes after the choice by text option, so a popup with a fixed style keeps it even when
    // texts are beside the icons.
    if (popup != std::end(popupKinds)) {
        create.pControl = std::make_unique<CXTPControlPopup>(popup->kind);
        if (popup->style != xtpButtonAutomatic)
            create.buttonStyle = popup->style;
    }
}

void CVELToolBar::AddListGroup()
{
    // Caption and button hide on a vertical bar, while the two boxes stay.
    GetControls()->Add(std::make_unique<CLyingOnly<CXTPControlStatic>>(), ListCaption)->SetBeginGroup(TRUE);
    auto* categories = GetControls()->Add(std::make_unique<CXTPControlComboBox>(), CategoryBox);
    auto* lists = GetControls()->Add(std::make_unique<CXTPControlComboBox>(), ListBox);
    categories->SetWidth(WidthOfCharacters(listCharacters));
    lists->SetWidth(WidthOfCharacters(listCharacters));
    AddGroupButton(ShowList);
    // The selector is given the boxes themselves, so it mustn't outlive them.
    m_selector = std::make_unique<CSymbolGroupSelector>(*categories, *lists);
}

void CVELToolBar::AddSymbolGroup()
{
    auto* box = GetControls()->Add(std::make_unique<CSymbolBox>(), SymbolBox);
    box->SetCaption(LoadString(SymbolCaption));
    box->SetStyle(xtpButtonCaption);
    box->SetBeginGroup(TRUE);
    box->SetWidth(WidthOfCharacters(symbolCharacters));
    for (const UINT id : {ShowSymbol, SearchSymbol, ShowSymbolTrend, ShowSymbolTechnical})
        AddGroupButton(id);
}

void CVELToolBar::AddContentGroup()
{
    auto* box = GetControls()->Add(std::make_unique<CXTPControlComboBox>(), ContentBox);
    box->SetCaption(LoadString(ContentCaption));
    box->SetStyle(xtpButtonCaption);
    box->SetBeginGroup(TRUE);
    box->SetWidth(WidthOfCharacters(contentCharacters));
    // Starts at 1, so mode 0 is not offered. Hidden modes and those that aren't built are left out
    // too, and ShowPaneContent finds no entry for them.
    for (int type = 1; type < PaneMode::Count; ++type) {
        if (!IsModeHidden(type) && IsModeBuilt(type))
            box->AddString(GetModeName(type), type);
    }
}

void CVELToolBar::AddGroupButton(UINT id)
{
    CXTPControl* button = GetControls()->Add(std::make_unique<CLyingOnly<CXTPControlButton>>(), id);
    // OnCreateControl sets its style on the group id, which is skipped, so a button of a group has
    // to get it here.
    if (m_textOption == TextOption::Beside)
        button->SetStyle(xtpButtonIconAndCaption);
}

int CVELToolBar::WidthOfCharacters(int count) const
{
    // Counts in full-width characters: if "國" is 12 pixels wide, 8 characters take 96 pixels, plus
    // the drop-down button.
    return count * GetPaintManager()->GetRegularFont().GetTextWidth("國") + CXTPControlComboBox::thumbWidth;
}
