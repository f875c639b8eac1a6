/*
 * Builds the text of a Lua module from the event classes that reflection finds. `MakeApiModule`
 * picks the classes and passes them twice to one `ApiWriter`, first for the tables of their groups
 * and then for their functions. The writer sorts the text into three sections by the ending of
 * each category, and `Module` joins them. The free functions above it write the comment lines that
 * describe arguments and results.
 */
#include "gameevent/lua/api_module.h"

#include <algorithm>
#include <set>

#include "gameevent/events/decorator.h"
#include "gameevent/managers/event_manager.h"
#include "reflection/access/property_util.h"
#include "reflection/access/reflection_util.h"
#include "reflection/desc_attributes.h"

namespace QuarnCore::GameEvent {
namespace {

// One line for each field, with an empty description where the field has no `DescAttribute`. A
// native type has no lines.
std::string FieldListing(const Type& type, std::string_view lead) {
  std::string text;
  if (UnionValue::IsNativeType(type)) return text;
  for (const FieldInfo* field : Reflection::PropertyUtil::GetFields(type, false)) {
    const auto* described = field->Get<Reflection::DescAttribute>();
    text += FormatText("{0}{1} {2}\n", lead, field->Name, described ? described->Desc : "");
  }
  return text;
}

// Goes one level deep: fields of the element, key or value are listed, but their own types are not
// opened up. Lists and maps are tested before plain classes, so that their contents are shown and
// not their own fields.
std::string ShapeLines(const Type& type) {
  if (const ListOps* list = type.List())
    return "--! \t- 参数为一个Array []\n" + FieldListing(list->element(), "--! \t\t- ");
  if (const MapOps* map = type.Map()) {
    return "--! \t- 参数为一个Map \n" + FieldListing(map->key(), "--! \t\t- Key:") +
           FieldListing(map->value(), "--! \t\t- Value:");
  }
  return type.IsClass() ? FieldListing(type, "--! \t- ") : "";
}

// Without an `ArgIndex` the arguments are described as entries of a single `argMap`, otherwise as
// one `@param` each. Outputs follow the same rule with `ret` and `@return`, but without the shape
// of their types.
std::string FieldLines(const Decorator::ArgumentOutputCollect& record) {
  std::string text;
  if (!record.ArgIndex) text += "--! @param argMap\n";
  for (const auto& [field, declaration] : record.Arg) {
    text += FormatText("--! {0} {1} {2}\n", record.ArgIndex ? "@param" : "-", declaration.Name, declaration.Desc);
    text += ShapeLines(field->FieldType());
  }
  if (!record.OutputIndex) text += "--! @return ret \n";
  for (const auto& [field, declaration] : record.Output) {
    text += FormatText("--! {0} {1} {2}\n", record.OutputIndex ? "@return" : "-", declaration.Name, declaration.Desc);
  }
  return text;
}

class ApiWriter {
 public:
  explicit ApiWriter(EventManager& log) : log_(log) {}

  // "Camera.Sync" and "Camera.Async" share the prefix "Camera.", so the set lets the table
  // `Camera` be written once. A bare "Sync" has no prefix and uses the tables that `head_` starts
  // with. An unknown category is passed over here and logged by `AddFunction`.
  void AddGroup(std::string_view category) {
    const std::optional<Place> place = PlaceOf(category);
    if (!place || place->prefix.empty() || !prefixes_.insert(place->prefix).second) return;
    const std::string name = place->prefix.substr(0, place->prefix.size() - 1);
    head_ += "local " + name + " = {Task ={},Listen={}}\nApi." + name + " = " + name + "\n";
  }

  void AddFunction(const Type& type, const EventAttribute& declared) {
    // The function's name is what stands before the first "Event": RollEvent gives `Roll`.
    const size_t nameEnd = type.Name().find("Event");
    if (nameEnd == std::string_view::npos) return log_.LogWarn(FormatText("{0} must ends with Event", type.Name()));
    const std::optional<Place> place = PlaceOf(declared.Category);
    if (!place) return log_.LogError(FormatText("Event Category error{0}", declared.Category));
    // "Camera.Async" gives "Camera.Task." and "Async" gives "Task.". A bare "Sync" gives an empty
    // string, which becomes "Api." below, since a function without a table would be a Lua global.
    const std::string table = place->prefix + place->table;
    *place->section +=
        FormatText("--! @brief {0}\n{1}function {2}{3}(...)\n\treturn EventApi.DoSharpApi('{4}','{5}',...)\nend\n",
                   declared.Desc, FieldLines(Decorator::Read(type)), table.empty() ? "Api." : table,
                   type.Name().substr(0, nameEnd), declared.Category, type.FullName());
  }

  // `head_` comes first because it declares the local tables that the functions of the other two
  // sections are put into.
  std::string Module(const std::string& group) const {
    return "--! @addtogroup " + group + "\n--! @{\n" + head_ + tasks_ + listens_ + "return Api\n--! @}\n";
  }

 private:
  struct Place {
    std::string prefix;  // "Camera." of "Camera.Async"
    const char* table;
    // Points into the writer itself, so a `Place` must not outlive it.
    std::string* section;
  };

  // The endings are compared with case, so "Async" does not pass for "Sync" and the order of the
  // tests does not matter.
  std::optional<Place> PlaceOf(std::string_view category) {
    const auto before = [&](std::string_view ending) {
      return std::string(category.substr(0, category.size() - ending.size()));
    };
    if (category.ends_with("Listen")) return Place{before("Listen"), "Listen.", &listens_};
    if (category.ends_with("Sync")) return Place{before("Sync"), "", &head_};
    if (category.ends_with("Async")) return Place{before("Async"), "Task.", &tasks_};
    return std::nullopt;
  }

  EventManager& log_;
  std::set<std::string> prefixes_;
  std::string head_ = "local Api = {Task={},Listen={}}\nlocal Task = Api.Task\nlocal Listen = Api.Listen\n";
  std::string tasks_, listens_;
};

}  // namespace

std::string MakeApiModule(const std::vector<std::string>& namespaces, const std::string& group, EventManager& log) {
  std::vector<const Type*> types;
  for (const Type* type : Reflection::ReflectionUtil::GetNoneVirtualSubTypes(TypeOf<BaseEvent>(), false)) {
    // Namespaces must match in full; a nested one has to be listed itself.
    if (type->FindMark<EventAttribute>() && std::ranges::count(namespaces, type->Namespace()) > 0)
      types.push_back(type);
  }
  ApiWriter writer(log);
  // All groups go before the first function. Functions of "Sync" events are written to `head_`
  // too, and `function Camera.Roll` would fail in Lua if the table `Camera` were declared after
  // it.
  for (const Type* type : types) writer.AddGroup(type->FindMark<EventAttribute>()->Category);
  for (const Type* type : types) writer.AddFunction(*type, *type->FindMark<EventAttribute>());
  return writer.Module(group);
}

}  // namespace QuarnCore::GameEvent
