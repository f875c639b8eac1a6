#pragma once

#include <cstdint>
#include <random>
#include <vector>

namespace QuarnCore::IO {

// The bytes after a few of the accidents and attacks that readers meet: changed, cut, repeated, given extreme numbers.
std::vector<uint8_t> Damaged(const std::vector<uint8_t>& sound, std::mt19937& random);

// How many damaged inputs a test throws; QUARN_DAMAGED_INPUTS asks for another number.
int64_t DamagedInputCount(int64_t usual);

}  // namespace QuarnCore::IO
