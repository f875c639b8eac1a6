# The listings under docs/reference/: the test compares them with the code, `reference_tests --write` writes them anew.
if(QUARN_TESTS)
  quarn_sources(reference tests reference)
  add_executable(reference_tests ${reference})
  target_link_libraries(reference_tests PRIVATE client_support GTest::gtest)
  target_compile_definitions(reference_tests PRIVATE REFERENCE_FOLDER="${PROJECT_SOURCE_DIR}/docs/reference")
  target_compile_options(reference_tests PRIVATE -O0)
  gtest_discover_tests(reference_tests DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60 PROPERTIES TIMEOUT 300)
endif()
