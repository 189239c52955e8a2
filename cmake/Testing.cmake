# How a folder becomes a test program or a set of benchmarks.

include(GoogleTest)

# Generous, because it only has to catch a hang, also under emulation on a busy machine.
set(TEST_TIMEOUT_SECONDS 300)

# add_module_tests(<name> LABEL <label> [SOURCES <file>...] [DEPENDS <target>...])
#
# The program `<name>_tests` from the current folder's sources. ctest runs each of its tests in a process of its own.
function(add_module_tests name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "LABEL" "SOURCES;DEPENDS")
    if(NOT arg_SOURCES)
        collect_sources(arg_SOURCES)
    endif()
    add_executable(${name}_tests ${arg_SOURCES})
    target_link_libraries(${name}_tests PRIVATE ${arg_DEPENDS} test_main)
    set_target_properties(${name}_tests PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin/tests)
    # Optimising the tests themselves would double the build time and prove nothing.
    target_compile_options(${name}_tests PRIVATE -O0)
    gtest_discover_tests(${name}_tests
        TEST_PREFIX ${name}.
        NO_PRETTY_VALUES
        DISCOVERY_MODE PRE_TEST
        DISCOVERY_TIMEOUT ${TEST_TIMEOUT_SECONDS}
        PROPERTIES LABELS ${arg_LABEL} TIMEOUT ${TEST_TIMEOUT_SECONDS})
endfunction()

# add_script_tests(<name> LABEL <label> [SCRIPTS <file>...] [DATA <folder>...] [ARGUMENTS <argument>...])
#
# One test for each Lua script (default: the current folder's *Test.lua), which runs in the real game, headless, over
# the sample data and then the DATA folders. A file of the same name ending in .events is its event file.
# tests/support/game/Test.lua has the assertions; support::GameRun there is for tests that need more.
# Build the target `run_script_test` to run them.
function(add_script_tests name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "LABEL" "SCRIPTS;DATA;ARGUMENTS")
    if(NOT arg_SCRIPTS)
        file(GLOB arg_SCRIPTS CONFIGURE_DEPENDS *Test.lua)
    endif()
    set(folders)
    foreach(folder IN LISTS arg_DATA)
        get_filename_component(folder ${folder} ABSOLUTE)
        list(APPEND folders ${folder})
    endforeach()
    foreach(script IN LISTS arg_SCRIPTS)
        get_filename_component(script ${script} ABSOLUTE)
        cmake_path(GET script STEM stem)
        add_test(NAME ${name}.${stem} COMMAND run_script_test ${script} ${folders} -- ${arg_ARGUMENTS})
        set_tests_properties(${name}.${stem} PROPERTIES LABELS ${arg_LABEL} TIMEOUT ${TEST_TIMEOUT_SECONDS})
    endforeach()
endfunction()

# add_benchmarks([DEPENDS <target>...])
#
# Adds the current folder's sources to the program `benchmarks`. `<folder>_benchmarks` builds them alone.
function(add_benchmarks)
    cmake_parse_arguments(PARSE_ARGV 0 arg "" "" "DEPENDS")
    cmake_path(GET CMAKE_CURRENT_SOURCE_DIR FILENAME name)
    add_module(bench_${name} DEPENDS ${arg_DEPENDS} build_paths Deps::benchmark)
    target_link_libraries(benchmarks PRIVATE bench_${name})

    add_executable(${name}_benchmarks EXCLUDE_FROM_ALL ${PROJECT_SOURCE_DIR}/bench/main.cpp)
    target_link_libraries(${name}_benchmarks PRIVATE bench_${name})
endfunction()

# The paths live in one generated source, so that no other object file depends on where the checkout lies.
configure_file(${PROJECT_SOURCE_DIR}/tests/support/BuildPaths.cpp.in BuildPaths.cpp @ONLY)
add_library(build_paths STATIC ${PROJECT_BINARY_DIR}/BuildPaths.cpp)
