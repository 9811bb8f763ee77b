#!/bin/sh
# notice_changed_headers.sh LIST STAMP: touches STAMP if a file of LIST has been changed or replaced since. It goes by the
# time that the system keeps of each change (ctime), because packages set the date of their files.
find -L -files0-from "$1" -newercm "$2" -exec touch "$2" \; -quit 2>/dev/null
exit 0  # There is no LIST before the first build, nor with g++, which doesn't refuse an old precompiled header.
