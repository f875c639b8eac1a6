#pragma once

#include "io/registry/message_factory_generator.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

// The registry of what the zone editor and its scene view tell each other: every record, with or without an id.
class EditMessageFactory : public IO::MessageFactoryGenerator {
 public:
  // Where the ids begin: from the editor to the scene, from the scene to the editor, requests and responses.
  static constexpr int32_t E2S = 0x1100;
  static constexpr int32_t S2E = 0x1200;
  static constexpr int32_t R2R = 0x1300;

  EditMessageFactory();
};

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
