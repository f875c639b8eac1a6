#include "engine/motion/clip.h"

#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(ClipEvent) {
  d.Class("QuarnCore.Engine.ClipEvent", Base<Object>);
  QUARN_FIELD(Name);
  QUARN_FIELD(Time);
}

QUARN_DESCRIBE(Clip) {
  d.Class("QuarnCore.Engine.Clip", Base<Object>);
  QUARN_FIELD(Name);
  QUARN_FIELD(Seconds);
  QUARN_FIELD(Events);
}

Ref<Clip> FindClip(const Ref<ClipList>& clips, std::string_view name) {
  if (!clips) return nullptr;
  for (const Ref<Clip>& clip : *clips) {
    if (clip && clip->Name == name) return clip;
  }
  return nullptr;
}

}  // namespace QuarnCore::Engine
