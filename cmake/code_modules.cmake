# Code modules: libraries that a program loads while it runs (src/reflection/access/reflection_util.h). The client loads
# none, and exports nothing to any.
#
# A program and its modules must agree on every class, so they bear the mark of their build: a digest of all headers and
# of what the compiler is told.
set(build_mark ${PROJECT_BINARY_DIR}/made/build_mark.cpp)
set(compiler "${CMAKE_CXX_COMPILER_ID} ${CMAKE_CXX_COMPILER_VERSION} ${CMAKE_BUILD_TYPE} ${CMAKE_CXX_FLAGS} ${QUARN_SANITIZE}")
file(GLOB_RECURSE headers CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/*.h ${PROJECT_SOURCE_DIR}/src/*.schema)
add_custom_command(
  OUTPUT ${build_mark}
  COMMAND ${PROJECT_SOURCE_DIR}/tools/mark_build.sh ${build_mark} ${compiler}
  DEPENDS ${headers} ${PROJECT_SOURCE_DIR}/tools/mark_build.sh
  COMMENT "Marking the build for code modules"
  VERBATIM)
add_library(build_mark OBJECT EXCLUDE_FROM_ALL ${build_mark})
set_target_properties(build_mark PROPERTIES POSITION_INDEPENDENT_CODE ON)

# The module NAME.dll, made of the sources that follow, for a program that exports its symbols to it.
function(quarn_code_module name program)
  add_library(${name} MODULE ${ARGN})
  set_target_properties(${name} PROPERTIES PREFIX "" SUFFIX .dll LIBRARY_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/modules)
  target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR}/src)
  target_link_libraries(${name} PRIVATE build_mark)
  set_target_properties(${program} PROPERTIES ENABLE_EXPORTS ON)
  target_link_libraries(${program} PRIVATE build_mark)
endfunction()

if(QUARN_TESTS)
  quarn_code_module(mages reflection_tests ${PROJECT_SOURCE_DIR}/tests/modules/mages.cpp)
  quarn_code_module(empty reflection_tests ${PROJECT_SOURCE_DIR}/tests/modules/empty.cpp)
  target_include_directories(mages PRIVATE ${PROJECT_SOURCE_DIR}/tests)
  target_compile_definitions(reflection_tests PRIVATE MODULES_FOLDER="${PROJECT_BINARY_DIR}/modules")
  add_dependencies(reflection_tests mages empty)
endif()
