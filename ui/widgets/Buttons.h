// Buttons that do not change their state when clicked. The owner calls SetCheck when the command has succeeded.
#pragma once

#include "platform/controls/XTButton.h"
#include "platform/drawing/ImageList.h"
#include "platform/menus/Menu.h"

// A flat button that shows one picture of a strip, coloured by the button's state.
class CVELIconButton : public CXTButton {
public:
    CVELIconButton() { SetXButtonStyle(BS_XT_SEMIFLAT, FALSE); }

    BOOL InitBitmap(UINT stripId, int pictureWidth, int image = 0);  // FALSE: the strip or the picture does not exist
    void SetImage(int image);

    void DrawItem(DRAWITEMSTRUCT* item) override;

protected:
    virtual int GetShownImage() const { return m_image; }
    int GetImageCount() const { return m_images.GetImageCount(); }

private:
    CImageList m_images;
    int m_image = 0;
};

// CVELTwoStateBtn: a button for on and off. If the strip has two pictures, the first is for off.
class CVELTwoStateBtn : public CVELIconButton {
protected:
    int GetShownImage() const override;
};

// A button for on and off with a text, in colours that the owner chooses.
class CVELTwoStateTextBtn : public CXTButton {
public:
    struct Colors {
        COLORREF face;
        COLORREF text;
        COLORREF border;
    };

    // sets the colours for on and off; without them, the button looks like a normal one
    void SetStateColors(Colors on, Colors off);

    void DrawItem(DRAWITEMSTRUCT* item) override;

private:
    std::optional<std::pair<Colors, Colors>> m_onAndOff;
};

// A button that opens a menu below it. The parent gets the commands and must enable the menu items.
class CCoolBtn : public CXTButton {
public:
    void SetMenu(CMenu menu) { m_menu = std::move(menu); }

    void DrawItem(DRAWITEMSTRUCT* item) override;

protected:
    Content PlaceContent(const CRect& face) const override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnLButtonDown(UINT, CPoint) { OpenMenu(); }
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OpenMenu();

    CMenu m_menu;
};
