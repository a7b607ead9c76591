# How the folders of this house become libraries, tests, benchmarks and tools.

find_package(OpenSSL REQUIRED)
find_package(ZLIB REQUIRED)
find_package(ICU REQUIRED COMPONENTS uc i18n)
find_package(Threads REQUIRED)
find_package(PkgConfig REQUIRED)
pkg_check_modules(PCRE2 REQUIRED IMPORTED_TARGET libpcre2-8)
find_package(CURL REQUIRED)
pkg_check_modules(WEBSOCKETS REQUIRED IMPORTED_TARGET libwebsockets)
pkg_check_modules(ZIP REQUIRED IMPORTED_TARGET libzip)
pkg_check_modules(VORBIS REQUIRED IMPORTED_TARGET vorbisfile ogg)
pkg_check_modules(SDL2 REQUIRED IMPORTED_TARGET sdl2)
pkg_check_modules(FREETYPE REQUIRED IMPORTED_TARGET freetype2)
pkg_check_modules(HTTPLIB REQUIRED IMPORTED_TARGET cpp-httplib)
find_package(SQLite3 REQUIRED)
pkg_check_modules(QRENCODE REQUIRED IMPORTED_TARGET libqrencode)
find_package(PNG REQUIRED)
pkg_check_modules(DEFLATE REQUIRED IMPORTED_TARGET libdeflate)
find_package(JPEG REQUIRED)
set_property(TARGET PkgConfig::SDL2 PROPERTY INTERFACE_COMPILE_OPTIONS "") # its -D_REENTRANT forbids precompiled headers
# Tests and benchmarks alone need these: where they are missing, the others are built.
find_package(GTest QUIET)
find_package(benchmark QUIET)
pkg_check_modules(ZBAR QUIET IMPORTED_TARGET zbar) # reads the codes in the tests
if(GTest_FOUND AND benchmark_FOUND AND ZBAR_FOUND)
  set(HAVE_TESTS ON)
elseif(SANITIZE)
  message(FATAL_ERROR "The tests need GoogleTest, Google Benchmark and zbar.")
endif()
pkg_check_modules(MPV IMPORTED_TARGET mpv) # plays films; without it there are none
if(MPV_FOUND)
  set(MPV PkgConfig::MPV)
  target_compile_definitions(PkgConfig::MPV INTERFACE HAVE_MPV)
  set_property(TARGET PkgConfig::MPV PROPERTY INTERFACE_COMPILE_OPTIONS "")
  set_property(TARGET PkgConfig::MPV PROPERTY INTERFACE_LINK_LIBRARIES "") # the first film loads it
endif()

find_program(CCACHE ccache)
if(CCACHE) # objects of one clone serve another, and precompiled headers are no obstacle
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
    CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# Two clients must compute alike: no contraction and no fast-math anywhere.
add_compile_options(-ffp-contract=off -Wall -Wextra -Winvalid-pch -fpch-preprocess
  -Wno-array-bounds -Wno-restrict -Wno-stringop-overflow) # g++ 12 takes joined strings for overruns
if(CMAKE_UNITY_BUILD)
  add_compile_options(-Wno-subobject-linkage) # takes the sources of a batch for headers
endif()
# A warning stops whoever works on the program, but not whoever wants to play it.
add_compile_options($<$<NOT:$<CONFIG:Release>>:-Werror>)
# What the optimiser suspects depends on which sources share a batch, so that stops nobody.
foreach(suspicion dangling-pointer free-nonheap-object nonnull stringop-overread use-after-free)
  add_compile_options($<$<CONFIG:Debug>:-Wno-error=${suspicion}>)
endforeach()
if(SANITIZE)
  # The checks left out cost half of the compile time; what they would find, the address sanitizer stops at, too.
  add_compile_options(-fsanitize=address,undefined -fno-sanitize=null,alignment,vptr,object-size,pointer-overflow
    -fno-sanitize-recover=undefined -fno-omit-frame-pointer -D_GLIBCXX_ASSERTIONS
    -Wno-maybe-uninitialized) # false alarms about the sanitizers' own code
  add_link_options(-fsanitize=address,undefined)
