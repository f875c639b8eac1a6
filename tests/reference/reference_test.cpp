/*
 * Compares the committed listings with what the code makes now, and writes them anew when run with
 * --write. Both texts are split at their headings, and the sections are matched by heading, so
 * that a report names only the lines that differ. Run chooses between testing and writing by the
 * arguments that GoogleTest leaves over.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>
#include <vector>

#include "reference/references.h"

namespace Reference {
namespace {

struct Listing {
  const char* file;
  std::string (*make)();
};
const Listing kListings[] = {
    {"zone-data.md", &ZoneDataReference},
    {"scene-nodes.md", &SceneNodesReference},
    {"lua.md", &ScriptApiReference},
    {"windows.md", &WindowsReference},
};

// GoogleTest finds this by its name and uses it to show the parameter of a failed test.
void PrintTo(const Listing& listing, std::ostream* out) {
  *out << listing.file;
}

std::string program = "reference_tests";

std::filesystem::path PathOf(const Listing& listing) {
  return std::filesystem::path(REFERENCE_FOLDER) / listing.file;
}

// The lines below one heading, which comes first.
using Section = std::vector<std::string>;

std::vector<Section> SectionsOf(std::istream&& text) {
  // The first section begins with an empty line in place of a heading, so s[0] exists in each
  // section, and text above the first heading has a place. A file that can't be opened gives this
  // section alone.
  std::vector<Section> sections(1, {""});
  for (std::string line; std::getline(text, line);) {
    if (line.starts_with("#")) sections.emplace_back();
    sections.back().push_back(line);
  }
  return sections;
}

// The lines that only one of them has.
void AppendDifference(const Section& committed, const Section& made, std::vector<std::string>& report) {
  if (committed == made) return;
  report.push_back(committed.empty() ? made[0] : committed[0]);
  // The heading is at before - 1. It is skipped in the lines below, or a section that only one
  // side has would show it twice.
  const size_t before = report.size();
  const auto append = [&](const char* whose, const Section& lines, const Section& others) {
    for (const std::string& line : lines) {
      const bool isShared = std::find(others.begin(), others.end(), line) != others.end();
      if (!isShared && line != report[before - 1]) report.push_back(whose + line);
    }
  };
  append("    file: ", committed, made);
  append("    code: ", made, committed);
  if (report.size() == before) report.push_back("    (the same lines in another order)");
}

std::vector<std::string> Differences(const std::vector<Section>& committed, const std::vector<Section>& made) {
  std::vector<std::string> report;
  const auto find = [](const std::vector<Section>& all, const Section& like) {
    const auto found = std::find_if(all.begin(), all.end(), [&](const Section& s) { return s[0] == like[0]; });
    // An empty Section means not found, which can't be mistaken for a real one, as those have at
    // least their heading.
    return found == all.end() ? Section() : *found;
  };
  for (const Section& section : committed) AppendDifference(section, find(made, section), report);
  // Sections on both sides are dealt with above; this adds those that only the code has.
  for (const Section& section : made) {
    if (find(committed, section).empty()) AppendDifference({}, section, report);
  }
  if (report.empty() && committed != made) report.push_back("(the same sections in another order)");
  return report;
}

struct ReferenceTest : testing::TestWithParam<Listing> {};

TEST_P(ReferenceTest, IsWhatTheCodeSays) {
  constexpr size_t kShown = 60;
  std::vector<std::string> report =
      Differences(SectionsOf(std::ifstream(PathOf(GetParam()))), SectionsOf(std::istringstream(GetParam().make())));
  if (report.empty()) return;
  // Of 75 lines, 15 are hidden and 60 stay; up to 60, none is hidden.
  const size_t hidden = report.size() - std::min(report.size(), kShown);
  report.resize(report.size() - hidden);
  std::string text;
  for (const std::string& line : report) text += line + "\n";
  if (hidden) text += "... and " + std::to_string(hidden) + " more lines\n";
  FAIL() << "docs/reference/" << GetParam().file << " differs from the code:\n"
         << text << "If the change is meant, write the listings anew with\n    " << program << " --write";
}

INSTANTIATE_TEST_SUITE_P(Listings, ReferenceTest, testing::ValuesIn(kListings), [](const auto& info) {
  // Test names may hold only letters, digits and underscores, so "zone-data.md" becomes
  // "zone_data".
  std::string name = std::filesystem::path(info.param.file).stem();
  std::replace(name.begin(), name.end(), '-', '_');
  return name;
});

}  // namespace

int Run(int count, char** arguments) {
  program = arguments[0];
  // Removes GoogleTest's own flags and lowers count, so it has to run before the arguments are
  // counted.
  testing::InitGoogleTest(&count, arguments);
  if (count < 2) return RUN_ALL_TESTS();
  if (count > 2 || arguments[1] != std::string_view("--write")) {
    std::cerr << "usage: " << program << " [--write]\n";
    return 2;
  }
  for (const Listing& listing : kListings) {
    std::ofstream file(PathOf(listing));
    // The flush brings a failed write to light before the stream is tested. The first failure ends
    // the run, and the listings after it stay as they were.
    if (!(file << listing.make() << std::flush)) {
      std::cerr << "cannot write " << PathOf(listing) << "\n";
      return 1;
    }
  }
  return 0;
}

}  // namespace Reference

int main(int count, char** arguments) {
  return Reference::Run(count, arguments);
}
