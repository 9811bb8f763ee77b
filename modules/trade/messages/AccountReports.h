#pragma once

struct AccountUpdate;

// Puts what happened into the account's store, and pushes it as keyed records unless it is the whole day.
void PublishAccountReports(const AccountUpdate& update);

// Tells the user of reports. The stored ones stay as they are.
void PushAccountReports(const AccountUpdate& update);
