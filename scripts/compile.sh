#!/usr/bin/env bash
# The build starts each compiler through this, so that all checkouts of a machine share one cache: paths below the build
# folder are made relative. A precompiled header holds the place where it was made, so each checkout makes its own; what is
# compiled with it is found in the cache by what the header was made of.
arguments=("${@//"$PWD/"/}")
[[ " $* " == *" -emit-pch "* ]] || exec ccache "${arguments[@]}"

"${arguments[@]}" || exit
for ((i = 0; i < $#; i++)); do
    [ "${arguments[i]}" != -o ] || header=${arguments[i + 1]}
done
sed 's/^[^ ]*: //; s/\\$//' "$header.d" | xargs printf '%s\0' >"$header.list"
xargs -0 cat <"$header.list" | sha256sum >"$header.sum"
