/*
 * Launches a sample battle twice from a temporary folder tree, first without and then with game
 * data in the editor's folder, which is found relative to the client's data folder.
 */
#include <gtest/gtest.h>

#include "client/client_types.h"
#include "client/startup/sample_scene_launcher.h"
#include "engine/scene/scene_object.h"
#include "io/files/cfiles.h"
#include "reflection/access/reflection_util.h"
#include "support/engine/test_engine.h"
#include "support/zone_data/game_data_folder.h"
#include "support/zone_host/test_zone.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/mirror/slave_factory.h"

namespace QuarnCore::Client {
namespace {

TEST(SampleLauncher, BuildsABattleOnASceneOfTheEditorsFolder) {
  Reflection::ReflectionUtil::RegistAssembly(ClientTypes());
  GameData::GameDataFolder top, data;
  IO::CFiles::CreateDir(top.Root() + "/client/data");
  Engine::ApplicationSettings settings;
  settings.DataFolder = top.Root() + "/client/data";
  Engine::TestEngine engine(settings);
  const auto launch = [&] {
    // SceneID is set before the Step in which the launcher does its work.
    Engine::SceneObject::Create("launcher")->Add<SampleSceneLauncher>()->SceneID = 1;
    engine.Step();
    return engine.TakeFailures().size();
  };
  Game3D::Host::TestZone zone;
  // The one failure is expected, and the same engine must be able to launch again afterwards.
  EXPECT_EQ(launch(), 1u);  // no data yet, but the roots are set

  zone.Prepare();
  data.Add(zone.Scene);
  IO::CFiles::DirectoryCopy(data.Root(), top.Root() + "/editor/GameEditor/data");
  EXPECT_EQ(launch(), 0u);
  // The editor roots are static, so they are cleared for later tests.
  Game3D::Host::ZoneHostFactory::SetGameEditorRoot("");
  Game3D::Slave::ZoneSlaveFactory::SetGameEditorRoot("");
}

}  // namespace
}  // namespace QuarnCore::Client
