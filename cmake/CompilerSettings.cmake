# The flags that every target shares.

set(SANITIZERS "" CACHE STRING "What to pass to -fsanitize=")
option(BUILD_BENCHMARKS "Build the benchmarks program" OFF)

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)

find_program(CCACHE ccache)
if(CCACHE)
    # Paths are hashed relative to the checkout, so that several checkouts share one cache.
    set(CMAKE_C_COMPILER_LAUNCHER env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_C_COMPILER_LAUNCHER})
endif()

# Both targets must compute the same floats and see the same `char`.
add_compile_options(-funsigned-char -ffp-contract=off)
# Image objects are constructed over their stored bytes, which the optimiser must not treat as dead.
add_compile_options($<$<COMPILE_LANGUAGE:CXX>:-fno-lifetime-dse>)
add_compile_options($<$<COMPILE_LANGUAGE:CXX>:-fno-exceptions>)
add_compile_options("$<$<COMPILE_LANGUAGE:CXX>:-Wall;-Wextra;-Werror;-Wno-psabi>")
# GCC 12 reports overlapping copies inside std::string's own operators that cannot happen.
add_compile_options($<$<COMPILE_LANGUAGE:CXX>:-Wno-restrict>)
add_compile_options(-g1 -pipe)
add_compile_definitions(_FILE_OFFSET_BITS=64)

if(SANITIZERS)
    add_compile_options(-O1 -fno-omit-frame-pointer -fsanitize=${SANITIZERS} -fno-sanitize-recover=all)
    add_link_options(-fsanitize=${SANITIZERS})
else()
    add_compile_options(-O2)
endif()

if(CMAKE_CROSSCOMPILING)
    # Without exceptions, ARM code gets no unwind tables, and the tests' allocation counters walk the stack.
    add_compile_options(-funwind-tables)
else()
    add_link_options(-fuse-ld=gold)
endif()

include_directories(${PROJECT_SOURCE_DIR}/Prog/System/Quintabel ${PROJECT_SOURCE_DIR}/Prog ${PROJECT_SOURCE_DIR})
