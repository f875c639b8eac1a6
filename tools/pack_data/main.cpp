// Makes the game-data root that battles load out of sources that people write; content/README.md describes those.

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>

#include "core/log/logger.h"
#include "core/text/md5.h"
#include "core/text/text_arg.h"
#include "core/text/text_utils.h"
#include "data/xml/xml_serializer.h"
#include "io/files/cfiles.h"
#include "io/files/folder_replacement.h"
#include "tools/pack_data/source_check.h"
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
using ZoneEditor::DataFolder;

// As scenes name it: with or without a slash in front.
std::string PathBelowRoot(std::string name) {
  name.erase(0, name.find_first_not_of("/\\"));
  return std::filesystem::path(name).lexically_normal();
}

// Reads all sources, and only then writes.
class DataPacker {
 public:
  explicit DataPacker(const std::string& root) : root_(CFiles::FullPath(root)) {
    settings_["config.xml"] = New<Config>();
    settings_["config_ext.xml"] = ZoneDataFactory::Factory().CreateCommonCFG();
    settings_["terrain_definition.xml"] = New<TerrainDefinitionMap>();
    settings_["unit_action_definition.xml"] = New<UnitActionDefinitionMap>();
  }

  // False, with a line for each mistake, when there was one.
  bool Read(const std::string& sources) {
    const CFiles::FileList files = CFiles::ListAllFiles(sources);
    if (files.empty()) throw IOError("There are no sources in " + sources);
    for (const std::string& folder : {Data(), Terrain()}) IO::RequireApart(sources, folder);
    for (const std::string& file : files) {
      try {
        const bool onlyIncluded = CFiles::GetSuffixPath(sources, file).find("/parts/") != std::string::npos;
        ReadSource(file, onlyIncluded);
      } catch (const std::exception& error) {
        mistakes_.Tell(file, error.what());
      }
    }
    for (const Reference& reference : references_) CheckReference(reference);
    names_.CheckNewcomers();
    return mistakes_.Count() == 0;
  }

  void Write() const {
    IO::FolderReplacement folders;
    const std::string data = folders.Replace(Data(), Data() + "/ver.md5") + "/";
    const std::string terrain = folders.Replace(Terrain(), Data() + "/ver.md5") + "/";
    for (const auto& [name, value] : settings_) {
      CFiles::WriteAllText(data + name, Xml::XmlUtil::ObjectToXmlString(value));
    }
    for (const DataFolder& folder : ZoneEditor::kDataFolders) {
      const std::string files = FormatText("{0}{1}/", data, folder.name);
      std::string list;
      for (const Template& each : templates_) {
        if (each.folder != &folder) continue;
        const std::string twin = files + each.ID() + ".xml.bin";
        CFiles::CreateFile(twin);
        ZoneEditor::DataFiles::SaveDataToBin(twin, each.data, ZoneDataFactory::Factory().PersistCodec());
        list += "0;" + each.ID() + "\n";
      }
      CFiles::WriteAllText(files + "dir.list", list);
    }
    std::string all;
    for (const std::string& file : CFiles::ListAllFiles(data)) all += CMD5::OfFile(file);
    CFiles::WriteAllText(data + "ver.md5", CMD5::CalculateMD5(std::string_view(all)) + "\n");
    for (const auto& [name, world] : worlds_) Voxel::Data::VoxelWorld::SaveToFile(*world, terrain + name);
    folders.Finish();
  }

 private:
  struct Template {
    const DataFolder* folder;
    Ref<ITemplateData> data;
    std::string place;

    std::string ID() const { return std::to_string(data->TemplateID()); }
  };

  std::string Data() const { return root_ + "/data"; }
  std::string Terrain() const { return root_ + "/terrain"; }

  void ReadSource(const std::string& file, bool onlyIncluded) {
    if (file.ends_with(".txt")) return ReadTerrain(file);
    const SourceDocument source(file);
    for (const std::string& included : source.Files()) {
      if (IO::Overlap(included, Data()) || IO::Overlap(included, Terrain())) {
        throw IOError("It includes what would be replaced : " + included);
      }
    }
    if (onlyIncluded) return;
    const pugi::xml_node top = source.Root();
    if (const auto setting = settings_.find(CFiles::FileName(file)); setting != settings_.end()) {
      setting->second = ReadObject(source, top, *setting->second.GetType());
    } else if (top.name() != std::string_view("templates")) {
      ReadTemplate(source, top);
    } else {
      for (const pugi::xml_node element : top.children()) ReadTemplate(source, element);
    }
  }

  Any ReadObject(const SourceDocument& source, const pugi::xml_node& element, const Type& type) {
    const int before = mistakes_.Count();
    SourceCheck(source, mistakes_, references_, names_).Check(element, type);
    Xml::XmlSerializer serializer;
    serializer.OnError.Subscribe([&](const std::exception* error) {
      if (mistakes_.Count() == before) mistakes_.Tell(source.PlaceOf(element), error->what());
    });
    return serializer.DecodeFromXml(element, type);
  }

