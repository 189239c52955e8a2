# The installed libraries, each as a target `Deps::<name>`. scripts/setup installs them.

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_program(PYTHON python3 HINTS /usr/bin REQUIRED)
find_program(PROTOC protoc REQUIRED)

function(add_dependency name)
    pkg_check_modules(${name} REQUIRED QUIET IMPORTED_TARGET GLOBAL ${ARGN})
    add_library(Deps::${name} ALIAS PkgConfig::${name})
endfunction()

add_dependency(cairo cairo)
add_dependency(freetype freetype2)
add_dependency(gles egl glesv2)
add_dependency(gtest gmock gtest)
add_dependency(ogg ogg)
add_dependency(openal openal)
add_dependency(png libpng)
add_dependency(protobuf protobuf)
add_dependency(pugixml pugixml)
add_dependency(SDL2 sdl2)
add_dependency(x11 x11)
add_dependency(xss xscrnsaver)
add_dependency(zip libzip)
add_dependency(zlib zlib)
if(BUILD_BENCHMARKS)
    add_dependency(benchmark benchmark)
endif()

# Tremor exports the same names as libvorbis, which SDL2 pulls in. Linked statically with its symbols hidden, each
# keeps to its own.
find_library(TREMOR_ARCHIVE libvorbisidec.a REQUIRED)
add_library(Deps::tremor INTERFACE IMPORTED GLOBAL)
target_link_libraries(Deps::tremor INTERFACE ${TREMOR_ARCHIVE} Deps::ogg)
target_link_options(Deps::tremor INTERFACE LINKER:--exclude-libs,libvorbisidec.a)
