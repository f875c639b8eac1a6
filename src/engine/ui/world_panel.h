#pragma once

#include <string>

#include "engine/pictures/renderer.h"
#include "engine/ui/widgets/group.h"

namespace QuarnCore::Engine::Ui {

// A component of a loaded package, shown in the scene: the origin of its coordinates lies at the object. It is disposed
// with the panel, and hears nothing of the pointer.
class WorldPanel final : public Renderer {
 public:
  static constexpr float PixelsAUnit = 100;

  std::string PackageName;
  std::string ComponentName;

  // Makes the component, in the place of an earlier one; a panel that has none at its start does so itself. None, with
  // a line in the log, when no loaded package has it.
  const Ref<Group>& Build();
  const Ref<Group>& Content() const { return content_; }

  QUARN_DESCRIBED(WorldPanel);

 private:
  void OnStart() override;
  void OnDestroy() override;
  void DrawOn(const Pen& pen, const PlaneView& plane) const override;

  Ref<Group> content_;
  bool built_ = false;
};

}  // namespace QuarnCore::Engine::Ui
