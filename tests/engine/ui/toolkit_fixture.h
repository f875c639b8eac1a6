/*
 * Gives the widget tests a running engine, packages built from XML strings and one page on the
 * stage. Package hooks and the texture loader write into notes and uses, so a test acts, steps the
 * engine and then reads what was told. Queued input waits for the engine step that Click makes
 * after it.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/ui/packages/factory.h"
#include "engine/ui/packages/package.h"
#include "engine/ui/root.h"
#include "support/engine/flat_texture.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Engine::Ui {

// An engine whose packages get red and blue textures of 32 x 16, and that notes what the hooks are told.
class ToolkitTest : public testing::Test {
 protected:
  using Notes = std::vector<std::string>;

  ToolkitTest() {
    Package::Hooks().OnItemChanged = [this](const Item* previous, const Item* next) {
      // A change between two items of one package adds one and takes one, so its count stays
      // level.
      if (next) ++uses[next->PackageName];
      if (previous) --uses[previous->PackageName];
    };
    Package::Hooks().OnTextureDropped = [this](auto&, const std::string& path) { notes.push_back("drop " + path); };
  }

  Ref<Package> AddPackage(const std::string& name, const std::string& items) {
    return Package::Add("<package name='" + name + "'>" + items + "</package>",
                        [this](const std::string& package, const std::string& file, const std::string& extension) {
                          const std::string path = package + "|" + file + "|" + extension;
                          notes.push_back("load " + path);
                          return LoadedTexture{TwoColorTexture(32, 16, {1, 0, 0, 1}, {0, 0, 1, 1}), path};
                        });
  }

  // The component "Main" of a new package "p", on the screen.
  Ref<Group> Show(const std::string& items) {
    AddPackage("p", items);
    const auto page = As<Group>(Factory::Make("p", "Main"));
    Root::Current()->Add(page);
    return page;
  }

  void Click(Vector2 point) {
    InputQueue::Click(point);
    engine.Step();
  }
  // Empties the notes as it returns them, so the next check sees only what came after this one.
  Notes TakeNotes() { return std::exchange(notes, {}); }

  Notes notes;
  std::map<std::string, int> uses;
  // Declared last and so destroyed first: hooks that run while it ends still find notes and uses
  // alive.
  TestEngine engine;
};

}  // namespace QuarnCore::Engine::Ui
