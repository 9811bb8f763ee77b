/*
 * Passes the commands of the drawing tools on to a chart and its CToolMgr, and takes the tool out
 * of a pane that is deactivated or destroyed. A command comes in through OnToolCommand, or
 * directly through RunToolCommand for a chart without a pane. A CToolCommands made for this one
 * call then finds the handler in its message map. CPaneTools, which the pane framework calls,
 * keeps no state: the current tool and the active chart are held by the CToolMgr.
 */
#include "panekit/tools/PaneTools.h"

#include "app/commands/FrameCommands.h"
#include "modules/common/Messages.h"
#include "panekit/framework/PaneServices.h"
#include "panekit/framework/PaneWnd.h"
#include "panekit/tools/ToolMgr.h"
#include "panekit/tools/ToolPaneBase.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "platform/bars/ToolBar.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_ASK_CLEAR_ALL = 21990;  // 確定清除這個商品的所有分析線嗎?

// Handles the drawing tool commands for one chart.
class CToolCommands : public CCmdTarget {
public:
    CToolCommands(CWnd& owner, CToolPaneBase& chart, CToolMgr& manager)
        : m_owner(owner)
        , m_chart(chart)
        , m_manager(manager)
    {
    }

    // Static, so that RunToolCommand can ask before it has the manager that the constructor needs.
    static bool Has(UINT id, int code) { return s_messages.Find(MessageKey::Kind::Command, code, id) != nullptr; }

private:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Turns a command into a tool id. From ID_TOOL_FIRST on, the distance to it is the tool, so
    // the ids of the group buttons must be lower. The button LineToolsPopup + 1, for example,
    // gives the tool last used of group 1.
    int ToolOf(UINT command) const
    {
        if (command == ID_TOOL_TOGGLE_INSPECTOR)
            return Tool::Inspector;
        return command >= ID_TOOL_FIRST
                   ? static_cast<int>(command - ID_TOOL_FIRST)
                   : m_manager.GetToolOfGroup(static_cast<int>(command - FrameCommand::LineToolsPopup));
    }

    void OnTool(UINT command)
    {
        m_manager.ChooseTool(ToolOf(command), m_chart);
        // Keys reach a tool by way of the focus, so it must be in the owner. A child of the owner
        // that has it already keeps it.
        if (!m_owner.IsChild(CWnd::GetFocus()))
            m_owner.SetFocus();
    }

    void OnUpdateTool(CCmdUI* item)
    {
        const int tool = ToolOf(item->m_nID);
        // The pointer stays enabled even where IsToolAllowed refuses it, as in a chart outside the
        // active pane.
        item->Enable(tool == Tool::Pointer || m_chart.IsToolAllowed(tool));
        item->SetCheck(tool == m_manager.GetCurrentToolID());
    }

    // Shows on the button of a group of tools the icon of the one that a click chooses.
    void OnUpdateGroup(CCmdUI* item)
    {
        OnUpdateTool(item);
        // The item may belong to something other than a tool bar. The cast then gives null, and no
        // icon is changed.
        const auto* bar = dynamic_cast<CXTPToolBar*>(item->m_pOther);
        if (CXTPControl* button = bar ? bar->GetControls()->FindControl(item->m_nID) : nullptr)
            button->SetIconId(ID_TOOL_FIRST + ToolOf(item->m_nID));
    }

    void OnClearAll()
    {
        // The chart can be destroyed while the question is open, and m_chart would dangle. Its
        // handle is therefore kept beforehand and looked up again before m_chart is used.
        const HWND chart = m_chart.m_hWnd;
        if (!AskUser(&m_owner, LoadString(IDS_ASK_CLEAR_ALL)) || !CWnd::FromHandle(chart))
            return;
        m_chart.GetDrawings().RemoveAll();
        m_chart.SaveDrawings();
    }

    void OnUpdateClearAll(CCmdUI* item) { item->Enable(m_chart.GetDrawings().GetCount() > 0); }

    CWnd& m_owner;
    CToolPaneBase& m_chart;
    CToolMgr& m_manager;
};

