# Most of a small file's compile time goes into reading the standard library again. So the files of one folder are
# compiled in batches, each as one unit, over precompiled headers. File-local names must therefore be unique in
# their folder. With the preset "edit" each file is compiled alone: a missing include shows, and a changed file doesn't
# recompile its neighbours.

set(BATCH_SIZE 10 CACHE STRING "How many files of a folder are compiled as one unit")
if(BATCH_SIZE GREATER 1)
  set(USE_BATCHES ON)
else()
  set(USE_BATCHES OFF)
endif()

# A target that exists only for its precompiled header, which others reuse.
function(add_precompiled_headers name)
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/batches/${name}.cpp CONTENT "")
  add_library(${name} OBJECT EXCLUDE_FROM_ALL ${CMAKE_BINARY_DIR}/batches/${name}.cpp)
  target_link_libraries(${name} PRIVATE dependencies)
  target_precompile_headers(${name} PRIVATE ${ARGN})
endfunction()

set(STANDARD_HEADERS <algorithm> <array> <atomic> <cmath> <concepts> <coroutine> <cstdint> <deque> <functional>
  <limits> <map> <memory> <mutex> <optional> <set> <span> <string> <string_view> <tuple> <unordered_map> <utility>
  <variant> <vector>)
add_precompiled_headers(standard_headers ${STANDARD_HEADERS})
add_precompiled_headers(test_headers ${STANDARD_HEADERS} <filesystem> <fstream> <random> <thread> <gmock/gmock.h>)

# Tests spend their time in the libraries, so optimising their own code only costs compile time.
set(TEST_OPTIONS -O0)
target_compile_options(test_headers PRIVATE ${TEST_OPTIONS})
target_link_libraries(test_headers PRIVATE GTest::gmock)

function(use_precompiled_headers target headers)
  target_precompile_headers(${target} REUSE_FROM ${headers})
endfunction()

# Descriptions are slow to compile and gain little from a batch; a file with compiler settings of its own cannot
# share one.
function(is_compiled_alone result file)
  get_source_file_property(includes ${file} INCLUDE_DIRECTORIES)
  get_source_file_property(definitions ${file} COMPILE_DEFINITIONS)
  if(NOT USE_BATCHES OR includes OR definitions OR file MATCHES "(/module|Descriptions)\\.cpp$")
    set(${result} TRUE PARENT_SCOPE)
  else()
    set(${result} FALSE PARENT_SCOPE)
  endif()
endfunction()

# Splits the files of one folder into batches of about equal length.
function(add_batches target folder)
  list(LENGTH ARGN count)
  if(count EQUAL 1)
    target_sources(${target} PRIVATE ${ARGN})
    return()
  endif()
  math(EXPR batches "(${count} + ${BATCH_SIZE} - 1) / ${BATCH_SIZE}")
  math(EXPR length "(${count} + ${batches} - 1) / ${batches}")
  file(RELATIVE_PATH name ${CMAKE_SOURCE_DIR} ${folder})
  math(EXPR last "${count} - 1")
  foreach(first RANGE 0 ${last} ${length})
    list(SUBLIST ARGN ${first} ${length} files)
    set(text "")
    foreach(file ${files})
      # Relative to an include directory, so that the batch reads the same in every checkout.
      file(RELATIVE_PATH path ${CMAKE_SOURCE_DIR} ${file})
      string(REGEX REPLACE "^(src|tests)/" "" path ${path})
      string(APPEND text "#include \"${path}\"\n")
    endforeach()
    set(batch ${CMAKE_BINARY_DIR}/batches/${name}/${first}.cpp)
    file(CONFIGURE OUTPUT ${batch} CONTENT "${text}")
    # The warning takes every included file for a header, and would object to its file-local types.
    set_source_files_properties(${batch} PROPERTIES COMPILE_OPTIONS $<$<CXX_COMPILER_ID:GNU>:-Wno-subobject-linkage>)
    target_sources(${target} PRIVATE ${batch})
  endforeach()
endfunction()

function(add_batched_sources target headers)
  use_precompiled_headers(${target} ${headers})
  set(folders "")
  foreach(file ${ARGN})
    is_compiled_alone(alone ${file})
    if(alone)
      target_sources(${target} PRIVATE ${file})
    else()
      get_filename_component(folder ${file} DIRECTORY)
      string(MAKE_C_IDENTIFIER ${folder} key)
      list(APPEND folders ${folder})
      list(APPEND files_${key} ${file})
    endif()
  endforeach()
  list(REMOVE_DUPLICATES folders)
  foreach(folder ${folders})
    string(MAKE_C_IDENTIFIER ${folder} key)
    add_batches(${target} ${folder} ${files_${key}})
  endforeach()
endfunction()

function(add_test_sources target)
  target_compile_options(${target} PRIVATE ${TEST_OPTIONS})
  add_batched_sources(${target} test_headers ${ARGN})
endfunction()
