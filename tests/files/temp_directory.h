#pragma once

#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>
#include <string_view>

// A directory of its own for each test, with its trailing slash in `path`.
struct TempDirectory {
  TempDirectory() {
    std::string name = (std::filesystem::temp_directory_path() / "files-XXXXXX").string();
    path = std::string(::mkdtemp(name.data())) + "/";
  }
  ~TempDirectory() { std::filesystem::remove_all(path); }

  std::string Put(const std::string& name, std::string_view content) const {
    std::filesystem::create_directories(std::filesystem::path(path + name).parent_path());
    std::ofstream(path + name, std::ios::binary) << content;
    return path + name;
  }

  std::string path;
};
