// Dialog templates as plain data. Places and sizes are in dialog units.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <optional>
#include <vector>

constexpr int pixelsPerDialogUnit = 2;  // across and down, at 96 dpi

enum class ControlKind {
    Label,
    Link,
    Picture,      // shows the icon with the number `picture`; 0: none
    Line,         // a horizontal divider
    Placeholder,  // an empty area for a window that is made at run time
    Group,
    Button,
    CheckBox,
    Radio,
    Edit,
    Spin,   // two arrows that count the number in the edit before them
    Combo,  // a choice from a list that drops down; `height` is that of the closed box
    ListBox,
    CheckList,
    ListView,
    Tree,
    Tabs,
    Progress,
    TimePicker,
};

enum class ControlFlag : UINT {
    Hidden = 1 << 0,
    Disabled = 1 << 1,
    StartsGroup = 1 << 2,   // begins a new set of radio buttons, or ends one
    Default = 1 << 3,       // button that Enter presses
    Center = 1 << 4,        // for labels and edits
    Right = 1 << 5,         // for labels and edits
    Multiline = 1 << 6,     // several lines of text; a label then starts at the top, not in the middle
    ReadOnly = 1 << 7,      // for edits
    Password = 1 << 8,      // for edits
    Number = 1 << 9,        // for edits: digits only
    Editable = 1 << 10,     // combo box: any text can be typed; list view and tree: the labels can be changed
    PushLike = 1 << 11,     // for check boxes and radio buttons
    MultiSelect = 1 << 12,  // for list boxes and list views
    OwnerDraw = 1 << 13,    // for list boxes and combo boxes
    Report = 1 << 14,       // list view with columns; else a list of names
    Notify = 1 << 15,       // label or picture that reports clicks
    NoIme = 1 << 16,        // for edits: works without input method, as edits for numbers and passwords always do
};

struct DialogControl {
    static constexpr UINT noId = 65535;  // for labels that no code refers to

    bool Has(ControlFlag flag) const { return (flags & static_cast<UINT>(flag)) != 0; }

    ControlKind kind = ControlKind::Label;
    UINT id = noId;
    CString text;
    int x = 0, y = 0, width = 0, height = 0;
    UINT flags = 0;
    UINT picture = 0;  // number of the icon that the control shows; on a button it stands before the text
};

enum class DialogFrame {
    Fixed,      // own window with a caption
    Resizable,  // Fixed with a sizing border
    Bare,       // own window without a caption
    Child,      // page of a sheet, tool strip, view
};

struct DialogTemplate {
    CString caption;
    DialogFrame frame = DialogFrame::Fixed;
    int width = 0, height = 0;            // size of the client area
    std::vector<DialogControl> controls;  // in tab order; a group box comes before the controls inside it
};

std::optional<DialogTemplate> LoadDialogTemplate(UINT id);

std::vector<UINT> ListDialogTemplates();
