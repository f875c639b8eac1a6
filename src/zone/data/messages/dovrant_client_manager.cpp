/*
 * Builds the template root first and then the codec over that root's templates, so Init has to run
 * before BattleTemplates, which dereferences data_root.
 */
#include "zone/data/messages/dovrant_client_manager.h"

#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/loader/editor_templates.h"
#include "zone/data/messages/battle_codec.h"

namespace Tabrine::Client::Core {

DovrantClientManager::~DovrantClientManager() {
  // An older manager that dies after a newer one was made must leave the newer one's pointer
  // alone.
  if (instance_ == this) instance_ = nullptr;
}

void DovrantClientManager::Init(const std::string& data_path) {
  data_root = QuarnCore::GameData::ZoneDataFactory::Factory().CreateEditorTemplates(data_path, true);
  battle_codec = QuarnCore::New<QuarnCore::GameData::BattleCodec>(BattleTemplates(), false);
}

QuarnCore::Ref<QuarnCore::GameData::Zone::TemplateManager> DovrantClientManager::BattleTemplates() const {
  return data_root->Templates();
}

}  // namespace Tabrine::Client::Core
