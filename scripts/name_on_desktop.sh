#!/usr/bin/env bash
# name_on_desktop.sh CLIENT: writes the file in which a desktop finds the client's name and icon for its list of open
# programs, and for its menu. A home folder that can't be written only leaves them out.
client=$1
project=$(dirname "$(dirname "$(readlink -f "$0")")")
# Named like the class of the client's windows: that is how a desktop finds it.
entry=${XDG_DATA_HOME:-$HOME/.local/share}/applications/pelmkorvan.desktop
[[ "$client" != *[\"\`\$\\%]* ]] || exit 0  # Exec would give these another meaning

name=$(sed -n 's/^57344 "\(.*\)"$/\1/p' "$project/resources/zh-TW/strings/deployment.txt")
text="[Desktop Entry]
Type=Application
Name=$name
Icon=$project/resources/pictures/drawings/pelmkorvan.svg
Exec=\"$client\"
TryExec=$client
StartupWMClass=pelmkorvan
Categories=Office;Finance;"
[ "$(cat "$entry" 2>&1)" = "$text" ] || { mkdir -p "${entry%/*}" && echo "$text" >"$entry"; } 2>/dev/null || exit 0
