#pragma once

#include <cstdio>
#include <set>
#include <string>

// Each mistake in the sources is told by a line of its own, and once, however often a macro repeats it.
class Mistakes {
 public:
  void Tell(const std::string& place, std::string text) {
    for (char& letter : text) {
      if (letter == '\n' || letter == '\r') letter = ' ';
    }
    ++count_;
    const std::string line = place + ": " + text + "\n";
    if (told_.insert(line).second) std::fputs(line.c_str(), stderr);
  }
  int Count() const { return count_; }

 private:
  int count_ = 0;
  std::set<std::string> told_;
};
