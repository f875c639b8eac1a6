target_sources(data_bench PRIVATE ${PROJECT_SOURCE_DIR}/bench/io/allocations.cpp)
target_include_directories(data_bench PRIVATE ${PROJECT_SOURCE_DIR}/bench)
