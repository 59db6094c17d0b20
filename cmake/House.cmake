# The house in CMake: each floor is one library that sees only the floors it uses.
#
#   floor(NAME FOLDER folder [USES floors...] [LINKS libraries...] [SKIP regex])
#
# Sources are all .cpp files below the folder. A floor's headers are found under their path from the
# project's root ("game/core/stats.h"), but only by floors that use it: each floor exports an include
# folder of its own that holds nothing but a link to it.
function(floor name)
  add_floor(${name} STATIC floors_pch ${ARGN})
  # Only the ground floor's loops run hot; the floors above are built a quarter faster without the finer optimisations.
  target_compile_options(${name} PRIVATE $<$<CONFIG:Release>:-O1>)
endfunction()

# The engine is a house of its own, whose floors are kept apart in the same way. For those above it is one library.
function(engine_floor name)
  add_floor(engine_${name} OBJECT engine_pch FOLDER engine/${name} ${ARGN})
  # A template may be declared in one header and defined in another. Without the second a file compiles, but does not link.
  if(TARGET engine_${name}_singly)
    target_compile_options(engine_${name}_singly PRIVATE -Werror=undefined-func-template)
  endif()
  set(ENGINE_OBJECTS ${ENGINE_OBJECTS} $<TARGET_OBJECTS:engine_${name}> PARENT_SCOPE)
endfunction()

function(add_floor name kind pch)
  cmake_parse_arguments(ARG "" "FOLDER;SKIP" "USES;LINKS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${ARG_FOLDER}/*.cpp)
  if(ARG_SKIP)
    list(FILTER sources EXCLUDE REGEX ${ARG_SKIP})
  endif()
  if(NOT sources)  # a floor that is headers only so far
    set(sources ${EMPTY_SOURCE})
  endif()
  join_folders(compiled ${name} ${sources})
  add_library(${name} ${kind} ${compiled})
  show_folder(${name} ${ARG_FOLDER})
  target_link_libraries(${name} PUBLIC ${ARG_USES} ${ARG_LINKS})
  target_precompile_headers(${name} REUSE_FROM ${pch})
  if(TARGET ${name}_singly)
    target_precompile_headers(${name}_singly REUSE_FROM ${pch})
  endif()
endfunction()

# Whoever uses the floor finds this folder's headers, and no others.
function(show_folder name folder)
  set(view ${CMAKE_BINARY_DIR}/floors/${name})
  get_filename_component(parent ${view}/${folder} DIRECTORY)
  file(MAKE_DIRECTORY ${parent})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/${folder} ${view}/${folder} SYMBOLIC)
  target_include_directories(${name} PUBLIC ${view})
endfunction()

set(EMPTY_SOURCE ${CMAKE_BINARY_DIR}/floors/empty.cpp)
file(CONFIGURE OUTPUT ${EMPTY_SOURCE} CONTENT "")

# Reading headers costs far more than compiling what is ours. Where the preset says so (PETS_JOIN_FILES), up to ten
# files of one folder are therefore compiled as one: what they keep in unnamed namespaces needs names of its own. The
# joined files name ours by their path from the project's root, so that the compiler's cache serves every checkout.
function(join_folders result target)
  if(NOT PETS_JOIN_FILES)
    set(${result} ${ARGN} PARENT_SCOPE)
    return()
  endif()
  set(alone "")
  set(parts "")
  set(behind "")  # others in their part
  foreach(source ${ARGN})
    get_source_file_property(definitions ${source} COMPILE_DEFINITIONS)
    if(definitions)  # they are for this file only
      list(APPEND alone ${source})
      continue()
    endif()
    file(RELATIVE_PATH path ${CMAKE_SOURCE_DIR} ${source})
    get_filename_component(folder ${path} DIRECTORY)
    string(MAKE_C_IDENTIFIER ${folder} folder)
    list(LENGTH in_${folder} before)
    list(APPEND in_${folder} ${path})
    math(EXPR part "${before} / 10")
    math(EXPR place "${before} % 10")
    if(place)
      list(APPEND behind ${source})
    endif()
    list(APPEND parts ${folder}_${part})
    string(APPEND text_${folder}_${part} "#include \"${path}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES parts)
  foreach(part ${parts})
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/floors/joined/${target}/${part}.cpp CONTENT "${text_${part}}" @ONLY)  # touched only when it changes
  endforeach()
  list(TRANSFORM parts REPLACE "(.+)" "${CMAKE_BINARY_DIR}/floors/joined/${target}/\\1.cpp")
  set(${result} ${alone} ${parts} PARENT_SCOPE)
  compile_singly(${target} ${behind})
endfunction()

# A file that stands behind others in a joined one may use what these include, and then doesn't compile by itself. The
# target `single_files` compiles each of them alone, only to see that it can: nothing is optimised or linked. The measuring
# programs, which nobody builds before they measure, are seen to in the same way.
add_custom_target(single_files)
function(compile_singly target)
  if(NOT ARGN)
    return()
  endif()
  add_library(${target}_singly OBJECT EXCLUDE_FROM_ALL ${ARGN})
  target_include_directories(${target}_singly PRIVATE $<TARGET_PROPERTY:${target},INCLUDE_DIRECTORIES>)
  target_link_libraries(${target}_singly PRIVATE $<TARGET_PROPERTY:${target},LINK_LIBRARIES>)
  target_compile_options(${target}_singly PRIVATE -emit-llvm "SHELL:-Xclang -disable-llvm-passes" -g0)
  add_dependencies(single_files ${target}_singly)
endfunction()

# Links floors whole: their classes register themselves, so nothing may be dropped for not being called.
function(link_floors target)
  foreach(floor ${ARGN})
    target_link_libraries(${target} PRIVATE $<LINK_LIBRARY:WHOLE_ARCHIVE,${floor}>)
  endforeach()
  # The floors also name each other, without saying how they are linked.
  list(JOIN ARGN "," floors)
  set_target_properties(${target} PROPERTIES LINK_LIBRARY_OVERRIDE "WHOLE_ARCHIVE,${floors}")
endfunction()

# One word for the text of all these sources. What a forge made lies as long as its sources keep their word.
function(digest_of result)
  set(all "")
  foreach(source ${ARGN})
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${source})
    file(SHA1 ${source} digest)
    string(APPEND all ${digest})
  endforeach()
  string(SHA1 all "${all}")
  set(${result} ${all} PARENT_SCOPE)
endfunction()
