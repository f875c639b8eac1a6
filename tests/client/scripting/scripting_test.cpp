/*
 * Runs Lua code inside the client and checks what crosses between the two languages: frame
 * updaters, byte streams, records and maps, table queries, scene objects, updates and the UI
 * facade. Most tests launch a world, run a script that acts and leaves globals or notes, step the
 * world so that queued work happens, and then evaluate expressions or take the notes. Globals set
 * by one script are still there for the next within a test, until the Lua state is restarted.
 */
#include <gtest/gtest.h>

#include "client/scripting/lua_mgr.h"
#include "client/scripting/lua_template_manager.h"
#include "client/ui/pavo_ui_manager.h"
#include "engine/immediate_gui/gui.h"
#include "engine/input/input.h"
#include "engine/ui/widgets/labels.h"
#include "support/client/screen_world.h"
#include "support/client/shell_world.h"

namespace QuarnCore::Client {
namespace {

TEST(LuaHost, FrameUpdatersMayAddAndRemoveAnyAndARestartLeavesOneFreshState) {
  Support::ShellWorld world;
  world.Launch();
  // The first updater runs as number 1 and removes itself and number 2 before that one's turn, so
  // its error is not raised. Fifty more are added and removed, numbers 3 to 52, and the last gets
  // 53: numbers are not used again. It first runs in the next frame.
  world.Run(R"(AddFrameUpdater(function(seconds)
      note("a", seconds)
      RemoveFrameUpdater(1) RemoveFrameUpdater(2)
      for _ = 1, 50 do RemoveFrameUpdater(AddFrameUpdater(error)) end
      note(AddFrameUpdater(function() note("c") end))
    end)
    AddFrameUpdater(error))");
  world.Step(2, 0.25f);
  EXPECT_EQ(world.TakeNotes(), "a 0.25; 53; c");

