#pragma once

#include "engine/scene/transform.h"

namespace QuarnCore::Client {

struct UIUtil {
  // Gives the widgets' default font to every text mesh at or below the root, inactive ones too. No root, or no such
  // font, is logged and changes nothing.
  static void ReplaceTextMeshFont(const Ref<Engine::Transform>& root);
};

}  // namespace QuarnCore::Client
