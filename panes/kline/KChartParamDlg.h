// A numbered list to pick from with the keyboard. Each writes the choice into the settings; false: cancelled.
#pragma once

class CKChartModeData;
class CWnd;

bool AskFrequency(CWnd* owner, CKChartModeData& settings);
bool AskMainChart(CWnd* owner, CKChartModeData& settings);
