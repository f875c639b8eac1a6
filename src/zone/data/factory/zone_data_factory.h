#pragma once

#include <memory>
#include <mutex>
#include <string>

#include "core/event.h"
#include "zone/data/factory/game_properties.h"

namespace QuarnCore::IO {
class IExternalizableFactory;
}
namespace QuarnCore::GameData::Helper {
class WayPointAstar;
}
namespace QuarnCore::GameData::Zone::ZoneEditor {
class EditorTemplates;
struct EditorTemplatesData;
struct SceneData;
}  // namespace QuarnCore::GameData::Zone::ZoneEditor

namespace QuarnCore::GameData {

// What a game may replace in the zone's data, and the two codecs of that data.
//
// Constructing a factory makes it the current one until it is destroyed; a game does so at start-up, before any zone
// data exists. It must outlive the loaders and codecs made while it was current.
class ZoneDataFactory {
 public:
  using EditorTemplates = Zone::ZoneEditor::EditorTemplates;
  using EditorTemplatesData = Zone::ZoneEditor::EditorTemplatesData;
  using SceneData = Zone::ZoneEditor::SceneData;

  // The latest that lives; without one a SimpleDataFactory.
  static ZoneDataFactory& Factory();

  // For the factory that stands in while no other is current.
  struct NotInstalled {};

  ZoneDataFactory();
  explicit ZoneDataFactory(NotInstalled);
  ZoneDataFactory(const ZoneDataFactory&) = delete;
  ZoneDataFactory& operator=(const ZoneDataFactory&) = delete;
  virtual ~ZoneDataFactory();

  virtual Ref<EditorTemplates> CreateEditorTemplates(const std::string& data_root, bool client_mode);
  virtual Ref<Helper::WayPointAstar> CreateWayPointAstar(const Ref<SceneData>& data);
  virtual Ref<ICommonConfig> CreateCommonCFG() = 0;
  virtual Ref<IUnitProperties> CreateUnitProperties() = 0;
  virtual Ref<ISkillProperties> CreateSkillProperties() = 0;
  virtual Ref<ISpellProperties> CreateSpellProperties() = 0;
  virtual Ref<IAuraProperties> CreateAuraProperties() = 0;
  virtual Ref<IBuffProperties> CreateBuffProperties() = 0;
  virtual Ref<IItemProperties> CreateItemProperties() = 0;
  virtual Ref<ISceneProperties> CreateSceneProperties() = 0;
  virtual Ref<IAttackProperties> CreateAttackProperties() = 0;
  virtual Ref<IEffectProperties> CreateEffectProperties() = 0;

  // Each is built once, by the first thread that asks, from the modules that are registered then.
  // For zone messages: variable-length integers, and only types with an id.
  virtual const IO::IExternalizableFactory& MessageCodec() const;
  // For files and deep copies: fixed widths, and types without an id by name.
  virtual const IO::IExternalizableFactory& PersistCodec() const;

  void InitData() {}

  // A loader has read its templates, and is about to register their serial numbers.
  QuarnCore::Event<EditorTemplates*> OnInitPluginsData;
  void InitPluginsData(EditorTemplates& templates) { OnInitPluginsData(&templates); }

  // ---- Raised by an editor. The text is the editor's folder for the first, the game-data root for the others. ----

  using Snapshot = Ref<EditorTemplatesData>;
  QuarnCore::Event<std::string> OnEditorInit;
  QuarnCore::Event<Snapshot, std::string, bool> OnEditorSaving;
  QuarnCore::Event<Snapshot, std::string, bool> OnEditorPluginSaved;
  QuarnCore::Event<Snapshot, Ref<SceneData>, std::string> OnEditorSavingSceneData;
  QuarnCore::Event<Snapshot, Ref<SceneData>, std::string, bool> OnEditorSavedSceneData;
  QuarnCore::Event<Snapshot, std::string> OnEditorCheckExistDatas;

  void EditorInit(const std::string& folder) { OnEditorInit(folder); }
  void EditorSaving(const Snapshot& datas, const std::string& root, bool check) { OnEditorSaving(datas, root, check); }
  void EditorPluginSaved(const Snapshot& datas, const std::string& root, bool check) {
    OnEditorPluginSaved(datas, root, check);
  }
  // First gives the scene the constants' SPACE_OVERRIDE_SPACE_DIV_SIZE, if that is above 1.
  void EditorSavingSceneData(const Snapshot& datas, const Ref<SceneData>& scene, const std::string& root);
  void EditorSavedSceneData(const Snapshot& datas, const Ref<SceneData>& scene, const std::string& root, bool changed) {
    OnEditorSavedSceneData(datas, scene, root, changed);
  }
  void EditorCheckExistDatas(const Snapshot& datas, const std::string& root) { OnEditorCheckExistDatas(datas, root); }

 private:
  struct LazyCodec {
    std::once_flag built;
    std::unique_ptr<IO::IExternalizableFactory> codec;

    const IO::IExternalizableFactory& Get(bool forMessages);
  };

  mutable LazyCodec msg_codec;
  mutable LazyCodec save_codec;
};

}  // namespace QuarnCore::GameData
