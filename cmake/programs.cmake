file(GLOB program CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/app/*.cpp)
add_executable(tabrine ${program})
target_link_libraries(tabrine PRIVATE ${allocator} client)

add_executable(pack_game ${PROJECT_SOURCE_DIR}/tools/pack_game/main.cpp)
target_include_directories(pack_game PRIVATE ${PROJECT_SOURCE_DIR})
target_link_libraries(pack_game PRIVATE resources)
file(GLOB pack_data CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tools/pack_data/*.cpp)
add_executable(pack_data ${pack_data})
target_include_directories(pack_data PRIVATE ${PROJECT_SOURCE_DIR})
target_link_libraries(pack_data PRIVATE zone_trigger)

# The engine's tests make their sounds themselves.
target_link_libraries(engine_support PUBLIC vorbisenc vorbis ogg)

# Small servers for the tests, the benchmarks and the sample game.
set(servers ${PROJECT_SOURCE_DIR}/servers)
add_library(servers STATIC ${servers}/loopback.cpp ${servers}/http_server.cpp ${servers}/account_service.cpp
                           ${servers}/game_server.cpp)
target_include_directories(servers PUBLIC ${PROJECT_SOURCE_DIR})
target_link_libraries(servers PUBLIC net)
target_link_libraries(engine_support PUBLIC servers)
target_link_libraries(net_support INTERFACE servers)

include(${CMAKE_CURRENT_LIST_DIR}/sample.cmake)
