/*
 * Loads the game-data root into one shared TemplateManager and keeps a cache of scenes. Templates
 * and scenes come from a file's binary twin when there is one, else from its XML. A full load has
 * a fixed order: settings, list files, a first pass over the twins, the templates, plug-in data
 * and a final rehash. Scenes are loaded on request, either whole, and then cached if asked, or in
 * the client's form, which is never cached. A broken twin ends the load with an exception, while a
 * broken XML file is logged and yields no object.
 */
#include "zone/data/loader/editor_templates.h"

#include "core/log/logger.h"
#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"
#include "files/join_inside.h"
#include "files/resource.h"
#include "io/codec/clone_utils.h"
#include "io/memory_streams.h"
#include "reflection/access/property_util.h"
#include "sync/serial_data.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/loader/data_folders.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

namespace {

// A null result sends the caller on to the XML file.
Ref<IO::ByteArray> TwinOf(const std::string& file) {
  return EditorTemplates::DEFAULT_LOAD_FROM_BIN ? IO::Resource::LoadData(file + ".bin") : nullptr;
}

}  // namespace

EditorTemplates::EditorTemplates(std::string data_root, bool client_mode)
    : log(Log::LoggerFactory::GetLogger("EditorTemplates")),
      dir(std::move(data_root)),
      factory(ZoneDataFactory::Factory().PersistCodec()),
      is_client_mode(client_mode) {}

EditorTemplates::~EditorTemplates() = default;

Ref<TemplateManager> EditorTemplates::CreateTemplateManager() const {
  return New<TemplateManager>();
}

// Made at the first call and shared from then on, so settings, templates and scene rehashes all
// reach the same registry.
const Ref<TemplateManager>& EditorTemplates::Templates() const {
  if (!templates) templates = CreateTemplateManager();
  return templates;
}

Ref<EditorTemplatesData> EditorTemplates::AllTemplatesExcludeScenes() const {
  return New<EditorTemplatesData>(*Templates(), ArrayList<Ref<SceneData>>());
}

void EditorTemplates::Inform(std::string_view what, const ITemplateData& data) const {
  if (Verbose) log->Info(FormatText("{0} : {1} : {2}", what, data.RuntimeType().FullName(), data));
}

// Verbose governs only the message. Callers pass the rehash itself as the argument, so it is done
// before this call even when nothing is logged.
void EditorTemplates::Inform(std::string_view what, int32_t count) const {
  if (Verbose) log->Info(FormatText("{0} : {1}", what, count));
}

std::string EditorTemplates::LoadText(const std::string& name) const {
  Text text = IO::Resource::LoadAllText(dir + name);
  if (!text) throw IOError("File not found : " + dir + name);
  return std::move(*text);
}

ArrayList<std::string> EditorTemplates::ListFiles(std::string_view folder) const {
  const std::string list = LoadText(FormatText("/{0}{1}", folder, ListFileExt));
  ArrayList<std::string> files;
  for (const std::string_view line : CUtils::Split(list, '\n')) {
    // The name is what follows the last semicolon, without its extension: in folder "units" the
    // line "a;b; 12" gives "units/12.xml" below the root. Lines without a semicolon, such as the
    // empty one after a final newline, are skipped.
    const size_t last = line.rfind(';');
    if (last == std::string_view::npos) continue;
    const std::string name = FormatText("{0}/{1}.xml", folder, CUtils::Trim(line.substr(last + 1)));
    files.Add(dir + "/" + IO::JoinInside("", name));
  }
  return files;
}

// ---- Templates ----

void EditorTemplates::LoadAllTemplates() {
  try {
    LoadSettings();
    std::vector<std::pair<const Type*, std::string>> listed;
    for (const DataFolder& folder : kTemplateFolders) {
      // A client passes over unit_events, the one template folder not marked for clients; not even
      // its list file is read.
      if (is_client_mode && !folder.forClients) continue;
      for (std::string& file : ListFiles(folder.name)) listed.emplace_back(&folder.kind(), std::move(file));
    }
    // Two full passes, not one: LoadTemplate may fall back to XML for an early file while the twin
    // of a later one still holds numbers that have to be claimed.
    for (const auto& [type, file] : listed) ReadTwinAhead(*type, file);
    for (const auto& [type, file] : listed) LoadTemplate(*type, file);
    ZoneDataFactory::Factory().InitPluginsData(*this);
    // Comes last, so that the rehash runs with both the files' templates and the plug-ins' data in
    // place.
    Inform("RehashAll", Templates()->RehashAll(true));
  } catch (const std::exception& error) {
    log->Error(error.what(), error);
    throw;
  }
}

