# The sample game, made from content/ into sample/ of the build folder: game/ is what a player has installed,
# downloads/ what the web service offers. An update is packed against an install of the release that the players have,
# which for this first one is the game itself. Packing anew also takes away the home/ that ./run has left there.
set(content ${PROJECT_SOURCE_DIR}/content)
set(sample ${PROJECT_BINARY_DIR}/sample)
set(QUARN_SAMPLE_FONT /usr/share/fonts/truetype/wqy/wqy-microhei.ttc CACHE FILEPATH "The font of the sample game")
file(GLOB_RECURSE content_files CONFIGURE_DEPENDS ${content}/*)
add_custom_command(
  OUTPUT ${sample}/downloads/1.0.json
  COMMAND ${CMAKE_COMMAND} -E rm -rf ${sample}
  COMMAND ${CMAKE_COMMAND} -E copy_directory ${content}/resources ${sample}/game/Resources
  COMMAND pack_data ${content}/data ${sample}/game/Resources/ResourceData
  COMMAND ${CMAKE_COMMAND} -E copy_directory ${content}/game ${sample}/sources
  COMMAND ${CMAKE_COMMAND} -E copy ${QUARN_SAMPLE_FONT} ${sample}/sources/font/zh_CN.ttf
  COMMAND pack_game install ${sample}/sources 1.0 ${sample}/game/StreamingAssets
  COMMAND ${CMAKE_COMMAND} -E copy_directory ${content}/update ${sample}/sources
  COMMAND pack_game update ${sample}/sources 1.1 ${sample}/game/StreamingAssets ${sample}/downloads/1.1.zip
          SERVICE/downloads/1.1.zip ${sample}/downloads/1.0.json
  DEPENDS pack_data pack_game ${content_files}
  COMMENT "Packing the sample game"
  VERBATIM)
add_custom_target(sample_game DEPENDS ${sample}/downloads/1.0.json)

# Its servers, and the program that runs the client against them.
add_library(sample_servers STATIC ${servers}/sample_servers.cpp ${servers}/child_process.cpp)
target_link_libraries(sample_servers PUBLIC servers protocol)
target_compile_definitions(sample_servers PRIVATE SAMPLE_FOLDER="${sample}" CLIENT_PROGRAM="$<TARGET_FILE:tabrine>")
add_executable(play_sample ${servers}/play_sample.cpp)
target_link_libraries(play_sample PRIVATE sample_servers)
add_dependencies(play_sample tabrine sample_game)

if(QUARN_TESTS)
  find_package(GTest REQUIRED)
  include(GoogleTest)
  file(GLOB road_tests CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tests/road/*.cpp)
  add_executable(road_tests ${road_tests})
  target_link_libraries(road_tests PRIVATE sample_servers client_support GTest::gtest GTest::gtest_main)
  target_compile_options(road_tests PRIVATE -O0)
  target_compile_definitions(road_tests PRIVATE PACK_DATA="$<TARGET_FILE:pack_data>" PACK_GAME="$<TARGET_FILE:pack_game>"
                             OWN_GAME_PAGE="${PROJECT_SOURCE_DIR}/docs/your-own-game.md")
  add_dependencies(road_tests tabrine sample_game)
  gtest_discover_tests(road_tests DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60 PROPERTIES TIMEOUT 300)
endif()
