#pragma once

#include "panekit/tools/ToolTypes.h"
#include "platform/core/String.h"
#include "platform/windows/Handle.h"

#include <array>
#include <functional>

class CInspector;
class CInspectorTool;
class CTool;
class CToolPaneBase;
class CWnd;

// The drawing tools of one main frame. One tool is current, and it works in one chart at a time, the active pane.
class CToolMgr {
public:
    // SectionViewer: a function that shows how much of `symbol` each broker has bought and sold between two dates,
    // written yyyy-mm-dd.
    using SectionViewer = std::function<void(cstr symbol, cstr firstDate, cstr lastDate)>;

    CToolMgr();
    ~CToolMgr();

    BOOL Create(CWnd* frame);  // `frame` owns the inspector's window and has the status bar

    int GetCurrentToolID() const { return m_current; }
    BOOL SetCurrentTool(int id);  // Removes the previous tool from its chart. FALSE: `id` is unknown.
    // ChooseTool makes the tool `id` the current one, and lets it work in `chart`. If it is current already, the
    // pointer tool takes its place. The inspector starts on the last bar.
    void ChooseTool(int id, CToolPaneBase& chart);
    // Returns the tool that the tool bar's button for a group chooses: the one of this group that was used last.
    int GetToolOfGroup(int group) const { return m_lastOfGroup[group]; }

    CToolPaneBase* GetActivePane() const { return m_activePane; }
    void ActivatePane(CToolPaneBase& chart);  // lets the current tool work in `chart`, and in no other one
    void DeactivatePane(CWnd* chart);         // removes the tool from `chart`, if that is the active pane

    void SetSectionViewer(SectionViewer viewer) { m_sectionViewer = std::move(viewer); }
    // Returns the function that shows the trades of brokers. If it is empty, the tool TimeSection is disabled.
    const SectionViewer& GetSectionViewer() const { return m_sectionViewer; }

    // For charts and tools
    CTool& GetCurrentTool() const { return *m_tools[m_current]; }
    CInspectorTool& GetInspectorTool() const;
    CInspector& GetInspector() const { return *m_inspector; }
    void ForgetPane();                 // leaves no pane active; call it when the active one is being destroyed
    void ShowStatus(cstr text) const;  // shows `text` in the status bar; an empty text restores the idle text
    CString GetStatus() const;         // the status bar's text, no matter who wrote it

private:
    std::array<std::unique_ptr<CTool>, Tool::Count> m_tools;
    int m_current = Tool::Pointer;
    std::array<int, 3> m_lastOfGroup{Tool::Trend, Tool::Retracement, Tool::ArrowUp};
    HWND m_hwndFrame;
    CToolPaneBase* m_activePane = nullptr;  // never dangling: a chart calls ForgetPane when it is destroyed
    std::unique_ptr<CInspector> m_inspector;
    SectionViewer m_sectionViewer;
};
