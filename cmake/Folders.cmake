# One object library a folder: a static one would drop the classes that are only made by name.

file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/precompiled.cpp CONTENT "")
add_library(precompiled OBJECT ${CMAKE_BINARY_DIR}/precompiled.cpp)
target_link_libraries(precompiled PRIVATE fmt::fmt)
target_precompile_headers(precompiled PRIVATE
    <algorithm> <array> <atomic> <chrono> <cmath> <condition_variable> <deque> <filesystem> <functional> <map>
    <memory> <mutex> <optional> <ranges> <set> <span> <string> <thread> <unordered_map> <variant> <vector>
    <fmt/format.h> <fmt/printf.h> <numeric> <stop_token> <utility>)

# Packages give their headers an old date. After an update ninja would therefore keep a precompiled header that the compiler
# refuses. So each build first touches `changed` if the system has replaced one of these headers since.
set(header ${CMAKE_BINARY_DIR}/CMakeFiles/precompiled.dir/cmake_pch.hxx)
set(changed ${CMAKE_BINARY_DIR}/changed_headers)
if(NOT EXISTS ${changed})
    file(TOUCH ${changed})
endif()
add_custom_target(notice_changed_headers
    COMMAND ${PROJECT_SOURCE_DIR}/scripts/notice_changed_headers.sh ${header}.pch.list ${changed}
    BYPRODUCTS ${changed} COMMENT "Looking for changed system headers" VERBATIM)
set_source_files_properties(${header}.cxx PROPERTIES OBJECT_DEPENDS ${changed})

function(use_precompiled_header target)
    target_link_libraries(${target} PRIVATE fmt::fmt)
    target_precompile_headers(${target} REUSE_FROM precompiled)
endfunction()

# The folders of folders.txt, from the ground up.
function(read_floor_plan out)
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/folders.txt)
    file(STRINGS ${PROJECT_SOURCE_DIR}/folders.txt folders REGEX "^[a-z]")
    list(TRANSFORM folders REPLACE ":.*" "")
    set(${out} ${folders} PARENT_SCOPE)
endfunction()

# The libraries made so far that belong into the client, so that classes which register themselves need no second mention.
function(list_client_libraries out)
    get_property(libraries GLOBAL PROPERTY FOLDER_LIBRARIES)
    list(FILTER libraries EXCLUDE REGEX "^tsplugin|_testing$")
    set(${out} ${libraries} PARENT_SCOPE)
endfunction()

function(add_folders_below)
    foreach(top IN LISTS ARGN)
        file(GLOB_RECURSE lists CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR} ${top}/CMakeLists.txt)
        file(GLOB_RECURSE left_out CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR} ${top}/*.cpp)
        foreach(list IN LISTS lists)
            cmake_path(GET list PARENT_PATH folder)
            add_subdirectory(${folder})
            list(FILTER left_out EXCLUDE REGEX "^${folder}/")
        endforeach()
        if(left_out)
            message(FATAL_ERROR "No CMakeLists.txt builds these: ${left_out}")
        endif()
    endforeach()
endfunction()

# The sources of the current folder and of those sub-folders that have no CMakeLists.txt of their own.
function(list_own_sources out)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} *.cpp)
    file(GLOB_RECURSE lists RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} CMakeLists.txt)
    foreach(list IN LISTS lists)
        cmake_path(GET list PARENT_PATH folder)
        if(folder)
            list(FILTER sources EXCLUDE REGEX "^${folder}/")
        endif()
    endforeach()
    set(${out} ${sources} PARENT_SCOPE)
endfunction()

# add_program(NAME SOURCES file... USES target...)
function(add_program name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "SOURCES;USES")
    add_executable(${name} ${arg_SOURCES})
    target_link_libraries(${name} PRIVATE ${arg_USES})
    use_precompiled_header(${name})
endfunction()

# add_folder(NAME [USES folder...] [LIBRARIES library...] [TEST_USES target...] [TEST_PARTS n])
#
# Makes the library NAME from the folder's sources and the test program NAME_test from its *Test.cpp files.
# With TEST_PARTS the tests NAME_1 to NAME_n run side by side, each with every n-th of these files.
# Main.cpp belongs to neither: it is left to add_program.
function(add_folder name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "TEST_PARTS" "USES;LIBRARIES;TEST_USES")
    list_own_sources(sources)
    set(tests ${sources})
    list(FILTER tests INCLUDE REGEX "Test\\.cpp$")
    list(FILTER sources EXCLUDE REGEX "Test\\.cpp$|^Main\\.cpp$")

    if(sources)
        add_library(${name} OBJECT ${sources})
        target_link_libraries(${name} PUBLIC ${arg_USES} PRIVATE ${arg_LIBRARIES})
        # Objects do not pass through other object libraries by themselves: hand them to whatever links at the end.
        target_sources(${name} INTERFACE
            $<$<NOT:$<STREQUAL:$<TARGET_PROPERTY:TYPE>,OBJECT_LIBRARY>>:$<TARGET_OBJECTS:${name}>>)
        use_precompiled_header(${name})
    else()
        add_library(${name} INTERFACE)
        target_link_libraries(${name} INTERFACE ${arg_USES})
    endif()

    set_property(GLOBAL APPEND PROPERTY FOLDER_LIBRARIES ${name})

    if(tests)
        add_program(${name}_test SOURCES ${tests} USES ${name} tests_support ${arg_LIBRARIES} ${arg_TEST_USES})
        if(arg_TEST_PARTS)
            set(index 0)
            foreach(test IN LISTS tests)
                math(EXPR part "${index} % ${arg_TEST_PARTS} + 1")
                math(EXPR index "${index} + 1")
                cmake_path(GET test FILENAME file)
                string(APPEND files_${part} "*/${file},")
            endforeach()
            foreach(part RANGE 1 ${arg_TEST_PARTS})
                add_test(NAME ${name}_${part} COMMAND ${name}_test "--source-file=${files_${part}}")
            endforeach()
        else()
            add_test(NAME ${name} COMMAND ${name}_test)
        endif()
    endif()
endfunction()

# add_benchmark(NAME USES target...): the program NAME from the folder's sources, built on demand only.
function(add_benchmark name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "USES")
    list_own_sources(sources)
    add_program(${name} SOURCES ${sources} ${PROJECT_SOURCE_DIR}/bench/support/Main.cpp
                USES ${arg_USES} simulator_host platform_drawing benchmark::benchmark)
    set_target_properties(${name} PROPERTIES EXCLUDE_FROM_ALL ON)
    if(NOT TARGET benchmarks)
        add_custom_target(benchmarks)
    endif()
    add_dependencies(benchmarks ${name})
endfunction()
