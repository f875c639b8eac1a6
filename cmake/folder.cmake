# What `quarn_folder` makes of a folder under src/; the folders themselves are listed in folders.cmake.

# A message decodes into hundreds of small objects. This allocator makes and frees them in half the C library's time.
find_library(QUARN_ALLOCATOR mimalloc)
if(QUARN_ALLOCATOR AND NOT QUARN_SANITIZE)
  set(allocator ${QUARN_ALLOCATOR})
endif()

# The sources below `root`/`folder`. Most of a file's compile time goes into the headers that it shares with its
# neighbours, so the files of one directory are compiled as one batch. A batch names its files relative to `root`, which
# keeps it the same text in every work tree, for the compiler cache.
function(quarn_sources result root folder)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR}/${root}
       ${PROJECT_SOURCE_DIR}/${root}/${folder}/*.cpp)
  if(NOT QUARN_BATCHES)
    list(TRANSFORM files PREPEND ${PROJECT_SOURCE_DIR}/${root}/)
    set(${result} ${files} PARENT_SCOPE)
    return()
  endif()
  set(batches)
  foreach(file ${files})
    cmake_path(GET file PARENT_PATH directory)
    string(REPLACE "/" "." batch ${root}/${directory})
    list(APPEND batches ${batch})
    string(APPEND text_${batch} "#include \"${file}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES batches)
  set(sources)
  foreach(batch ${batches})
    file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/batches/${batch}.cpp CONTENT "${text_${batch}}" @ONLY)
    list(APPEND sources ${PROJECT_BINARY_DIR}/batches/${batch}.cpp)
  endforeach()
  set(${result} ${sources} PARENT_SCOPE)
endfunction()

# One static library per folder under src/, one program per folder under tests/ and under bench/.
# quarn_folder(NAME [FOLDER path] [COLD] [USES folders...] [LIBS external libraries...])
# COLD marks a folder of mostly descriptions and bindings, which the sanitizer builds don't optimise.
function(quarn_folder name)
  cmake_parse_arguments(ARG "COLD" "FOLDER" "USES;LIBS" ${ARGN})
  if(NOT ARG_FOLDER)
    set(ARG_FOLDER ${name})
  endif()
  quarn_sources(sources src ${ARG_FOLDER})
  if(sources)
    add_library(${name} STATIC ${sources})
    set(scope PUBLIC)
    if(ARG_COLD AND QUARN_SANITIZE)
      target_compile_options(${name} PRIVATE -O0)
    endif()
  else()
    add_library(${name} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(${name} ${scope} ${PROJECT_SOURCE_DIR}/src)
  target_link_libraries(${name} ${scope} ${ARG_USES} ${ARG_LIBS})

  # What the tests of this folder and of higher ones share: tests/support/NAME/ becomes the library NAME_support.
  quarn_sources(shared tests support/${name})
  list(TRANSFORM ARG_USES APPEND _support OUTPUT_VARIABLE lower_support)
  if(shared)
    add_library(${name}_support STATIC EXCLUDE_FROM_ALL ${shared})
    if(NOT QUARN_BENCH)  # the linker would give their unoptimised templates to the code that is measured
      target_compile_options(${name}_support PRIVATE -O0)
    endif()
    set(scope PUBLIC)
  else()
    add_library(${name}_support INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(${name}_support ${scope} ${PROJECT_SOURCE_DIR}/tests)
  target_link_libraries(${name}_support ${scope} ${name} ${lower_support})

  quarn_sources(tests tests ${ARG_FOLDER})
  if(QUARN_TESTS AND tests)
    find_package(GTest REQUIRED)
    include(GoogleTest)
    add_executable(${name}_tests ${tests})
    target_link_libraries(${name}_tests PRIVATE ${name}_support GTest::gtest GTest::gtest_main)
    target_compile_options(${name}_tests PRIVATE -O0)  # optimising a test takes far longer than running it
    gtest_discover_tests(${name}_tests DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60 PROPERTIES TIMEOUT 300)
  endif()

  file(GLOB_RECURSE benches CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/bench/${ARG_FOLDER}/*.cpp)
  if(QUARN_BENCH AND benches)
    find_package(benchmark REQUIRED)
    add_executable(${name}_bench ${benches} ${PROJECT_SOURCE_DIR}/bench/allocations.cpp)
    target_include_directories(${name}_bench PRIVATE ${PROJECT_SOURCE_DIR}/bench)
    target_link_libraries(${name}_bench PRIVATE ${allocator} ${name}_support benchmark::benchmark
                                                benchmark::benchmark_main)
    include(${PROJECT_SOURCE_DIR}/bench/${ARG_FOLDER}/bench.cmake OPTIONAL)  # what it needs beside
  endif()
endfunction()