  LuaMgr& host = LuaMgr::Instance();
  // A path that leads to no function gives false and no exception.
  EXPECT_FALSE(host.CallFunction("No.Such.Function"));
  world.Run("function OnLuaDisposing(reason) print('ends', reason) end");
  host.RestartLuaEnv("test");
  // The old state announces its end through OnLuaDisposing, and print puts a tab between the two
  // words that are looked for in the log.
  world.Step();
  EXPECT_NE(world.WholeLog().find("ends\ttest"), std::string::npos);
  // In a fresh state the global "notes" is gone, the host's own globals are back and the updaters
  // count from 1 again; the chain of "and" returns that last value.
  EXPECT_EQ(host.LuaSystem->DoString("return not notes and IsWindows == false and AddFrameUpdater(print)"),
            Any(int64_t{1}));
  EXPECT_EQ(world.TakeFailures(), std::vector<std::string>());
}

TEST(LuaHost, AFrameUpdaterThatFailsKeepsItsErrorToItself) {
  Support::ShellWorld world;
  world.Launch();
  // The script overwrites the global "debug", yet the error must still carry a stack trace, so the
  // host may not fetch the traceback function through that global when an updater fails.
  world.Run(
      "debug = false  -- a game's own switch\n"
      "for _, name in ipairs{'a', 'b'} do AddFrameUpdater(function() error('no ' .. name) end) end "
      "AddFrameUpdater(function() note('c') end)");
  world.Step(2);
  EXPECT_EQ(world.TakeNotes(), "c; c");
  const std::vector<std::string> failures = world.TakeFailures();
  // Two failing updaters over two steps make four errors in the order a, b, a, b, which puts "no
  // b" at index 1. The third updater is still called in both steps.
  ASSERT_EQ(failures.size(), 4u);
  for (const char* part : {"no b", "stack traceback"})
    EXPECT_NE(failures[1].find(part), std::string::npos) << failures[1];
}

TEST(LuaStreams, WhatIsWrittenIsReadAndWhatDoesNotFitIsRefused) {
  Support::ScreenWorld world;
  // The refused 256 must leave no byte behind, or the values read back later would be shifted. A
  // nil text and a zero byte inside a byte string both have to survive the round trip.
  world.Run(R"(out = LuaOutputStream()
    out:PutVS32(1)
    first = out:ToArray()
    assert(not pcall(out.PutEnum8, out, 256) and not pcall(LuaInputStream))
    out:PutEnum8(255) out:PutS64(-5) out:PutF32(0.5) out:PutUTF(nil) out:PutUTF("é") out:PutBytes("\0x")
    out:PutDateTime(System.DateTime(2020, 2, 3))
    input = LuaInputStream(QuarnCore.IO.BinaryMessage.FromBuffer(9, out.Buffer):ToArray()))");
  // A 32-bit number takes four bytes with the lowest first.
  EXPECT_EQ(world.Eval("first:byte(1, -1)"), "1 0 0 0");
  EXPECT_EQ(world.Eval("QuarnCore.IO.BinaryMessage.NULL.Route, QuarnCore.IO.BinaryMessage.NULL.IsNull"), "0 true");
  // Values are read in the order of writing, as the stream carries no names. The extra parentheses
  // around pcall keep only its first result, false, for reading past the end.
  EXPECT_EQ(
      world.Eval("input:GetVS32(), input:GetU8(), input:GetS64(), input:GetF32(), input:GetUTF(), input:GetUTF(), "
                 "#input:GetBytes(), input:GetDateTime().Day, (pcall(input.GetBool, input))"),
      "1 255 -5 0.5 nil é 2 3 false");
}

TEST(ScriptedValues, FitTheRecordsAndTheTextsOfTheCompiledSide) {
  Support::ShellWorld world;
  world.Launch({{"lua/data/lang/zh_CN/lang.properties", "time={0:D2}:{1:00} {2:N0}"}});
  // The key is set after the assignment and still shows up in the record, so both share one map.
  // The constructor takes a Lua table as well as another map.
  world.Run(R"(copy = QuarnCore.IO.ISerializable.Create("Tabrine.Core.ORM.CopyData")
    map = QuarnCore.HashMap_String_String({door = "open"})
    copy.ExtData = map
    map.key = "found")");
  EXPECT_EQ(world.Eval("copy.ExtData.door, copy.ExtData.key, QuarnCore.HashMap_String_String(map).key"),
            "open found found");
  EXPECT_EQ(world.Eval("QuarnCore.IO.ISerializable.FullName(copy), tostring(copy):match('[^:]+')"),
            "Tabrine.Core.ORM.CopyData Tabrine.Core.ORM.CopyData");
  // 14 / 2 is a float in Lua and must still fit the integer pattern "00", giving "07"; the last
  // pattern adds the thousands separator.
  EXPECT_EQ(world.Eval("XJLanguageManager.Instance:GetFormatString('time', 7, 14 / 2, 12345)"), "07:07 12,345");
}

TEST(LuaTemplates, EachQueryHasItsOwnCachedAnswer) {
  Support::ShellWorld world;
  // The entry "_key_" names the columns of the rows after it, so {3, 6} is read as id 3 and kind
  // 6.
  world.Launch({{"lua/Data/stage.lua", "return {_key_ = {'id', 'kind'}, {1, 5}, {2, 5}, {3, 6}}"}});
  const auto where = [](const char* column, int value) {
    UnionValue query = UnionValue::NewMap();
    query.SetElement(column, value);
    return query;
  };
  using Templates = LuaTemplateManager;
  const auto third = Templates::GetSingleDBDataByUnionValue("stage", where("id", 3), "");
  ASSERT_TRUE(third) << world.WholeLog();
  // Values found by a query come back as text, whereas the full table below keeps its integers.
  EXPECT_EQ(third->Get("kind"), Any("6"));
  EXPECT_EQ(Templates::GetSingleDBDataByUnionValue("stage", where("id", 1), "")->Get("kind"), Any("5"));
  // The same query returns the very same object; another third argument makes it a different entry
  // of the cache.
  EXPECT_EQ(Templates::GetSingleDBDataByUnionValue("stage", where("id", 3), ""), third);
  EXPECT_NE(Templates::GetSingleDBDataByUnionValue("stage", where("id", 3), "other"), third);
  EXPECT_EQ(Templates::GetDBDataByUnionValue("stage", where("kind", 5), "")->Count(), 2);
  EXPECT_FALSE(Templates::GetDBDataByUnionValue("missing", where("id", 1), ""));

  // The script is asked once for two calls, so the full table is cached too. The 7 is no row and
  // becomes an empty entry without spoiling its neighbour.
  world.Run("DataCenter = {DB = {GetFullTable = function() note('asked') return {{a = 1}, 7} end}}");
  EXPECT_EQ((*Templates::GetDBDataFull("stage"))[0]->Get("a"), Any(int64_t{1}));
  EXPECT_FALSE((*Templates::GetDBDataFull("stage"))[1]);
  EXPECT_EQ(world.TakeNotes(), "asked");
}

TEST(ScriptedScene, ObjectsComponentsAndTemplatesAreAtAScriptsHand) {
  Support::ShellWorld world;
  world.Launch(
      {{"unit.prefab", "<object name='unit'><component class='ShapeRenderer'/><object name='hand'/></object>"}});
  // RotateY and SetPosX replace one coordinate and do not add to it: the angles end as 10, 90, 30
  // and x as 7. The child stands at its parent's origin and so shares the position (7, 4, 6).
  // Attaching twice returns the same component.
  world.Run(R"(E, V, F = QuarnCore.Engine, QuarnCore.Geometry.Vector3, GameFramework.Lua2Kwend
    unit = AssetMgr.AssetMgr.instance:LoadPrefab("unit", AssetMgr.LoaderMaskUtil.TEMP):Copy()
    place = unit.Transform
    place.Position = V(1, 2, 3) * 2
    unit:Get(E.ShapeRenderer).Fill = E.Color(1, 0, 0)
    F.SetRotation(place, 10, 20, 30) F.RotateY(place, 90) F.SetPosX(place, 7, true)
    function round(v) return ("%.0f,%.0f,%.0f"):format(v.X, v.Y, v.Z) end

    local life = LuaBridge.QueltSimple.Attach(unit)
    assert(life == LuaBridge.QueltSimple.Attach(unit) and LuaBridge.QueltSimple.Attach(nil) == nil)
    life.actionDestroyed = function(object) note("end of", object.Name) end
    local frames = LuaBridge.QueltUpdate.Attach(unit)
    frames.actionUpdate = function() note("frame") frames.actionUpdate = nil end
    QuarnCore.Hollen3D.HollenHelper.WaitForSeconds(0.03, function() unit:Destroy() end))");
  EXPECT_EQ(world.Eval("round(place:Find('hand').Position), round(place.Angles), unit:Get('ShapeRenderer').Fill.G"),
            "7,4,6 10,90,30 0.0");
  // The update action clears itself on its first call, so "frame" is noted once although several
  // steps pass before the delayed Destroy.
  world.Step(4);
  EXPECT_EQ(world.TakeNotes(), "frame; end of unit(Clone)");
  world.Run("QuarnCore.Engine.Application.Quit(3)");
  EXPECT_EQ(world.Loop().ExitCode(), 3);
}

// Whatever comes of it, it is no crash.
TEST(ScriptedScene, EveryStaticFunctionSurvivesMissingArgumentsAndEveryMemberADestroyedObject) {
  Support::ShellWorld world;
  world.Launch();
  // Functions are called without arguments, and members of a destroyed object are read, called and
  // assigned with values of several types. Script errors are swallowed by pcall and nothing is
  // compared; the test passes if the process survives.
  world.Run(R"(local E = QuarnCore.Engine
    for _, class in ipairs{GameFramework.Lua2Kwend, GameFramework.TimeManager, LoginMgr, EventManager, VornTools, E.Tween,
                           QuarnCore.Hollen3D.HollenHelper, QuarnCore.Hollen3D.Debugger, QuarnCore.Net.IPUtil, E.SceneObject} do
      for _, member in pairs(class) do pcall(member) end
    end
    local object = E.SceneObject.Create("gone")
    local place, camera = object.Transform, object:Add("Camera")
    object:DestroyNow()
    for _, name in ipairs{"Name", "Owner", "Transform", "Parent", "ChildCount", "Position", "Scale", "Forward", "Child", "Find",
                          "SetParent", "Copy", "Get", "Add", "Send", "Active", "Enabled", "LookAt", "WorldToScreen"} do
      for _, it in ipairs{object, place, camera} do
        for _, argument in ipairs{0, "Camera", true, QuarnCore.Geometry.Vector3.One, E.SceneObject.Create("x").Transform} do
          pcall(function() it[name](it, argument) end)
          pcall(function() it[name] = argument end)
        end
      end
    end)");
  // Gives work that the calls have queued the chance to run as well.
  world.Step(3);
}

TEST(ScriptedUpdate, TakesItsPackagesAsATableOrNone) {
  Support::ScreenWorld world;
  world.Start();
  // With nil there is nothing to fetch and the completion callback is reached directly; in the
  // second call the last callback gets the name of the package that could not be had.
  world.Run("AssetMgr.HotUpdate.HotUpdateMgr.instance:DoActionForce(nil, function() note('complete') end)");
  EXPECT_EQ(world.AwaitNotes(), "complete");
  world.Run(R"(AssetMgr.HotUpdate.HotUpdateMgr.instance:DoActionForce(
      {AssetMgr.HotUpdate.AssetData("missing.zip", 1, "0", 0)}, nil, nil, nil, nil, function(subPath) note(subPath) end))");
  EXPECT_EQ(world.AwaitNotes(), "missing.zip");
}

