#pragma once

// The broker's page of financial news. It opens in the user's own browser, which does not know the session, and gets a
// token instead.
bool HasEmbeddedNews();

// Call it on the main thread. It handles window messages while it waits for the token.
void OpenEmbeddedNews();
