# The same messages in Protocol Buffers, to compare with.
find_package(Protobuf REQUIRED)
protobuf_generate_cpp(proto_sources proto_headers ${PROJECT_SOURCE_DIR}/bench/protocol/protocol.proto)
set_source_files_properties(${proto_sources} PROPERTIES COMPILE_OPTIONS "-w")
target_sources(protocol_bench PRIVATE ${proto_sources} ${proto_headers})
target_include_directories(protocol_bench PRIVATE ${CMAKE_CURRENT_BINARY_DIR})
target_link_libraries(protocol_bench PRIVATE protobuf::libprotobuf)
