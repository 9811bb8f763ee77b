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

// The tools of one main frame. One of them is current, and it works in one chart at a time: the active pane.
class CToolMgr {
public:
    // Shows what brokers bought and sold between two dates, each written yyyy-mm-dd.
    using SectionViewer = std::function<void(cstr symbol, cstr firstDate, cstr lastDate)>;

    CToolMgr();
    ~CToolMgr();

    BOOL Create(CWnd* frame);  // `frame` owns the inspector's window and has the status bar

    int GetCurrentToolID() const { return m_current; }
    BOOL SetCurrentTool(int id);  // FALSE for an unknown one; the old tool leaves its chart
    // The command of a tool: chosen again, it goes back to the pointer; the inspector starts on the last bar.
    void ChooseTool(int id, CToolPaneBase& chart);
    // The tool behind a split button of the tool bar: the last one chosen of its group.
    int GetToolOfGroup(int group) const { return m_lastOfGroup[group]; }

    CToolPaneBase* GetActivePane() const { return m_activePane; }
    void ActivatePane(CToolPaneBase& chart);  // takes the tool off any other
    void DeactivatePane(CWnd* chart);         // nothing unless it is the active one

    void SetSectionViewer(SectionViewer viewer) { m_sectionViewer = std::move(viewer); }
    // without a viewer the tool for sections is grey
    const SectionViewer& GetSectionViewer() const { return m_sectionViewer; }

    // For charts and tools
    CTool& GetCurrentTool() const { return *m_tools[m_current]; }
    CInspectorTool& GetInspectorTool() const;
    CInspector& GetInspector() const { return *m_inspector; }
    void ForgetPane();                 // the active one is being destroyed
    void ShowStatus(cstr text) const;  // empty: the idle text
    CString GetStatus() const;         // the text in the status bar, whoever wrote it

private:
    std::array<std::unique_ptr<CTool>, Tool::Count> m_tools;
    int m_current = Tool::Pointer;
    std::array<int, 3> m_lastOfGroup{Tool::Trend, Tool::Retracement, Tool::ArrowUp};
    HWND m_hwndFrame;
    CToolPaneBase* m_activePane = nullptr;  // a chart tells the manager before it goes
    std::unique_ptr<CInspector> m_inspector;
    SectionViewer m_sectionViewer;
};
