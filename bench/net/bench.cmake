target_sources(net_bench PRIVATE ${PROJECT_SOURCE_DIR}/bench/core/allocations.cpp)
target_include_directories(net_bench PRIVATE ${PROJECT_SOURCE_DIR}/bench)
