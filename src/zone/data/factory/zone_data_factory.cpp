/*
 * Tracks which factory is current and builds its codecs on first use. Constructors and destructors
 * update the list of living factories under a lock and publish the last one through an atomic
 * pointer, which Factory reads without locking.
 */
#include "zone/data/factory/zone_data_factory.h"

#include <atomic>

#include "io/registry/message_factory_generator.h"
#include "reflection/access/reflection_util.h"
#include "zone/data/factory/simple_data_factory.h"
#include "zone/data/helpers/way_point_astar.h"
#include "zone/data/loader/editor_templates.h"
#include "zone/data/zone_data_types.h"

namespace QuarnCore::GameData {

namespace {

struct InstalledFactories {
  std::mutex lock;
  ArrayList<ZoneDataFactory*> living;
  std::atomic<ZoneDataFactory*> current{nullptr};

  // Never destroyed: a factory may be a static itself.
  static InstalledFactories& Get() {
    static auto& all = *new InstalledFactories;
    return all;
  }
};

}  // namespace

ZoneDataFactory& ZoneDataFactory::Factory() {
  if (ZoneDataFactory* current = InstalledFactories::Get().current.load()) return *current;
  static auto& standIn = *new Simple::SimpleDataFactory(NotInstalled());
  return standIn;
}

ZoneDataFactory::ZoneDataFactory(NotInstalled) {}

ZoneDataFactory::ZoneDataFactory() {
  auto& installed = InstalledFactories::Get();
  const std::lock_guard guard(installed.lock);
  installed.living.Add(this);
  installed.current = this;
}

ZoneDataFactory::~ZoneDataFactory() {
  auto& installed = InstalledFactories::Get();
  const std::lock_guard guard(installed.lock);
  // Removal by value lets factories go in any order. With A, B and C living, destroying B leaves C
  // current, and destroying C then brings back A.
  installed.living.Remove(this);
  installed.current = installed.living.Count() > 0 ? installed.living.end()[-1] : nullptr;
}

Ref<Zone::ZoneEditor::EditorTemplates> ZoneDataFactory::CreateEditorTemplates(const std::string& data_root,
                                                                              bool client_mode) {
  return New<EditorTemplates>(data_root, client_mode);
}

Ref<Helper::WayPointAstar> ZoneDataFactory::CreateWayPointAstar(const Ref<SceneData>& data) {
  return New<Helper::WayPointAstar>(data);
}

const IO::IExternalizableFactory& ZoneDataFactory::LazyCodec::Get(bool forMessages) {
  std::call_once(built, [&] {
    // The zone's types must be registered before the modules are listed below, so that the list
    // can include them.
    Reflection::ReflectionUtil::RegistAssembly(ZoneDataTypes());
    auto registry = std::make_unique<IO::MessageFactoryGenerator>();
    registry->SetUseVLQ(forMessages);
    registry->SetEnableNoTypeID(!forMessages);
    const auto modules = Reflection::ReflectionUtil::CurrentAssembies();
    registry->RegistExternalizableAssembly({modules.begin(), modules.end()});
    // Assigned last: if a step above throws, call_once lets the next caller try again.
    codec = std::move(registry);
  });
  return *codec;
}

const IO::IExternalizableFactory& ZoneDataFactory::MessageCodec() const {
  return msg_codec.Get(true);
}

const IO::IExternalizableFactory& ZoneDataFactory::PersistCodec() const {
  return save_codec.Get(false);
}

void ZoneDataFactory::EditorSavingSceneData(const Snapshot& datas, const Ref<SceneData>& scene,
                                            const std::string& root) {
  // A size of 4 replaces the scene's own, while 0 or 1 keeps it. This changes the caller's scene
  // itself, before the event, so handlers see the final value.
  if (const int32_t size = datas->CFG->SPACE_OVERRIDE_SPACE_DIV_SIZE; size > 1) scene->SpaceDiv = size;
  OnEditorSavingSceneData(datas, scene, root);
}

}  // namespace QuarnCore::GameData
