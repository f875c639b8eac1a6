# Measured beside a known spatial index.
find_package(Boost REQUIRED)
target_link_libraries(geometry_bench PRIVATE Boost::headers)
