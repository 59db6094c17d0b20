# What every target is compiled and linked with.

option(PETS_JOIN_FILES "Compile the files of a folder together: faster for all, slower after a change" OFF)
set(CMAKE_UNITY_BUILD OFF)  # cmake/House.cmake joins files itself
option(PETS_SANITIZE "Address and undefined-behaviour sanitizers" OFF)

find_program(CCACHE ccache)
if(CCACHE)
  # A second checkout profits from the first; cmake/compile tells how. Headers count by their whole text (DEPEND): a
  # precompiled header remembers it, comments included.
  file(RELATIVE_PATH root ${CMAKE_BINARY_DIR} ${CMAKE_SOURCE_DIR})
  set(CMAKE_CXX_COMPILER_LAUNCHER
      ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1 CCACHE_PCH_EXTSUM=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime,locale
      ${CMAKE_SOURCE_DIR}/cmake/compile ${CMAKE_SOURCE_DIR} ${root} ${CCACHE})
  add_compile_options("SHELL:-Xclang -fno-pch-timestamp")  # headers are as old as their checkout
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# No -ffast-math anywhere: infinity is a value here ("no position yet").
add_compile_options(-Wall -Wextra -Wno-unused-parameter -Wno-missing-field-initializers -fno-math-errno)
# A new word of an enumeration is asked for wherever words are told apart.
add_compile_options(-Werror=switch)
# The standard library still asks its own old parts for memory to sort in.
add_compile_options(-Wno-deprecated-declarations)
if(PETS_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer -fsanitize-address-use-after-return=never)
  # Wrong pointers are met by the address sanitizer, where they are used. Asking each of them beforehand finds no more
  # here, and costs up to two fifths of compiling and a tenth of each test.
  add_compile_options(-fno-sanitize=null,alignment,pointer-overflow,object-size,vptr,function)
  add_link_options(-fsanitize=address,undefined)
endif()

# Makers run during the build, whatever is built, and all build types share what they make: in a folder of theirs all
# is optimised and nothing sanitized, or painting takes minutes.
macro(folder_of_makers)
  set_directory_properties(PROPERTIES COMPILE_OPTIONS "-Wall;-Wextra;-Wno-unused-parameter;-Wno-missing-field-initializers;-Wno-deprecated-declarations" LINK_OPTIONS "")
  set(CMAKE_CXX_FLAGS_DEBUG "-O2")
endmacro()
