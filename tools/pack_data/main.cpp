// Makes the game-data root that battles load out of sources that people write; content/README.md describes those.

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>

#include "core/log/logger.h"
#include "core/text/md5.h"
#include "core/text/text_arg.h"
#include "core/text/text_bytes.h"
#include "core/text/text_utils.h"
#include "data/xml/walk.h"
#include "data/xml/xml_serializer.h"
#include "io/files/cfiles.h"
#include "io/files/folder_replacement.h"
#include "io/output_stream.h"
#include "reflection/access/reflection_util.h"
#include "sync/serial_data.h"
#include "tools/pack_data/scene_ground.h"
#include "tools/pack_data/source_check.h"
#include "tools/source_list.h"
#include "voxel/world/drawn_worlds.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/loader/data_files.h"
#include "zone/data/loader/data_folders.h"
#include "zone/data/scene/scene_data.h"
#include "zone/trigger/zone_trigger_types.h"

namespace {

using namespace QuarnCore;
using namespace GameData;
using namespace GameData::Zone;
namespace CFiles = IO::CFiles;
using ZoneEditor::DataFolder;

// As scenes name it: with or without a slash in front.
std::string PathBelowRoot(std::string name) {
  // A name of slashes alone becomes empty, since npos erases it all. Dots are then resolved in the
  // text alone: /terrain/a/../hill.voxw becomes terrain/hill.voxw, which can be compared with
  // kTerrainFolder.
  name.erase(0, name.find_first_not_of("/\\"));
  return std::filesystem::path(name).lexically_normal();
}

// Why no battle could begin with it; empty when one can.
std::string FlawOf(const Ref<ITemplateData>& data) {
  if (const auto scene = As<ZoneEditor::SceneData>(data)) {
    // CheckGrounds and SceneGround::Check take this name out without a test, and can do so because
    // a scene that lacks it ends here.
    if (!scene->VoxelFileName) return "<SceneData> has no VoxelFileName";
    if (scene->SpaceDiv < 2) return "<SceneData> needs a SpaceDiv of 2 or more";
  }
  if (const auto unit = As<UnitInfo>(data)) {
    if (unit->UType == UnitInfo::UnitType::TYPE_SUMMON && unit->LifeTimeMS < 1) {
      return "A unit that is summoned needs a LifeTimeMS, or it ends as it comes";
    }
  }
  return "";
}

// Reads all sources, and only then writes.
class DataPacker {
 public:
  // The keys name both the sources that are read as settings and the files that are written. Each
  // starts with a value, so that Write puts it out even when no source gives it.
  explicit DataPacker(const std::string& root) : root_(CFiles::FullPath(root)) {
    settings_["config.xml"] = New<Config>();
    settings_["config_ext.xml"] = ZoneDataFactory::Factory().CreateCommonCFG();
    settings_["terrain_definition.xml"] = New<TerrainDefinitionMap>();
    settings_["unit_action_definition.xml"] = New<UnitActionDefinitionMap>();
  }

  // False, with a line for each mistake, when there was one.
  bool Read(const std::string& sources) {
    const CFiles::FileList files = ListSourcesAndTellOthers(sources, {".xml", ".txt"});
    // Without this, an empty folder would have no mistakes, and Write would replace the old data
    // with little more than the settings.
    if (files.empty()) throw IOError("There are no sources in " + sources);
    for (const std::string& folder : {Data(), Terrain()}) IO::RequireApart(sources, folder);
    for (const std::string& file : files) {
      if (CFiles::GetSuffixPath(sources, file).find("/parts/") != std::string::npos) continue;  // others include it
      try {
        ReadSource(file);
      } catch (const std::exception& error) {
        mistakes_.Tell(file, error.what());
      }
    }
    // These wait for the last source, because a template, a terrain or a unit's name may be used
    // before the source that has it is read.
    for (const Reference& reference : references_) CheckReference(reference);
    names_.CheckNewcomers();
    CheckGrounds();
    return mistakes_.Count() == 0;
  }

