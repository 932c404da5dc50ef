# One library for each folder of src/LAYERS, which may call itself and the folders above it;
# one test program for each folder of tests/, one measuring program from bench/.

set(GENERATED_DIR ${CMAKE_BINARY_DIR}/generated)

# Somebody who works beside others' unfinished files builds only the folders he needs:
#   cmake --preset release -B DIR -DFOLDERS="engine/values;engine/device"
set(FOLDERS "" CACHE STRING "Build only these folders of src/, tests/ and bench/ (all when empty)")

# The files below `folder` that match `pattern` and are wanted.
function(find_files result folder pattern)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/${pattern})
  if(FOLDERS)
    list(JOIN FOLDERS "|" wanted)
    list(FILTER files INCLUDE REGEX "^${CMAKE_SOURCE_DIR}/(src|tests|bench)/(${wanted}|support|house)/")
  endif()
  set(${result} ${files} PARENT_SCOPE)
endfunction()

# Adds the C++ made from a folder's .proto files to its library.
function(add_messages library)
  foreach(proto ${ARGN})
    file(RELATIVE_PATH name ${CMAKE_SOURCE_DIR}/src ${proto})
    string(REGEX REPLACE "\\.proto$" ".pb" stem ${GENERATED_DIR}/${name})
    add_custom_command(
      OUTPUT ${stem}.cc ${stem}.h
      COMMAND ${CMAKE_COMMAND} -E make_directory ${GENERATED_DIR}
      COMMAND protobuf::protoc --cpp_out=${GENERATED_DIR} -I ${CMAKE_SOURCE_DIR}/src ${proto}
      DEPENDS ${proto}
      VERBATIM)
    target_sources(${library} PRIVATE ${stem}.cc ${stem}.h)
    list(APPEND headers ${stem}.h)
  endforeach()
  if(ARGN)
    # Whoever includes a message must wait until it has been made.
    add_custom_target(${library}_messages DEPENDS ${headers})
    set_property(GLOBAL APPEND PROPERTY MESSAGE_TARGETS ${library}_messages)
  endif()
endfunction()

function(add_layers list)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${list})
  file(STRINGS ${list} folders REGEX "^[^#]")
  set(above dependencies)
  foreach(folder ${folders})
    find_files(sources src/${folder} *.cpp)
    find_files(protos src/${folder} *.proto)
    list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
    if(NOT sources AND NOT protos)
      continue()
    endif()
    string(REPLACE "/" "_" library ${folder})
    if(folder STREQUAL "app" AND TARGET server)
      list(PREPEND above server)
    endif()
    add_library(${library} STATIC)
    add_batched_sources(${library} standard_headers ${sources})
    target_include_directories(${library} PUBLIC ${CMAKE_SOURCE_DIR}/src ${GENERATED_DIR})
    target_link_libraries(${library} PUBLIC ${above})
    if(folder STREQUAL "desktop")
      target_link_libraries(${library} PUBLIC ${DESKTOP_LINK_LIBRARIES})
    endif()
    add_messages(${library} ${protos})
    get_property(messages GLOBAL PROPERTY MESSAGE_TARGETS)
    if(messages)
      add_dependencies(${library} ${messages})
    endif()
    list(PREPEND above ${library})
    if(folder STREQUAL "net")
      add_server("${above}")
    endif()
  endforeach()
  set(LAYER_LIBRARIES ${above} PARENT_SCOPE)
endfunction()

