set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)

# All sources get the same flags, so that one precompiled header serves programs and shared libraries alike.
add_compile_options(-fPIC -fvisibility=hidden -pthread -Wall -Wextra -Wno-missing-field-initializers
    -Werror=switch -Werror=unused-result)
# g++ 12 reports overlaps and overflows inside std::string and std::vector that cannot happen.
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    add_compile_options(-Wno-restrict -Wno-stringop-overflow)
endif()
add_link_options(-pthread)
include_directories(${PROJECT_SOURCE_DIR})

# For libraries that are loaded at run time. Clang leaves the sanitizers' functions to the program that loads them.
set(REFUSE_UNDEFINED LINKER:--no-undefined)
if(CMAKE_CXX_COMPILER_ID STREQUAL Clang AND CMAKE_CXX_FLAGS_DEBUG MATCHES -fsanitize)
    set(REFUSE_UNDEFINED "")
endif()

find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

# Without the inode cache the precompiled header is read and hashed for every source: a second each.
find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER env
        CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1 CCACHE_INODECACHE=1 CCACHE_PCH_EXTSUM=1
        GLIBC_TUNABLES=glibc.malloc.hugetlb=1
        CCACHE_SLOPPINESS=pch_defines,time_macros
        ${PROJECT_SOURCE_DIR}/scripts/compile.sh)
endif()

# The ordinary compiler: it builds in a third of the time of g++, which the preset "gcc" takes.
if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp" -Wno-missing-designated-field-initializers
        -Wno-deprecated-declarations)  # the last: libstdc++ 12 warns of its own stable_sort
endif()
