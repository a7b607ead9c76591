# How the folders of this house become libraries, tests, benchmarks and tools.

find_package(OpenSSL REQUIRED)
find_package(ZLIB REQUIRED)
find_package(ICU REQUIRED COMPONENTS uc i18n)
find_package(Threads REQUIRED)
find_package(GTest REQUIRED)
include(GoogleTest)
find_package(benchmark REQUIRED)
find_package(PkgConfig REQUIRED)
pkg_check_modules(PCRE2 REQUIRED IMPORTED_TARGET libpcre2-8)
find_package(CURL REQUIRED)
pkg_check_modules(WEBSOCKETS REQUIRED IMPORTED_TARGET libwebsockets)
pkg_check_modules(ZIP REQUIRED IMPORTED_TARGET libzip)
pkg_check_modules(VORBIS REQUIRED IMPORTED_TARGET vorbisfile)
pkg_check_modules(SDL2 REQUIRED IMPORTED_TARGET sdl2)
pkg_check_modules(FREETYPE REQUIRED IMPORTED_TARGET freetype2)
find_package(PNG REQUIRED)
find_package(JPEG REQUIRED)
set_property(TARGET PkgConfig::SDL2 PROPERTY INTERFACE_COMPILE_OPTIONS "") # its -D_REENTRANT forbids precompiled headers
pkg_check_modules(MPV IMPORTED_TARGET mpv) # plays films; without it there are none
if(MPV_FOUND)
  set(MPV PkgConfig::MPV)
  target_compile_definitions(PkgConfig::MPV INTERFACE HAVE_MPV)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# Two clients must compute alike: no contraction and no fast-math anywhere.
add_compile_options(-ffp-contract=off -Wall -Wextra -Werror -Winvalid-pch -fpch-preprocess
  -Wno-array-bounds -Wno-restrict -Wno-stringop-overflow) # g++ 12 takes joined strings for overruns
if(SANITIZE)
  # The checks left out cost half of the compile time; what they would find, the address sanitizer stops at, too.
  add_compile_options(-fsanitize=address,undefined -fno-sanitize=null,alignment,vptr,object-size
    -fno-sanitize-recover=undefined -fno-omit-frame-pointer
    -Wno-maybe-uninitialized) # false alarms about the sanitizers' own code
  add_link_options(-fsanitize=address,undefined)
endif()

# Libraries only point at their objects instead of copying them.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcsT <TARGET> <LINK_FLAGS> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_FINISH "")

# One set of precompiled standard headers serves every library.
if(NOT EXISTS ${CMAKE_BINARY_DIR}/precompiled.cpp)
  file(WRITE ${CMAKE_BINARY_DIR}/precompiled.cpp "")
endif()
add_library(precompiled STATIC ${CMAKE_BINARY_DIR}/precompiled.cpp)
target_precompile_headers(precompiled PRIVATE
  <algorithm> <array> <cmath> <cstdint> <cstring> <functional> <map> <memory> <optional> <set> <span>
  <stdexcept> <string> <string_view> <tuple> <unordered_map> <utility> <vector>)

set_property(GLOBAL PROPERTY HOUSE_LIBRARIES)