// The records of an XML file, and a plug-in's, get new numbers as they are made. By then those in the twins must be
// taken.
void EditorTemplates::ReadTwinAhead(const Type& type, const std::string& file) {
  try {
    const auto twin = TwinOf(file);
    if (!twin) return;
    IO::MemoryStream stream(twin);
    const auto data = LoadDataFromBin(type, stream, factory);
    ArrayList<Ref<SerialData>> records;
    Reflection::PropertyUtil::CollectFieldTypeValues(Any(data), records);
    // Looks idle, but this call is what takes the number that the record was stored with.
    for (const auto& record : records) record->SetSerialNumber(record->SerialNumber());
    twins_ahead.Put(file, data);
  } catch (const std::exception&) {  // LoadData will tell
  }
}

void EditorTemplates::LoadSettings() {
  TemplateManager& registry = *Templates();
  // A config that can't be loaded is replaced by a fresh default, and a definition further down by
  // the one the registry already holds. The version file has no such fallback: without it LoadText
  // throws.
  registry.CFG = LoadXmlAs(dir + "/config.xml", New<Config>());
  registry.ExtConfig = LoadXmlAs(dir + "/config_ext.xml", ZoneDataFactory::Factory().CreateCommonCFG());
  const std::string version = LoadText("/ver.md5");
  registry.ResourceVersion = CUtils::Trim(CUtils::Split(version, '\n').front());
  registry.TerrainDefinition = LoadXmlAs(dir + "/terrain_definition.xml", log.get(), registry.TerrainDefinition);
  registry.SetUnitActionDefinition(
      LoadXmlAs(dir + "/unit_action_definition.xml", log.get(), registry.UnitActionDefinition()));
}

// Id 0 names no template and gives null. One not yet loaded is read from the folder of its class
// and registered: UnitInfo 12 comes from "units/12.xml". SceneData has no template folder and
// gives null. Despite the name, a broken twin throws.
Ref<ITemplateData> EditorTemplates::TryLoadTemplate(int32_t templateID, const Type& templateType) {
  Ref<ITemplateData> found;
  if (templateID == 0 || IsTemplateLoaded(templateType, templateID, found)) return found;
  for (const DataFolder& folder : kTemplateFolders) {
    // Compares the addresses of the type objects, so only the exact class matches, not one derived
    // from it.
    if (&folder.kind() == &templateType)
      return LoadTemplate(templateType, FormatText("{0}/{1}/{2}.xml", dir, folder.name, templateID));
  }
  return nullptr;
}

// Null means that no object came out, which is logged, and LoadAllTemplates goes on with the next
// file. An exception carries the original one inside and stops the whole load.
Ref<ITemplateData> EditorTemplates::LoadTemplate(const Type& type, const std::string& file) {
  try {
    const auto info = Cast<ITemplateData>(LoadData(type, file));
    if (info) {
      Templates()->AddTemplateData(info);
      Inform("LoadTemplate", *info);
    } else {
      log->Error("LoadTemplate Error : " + file);
    }
    return info;
  } catch (const std::exception& error) {
    throw Exception("LoadTemplate : " + file + "\n" + error.what(), std::current_exception());
  }
}

Ref<IO::IExternalizable> EditorTemplates::LoadData(const Type& type, const std::string& file) {
  if (!file.ends_with(".xml")) return nullptr;
  // A twin read ahead is handed out once and removed, so a later load of the same file builds a
  // new object instead of sharing this one.
  if (Ref<IO::IExternalizable> twin; twins_ahead.TryRemove(file, twin)) return twin;
  try {
    // Once a twin exists the XML is no longer tried: a type id that the factory doesn't know gives
    // null, and a damaged body throws.
    if (const auto twin = TwinOf(file)) {
      IO::MemoryStream stream(twin);
      return LoadDataFromBin(type, stream, factory);
    }
  } catch (const std::exception& error) {
    const std::string text = "LoadData Error : " + file + ".bin\n" + error.what();
    log->Error(text, error);
    throw Exception(text, std::current_exception());
  }
  return LoadXmlAs(type, file, log.get()).As<Ref<IO::IExternalizable>>();
}

