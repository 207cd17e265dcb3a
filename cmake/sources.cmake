# How sources become programs. Nothing lists them: a source is built because it stands in its folder,
# and one whose name ends in _test belongs to that folder's tests.

set(VANTOR_BATCH_SIZE 10 CACHE STRING "The most sources of a folder that are compiled as one")

# vantor_find_sources(FOLDER SOURCES TESTS): sets the two variables to what stands in and below FOLDER.
function(vantor_find_sources folder sources tests)
  file(GLOB_RECURSE found CONFIGURE_DEPENDS ${folder}/*.cpp)
  set(found_tests ${found})
  list(FILTER found EXCLUDE REGEX "(_test|/main)\\.cpp$")
  list(FILTER found_tests INCLUDE REGEX "_test\\.cpp$")
  set(${sources} ${found} PARENT_SCOPE)
  set(${tests} ${found_tests} PARENT_SCOPE)
endfunction()

# vantor_group_by_folder(FILE …): sets `folders`, and `files_in_FOLDER` for each of them.
macro(vantor_group_by_folder)
  set(folders "")
  foreach(file ${ARGN})
    cmake_path(GET file PARENT_PATH folder)
    if(NOT folder IN_LIST folders)
      list(APPEND folders ${folder})
      set(files_in_${folder} "")
    endif()
    list(APPEND files_in_${folder} ${file})
  endforeach()
endmacro()

# vantor_add_batches(TARGET FILE …): neighbours read the same headers, so they are compiled together,
# which takes a quarter of the time. CMake's own batches name their sources by absolute paths, and so
# could not be shared between checkouts by the compiler cache. Precompiled headers defeat that cache
# too, and would save only a tenth of a batch's time.
function(vantor_add_batches target)
  vantor_group_by_folder(${ARGN})
  foreach(folder ${folders})
    file(RELATIVE_PATH name ${CMAKE_SOURCE_DIR} ${folder})
    list(LENGTH files_in_${folder} count)
    math(EXPR batch_count "(${count} + ${VANTOR_BATCH_SIZE} - 1) / ${VANTOR_BATCH_SIZE}")
    foreach(batch RANGE 1 ${batch_count})
      math(EXPR first "(${batch} - 1) * ${count} / ${batch_count}")
      math(EXPR length "${batch} * ${count} / ${batch_count} - ${first}")
      list(SUBLIST files_in_${folder} ${first} ${length} members)
      list(TRANSFORM members REPLACE "^.*/(.*)$" "#include \"${name}/\\1\"\n")
      string(JOIN "" text ${members})
      set(file ${CMAKE_BINARY_DIR}/batches/${name}/${target}_${batch}.cpp)
      file(CONFIGURE OUTPUT ${file} CONTENT "${text}")
      target_sources(${target} PRIVATE ${file})
    endforeach()
  endforeach()
  target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR})
endfunction()

# vantor_library(NAME FILE …)
function(vantor_library name)
  add_library(${name})
  vantor_add_batches(${name} ${ARGN})
endfunction()

# vantor_test(NAME FILE …): the program NAME_test, which "./test NAME" builds and runs.
function(vantor_test name)
  add_executable(${name}_test)
  vantor_add_batches(${name}_test ${ARGN})
  target_link_libraries(${name}_test PRIVATE testing allocation_counter GTest::gtest_main)
  set_target_properties(${name}_test PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tests)
  if(NOT BUILD_SHARED_LIBS)
    # Each has the whole game within, so that those of a release would fill 17 GB.
    target_link_options(${name}_test PRIVATE -Wl,--strip-debug)
  endif()
  add_dependencies(${name}_test content)
  add_test(NAME ${name} COMMAND ${name}_test)
  # Only what hangs takes so long, also on a slow machine.
  set_tests_properties(${name} PROPERTIES TIMEOUT 1800)
endfunction()

# vantor_folder_tests(FILE …): a test for each folder, named by its path: "entities_zones".
function(vantor_folder_tests)
  vantor_group_by_folder(${ARGN})
  foreach(folder ${folders})
    file(RELATIVE_PATH name ${CMAKE_SOURCE_DIR} ${folder})
    string(REGEX REPLACE "^(src|tools)/" "" name ${name})
    string(REPLACE "/" "_" name ${name})
    vantor_test(${name} ${files_in_${folder}})
  endforeach()
endfunction()
