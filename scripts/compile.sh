#!/usr/bin/env bash
# The build starts each compiler through this, so that all checkouts of a machine share one cache: paths below the build
# folder are made relative, and a precompiled header, into which clang writes where it lies, is known by what it was made of.
arguments=("${@//"$PWD/"/}")
ccache "${arguments[@]}" || exit

[[ " $* " == *" -emit-pch "* ]] || exit 0
for ((i = 0; i < $#; i++)); do
    [ "${arguments[i]}" != -o ] || header=${arguments[i + 1]}
done
sed 's/^[^ ]*: //; s/\\$//' "$header.d" | xargs cat | sha256sum >"$header.sum"
