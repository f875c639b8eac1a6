#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/packages/item.h"

namespace QuarnCore::Engine::Ui {

// Reads the descriptors of a game as the client will, without making a widget of them.
class DescriptorCheck {
 public:
  // `file` names it in the mistakes.
  void Read(const std::string& file, std::string_view xml);
  // Once all are read: "file:line: what is wrong", a line each.
  std::vector<std::string> Mistakes();

 private:
  struct Package {
    std::string file;
    std::map<std::string, std::vector<Item>> items;  // those of all branches
  };

  template <class Work>
  void Telling(const std::string& file, const Blueprint& plan, Work&& work);
  void CheckWidget(const std::string& file, const Blueprint& plan);
  // The element that a `<use>` stands for in the end; empty for a package that was not read.
  std::string_view KindOf(std::string_view url, int32_t steps = 0) const;

  std::map<std::string, Package, std::less<>> packages_;
  std::vector<std::string> mistakes_;
};

}  // namespace QuarnCore::Engine::Ui
