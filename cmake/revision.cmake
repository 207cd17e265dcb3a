# vantor_add_revision(TARGET FILE): compiles FILE with the version and the revision of the sources.
# It changes with each commit, so it stands in no batch.
set(VANTOR_BUILD_NUMBER 000000001 CACHE STRING "Nine digits that tell releases of a version apart")
set(VANTOR_BUILD_PHASE RC CACHE STRING "How far the release has come")

function(vantor_add_revision target file)
  execute_process(COMMAND git rev-parse HEAD
                  WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
                  OUTPUT_VARIABLE revision OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
  if(NOT revision MATCHES "^[0-9a-f]+$")
    string(REPEAT 0 40 revision)  # The sources came without their history.
  endif()
  execute_process(COMMAND git rev-parse --path-format=absolute --git-path logs/HEAD
                  WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
                  OUTPUT_VARIABLE commits OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
  if(EXISTS "${commits}")
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${commits})
  endif()
  target_sources(${target} PRIVATE ${file})
  set_property(SOURCE ${file} PROPERTY COMPILE_DEFINITIONS
    VANTOR_MAJOR="${PROJECT_VERSION_MAJOR}"
    VANTOR_MINOR="${PROJECT_VERSION_MINOR}"
    VANTOR_PATCH="${PROJECT_VERSION_PATCH}"
    VANTOR_BUILD_NUMBER="${VANTOR_BUILD_NUMBER}"
    VANTOR_BUILD_PHASE="${VANTOR_BUILD_PHASE}"
    VANTOR_REVISION="${revision}")
endfunction()
