// Makes the game-data root that battles load out of sources that people write; content/README.md describes those.

#include <cstdio>
#include <fstream>
#include <map>
#include <pugixml.hpp>

#include "core/text/md5.h"
#include "data/xml/xml_serializer.h"
#include "data/xml/xml_util.h"
#include "io/files/cfiles.h"
#include "reflection/access/property_util.h"
#include "voxel/world/drawn_worlds.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/loader/data_files.h"
#include "zone/data/loader/data_folders.h"
#include "zone/data/scene/scene_data.h"
#include "zone/trigger/start_zone_trigger.h"

namespace {

using namespace QuarnCore;
using namespace GameData;
using namespace GameData::Zone;
namespace CFiles = IO::CFiles;

// The client forgives what it can't read; a mistake in a source is better told now.
Any ReadStrictly(const pugi::xml_node& element, const Type& type) {
  Xml::XmlSerializer serializer;
  std::string mistakes;
  serializer.OnError.Subscribe([&](const std::exception* error) { mistakes += std::string("\n  ") + error->what(); });
  serializer.OnTrySetField.Subscribe([&](Xml::XmlSerializer*, const Any& owner, pugi::xml_node child) {
    const std::string name = child.name();
    if (child && !name.starts_with("property.") && !Reflection::PropertyUtil::GetField(*owner.GetType(), name)) {
      mistakes += "\n  " + owner.GetType()->FullName() + " has no field " + name;
    }
    return false;
  });
  const Any read = serializer.DecodeFromXml(element, type);
  if (!mistakes.empty()) throw FormatError("In <" + std::string(element.name()) + ">:" + mistakes);
  return read;
}

class DataPacker {
 public:
  explicit DataPacker(std::string root) : root_(std::move(root)), data_(root_ + "/data/") {
    CFiles::Delete(data_);
    WriteSetting("config.xml", New<Config>());
    WriteSetting("config_ext.xml", ZoneDataFactory::Factory().CreateCommonCFG());
    WriteSetting("terrain_definition.xml", New<TerrainDefinitionMap>());
    WriteSetting("unit_action_definition.xml", New<UnitActionDefinitionMap>());
  }

  void AddSource(const std::string& file) {
    if (file.ends_with(".txt")) return AddTerrain(file);
    const Xml::XmlDocument document = Xml::XmlUtil::LoadXMLFile(file, true);
    const pugi::xml_node top = document->document_element();
    if (const auto setting = settings_.find(CFiles::FileName(file)); setting != settings_.end()) {
      return WriteSetting(setting->first, ReadStrictly(top, *setting->second));
    }
    if (top.name() != std::string_view("templates")) return AddTemplate(top);
    for (const pugi::xml_node element : top.children()) AddTemplate(element);
  }

  void Finish() {
    for (const ZoneEditor::DataFolder& folder : ZoneEditor::kDataFolders) {
      CFiles::WriteAllText(FormatText("{0}{1}/dir.list", data_, folder.name), lists_[folder.name]);
    }
    std::string all;
    for (const std::string& file : CFiles::ListAllFiles(data_)) all += CMD5::CalculateMD5(CFiles::ReadAllBytes(file));
    CFiles::WriteAllText(data_ + "ver.md5", CMD5::CalculateMD5(std::string_view(all)) + "\n");
  }

 private:
  void WriteSetting(const std::string& name, const Any& value) {
    settings_[name] = value.GetType();
    CFiles::WriteAllText(data_ + name, Xml::XmlUtil::ObjectToXmlString(value));
  }

  // All are read in one process, so that every attack, launch and effect gets a serial number of its own.
  void AddTemplate(const pugi::xml_node& element) {
    const auto* folder = std::ranges::find_if(
        ZoneEditor::kDataFolders, [&](const ZoneEditor::DataFolder& it) { return it.kind().Name() == element.name(); });
    if (folder == std::end(ZoneEditor::kDataFolders)) {
      throw FormatError("<" + std::string(element.name()) + "> is no kind of template");
    }
    const auto data = ReadStrictly(element, folder->kind()).As<Ref<ITemplateData>>();
    const int32_t id = data->TemplateID();
    const std::string twin = FormatText("{0}{1}/{2}.xml.bin", data_, folder->name, id);
    if (CFiles::FileExists(twin)) throw FormatError(FormatText("There are two {0} with the ID {1}", folder->name, id));
    CFiles::CreateFile(twin);
    ZoneEditor::DataFiles::SaveDataToBin(twin, data, ZoneDataFactory::Factory().PersistCodec());
    lists_[folder->name] += FormatText("0;{0}\n", id);
  }

  void AddTerrain(const std::string& file) const {
    std::ifstream text(file);
    std::vector<std::string> rows;
    for (std::string row; std::getline(text, row);) rows.push_back(row);
    const std::string name = CFiles::FileName(file);
    const std::string world = root_ + "/terrain/" + name.substr(0, name.rfind('.')) + ".voxw";
    CFiles::CreateFile(world);
    Voxel::Data::VoxelWorld::SaveToFile(*Voxel::DrawnWorlds::Draw(rows), world);
  }

  const std::string root_, data_;
  std::map<std::string, const Type*> settings_;
  std::map<std::string_view, std::string> lists_;
};

}  // namespace

int main(int argc, char** argv) {
  if (argc != 3) {
    std::fputs("usage: pack_data SOURCES FOLDER\n  fills the game-data root FOLDER, a game's Resources/ResourceData\n",
               stderr);
    return 2;
  }
  std::string place = argv[1];
  try {
    StartZoneTrigger();
    if (!CFiles::DirectoryExists(place)) throw IOError("There is no such folder");
    DataPacker packer(argv[2]);
    for (const std::string& file : CFiles::ListAllFiles(argv[1])) {
      const bool onlyIncluded = CFiles::GetSuffixPath(argv[1], file).find("/parts/") != std::string::npos;
      if (!onlyIncluded) packer.AddSource(place = file);
    }
    packer.Finish();
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "pack_data: %s: %s\n", place.c_str(), error.what());
    return 1;
  }
}
