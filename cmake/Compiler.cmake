# One compiler, one set of flags, one precompiled header, and a cache that worktrees beside each other share.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_CXX_FLAGS_RELEASE "-O2")
set(CMAKE_CXX_FLAGS_DEBUG "-O1")
add_compile_options(-g1 -Wall -Wextra -Werror -Wno-missing-field-initializers -Wno-deprecated-declarations -Wno-infinite-recursion -fno-omit-frame-pointer -ffp-contract=off)
add_link_options(-fuse-ld=lld)
if(SEVENLANES_CHECKS)
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-sanitize=vptr)
    add_link_options(-fsanitize=address,undefined)
endif()
if(SEVENLANES_VERBOSE)
    add_compile_options(-DVERBOSE_LOG)
endif()

find_program(CCACHE ccache)
if(CCACHE)
    cmake_path(GET CMAKE_SOURCE_DIR PARENT_PATH ABOVE)
    set(CMAKE_CXX_COMPILER_LAUNCHER
        env CCACHE_BASEDIR=${ABOVE} CCACHE_NOHASHDIR=1 CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_PCH_EXTSUM=1 ${CCACHE})
endif()

# The precompiled header is named by a path relative to the build folder, and the cache looks at the sum of its text, not at its bytes:
# so an object compiled in one worktree serves the others.
set(PRECOMPILED ${CMAKE_BINARY_DIR}/Precompiled.h.pch)
string(TOUPPER ${CMAKE_BUILD_TYPE} BUILD_KIND)
separate_arguments(KIND_FLAGS UNIX_COMMAND "${CMAKE_CXX_FLAGS_${BUILD_KIND}}")
get_directory_property(COMMON_FLAGS COMPILE_OPTIONS)
set(PRECOMPILE ${CMAKE_CXX_COMPILER} -std=c++20 ${KIND_FLAGS} ${COMMON_FLAGS} -I${CMAKE_SOURCE_DIR}/src)
add_custom_command(
    OUTPUT ${PRECOMPILED}
    COMMAND ${PRECOMPILE} -x c++-header ${CMAKE_SOURCE_DIR}/src/engine/Precompiled.h -Xclang -fno-pch-timestamp -MD -MF ${PRECOMPILED}.d -MT Precompiled.h.pch -o ${PRECOMPILED}
    COMMAND ${PRECOMPILE} -x c++ -E -P ${CMAKE_SOURCE_DIR}/src/engine/Precompiled.h -o ${PRECOMPILED}.text
    COMMAND ${CMAKE_COMMAND} -E sha256sum Precompiled.h.pch.text > ${PRECOMPILED}.sum
    DEPENDS ${CMAKE_SOURCE_DIR}/src/engine/Precompiled.h
    DEPFILE ${PRECOMPILED}.d
    WORKING_DIRECTORY ${CMAKE_BINARY_DIR}
    COMMENT "Precompiling the standard library and the engine's core"
    VERBATIM)
add_custom_target(precompiled DEPENDS ${PRECOMPILED})

function(use_precompiled target)
    add_dependencies(${target} precompiled)
    target_compile_options(${target} PRIVATE -include-pch Precompiled.h.pch)
    set_property(TARGET ${target} APPEND PROPERTY OBJECT_DEPENDS ${PRECOMPILED})
endfunction()
