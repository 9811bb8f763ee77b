#pragma once

class CWnd;

// True while the user works beside `window`: it is out of sight, or the keys go neither into it nor to a window around
// it. What comes up there by itself must leave him the keys.
bool IsUserElsewhere(const CWnd& window);
