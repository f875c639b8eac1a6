add_executable(tabrine ${PROJECT_SOURCE_DIR}/app/main.cpp ${PROJECT_SOURCE_DIR}/app/visit.cpp)
target_link_libraries(tabrine PRIVATE ${allocator} engine protocol)

add_executable(pack_bundles ${PROJECT_SOURCE_DIR}/tools/pack_bundles/main.cpp)
target_link_libraries(pack_bundles PRIVATE engine)
add_executable(pack_game ${PROJECT_SOURCE_DIR}/tools/pack_game/main.cpp)
target_link_libraries(pack_game PRIVATE resources)

# The engine's tests make their sounds themselves, and borrow the web server of the folder above.
target_link_libraries(engine_support PUBLIC vorbisenc vorbis ogg)
if(TARGET engine_tests)
  target_sources(engine_tests PRIVATE ${PROJECT_SOURCE_DIR}/tests/support/resources/http_server.cpp)
endif()

# A small game server: a library for tests and benchmarks, and a program that runs another one against it.
add_library(game_server_lib STATIC ${PROJECT_SOURCE_DIR}/tests/game_server/game_server.cpp)
target_include_directories(game_server_lib PUBLIC ${PROJECT_SOURCE_DIR}/tests)
target_link_libraries(game_server_lib PUBLIC net)
foreach(user client_tests net_tests net_bench)
  if(TARGET ${user})
    target_link_libraries(${user} PRIVATE game_server_lib)
  endif()
endforeach()
add_executable(game_server ${PROJECT_SOURCE_DIR}/tests/game_server/main.cpp)
target_link_libraries(game_server PRIVATE ${allocator} game_server_lib protocol)