const MessageMap CToolCommands::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{ID_TOOL_FIRST, ID_TOOL_LAST}, &CToolCommands::OnTool},
        {Command{FrameCommand::LineToolsPopup, FrameCommand::NoteToolsPopup}, &CToolCommands::OnTool},
        {Command{ID_TOOL_TOGGLE_INSPECTOR}, &CToolCommands::OnTool},
        {Command{ID_TOOL_CLEAR_ALL}, &CToolCommands::OnClearAll},
        {UpdateCommand{ID_TOOL_FIRST, ID_TOOL_LAST}, &CToolCommands::OnUpdateTool},
        {UpdateCommand{FrameCommand::LineToolsPopup, FrameCommand::NoteToolsPopup}, &CToolCommands::OnUpdateGroup},
        {UpdateCommand{ID_TOOL_TOGGLE_INSPECTOR}, &CToolCommands::OnUpdateTool},
        {UpdateCommand{ID_TOOL_CLEAR_ALL}, &CToolCommands::OnUpdateClearAll},
    }};

class CPaneTools : public IPaneTools {
    // On activation, a tool that the chart does not accept gives way to the pointer. Otherwise the
    // inspector goes to the last bar, unless it marks a place here already; for other tools
    // InspectLastBar does nothing.
    void ActivateDrawTools(CPaneWnd& pane, bool active) override
    {
        CToolPaneBase* chart = pane.GetToolChild();
        if (!active)
            ReleaseToolIn(pane);
        else if (chart && chart->GetToolMgr() && !chart->AcceptsTool(chart->GetCurrentToolID()))
            chart->GetToolMgr()->SetCurrentTool(Tool::Pointer);
        else if (chart && !chart->GetInspectedPlace())
            chart->InspectLastBar();
    }

    void OnPaneReplaced(CPaneWnd& newPane) override
    {
        if (CToolMgr* manager = newPane.GetToolMgr())
            manager->SetCurrentTool(Tool::Pointer);
    }

    // Must be called while the chart is still a child of the pane, because ReleaseToolIn finds it
    // by IsChild.
    void OnPaneDestroying(CPaneWnd& pane) override { ReleaseToolIn(pane); }

    void CancelTool(CPaneWnd& pane) override
    {
        // The chart's OfferToTool answers this message with CancelTracking, which is private
        // there.
        if (const CToolPaneBase* chart = pane.GetToolChild())
            chart->SendMessage(WM_CANCELMODE);
    }

    BOOL OnToolCommand(CPaneWnd& pane, UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override
    {
        CToolPaneBase* chart = pane.GetToolChild();
        return chart && RunToolCommand(pane, *chart, id, code, extra, handlerInfo);
    }

    // Compares the active chart with the pane's children, so that a tool working in another pane
    // is left alone. Without a tool chart, the pane itself is asked for the manager.
    static void ReleaseToolIn(CPaneWnd& pane)
    {
        const CToolPaneBase* chart = pane.GetToolChild();
        CToolMgr* manager = chart ? chart->GetToolMgr() : pane.GetToolMgr();
        if (manager && pane.IsChild(manager->GetActivePane()))
            manager->DeactivatePane(manager->GetActivePane());
    }
};

}  // namespace

void InstallPaneTools()
{
    // Static, because the pane services keep a plain pointer to it.
    static CPaneTools tools;
    GetPaneServices().tools = &tools;
}

BOOL RunToolCommand(CWnd& owner, CToolPaneBase& chart, UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    // Returns quickly for all other commands: each is asked about again and again, and GetToolMgr is slow.
    if (!CToolCommands::Has(id, code))
        return FALSE;
    CToolMgr* manager = chart.GetToolMgr();
    if (!manager || !CToolCommands(owner, chart, *manager).OnCmdMsg(id, code, extra, handlerInfo))
        return FALSE;
    // The CToolCommands is gone by now: `target` would dangle.
    if (handlerInfo)
        handlerInfo->target = &chart;
    return TRUE;
}