endif()

# Two sets of precompiled headers: the standard ones serve every library, and with GoogleTest every test.
function(house_precompiled name)
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/${name}.cpp CONTENT "")
  add_library(${name} STATIC EXCLUDE_FROM_ALL ${CMAKE_BINARY_DIR}/${name}.cpp)
  set(headers
    <algorithm> <array> <cmath> <coroutine> <cstdint> <cstring> <deque> <functional> <map> <memory> <optional> <set>
    <span> <stdexcept> <string> <string_view> <tuple> <unordered_map> <unordered_set> <utility> <variant> <vector> ${ARGN})
  target_precompile_headers(${name} PRIVATE ${headers})
endfunction()
house_precompiled(precompiled)
if(HAVE_TESTS)
  house_precompiled(precompiled_tests <gtest/gtest.h>)
  target_link_libraries(precompiled_tests PRIVATE GTest::gtest)
endif()

set(CONTENT_FOLDER ${CMAKE_BINARY_DIR}/content)
if(SANITIZE)
  set(CONTENT_FOLDER ${CMAKE_SOURCE_DIR}/build/play/content)
endif()
# Where the sources and the packed content lie is known to one small file, so that all else compiles alike in every clone.
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/folders.cpp CONTENT [[
#include "tools/folders.h"
std::string SourcePath(std::string_view path) { return "@CMAKE_SOURCE_DIR@/" + std::string(path); }
std::string ContentPath(std::string_view path) { return "@CONTENT_FOLDER@/" + std::string(path); }
]] @ONLY)
add_library(folders STATIC ${CMAKE_BINARY_DIR}/folders.cpp)
target_include_directories(folders PUBLIC ${CMAKE_SOURCE_DIR})

function(house_link target scope)
  string(REPLACE "/" "_" libraries "${ARGN}")
  target_link_libraries(${target} ${scope} ${libraries})
endfunction()

# What computes and draws is optimised all it can be. For all else, which waits for players, a quarter less of compile
# time is worth more. Under the sanitizers the engine alone is optimised: tests gain more by it than it costs.
set(FLAT_OUT "^(engine|game/(base|battle))")

