file(GLOB program CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/app/*.cpp)
add_executable(tabrine ${program})
target_link_libraries(tabrine PRIVATE ${allocator} client)

add_executable(pack_bundles ${PROJECT_SOURCE_DIR}/tools/pack_bundles/main.cpp)
target_link_libraries(pack_bundles PRIVATE engine)
add_executable(pack_game ${PROJECT_SOURCE_DIR}/tools/pack_game/main.cpp)
target_link_libraries(pack_game PRIVATE resources)
add_executable(pack_data ${PROJECT_SOURCE_DIR}/tools/pack_data/main.cpp)
target_link_libraries(pack_data PRIVATE zone_trigger)

# The engine's tests make their sounds themselves.
target_link_libraries(engine_support PUBLIC vorbisenc vorbis ogg)

# A small game server for tests, benchmarks and the sample game.
add_library(game_server_lib STATIC ${PROJECT_SOURCE_DIR}/tests/game_server/game_server.cpp)
target_include_directories(game_server_lib PUBLIC ${PROJECT_SOURCE_DIR}/tests)
target_link_libraries(game_server_lib PUBLIC net)
foreach(user client_tests net_tests net_bench)
  if(TARGET ${user})
    target_link_libraries(${user} PRIVATE game_server_lib)
  endif()
endforeach()

include(${CMAKE_CURRENT_LIST_DIR}/sample.cmake)