TEST(Facade, ClosesDialogsFillsEmojisAndShowsTheFrameRate) {
  Support::FileTree files{{"pavui/faces/faces_fui.bytes", "<package name='faces'><group name='1f601'/></package>"}};
  for (const std::string name : {"map", "mainHud", "bag"}) {
    files["pavui/" + name + "/" + name + "_fui.bytes"] =
        "<package name='" + name + "'><group name='Main'/><group name='mainHud'/></package>";
  }
  Support::ShellWorld world;
  world.Launch(files);
  // Closing the dialogs spares the windows opened as LOW and HUD and removes "bag". The emoji
  // package is loaded before it is given to the input, and the name "1f601" is read as a
  // hexadecimal code point, so the input holds the character itself.
  world.Run(R"(F = GameFramework.Lua2Kwend
    F.OpenFUI("map", "Main", PavoUIType.LOW) F.OpenFUI("mainHud", "mainHud", PavoUIType.HUD) F.CreateFUI("bag", "Main")
    F.CloaeAllDLGUI()
    F.LoadGObject("faces")
    input = Ui.TextBox()
    F.SetTextEmoji(input, "faces") F.InputReplaceSelection(input, "1f601")
    QuarnCore.Engine.SceneObject.Create("debug"):Add(Code.Utils.HollenDebugGUI)
    F.OpenFps())");
  EXPECT_EQ(world.Eval("F.GetFUI('map') ~= nil, F.GetFUI('mainHud') ~= nil, F.GetFUI('bag')"), "true true nil");
  const auto input = world.Scripts().GetGlobal("input").As<Ref<Engine::Ui::TextBox>>();
  EXPECT_EQ(input->Content(), "\U0001F601");
  EXPECT_EQ(input->Emojis.Get(0x1F601), "ui://faces/1f601");

  world.Step(10);
  EXPECT_TRUE(Engine::Gui::Find("Ping:0"));
  // The key P hides the display again; the steps after it let the press be handled and the screen
  // be drawn anew.
  Engine::InputQueue::PressKey(Engine::Key::P);
  world.Step(2);
  EXPECT_FALSE(Engine::Gui::Find("Ping:0"));
}

}  // namespace
}  // namespace QuarnCore::Client
