# What every target is compiled and linked with.

option(PETS_JOIN_FILES "Compile the files of a folder together: faster for all, slower after a change" OFF)
set(CMAKE_UNITY_BUILD OFF)  # which older build folders remember; cmake/House.cmake joins files itself
option(PETS_SANITIZE "Address and undefined-behaviour sanitizers" OFF)

find_program(CCACHE ccache)
if(CCACHE)
  # Paths are rewritten relative to the source tree, so that a second checkout profits from the first. Headers count by
  # their whole text (DEPEND): a precompiled header remembers it, comments included.
  set(CMAKE_CXX_COMPILER_LAUNCHER
      ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime,locale ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# No -ffast-math anywhere: infinity is a value here ("no position yet").
add_compile_options(-Wall -Wextra -Wno-unused-parameter -Wno-missing-field-initializers -fno-math-errno)
# A new word of an enumeration is asked for wherever words are told apart.
add_compile_options(-Werror=switch)
# GCC 12 sees these where there is nothing, once it optimises.
add_compile_options(-Wno-stringop-overflow -Wno-maybe-uninitialized -Wno-restrict -Wno-array-bounds -Wno-stringop-overread)
if(PETS_JOIN_FILES)
  # Joined files look like headers to GCC, and it sees so much of them that it doubts what a Ref counts.
  add_compile_options(-Wno-subobject-linkage -Wno-use-after-free)
endif()
if(PETS_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  # Wrong pointers are met by the address sanitizer, where they are used. Asking each of them beforehand finds no more
  # here, and costs up to two fifths of compiling.
  add_compile_options(-fno-sanitize=null,alignment,pointer-overflow,object-size)
  add_link_options(-fsanitize=address,undefined)
endif()
