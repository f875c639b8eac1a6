/*
 * Checks the small object helpers that scripts and scene code use: moving objects, finding
 * children, layer masks, the change between voxel and engine axes, and lookups among a scene's
 * roots. Tests that need scene objects create a test engine first and compare positions with a
 * tolerance where rotation is involved.
 */
#include <gtest/gtest.h>

#include "client/adapter/objects/geometry_utils.h"
#include "client/adapter/objects/hollen_extension.h"
#include "client/adapter/objects/scene_ext.h"
#include "client/adapter/objects/vorn_tools.h"
#include "support/engine/probe.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Client {
namespace {

using Engine::LogKind;
using Engine::Near;
using Engine::SceneObject;
using Engine::Texts;
using Engine::Vector3;

TEST(VornToolsTest, MovesAnObjectAndLeavesADestroyedOneAlone) {
  Engine::TestEngine engine;
  const auto parent = SceneObject::Create("parent"), object = SceneObject::Create("object");
  VornTools::SetPosition(parent, 1, 0, 0);
  VornTools::SetEulerAngles(object, 0, 90, 0);
  // The object keeps its place in the world, so its local x becomes -1. Turned by 90 degrees, its
  // own forward is world x, so the 5 gives 4; the 2 along world z and the 3 added to y complete
  // (4, 3, 2).
  VornTools::SetParent(object, parent);
  VornTools::TransformTranslateSelf(object, 0, 0, 5);
  VornTools::TransformTranslateWorld(object, 0, 0, 2);
  HollenExtension::AddLocalPositionY(object->GetTransform(), 3);
  Vector3 at;
  VornTools::GetLocalPosition(object, at.X, at.Y, at.Z);
  EXPECT_PRED2(Near, at, Vector3(4, 3, 2));

  // The child goes with its parent. Setting its position then does nothing, and reading its
  // rotation writes zeros, even into w.
  DestroyNow(parent);
  VornTools::SetPosition(object, 1, 1, 1);
  float w = 1;
  VornTools::GetRotation(object, at.X, at.Y, at.Z, w);
  EXPECT_TRUE(at == Vector3::Zero && w == 0);
}

TEST(HollenExtensionTest, FindsTheLastOfANameAndWarns) {
  Engine::TestEngine engine;
  const auto root = SceneObject::Create("root")->GetTransform();
  const auto first = SceneObject::Create("x", root), hidden = SceneObject::Create("x", root);
  hidden->SetActive(false);
  // Without inactive objects a single "x" is left and nothing is logged. With them the last of the
  // two is returned and the duplicate is warned about; a name that is not found gives null and a
  // warning.
  EXPECT_EQ(HollenExtension::FindVorn(root, "x", false), first);
  EXPECT_EQ(HollenExtension::FindVorn(root, "x", true), hidden);
  EXPECT_FALSE(HollenExtension::FindVorn(root, "y", true));
  EXPECT_EQ(engine.TakeLog(LogKind::Warning), (Texts{"root已经存在多个:x", "root 查找 y 失败"}));

  root->SetPosition({1, 5, 1});
  // The two numbers are x and z, and the height of 5 plays no part: from (1, 1) to (0, 1) is
  // straight along -x. The second target is the object's own place, which gives no direction, so
  // the view stays.
  HollenExtension::LookAt2D(root, {0, 1});
  HollenExtension::LookAt2D(root, {1, 1});
  EXPECT_PRED2(Near, root->Forward(), Vector3(-1, 0, 0));

  // Layer numbers wrap at 32, so 37 means 5. The mask is 1 + 32 = 33 and its complement -34; 35
  // without those bits leaves 2.
  const int32_t layers[] = {0, 37};
  EXPECT_EQ(HollenExtension::GetLayerMaskReverse(layers), -34);
  EXPECT_EQ(HollenExtension::SetLayerMaskReverse(35, layers), 2);
}

TEST(GeometryUtilsTest, ConvertsTheVoxelFrameAndSearchesOnlyRoots) {
  // The voxel frame has its height in z, so y and z change places and the new z is negated. The
  // way back undoes both.
  EXPECT_EQ(GeometryUtils::VoxelToHollen({1, 2, 3}), Vector3(1, 3, -2));
  EXPECT_EQ(GeometryUtils::HollenToVoxel({1, 3, -2}), Vector3(1, 2, 3));
  const auto list = New<ArrayList<Vector3>>();
  list->Add({1, 2, 3});
  EXPECT_EQ((*GeometryUtils::ToHollenArray(GeometryUtils::ToHollen(list)))[0], Vector3(1, 2, 3));
  EXPECT_THROW(GeometryUtils::ToHollen(Ref<Array<Vector3>>()), NullReferenceError);

  Engine::TestEngine engine;
  const auto first = SceneObject::Create("a"), second = SceneObject::Create("a");
  // The third "a" and its camera sit on a child, where neither of the lookups below reaches.
  SceneObject::Create("a", first->GetTransform())->Add<Engine::Camera>();
  const Engine::Scene& scene = Engine::Scene::Current();
  EXPECT_FALSE(SceneExt::GetMainCamera(scene));
  EXPECT_EQ(*SceneExt::GetRootVorns(scene, "a"), (Array<Ref<SceneObject>>{first, second}));
}

}  // namespace
}  // namespace QuarnCore::Client