# house_library(folder [USES folders...] [LINKS targets...]): every source below the folder, as one library. A folder
# named `view` is one of its own.
function(house_library folder)
  cmake_parse_arguments(ARG "" "" "USES;LINKS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "${CMAKE_SOURCE_DIR}/${folder}/(.+/)?view/")
  string(REPLACE "/" "_" name ${folder})
  if(sources)
    add_library(${name} STATIC ${sources})
    target_precompile_headers(${name} REUSE_FROM precompiled)
    target_link_libraries(${name} PRIVATE ${ARG_LINKS})
    if(NOT folder MATCHES "${FLAT_OUT}")
      target_compile_options(${name} PRIVATE $<$<CONFIG:Release>:-O1>)
    endif()
    if(folder MATCHES "^engine")
      target_compile_options(${name} PRIVATE $<$<CONFIG:Debug>:-O1>)
    endif()
    set(scope PUBLIC)
  else()
    add_library(${name} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(${name} ${scope} ${CMAKE_SOURCE_DIR})
  house_link(${name} ${scope} ${ARG_USES})
  set_property(GLOBAL APPEND PROPERTY HOUSE_LIBRARIES ${name})
endfunction()

# house_program(name SOURCES files... USES folders...)
function(house_program name)
  cmake_parse_arguments(ARG "" "" "SOURCES;USES" ${ARGN})
  add_executable(${name} ${ARG_SOURCES})
  house_link(${name} PRIVATE ${ARG_USES} folders)
  target_precompile_headers(${name} REUSE_FROM precompiled)
endfunction()

add_custom_target(tools)

# house_tool(name USES folders...): tools/NAME.cpp together with the sources in tools/NAME/.
function(house_tool name)
  file(GLOB parts CONFIGURE_DEPENDS tools/${name}/*.cpp)
  house_program(tool_${name} SOURCES tools/${name}.cpp ${parts} ${ARGN})
  set_target_properties(tool_${name} PROPERTIES OUTPUT_NAME ${name} RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tools)
  add_dependencies(tools tool_${name})
endfunction()

# `./test NAME` builds no more than what the tests of that name need: a line for each, "game/battle test_game_battle".
function(house_test_needs test program)
  set_property(GLOBAL APPEND_STRING PROPERTY TEST_NEEDS "${test} ${program}\n")
endfunction()

# house_test(name NEEDS program COST cost PARTS n COMMAND command...): as many processes share its cases, GoogleTest's way.
function(house_test name)
  cmake_parse_arguments(ARG "" "NEEDS;COST;PARTS" "COMMAND" ${ARGN})
  math(EXPR last "${ARG_PARTS} - 1")
  foreach(part RANGE ${last})
    set(test ${name})
    if(last GREATER 0)
      set(test ${name}/${part})
    endif()
    add_test(NAME ${test} COMMAND ${ARG_COMMAND})
    house_test_needs(${test} ${ARG_NEEDS})
    set_property(GLOBAL APPEND PROPERTY LONG_TESTS ${test})
    set_tests_properties(${test}
      PROPERTIES COST ${ARG_COST} ENVIRONMENT "GTEST_TOTAL_SHARDS=${ARG_PARTS};GTEST_SHARD_INDEX=${part}")
  endforeach()
endfunction()

# The suites of a source whose names begin with Slow run in processes of their own; those with parameters in five.
function(house_slow_suites folder program source)
  file(STRINGS ${source} lines REGEX "^TEST(_F|_P)?\\(Slow")
  list(TRANSFORM lines REPLACE ",.*" "")
  list(REMOVE_DUPLICATES lines)
  foreach(line ${lines})
    string(REGEX REPLACE ".*\\(" "" suite ${line})
    set(parts 1)
    if(line MATCHES "^TEST_P")
      set(parts 5)
    endif()
    house_test(${folder}/${suite} NEEDS ${program} COST 100 PARTS ${parts}
      COMMAND ${program} --gtest_brief=1 --gtest_filter=${suite}.*:*/${suite}.*)
  endforeach()
endfunction()

# tests/ mirrors the tree, and each of its folders is one test program. It links the library of its folder and what the
# tests share. A program runs as one process, the longest as three; its slow suites run beside it.
set(LONGEST_TESTS game/battle/board game/stage program standin)
function(house_tests)
  file(GLOB support CONFIGURE_DEPENDS tests/support/*.cpp)
  add_library(test_support STATIC EXCLUDE_FROM_ALL ${support})
  target_link_libraries(test_support PUBLIC game_battle folders)
  target_precompile_headers(test_support REUSE_FROM precompiled)

  file(GLOB_RECURSE folders CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/tests tests/*_test.cpp)
  list(TRANSFORM folders REPLACE "/[^/]*$" "")
  list(REMOVE_DUPLICATES folders)
  foreach(folder ${folders}) # the smallest come last, so that the build does not end with one core
    file(GLOB sources CONFIGURE_DEPENDS tests/${folder}/*.cpp)
    list(LENGTH sources count)
    list(APPEND by_size "${count} ${folder}")
  endforeach()
  list(SORT by_size COMPARE NATURAL ORDER DESCENDING)
  list(TRANSFORM by_size REPLACE ".* " "" OUTPUT_VARIABLE folders)
  foreach(folder ${folders})
    file(GLOB sources CONFIGURE_DEPENDS tests/${folder}/*.cpp)
    string(REPLACE "/" "_" name test_${folder})
    string(REPLACE "/" "_" tested ${folder})
    while(NOT TARGET ${tested} AND tested MATCHES "_")
      string(REGEX REPLACE "_[^_]*$" "" tested ${tested})
    endwhile()
    if(folder MATCHES "^(engine|game/base|game/definitions)")
      list(APPEND tested folders)
    else()
      list(APPEND tested test_support)
    endif()
    add_executable(${name} ${sources})
    target_link_libraries(${name} PRIVATE ${tested} GTest::gtest_main)
    target_precompile_headers(${name} REUSE_FROM precompiled_tests)

    set(parts 1)
    if(folder IN_LIST LONGEST_TESTS)
      set(parts 3)
    endif()
    # Some take half a minute, so they begin before short ones.
    house_test(${folder} NEEDS ${name} COST 60 PARTS ${parts} COMMAND ${name} --gtest_brief=1 --gtest_filter=-Slow*:*/Slow*)
    foreach(source ${sources})
      house_slow_suites(${folder} ${name} ${source})
    endforeach()
  endforeach()
endfunction()

# house_test_uses(folder others...): what the tests of a folder need beyond its library; `content` is the packed content.
function(house_test_uses folder)
  string(REPLACE "/" "_" name test_${folder})
  if(content IN_LIST ARGN)
    add_dependencies(${name} content)
    list(REMOVE_ITEM ARGN content)
  endif()
  house_link(${name} PRIVATE ${ARGN})
endfunction()

function(house_benchmarks)
  get_property(libraries GLOBAL PROPERTY HOUSE_LIBRARIES)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS benchmarks/*.cpp)
  add_executable(benchmarks EXCLUDE_FROM_ALL ${sources})
  target_link_libraries(benchmarks PRIVATE test_support ${libraries} CURL::libcurl PkgConfig::SDL2
    benchmark::benchmark_main)
  target_precompile_headers(benchmarks REUSE_FROM precompiled)
  add_dependencies(benchmarks content)
endfunction()

# house_made(stamp COMMAND commands... FROM files and programs...): runs the commands whenever one of the files changes,
# comes or goes. The stamp bears the time at which they began, so that what is saved meanwhile counts for the next time.
function(house_made stamp)
  cmake_parse_arguments(ARG "" "" "FROM" ${ARGN})
  file(CONFIGURE OUTPUT ${stamp}.files CONTENT "${ARG_FROM}")
  add_custom_command(OUTPUT ${stamp}
    COMMAND ${CMAKE_COMMAND} -E touch ${stamp}.new
    ${ARG_UNPARSED_ARGUMENTS}
    COMMAND ${CMAKE_COMMAND} -E rename ${stamp}.new ${stamp}
    DEPENDS ${stamp}.files ${ARG_FROM} VERBATIM)
endfunction()

# The descriptions in content/ become bundles: those of the program's own folder, and those of a content server.
function(house_content)
  cmake_parse_arguments(ARG "" "" "FOR" ${ARGN})
  if(SANITIZE) # the optimised tools make the same in a fifth of the time
    add_custom_target(content ALL COMMAND bash -c "source cmake/setup.sh && setup play tool_drive game"
      WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} VERBATIM)
    return()
  endif()
  set(content ${CMAKE_SOURCE_DIR}/content)
  set(folder ${CONTENT_FOLDER})
  set(painted ${CMAKE_BINARY_DIR}/painted)
  file(GLOB figures CONFIGURE_DEPENDS content/figures/*.txt content/skins/*.txt content/master/profile_skins.txt)
  house_made(${painted}.done
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${painted}
    COMMAND tool_paint ${content} ${painted}
    FROM tool_paint ${figures})

  file(GLOB_RECURSE files CONFIGURE_DEPENDS content/*)
  set(sources ${painted} ${content}/symbols ${content}/templates ${content}/sounds ${content}/data)
  set(options --signs ${content}/signs.txt --looks ${content}/looks.txt --unfinished ${content}/undescribed.txt)
  house_made(${folder}/packed
    COMMAND tool_pack ${sources} ${folder}/server ${options}
    COMMAND tool_pack ${sources} ${folder}/shipped ${options} --shipped
      --only resources/ --only swf/embed/ --only audio/bank/embed_ --only audioengine/
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${folder}/master ${folder}/world ${folder}/banners
    COMMAND ${CMAKE_COMMAND} -E copy_directory ${content}/master ${folder}/master
    COMMAND ${CMAKE_COMMAND} -E copy_directory ${content}/world ${folder}/world
    COMMAND tool_pack --pictures ${folder}/world/banners.txt ${folder}/banners
    FROM tool_pack ${painted}.done ${files})
  add_custom_target(content ALL DEPENDS ${folder}/packed)
  # Whoever builds a program gets the content with it; but no source waits for it.
  foreach(program ${ARG_FOR})
    set_property(TARGET ${program} APPEND PROPERTY LINK_DEPENDS ${folder}/packed)
  endforeach()
endfunction()

# Each script in tests/journeys is a test; those in its subfolders are steps that they share. Under the sanitizers a
# whole battle takes minutes, so the optimised program plays the scripts that call themselves long. The others must
# still open every screen (tests/screens_opened sees to it) and play a battle of each kind.
# The short ones with pictures are played in the tallest and in the broadest window, too, where nothing may lie on words.
function(house_journeys)
  set(quick $<TARGET_FILE:tool_drive>)
  if(SANITIZE)
    set(quick ${CMAKE_SOURCE_DIR}/build/play/tools/drive)
  endif()
  file(GLOB scripts CONFIGURE_DEPENDS tests/journeys/*.txt)
  foreach(script ${scripts})
    get_filename_component(name ${script} NAME_WE)
    set(drive $<TARGET_FILE:tool_drive>)
    set(pictures ${CMAKE_BINARY_DIR}/pictures)
    file(STRINGS ${script} long REGEX "^# Long: ")
    if(SANITIZE AND long)
      set(drive ${quick})
      set(pictures ${CMAKE_BINARY_DIR}/pictures_of_long)
    endif()
    add_test(NAME journeys/${name} COMMAND ${drive} ${script} --pictures ${pictures}/${name})
    set_tests_properties(journeys/${name} PROPERTIES COST 50 FIXTURES_SETUP journeys)
    house_test_needs(journeys/${name} content) # with the optimised program
    if(NOT (SANITIZE AND long))
      house_test_needs(journeys/${name} tool_drive)
    endif()
    file(STRINGS ${script} pictured REGEX "^picture ")
    if(pictured AND NOT long)
      foreach(size 1080x2400 1536x2048)
        add_test(NAME journeys/${name}/${size}
          COMMAND ${quick} ${script} --size ${size} --pictures ${CMAKE_BINARY_DIR}/pictures_${size}/${name})
        set_tests_properties(journeys/${name}/${size} PROPERTIES COST 10 FIXTURES_SETUP journeys)
      endforeach()
    endif()
  endforeach()
  # A benchmark's script, too, must still find its way.
  file(GLOB timed CONFIGURE_DEPENDS benchmarks/scripts/*.txt)
  foreach(script ${timed})
    get_filename_component(name ${script} NAME_WE)
    house_test(benchmarks/${name} NEEDS content COST 60 PARTS 1 COMMAND ${quick} ${script})
  endforeach()
  add_test(NAME screens_opened COMMAND ${CMAKE_SOURCE_DIR}/tests/screens_opened ${CMAKE_BINARY_DIR}/pictures)
  add_test(NAME readable COMMAND ${CMAKE_SOURCE_DIR}/tests/readable
    ${CMAKE_BINARY_DIR}/pictures ${CMAKE_BINARY_DIR}/pictures_1080x2400 ${CMAKE_BINARY_DIR}/pictures_1536x2048)
  # CTest begins with what others wait for, and orders by cost only among these. So nobody waits for a long test that
  # was begun last.
  get_property(long_tests GLOBAL PROPERTY LONG_TESTS)
  set_tests_properties(screens_opened readable PROPERTIES FIXTURES_REQUIRED journeys DEPENDS "${long_tests}")

  # The back key leaves each registered screen, but for two: the guide holds a newcomer until he has his first reward
  # (first_steps leaves it after that), and the layer of invitations lies over the home.
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS tools/places.txt)
  file(STRINGS tools/places.txt places REGEX "^[A-Za-z][^ ]* +[a-z_]+$")
  list(FILTER places EXCLUDE REGEX "GuideScreen|ReadyLayerScreen")
  foreach(place ${places})
    string(REGEX REPLACE " +" ";" place ${place})
    list(GET place 0 screen)
    house_test_needs(way_back/${screen} content)
    add_test(NAME way_back/${screen} COMMAND ${CMAKE_SOURCE_DIR}/tests/way_back ${quick} ${place})
  endforeach()
endfunction()
