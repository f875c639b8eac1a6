target_link_libraries(zone_host_bench PRIVATE DetourCrowd Detour)  # a step is measured beside its crowd's
