/*
 * Binds the asset manager, its masks and the hot update for scripts. Lambdas pick between
 * overloads of the asset manager and pass types through Required. Packages for an update take a
 * road of their own: scripts build ScriptedPackage objects, and DoActionForce turns a table of
 * them into the AssetData values that HotUpdateMgr takes.
 */
#include "client/bindings/script_classes.h"
#include "core/collections/array_list.h"
#include "lua/binder.h"
#include "resources/assets/asset_locator.h"
#include "resources/assets/asset_mgr.h"
#include "resources/assets/loaders/loader_mask_util.h"
#include "resources/hotupdate/hot_update_mgr.h"

namespace QuarnCore::Client {
namespace {

// clang-format off
void BindAssetMgr(Lua::Binder& binder) {
  using Assets = AssetMgr::AssetMgr;
  using Masks = AssetMgr::LoaderMaskUtil;
  using Path = const std::string&;
  using Succ = Assets::LoadAssetSuccCallback;
  using Fail = Assets::LoadAssetFailCallback;
  // Overloads share one script name and differ by their arguments. LoadAssetAsync takes path,
  // type, mask and two callbacks, or seven arguments with priority and user data ahead of the
  // callbacks. UnLoad takes a mask as a number or a path as a text.
  binder.Class<Assets>("AssetMgr.AssetMgr")
      .StaticProperty("instance", &Assets::instance)
      .Property("assetLoactor", &Assets::assetLoactor)
      .Property("loadAssetCallbackDataPool", &Assets::loadAssetCallbackDataPool)
      .Property("initComplete", &Assets::initComplete)
      .Method("LoadAsset", [](Assets& it, Path path, const Type* type, uint16_t mask) { return it.LoadAsset(path, Required(type), mask); })
      .Method("LoadPrefab", &Assets::LoadPrefab)
      .Method("LoadBytes", &Assets::LoadBytes)
      .Method("LoadAssetAsync", [](Assets& it, Path path, const Type* type, uint16_t mask, Succ succ, Fail fail) {
        it.LoadAssetAsync(path, Required(type), mask, succ, fail);
      })
      .Method("LoadAssetAsync", [](Assets& it, Path path, const Type* type, uint16_t mask, uint8_t prior, Any userData, Succ succ, Fail fail) {
        it.LoadAssetAsync(path, Required(type), mask, prior, userData, succ, fail);
      })
      .Method("LoadPrefabAsync", &Assets::LoadPrefabAsync)
      .Method("LoadBytesAsync", &Assets::LoadBytesAsync)
      .Method("ContainsAsset", &Assets::ContainsAsset)
      .Method("ContainsSound", &Assets::ContainsSound)
      .Method("ContainsPrefab", &Assets::ContainsPrefab)
      .Method("UnLoad", [](Assets& it, uint16_t mask) { it.UnLoad(mask); })
      .Method("UnLoad", [](Assets& it, Path path) { it.UnLoad(path); });
  binder.Class<AssetMgr::AssetLocator>("AssetMgr.AssetLocator")
      .Method("ContainsAsset", &AssetMgr::AssetLocator::ContainsAsset)
      .Method("GetABSubPathByAssetSubPath", &AssetMgr::AssetLocator::GetABSubPathByAssetSubPath)
      .Method("GetABFullPathByABSubPath", &AssetMgr::AssetLocator::GetABFullPathByABSubPath);
  binder.Class<Assets::CallbackDataPool>("AssetMgr.CallbackDataPool")
      .Property("countAll", &Assets::CallbackDataPool::countAll)
      .Property("countActive", &Assets::CallbackDataPool::countActive)
      .Property("countInactive", &Assets::CallbackDataPool::countInactive);
  binder.Class<Masks>("AssetMgr.LoaderMaskUtil")
      .Constant("NONE", Masks::NONE)
      .Constant("PERSISTENT", Masks::PERSISTENT)
      .Constant("SOUND", Masks::SOUND)
      .Constant("SCRIPT", Masks::SCRIPT)
      .Constant("BATTLE", Masks::BATTLE)
      .Constant("AUTO_BATTLE", Masks::AUTO_BATTLE)
      .Constant("FONT", Masks::FONT)
      .Constant("PAVUI_BYTES", Masks::PAVUI_BYTES)
      .Constant("MINI_GAME", Masks::MINI_GAME)
      .Constant("TEMP", Masks::TEMP)
      .Static("GetMask", &Masks::GetMask)
      .Static("ReleaseMask", &Masks::ReleaseMask);
}
// clang-format on

using AssetMgr::HotUpdate::AssetData;
using AssetMgr::HotUpdate::HotUpdateMgr;

// A package of an update as scripts make one.
struct ScriptedPackage : Object {
  // The order of the parameters is repeated by the Constructor types in BindResources; the two
  // must change together.
  ScriptedPackage(std::string subPath, int64_t size, std::string md5Hash, uint8_t prior)
      : subPath(std::move(subPath)), size(size), md5Hash(std::move(md5Hash)), prior(prior) {}

