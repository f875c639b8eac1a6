/*
 * Fills the editor's message registry from the reflected modules, including types without an id.
 */
#include "zone/data/editor/edit_message_factory.h"

#include "reflection/access/reflection_util.h"
#include "zone/data/zone_data_types.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

EditMessageFactory::EditMessageFactory() : MessageFactoryGenerator("EditMessageFactory") {
  // Must come before CurrentAssembies is read, or the zone types could be absent from that list.
  Reflection::ReflectionUtil::RegistAssembly(ZoneDataTypes());
  SetEnableNoTypeID(true);
  const auto modules = Reflection::ReflectionUtil::CurrentAssembies();
  RegistExternalizableAssembly({modules.begin(), modules.end()});
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