  // All are read in one process, so that every attack, launch and effect gets a serial number of its own.
  void ReadTemplate(const SourceDocument& source, const pugi::xml_node& element) {
    const std::string place = source.PlaceOf(element);
    const DataFolder* folder = std::ranges::find_if(
        ZoneEditor::kDataFolders, [&](const DataFolder& it) { return it.kind().Name() == element.name(); });
    if (folder == std::end(ZoneEditor::kDataFolders)) {
      return mistakes_.Tell(place, "<" + std::string(element.name()) + "> is no kind of template");
    }
    const auto data = ReadObject(source, element, folder->kind()).As<Ref<ITemplateData>>();
    if (!data || data->TemplateID() == 0)
      return mistakes_.Tell(place, "<" + std::string(element.name()) + "> has no ID");
    if (const auto scene = As<ZoneEditor::SceneData>(data); scene && !scene->VoxelFileName) {
      return mistakes_.Tell(place, "<SceneData> has no VoxelFileName");  // nobody could enter it
    }
    const Template read{folder, data, place};
    if (const Template* other = Find(folder->kind(), read.ID())) {
      return mistakes_.Tell(
          place, FormatText("There are two {0} with the ID {1}, also at {2}", folder->name, read.ID(), other->place));
    }
    templates_.push_back(read);
  }

  void ReadTerrain(const std::string& file) {
    const std::string name = std::filesystem::path(file).stem().string() + ".voxw";
    const auto [world, isNew] = worlds_.emplace(name, nullptr);
    if (!isNew) throw FormatError("There are two terrains with the name " + name);
    std::ifstream text(file);
    std::vector<std::string> rows;
    const int before = mistakes_.Count();
    for (std::string row; std::getline(text, row);) {
      if (rows.empty() && row.starts_with("\xEF\xBB\xBF")) row.erase(0, 3);
      if (row.ends_with('\r')) row.pop_back();
      rows.push_back(row);
      try {
        Voxel::DrawnWorlds::Draw({"." + row});
      } catch (const ArgumentError&) {
        mistakes_.Tell(file + ":" + std::to_string(rows.size()), "A letter draws no ground in \"" + row + "\"");
      }
    }
    if (std::ranges::all_of(rows, &std::string::empty)) throw FormatError("There is no ground");
    if (mistakes_.Count() == before) world->second = Voxel::DrawnWorlds::Draw(rows);
  }

  const Template* Find(const Type& type, const std::string& id) const {
    const auto found = std::ranges::find_if(
        templates_, [&](const Template& each) { return &each.folder->kind() == &type && each.ID() == id; });
    return found == templates_.end() ? nullptr : &*found;
  }

  void CheckReference(const Reference& reference) {
    if (!reference.kind) {
      const std::string path = PathBelowRoot(reference.name);
      const std::string folder = "terrain/";
      const bool isHeld = path.starts_with(folder) ? worlds_.contains(path.substr(folder.size()))
                                                   : CFiles::FileExists(root_ + "/" + path);
      if (!isHeld) mistakes_.Tell(reference.place, "There is no terrain \"" + reference.name + "\"");
    } else if (!Find(*reference.kind, reference.name)) {
      mistakes_.Tell(reference.place,
                     "There is no " + std::string(reference.kind->Name()) + " with the ID " + reference.name);
    }
  }

  const std::string root_;
  Mistakes mistakes_;
  std::map<std::string, Any> settings_;
  std::vector<Template> templates_;
  std::map<std::string, Ref<Voxel::Data::VoxelWorld>> worlds_;  // by their files
  std::vector<Reference> references_;
  SceneNames names_{mistakes_};
};

struct SilentLoggers : Log::LoggerFactory {
  Ref<Log::Logger> CreateLogger(const TextArg&) override { return New<Log::BlankLogger>(); }
};

constexpr char kUsage[] =
    "usage: pack_data SOURCES FOLDER\n"
    "  fills the game-data root FOLDER, a game's Resources/ResourceData. What its data/ and terrain/ held is replaced\n"
    "  once all sources are read; with a mistake in them it stays.\n";

}  // namespace

int main(int argc, char** argv) {
  if (argc == 2 && argv[1] == std::string_view("--help")) return std::fputs(kUsage, stdout) < 0;
  if (argc != 3 || !*argv[1] || !*argv[2]) {
    std::fputs(kUsage, stderr);
    return 2;
  }
  try {
    if (!std::freopen("/dev/null", "w", stdout)) throw IOError("/dev/null is missing");  // worlds print their times
    Log::LoggerFactory::SetFactory(New<SilentLoggers>());
    StartZoneTrigger();
    if (!CFiles::DirectoryExists(argv[1])) throw IOError("There is no such folder : " + std::string(argv[1]));
    DataPacker packer(argv[2]);
    if (!packer.Read(argv[1])) return 1;
    packer.Write();
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "pack_data: %s\n", error.what());
    return 1;
  }
}
