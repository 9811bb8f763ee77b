// Buttons that never switch themselves on or off: the owner calls SetCheck once the command has worked.
#pragma once

#include "platform/controls/XTButton.h"
#include "platform/drawing/ImageList.h"
#include "platform/menus/Menu.h"

// A flat button with one picture of a strip, in the colour of its state.
class CVELIconButton : public CXTButton {
public:
    CVELIconButton() { SetXButtonStyle(BS_XT_SEMIFLAT, FALSE); }

    BOOL InitBitmap(UINT stripId, int pictureWidth, int image = 0);  // FALSE: no such strip or picture
    void SetImage(int image);

    void DrawItem(DRAWITEMSTRUCT* item) override;

protected:
    virtual int GetShownImage() const { return m_image; }
    int GetImageCount() const { return m_images.GetImageCount(); }

private:
    CImageList m_images;
    int m_image = 0;
};

// CVELTwoStateBtn: a switch with a picture. A strip of two pictures holds those for off and on.
class CVELTwoStateBtn : public CVELIconButton {
protected:
    int GetShownImage() const override;
};

// A switch with a text, in the owner's colours.
class CVELTwoStateTextBtn : public CXTButton {
public:
    struct Colors {
        COLORREF face;
        COLORREF text;
        COLORREF border;
    };

    void SetStateColors(Colors on, Colors off);  // until this is called, the button looks like any other

    void DrawItem(DRAWITEMSTRUCT* item) override;

private:
    std::optional<std::pair<Colors, Colors>> m_onAndOff;
};

// A button that opens a menu below itself. The parent gets the menu's commands and updates its items.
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
