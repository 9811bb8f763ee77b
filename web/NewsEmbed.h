#pragma once

// The broker's page of financial news. The user's own browser, which has no part in the session, opens it with a token.
bool HasEmbeddedNews();

// Call it on the main thread: windows are served while the token is on its way.
void OpenEmbeddedNews();
