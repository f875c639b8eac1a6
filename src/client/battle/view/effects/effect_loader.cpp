/*
 * Loads packaged object templates by name and hands out copies of them. Names that failed are kept
 * per engine and nothing here takes them out, so a failed name is not tried again while that set
 * lives.
 */
#include "client/battle/view/effects/effect_loader.h"

#include <unordered_set>

#include "core/numbers/numbers.h"
#include "engine/assets/packaged_resources.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Battles {

QUARN_DESCRIBE(SkelderEffect) {
  d.Class("SkelderEffect", Base<Engine::Component>);
  QUARN_FIELD(SkeletonDataName);
  QUARN_FIELD(AnimationName);
  QUARN_FIELD(Layer);
}

namespace {

// Every hit may name an effect; the disk is asked once for one that the game lacks.
struct MissingEffects : std::unordered_set<std::string> {};

}  // namespace

Ref<SceneObject> TestSkelderHelp::LoadEffect(const std::string& file, int32_t& timeMS) {
  auto& missing = Engine::PerEngine<MissingEffects>();
  if (file.empty() || missing.contains(file)) return nullptr;
  const auto source = Engine::PackagedResources::Load<SceneObject>(file);
  if (!source) {
    missing.insert(file);
    Engine::EngineLog::Warning("There is no packaged template " + file);
    return nullptr;
  }
  if (const auto player = source->Get<ClipPlayer>(); player && timeMS == 0) {
    // A clip of 1.25 seconds gives 1250. Without a player or a clip the time stays 0.
    if (const auto clip = FindClip(player->Clips, player->FirstClip)) timeMS = TruncateToInt(clip->Seconds * 1000);
  }
  // The caller places and scales its own copy, so the loaded template keeps its values for the
  // next one.
  return source->Copy();
}

}  // namespace QuarnCore::Client::Battles
