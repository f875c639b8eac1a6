#pragma once

#include <string>
#include <string_view>

#include "zone/data/loader/editor_templates.h"

namespace QuarnCore::GameData {

// A game-data root in a temporary folder, which goes with this object. A new one loads, and holds no template.
//
//   GameDataFolder folder;
//   folder.Add(unit);
//   folder.Add(scene);
//   auto loader = folder.Load();
class GameDataFolder {
 public:
  GameDataFolder();
  GameDataFolder(const GameDataFolder&) = delete;
  GameDataFolder& operator=(const GameDataFolder&) = delete;
  ~GameDataFolder();

  // Without a slash at its end.
  const std::string& Root() const { return root_; }

  // Writes a template or a scene as "<kind's folder>/<id>.xml" and lists it. Gives that name.
  std::string Add(const Ref<Zone::ITemplateData>& data);
  // The same, with its binary twin beside it.
  std::string AddWithTwin(const Ref<Zone::ITemplateData>& data);
  void SetConfig(const Ref<Zone::Config>& config) { WriteXml("config.xml", config); }

  // Any file below the root.
  void Write(const std::string& name, std::string_view content);
  void WriteXml(const std::string& name, const Any& data);
  void WriteTwin(const std::string& xmlName, const Ref<IO::IExternalizable>& data);
  std::string Read(const std::string& name) const;
  void Remove(const std::string& name);

  // A loader that has loaded all templates.
  Ref<Zone::ZoneEditor::EditorTemplates> Load(bool client_mode = false) const;

 private:
  std::string root_;
};

}  // namespace QuarnCore::GameData
