#pragma once

#include "platform/controls/Button.h"
#include "ui/style/FontSize.h"

#include <functional>
#include <list>

// Groups of radio buttons, each behind its label, on as many lines as the width requires. The Tab key steps through
// the options of a group; the first follows the last.
class CRadioBar : public CWnd {
public:
    struct Group {
        UINT labelId;
        UINT firstTextId;
        int count;
    };

    explicit CRadioBar(std::vector<Group> groups);

    BOOL Create(CWnd* parent, UINT id);
    void SetFont(const CFontSize& font);
    int GetNeededHeight(int width);

    int GetChosen(int group) const;                         // the option that is chosen in the group; -1: none
    void Choose(int group, int option);                     // -1 as `option` chooses none. Does not call m_onChosen.
    std::function<void(int group, int option)> m_onChosen;  // called when the user chooses an option

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Option {
        int group;
        int option;
        CButton button;
    };
    struct Item {  // a label, or the button of an option
        CRect rect;
        CString text;
        CButton* button = nullptr;
    };

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnPaint();
    void OnSize();
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    void OnButton(UINT id);

    std::vector<Item> PlaceItems(int width);
    const CFontRef& GetFontRef() const { return m_font.GetFont(FontKind::Text); }

    std::vector<Group> m_groups;
    std::list<Option> m_options;
    CFontSize m_font;
    CBrush m_ground;
};
