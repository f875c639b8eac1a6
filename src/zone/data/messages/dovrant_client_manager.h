#pragma once

#include <string>

#include "core/values.h"

namespace QuarnCore::GameData {

class BattleCodec;
namespace Zone {
class TemplateManager;
}
namespace Zone::ZoneEditor {
class EditorTemplates;
}

}  // namespace QuarnCore::GameData

namespace Tabrine::Client::Core {

// The game data and the codec with which a client would talk to a battle server. For the main thread.
class DovrantClientManager {
 public:
  DovrantClientManager() { instance_ = this; }
  ~DovrantClientManager();
  DovrantClientManager(const DovrantClientManager&) = delete;
  DovrantClientManager& operator=(const DovrantClientManager&) = delete;

  // The latest that was made, while it lives.
  static DovrantClientManager* Instance() { return instance_; }

  // Makes the root in its client form, not loaded yet, and a codec for any thread over its templates, in place of those
  // before.
  void Init(const std::string& data_path);

  const QuarnCore::Ref<QuarnCore::GameData::Zone::ZoneEditor::EditorTemplates>& BattleDataRoot() const {
    return data_root;
  }
  QuarnCore::Ref<QuarnCore::GameData::Zone::TemplateManager> BattleTemplates() const;
  const QuarnCore::Ref<QuarnCore::GameData::BattleCodec>& BattleCodec() const { return battle_codec; }

 private:
  static inline DovrantClientManager* instance_ = nullptr;

  QuarnCore::Ref<QuarnCore::GameData::Zone::ZoneEditor::EditorTemplates> data_root;
  QuarnCore::Ref<QuarnCore::GameData::BattleCodec> battle_codec;
};

}  // namespace Tabrine::Client::Core
