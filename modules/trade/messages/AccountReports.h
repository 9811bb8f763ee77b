#pragma once

struct AccountUpdate;

// Stores the update's reports as trade messages. Also pushes them to the client, unless the update is the whole day.
void PublishAccountReports(const AccountUpdate& update);

// Pushes the update's reports to the client without storing them.
void PushAccountReports(const AccountUpdate& update);
