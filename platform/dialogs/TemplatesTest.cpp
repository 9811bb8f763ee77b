/*
 * Opens every dialog template in both languages and compares the texts actually painted with those
 * in the template. The resource module of a language must be loaded before its templates are
 * listed, and a dialog must be shown before its painted texts are collected.
 */
#include "platform/dialogs/Dialog.h"
#include "platform/resources/Resources.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

namespace {

bool ShowsOneLine(const DialogControl& control)
{
    return !control.text.IsEmpty() && !control.Has(ControlFlag::Hidden) && !control.Has(ControlFlag::Multiline);
}

bool IsPaintedWhole(CString text, const std::vector<PaintedText>& painted)
{
    // The '&' that marks an access key isn't part of the painted text, so it is removed before the
    // comparison. A painted text may be longer than the one sought, as it only has to contain it.
    std::erase(text, '&');
    text.Replace("▼", "");  // buttons draw "▼" as an arrow, not as text
    return std::ranges::any_of(painted, [&](const PaintedText& shown) { return shown.text.Contains(text.Trim()); });
}

}  // namespace

// With $PELM_PICTURES set, this also saves a picture of each dialog.
TEST_CASE("every template comes up and shows its texts whole, in both languages, and fits the smallest screen")
{
    constexpr CSize smallestScreen{1024, 768};
    CTestWindow host({1400, 700});
    for (const Language language : {Language::SimplifiedChinese, Language::TraditionalChinese}) {
        CString error;
        REQUIRE(LoadResourceModule(language, error));
        for (const UINT id : ListDialogTemplates()) {
            // Names the dialog in the report of any check that fails below.
            INFO("dialog ", id);
            CDialog dialog;
            REQUIRE(dialog.Create(id, &host));
            dialog.ShowWindow(SW_SHOW);
            const std::vector<PaintedText> painted = GetPaintedTexts(dialog);
            const DialogTemplate layout = LoadDialogTemplate(id).value();
            if (layout.frame == DialogFrame::Fixed) {
                CHECK(layout.width <= smallestScreen.cx);
                CHECK(layout.height <= smallestScreen.cy);
            }
            // Hidden controls paint nothing, and multiline texts may be broken into several
            // pieces, so neither is compared.
            for (const DialogControl& control : layout.controls | std::views::filter(ShowsOneLine))
                CHECK_MESSAGE(IsPaintedWhole(control.text, painted), control.text);
            KeepPicture(dialog, fmt::format("dialog-{}-{}", language == Language::SimplifiedChinese ? "CN" : "TW", id));
        }
    }
}
