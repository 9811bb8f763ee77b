#pragma once

#include "app/KeloApp.h"
#include "frame/manager/KeloServices.h"
#include "platform/menus/Menu.h"
#include "services/SessionHost.h"
#include "trade/helpers/KeloLook.h"

class CKeloAppImp : public IKeloApp {
public:
    void Init();  // call it after TradeHub()->Create

    // Tells the plug-ins that the user has logged in or out. `state` is a ConnState.
    void OnConnStateChanged(int state);
    void OnLineStateChanged(QuoteLine line);

    int GetAppLoginState() const override;
    CString GetAppInfo(cstr key) const override;
    CString GetUserValue(cstr key) const override;
    bool AddEventSink(IKeloAppEvent* sink) override;
    bool RemoveEventSink(IKeloAppEvent* sink) override;

    NyDService::INyDService& GetNyDService() override { return m_quotes; }
    NyDCmdSvr::INyDCmdService& GetCmdService() override { return m_commands; }
    bool GetCmdServiceInit() const override { return m_commands.m_hWnd != HWND(); }
    bool GetCmdServiceConnect() const override { return m_isDataFlowing; }

    IKeloHelper& GetHelper() override;
    IKeloTradeHelper& GetTradeHelper() override;
    IKeloQTHelper& GetQTHelper() override;
    IMITHost* GetMITHost() override;
    IKeloColorSet& GetColorSet() override { return m_colors; }
    IKeloFontMgr& GetFontMgr() override { return m_fonts; }
    IKeloUitl& GetUtil() override { return m_util; }
    void* GetObject(int kind) override;

    bool CanShowDialog() const override;
    bool ExecuteSymbolFunction(cstr symbol, int kind) override;
    bool ShowSymbolSearch(HWND parent, CString& symbolId, CString& symbolName) override;
    void EditSymbolLists(HWND parent) override;
    void AddSymbolsToList(HWND parent, cstr symbols) override;
    void OnSymbolListChanged(bool changed, cstr listText) override;
    CMenu* GetSymbolMenu(cstr id) override;
    void TrackPopupMenu(const CMenu* menu, int x, int y, CWnd* owner) override;

private:
    void TellIfChanged(bool& wasConnected, bool isConnected, void (IKeloAppEvent::*event)(int));

    CListeners<IKeloAppEvent> m_sinks;
    CKeloQuoteService m_quotes;
    CKeloCmdService m_commands;
    IKeloColorSet m_colors;
    IKeloFontMgr m_fonts;
    IKeloUitl m_util;
    CMenu m_symbolMenu;
    bool m_isLoggedIn = false;
    bool m_isDataFlowing = false;
};