  // Needs a Read that returned true: only then is each world drawn, and has each template been
  // turned into bytes once without an error.
  void Write() const {
    // The list holds the same objects as templates_, so that the numbers set through it are in
    // what ToBin writes below.
    const auto all = New<ArrayList<Ref<ITemplateData>>>();
    for (const Template& each : templates_) all->Add(each.data);
    SerialData::GenAllSerialNumber(Any(all));  // stored records bring their numbers, and copies of them the same
    IO::FolderReplacement folders;
    const std::string data = folders.Replace(Data(), Data() + "/ver.md5") + "/";
    const std::string terrain = folders.Replace(Terrain(), Data() + "/ver.md5") + "/";
    for (const auto& [name, value] : settings_) {
      folders.Write(data + name, BytesOfText(Xml::XmlUtil::ObjectToXmlString(value)));
    }
    for (const DataFolder& folder : ZoneEditor::kDataFolders) {
      const std::string files = FormatText("{0}{1}/", data, folder.name);
      std::string list;
      for (const Template& each : templates_) {
        if (each.folder != &folder) continue;
        folders.Write(files + each.ID() + ".xml.bin", *ToBin(each.data));
        list += "0;" + each.ID() + "\n";
      }
      folders.Write(files + "dir.list", BytesOfText(list));
    }
    // First each file's MD5, then the MD5 of those joined together. It has to run after the other
    // files below data are written and before ver.md5, which can't be part of its own digest.
    // Terrain files are not in it.
    std::string digests;
    for (const std::string& file : CFiles::ListAllFiles(data)) digests += CMD5::OfFile(file);
    folders.Write(data + "ver.md5", BytesOfText(CMD5::CalculateMD5(std::string_view(digests)) + "\n"));
    for (const auto& [name, world] : worlds_) {
      Ref<IO::ByteArray> bytes;
      Voxel::Data::VoxelWorld::SaveToBin(*world, bytes);
      folders.Write(terrain + name, *bytes);
    }
    folders.Finish();
  }

 private:
  struct Template {
    const DataFolder* folder;
    Ref<ITemplateData> data;
    std::string place;

    // The same decimal text that SourceCheck::CheckSingle makes of a reference, so that the two
    // meet as keys in places_.
    std::string ID() const { return std::to_string(data->TemplateID()); }
  };

  using Worlds = std::map<std::string, Ref<Voxel::Data::VoxelWorld>>;  // by their files; null for one with a mistake
  static constexpr std::string_view kTerrainFolder = "terrain/";

  std::string Data() const { return root_ + "/data"; }
  std::string Terrain() const { return root_ + "/terrain"; }

  static Ref<IO::ByteArray> ToBin(const Ref<ITemplateData>& data) {
    return ZoneEditor::DataFiles::DataToBin(data, ZoneDataFactory::Factory().PersistCodec());
  }

  // The ending picks terrain or XML. For XML the file name is asked first, as it may be a setting;
  // then the root, which is either templates, with one template in each child, or a template
  // itself.
  void ReadSource(const std::string& file) {
    if (file.ends_with(".txt")) return ReadTerrain(file);
    const SourceDocument source(file);
    // An included file may lie outside the source folder, so the check in Read doesn't cover it.
    for (const std::string& included : source.Files()) {
      if (IO::Overlap(included, Data()) || IO::Overlap(included, Terrain())) {
        throw IOError("It includes what would be replaced : " + included);
      }
    }
    const pugi::xml_node top = source.Root();
    if (const auto setting = settings_.find(CFiles::FileName(file)); setting != settings_.end()) {
      // An empty one changes nothing.
      if (Any read = ReadObject(source, top, *setting->second.GetType()); !read.IsNull()) setting->second = read;
    } else if (top.name() != std::string_view("templates")) {
      ReadTemplate(source, top);
    } else {
      for (const pugi::xml_node element : top.children()) ReadTemplate(source, element);
    }
  }

