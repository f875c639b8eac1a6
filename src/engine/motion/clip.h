#pragma once

#include <string>
#include <string_view>

#include "core/collections/array_list.h"
#include "reflection/any.h"
#include "reflection/described.h"

namespace QuarnCore::Engine {

// A moment of a clip that listeners are told of.
struct ClipEvent : Object {
  std::string Name;
  float Time = 0;

  QUARN_DESCRIBED(ClipEvent);
};

// An animation without bones: a name, a length and timed events.
struct Clip : Object {
  std::string Name;
  float Seconds = 0;
  Ref<ArrayList<Ref<ClipEvent>>> Events = New<ArrayList<Ref<ClipEvent>>>();  // by rising time

  QUARN_DESCRIBED(Clip);
};

using ClipList = ArrayList<Ref<Clip>>;

// The first of exactly that name; none also without a list.
Ref<Clip> FindClip(const Ref<ClipList>& clips, std::string_view name);

}  // namespace QuarnCore::Engine