# The small game server stands beside src/ and speaks the protocol of net/: only app/ and the tests know it.
function(add_server above)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/server/*.cpp)
  add_library(server STATIC)
  add_batched_sources(server standard_headers ${sources})
  target_include_directories(server PUBLIC ${CMAKE_SOURCE_DIR})
  target_link_libraries(server PUBLIC ${above})
endfunction()

# src/app/main.cpp is the game; src/app/NAME/main.cpp the program NAME.
function(add_programs)
  find_files(mains src/app main.cpp)
  foreach(main ${mains})
    get_filename_component(folder ${main} DIRECTORY)
    get_filename_component(name ${folder} NAME)
    if(name STREQUAL "app")
      set(name game)
    endif()
    add_executable(${name} ${main})
    if(name STREQUAL "pack" AND TARGET assets)
      # The build runs it for the tests of earlier folders too, which must not wait for the later ones.
      target_link_libraries(pack PRIVATE assets)
    elseif(name STREQUAL "battle" AND TARGET cardbattle_buffs)
      # It runs on servers, thousands of times: without a window's libraries, and without those that nothing calls.
      target_link_options(battle PRIVATE LINKER:--as-needed)
      target_link_libraries(battle PRIVATE cardbattle_buffs)
    else()
      target_link_libraries(${name} PRIVATE ${LAYER_LIBRARIES})
    endif()
    if(name STREQUAL "reference")
      target_link_options(reference PRIVATE LINKER:--strip-all)  # only the build runs it
    endif()
    set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
  endforeach()
endfunction()

include(GoogleTest)
include(${CMAKE_CURRENT_LIST_DIR}/linked_folders.cmake)

function(add_fight_support)
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/support/fight/*.cpp)
  add_library(test_fight_support STATIC)
  add_test_sources(test_fight_support ${sources})
  target_link_libraries(test_fight_support PUBLIC test_support framework_runtime)
endfunction()

# Tests are named "folder/Suite.Test", so that `./test battle` finds all of cardbattle/.
# tests/support/ is linked by all of them, its folder fight/ by those of the fight game's framework and later ones.
function(add_layer_tests)
  file(GLOB support CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/support/*.cpp)
  set_source_files_properties(${CMAKE_SOURCE_DIR}/tests/support/Repository.cpp
    PROPERTIES COMPILE_DEFINITIONS REPOSITORY="${CMAKE_SOURCE_DIR}")
  add_library(test_support STATIC)
  add_test_sources(test_support ${support})
  target_include_directories(test_support PUBLIC ${CMAKE_SOURCE_DIR}/tests)
  target_link_libraries(test_support PUBLIC engine GTest::gmock GTest::gtest_main)

  file(STRINGS ${CMAKE_SOURCE_DIR}/src/LAYERS folders REGEX "^[^#]")
  set(helpers test_support)
  foreach(folder house server ${folders})
    if(folder STREQUAL "net" AND TARGET server)
      list(PREPEND helpers server)
    elseif(folder STREQUAL "framework/runtime" AND TARGET framework_runtime)
      add_fight_support()
      list(PREPEND helpers test_fight_support)
    endif()
    find_files(sources tests/${folder} *.cpp)
    if(NOT sources)
      continue()
    endif()
    string(REPLACE "/" "_" library ${folder})
    set(program test_${library})
    add_executable(${program})
    add_test_sources(${program} ${sources})
    target_link_libraries(${program} PRIVATE ${helpers})
    if(TARGET ${library})
      target_link_libraries(${program} PRIVATE ${library})
    endif()
    if(folder STREQUAL "app" AND TARGET game)
      add_dependencies(${program} game battle)  # some tests start them
    endif()
    add_linked_folders(${program} ${folder})
    gtest_discover_tests(${program} TEST_PREFIX "${folder}/" DISCOVERY_MODE PRE_TEST
      DISCOVERY_TIMEOUT 60 PROPERTIES TIMEOUT 1200)
  endforeach()
endfunction()

function(add_format_test)
  add_test(NAME house/format COMMAND ${CMAKE_SOURCE_DIR}/tools/check-format)
endfunction()

# Programs are tried as people use them: what they print must match.
function(add_program_tests)
  if(TARGET game AND TARGET battle AND TARGET pack)
    add_test(NAME app/programs.ReportLostOutput COMMAND sh -c
      "content=$(mktemp -d); trap 'rm -rf \"$content\"' EXIT; mkdir \"$content/in\"; echo x >\"$content/in/x.txt\"
       test -w /dev/full || exit 0
       for words in \"$0 --help\" \"$1 content/battle/duel.json\" \"$2 bundles $content $content/out\"; do
         $words >/dev/full; test $? = 1 || { echo \"$words\"; exit 1; }
       done" $<TARGET_FILE:game> $<TARGET_FILE:battle> $<TARGET_FILE:pack>
      WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  endif()
  if(TARGET game)
    add_test(NAME app/game.PlaysOnAServerThatFollowsThePage COMMAND
      python3 -B ${CMAKE_SOURCE_DIR}/tests/app/server_page/play.py $<TARGET_FILE:game>)
  endif()
  if(TARGET battle)
    add_test(NAME app/battle.PlaysADuel COMMAND battle --hash 1000 content/battle/duel.json
      WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
    set_tests_properties(app/battle.PlaysADuel PROPERTIES
      PASS_REGULAR_EXPRESSION "^184 [0-9a-f]+\n{\"result\":true.*\"cost_frame\":184")
    add_test(NAME app/battle.TellsARefusedBattleFromWrongUse COMMAND sh -c
      "\"$0\" content/battle/tables.json; test $? = 1 || exit 1
       for words in '--hash' 'nowhere.json' '--content nowhere content/battle/duel.json'; do
         \"$0\" $words; test $? = 2 || exit 1
       done" $<TARGET_FILE:battle>
      WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
    add_test(NAME app/battle.PipelinesCountOnIt COMMAND ${CMAKE_SOURCE_DIR}/tests/app/cardbattle/battle_program
      $<TARGET_FILE:battle> WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  endif()
endfunction()

function(add_benchmarks)
  find_files(sources bench *.cpp)
  if(sources)
    add_executable(bench EXCLUDE_FROM_ALL ${sources})
    use_precompiled_headers(bench standard_headers)
    target_include_directories(bench PRIVATE ${CMAKE_SOURCE_DIR}/bench ${CMAKE_SOURCE_DIR}/tests)
    target_link_libraries(bench PRIVATE ${LAYER_LIBRARIES} benchmark::benchmark_main)
    set_target_properties(bench PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
  endif()
endfunction()
