# The classes of the protocol are made from their schema before they are compiled.
set(protocol_schema ${PROJECT_SOURCE_DIR}/src/protocol/schema)
set(protocol_made ${PROJECT_BINARY_DIR}/made)
file(GLOB protocol_tool CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tools/protocol/*.cpp)
file(GLOB_RECURSE protocol_themes CONFIGURE_DEPENDS RELATIVE ${protocol_schema} ${protocol_schema}/*.schema)

set(protocol_sources ${protocol_made}/protocol/codec_tables.cpp)
foreach(theme ${protocol_themes})
  string(REGEX REPLACE "\\.schema$" "" name ${theme})
  list(APPEND protocol_sources ${protocol_made}/protocol/${name}.cpp ${protocol_made}/protocol/${name}.h)
endforeach()
list(TRANSFORM protocol_themes PREPEND ${protocol_schema}/)

list(FILTER protocol_tool EXCLUDE REGEX "/main\\.cpp$")
add_library(protocol_tool_lib STATIC ${protocol_tool})
target_include_directories(protocol_tool_lib PUBLIC ${PROJECT_SOURCE_DIR}/tools/protocol)
add_executable(protocol_tool ${PROJECT_SOURCE_DIR}/tools/protocol/main.cpp)
target_link_libraries(protocol_tool PRIVATE protocol_tool_lib)
if(TARGET protocol_tests)
  target_link_libraries(protocol_tests PRIVATE protocol_tool_lib)
endif()
add_custom_command(
  OUTPUT ${protocol_sources}
  COMMAND protocol_tool ${protocol_schema} ${protocol_made}
  DEPENDS protocol_tool ${protocol_themes}
  COMMENT "Making the classes of the protocol")
target_sources(protocol PRIVATE ${protocol_sources})
target_include_directories(protocol PUBLIC ${protocol_made})

# The made files are small and all begin with the same large headers: they are compiled eight at a time.
if(QUARN_BATCHES)
  list(FILTER protocol_sources INCLUDE REGEX "\\.cpp$")
  set_source_files_properties(${protocol_sources} PROPERTIES HEADER_FILE_ONLY ON)
  list(TRANSFORM protocol_sources REPLACE "^.*/made/(.*)$" "#include \"../made/\\1\"\n")
  list(LENGTH protocol_sources count)
  math(EXPR last "${count} - 1")
  foreach(first RANGE 0 ${last} 8)
    list(SUBLIST protocol_sources ${first} 8 lines)
    list(JOIN lines "" text)
    file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/batches/made.${first}.cpp CONTENT "${text}" @ONLY)
    target_sources(protocol PRIVATE ${PROJECT_BINARY_DIR}/batches/made.${first}.cpp)
  endforeach()
endif()
