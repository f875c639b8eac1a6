find_package(Boost REQUIRED)  # searches are measured beside its A*
target_link_libraries(voxel_bench PRIVATE Boost::headers)
