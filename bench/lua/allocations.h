#pragma once

#include <cstdint>

// How many allocations the program has made.
int64_t Allocations();
