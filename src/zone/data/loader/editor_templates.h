#pragma once

#include "zone/data/loader/data_files.h"
#include "zone/data/loader/editor_templates_data.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

// Loads a game-data root:
//
//   config.xml, config_ext.xml                                the constants; the defaults serve without them
//   terrain_definition.xml, unit_action_definition.xml        likewise
//   ver.md5                                                   its first line is the version
//   units, skills, spells, buffs, auras, items, unit_events   a file for each template
//   scenes                                                    "<id>.xml" for each scene
//
// Each folder has a "dir.list", whose lines end with ";" and a file's name without ".xml". For one thread.
class EditorTemplates : public DataFiles {
 public:
  static constexpr std::string_view ListFileExt = "/dir.list";
  // Whether the binary twin of a template or scene is read in its place, where it has one.
  static inline bool DEFAULT_LOAD_FROM_BIN = true;

  // In client mode the unit events are not loaded.
  EditorTemplates(std::string data_root, bool client_mode);
  EditorTemplates(const EditorTemplates&) = delete;
  EditorTemplates& operator=(const EditorTemplates&) = delete;
  virtual ~EditorTemplates();

  bool Verbose = false;

  const std::string& DataRoot() const { return dir; }
  bool IsClientData() const { return is_client_mode; }
  const Ref<TemplateManager>& Templates() const;
  Ref<EditorTemplatesData> AllTemplatesExcludeScenes() const;

  // ---- Templates ----

  // Once. A file that yields nothing is logged and skipped. A missing version or list, a name that leaves the root, a
  // damaged twin, and an id or serial number used twice fail the load.
  virtual void LoadAllTemplates();
  // The registered one, else the one in the kind's file of that number. None for id 0 and for other types.
  virtual Ref<ITemplateData> TryLoadTemplate(int32_t templateID, const Type& templateType);
  bool IsTemplateLoaded(const Type& type, int32_t templateID, Ref<ITemplateData>& found) const {
    return Templates()->IsTemplateLoaded(type, templateID, found);
  }

  // ---- Scenes ----

  // None, and logged, when the file yields nothing. Only the full form is cached, under the scene's own ID, and only
  // what is cached is cloned. Loading the client's form makes its records those that the registry knows as the scene's.
  Ref<SceneData> LoadScene(int32_t id, bool cache, bool client_data, bool clone);
  ArrayList<int32_t> ListScenes() const;
  // One entry for each listed id.
  ArrayList<Ref<SceneData>> LoadAllScenes(bool cache, bool client_data, bool clone);
  // The cached scenes. An empty cache is first filled with all listed ones, whose records are then registered.
  ArrayList<Ref<SceneData>> CacheAllScenes();
  bool ExistSceneInCache(int32_t id) const { return scenes.ContainsKey(id); }

 protected:
  // Asked once, when the registry is first needed.
  virtual Ref<TemplateManager> CreateTemplateManager() const;
  // Reads the file and registers what it holds.
  virtual Ref<ITemplateData> LoadTemplate(const Type& type, const std::string& file);
  // A twin that is there has the last word, also when it yields nothing.
  virtual Ref<IO::IExternalizable> LoadData(const Type& type, const std::string& file);
  // A twin of another class is passed over.
  virtual Ref<SceneData> LoadScene(const std::string& file, bool cache, bool client_data);

  const Ref<Log::Logger> log;

 private:
  void LoadSettings();
  void ReadTwinAhead(const Type& type, const std::string& file);
  std::string LoadText(const std::string& name) const;
  ArrayList<std::string> ListFiles(std::string_view folder) const;
  Ref<SceneData> LoadSceneTwin(const std::string& file, bool client_data) const;
  void Inform(std::string_view what, const ITemplateData& data) const;
  void Inform(std::string_view what, int32_t count) const;

  HashMap<int32_t, Ref<SceneData>> scenes;
  HashMap<std::string, Ref<IO::IExternalizable>>
      twins_ahead;  // until LoadData takes them; by the names of the XML files
  const std::string dir;
  const IO::IExternalizableFactory& factory;
  mutable Ref<TemplateManager> templates;
  const bool is_client_mode;
};

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
