// Dialogs with a numbered list to choose from by keyboard. They write the choice into `settings`; false: cancelled.
#pragma once

class CKChartModeData;
class CWnd;

bool AskFrequency(CWnd* owner, CKChartModeData& settings);
bool AskMainChart(CWnd* owner, CKChartModeData& settings);
