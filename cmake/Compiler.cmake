set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -DNDEBUG")

# Single precision is part of the contract with the server: fused arithmetic changes prices and damage.
add_compile_options(-ffp-contract=off -Wall -Wextra -Wno-missing-field-initializers)
# GCC 12 warns falsely about overlapping copies inside std::string's operator+.
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU" AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
    add_compile_options(-Wno-restrict)
endif()
# Later ones take a reference to a new scene object for one to the text that named it.
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU" AND CMAKE_CXX_COMPILER_VERSION VERSION_GREATER_EQUAL 13)
    add_compile_options(-Wno-dangling-reference)
endif()
add_compile_definitions(GLM_FORCE_CTOR_INIT)
add_link_options(-Wl,--as-needed)
include_directories(${PROJECT_SOURCE_DIR})

set(TARN_SANITIZE "" CACHE STRING "Value of -fsanitize= for every target; empty for none")
if(TARN_SANITIZE)
    add_compile_options(-fsanitize=${TARN_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer)
    # In instrumented code GCC takes every copy of an empty std::optional for a read of its value.
    add_compile_options($<$<CXX_COMPILER_ID:GNU>:-Wno-maybe-uninitialized>)
    add_link_options(-fsanitize=${TARN_SANITIZE})
endif()

find_program(CCACHE ccache)
if(CCACHE AND NOT CMAKE_CXX_COMPILER_LAUNCHER)
    # With paths relative to the checkout, every clone and build folder shares one cache. Without the sloppiness,
    # nothing that uses a precompiled header is cached. Comments count, because "#pragma once" knows the files of such a
    # header by their whole text: one cached from a tree with other comments would define everything twice.
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_COMMENTS=1
        CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()
