# tarn_room(<target> <folders> <libraries...>): a static library of every source below the folders.
# A file named Main.cpp belongs to a program, not to the library.
function(tarn_room target folders)
    list(TRANSFORM folders APPEND /*.cpp)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folders})
    list(FILTER sources EXCLUDE REGEX "/Main\\.cpp$")
    if(sources)
        add_library(${target} STATIC ${sources})
        target_link_libraries(${target} PUBLIC ${ARGN})
    else()
        add_library(${target} INTERFACE)
        target_link_libraries(${target} INTERFACE ${ARGN})
    endif()
endfunction()

option(TARN_QUICK_GAME "Leaves the rooms above the shell and their tests unoptimised, for a quick turn of edit and test")

# tarn_precompiled(<target> [headers...]): for the rooms above the shell, whose many small sources all begin alike.
function(tarn_precompiled target)
    get_target_property(type ${target} TYPE)
    if(type STREQUAL INTERFACE_LIBRARY)
        return()
    endif()
    # In angle brackets the name stays free of the checkout's path, so that the compiler cache serves every clone.
    target_precompile_headers(${target} PRIVATE <cmake/Precompiled.h> ${ARGN})
    if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
        target_compile_options(${target} PRIVATE -fpch-preprocess)
    endif()
    if(TARN_QUICK_GAME)
        target_compile_options(${target} PRIVATE -O0 -g1)
    endif()
endfunction()
