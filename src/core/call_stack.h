#pragma once

#include <string>
#include <vector>

namespace QuarnCore {

// The callers of a function, innermost first. Taking them is cheap; naming them reads the program's symbols.
class CallStack {
 public:
  // What is unknown is empty or 0: files and lines need a build with debug information.
  struct Frame {
    std::string function;
    std::string file;
    int line = 0;

    // "function (file:line)", the file without its folders.
    std::string ToString() const;
  };

  static constexpr int kOfErrors = 16;
  static constexpr int kWhole = 256;

  // At most `depth` frames, from the function that calls this.
  [[gnu::noinline]] static CallStack Take(int depth);
  std::vector<Frame> Frames() const;

 private:
  std::vector<void*> returns_;
};

}  // namespace QuarnCore
