/*
 * Keeps a game-data root on disk: the constructor makes the folder and the least set of files, Add
 * and the Write methods fill it, and Load reads it through EditorTemplates. File content goes
 * through Write, except for the lines that Add appends to a folder's list. Each Load makes a new
 * loader from what is on disk at that moment.
 */
#include "support/zone_data/game_data_folder.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "data/xml/xml_util.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/loader/data_folders.h"

namespace QuarnCore::GameData {
using Zone::ZoneEditor::EditorTemplates, Zone::ZoneEditor::kDataFolders;

GameDataFolder::GameDataFolder() : root_((std::filesystem::temp_directory_path() / "game-data-XXXXXX").string()) {
  // mkdtemp puts its own letters over the X's in root_ itself, so root_ names the real folder only
  // after this call.
  if (!::mkdtemp(root_.data())) throw IOError("Can not make " + root_);
  for (const auto& folder : kDataFolders) Write(FormatText("{0}/dir.list", folder.name), "");
  Write("ver.md5", "test\n");
  SetConfig(New<Zone::Config>());
  WriteXml("config_ext.xml", ZoneDataFactory::Factory().CreateCommonCFG());
  WriteXml("terrain_definition.xml", New<Zone::TerrainDefinitionMap>());
  WriteXml("unit_action_definition.xml", New<Zone::UnitActionDefinitionMap>());
}

GameDataFolder::~GameDataFolder() {
  // Given an error code, remove_all does not throw on a failed removal; an exception leaving a
  // destructor would end the program.
  std::error_code ignored;
  std::filesystem::remove_all(root_, ignored);
}

std::string GameDataFolder::Add(const Ref<Zone::ITemplateData>& data) {
  for (const auto& folder : kDataFolders) {
    // The first folder that accepts the type wins, so the order of kDataFolders counts.
    if (!folder.kind().Accepts(data->RuntimeType())) continue;
    const std::string name = FormatText("{0}/{1}.xml", folder.name, data->TemplateID());
    if (!std::filesystem::exists(root_ + "/" + name)) {
      std::ofstream(FormatText("{0}/{1}/dir.list", root_, folder.name), std::ios::app)
          << "0;" << data->TemplateID() << '\n';
    }
    WriteXml(name, data);
    return name;
  }
  throw ArgumentError("No folder holds " + data->RuntimeType().FullName());
}

std::string GameDataFolder::AddWithTwin(const Ref<Zone::ITemplateData>& data) {
  const std::string name = Add(data);
  WriteTwin(name, data);
  return name;
}

void GameDataFolder::Write(const std::string& name, std::string_view content) {
  const std::filesystem::path path = root_ + "/" + name;
  std::filesystem::create_directories(path.parent_path());
  std::ofstream(path, std::ios::binary) << content;
}

void GameDataFolder::WriteXml(const std::string& name, const Any& data) {
  Write(name, Xml::XmlUtil::ObjectToXmlString(data));
}

// A later Add of the same id rewrites the XML alone and leaves this twin as it was.
void GameDataFolder::WriteTwin(const std::string& xmlName, const Ref<IO::IExternalizable>& data) {
  const auto bytes = EditorTemplates::DataToBin(data, ZoneDataFactory::Factory().PersistCodec());
  Write(xmlName + ".bin", std::string(bytes->begin(), bytes->end()));
}

std::string GameDataFolder::Read(const std::string& name) const {
  std::ifstream file(root_ + "/" + name, std::ios::binary);
  // A file that can't be opened reads as an empty string.
  return {std::istreambuf_iterator<char>(file), {}};
}

void GameDataFolder::Remove(const std::string& name) {
  std::filesystem::remove(root_ + "/" + name);
}

Ref<EditorTemplates> GameDataFolder::Load(bool client_mode) const {
  auto loader = ZoneDataFactory::Factory().CreateEditorTemplates(root_, client_mode);
  loader->LoadAllTemplates();
  return loader;
}

}  // namespace QuarnCore::GameData
