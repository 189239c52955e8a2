# How a folder becomes a library.

# A line for each module, from which tests/layers checks that dependencies point one way.
set(MODULE_TABLE ${PROJECT_BINARY_DIR}/modules.txt)
file(WRITE ${MODULE_TABLE} "")

# Adds every folder directly below `parent` that has a CMakeLists.txt.
function(add_modules_in parent)
    file(GLOB lists CONFIGURE_DEPENDS ${parent}/*/CMakeLists.txt)
    foreach(list IN LISTS lists)
        cmake_path(GET list PARENT_PATH folder)
        add_subdirectory(${folder})
    endforeach()
endfunction()

# Sets `result` to the .cpp files in and below the given folders (default: the current one), leaving out subfolders
# that have a CMakeLists.txt of their own. Those subfolders are added as modules.
function(collect_sources result)
    set(folders ${ARGN})
    if(NOT folders)
        set(folders .)
    endif()
    set(sources)
    foreach(folder IN LISTS folders)
        get_filename_component(folder ${folder} ABSOLUTE)
        file(GLOB_RECURSE found CONFIGURE_DEPENDS ${folder}/*.cpp)
        file(GLOB nestedLists CONFIGURE_DEPENDS ${folder}/*/CMakeLists.txt)
        foreach(nestedList IN LISTS nestedLists)
            cmake_path(GET nestedList PARENT_PATH nested)
            file(GLOB_RECURSE nestedSources ${nested}/*.cpp)
            list(REMOVE_ITEM found ${nestedSources})
            add_subdirectory(${nested})
        endforeach()
        list(APPEND sources ${found})
    endforeach()
    set(${result} ${sources} PARENT_SCOPE)
endfunction()

function(record_module name folders sources links)
    foreach(paths folders sources)
        list(TRANSFORM ${paths} PREPEND ${CMAKE_CURRENT_SOURCE_DIR}/ REGEX "^[^/]")
    endforeach()
    file(APPEND ${MODULE_TABLE} "${name}|${folders}|${sources}|${links}\n")
endfunction()

# add_module(<name> [FOLDERS <folder>...] [SOURCES <file>...] [DEPENDS <target>...])
#
# A library of the current folder's sources, or of FOLDERS, or of just SOURCES. Link against `<name>`; give further
# sources, definitions and options to `<name>_archive`. Modules are linked whole, because types register themselves
# from static initialisers that nothing refers to.
function(add_module name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "FOLDERS;SOURCES;DEPENDS")
    if(NOT arg_FOLDERS AND NOT arg_SOURCES)
        set(arg_FOLDERS .)
    endif()
    if(arg_FOLDERS)
        collect_sources(sources ${arg_FOLDERS})
    endif()
    list(APPEND sources ${arg_SOURCES})
    record_module(${name} "${arg_FOLDERS}" "${sources}" "${arg_DEPENDS}")

    add_library(${name} INTERFACE)
    if(sources)
        add_library(${name}_archive STATIC ${sources})
        target_link_libraries(${name}_archive PRIVATE ${arg_DEPENDS})
        set_target_properties(${name}_archive PROPERTIES OUTPUT_NAME ${name} OPTIMIZE_DEPENDENCIES ON)
        target_link_libraries(${name} INTERFACE "$<LINK_LIBRARY:WHOLE_ARCHIVE,${name}_archive>")
    endif()
    target_link_libraries(${name} INTERFACE ${arg_DEPENDS})
endfunction()

# embed_files(<target> <file>...)
#
# Makes each text file available to the target's sources: "Prelude.lua" becomes the header "embedded/Prelude.lua.h",
# which defines the zero-terminated `std::string_view embedded::Prelude_lua`. `<target>` may be a module's name.
function(embed_files target)
    if(TARGET ${target}_archive)
        set(target ${target}_archive)
    endif()
    set(script ${PROJECT_SOURCE_DIR}/cmake/EmbedFile.cmake)
    foreach(file IN LISTS ARGN)
        get_filename_component(file ${file} ABSOLUTE)
        cmake_path(GET file FILENAME name)
        set(header ${CMAKE_CURRENT_BINARY_DIR}/embedded/${name}.h)
        add_custom_command(
            OUTPUT ${header}
            COMMAND ${CMAKE_COMMAND} -DINPUT=${file} -DOUTPUT=${header} -P ${script}
            DEPENDS ${file} ${script}
            COMMENT "Embedding ${name}"
            VERBATIM)
        target_sources(${target} PRIVATE ${header})
    endforeach()
    target_include_directories(${target} PRIVATE ${CMAKE_CURRENT_BINARY_DIR})
endfunction()