  std::string subPath;
  int64_t size;
  std::string md5Hash;
  uint8_t prior;

  QUARN_DESCRIBED(ScriptedPackage);
};

QUARN_DESCRIBE(ScriptedPackage) {
  // Scripts know the class by this name, not by its C++ one, which stays apart from the AssetData
  // that the manager takes.
  d.Class("AssetMgr.HotUpdate.AssetData", Base<Object>);
  QUARN_FIELD(subPath);
  QUARN_FIELD(size);
  QUARN_FIELD(md5Hash);
  QUARN_FIELD(prior);
}

// The packages are a JSON text, a table of AssetData, or none.
void DoActionForce(Lua::Arguments& arguments) {
  // Argument 0 is the manager, as this is bound as a method; 1 holds the packages, and 2 to 6 the
  // five callbacks.
  const auto updates = arguments.Get<Ref<HotUpdateMgr>>(0);
  // Generic, so that a text and a vector can both be passed on with the same callbacks. These are
  // read when `run` is called, thus after the packages have been converted.
  const auto run = [&](const auto& packages) {
    updates->DoActionForce(
        packages, arguments.Get<HotUpdateMgr::OnComplete>(2), arguments.Get<HotUpdateMgr::OnProgress>(3),
        arguments.Get<HotUpdateMgr::OnDecompressStart>(4), arguments.Get<HotUpdateMgr::OnDecompressError>(5),
        arguments.Get<HotUpdateMgr::OnOneError>(6));
  };
  // Whatever is not a table is read as text, and none becomes the empty text:
  // `updates:DoActionForce(nil, done)` passes "" with `done` as argument 2.
  if (!arguments[1].Is<Ref<Lua::Table>>()) return run(arguments.Get<Text>(1).value_or(""));
  const auto list = arguments.Get<Ref<ArrayList<Ref<ScriptedPackage>>>>(1);
  std::vector<AssetData> packages;
  // Copied field by field in the order path, size, hash, priority. An empty table gives an empty
  // vector, and `run` is still called with it.
  for (const Ref<ScriptedPackage>& package : *list) {
    packages.emplace_back(package->subPath, package->size, package->md5Hash, package->prior);
  }
  run(packages);
}

}  // namespace

void BindResources(Lua::Binder& binder) {
  BindAssetMgr(binder);
  // The description supplies the name and the fields. The constructor is added here, so that
  // scripts can make the packages that DoActionForce reads from a table.
  binder.Described<ScriptedPackage>().Constructor<std::string, int64_t, std::string, uint8_t>();
  // DoActionForce is bound to the function above and not to the manager's own, because it needs
  // the raw arguments to tell a table from a text.
  binder.Class<HotUpdateMgr>("AssetMgr.HotUpdate.HotUpdateMgr")
      .StaticProperty("instance", &HotUpdateMgr::instance)
      .Method("DoActionForce", &DoActionForce)
      .Method("ContinueErrorDownload", &HotUpdateMgr::ContinueErrorDownload)
      .Method("ContinueErrorDecompress", &HotUpdateMgr::ContinueErrorDecompress)
      .Method("DecompressLocalZip", &HotUpdateMgr::DecompressLocalZip)
      .Method("GetAndroidBasePlan", &HotUpdateMgr::GetAndroidBasePlan)
      .Method("DestroySplash", &HotUpdateMgr::DestroySplash);
}

}  // namespace QuarnCore::Client
