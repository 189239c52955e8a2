# How a folder below apps/ becomes a program with its root folder in share/.

# add_app(<program> <module>)
#
# The program from main.cpp, and the module, for it and its tests, from the other sources. Everything in package/ is
# copied into share/<program>/. Each script in generators/ is run with that folder, and writes its files into it.
# Nothing there is ever removed, so saved settings survive a rebuild.
function(add_app program module)
    file(GLOB sources CONFIGURE_DEPENDS *.cpp)
    list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
    add_module(${module} SOURCES ${sources} DEPENDS platform)
    add_executable(${program} main.cpp)
    target_link_libraries(${program} PRIVATE ${module} platform_main)

    set(root ${PROJECT_BINARY_DIR}/share/${program})
    set(package ${CMAKE_CURRENT_SOURCE_DIR}/package)
    set(outputs)
    file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${package} ${package}/*)
    foreach(file IN LISTS files)
        add_custom_command(
            OUTPUT ${root}/${file}
            COMMAND ${CMAKE_COMMAND} -E copy ${package}/${file} ${root}/${file}
            DEPENDS ${package}/${file}
            VERBATIM)
        list(APPEND outputs ${root}/${file})
    endforeach()

    set(helpers ${PROJECT_SOURCE_DIR}/tools/pictures)
    file(GLOB generators CONFIGURE_DEPENDS generators/*.py)
    foreach(generator IN LISTS generators)
        cmake_path(GET generator STEM name)
        set(stamp ${root}/.${name}.stamp)
        add_custom_command(
            OUTPUT ${stamp}
            COMMAND ${CMAKE_COMMAND} -E env PYTHONPATH=${helpers} ${PYTHON} -B ${generator} ${root}
            COMMAND ${CMAKE_COMMAND} -E touch ${stamp}
            DEPENDS ${generator} ${helpers}/svg.py
            COMMENT "Making the ${name} of ${program}"
            VERBATIM)
        list(APPEND outputs ${stamp})
    endforeach()

    add_custom_target(${program}_package DEPENDS ${outputs})
    add_dependencies(${program} ${program}_package)
endfunction()
