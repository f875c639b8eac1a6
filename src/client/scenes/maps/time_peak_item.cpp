/*
 * Finds the planes in a loaded map item and puts a component on each that holds the item's layer
 * and grid position.
 */
#include "client/scenes/maps/time_peak_item.h"

#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Scenes {

QUARN_DESCRIBE(TimePeakItem) {
  d.Class("TimePeakItem", Base<Engine::Component>);
  QUARN_FIELD(x);
  QUARN_FIELD(y);
  QUARN_FIELD(layerIndex);
  QUARN_FIELD(type);
  QUARN_FIELD(uiName);
}

namespace {

constexpr std::string_view kPlaneName = "XSL_Plane0";

std::vector<Place> PlanesOf(const Place& item) {
  std::vector<Place> planes;
  // The single-child layout, and "Event9998" whatever its layout, yield at most the one plane that
  // `Find` returns. Others are searched exactly two levels down.
  if (item->Name() == "Event9998" || item->ChildCount() == 1) {
    if (const Place plane = item->Find(kPlaneName)) planes.push_back(plane);
    return planes;
  }
  for (const Place& child : item->Children()) {
    for (const Place& grandchild : child->Children()) {
      if (TimePeakItem::IsPlane(grandchild)) planes.push_back(grandchild);
    }
  }
  return planes;
}

}  // namespace

// The text may stand anywhere in the name, so "XSL_Plane0 (1)" counts as well.
bool TimePeakItem::IsPlane(const Place& object) {
  return Alive(object) && object->Name().find(kPlaneName) != std::string::npos;
}

void TimePeakItem::Tag(const Place& item, int32_t layerIndex, int32_t x, int32_t y) {
  for (const Place& plane : PlanesOf(item)) {
    const auto tag = plane->Owner()->Add<TimePeakItem>();
    tag->SetPosInfo(layerIndex, x, y);
    tag->type = 1;
  }
}

}  // namespace QuarnCore::Client::Scenes
