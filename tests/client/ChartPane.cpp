/*
 * Finds a visible K-line pane by walking the child windows depth first, and activates it with a
 * click.
 */
#include "tests/client/ChartPane.h"

#include "platform/testing/UserInput.h"

CKChartPaneWnd* FindChartPane(CWnd& window)
{
    for (const HWND handle : window.GetChildren()) {
        CWnd* child = CWnd::FromHandle(handle);
        auto* pane = dynamic_cast<CKChartPaneWnd*>(child);
        // A hidden child is skipped with all that it contains, even if it is a pane itself.
        if (child->IsWindowVisible() && (pane || (pane = FindChartPane(*child))))
            return pane;
    }
    return nullptr;
}

CKChartPaneWnd& ClickChartPane(const CTestClient& client)
{
    CKChartPaneWnd* pane = FindChartPane(client.Frame());
    if (!pane)
        throw std::logic_error("the page shows no K-line pane");
    Click(*pane, pane->GetChartWnd().GetAreaRect(0).CenterPoint());
    return *pane;
}
