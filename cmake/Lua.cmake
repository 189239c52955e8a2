# Lua 5.1.5 with our patch, as `Deps::lua`. scripts/setup fetches the archive; it is unpacked into the build tree.

function(add_lua_library)
    set(archive ${PROJECT_SOURCE_DIR}/build/downloads/lua-5.1.5.tar.gz)
    set(patch ${PROJECT_SOURCE_DIR}/cmake/lua-5.1.5.patch)
    set(folder ${PROJECT_BINARY_DIR}/lua-5.1.5)
    if(NOT EXISTS ${archive})
        message(FATAL_ERROR "${archive} is missing: run scripts/setup")
    endif()

    # Unpack again only when the patch has changed, so that reconfiguring rebuilds nothing.
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${patch})
    file(SHA256 ${patch} patchHash)
    if(NOT EXISTS ${folder}/patched-${patchHash})
        find_program(PATCH patch REQUIRED)
        file(REMOVE_RECURSE ${folder})
        file(ARCHIVE_EXTRACT INPUT ${archive} DESTINATION ${PROJECT_BINARY_DIR} TOUCH)
        execute_process(COMMAND ${PATCH} --silent -p1 -i ${patch}
            WORKING_DIRECTORY ${folder} COMMAND_ERROR_IS_FATAL ANY)
        file(COPY ${folder}/etc/lua.hpp DESTINATION ${folder}/src)
        file(TOUCH ${folder}/patched-${patchHash})
    endif()

    file(GLOB sources ${folder}/src/*.c)
    list(FILTER sources EXCLUDE REGEX "/(lua|luac|print)\\.c$")
    add_library(lua51 STATIC ${sources})
    target_include_directories(lua51 SYSTEM PUBLIC ${folder}/src)
    target_compile_definitions(lua51 PRIVATE LUA_USE_POSIX)
    # Lua's own arithmetic is not ours to check; its memory accesses still are.
    target_compile_options(lua51 PRIVATE -fno-sanitize=undefined,float-cast-overflow)
    target_link_libraries(lua51 PUBLIC m)
    add_library(Deps::lua ALIAS lua51)
endfunction()

add_lua_library()
