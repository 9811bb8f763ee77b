/*
 * Hands out one plugin object, built at the first call and shared by all callers.
 */
#include "tsplugin/core/Plugin.h"

int GetTSObject(Ts::ITSObj** object)
{
    static Ts::DUZObj plugin;
    if (!object)
        return 0;
    *object = &plugin;
    return 1;
}
