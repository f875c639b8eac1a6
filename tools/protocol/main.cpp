// protocol_tool SCHEMA_FOLDER OUT_FOLDER: makes the C++ of the protocol's model.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

#include "emit.h"

namespace {

namespace fs = std::filesystem;

// A file that stays the same keeps its time, so that nothing is compiled again for it.
void WriteChanged(const fs::path& path, const std::string& text) {
  if (std::ifstream old(path, std::ios::binary); old) {
    if (std::string(std::istreambuf_iterator<char>(old), {}) == text) return;
  }
  fs::create_directories(path.parent_path());
  std::ofstream out(path, std::ios::binary);
  out << text;
  if (!out.flush()) throw ProtocolTool::SchemaError(path.string() + ": can't be written");
}

}  // namespace

int main(int argc, char** argv) try {
  if (argc != 3) {
    std::cerr << "usage: protocol_tool SCHEMA_FOLDER OUT_FOLDER\n";
    return 2;
  }
  const fs::path source = argv[1], target = argv[2];
  std::vector<fs::path> files;
  for (const auto& entry : fs::recursive_directory_iterator(source)) {
    if (entry.path().extension() == ".schema") files.push_back(entry.path());
  }
  std::sort(files.begin(), files.end());

  ProtocolTool::Schema schema;
  for (const fs::path& file : files) {
    schema.Read(file.string(), fs::relative(file, source).replace_extension().generic_string());
  }
  schema.Check();
  for (const ProtocolTool::Theme& theme : schema.Themes()) {
    WriteChanged(target / "protocol" / (theme.path + ".h"), MakeHeader(schema, theme));
    WriteChanged(target / "protocol" / (theme.path + ".cpp"), MakeSource(schema, theme));
  }
  WriteChanged(target / "protocol" / "codec_tables.cpp", MakeRegistry(schema));
  return 0;
} catch (const std::exception& error) {
  std::cerr << error.what() << "\n";
  return 1;
}
