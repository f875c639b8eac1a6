/*
 * Copies what the scene's editor placed into the mirror and enters it in the space index.
 * Construction only takes values from the record; indexing waits for OnInit, when decorations file
 * themselves and areas claim their cells.
 */
#include "zone/mirror/objects/layer_flags.h"

#include "zone/data/shapes/zone_shapes.h"
#include "zone/mirror/layer_zone.h"
#include "zone/mirror/unit/layer_unit.h"

namespace QuarnCore::Game3D::Slave {

// Name, Enable and Tag are copied before data is moved away, because data_ is declared last.
LayerFlag::LayerFlag(Ref<Editor::SceneObjectData> data, LayerZone& parent)
    : LayerObject(parent), Name(data->Name), Enable(data->Enable), Tag(data->Tag), data_(std::move(data)) {
  mPos = data_->Position();
}

LayerEditorDecoration::LayerEditorDecoration(const Ref<Editor::DecorationData>& flag, LayerZone& parent)
    : LayerFlagOf(flag, parent), zoneShape(flag->ToZoneShape()) {}

void LayerEditorDecoration::OnInit() {
  Parent().Space().SwapSpace(*this, true);
}

bool LayerEditorDecoration::Touch(const LayerUnit& u) const {
  return zoneShape && CMath::IsIntersectW(u.Z(), u.BodyHeight(), Z(), BodyHeight()) && zoneShape->Include(u.X(), u.Y());
}

void LayerEditorArea::OnInit() {
  Vector2 low(X() - W() / 2, Y() - H() / 2), high(X() + W() / 2, Y() + H() / 2);
  if (LayerSpaceDivision* grid = Parent().Space().SpaceDiv()) {
    int32_t cx1, cy1, cx2, cy2;
    grid->Clamp(low.X, low.Y, high.X, high.Y, cx1, cy1, cx2, cy2);
    for (int32_t cx = cx1; cx <= cx2; ++cx) {
      for (int32_t cy = cy1; cy <= cy2; ++cy) grid->CellAt(cx, cy).Area = this;
    }
    // Widened to whole cells: at a cell width of 8, cells 1 to 2 give 8 to 24, hence the + 1.
    low = Vector2(static_cast<float>(cx1), static_cast<float>(cy1)) * grid->SpaceCellW;
    high = Vector2(static_cast<float>(cx2) + 1, static_cast<float>(cy2) + 1) * grid->SpaceCellW;
  }
  AABB = {Vector3(low, Z() - BodyHeight()), Vector3(high, TopZ())};
}

}  // namespace QuarnCore::Game3D::Slave
