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

add_executable(protocol_tool ${protocol_tool})
add_custom_command(
  OUTPUT ${protocol_sources}
  COMMAND protocol_tool ${protocol_schema} ${protocol_made}
  DEPENDS protocol_tool ${protocol_themes}
  COMMENT "Making the classes of the protocol")
target_sources(protocol PRIVATE ${protocol_sources})
# Every made file begins with the same large headers.
target_precompile_headers(protocol PRIVATE <io/codec/wire_codec.h> <net/messages/message.h> <protocol/attributes.h> <protocol/record.h>)
target_include_directories(protocol PUBLIC ${protocol_made})
