# The same messages in Protocol Buffers, to compare with.
find_package(Protobuf REQUIRED)
protobuf_generate_cpp(proto_sources proto_headers ${PROJECT_SOURCE_DIR}/bench/protocol/protocol.proto)
set_source_files_properties(${proto_sources} PROPERTIES COMPILE_OPTIONS "-w")
target_sources(protocol_bench PRIVATE ${proto_sources} ${proto_headers})
target_include_directories(protocol_bench PRIVATE ${CMAKE_CURRENT_BINARY_DIR})
target_link_libraries(protocol_bench PRIVATE protobuf::libprotobuf)

# Linked as the client is, and started anew for each measurement.
add_executable(first_registry ${PROJECT_SOURCE_DIR}/bench/first_registry.cpp)
target_link_libraries(first_registry PRIVATE ${allocator} protocol)
target_compile_definitions(protocol_bench PRIVATE FIRST_REGISTRY="$<TARGET_FILE:first_registry>")
add_dependencies(protocol_bench first_registry)