# house_library(folder [USES folders...] [LINKS targets...]): every source below the folder, as one library. A folder
# named `view` is one of its own.
function(house_library folder)
  cmake_parse_arguments(ARG "" "" "USES;LINKS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "${CMAKE_SOURCE_DIR}/${folder}/(.+/)?view/")
  string(REPLACE "/" "_" name ${folder})
  if(NOT sources)
    add_library(${name} INTERFACE)
    set(scope INTERFACE)
  else()
    add_library(${name} STATIC ${sources})
    target_precompile_headers(${name} REUSE_FROM precompiled)
    set(scope PUBLIC)
  endif()
  target_include_directories(${name} ${scope} ${CMAKE_SOURCE_DIR})
  foreach(used ${ARG_USES})
    string(REPLACE "/" "_" used ${used})
    target_link_libraries(${name} ${scope} ${used})
  endforeach()
  target_link_libraries(${name} ${scope} ${ARG_LINKS})
  set_property(GLOBAL APPEND PROPERTY HOUSE_LIBRARIES ${name})
endfunction()

function(house_program name source)
  get_property(libraries GLOBAL PROPERTY HOUSE_LIBRARIES)
  add_executable(${name} ${source} ${ARGN})
  target_link_libraries(${name} PRIVATE ${libraries})
  target_precompile_headers(${name} REUSE_FROM precompiled)
endfunction()

# tests/ mirrors the tree: each of its folders is one test program. It links the library it is named after (battle_...
# is game/battle), or the whole house when there is none of that name.
function(house_tests)
  get_property(libraries GLOBAL PROPERTY HOUSE_LIBRARIES)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/tests tests/*_test.cpp)
  set(folders)
  foreach(source ${sources})
    get_filename_component(folder ${source} DIRECTORY)
    list(APPEND folders ${folder})
  endforeach()
  list(REMOVE_DUPLICATES folders)

  # What the tests of the battle rules share.
  file(GLOB support CONFIGURE_DEPENDS tests/support/*.cpp)
  add_library(test_support STATIC EXCLUDE_FROM_ALL ${support})
  target_link_libraries(test_support PUBLIC game_battle)
  target_precompile_headers(test_support REUSE_FROM precompiled)
  target_compile_definitions(test_support PRIVATE SOURCE_DIR="${CMAKE_SOURCE_DIR}")

  foreach(folder ${folders})
    file(GLOB own CONFIGURE_DEPENDS tests/${folder}/*.cpp)
    string(REPLACE "/" "_" name test_${folder})
    add_executable(${name} ${own})
    string(REGEX REPLACE "^battle_.*" "test_support" tested ${folder})
    if(NOT TARGET ${tested})
      set(tested ${libraries})
    endif()
    if(folder STREQUAL game_flow) # plays battles, too
      list(APPEND tested test_support)
    endif()
    target_link_libraries(${name} PRIVATE ${tested} GTest::gtest_main)
    target_precompile_headers(${name} REUSE_FROM precompiled)
    target_compile_definitions(${name} PRIVATE SOURCE_DIR="${CMAKE_SOURCE_DIR}")
    gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST PROPERTIES TIMEOUT 600)
  endforeach()
  add_test(NAME walls COMMAND ${CMAKE_SOURCE_DIR}/tests/walls WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
endfunction()

function(house_benchmarks)
  get_property(libraries GLOBAL PROPERTY HOUSE_LIBRARIES)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS benchmarks/*.cpp)
  add_executable(benchmarks EXCLUDE_FROM_ALL ${sources})
  target_link_libraries(benchmarks PRIVATE test_support ${libraries} benchmark::benchmark_main)
  target_precompile_headers(benchmarks REUSE_FROM precompiled)
  target_compile_definitions(benchmarks PRIVATE SOURCE_DIR="${CMAKE_SOURCE_DIR}")
endfunction()

# Each tools/NAME.cpp is a program of its own, together with the sources in tools/NAME/.
function(house_tools)
  file(GLOB sources CONFIGURE_DEPENDS tools/*.cpp)
  foreach(source ${sources})
    get_filename_component(name ${source} NAME_WE)
    file(GLOB parts CONFIGURE_DEPENDS tools/${name}/*.cpp)
    house_program(tool_${name} ${source} ${parts})
    set_target_properties(tool_${name} PROPERTIES OUTPUT_NAME ${name} RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tools)
  endforeach()
endfunction()

# The descriptions in content/ become bundles: those of the program's own folder, and those of a content server.
function(house_content)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS content/*)
  set(folder ${CMAKE_BINARY_DIR}/content)
  set(sources)
  foreach(kind symbols templates sounds data)
    list(APPEND sources ${CMAKE_SOURCE_DIR}/content/${kind})
  endforeach()
  set(unfinished --unfinished ${CMAKE_SOURCE_DIR}/content/undescribed.txt)
  add_custom_command(OUTPUT ${folder}/packed
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${folder}
    COMMAND tool_pack ${sources} ${folder}/server ${unfinished}
    COMMAND tool_pack ${sources} ${folder}/shipped ${unfinished} --shipped
      --only swf/embed/ --only audio/bank/embed_ --only audioengine/
    COMMAND ${CMAKE_COMMAND} -E touch ${folder}/packed
    DEPENDS tool_pack ${files} VERBATIM)
  add_custom_target(content ALL DEPENDS ${folder}/packed)
endfunction()

function(house_uses_content program)
  add_dependencies(${program} content)
  target_compile_definitions(${program} PRIVATE CONTENT_DIR="${CMAKE_BINARY_DIR}/content")
endfunction()
