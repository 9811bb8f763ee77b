#pragma once

// True if the broker has a page of financial news for this user.
bool HasEmbeddedNews();

// Opens the broker's page of financial news in the user's own browser, with a token in place of the session's key. Call
// it on the main thread. It handles window messages while it waits for the token.
void OpenEmbeddedNews();