// ---- Scenes ----

Ref<SceneData> EditorTemplates::LoadScene(int32_t id, bool cache, bool client_data, bool clone) {
  // The client's form is read differently from the whole scene, so it stays out of the cache,
  // which holds whole scenes.
  cache = cache && !client_data;
  Ref<SceneData> scene = cache ? scenes.Get(id) : nullptr;
  if (!scene) scene = LoadScene(FormatText("{0}/scenes/{1}.xml", dir, id), cache, client_data);
  if (!scene) return nullptr;
  // The copy lets the caller change the scene without touching the cached one. Without caching the
  // scene is new anyway, and `clone` has no effect.
  if (cache && clone) return IO::CloneUtils::Clone(factory, scene);
  if (client_data) Inform("RehashScene", Templates()->RehashScene(scene->GetSerialDatas()));
  return scene;
}

Ref<SceneData> EditorTemplates::LoadScene(const std::string& file, bool cache, bool client_data) {
  try {
    Ref<SceneData> scene = LoadSceneTwin(file, client_data);
    if (!scene) scene = LoadXmlAs<SceneData>(file, log.get(), nullptr);
    if (!scene) {
      log->Error("LoadScene Error : " + file);
      return nullptr;
    }
    Inform("LoadScene", *scene);
    // The key is the ID inside the scene, while the lookup uses the number from the file name; the
    // two must agree for the cached scene to be found.
    if (cache && !client_data) scenes.Put(scene->ID, scene);
    return scene;
  } catch (const std::exception& error) {
    log->Error("LoadScene : " + file + "\n" + error.what(), error);
    throw Exception("LoadScene : " + file + " : " + error.what(), std::current_exception());
  }
}

// Reads the type id itself instead of calling LoadDataFromBin, because the client's body needs
// another reader. Any id but that of SceneData gives null, and the caller then turns to the XML.
Ref<SceneData> EditorTemplates::LoadSceneTwin(const std::string& file, bool client_data) const {
  const auto twin = TwinOf(file);
  if (!twin) return nullptr;
  IO::MemoryStream stream(twin);
  IO::InputStream input(&stream, &factory);
  if (factory.GetType(input.GetS32()) != &TypeOf<SceneData>()) return nullptr;
  auto scene = New<SceneData>();
  if (client_data) {
    scene->ReadExternalByClient(input);
  } else {
    scene->ReadExternal(input);
  }
  return scene;
}

ArrayList<int32_t> EditorTemplates::ListScenes() const {
  ArrayList<int32_t> ids;
  for (const std::string& file : ListFiles("scenes")) {
    const size_t start = file.rfind('/') + 1;
    try {
      // Takes what stands between the last slash and the last dot: "scenes/1001.xml" gives 1001. A
      // name that isn't a number is logged and ends the listing.
      ids.Add(ParseNumber<int32_t>(file.substr(start, file.rfind('.') - start)));
    } catch (const std::exception& error) {
      log->Error(error.what(), error);
      throw;
    }
  }
  return ids;
}

ArrayList<Ref<SceneData>> EditorTemplates::LoadAllScenes(bool cache, bool client_data, bool clone) {
  ArrayList<Ref<SceneData>> loaded;
  // A scene whose XML fails adds a null, so the result keeps the length and order of ListScenes.
  for (const int32_t id : ListScenes()) loaded.Add(LoadScene(id, cache, client_data, clone));
  return loaded;
}

ArrayList<Ref<SceneData>> EditorTemplates::CacheAllScenes() {
  // Loads and rehashes only while the cache is empty; later calls return what is cached, and
  // callers share those objects.
  if (scenes.Count() == 0) {
    // The result is dropped, as the scenes are taken from the cache below; clones would be wasted.
    LoadAllScenes(true, false, false);
    Inform("RehashAllScene", Templates()->RehashAllScene(New<ArrayList<Ref<SceneData>>>(scenes.Values()), true));
  }
  return ArrayList<Ref<SceneData>>(scenes.Values());
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