  // Decodes even when the check found mistakes, so callers compare the count before and after. The
  // check comes first, as it knows the place of each mistake; an error of the serializer is told
  // only while nothing else was.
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
      if (source.TellUnresolved(element, mistakes_)) return;
      return mistakes_.Tell(place, "<" + std::string(element.name()) + "> is no kind of template");
    }
    const int before = mistakes_.Count();
    const auto data = ReadObject(source, element, folder->kind()).As<Ref<ITemplateData>>();
    // 0 stands for no template where one is referred to, so nothing could name a template with
    // this ID.
    if (!data || data->TemplateID() == 0)
      return mistakes_.Tell(place, "<" + std::string(element.name()) + "> has no ID");
    if (const std::string flaw = FlawOf(data); !flaw.empty()) return mistakes_.Tell(place, flaw);
    const auto scene = As<ZoneEditor::SceneData>(data);
    if (scene && !scene->Terrain) {
      return mistakes_.Tell(source.PlaceOf(element.child("Terrain")), "<Terrain> needs its XCount and YCount");
    }
    const Template read{folder, data, place};
    // The key has the kind, so that templates of two kinds may share an ID. The entry of the first
    // one stays and gives the message its second place.
    const auto [other, isNew] = places_.try_emplace({&folder->kind(), read.ID()}, place);
    if (!isNew) {
      return mistakes_.Tell(
          place, FormatText("There are two {0} with the ID {1}, also at {2}", folder->name, read.ID(), other->second));
    }
    // It is kept in spite of mistakes, and so is its entry in places_: references to it then raise
    // none of their own, and Write isn't reached.
    templates_.push_back(read);
    if (mistakes_.Count() > before) return;
    if (scene) grounds_.emplace_back(source, element, scene);
    // A trial whose bytes are dropped. A template that can't be written is told here with its
    // place, before Write begins to replace folders.
    try {
      ToBin(data);
    } catch (const std::exception& error) {
      TellUnwritable(source, element, error);
    }
  }

  // Looks for the cause from the root down, and names the first element with more children than an
  // array may have or a text that can't be put. When none is found, the error's own words go to
  // the root.
  void TellUnwritable(const SourceDocument& source, const pugi::xml_node& root, const std::exception& error) {
    int32_t depth = 0;
    for (auto node = root; node; node = Xml::NextBelow(node, root, depth)) {
      const bool isLong = std::distance(node.begin(), node.end()) > IO::IOStream::DEFAULT_ARRAY_LIMIT ||
                          !IO::IOutputStream::CanPutUTF(node.child_value());
      if (isLong)
        return mistakes_.Tell(source.PlaceOf(node), FormatText("<{0}> is too long to be written", node.name()));
    }
    mistakes_.Tell(source.PlaceOf(root), error.what());
  }

  void ReadTerrain(const std::string& file) {
    // maps/hill.txt gives hill.voxw: the folder is dropped, so sources in two folders clash when
    // their file names are the same.
    const std::string name = std::filesystem::path(file).stem().string() + ".voxw";
    // The null goes in before the file is read. A terrain with a mistake then still counts as
    // there, and scenes that name it raise no second one.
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
        // Each row is first drawn alone, so that a wrong letter is told with its line, counted
        // from 1. The dot keeps an empty row from being handed over empty.
        Voxel::DrawnWorlds::Draw({"." + row});
      } catch (const ArgumentError&) {
        mistakes_.Tell(file + ":" + std::to_string(rows.size()), "A letter draws no ground in \"" + row + "\"");
      }
    }
    // True for no rows at all as well, so a file that is empty or can't be opened also ends here.
    if (std::ranges::all_of(rows, &std::string::empty)) throw FormatError("There is no ground");
    if (mistakes_.Count() == before) world->second = Voxel::DrawnWorlds::Draw(rows);
  }

  // As a scene names it.
  Worlds::const_iterator FindWorld(const std::string& name) const {
    const std::string path = PathBelowRoot(name);
    return path.starts_with(kTerrainFolder) ? worlds_.find(path.substr(kTerrainFolder.size())) : worlds_.end();
  }

  void CheckGrounds() {
    float largestBody = 0;  // of those that could walk there
    for (const Template& each : templates_) {
      const auto unit = As<UnitInfo>(each.data);
      if (unit && unit->IsMoveable) largestBody = std::max(largestBody, unit->BodySize);
    }
    for (const SceneGround& ground : grounds_) {
      const auto world = FindWorld(*ground.Data().VoxelFileName);
      if (world != worlds_.end() && world->second) ground.Check(*world->second->Terrain, largestBody, mistakes_);
    }
  }

  void CheckReference(const Reference& reference) {
    if (!reference.kind) {
      const std::string path = PathBelowRoot(reference.name);
      // A file that lies in terrain/ now doesn't count, since Write replaces that folder: there,
      // only a terrain from a source will do. Elsewhere below the root an existing file is enough.
      const bool isReplaced = path.starts_with(kTerrainFolder);
      const bool isHeld =
          FindWorld(reference.name) != worlds_.end() || (!isReplaced && CFiles::FileExists(root_ + "/" + path));
      if (!isHeld) mistakes_.Tell(reference.place, "There is no terrain \"" + reference.name + "\"");
    } else if (!places_.contains({reference.kind, reference.name})) {
      mistakes_.Tell(reference.place,
                     "There is no " + std::string(reference.kind->Name()) + " with the ID " + reference.name);
    }
  }

  const std::string root_;
  Mistakes mistakes_;
  std::map<std::string, Any> settings_;
  std::vector<Template> templates_;
  std::map<std::pair<const Type*, std::string>, std::string> places_;  // of the templates, by kind and ID
  std::vector<SceneGround> grounds_;
  Worlds worlds_;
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

// Returns 0 once all is written or the help is shown, 1 for mistakes or an error, and 2 for a
// wrong call.
int main(int argc, char** argv) {
  if (argc == 2 && argv[1] == std::string_view("--help")) return std::fputs(kUsage, stdout) < 0;
  if (argc != 3 || !*argv[1] || !*argv[2]) {
    std::fputs(kUsage, stderr);
    return 2;
  }
  try {
    if (!std::freopen("/dev/null", "w", stdout)) throw IOError("/dev/null is missing");  // worlds print their times
    Log::LoggerFactory::SetFactory(New<SilentLoggers>());
    Reflection::ReflectionUtil::RegistAssembly(ZoneTriggerTypes());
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
