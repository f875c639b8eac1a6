/*
 * Runs a game script end to end: a bound C++ class, its event and a data table served from memory
 * meet in one script. Host callbacks supply the files and collect errors, the adapter starts the
 * state, and the data center is built before the script asks for its Instance.
 */
#include <gtest/gtest.h>

#include "core/event.h"
#include "data/lua/lua_data_center.h"
#include "data/lua/vexa_adapter.h"
#include "lua/binder.h"

using namespace QuarnCore;
using ClientLua::VexaAdapter;

namespace {

struct Hero {
  explicit Hero(std::string name) : name(std::move(name)) {}
  void Hit(int32_t damage) {
    // The check comes before the subtraction, so a refused hit changes no life and fires no event.
    // Damage equal to life passes and leaves 0.
    if (damage > life) throw InvalidOperationError("more damage than life");
    life -= damage;
    OnHit(damage, life);
  }

  std::string name;
  int32_t life = 0;
  Event<int32_t, int32_t> OnHit;
};

void BindHero(Lua::Binder& binder) {
  binder.Class<Hero>("Game.Hero")
      .Constructor<std::string>()
      .Method("Hit", &Hero::Hit)
      .Field("name", &Hero::name)
      .Field("life", &Hero::life)
      .Event("OnHit", &Hero::OnHit);
}

// What a screen's script does: one file that uses bound classes, their events and the data tables.
TEST(GameScriptTest, PlaysWithHeroesFromATable) {
  std::string errors;
  VexaAdapter::Host = {};
  VexaAdapter::Host.Classes = {&BindHero};
  VexaAdapter::Host.Log = [](const std::string&) {};
  VexaAdapter::Host.LogError = [&](const std::string& text) { errors += text; };
  VexaAdapter::Host.LoadScript = [](const std::string& path) -> Text {
    if (path == "lua/Data/hero.lua") return "return {_key_ = {'Id', 'Name', 'Life'}, {1, 'Ann', 30}, {2, 'Bob', 50}}";
    if (path != "lua/Game/Main.lua") return std::nullopt;
    return R"(local log = {}
local function note(damage, left) log[#log + 1] = damage .. '/' .. left end

for _, row in ipairs(QuarnCore.Lua.LuaDataCenter.Instance:GetData('hero', {Name = 'Bob'}, 10)) do
  local hero = Game.Hero(row.Name)
  hero.life = row.Life
  hero:OnHit('+', note)
  hero:Hit(20)
  hero:OnHit('-', note)
  hero:Hit(5)
  log[#log + 1] = hero.name .. hero.life
  Result = table.concat(log, ' ')
  hero:Hit(26)
end)";
  };
  const auto adapter = New<VexaAdapter>();
  adapter->ReStartMainState();
  const auto center = New<Lua::LuaDataCenter>(adapter, "Data/");
  const auto system = adapter->CreateLuaSystem(nullptr, nullptr, {});

  EXPECT_EQ(system->DoFile("Game/Main"), Any());
  EXPECT_EQ(system->GetGlobalValue("Result"), Any("20/30 Bob25"));
  EXPECT_TRUE(errors.starts_with("Game/Main.lua:13: more damage than life\nstack traceback:")) << errors;
}

}  // namespace
